#include "local_server/players/players_claim.h"

#include "core/clock.h"
#include "files/file_helper.h"

#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <optional>
#include <sstream>
#include <stdexcept>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

namespace client {

namespace fs = std::filesystem;

namespace {

constexpr int64_t LIFE_SHOWN = 15000, DEAD_AFTER = 60000; // milliseconds

struct flock Range(int64_t start, short type) {
    struct flock range = {};
    range.l_type = type;
    range.l_whence = SEEK_SET;
    range.l_start = start;
    range.l_len = 1;
    return range;
}

int Open(const std::string& path) {
    const int file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
    if (file < 0)
        throw std::system_error(errno, std::generic_category(), path);
    return file;
}

std::optional<std::string> Read(int file) { // none while a drive doesn't answer
    char text[256] = {};
    return pread(file, text, sizeof text - 1, 0) >= 0 ? std::optional(text) : std::nullopt;
}

bool Write(int file, const std::string& text) {
    return ftruncate(file, 0) == 0 && pwrite(file, text.data(), text.size(), 0) == ssize_t(text.size());
}

// Whose 127.0.0.1 is the same: this computer since its start, and there this network.
std::string Here() {
    std::string start;
    std::ifstream("/proc/sys/kernel/random/boot_id") >> start;
    std::error_code ignored;
    return start + "/" + fs::read_symlink("/proc/self/ns/net", ignored).string();
}

std::string ComputersName() {
    char name[256] = {};
    return gethostname(name, sizeof name - 1) == 0 && *name ? name : "another computer";
}

// Where this computer can lock, in place of a drive that can't. All of a user's servers must find the same
// file, and the environment of one started over a remote shell or by another program names other folders.
std::string LocalPath(const std::string& path) {
    std::error_code ignored;
    const fs::path own = "/run/user/" + std::to_string(getuid());
    const fs::path folder = fs::is_directory(own, ignored) ? own : "/tmp";
    const size_t name = std::hash<std::string>()(fs::weakly_canonical(path));
    return folder / ("battle-client-" + std::to_string(getuid()) + "-" + std::to_string(name) + ".lock");
}

int64_t ChangedAt(int file) { // milliseconds
    struct stat state = {};
    fstat(file, &state);
    return int64_t(state.st_mtim.tv_sec) * 1000 + state.st_mtim.tv_nsec / 1000000;
}

} // namespace

PlayersClaim::PlayersClaim(const std::string& playersFile) : m_Path(playersFile + ".lock") {
    FileHelper::CheckTargetPath(m_Path);
    Reopen();
    constexpr int32_t PAUSE = 20, PATIENCE = 30000;                       // milliseconds
    for (int32_t waited = 0; !Claim() && !JoinOther(); waited += PAUSE) { // it begins, or ends
        if (waited > PATIENCE)
            throw std::runtime_error("another server has " + playersFile + " and doesn't say where it is");
        usleep(PAUSE * 1000);
    }
}

PlayersClaim::~PlayersClaim() {
    if (!m_Told.empty() && Read(m_Note) == m_Told)
        Write(m_Note, ""); // other computers needn't wait
    if (m_Locks != m_Note)
        close(m_Locks);
    close(m_Note);
}

void PlayersClaim::Reopen() {
    if (m_Note >= 0)
        close(m_Note);
    m_Locks = m_Note = Open(m_Path);
}

bool PlayersClaim::Lock(Part part, bool isShared) {
    struct flock range = Range(part, isShared ? F_RDLCK : F_WRLCK);
    if (fcntl(m_Locks, F_OFD_SETLK, &range) == 0)
        return true;
    if (errno == EAGAIN || errno == EACCES)
        return false;
    if (m_Locks != m_Note)
        return true; // what can't be locked anywhere locks nobody out
    m_Locks = Open(LocalPath(m_Path));
    return Lock(part, isShared);
}

bool PlayersClaim::IsLocked(Part part) const {
    struct flock range = Range(part, F_WRLCK);
    return fcntl(m_Locks, F_OFD_GETLK, &range) == 0 && range.l_type != F_UNLCK;
}

// Where the drive has no locks, its note tells of other computers.
bool PlayersClaim::Claim() {
    if (!Lock(SERVER))
        return false;
    const bool isTaken =
        m_Locks != m_Note && ReadOther(m_Note) && !m_OthersComputer.empty() && !IsOtherDead();
    if (!isTaken)
        m_OthersPort = 0;
    return true;
}

bool PlayersClaim::JoinOther() {
    if (!Lock(USERS, true) || !IsLocked(PORT) || !ReadOther(m_Locks))
        return false;
    if (m_OthersComputer.empty() || !IsOtherDead())
        return true;
    m_OthersPort = 0;
    fs::remove(m_Path); // and with it the locks that nobody gives back
    Reopen();
    return false;
}

bool PlayersClaim::ReadOther(int file) {
    std::string place, computer;
    m_OthersPort = 0;
    std::istringstream(Read(file).value_or("")) >> m_OthersPort >> m_OthersVersion >> place >> computer;
    m_OthersComputer = place.empty() || place == Here() ? "" : computer;
    return m_OthersPort != 0;
}

// By the clock of whoever has the drive.
bool PlayersClaim::IsOtherDead() const {
    const std::string path = m_Path + ".now";
    const int file = Open(path);
    Write(file, "now");
    const int64_t now = ChangedAt(file);
    close(file);
    fs::remove(path);
    return now - ChangedAt(m_Note) > DEAD_AFTER;
}

void PlayersClaim::TellPort(int32_t port, const std::string& version) {
    m_Told = std::to_string(port) + " " + version + " " + Here() + " " + ComputersName() + "\n";
    for (int file : {m_Note, m_Locks})
        if (!Write(file, m_Told))
            throw std::system_error(errno, std::generic_category(), "the players' lock file");
    Lock(PORT);
}

bool PlayersClaim::IsNeeded() {
    return !Lock(USERS);
}

// A computer that wakes may find another one at work, which must not lose what it has stored since.
bool PlayersClaim::ShowLife() {
    const int64_t now = Clock::UnixMilliseconds();
    if (std::abs(now - m_ShownAt) < LIFE_SHOWN)
        return true;
    m_ShownAt = now;
    futimens(m_Note, nullptr);
    const int file = open(m_Path.c_str(), O_RDONLY | O_CLOEXEC); // anew, since drives remember for a while
    if (file < 0)
        return true;
    const std::string told = Read(file).value_or(m_Told);
    close(file);
    return told == m_Told;
}

} // namespace client
