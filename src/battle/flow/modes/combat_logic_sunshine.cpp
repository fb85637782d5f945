/*
 * Takes the sunshine area through a plan of steps, each a collapse or a move. OnSunshineTick
 * drives it: it advances the clock, hands a running action to TickAction and, once the wait after
 * it is over, calls StartSunshineAction for the next step. The queries on what comes next read the
 * same index and flags, so these must change together. A collapse that ends at radius 0 also
 * eliminates the ghosts that are left.
 */
#include "battle/flow/modes/combat_logic_sunshine.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_copy_scene_type_sunshine.h"
#include "config/tables/table_manager.h"
#include "core/math/int_math.h"
#include "event/show_actions.h"

namespace client {

CombatLogic_SunShine::CombatLogic_SunShine() : CombatLogic_Field(BattleType::SUNSHINE) {
    const Tab_CopySceneTypeSunshine* row =
        m_TabCopyScene
            ? TableManager::GetCopySceneTypeSunshineByID(m_TabCopyScene->CopySceneTypeSunshineId, 0)
            : nullptr;
    // Without a row these settings keep the defaults of SunshineState.
    if (!row)
        return;
    m_nPlayerSunshineMaxValue = row->SunshineMaxValue;
    m_nSunshineAddItemId = row->SunshineAddItemId;
    m_nAddSunReviveDeltaTime = row->SunReviveDeltaTime;
    m_nAddSunReviveValue = row->SunReviveAddValue;
    m_nSunReviveMaxValue = row->SunReviveMaxValue;
    m_nGhostEliminateTime = row->GhostEliminateTime;
    m_nGhostReviveImpactId = row->GhostReviveImpactId;
    m_SunshineInitRange = MyFactor(row->SunshineInitRange);
    m_nSunshineFirstDelayTime = row->SunshineFirstDelayTime;
}

void CombatLogic_SunShine::ReadState(StateReader& reader) const {
    CombatLogic_Field::ReadState(reader);
    reader.Read<SunshineState>(*this);
}

void CombatLogic_SunShine::OnCombatOpen() {
    CombatLogic_Field::OnCombatOpen();
    m_uSunshineTicktime = 0;
}

void CombatLogic_SunShine::SetAddSunshine(int32_t deltaTime, int32_t value) {
    m_nAddSunshineDeltaTime = deltaTime;
    m_nAddSunshineValue = value;
}

void CombatLogic_SunShine::OnSunshineTick(uint32_t uDeltaTimeMS) {
    // Both clocks stand still unless the battle is open; a running action is then only drawn again
    // where it was.
    if (m_CurCombatStatus == CombatStatus::STATUS_OPEN) {
        m_uSunshineTicktime += uDeltaTimeMS;
        m_nSunshineCollapseRemainTime -= static_cast<int32_t>(uDeltaTimeMS);
    }
    // There is no step before the first start or after the plan's end.
    const SunshineData* step = StepAt(m_nCurSunshineAreaIndex);
    if (!step)
        return;
    // With a delay of 1000, an action of 4000 and a wait of 2000, the step is delayed until 1000,
    // acts until 5000, and the next one starts at 7000.
    const auto elapsed = static_cast<int32_t>(m_uSunshineTicktime - m_uCurSunshineStartActionTime);
    m_bIsSunshineDelay = step->DelayTime != 0 && elapsed < step->DelayTime;
    if (m_bIsSunshineDelay)
        return;
    // One of these flags is up from the start of a step until its action is done, so with both
    // down only the wait is left. The sum is taken in 64 bits so that long times can't overflow
    // it.
    if (m_bIsSunshineCollapsing || m_bIsSunshineMoving)
        TickAction(*step, std::min(step->ActionTime, elapsed - step->DelayTime));
    else if (elapsed >= int64_t{step->DelayTime} + step->ActionTime + step->OverWaitTime)
        StartSunshineAction(m_nCurSunshineAreaIndex + 1);
}

void CombatLogic_SunShine::TickAction(const SunshineData& step, int32_t time) {
    if (m_bIsSunshineCollapsing) {
        // An action shorter than 1 ms counts as finished at once, which also avoids a division by
        // 0.
        const MyFactor passed = step.ActionTime < 1 ? MyFactor::one : MyFactor(time, step.ActionTime);
        m_fCurSunshineAreaRadius = IntMath::Lerp(step.StartRadius, step.EndRadius, passed);
    } else if (step.ActionTime < 1) {
        m_CurSunshineAreaCenter = step.EndCenterPos;
    } else {
        m_CurSunshineAreaCenter = MyInt3::Lerp(step.StartCenterPos, step.EndCenterPos, time, step.ActionTime);
    }
    ShowSunshineArea();
    if (time < step.ActionTime)
        return;
    const bool hasCollapsed = m_bIsSunshineCollapsing;
    // The flags go down before the ghosts are dealt with, so the next tick can't run this ending
    // again.
    m_bIsSunshineCollapsing = m_bIsSunshineMoving = false;
    m_bIsSunshineWaiting = step.OverWaitTime != 0;
    const SunshineData* next = StepAt(m_nCurSunshineAreaIndex + 1);
    m_NextSunshineActionType = next ? next->ActionType : SunshineActionType::SAT_NONE;
    if (hasCollapsed && m_fCurSunshineAreaRadius <= 0)
        OnSunshineCollapseToZero();
}

void CombatLogic_SunShine::StartSunshineAction(int32_t index) {
    // The index may go one past the plan. Then both action flags fall, StepAt finds nothing on
    // later ticks, and the last circle stays as it is.
    m_nCurSunshineAreaIndex = index;
    const SunshineData* step = StepAt(index);
    m_bIsSunshineCollapsing = step && step->ActionType == SunshineActionType::SAT_COLLAPSE;
    m_bIsSunshineMoving = step && step->ActionType == SunshineActionType::SAT_MOVE;
    if (!step)
        return;
    m_CurSunshineAreaCenter = step->StartCenterPos;
    m_fCurSunshineAreaRadius = step->StartRadius;
    // The step counts from the tick that starts it; what the previous step ran over is not carried
    // along.
    m_uCurSunshineStartActionTime = m_uSunshineTicktime;
    m_bIsSunshineDelay = step->DelayTime != 0;
    m_bIsSunshineWaiting = false;
    m_NextSunshineActionType = step->ActionType;
    ShowSunshineArea();
}

void CombatLogic_SunShine::ShowSunshineArea() const {
    QueueShow(
        Show::SceneRefreshSunshineArea{m_CurSunshineAreaCenter.vec3(), m_fCurSunshineAreaRadius.single()});
}

// Nobody is left to hope for the sun, so all ghosts are out.
void CombatLogic_SunShine::OnSunshineCollapseToZero() {
    // Both ranks are ordered before any ghost is marked, so from the standing ahead of this
    // elimination.
    CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    books.OrderTeamRank();
    books.OrderPlayerRank();
    std::vector<PlayerCombatData*> ghosts; // all are marked before the first is told
    for (PlayerCombatData* data : books.PlayerCombatDataList()) {
        // Players who are already out, or whose tribe isn't found, are passed over.
        const Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(data->ObjId);
        if (!data->IsEliminated() && tribe && tribe->IsGhost())
            ghosts.push_back(data);
    }
    for (PlayerCombatData* data : ghosts)
        data->SetIsEliminated(true);
    for (const PlayerCombatData* data : ghosts)
        TryEliminatePlayer(ObjManager::Instance().Find<Obj_Tribe>(data->ObjId));
}

// The pointer goes into the vector, so it must not be kept across a change of the list.
const SunshineData* CombatLogic_SunShine::StepAt(int32_t index) const {
    const bool isInPlan = index >= 0 && static_cast<size_t>(index) < m_SunshineDataList.size();
    return isInPlan ? &m_SunshineDataList[static_cast<size_t>(index)] : nullptr;
}

// While the area waits, where it goes next.
const SunshineData* CombatLogic_SunShine::EndStep() const {
    // The flag adds 0 or 1 to the index: at step 2 this gives step 2 during delay and action, and
    // step 3 during the wait. Past the plan the last step answers.
    if (const SunshineData* step = StepAt(m_nCurSunshineAreaIndex + m_bIsSunshineWaiting))
        return step;
    return m_SunshineDataList.empty() ? nullptr : &m_SunshineDataList.back();
}

MyInt3 CombatLogic_SunShine::BeginSunshineCenterPos() const {
    const SunshineData* step = StepAt(m_nCurSunshineAreaIndex);
    return step ? step->StartCenterPos : MyInt3::zero;
}

MyInt3 CombatLogic_SunShine::EndSunshineCenterPos() const {
    const SunshineData* step = EndStep();
    return step ? step->EndCenterPos : MyInt3::zero;
}

MyFactor CombatLogic_SunShine::EndSunshineRadius() const {
    const SunshineData* step = EndStep();
    return step ? step->EndRadius : MyFactor::zero;
}

int32_t CombatLogic_SunShine::SunshineCollapseReamainSec() const {
    // Rounded up, so 1 ms is still 1 second and 1001 ms are 2. The counter runs on below 0, which
    // is reported as 0.
    return m_nSunshineCollapseRemainTime < 1 ? 0 : MyFactor(m_nSunshineCollapseRemainTime, 1000).ceilInt();
}

int32_t CombatLogic_SunShine::GetSunshineNextActionRemainSecond() const {
    const SunshineData* step = StepAt(m_nCurSunshineAreaIndex);
    if (!step || !(m_bIsSunshineDelay || m_bIsSunshineWaiting))
        return 0;
    const auto elapsed = static_cast<int32_t>(m_uSunshineTicktime - m_uCurSunshineStartActionTime);
    // In the delay this is all: 1000 less 300 elapsed leaves 700 ms, shown as 1 second.
    int32_t remaining = step->DelayTime - elapsed;
    if (!m_bIsSunshineDelay) {
        // In the wait the next action is also held back by its own delay. With 1000 of delay, 4000
        // of action, 2000 of wait, 5500 elapsed and a next delay of 500, 1000 - 5500 + 6000 + 500
        // leaves 2000 ms, so 2 seconds.
        const SunshineData* next = StepAt(m_nCurSunshineAreaIndex + 1);
        remaining += step->ActionTime + step->OverWaitTime + (next ? next->DelayTime : 0);
    }
    return MyFactor(remaining, 1000).ceilInt();
}

} // namespace client
