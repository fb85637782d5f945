#pragma once

#include "net/room/turn_batch.h"
#include "protocol/any_message.h"

#include <atomic>
#include <map>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

namespace client {

// Finds the handler of each message. Main thread only.
class MessageDispatch {
public:
    using MsgHandler = void (*)(const AnyMessage& msg);

    // Replaces an earlier one for the id.
    void RegisterHandler(int32_t id, MsgHandler handler) { m_DicHandler[id] = handler; }
    // A function that takes a message, under that one's id. What else a server sends by the id is ignored.
    template <auto Execute>
    void Register() {
        Register<Execute>(Execute);
    }
    // A message without a handler is none of the client's business. What the handler throws comes through.
    void Dispatch(int32_t id, const AnyMessage& msg) const;

    // Tells the scripts' waiting panel of each message that was handled.
    void SetShowWaitingPanle(bool active) { m_ShowWaitingPanel = active; }

private:
    template <auto Execute, AMessage M>
    void Register(void (*)(const M&)) {
        RegisterHandler(M::s_Info.id, [](const AnyMessage& msg) {
            if (const M* message = msg.As<M>())
                Execute(*message);
        });
    }

    std::map<int32_t, MsgHandler> m_DicHandler;
    bool m_ShowWaitingPanel = false;
};

struct ReceivedMessage {
    int32_t m_MsgId = 0;
    AnyMessage m_Msg;  // none when the id has no message
    TurnBatch m_Turns; // of a battle, in place of the message
    int32_t m_MsgSize = 0;
    uint32_t m_Session = 0; // of its connection
};

// What a network thread has decoded, on its way to the main thread. Its records stay and serve again.
class MessageQueue {
public:
    // On the network thread. Takes the message and gives an old record back.
    void Push(ReceivedMessage& info);
    bool IsFull(); // the main thread is far behind

    // On the main thread: hands over all that has come, oldest first, until `isTimeUp` says so before a
    // message. The others wait for the next call. The network thread never waits for the handlers.
    template <typename IsTimeUp, typename Handle>
    void Drain(IsTimeUp isTimeUp, Handle handle) {
        Take();
        while (m_Next < m_Taken.count && !isTimeUp()) {
            ReceivedMessage& info = m_Taken.records[m_Next++];
            handle(std::as_const(info));
            info.m_Msg = {};
            info.m_Turns.Recycle();
        }
    }

private:
    static constexpr size_t MOST_WAITING = 4096;

    struct Records {
        std::vector<ReceivedMessage> records;
        size_t count = 0; // of them in use
    };
    void Take();

    std::mutex m_Lock;
    Records m_QueuePair;
    std::atomic<bool> m_HasNew{false}; // there
    Records m_Taken;                   // the main thread's own
    size_t m_Next = 0;                 // of these
};

// How much went over a connection, by message. Sizes are those of payloads. Main thread only.
class MessageCounts {
public:
    void Add(int32_t id, size_t size);
    void Clear() { m_Counts.clear(); }
    std::string ToText() const; // a line for each

private:
    struct MessageCountInfo {
        int32_t m_MsgCount = 0;
        int64_t m_TotalMsgSize = 0;
    };
    std::map<int32_t, MessageCountInfo> m_Counts;
};

void LogMessageCounts(const MessageCounts& sent, const MessageCounts& received);

} // namespace client
