#include "battle/ai/ai_logic_tribe.h"

#include "battle/ai/activities/combat_sub_states.h"
#include "battle/ai/activities/movement_sub_states.h"
#include "battle/ai/activities/objective_sub_states.h"
#include "battle/ai/ai_tables.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "core/log_util.h"
#include "core/math/seed_random.h"
#include "core/pooled_tool.h"
#include "core/singleton.h"

namespace client {

using Type = AIPlayerSubStateType;

// One thing that a bot may do.
struct AIActivity {
    Type type;
    AIPlayerSubState* (*make)();
    void (AILogic_Tribe::*refreshTarget)();
    MyFactor (AILogic_Tribe::*rate)() const;
    int32_t (*duration)(const AITables& tables); // milliseconds

    template <typename SubState>
    static AIPlayerSubState* Make() {
        return PooledTool::Create<SubState>();
    }

    // In the order in which they are weighed. A target that is refreshed late is still the last thought's for
    // the activities before.
    static const AIActivity ALL[18];
};

#define ACTIVITY(Type_, SubState, Target, Rate, Duration)                                                    \
    {                                                                                                        \
        Type::Type_, &Make<AIPlayerSubState_##SubState>, &AILogic_Tribe::Target, &AILogic_Tribe::Rate,       \
            [](const AITables& tables) -> int32_t { return tables.Duration; }                                \
    }

const AIActivity AIActivity::ALL[18] = {
    {Type::APSST_TRACK_TARGET_TRIBE, &Make<AIPlayerSubState_TrackTargetTribe>,
     &AILogic_Tribe::TryChangeTargetTribe, &AILogic_Tribe::GetTrackTargetTribeAIRate,
     [](const AITables&) { return 0; }},
    ACTIVITY(APSST_USE_MAINWEAPON_SKILL, UseMainWeaponSkill, NoTarget, GetUseMainWeaponSkillAIRate,
             UseSkill.UseSkillDuration),
    ACTIVITY(APSST_USE_SUBWEAPON_SKILL, UseSubWeaponSkill, NoTarget, GetUseSubWeaponSkillAIRate,
             UseSkill.UseSkillDuration),
    ACTIVITY(APSST_USE_DODGE_SKILL, UseDodgeSkill, NoTarget, GetDodgeAIRate, Dodge.DodgeDuration),
    ACTIVITY(APSST_STAND, Stand, NoTarget, GetStandAIRate, RandomMove.StandDuration),
    ACTIVITY(APSST_ESCAPE, Escape, NoTarget, GetEscapeAIRate, Escape.EscapeDuration),
    ACTIVITY(APSST_PICK_RES, PickRes, TryChangeTargetRes, GetPickResAIRate, PickRes.PickResDuration),
    ACTIVITY(APSST_CAMPSITE, Campsite, NoTarget, GetCampsiteAIRate, Campsite.CampsiteDuration),
    ACTIVITY(APSST_CANCLE_CAMPSITE, CancleCampsite, NoTarget, GetCancleCampsiteAIRate,
             Campsite.CancleCampDuration),
    ACTIVITY(APSST_MOVE_TO_SAFE_PLACE, MoveToSafePlace, NoTarget, GetMoveToSafePlaceAIRate,
             MoveToSafe.MoveToSafeDuration),
    ACTIVITY(APSST_HEAL_FRIEND, HealFriend, TryFindDeadFriend, GetHealFriendAIRate,
             HealFriend.HealFriendDuration),
    ACTIVITY(APSST_ATTACK_NPC, AttackNpc, TryChangeTargetNpc, GetAttackNpcAIRate,
             AttackNpc.AttackNpcDuration),
    ACTIVITY(APSST_OPEN_HEAP, OpenHeap, TryChangeTargetHeap, GetOpenHeapAIRate, OpenHeap.OpenHeapDuration),
    ACTIVITY(APSST_OPEN_ALTAR, OpenAltar, NoTarget, GetOpenAltarAIRate, OpenAltar.OpenAltarDuration),
    ACTIVITY(APSST_RANDOM_MOVE, RandomMove, NoTarget, GetRandomMoveAIRate, RandomMove.RandomMoveDuration),
    ACTIVITY(APSST_SUN_REVIVE, SunRevive, NoTarget, GetSunReviveAIRate, Sunshine.SunReviveDuration),
    ACTIVITY(APSST_MOVE_TO_SUNSHINE, MoveToSunshineArea, NoTarget, GetMoveToSunshineAreaAIRate,
             Sunshine.MoveToSunshineDuration),
    ACTIVITY(APSST_MOVE_TO_ALTAR, MoveToAltar, TryChangeTargetAltar, GetMoveToAltarAIRate,
             OpenAltar.MoveToAltarDuration),
};
#undef ACTIVITY

void AILogic_Tribe::Init(Obj_Character* owner) {
    m_OwnObjPlayer = static_cast<Obj_Tribe*>(owner);
    m_Tables = &AITables::ForRule(m_OwnObjPlayer->AIRuleId());
    for (const AIActivity& activity : AIActivity::ALL) {
        AIPlayerSubState*& subState = m_AIStateDic[static_cast<size_t>(activity.type)];
        if (!subState)
            subState = activity.make();
    }
    m_OwnObjPlayer->SetEnableMovingRotation(true);
    m_bReadyToThink = true;
}

void AILogic_Tribe::OnRelease() {
    if (Obj_Altar* altar = ObjManager::Instance().Find<Obj_Altar>(m_nCurTargetAltarObjId))
        altar->CancelCare(*m_OwnObjPlayer);
    for (AIPlayerSubState*& subState : m_AIStateDic)
        if (subState)
            std::exchange(subState, nullptr)->Release();
}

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
    m_bIsAIStateChanged = false;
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
    std::array<MyFactor, std::size(AIActivity::ALL)> rates;
    MyFactor sum = MyFactor::zero;
    for (size_t i = 0; i < rates.size(); ++i) {
        const AIActivity& activity = AIActivity::ALL[i];
        (this->*activity.refreshTarget)();
        rates[i] = (this->*activity.rate)();
        if (!(rates[i] > 0))
            continue;
        sum += rates[i];
        if (IsLogged())
            LogUtil::LogAI(m_OwnObjPlayer->ObjID(), DEBUG_AI_TYPE::AI_RATE,
                           Text::Format("add ai {0} rate {1} / {2}", EnumName(activity.type),
                                        rates[i].single(), sum.single()));
    }
    MyFactor draw = Singleton<SeedRandom>::GetInstance()->Range(MyFactor::zero, sum);
    for (size_t i = 0; i < rates.size(); ++i) {
        if (!(rates[i] > 0))
            continue;
        if (draw <= rates[i]) {
            ChangeSubAIState(AIActivity::ALL[i].type, AIActivity::ALL[i].duration(*m_Tables));
            return;
        }
        draw -= rates[i];
    }
}

