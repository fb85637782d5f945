#pragma once

#include "battle/ai/activities/ai_player_sub_state.h"
#include "battle/ai/ai_logic_tribe.h"
#include "battle/skills/skill/skill_define.h"
#include "core/define/obj_type.h"

// The activities that fight.
namespace client {

struct TrackTargetState {
    SkillIndex m_SkillIndex = SkillIndex::MAX; // that is aimed
    MyInt3 m_TargetPos;                        // where the running manoeuvre ends
    uint32_t m_CurRoundTime = 0;               // of that manoeuvre, in milliseconds, as is the next
    uint32_t m_ToRoundTime = 0;
    bool m_bIsRoundMove = false;
    bool m_bIsNeedReRound = true;
    MyFactor m_SkilCoverMinDistance = MyFactor::zero; // world units, as are the next two
    MyFactor m_SkilCoverMaxDistance = MyFactor::zero;
    MyFactor m_OffsetDistace = MyFactor::zero;
    MyFactor m_RandomFillingProgress = MyFactor::zero; // how full the skill must be this time

    STATE_MEMBERS(m_SkillIndex, m_TargetPos, m_CurRoundTime, m_ToRoundTime, m_bIsRoundMove, m_bIsNeedReRound,
                  m_SkilCoverMinDistance, m_SkilCoverMaxDistance, m_OffsetDistace, m_RandomFillingProgress)
};

// Keeps a weapon aimed and moves around the enemy until the weapon reaches it and is full enough.
class AIPlayerSubState_TrackTargetTribe final : public Pooled<TrackTargetState, AIPlayerSubState> {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_TRACK_TARGET_TRIBE;
    static constexpr auto TARGET = &AILogic_Tribe::TryChangeTargetTribe;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables&); // as long as it takes
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

protected:
    void OnAIStateStart() override;

private:
    MyFactor DrawFillingProgress() const;
    void TickTrackTarget(uint32_t uDeltaTimeMS, const Obj_Tribe& target);
    bool CheckPrepareSkillIndex();
    void StartRoundMove(bool leaveTarget, const Obj_Tribe& target);
};

struct AttackNpcState {
    bool m_bIsActivateSkill = false; // has used its weapon this time
    bool m_bStartMove = false;
    SkillIndex m_SkillIndex = SkillIndex::MAX;
    int32_t m_nStandRetryCount = 0;
    bool m_bIsRandomMoving = false; // in a manoeuvre
    int32_t m_nRandomMoveTime = 0;
    int32_t m_nRandomMoveMaxTime = 1000;

    STATE_MEMBERS(m_bIsActivateSkill, m_bStartMove, m_SkillIndex, m_nStandRetryCount, m_bIsRandomMoving,
                  m_nRandomMoveTime, m_nRandomMoveMaxTime)
};

// Goes to the NPC, uses a weapon on it and wanders for a moment.
class AIPlayerSubState_AttackNpc final : public Pooled<AttackNpcState, AIPlayerSubState> {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_ATTACK_NPC;
    static constexpr auto TARGET = &AILogic_Tribe::TryChangeTargetNpc;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

protected:
    void OnAIStateStart() override;

private:
    void WalkToNpc(const Obj_Npc& npc);
    void TickAttack(const Obj_Npc& npc, uint32_t uDeltaTimeMS);
    void TickWander();
    void StartRoundMove(bool leaveTarget, const Obj_Npc& npc);
};

// Fires at the enemy at once.
class AIPlayerSubState_UseWeaponSkill : public AIPlayerSubState {
public:
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;

protected:
    static MyFactor Rate(const AILogic_Tribe& brain, SkillIndex weapon, SkillIndex otherWeapon);
    AIPlayerSubState_UseWeaponSkill(SkillIndex skillIndex, SummonSlotType slot)
        : m_SkillIndex(skillIndex), m_Slot(slot) {}
    void OnAIStateStart() override;

private:
    const SkillIndex m_SkillIndex;
    const SummonSlotType m_Slot;
};
class AIPlayerSubState_UseMainWeaponSkill final : public AIPlayerSubState_UseWeaponSkill {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_USE_MAINWEAPON_SKILL;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    AIPlayerSubState_UseMainWeaponSkill()
        : AIPlayerSubState_UseWeaponSkill(SkillIndex::SI_MAIN_WEAPON, SummonSlotType::SKILL_MAIN_WEAPON) {}
};
class AIPlayerSubState_UseSubWeaponSkill final : public AIPlayerSubState_UseWeaponSkill {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_USE_SUBWEAPON_SKILL;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    AIPlayerSubState_UseSubWeaponSkill()
        : AIPlayerSubState_UseWeaponSkill(SkillIndex::SI_SUB_WEAPON, SummonSlotType::SKILL_SUB_WEAPON) {}
};

// Out of the enemy's reach, or back into the safe area. Nothing else counts meanwhile.
class AIPlayerSubState_UseDodgeSkill final : public AIPlayerSubState {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_USE_DODGE_SKILL;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;
    void OnExternalEvent(AIExternalEventType, int32_t) override {}

protected:
    void OnAIStateStart() override;

private:
    void ActivateSkill();
};

} // namespace client
