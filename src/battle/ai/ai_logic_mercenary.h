#pragma once

#include "battle/ai/ai_logic_base.h"

namespace client {

struct Tab_CampsiteConfig;
struct Tab_DeathShow;

CLIENT_ENUM(AIMercenaryState, State_ReadyAbsorbed = 0, State_AdjustAbsorbed = 1, State_Absorbed = 2,
            State_Absorbed_Nor_Skill = 3, State_Absorbed_Fly_Skill = 4, State_Out_Team_Skill = 5,
            State_Fly = 6, State_Dizzy = 7, State_Campsite = 8, State_TribeBirth = 9,
            State_TribeBrithIdle = 10, State_StayPut = 11);

struct MercenaryAIState {
    AIMercenaryState m_curAIMercenaryState = AIMercenaryState::State_ReadyAbsorbed;
    MyInt3 m_TargetPos;                            // its place in the formation, in this turn
    MyFactor m_fDistanceToTarget = MyFactor::zero; // horizontal, in world units
    uint32_t m_uAccumulatorTickTime = 0;           // of a birth or a death, in milliseconds as all times
    int32_t m_nDisappearTime = 0;
    int32_t m_nDisappearEffectId = -1;
    bool m_bIsPlayedEffect = false;
    int32_t m_nCampsiteTimer = 0;
    MyInt3 m_MerOriginPos; // where the walk to a seat at the campsite began
    int32_t m_StayPutTimer = 0;

    STATE_MEMBERS(m_curAIMercenaryState, m_TargetPos, m_fDistanceToTarget, m_uAccumulatorTickTime,
                  m_nDisappearTime, m_nDisappearEffectId, m_bIsPlayedEffect, m_nCampsiteTimer, m_MerOriginPos,
                  m_StayPutTimer)
};

// Keeps a mercenary at its place beside its tribe: it runs there, eases in and then copies its leader. It
// also walks it to its seat at the campsite, and through its birth, its time alone and its death.
class AILogic_Mercenary final : public Pooled<MercenaryAIState, AILogic_Base> {
public:
    void Init(Obj_Character* owner) override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    void TriggerReadyAbsorbedAI() { ChangeState(AIMercenaryState::State_ReadyAbsorbed); }
    void TriggerAdjustAbsorbedAI() { ChangeState(AIMercenaryState::State_AdjustAbsorbed); }
    void TriggerAbsorbedAI() { ChangeState(AIMercenaryState::State_Absorbed); }
    void TriggerAbsorbedNorSkillAI() { ChangeState(AIMercenaryState::State_Absorbed_Nor_Skill); }
    void TriggerFlyAI() { ChangeState(AIMercenaryState::State_Fly); }
    void TriggerCampsiteAI() { ChangeState(AIMercenaryState::State_Campsite); }
    void TriggerTribeBirthIdleAI() { ChangeState(AIMercenaryState::State_TribeBrithIdle); }
    void TriggerTribeBirthAI() { ChangeState(AIMercenaryState::State_TribeBirth); }
    void TriggerStayPutAI() { ChangeState(AIMercenaryState::State_StayPut); }

    AIMercenaryState CurAIState() const { return m_curAIMercenaryState; }
    bool IsOnBirthState() const {
        return IsBetween(AIMercenaryState::State_TribeBirth, AIMercenaryState::State_TribeBrithIdle);
    }
    bool IsOnReadyAbsorbedState() const {
        return IsBetween(AIMercenaryState::State_ReadyAbsorbed, AIMercenaryState::State_Absorbed_Fly_Skill);
    }
    bool IsOnAdjustAbsorbedState() const {
        return IsBetween(AIMercenaryState::State_AdjustAbsorbed, AIMercenaryState::State_Absorbed_Fly_Skill);
    }
    bool IsOnAbsorbedState() const { return m_curAIMercenaryState == AIMercenaryState::State_Absorbed; }
    bool IsOnSkillState() const {
        return IsBetween(AIMercenaryState::State_Absorbed_Nor_Skill, AIMercenaryState::State_Out_Team_Skill);
    }
    bool IsOnFlyState() const { return m_curAIMercenaryState == AIMercenaryState::State_Fly; }
    bool IsOnOutTeamSkillState() const {
        return m_curAIMercenaryState == AIMercenaryState::State_Out_Team_Skill;
    }
    bool IsOnCampsiteState() const { return m_curAIMercenaryState == AIMercenaryState::State_Campsite; }
    bool IsWithTribeSameForward() const; // nearly, and also without a tribe

private:
    bool IsBetween(AIMercenaryState first, AIMercenaryState last) const {
        return m_curAIMercenaryState >= first && m_curAIMercenaryState <= last;
    }
    void ChangeState(AIMercenaryState toState);
    void EnterState(Obj_Tribe* tribe);
    void StartDeathShow();

    // Each acts only in states of its own; one that changes the state hands over to the next within the turn.
    void TickBirth(uint32_t uDeltaTimeMS);
    void TickReadyAbsorbed(Obj_Tribe* tribe, uint32_t uDeltaTimeMS);
    void TickAdjustAbsorbed(Obj_Tribe* tribe, uint32_t uDeltaTimeMS);
    void TickAbsorbed(Obj_Tribe* tribe);
    void TickCampsite(Obj_Tribe* tribe, uint32_t uDeltaTimeMS);
    void TickFly(uint32_t uDeltaTimeMS);
    void TickStayPut(uint32_t uDeltaTimeMS);

    void MoveTowardsPlace(const Obj_Tribe& tribe);
    void StartMoving();
    static MyFactor SpeedOf(const Obj_Tribe& tribe);
    // How far from its place a mercenary may be; the farther the faster its tribe walks.
    static MyFactor ReachOf(const Obj_Tribe& tribe, uint32_t uDeltaTimeMS, int32_t divisor);

    Obj_Mercenary* m_ObjMercenary = nullptr; // the owner
    const Tab_CampsiteConfig* m_tabCampsite = nullptr;
    std::vector<int32_t> m_RandomIdList; // for the time of one choice
};

} // namespace client
