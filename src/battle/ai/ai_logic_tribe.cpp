/*
 * Picks what a bot does next by a weighted draw over the ACTIVITIES table, then drives the drawn
 * activity. Init makes one sub state for each entry and raises m_bReadyToThink. The next Tick
 * lowers that flag and lets Think refresh targets, collect rates and pass the drawn entry to
 * ChangeSubAIState. Later ticks go to the current activity until OnAIFinished raises the flag
 * again. Targets are kept as object ids and looked up at each use, because an object can be gone
 * by then. Init has to come first: owner, tables and sub states are set there.
 */
#include "battle/ai/ai_logic_tribe.h"

#include "battle/ai/activities/combat_sub_states.h"
#include "battle/ai/activities/movement_sub_states.h"
#include "battle/ai/activities/objective_sub_states.h"
#include "battle/ai/ai_tables.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "core/log_util.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"
#include "core/pooled_tool.h"
#include "core/singleton.h"

namespace client {

using Type = AIPlayerSubStateType;

namespace {

// One thing that a bot may do, as its class describes it.
struct AIActivity {
    // Also the index of its sub state in m_AIStateDic, so two entries of the same type would share
    // one slot.
    Type type;
    AIPlayerSubState* (*make)();
    void (AILogic_Tribe::*lookForTarget)(); // none where there is nothing to look for
    // Think leaves the activity out of the draw unless this is above zero.
    MyFactor (*rate)(const AILogic_Tribe& brain);
    int32_t (*duration)(const AITables& tables); // milliseconds

