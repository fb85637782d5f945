/*
 * Takes a tribe's camp through its statuses: BEGIN_CAMPSITE while it is built, BEGIN_OVER once it
 * stands, END_CAMPSITE while it is pulled down, then END_OVER, from which it may begin again.
 * BeginCampsite and EndCampsite start the timed statuses; Tick counts m_Time up to m_TotalTime and
 * calls the matching Over method. While the camp stands, TickRecover adds and stops the healing
 * impact as hit points and resources require. Init must supply the owner and the config row;
 * without them the camp can neither begin nor end.
 */
#include "battle/objects/tribe/campsite_logic.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_action.h"
#include "battle/skills/impact/impact_info.h"
#include "battle/skills/impact/impact_logic.h"
#include "config/tables/tab_campsite_config.h"
#include "config/tables/tab_impact.h"
#include "config/tables/table_manager.h"
#include "event/event_define.h"

#include <utility>

namespace client {

void CampsiteLogic::Init(Obj_Tribe* owner) {
    m_OwnerTribeObj = owner;
    m_CurStatus = CampsiteStatus::NONE;
    m_IsRecover = false;
    m_TabCampsiteConfig = TableManager::GetCampsiteConfigByID(owner->CampsiteConfigId(), 0);
    if (!m_TabCampsiteConfig)
        return;
    if (const Tab_Impact* impact = TableManager::GetImpactByID(m_TabCampsiteConfig->ImpactId, 0)) {
        m_OffsetTime = static_cast<uint32_t>(impact->DelayTime);
        m_IntervalTime = static_cast<uint32_t>(impact->IntervalTime);
    }
}

void CampsiteLogic::ReadState(StateReader& reader) const {
    reader.Read<CampsiteState>(*this);
}

void CampsiteLogic::OnRelease() {
    // A release may come in any status, so impact, effect and shape are undone here directly,
    // without the timed end.
    RemoveRecoverImpact();
    StopCampsiteEffect();
    if (m_OwnerTribeObj)
        m_OwnerTribeObj->ChangeMersPositionByNormalShape();
    m_IsOnCampsite = false;
    Pooled::OnRelease();
}

void CampsiteLogic::Tick(uint32_t uDeltaTimeMS) {
    TickRecover(uDeltaTimeMS);
    const bool isBuilding = m_CurStatus == CampsiteStatus::BEGIN_CAMPSITE;
    if (!IsValid() || (!isBuilding && !IsDestroy()))
        return;
    m_Time += uDeltaTimeMS;
    if (m_Time < m_TotalTime)
        return;
    if (isBuilding)
        BeginCampsiteOver();
    else
        EndCampsiteOver();
}

// Switches healing on while the tribe is wounded and has the resources, and off otherwise, then
// runs the countdown to the next healing.
void CampsiteLogic::TickRecover(uint32_t uDeltaTimeMS) {
    if (m_IsRecover) {
        const bool isNeeded =
            !m_OwnerTribeObj->ObjAttrLogic()->IsFullBlood() && m_OwnerTribeObj->IsCampsiteRecoverResEnough();
        if (m_IsActiveRecover && !isNeeded)
            RemoveRecoverImpact();
        else if (!m_IsActiveRecover && isNeeded && m_TabCampsiteConfig->ImpactId >= 0)
            AddRecoverImpact();
    }
    // Asked again because the step above may just have changed it.
    if (!m_IsActiveRecover)
        return;
    m_RecoverTime += uDeltaTimeMS;
    // Must come before the reset, or the countdown would jump back to the full interval without
    // showing its end.
    UpdateLastTime();
    if (m_RecoverTime >= m_IntervalTime)
        m_RecoverTime = 0;
}

// Below zero in the turn in which the impact heals.
void CampsiteLogic::UpdateLastTime() {
    // Signed, because a turn can overshoot: 3000 - 3100 gives -100, shown as -0.1 seconds.
    const int64_t remaining = static_cast<int64_t>(m_IntervalTime) - m_RecoverTime;
    m_LastTime = MyFactor(remaining, 1000);
}

const Tab_CampsiteResConsume* CampsiteLogic::OfferTo(const Obj_Tribe& tribe, CampsiteResBtnType type) {
    const auto total = [&](AttrType attribute) { return tribe.GetAttrValue(attribute).Value(); };
    // The value by which the table row is looked up: the meat limit unless the type says
    // otherwise. For ADD_HPMAX it is the hit points of the whole band, such as 100 * (10 + 2) =
    // 1200.
    int32_t value = total(AttrType::MEATLIMIT);
    if (type == CampsiteResBtnType::ADD_HP)
        value = total(AttrType::HP);
    else if (type == CampsiteResBtnType::ADD_HPMAX)
        value = total(AttrType::HPMAX) * (total(AttrType::MERCOUNTMAX) + total(AttrType::REDMERCOUNT));
    const Tab_CampsiteResConsume *row = nullptr, *top = nullptr;
    CombatUtil::GetCampsiteConsumeByType(static_cast<int32_t>(type), value, row, top);
    // `top` stands in when no row was found for the value; the result is null if there is neither.
    return row ? row : top;
}

void CampsiteLogic::StartStatus(CampsiteStatus status, int32_t time) {
    m_CurStatus = status;
    m_TotalTime = static_cast<uint32_t>(time);
    m_Time = 0;
}

bool CampsiteLogic::CanBegin() const {
    // A camp that is still being pulled down has to reach END_OVER before a new one can begin.
    return (m_CurStatus == CampsiteStatus::NONE || m_CurStatus == CampsiteStatus::END_OVER) &&
           m_TabCampsiteConfig && m_OwnerTribeObj;
}

void CampsiteLogic::BeginCampsite() {
    if (!CanBegin())
        return;
    Obj_Tribe& tribe = *m_OwnerTribeObj;
    StartStatus(CampsiteStatus::BEGIN_CAMPSITE, m_TabCampsiteConfig->BuildingTime);
    // Set from the start of building and kept until EndCampsiteOver, so it covers the pulling down
    // too.
    m_IsOnCampsite = true;
    tribe.ChangeMersPositionByOtherShape(TribeShapeType::CAMPSITE, MyFactor(3, 1));
    tribe.TriggerMersCampsiteAI();
    if (tribe.MainPlayerCanSeeMe())
        PlayCampsiteEffect(tribe.IsCampsiteRecoverResEnough());
    if (tribe.IsMainPlayer())
        CCEventDefine::UI_BattleEvent_StartBuildingCampsite.Enqueue(m_TabCampsiteConfig->BuildingTime);
}

void CampsiteLogic::BeginCampsiteOver() {
    StartStatus(CampsiteStatus::BEGIN_OVER, 0);
    // From here on TickRecover may add and stop the impact.
    m_IsRecover = true;
    AddRecoverImpact(); // the next turn takes it back when it isn't needed
    if (IsValid())
        CCEventDefine::CombatOnCampsite.Dispatch(m_OwnerTribeObj->Guid());
}

bool CampsiteLogic::CanEnd(bool isCheckTime) const {
    if (m_CurStatus == CampsiteStatus::END_CAMPSITE || m_CurStatus == CampsiteStatus::END_OVER)
        return false;
    // The time check matters during building only: with a MinBreakTime of 500, a camp 400 ms old
    // can't be broken off, while a finished one can end at once. NONE passes as well.
    if (m_CurStatus != CampsiteStatus::BEGIN_CAMPSITE || !isCheckTime)
        return true;
    return static_cast<int64_t>(m_Time) >= m_TabCampsiteConfig->MinBreakTime;
}

bool CampsiteLogic::EndCampsite(bool bIsCheckBreakTime, bool bIsImpactTrigger) {
    if (!m_TabCampsiteConfig || !m_OwnerTribeObj || !CanEnd(bIsCheckBreakTime))
        return false;
    // Noted before StartStatus overwrites it. Ending from NONE runs the same steps, but without
    // the stun and the player's event.
    const bool wasThere = m_CurStatus != CampsiteStatus::NONE;
    StartStatus(CampsiteStatus::END_CAMPSITE, m_TabCampsiteConfig->DestroyTime);
    // Off before the impact is removed; otherwise TickRecover would add it again in the next turn
    // for a wounded tribe.
    m_IsRecover = false;
    RemoveRecoverImpact();
    if (wasThere && bIsImpactTrigger)
        AddImpact(m_TabCampsiteConfig->StunImpactId);
    if (!IsValid())
        return true;
    m_OwnerTribeObj->ChangeMersPositionByNormalShape();
    if (wasThere && m_OwnerTribeObj->IsMainPlayer())
        CCEventDefine::UI_BattleEvent_DestroyCapsite.Enqueue(m_TabCampsiteConfig->DestroyTime);
    return true;
}

void CampsiteLogic::EndCampsiteOver() {
    StartStatus(CampsiteStatus::END_OVER, 0);
    m_IsOnCampsite = false;
    StopCampsiteEffect();
    m_OwnerTribeObj->ChangeMersPositionByNormalShape(); // who joined meanwhile sat down beside the others
    m_OwnerTribeObj->TriggerMersAdjustAbsorbedAI();
    if (m_OwnerTribeObj->IsMainPlayer())
        CCEventDefine::UI_BattleEvent_EndCampsite.Enqueue();
}

void CampsiteLogic::AddRecoverImpact() {
    m_IsActiveRecover = true;
    // With an interval of 3000 and a delay of 500 the clock starts at 2500, leaving 0.5 seconds.
    m_RecoverTime = m_IntervalTime - m_OffsetTime; // the first one comes after the impact's own delay
    UpdateLastTime();
    AddImpact(m_TabCampsiteConfig->ImpactId);
    // Looked up after it was added, and kept for GetRecoverProgress.
    if (m_OwnerTribeObj && m_OwnerTribeObj->ObjImpactLogic())
        m_Impact = m_OwnerTribeObj->ObjImpactLogic()->GetImpactById(m_TabCampsiteConfig->ImpactId);
}

void CampsiteLogic::RemoveRecoverImpact() {
    m_IsActiveRecover = false;
    // Dropped along with the impact, so that GetRecoverProgress goes back to 0 and doesn't read
    // one that was stopped.
    m_Impact = nullptr;
    if (m_TabCampsiteConfig && m_OwnerTribeObj &&
        m_OwnerTribeObj->HasImpact(m_TabCampsiteConfig->ImpactId, false))
        m_OwnerTribeObj->StopImpactById(m_TabCampsiteConfig->ImpactId);
}

void CampsiteLogic::AddImpact(int32_t impactId) {
    m_OwnerTribeObj->ReceiveImpact(ImpactInfo::Create(impactId, m_OwnerTribeObj, -1, -1, 0, true), true);
}

float CampsiteLogic::GetRecoverProgress() const {
    return m_Impact ? m_Impact->GetPercent() : 0.0f;
}

void CampsiteLogic::PlayCampsiteEffect(bool isCampsiteRecoverResEnough) {
    // Only one effect id is remembered, so an earlier effect has to stop before its id is
    // overwritten.
    StopCampsiteEffect();
    m_CurEffectId = isCampsiteRecoverResEnough ? m_TabCampsiteConfig->ResEnoughEffectId
                                               : m_TabCampsiteConfig->ResNotEnoughEffectId;
    m_OwnerTribeObj->PlayEffect(m_CurEffectId);
}

void CampsiteLogic::StopCampsiteEffect() {
    // The id is cleared as it is taken, so a second call, such as OnRelease after EndCampsiteOver,
    // stops nothing twice.
    const int32_t effectId = std::exchange(m_CurEffectId, -1);
    if (effectId != -1 && m_OwnerTribeObj)
        m_OwnerTribeObj->StopEffect(effectId, true);
}

} // namespace client
