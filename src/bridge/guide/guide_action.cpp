/*
 * Passes the life of one guide on to the script named in its table row: start, ticks, finish and
 * failure each call a function of that script, with the action as argument. Init has to come
 * first, since it sets the row that the other calls rely on. Ticks come only after the script has
 * asked for them through EnableTick.
 */
#include "bridge/guide/guide_action.h"

#include "bridge/guide/guide_manager.h"
#include "core/clock.h"
#include "core/log_util.h"
#include "event/event_define.h"
#include "event/game_event_dispatch.h"

namespace client {

// Keeps a pointer to the row, not a copy, so the row must outlive the running guide.
void GuideAction::Init(const Tab_NewPlayerGuide& tabGuide) {
    m_TabNewPlayerGuide = &tabGuide;
    // Before the script starts, as its start function may switch ticking on and this would undo
    // that.
    EnableTick(false, m_nInternalTickTime);
    LogUtil::DebugLog("Guide {0} Enter OnActionStart, Name:{1}", tabGuide.Id, tabGuide.LuaFileName);
    CallScript(CLEventDefine::Guide_OnGuideActionStart);
}

void GuideAction::OnRelease() {
    m_IsEnableTick = false;
    m_TabNewPlayerGuide = nullptr;
    Pooled::OnRelease();
}

// Also restarts the interval, so the first tick comes a full interval after this call.
void GuideAction::EnableTick(bool isEnabled, int32_t nInternalTickTime) {
    m_IsEnableTick = isEnabled;
    m_nInternalTickTime = nInternalTickTime;
    m_LastTickTime = Clock::Time();
}

void GuideAction::Tick() {
    const float now = Clock::Time();
    // The interval is in milliseconds and the clock in seconds: 200 becomes 0.2.
    if (!m_IsEnableTick || now - m_LastTickTime < static_cast<float>(m_nInternalTickTime) * 0.001f)
        return;
    // Set before the script runs, and to the present time, so a long frame brings one tick and no
    // burst to catch up.
    m_LastTickTime = now;
    CallScript(CLEventDefine::Guide_OnGuideActionTick);
}

void GuideAction::OnActionFinish() {
    if (m_TabNewPlayerGuide)
        LogUtil::DebugLog("Guide {0} Enter OnActionFinish, Name:{1}", m_TabNewPlayerGuide->Id,
                          m_TabNewPlayerGuide->LuaFileName);
    CallScript(CLEventDefine::Guide_OnGuideActionFinish);
    // After the script, so that ticking ends even if the finish function switched it on.
    m_IsEnableTick = false;
}

void GuideAction::OnActionFailed() {
    if (m_TabNewPlayerGuide)
        LogUtil::DebugLog("Guide {0} Enter OnActionFailed, Name:{1} ", m_TabNewPlayerGuide->Id,
                          m_TabNewPlayerGuide->LuaFileName);
    CallScript(CLEventDefine::Guide_OnGuideActionFailed);
}

// Without a row there is no script to name, so the call does nothing.
void GuideAction::CallScript(std::string_view function) {
    if (m_TabNewPlayerGuide)
        GameEventDispatch::DispatchEventToLWithLuaTabName(m_TabNewPlayerGuide->LuaFileName, function, this);
}

std::string GuideAction::FinishEventName() const {
    return GuideManager::GetGuideActionFinishEventName(m_TabNewPlayerGuide);
}

std::string GuideAction::FailedEventName() const {
    return GuideManager::GetGuideActionFailedEventName(m_TabNewPlayerGuide);
}

} // namespace client
