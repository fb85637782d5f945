/*
 * Locks between programs through flock, on a file that stays open as long as the object.
 */
#include "files/file_lock.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace client {

FileLock::FileLock(const std::string& path)
    : m_File(open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {} // network drives want it writable

FileLock::~FileLock() {
    if (m_File >= 0)
        close(m_File);
}

void FileLock::Own() {
    while (m_File >= 0 && flock(m_File, LOCK_EX) != 0 && errno == EINTR) {
    }
}

bool FileLock::TryOwn() {
    return Try(LOCK_EX);
}
bool FileLock::TryShare() {
    return Try(LOCK_SH);
}

bool FileLock::Try(int kind) {
    // Only a lock held elsewhere answers false. A file that couldn't be opened counts as success.
    return m_File < 0 || flock(m_File, kind | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

} // namespace client