    // Builds an entry from the static members TYPE, TARGET, Rate and Duration of the class. The
    // lambda captures nothing, so it converts to the plain function pointer that make needs.
    template <typename SubState>
    static constexpr AIActivity Of() {
        return {SubState::TYPE, [] { return static_cast<AIPlayerSubState*>(PooledTool::Create<SubState>()); },
                SubState::TARGET, &SubState::Rate, &SubState::Duration};
    }
};

// In the order in which they are weighed. A target that is looked for late is still the last thought's for
// the activities before.
constexpr AIActivity ACTIVITIES[] = {
    AIActivity::Of<AIPlayerSubState_TrackTargetTribe>(),
    AIActivity::Of<AIPlayerSubState_UseMainWeaponSkill>(),
    AIActivity::Of<AIPlayerSubState_UseSubWeaponSkill>(),
    AIActivity::Of<AIPlayerSubState_UseDodgeSkill>(),
    AIActivity::Of<AIPlayerSubState_Stand>(),
    AIActivity::Of<AIPlayerSubState_Escape>(),
    AIActivity::Of<AIPlayerSubState_PickRes>(),
    AIActivity::Of<AIPlayerSubState_Campsite>(),
    AIActivity::Of<AIPlayerSubState_CancleCampsite>(),
    AIActivity::Of<AIPlayerSubState_MoveToSafePlace>(),
    AIActivity::Of<AIPlayerSubState_HealFriend>(),
    AIActivity::Of<AIPlayerSubState_AttackNpc>(),
    AIActivity::Of<AIPlayerSubState_OpenHeap>(),
    AIActivity::Of<AIPlayerSubState_OpenAltar>(),
    AIActivity::Of<AIPlayerSubState_RandomMove>(),
    AIActivity::Of<AIPlayerSubState_SunRevive>(),
    AIActivity::Of<AIPlayerSubState_MoveToSunshineArea>(),
    AIActivity::Of<AIPlayerSubState_MoveToAltar>(),
    AIActivity::Of<AIPlayerSubState_TakeTotem>(),
};

} // namespace

void AILogic_Tribe::Init(Obj_Character* owner) {
    m_OwnObjPlayer = static_cast<Obj_Tribe*>(owner);
    m_Tables = &AITables::ForRule(m_OwnObjPlayer->AIRuleId());
    for (const AIActivity& activity : ACTIVITIES) {
        // A slot that is already filled keeps its sub state; OnRelease empties the slots, so a
        // brain that is used again after that gets new ones.
        AIPlayerSubState*& subState = m_AIStateDic[static_cast<size_t>(activity.type)];
        if (!subState)
            subState = activity.make();
    }
    m_OwnObjPlayer->SetEnableMovingRotation(true);
    m_bReadyToThink = true;
}

// The altar's care is cancelled while the owner and the target id are still at hand. Each sub
// state goes back through Release, and its slot is nulled in the same step so that Init sees it as
// empty.
void AILogic_Tribe::OnRelease() {
    if (Obj_Altar* altar = ObjManager::Instance().Find<Obj_Altar>(m_nCurTargetAltarObjId))
        altar->CancelCare(*m_OwnObjPlayer);
    for (AIPlayerSubState*& subState : m_AIStateDic)
        if (subState)
            std::exchange(subState, nullptr)->Release();
}

// The brain's own state comes first, followed by that of the current activity alone. Before the
// first thought there is no activity and nothing is added.
void AILogic_Tribe::ReadState(StateReader& reader) const {
    reader.Read<TribeAIState>(*this);
    if (const AIPlayerSubState* current = CurSubState())
        current->ReadState(reader);
}

AIPlayerSubState* AILogic_Tribe::CurSubState() const {
    return m_CurAIType == Type::NONE ? nullptr : m_AIStateDic[static_cast<size_t>(m_CurAIType)];
}

void AILogic_Tribe::Tick(uint32_t uDeltaTimeMS) {
    m_nLockEnemyTickTime += static_cast<int32_t>(uDeltaTimeMS);
    // Lowered before Think, because ChangeSubAIState raises it and the check below must tell only
    // of this tick.
    m_bIsAIStateChanged = false;
    // The flag is cleared before Think runs, not after. An activity that calls OnAIFinished from
    // within its Init therefore raises it again, and the next tick thinks anew.
    if (std::exchange(m_bReadyToThink, false))
        Think();
    // A new activity has begun by itself and is ticked from the next time on.
    if (AIPlayerSubState* current = CurSubState(); current && !m_bIsAIStateChanged)
        current->OnAIStateTick(uDeltaTimeMS);
}

void AILogic_Tribe::OnExternalEvent(AIExternalEventType type, int32_t attackerObjId) {
    if (AIPlayerSubState* current = CurSubState())
        current->OnExternalEvent(type, attackerObjId);
}

void AILogic_Tribe::Think() {
    std::array<MyFactor, std::size(ACTIVITIES)> rates;
    MyFactor sum = MyFactor::zero;
    // Each target search runs just before the rate that belongs to it, so an entry's rate sees the
    // results of its own search and of those above it, and the order of the table matters.
    for (size_t i = 0; i < rates.size(); ++i) {
        const AIActivity& activity = ACTIVITIES[i];
        if (activity.lookForTarget)
            (this->*activity.lookForTarget)();
        rates[i] = activity.rate(*this);
        if (!(rates[i] > 0))
            continue;
        sum += rates[i];
        if (IsLogged())
            LogUtil::LogAI(m_OwnObjPlayer->ObjID(), DEBUG_AI_TYPE::AI_RATE,
                           Text::Format("add ai {0} rate {1} / {2}", EnumName(activity.type),
                                        rates[i].single(), sum.single()));
    }
    // The draw falls somewhere along the rates laid end to end. With rates 2, 0 and 3 the sum is
    // 5; a draw of 3.5 is more than 2, so 1.5 remains, the zero is skipped, and 1.5 is within 3,
    // which picks the third. When no rate is above zero nothing is picked and the current activity
    // stays.
    MyFactor draw = Singleton<SeedRandom>::GetInstance()->Range(MyFactor::zero, sum);
    for (size_t i = 0; i < rates.size(); ++i) {
        // Without this skip, a draw of exactly 0 would pick a leading activity whose rate is 0.
        if (!(rates[i] > 0))
            continue;
        if (draw <= rates[i]) {
            ChangeSubAIState(ACTIVITIES[i].type, ACTIVITIES[i].duration(*m_Tables));
            return;
        }
        draw -= rates[i];
    }
}

void AILogic_Tribe::ChangeSubAIState(AIPlayerSubStateType type, int32_t duration) {
    // The old activity is stopped while m_CurAIType still names it. Drawing the same type again
    // stops and restarts the same sub state object.
    if (AIPlayerSubState* current = CurSubState())
        current->OnAIStateStop();
    if (IsLogged())
        LogUtil::LogAI(m_OwnObjPlayer->ObjID(), DEBUG_AI_TYPE::AI_CHANGE,
                       Text::Format("change ai from {0} to {1}", EnumName(m_CurAIType), EnumName(type)));
    m_CurAIType = type;
    m_bIsAIStateChanged = true;
    // Init comes last, so the new activity already finds itself as the current type, and a call to
    // OnAIFinished from there is logged under the right name.
    CurSubState()->Init(*this, duration);
}

void AILogic_Tribe::OnAIFinished() {
    m_bReadyToThink = true;
    if (IsLogged())
        LogUtil::LogAI(m_OwnObjPlayer->ObjID(), DEBUG_AI_TYPE::AI_OTHER,
                       Text::Format("ai finished from {0}", EnumName(m_CurAIType)));
}

bool AILogic_Tribe::IsLogged() const {
    return m_OwnObjPlayer->ObjID() == LogUtil::m_AILogObjId;
}

bool AILogic_Tribe::TryChangeTarget(int32_t tribeObjId) {
    if (m_CurAIType == Type::NONE)
        return false;
    // The time on the enemy starts again even when the id is the same as before. The id is not
    // checked here; AliveTargetTribe does that when it is used.
    m_nLockEnemyTickTime = 0;
    m_nTargetTribeObjId = tribeObjId;
    return true;
}

SkillIndex AILogic_Tribe::TryRandomSkillIndex() const {
    const bool hasMain = m_OwnObjPlayer->CheckCanActivateSkill(SkillIndex::SI_MAIN_WEAPON, false);
    const bool hasSub = m_OwnObjPlayer->CheckCanActivateSkill(SkillIndex::SI_SUB_WEAPON, false);
    if (hasMain && hasSub)
        return static_cast<SkillIndex>(Singleton<SeedRandom>::GetInstance()->Range(0, 2));
    // With both weapons ready, the random number above is cast straight to SkillIndex, so that
    // draw depends on how the enum is numbered. With one ready it is that one, with none MAX.
    return hasMain ? SkillIndex::SI_MAIN_WEAPON : hasSub ? SkillIndex::SI_SUB_WEAPON : SkillIndex::MAX;
}

Obj_Tribe* AILogic_Tribe::AliveTargetTribe() const {
    Obj_Tribe* target = ObjManager::Instance().Find<Obj_Tribe>(m_nTargetTribeObjId);
    return target && !target->IsDie() ? target : nullptr;
}

MyFactor AILogic_Tribe::DistanceTo(const Obj& target) const {
    return Utils::GetHorizontalDistance(m_OwnObjPlayer->Position(), target.Position());
}

bool AILogic_Tribe::IsFree() const {
    return m_OwnObjPlayer->IsReviveOver() && !m_OwnObjPlayer->IsOnCampsite() &&
           m_OwnObjPlayer->IsEnableMove();
}

bool AILogic_Tribe::CanFight() const {
    return IsFree() && m_OwnObjPlayer->IsEnableUseSkill() && !m_OwnObjPlayer->IsDisableUseSkillExceptAtk();
}

// Each kind of area counts only while the battle has it: with neither, any altar passes. With a
// sunshine area, an altar outside it fails even if no poison is near.
bool AILogic_Tribe::IsAltarSafe(const Obj_Altar& altar) const {
    return !(CombatUtil::IsHaveSafeArea() && altar.IsInPoisonAreaSoon()) &&
           !(CombatUtil::IsHaveSunshineArea() && !altar.IsInSunshineArea());
}

} // namespace client
