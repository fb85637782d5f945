#pragma once

#include "net/client_async_action_processor.h"

#include <atomic>
#include <condition_variable>
#include <functional>
#include <string>
#include <thread>

namespace client {

// Keeps one connection to one server open, on a thread of its own: connects, reads, and connects anew after
// every failure and loss until it is told to wait.
//
// The main thread learns of changes in HandleEvents, and only of those that concern what it asked for last.
class ConnectionThread {
public:
    enum class Event { CONNECTED, FAILED, LOST };
    using Listener = std::function<void(Event)>;

    ConnectionThread();
    virtual ~ConnectionThread();
    ConnectionThread(const ConnectionThread&) = delete;
    ConnectionThread& operator=(const ConnectionThread&) = delete;

    // On the main thread. None of these waits, but for Quit.
    void Run(Listener listener);
    void Connect(const std::string& host, int32_t port); // instead of any other
    void Resume() { SetWanted(true); } // to the last address, though never two attempts within a second
    void Pause();
    void Quit(); // derived classes call it before they go
    bool IsWanted() const { return m_IsWanted; }
    void HandleEvents(int32_t maxCount) { m_Events.HandleActions(maxCount); }

    // Rises with each Connect and Pause, so that what came before them can be told from what comes after.
    uint32_t Session() const { return m_Session; }
    uint32_t ThreadSession() const { return m_ThreadSession; } // for the connection's thread: what it serves

protected:
    static constexpr int32_t CONNECT_TIMEOUT = 10000; // milliseconds, as all times
    static constexpr int32_t READ_TIMEOUT = 1000;

    // On the main thread, when it wants something else: ends a Read that waits.
    virtual void Interrupt() {}

    // On the connection's thread. Open ends early when something becomes readable on Wake().
    virtual bool Open(const std::string& host, uint16_t port) = 0;
    virtual bool Read() = 0; // waits for data at most READ_TIMEOUT; false when the connection is lost
    virtual void Close() = 0;

    static int64_t Now(); // milliseconds
    int Wake() const { return m_Wake; }
    bool IsCurrent() const { return m_Life == m_ThreadLife; } // nothing else was asked for meanwhile

private:
    static constexpr int32_t ATTEMPT_INTERVAL =
        1000; // at the least, for servers that refuse or leave at once

    void SetWanted(bool isWanted);
    void Loop();
    void Post(Event event);

    std::mutex m_Lock;
    std::condition_variable m_Changed;
    std::string m_Host;
    int32_t m_Port = 0;
    bool m_IsWanted = false;
    bool m_IsQuited = false;
    bool m_IsNewAddress = false;     // needs no pause
    std::atomic<uint32_t> m_Life{0}; // rises with each wish of the main thread
    uint32_t m_ThreadLife = 0;       // the wish that the thread is serving
    std::atomic<uint32_t> m_Session{0};
    uint32_t m_ThreadSession = 0;

    int m_Wake;
    Listener m_Listener;
    Ombrevin::ClientAsyncActionProcessor m_Events;
    std::thread m_Thread;
};

} // namespace client
