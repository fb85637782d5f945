// Death, revival, ghosts and elimination.
#include "battle/ai/ai_logic_base.h"
#include "battle/battle_host.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/campsite_logic.h"
#include "battle/objects/tribe/memory_logic.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/movement_logic.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "config/text/text_helper.h"
#include "core/log_util.h"
#include "core/pooled_tool.h"
#include "event/event_define.h"

#include <utility>

namespace client {

// Carries a tribe through death, its time as a ghost, revival and elimination. OnDie runs once per
// death: KeepForRevive saves what the next life needs, the killer and the listeners are told, and
// EndLife then resets the band and life parts. A ghost gathers sunshine value until CanGhostRevive
// holds, or TickGhost reports that its time is up. OnRevive uses what was saved and lowers both
// death flags, so that OnDie can run again. Elimination forces a death through KillSelf if the
// tribe still lives.
bool Obj_Tribe::OnDie() {
    if (!IsDie() || m_bIsDieOver)
        return false;
    m_bIsDieOver = true;
    KeepForRevive();
    Obj_Character::OnDie();
    if (m_isAI && m_objAILogic)
        m_objAILogic->OnExternalEvent(AIExternalEventType::AIEET_FRIEND_DIE);
    m_nRefugeObjId = -1;
    // KillSelf lowers the flag first, so a death it causes doesn't lengthen the losing streak.
    if (m_bCanAddContineDieCount)
        ++m_ContineDieCount;
    m_ContineKillCount = 0;

    Obj_Tribe* killer = ObjManager::Instance().Find<Obj_Tribe>(m_nKillerObjId);
    if (killer)
        killer->OnKillTribe();
    StopAllEffect();
    CCEventDefine::CombatAddDieTimes.Dispatch(m_Guid, 1);
    CCEventDefine::CombatTribeDie.Dispatch(m_ObjID, false);
    const int32_t distance = killer ? (m_Position - killer->Position()).magnitude() : 0;
    CCEventDefine::CombatTryChangeMaxHitDownDistance.Dispatch(killer ? killer->Guid() : 0,
                                                              IntMath::Divide(distance, MyInt3::Precision));
    EndLife();
    LogUtil::TextLog("Enter Player Die ObjID : {0}", m_ObjID);
    return true;
}

// Has to run before EndLife, which releases the impact logic and resets the band. UpdateTribeAttr
// later reads the red count, and OnRevive the yellow count and the recover impacts.
void Obj_Tribe::KeepForRevive() {
    m_DeadImpactTabIdList.clear();
    UpdateDeadImpact(m_DeadImpactTabIdList);
    m_RecoverImpactTabIdList.clear();
    UpdateRecoverImpact(m_RecoverImpactTabIdList);
    m_nRedCount = GetAttrValue(AttrType::REDMERCOUNT, AttrDataType::BASE).Value();
    m_nYellowCount = GetAttrValue(AttrType::MERCOUNTMAX, AttrDataType::BASE).Value();
    m_nDeadMeatLimit = m_objAttrLogic.MeatLimit();
    m_nDeadWeaponItemId = DropRandomWeapon();
}

void Obj_Tribe::OnKillTribe() {
    m_ContineDieCount = 0;
    ++m_ContineKillCount;
    SetTimeContineKillCount(m_nTimeContineKillCount + 1);
    if (m_objImpactLogic)
        m_objImpactLogic->OnImpactKillTribe();
}

// Takes down what the next life brings anew.
void Obj_Tribe::EndLife() {
    DisableCollision();
    m_fRadius = MyFactor::zero;
    // Assigning {} to a base part puts all its members back to their defaults, so a field added to
    // TribeBand is reset here without a further line. TribeLife below works the same way.
    static_cast<TribeBand&>(*this) = {};
    if (m_objSkillLogic) {
        m_objSkillLogic->ForceBreakCurSkill(true, true, true);
        m_objSkillLogic->CleanUpAllSkillAction();
    }
    RemoveSummonedObj(true, UnsummonType::UT_DEAD, SummonSlotType::DEFAULT, true);
    // The ghost flag has to be up before this point, or the AI logic is gone when the ghost needs
    // it.
    if (!m_bIsGhost) { // which goes on in its own way
        ReleaseAILogic();
        m_AI_TTA.CleanUp();
    }
    ReleaseImpactLogic();
    ReleaseCollisionLogic();
    PooledTool::Drop(m_objCampsiteLogic);
    PooledTool::Drop(m_objMemoryLogic);
    StopMove();
    StopMoveTrail();
    ForceUpdatePos();
    CloseRingMesh();
    SetIsOnSummoned(false);

    static_cast<TribeLife&>(*this) = {};
    EnableUseSkill();
    m_nGrassId = -1;
    m_bIsHideInGrass = false;
    m_WhoCanSeeMe.Clear();
    m_bIsReviveOver = false;
}

// Position and radius are read at the start, so both must already be those of the new life;
// EndLife left the radius at zero.
bool Obj_Tribe::OnRevive() {
    m_bLastInPoisonArea = false; // the next look at the place tells of it anew
    m_bIsInPoison = false;
    m_bIsInPoisonArea = !CombatUtil::CheckInCurSafeArea(m_Position, m_fRadius);
    m_bLastInSunshineArea = false;
    StopAllEffect();
    m_nKillerObjId = m_nKillerNameId = m_nKillerTechCardlId = -1;
    ClearCacheData();
    KeepHarmTime(); // he needs time to find somebody
    PlayRingMesh();
    ShowRingMesh();

    // Moved out, so the member is empty afterwards even when a refuge id keeps the impacts from
    // being given.
    const std::vector<int32_t> recovered = std::exchange(m_RecoverImpactTabIdList, {});
    if (m_nRefugeObjId == -1) {
        if (m_nYellowCount >= 1)
            ChangeCurYellowMer(m_nYellowCount, false);
        for (int32_t impactId : recovered)
            ReceiveOwnImpact(impactId);
    }
    if (m_bIsGhost) {
        if (const int32_t impactId = CombatUtil::GetGhostReviveImpactId(); impactId != -1)
            ReceiveOwnImpact(impactId);
    }
    m_nRefugeObjId = -1;
    m_bIsGhost = false;
    if (m_objTalentLogic) { // what the weapon gives ended with the last life
        // INVALID, which a tribe without AI always gets here, means that the current slot is
        // equipped once more.
        const TalentSlot better =
            m_isAI ? m_objTalentLogic->GetRandomBetterSubWeaponSlot() : TalentSlot::INVALID;
        m_objTalentLogic->EquipTalentCardData(
            better == TalentSlot::INVALID ? m_objTalentLogic->CurEquipedTalentSlot() : better);
    }
    m_BaseAttr.m_bDie = false;
    m_bIsDieOver = false;
    EndCampsite(true, false);
    m_bLastImmune = false;
    return true;
}

// Leaves out the first death, which makes no streak yet: stored 0 and 1 both give 0, stored 3
// gives 2.
int32_t Obj_Tribe::ContineDieCount() const {
    return m_ContineDieCount > 0 ? m_ContineDieCount - 1 : m_ContineDieCount;
}

int32_t Obj_Tribe::ContineKillCount() const {
    return m_ContineKillCount > 0 ? m_ContineKillCount - 1 : m_ContineKillCount;
}

void Obj_Tribe::KeepHarmTime() {
    m_uLastHarmTick = CombatManager::Instance().GetOpenAccmulatorTickTime();
}

// Whole seconds, rounded down: 2999 ms after the last KeepHarmTime give 2.
int32_t Obj_Tribe::PeacefulSeconds() const {
    return static_cast<int32_t>((CombatManager::Instance().GetOpenAccmulatorTickTime() - m_uLastHarmTick) /
                                1000);
}

void Obj_Tribe::SetTimeContineKillCount(int32_t count) {
    const uint32_t now = CombatManager::Instance().GetOpenAccmulatorTickTime();
    const uint32_t last = std::exchange(m_uLastKillTick, now);
    // A gap of exactly ContineKillTime still counts. With a stored count of 2, OnKillTribe passes
    // 3: in time it is kept, too late it becomes 1. Both ticks are unsigned, so their difference
    // survives a wrap of the clock.
    const bool isTooLate = static_cast<int64_t>(now - last) > GlobalConfig::ContineKillTime();
    m_nTimeContineKillCount = isTooLate ? 1 : count;
    if (m_nTimeContineKillCount >= 1)
        CCEventDefine::ShowBattleEliminateTip.Dispatch(
            TextHelper::GetStrDicByID(TextId::KILL_STREAK, m_BaseAttr.m_CharName, m_nTimeContineKillCount));
}

// Only the change from false to true starts a ghost; a repeated true doesn't set its clocks back.
void Obj_Tribe::SetIsGhost(bool isGhost) {
    if (!std::exchange(m_bIsGhost, isGhost) && isGhost)
        OnBecameGhost();
}

void Obj_Tribe::OnBecameGhost() {
    m_nGhostTime = 0;
    m_nGhostSunshineValue = 0;
    m_nGhostInSunshineTime = 0;
    if (m_tribeBaseAttr)
        m_nGhostEffectId = m_tribeBaseAttr->GhostEffectId;
    if (m_nGhostEffectId != -1 && IsMainPlayer()) // nobody else sees where he goes
        PlayEffect(m_nGhostEffectId);
}

void Obj_Tribe::OnGhostInSunshineArea(uint32_t uDeltaTimeMS) {
    const int32_t interval = CombatUtil::GetAddSunReviveDeltaTime();
    if (interval < 1)
        return LogBadSunshineInterval(interval);
    // Not capped here: the sum may pass the maximum, and GhostRevivePercent cuts it to 1.
    m_nGhostSunshineValue +=
        CountIntervals(m_nGhostInSunshineTime, uDeltaTimeMS, interval) * CombatUtil::GetAddSunReviveValue();
}

// With a maximum of 200, a value of 50 gives 0.25, and 200 or more gives 1.
float Obj_Tribe::GhostRevivePercent() const {
    const int32_t max = CombatUtil::GetSunReviveMaxValue();
    if (max < 1)
        return 0.0f;
    return m_nGhostSunshineValue >= max ? 1.0f : MyFactor(m_nGhostSunshineValue, max).single();
}

bool Obj_Tribe::CanGhostRevive() const {
    return m_nGhostSunshineValue >= CombatUtil::GetSunReviveMaxValue();
}

// Rounded up, so 4200 ms show as 5, and 0 isn't shown while time is left.
int32_t Obj_Tribe::GhostReviveRemainSec() const {
    return m_bIsGhost ? MyFactor(CombatUtil::GetGhostEliminateTime() - m_nGhostTime, 1000).ceilInt() : 0;
}

void Obj_Tribe::TickGhost(uint32_t uDeltaTimeMS) {
    if (m_bIsEliminated || !IsDie() || !m_bIsGhost)
        return;
    m_nGhostTime += static_cast<int32_t>(uDeltaTimeMS);
    // OnDie sends the same event with false; true tells that the ghost's time is up. It goes out
    // again on each tick until one of the checks above holds.
    if (m_nGhostTime >= CombatUtil::GetGhostEliminateTime())
        CCEventDefine::CombatTribeDie.Dispatch(m_ObjID, true);
}

// Revives nobody by itself: it fills the value so that CanGhostRevive holds. The zero delta adds
// no time.
void Obj_Tribe::ReviveMe() {
    m_nGhostSunshineValue = CombatUtil::GetSunReviveMaxValue();
    OnGhostInSunshineArea(0);
}

void Obj_Tribe::MoveToRefuge(MyInt3 pos) {
    if (m_objMovementLogic)
        m_objMovementLogic->ForceMoveToPos(pos);
    ForceUpdatePos();
}

void Obj_Tribe::SetIsEliminated(bool isEliminated) {
    const bool wasEliminated = std::exchange(m_bIsEliminated, isEliminated);
    if (isEliminated && !IsDie())
        KillSelf();
    // The refreshed list gives the size to take off: 12 mercenaries make a change of -12.
    if (isEliminated && !IsDie()) { // something keeps its hit points up
        RefreshMercenaryList();
        RemovePassiveMer(-static_cast<int32_t>(m_MercenaryIDList.size()), {});
    }
    if (isEliminated && !wasEliminated)
        OnEliminated();
}

void Obj_Tribe::OnEliminated() {
    StopAllEffect();
    ReleaseAILogic();
}

void Obj_Tribe::KillSelf() {
    // Read before UpdateHp, which can change them, since the event tells of the state before the
    // blow.
    const AttrValue hp = GetAttrValue(AttrType::HP);
    const AttrValue merCount = GetAttrValue(AttrType::MERCOUNT);
    const int32_t level = m_nCurLv;
    m_bCanAddContineDieCount = false;
    m_objAttrLogic.UpdateHp(hp.Min());
    CCEventDefine::CombatDamage.Dispatch({.ObjId = m_ObjID,
                                          .Damage = hp.Max(),
                                          .MerCountBefore = merCount.Value(),
                                          .MerCountMax = merCount.Max(),
                                          .Level = level,
                                          .Exp = m_CurExp});
}

} // namespace client
