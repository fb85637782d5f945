#pragma once

#include "battle/ai/activities/ai_player_sub_state.h"
#include "battle/ai/ai_logic_tribe.h"

// The activities that take a bot somewhere, or keep it where it is.
namespace client {

struct WalkState {
    MyInt3 m_TargetPos;
    bool m_bIsSeeking = false; // a rival is there, or was
    STATE_MEMBERS(m_TargetPos, m_bIsSeeking)
};

// Base of those that walk to a place and look around for targets on the way.
class AIPlayerSubState_Walk : public Pooled<WalkState, AIPlayerSubState> {
public:
    void ReadState(StateReader& reader) const override {
        AIPlayerSubState::ReadState(reader);
        reader.Read<WalkState>(*this);
    }

protected:
    bool AutoStartRandomAimSkill() const override { return true; }
};

// Anywhere around, or back into the battle's circle when it is near the edge.
class AIPlayerSubState_RandomMove final : public AIPlayerSubState_Walk {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_RANDOM_MOVE;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;

protected:
    void OnAIStateStart() override;

private:
    MyInt3 GenerateMovePos() const;
    void OnMoveOver() { OnAIFinished(); }
};

class AIPlayerSubState_Stand final : public AIPlayerSubState {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_STAND;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;

protected:
    void OnAIStateStart() override;

private:
    bool m_bWaitForStart = false; // the battle isn't open yet
};

// Away from the enemy, though never out of the battle's circle. Nothing else counts meanwhile.
class AIPlayerSubState_Escape final : public AIPlayerSubState_Walk {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_ESCAPE;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;
    void OnExternalEvent(AIExternalEventType, int32_t) override {}

protected:
    void OnAIStateStart() override;

private:
    MyInt3 GenerateMovePos() const;
    MyInt3 AlongSunshine(MyInt3 direction) const;
};

// Into the circle that the safe area shrinks to.
class AIPlayerSubState_MoveToSafePlace final : public AIPlayerSubState_Walk {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_MOVE_TO_SAFE_PLACE;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;

protected:
    void OnAIStateStart() override;
};

class AIPlayerSubState_MoveToSunshineArea final : public AIPlayerSubState_Walk {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_MOVE_TO_SUNSHINE;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;

protected:
    void OnAIStateStart() override { TryMoveToSunshine(); }

private:
    void TryMoveToSunshine();
};

// Near the altar that it will open.
class AIPlayerSubState_MoveToAltar final : public AIPlayerSubState_Walk {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_MOVE_TO_ALTAR;
    static constexpr auto TARGET = &AILogic_Tribe::TryChangeTargetAltar;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;

protected:
    void OnAIStateStart() override;

private:
    int32_t m_nAltarObjId = -1;
};

// A ghost comes back to life where it is.
class AIPlayerSubState_SunRevive final : public AIPlayerSubState {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_SUN_REVIVE;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;

protected:
    void OnAIStateStart() override;

private:
    int32_t m_nFinishedWaitTime = 0; // milliseconds
};

} // namespace client
