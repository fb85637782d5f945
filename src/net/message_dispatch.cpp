/*
 * Brings messages from a network thread to their handlers on the main thread and counts the
 * traffic by id. Push fills one set of records under the lock, and Take swaps it for the main
 * thread's used one, so the lock is never held while a handler runs.
 */
#include "net/message_dispatch.h"

#include "core/log_util.h"
#include "event/event_define.h"
#include "event/tell_scripts.h"
#include "protocol/message_info.h"

namespace client {

void MessageDispatch::Dispatch(int32_t id, const AnyMessage& msg) const {
    const auto found = m_DicHandler.find(id);
    if (found == m_DicHandler.end())
        return;
    if (msg)
        LogUtil::DebugLog("receive {0}", msg.Type()->Name());
    found->second(msg);
    // Not reached if the handler throws.
    if (m_ShowWaitingPanel)
        TellScripts(CLEventDefine::UI_WaitingPanel_InMessages, {id});
}

void MessageQueue::Push(ReceivedMessage& info) {
    std::lock_guard guard(m_Lock);
    if (m_QueuePair.count == m_QueuePair.records.size())
        m_QueuePair.records.emplace_back();
    // The count, not the vector's size, tells which records are in use: with 5 records and a count
    // of 2, the third is filled.
    std::swap(m_QueuePair.records[m_QueuePair.count++], info);
    m_HasNew = true;
}

bool MessageQueue::IsFull() {
    std::lock_guard guard(m_Lock);
    return m_QueuePair.count >= MOST_WAITING;
}

void MessageQueue::Take() {
    if (m_Next < m_Taken.count)
        return; // the older ones first
    // Before the swap, since the network thread gets this set and must find it empty.
    m_Taken.count = m_Next = 0;
    // Read without the lock: a message that is just missed is found by the next call.
    if (!m_HasNew)
        return; // as in most frames
    std::lock_guard guard(m_Lock);
    std::swap(m_Taken, m_QueuePair);
    m_HasNew = false;
}

void MessageCounts::Add(int32_t id, size_t size) {
    MessageCountInfo& info = m_Counts[id];
    ++info.m_MsgCount;
    info.m_TotalMsgSize += static_cast<int64_t>(size);
}

std::string MessageCounts::ToText() const {
    std::string text;
    for (const auto& [id, info] : m_Counts)
        text += Text::Format("=>{0}:{1} {2}\n", id, info.m_MsgCount, info.m_TotalMsgSize);
    return text;
}

void LogMessageCounts(const MessageCounts& sent, const MessageCounts& received) {
    LogUtil::DebugLog("{0}",
                      "[Message Count]:\n[Send]:\n" + sent.ToText() + "[Receive]:\n" + received.ToText());
}

} // namespace client
