/*
 * Plays messages one after another, each with an opening phase, a standing time and a closing
 * phase. Add queues a message, and Step, given the seconds that have passed, drops stale ones,
 * lets Control move on and then counts time. Both phases share m_curTweenTime, and no message ages
 * while a phase runs.
 */
#include "hud/tips/message_tip_queue.h"

#include <algorithm>

namespace client {

void MessageTipQueue::Reset() {
    m_messageBoxList.clear();
    m_curMessageBox.reset();
    m_curTweenTime = 0;
    m_closeTweenTip = false;
}

void MessageTipQueue::Add(const Tab_MessageBox& row, const ValueList& args) {
    // The same table row, by address, with arguments that read the same as text.
    const auto isSame = [&](const MessageBox& other) {
        return other.table == &row &&
               std::ranges::equal(other.objects, args, {}, &Value::ToText, &Value::ToText);
    };
    // A repeat of the standing message restarts its time. Once that one is closing, the repeat
    // queues like a new message, unless an equal one already waits.
    if (m_curMessageBox && !m_closeTweenTip && isSame(*m_curMessageBox))
        m_curMessageBox->time = 0;
    else if (std::ranges::none_of(m_messageBoxList, isSame))
        m_messageBoxList.push_back({&row, args});
}

void MessageTipQueue::Step(float seconds) {
    // An IgnoreTime of -1 lets a message wait without limit; with 3 it is dropped after waiting 3
    // seconds.
    std::erase_if(m_messageBoxList, [](const MessageBox& message) {
        return message.table->IgnoreTime > -1 && message.time >= message.table->IgnoreTime;
    });
    Control();
    m_curTweenTime = std::max(m_curTweenTime - seconds, 0.0f);
    if (!IsTweenOver())
        return;
    for (MessageBox& message : m_messageBoxList)
        message.time += seconds;
    if (m_curMessageBox)
        m_curMessageBox->time += seconds;
}

void MessageTipQueue::Control() {
    const bool isNextWaiting = !m_messageBoxList.empty();
    if (m_curMessageBox) {
        const Tab_MessageBox& row = *m_curMessageBox->table;
        // With a MinDuration of 1 and a MaxDuration of 3, a message that has stood for 1.5 seconds
        // starts to leave as soon as another waits. EndCurrent is then asked at each step until
        // the closing phase is over.
        if (m_curMessageBox->time < (isNextWaiting ? row.MinDuration : row.MaxDuration) || !EndCurrent())
            return;
        m_curMessageBox.reset();
        if (!isNextWaiting)
            return CloseMessageAction();
    }
    if (!isNextWaiting)
        return;
    m_curMessageBox.emplace(std::move(m_messageBoxList.front()));
    m_messageBoxList.pop_front();
    // The field held the waiting time until now and counts the standing time from here.
    m_curMessageBox->time = 0;
    ShowMessageAction(*m_curMessageBox);
    StartPhase(openTweeners, openTweenerTime);
}

bool MessageTipQueue::EndCurrent() {
    // The exchange lets the closing tweens start at the first call only; later calls just wait for
    // them. Without closing tweens the message ends in that same call.
    if (IsTweenOver() && !std::exchange(m_closeTweenTip, true))
        StartPhase(closeTweeners, closeTweenerTime);
    if (!IsTweenOver())
        return false;
    m_closeTweenTip = false;
    if (EachMessageEndAction)
        EachMessageEndAction();
    return true;
}

void MessageTipQueue::StartPhase(const std::vector<Ref<Tweener>>& tweens, float seconds) {
    for (Tweener* tween : tweens) {
        if (tween)
            tween->Replay();
    }
    if (!tweens.empty())
        m_curTweenTime = seconds;
}

} // namespace client