void AILogic_Tribe::ChangeSubAIState(AIPlayerSubStateType type, int32_t duration) {
    if (AIPlayerSubState* current = CurSubState())
        current->OnAIStateStop();
    if (IsLogged())
        LogUtil::LogAI(m_OwnObjPlayer->ObjID(), DEBUG_AI_TYPE::AI_CHANGE,
                       Text::Format("change ai from {0} to {1}", EnumName(m_CurAIType), EnumName(type)));
    m_CurAIType = type;
    m_bIsAIStateChanged = true;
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
    m_nLockEnemyTickTime = 0;
    m_nTargetTribeObjId = tribeObjId;
    return true;
}

SkillIndex AILogic_Tribe::TryRandomSkillIndex() const {
    const bool hasMain = m_OwnObjPlayer->CheckCanActivateSkill(SkillIndex::SI_MAIN_WEAPON, false);
    const bool hasSub = m_OwnObjPlayer->CheckCanActivateSkill(SkillIndex::SI_SUB_WEAPON, false);
    if (hasMain && hasSub)
        return static_cast<SkillIndex>(Singleton<SeedRandom>::GetInstance()->Range(0, 2));
    return hasMain ? SkillIndex::SI_MAIN_WEAPON : hasSub ? SkillIndex::SI_SUB_WEAPON : SkillIndex::MAX;
}

} // namespace client
