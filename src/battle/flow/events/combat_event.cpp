/*
 * Runs the clock that the kinds of battle event share. Init binds a table row and draws the start
 * time; a tick then adds the passed time, runs the cooldown, announces the countdown, activates
 * when due and stops once finished. Repeats are activated from TickCD. An override of
 * OnEventActivate must call the base, which sets the flag that the other steps depend on.
 */
#include "battle/flow/events/combat_event.h"

#include "battle/battle_host.h"
#include "battle/flow/battle_define.h"
#include "battle/flow/combat_util.h"
#include "config/tables/tab_copy_scene_event.h"
#include "config/tables/tab_copy_scene_point.h"
#include "config/tables/tab_sounds.h"
#include "config/tables/table_manager.h"
#include "core/math/seed_random.h"
#include "event/event_define.h"
#include "event/show_actions.h"

namespace client {

namespace {

// The upper end is exclusive, and equal ends take no draw.
int32_t DrawTime(int32_t min, int32_t max) {
    return min == max ? min : Singleton<SeedRandom>::GetInstance()->Range(min, max);
}

void ShowTip(int32_t tipId, const ValueList& args = {}) {
    if (tipId != -1)
        CCEventDefine::ShowBattleNoticeTip.Dispatch(tipId, args);
}

} // namespace

void CombatEvent::Init(const CombatEventInitData& initData) {
    m_TabCopySceneEvent = initData.TabCopySceneEvent;
    m_nStartTime = DrawTime(m_TabCopySceneEvent->ActivateMinTime, m_TabCopySceneEvent->ActivateMaxTime);
    m_TabCopyScenePoint = TableManager::GetCopyScenePointByID(initData.PointId, 0);
    m_nObjId = initData.ObjId;
    m_lGuid = initData.Guid;
    m_bIsCreateOnCombatStart = initData.IsCreateOnCombatStart;
}

// Reads only the CombatEventState members; the told countdown and the real start time serve
// display and stay out.
void CombatEvent::ReadState(StateReader& reader) const {
    reader.Read<CombatEventState>(*this);
}

int32_t CombatEvent::CopySceneEventId() const {
    return m_TabCopySceneEvent->Id;
}

CombatEventType CombatEvent::EventType() const {
    return static_cast<CombatEventType>(m_TabCopySceneEvent->EventType);
}

int32_t CombatEvent::CopyScenePointId() const {
    return m_TabCopyScenePoint ? m_TabCopyScenePoint->Id : -1;
}

int32_t CombatEvent::IntParam(int32_t index) const {
    return PortableMath::RoundToInt(m_TabCopySceneEvent->GetParambyIndex(index));
}

bool CombatEvent::IsWaitingForCombat() const {
    return m_TabCopySceneEvent->IsAfterCombatStart && !CombatUtil::IsStatusOpen();
}

// Nothing finishes before it has activated. With a negative finish time a one-time event ends at
// once and a repeating one never does. Otherwise the clock decides: finish 5000 with start 8000
// ends on the tick that activates at 8000.
bool CombatEvent::IsEventFinished() const {
    const int32_t finishTime = m_TabCopySceneEvent->FinishTime;
    return m_bHasActivate && (finishTime < 0 ? m_TabCopySceneEvent->IsOnceEvent : m_nRunTime >= finishTime);
}

void CombatEvent::OnEventTick(uint32_t uDeltaTimeMS) {
    if (IsWaitingForCombat())
        return;
    m_nRunTime += static_cast<int32_t>(uDeltaTimeMS);
    // Comes before the first activation below, so a cooldown started there does not lose this
    // tick's time.
    TickCD(uDeltaTimeMS);
    TickTip();
    if (m_nRunTime >= m_nStartTime && !m_bHasActivate) {
        OnEventActivate();
        CheckChangeBGM();
    }
    // The exchange lets OnEventStop run once, however many ticks follow.
    if (IsEventFinished() && !std::exchange(m_bIsStopped, true))
        OnEventStop();
}

void CombatEvent::OnEventActivate() {
    m_bHasActivate = true;
    if (!m_TabCopySceneEvent->IsOnceEvent) {
        m_bIsStartCD = false;
        m_nCurCD = 0;
        // Without the automatic start, a repeating event rests until something calls StartCD.
        if (m_TabCopySceneEvent->IsAutoStartCD)
            StartCD(-1);
    }
    // An advance time of 0 never counts down in TickTip, so the tip comes with the activation.
    if (m_TabCopySceneEvent->NotifyAdvanceTime == 0)
        ShowTip(m_TabCopySceneEvent->NotifyAdvanceTipId);
}

void CombatEvent::OnEventStop() {
    ShowTip(m_TabCopySceneEvent->NotifyCloseTipId);
    if (m_TabCopySceneEvent->BGMId != -1 && m_TabCopySceneEvent->AutoBackBGM)
        QueueShow(Show::BgMusicPlay());
}

void CombatEvent::StartCD(int32_t cdTime) {
    m_bIsStartCD = true;
    if (cdTime < 0)
        cdTime = DrawTime(m_TabCopySceneEvent->ReActivateCDMinTime, m_TabCopySceneEvent->ReActivateCDMaxTime);
    m_nCurCD = m_nMaxCD = cdTime;
}

void CombatEvent::TickCD(uint32_t uDeltaTimeMS) {
    if (m_TabCopySceneEvent->IsOnceEvent || !m_bHasActivate || !m_bIsStartCD || IsEventFinished())
        return;
    // What overshoots is dropped: a wait of 2500 with ticks of 1000 ends at 3000, and the next one
    // starts whole.
    m_nCurCD -= static_cast<int32_t>(uDeltaTimeMS);
    if (m_nCurCD > 0)
        return;
    m_nCurCD = 0;
    OnEventActivate();
}

// Tells each second how long it is until the event.
void CombatEvent::TickTip() {
    const int32_t countDown = GetActivateCountDown();
    // At 0 the event is due, and -1 means never, so neither is announced. With an advance time of
    // 3000 and ticks of 1000, tips come at 3000, 2000 and 1000 left.
    const bool isNear = countDown >= 1 && countDown <= m_TabCopySceneEvent->NotifyAdvanceTime;
    // A new event looks at its clock more than once before time passes.
    if (std::exchange(m_nToldCountDown, isNear ? countDown : 0) == countDown || !isNear)
        return;
    ShowTip(m_TabCopySceneEvent->NotifyAdvanceTipId, {WholeSeconds(countDown)});
}

void CombatEvent::CheckChangeBGM() const {
    if (m_TabCopySceneEvent->BGMId == -1)
        return;
    if (const Tab_Sounds* sound = TableManager::GetSoundsByID(m_TabCopySceneEvent->BGMId, 0))
        QueueShow(Show::BgMusicPlayWithId{sound->Id, sound->FadeOutTime, sound->FadeInTime});
}

int32_t CombatEvent::GetActivateCountDown() const {
    if (!m_bHasActivate)
        return m_nStartTime - m_nRunTime;
    return m_bIsStartCD ? m_nCurCD : -1;
}

// A cooldown of 10000 with 2500 left gives 0.75. Before the first activation, start 60000, seen
// since 20000, gives 0.25 at clock 30000. Where there is no span to divide by, the result is 1.
float CombatEvent::GetRemainTimePercent() const {
    if (m_bHasActivate)
        return m_bIsStartCD && m_nMaxCD >= 1 ? MyFactor(m_nMaxCD - m_nCurCD, m_nMaxCD).single() : 1;
    const int32_t span = m_nStartTime - m_nRealStartTime;
    return span < 1 ? 1 : MyFactor(m_nRunTime - m_nRealStartTime, span).single();
}

} // namespace client
