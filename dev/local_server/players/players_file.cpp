#include "local_server/players/players_file.h"

#include "core/log_util.h"
#include "files/file_helper.h"

#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <optional>
#include <random>
#include <sstream>
#include <stdexcept>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

namespace client {

namespace fs = std::filesystem;

namespace {

constexpr const char* FINISHED = ".new-"; // and a server's mark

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

std::optional<std::string> ReadNote(int file) { // none while a drive doesn't answer
    char text[256] = {};
    return pread(file, text, sizeof text - 1, 0) >= 0 ? std::optional(text) : std::nullopt;
}

bool WriteNote(int file, const std::string& text) {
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
    const size_t name = std::hash<std::string>()(path);
    return folder / ("battle-client-" + std::to_string(getuid()) + "-" + std::to_string(name) + ".lock");
}

// Also behind links. One to a drive that isn't there must stay, or its players would be gone for good.
fs::path FileBehind(const fs::path& name) {
    const fs::path file = fs::weakly_canonical(fs::absolute(name)); // which ends where a link leads nowhere
    for (fs::path part = file; !fs::exists(part); part = part.parent_path()) {
        if (!fs::is_symlink(part))
            continue;
        const fs::path target = fs::weakly_canonical(part.parent_path() / fs::read_symlink(part));
        if (part == file && fs::exists(target.parent_path()))
            return FileBehind(target); // it is still to come
        throw std::runtime_error("The players lie behind " + part.string() + ", a link to " +
                                 target.string() +
                                 ", which isn't there. Connect its drive first, or delete the link to "
                                 "begin anew.");
    }
    return file;
}

// Also when that went with its folder. What is only away with its drive still has its name there.
bool IsDeleted(int file) {
    struct stat state = {};
    return fstat(file, &state) == 0 && state.st_nlink == 0;
}

int64_t ChangedAt(int file) { // milliseconds
    struct stat state = {};
    fstat(file, &state);
    return int64_t(state.st_mtim.tv_sec) * 1000 + state.st_mtim.tv_nsec / 1000000;
}

} // namespace

PlayersFile::PlayersFile(const std::string& name) : m_Path(FileBehind(name)), m_NotePath(m_Path + ".lock") {
    std::random_device random;
    m_Mark = std::to_string(random()) + "-" + std::to_string(random());
    FileHelper::CheckTargetPath(m_Path);
    Reopen();
    constexpr int32_t PAUSE = 20, PATIENCE = 30000;                       // milliseconds
    for (int32_t waited = 0; !Claim() && !JoinOther(); waited += PAUSE) { // it begins, or ends
        if (waited > PATIENCE)
            throw std::runtime_error("another server has " + m_Path + " and doesn't say where it is");
        usleep(PAUSE * 1000);
    }
    if (IsMine())
        TakeOver();
}

PlayersFile::~PlayersFile() {
    if (HasMyMark(ReadNote(m_Note).value_or("")))
        WriteNote(m_Note, ""); // other computers needn't wait
    if (m_Locks != m_Note)
        close(m_Locks);
    close(m_Note);
}

void PlayersFile::Reopen() {
    if (m_Note >= 0)
        close(m_Note);
    m_Locks = m_Note = Open(m_NotePath);
}

void PlayersFile::Tell(int file, int32_t port, const std::string& version) const {
    if (!WriteNote(file, std::to_string(port) + " " + version + " " + Here() + " " + ComputersName() + " " +
                             m_Mark + "\n"))
        throw std::system_error(errno, std::generic_category(), m_NotePath);
}

bool PlayersFile::HasMyMark(const std::string& note) const {
    return note.find(m_Mark) != note.npos;
}

// Before the players are read. A server that slept while it wrote them finds either this mark or its file
// gone.
void PlayersFile::TakeOver() const {
    Tell(m_Note, 0, "-");
    const fs::path path = m_Path;
    for (const auto& entry : fs::directory_iterator(path.parent_path()))
        if (entry.path().filename().string().starts_with(path.filename().string() + FINISHED))
            fs::remove(entry.path());
}

bool PlayersFile::Lock(Part part, bool isShared) {
    struct flock range = Range(part, isShared ? F_RDLCK : F_WRLCK);
    if (fcntl(m_Locks, F_OFD_SETLK, &range) == 0)
        return true;
    if (errno == EAGAIN || errno == EACCES)
        return false;
    if (m_Locks != m_Note)
        return true; // what can't be locked anywhere locks nobody out
    m_Locks = Open(LocalPath(m_NotePath));
    return Lock(part, isShared);
}

bool PlayersFile::IsLocked(Part part) const {
    struct flock range = Range(part, F_WRLCK);
    return fcntl(m_Locks, F_OFD_GETLK, &range) == 0 && range.l_type != F_UNLCK;
}

// Where the drive has no locks, its note tells of other computers.
bool PlayersFile::Claim() {
    if (!Lock(SERVER))
        return false;
    if (m_Locks != m_Note) {
        ReadOther(m_Note);
        if (!m_OthersComputer.empty() && !IsOtherDead())
            return m_OthersPort != 0; // else it begins
    }
    m_OthersPort = 0;
    return true;
}

bool PlayersFile::JoinOther() {
    if (!Lock(USERS, true) || !IsLocked(PORT))
        return false;
    ReadOther(m_Locks);
    if (m_OthersPort == 0)
        return false;
    if (m_OthersComputer.empty() || !IsOtherDead())
        return true;
    m_OthersPort = 0;
    fs::remove(m_NotePath); // and with it the locks that nobody gives back
    Reopen();
    return false;
}

void PlayersFile::ReadOther(int file) {
    std::string place, computer;
    m_OthersPort = 0;
    std::istringstream(ReadNote(file).value_or("")) >> m_OthersPort >> m_OthersVersion >> place >> computer;
    m_OthersComputer = place.empty() || place == Here() ? "" : computer;
}

// By the clock of whoever has the drive.
bool PlayersFile::IsOtherDead() const {
    const std::string path = m_NotePath + ".now";
    const int file = Open(path);
    WriteNote(file, "now");
    const int64_t now = ChangedAt(file);
    close(file);
    fs::remove(path);
    return now - ChangedAt(m_Note) > LIFE_LASTS * 1000;
}

void PlayersFile::TellPort(int32_t port, const std::string& version) {
    ShowLife();
    for (int file : {m_Note, m_Locks})
        Tell(file, port, version);
    Lock(PORT);
}

bool PlayersFile::IsNeeded() {
    return !Lock(USERS);
}

bool PlayersFile::ShowLife() {
    futimens(m_Note, nullptr);
    // Anew, since drives remember for a while.
    const int file = open(m_NotePath.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return errno == ENOENT; // somebody has tidied up
    const std::optional<std::string> note = ReadNote(file);
    close(file);
    if (note && !HasMyMark(*note))
        throw PlayersTaken("another computer goes on with " + m_Path);
    return note.has_value();
}

bool PlayersFile::Write(std::string_view text, int64_t time) {
    struct Finished {
        std::string path;
        ~Finished() {
            std::error_code ignored;
            fs::remove(path, ignored);
        }
    } const finished{m_Path + FINISHED + m_Mark};
    try {
        using namespace std::chrono;
        std::error_code ignored;
        if (IsDeleted(m_Note)) // somebody may delete the folder while the game is open
            FileHelper::CheckTargetPath(m_Path);
        FileHelper::WriteFlushed(finished.path, text);
        fs::last_write_time(finished.path, file_clock::from_sys(sys_time<milliseconds>(milliseconds(time))),
                            ignored);
        if (!ShowLife())
            return false;
        FileHelper::PutInPlace(finished.path, m_Path);
        return true;
    } catch (const std::system_error& error) {
        LogUtil::ErrorLog(error.what());
        return false;
    }
}

} // namespace client
