#include "local_server/players/players_claim.h"

#include "files/file_helper.h"

#include <fcntl.h>
#include <sstream>
#include <stdexcept>
#include <system_error>
#include <unistd.h>

namespace client {

namespace {

struct flock Range(int64_t start, short type) {
    struct flock range = {};
    range.l_type = type;
    range.l_whence = SEEK_SET;
    range.l_start = start;
    range.l_len = 1;
    return range;
}

} // namespace

PlayersClaim::PlayersClaim(const std::string& playersFile) {
    const std::string path = playersFile + ".lock";
    FileHelper::CheckTargetPath(path);
    m_File = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (m_File < 0)
        throw std::system_error(errno, std::generic_category(), path);
    constexpr int32_t PAUSE = 20, PATIENCE = 30000;                            // milliseconds
    for (int32_t waited = 0; !Lock(SERVER) && !JoinOther(); waited += PAUSE) { // it begins, or ends
        if (waited > PATIENCE)
            throw std::runtime_error("another server has " + playersFile + " and doesn't say where it is");
        usleep(PAUSE * 1000);
    }
}

PlayersClaim::~PlayersClaim() {
    close(m_File);
}

bool PlayersClaim::Lock(Part part, bool isShared) {
    struct flock range = Range(part, isShared ? F_RDLCK : F_WRLCK);
    return fcntl(m_File, F_OFD_SETLK, &range) == 0;
}

bool PlayersClaim::IsLocked(Part part) const {
    struct flock range = Range(part, F_WRLCK);
    return fcntl(m_File, F_OFD_GETLK, &range) == 0 && range.l_type != F_UNLCK;
}

bool PlayersClaim::JoinOther() {
    char text[64] = {};
    if (!Lock(USERS, true) || !IsLocked(PORT) || pread(m_File, text, sizeof text - 1, 0) <= 0)
        return false;
    std::istringstream(text) >> m_OthersPort >> m_OthersVersion;
    return true;
}

void PlayersClaim::TellPort(int32_t port, const std::string& version) {
    const std::string text = std::to_string(port) + " " + version + "\n";
    if (ftruncate(m_File, 0) != 0 || pwrite(m_File, text.data(), text.size(), 0) != ssize_t(text.size()))
        throw std::system_error(errno, std::generic_category(), "the players' lock file");
    Lock(PORT);
}

bool PlayersClaim::IsNeeded() {
    return !Lock(USERS);
}

} // namespace client
