/*
 * Runs a loop on a thread of its own that opens, reads and closes a connection for as long as one
 * is wanted. Each wish of the main thread raises m_Life; the loop copies it when an attempt
 * begins, and goes on reading only while the two are equal. Events travel back through the queue
 * in m_Events.
 */
#include "net/connection_thread.h"

#include "core/errors.h"
#include "core/log_util.h"

#include <sys/eventfd.h>
#include <system_error>
#include <unistd.h>

namespace client {

ConnectionThread::ConnectionThread() : m_Wake(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {
    if (m_Wake < 0)
        throw std::system_error(errno, std::generic_category(), "eventfd");
}

ConnectionThread::~ConnectionThread() {
    close(m_Wake);
}

void ConnectionThread::Run(Listener listener) {
    Quit(); // whoever runs it twice begins anew
    m_Listener = std::move(listener);
    m_IsQuited = false;
    m_Thread = std::thread([this] { Loop(); });
}

void ConnectionThread::Connect(const std::string& host, int32_t port) {
    {
        std::lock_guard guard(m_Lock);
        m_Host = host;
        m_Port = port;
        m_IsNewAddress = true;
        ++m_Session;
    }
    SetWanted(true);
}

void ConnectionThread::Pause() {
    ++m_Session;
    SetWanted(false);
}

void ConnectionThread::SetWanted(bool isWanted) {
    {
        std::lock_guard guard(m_Lock);
        m_IsWanted = isWanted;
        // The loop copies m_Life and empties m_Wake under this same lock. A wish therefore comes
        // either before the attempt, which then serves it, or after, and then its signal stays
        // readable and ends the attempt.
        ++m_Life;
        eventfd_write(m_Wake, 1);
        Interrupt(); // while the thread can't have begun with the new wish
    }
    m_Changed.notify_all();
}

void ConnectionThread::Quit() {
    if (!m_Thread.joinable())
        return;
    {
        std::lock_guard guard(m_Lock);
        m_IsQuited = true;
    }
    // Raises m_Life too, which ends a running attempt, and wakes either wait in the loop. It takes
    // the lock itself, so the block above must have released it.
    SetWanted(false);
    m_Thread.join();
}

int64_t ConnectionThread::Now() {
    return duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

void ConnectionThread::Loop() {
    std::unique_lock lock(m_Lock);
    while (true) {
        m_Changed.wait(lock, [this] { return m_IsWanted || m_IsQuited; });
        if (m_IsQuited)
            return;
        m_ThreadLife = m_Life;
        m_ThreadSession = m_Session;
        eventfd_t count;
        // Clears signals of wishes up to this one, which would otherwise end the new attempt at
        // once. The descriptor doesn't block, so having nothing to read is fine.
        eventfd_read(m_Wake, &count);
        m_IsNewAddress = false;
        const std::string host = m_Host;
        const int32_t port = m_Port;
        lock.unlock();
        const auto start = std::chrono::steady_clock::now();
        bool isOpen = false;
        try {
            if (port <= 0 || port > UINT16_MAX)
                throw ArgumentError("a server's port can't be " + std::to_string(port));
            isOpen = Open(host, static_cast<uint16_t>(port));
            if (isOpen && IsCurrent())
                Post(Event::CONNECTED);
            while (isOpen && IsCurrent() && Read()) {
            }
        } catch (...) {
            LogUtil::ErrorLog("Exception:{0}\n{1}", CurrentErrorText(), LogUtil::CallStack());
        }
        Close();
        // Also posted when a newer wish ended the attempt; the comparison in Post then drops it.
        Post(isOpen ? Event::LOST : Event::FAILED);
        lock.lock();
        // Counted from the start of the attempt: one that fails after 200 ms waits 800 more, and a
        // connection that lasted longer than the interval is renewed at once.
        m_Changed.wait_until(lock, start + std::chrono::milliseconds(ATTEMPT_INTERVAL),
                             [this] { return m_IsNewAddress || m_IsQuited; });
    }
}

// What belongs to an older wish reaches nobody.
void ConnectionThread::Post(Event event) {
    // The life is copied now, since the thread may be serving a later wish by the time the action
    // runs.
    m_Events.QueueAction([this, event, life = m_ThreadLife] {
        if (life == m_Life)
            m_Listener(event);
    });
}

} // namespace client
