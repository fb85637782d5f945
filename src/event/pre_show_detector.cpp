/*
 * Once a frame, runs the due preview timers and then decides anew whether previews are needed.
 * Start and Stop both drop pending timers, but the pool itself stays for the next start.
 */
#include "event/pre_show_detector.h"

#include "core/clock.h"
#include "event/lockstep_view.h"

namespace client {

void PreShowDetector::Reset(bool isOn) {
    m_bIsOnCheckDelayInfo = isOn;
    m_fPreShowAcclerateTime = 0;
    m_bIsNeedPreShow = false;
}

void PreShowDetector::CleanUpShowEvent() {
    if (m_TimeEventPool)
        m_TimeEventPool->RecycleAllActionEvents();
}

void PreShowDetector::Start() {
    Reset(true);
    CleanUpShowEvent();
    if (!m_TimeEventPool)
        m_TimeEventPool = PooledTool::Create<TimeEventPool<int32_t>>();
}

void PreShowDetector::Stop() {
    CleanUpShowEvent();
    Reset(false);
}

void PreShowDetector::Update() {
    const float delta = Clock::DeltaTime();
    // Comes before the check below because the pool outlives Stop, and timers pushed later still
    // have to run.
    if (m_TimeEventPool) {
        const Playing playing;
        // Whole milliseconds: a frame of 0.0167 s counts as 16.
        m_TimeEventPool->Tick(static_cast<uint32_t>(delta * 1000.0f));
    }
    if (!m_bIsOnCheckDelayInfo)
        return;
    if (LockstepView::Get().IsOnReplaying()) {
        m_fPreShowAcclerateTime = 0;
        m_bIsNeedPreShow = false;
        return;
    }
    // Holds on for a while after a delay, so that a tribe doesn't jump back and forth.
    m_bIsNeedPreShow = LockstepView::Get().IsOverSyncShowDelayTime() ||
                       (m_fPreShowAcclerateTime > 0 && m_fPreShowAcclerateTime <= c_fMinPreShowContinuedTime);
    // The sum isn't set back when a delay ends: after 2 s of delay the preview holds on for about
    // 3 s more, until the sum passes 5.
    if (m_bIsNeedPreShow)
        m_fPreShowAcclerateTime += delta;
}

} // namespace client
