#pragma once

#include "battle/ai/activities/ai_player_sub_state.h"
#include "battle/ai/ai_logic_tribe.h"

// The activities that go for something on the map, and those about the campsite. What the bot went for
// happens by itself once it stands there.
namespace client {

class Obj_Openable;
class Obj_Pedestal;

struct ObjectiveState {
    int32_t m_nObjId = -1;
    int32_t m_nCount = 0; // retries, or milliseconds since the last check

    STATE_MEMBERS(m_nObjId, m_nCount)
};

class AIPlayerSubState_Objective : public Pooled<ObjectiveState, AIPlayerSubState> {
public:
    void ReadState(StateReader& reader) const override {
        AIPlayerSubState::ReadState(reader);
        reader.Read<ObjectiveState>(*this);
    }

protected:
    bool AutoStartRandomAimSkill() const override { return true; }
    bool IsOutOfArea(const Obj& obj) const; // or soon will be
    // Stands within reach of what it opens. False, and the activity is over, when it can't get there or
    // others want the same.
    bool StayInReach(const Obj_Openable& obj, MyFactor standWaitTime);
};

class AIPlayerSubState_PickRes final : public AIPlayerSubState_Objective {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_PICK_RES;
    static constexpr auto TARGET = &AILogic_Tribe::TryChangeTargetRes;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;

protected:
    void OnAIStateStart() override;
    void CleanUpPosCacheAndTime() override; // not for the same item as last time

private:
    void OnMoveOver() { OnAIFinished(); }
};

class AIPlayerSubState_OpenHeap final : public AIPlayerSubState_Objective {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_OPEN_HEAP;
    static constexpr auto TARGET = &AILogic_Tribe::TryChangeTargetHeap;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;

protected:
    void OnAIStateStart() override;
};

// From a stand that nobody guards. It is worth as much to a bot as a heap.
class AIPlayerSubState_TakeTotem final : public AIPlayerSubState_Objective {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_TAKE_TOTEM;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;

protected:
    void OnAIStateStart() override;

private:
    static Obj_Pedestal* FindStand(const AILogic_Tribe& brain);
};

class AIPlayerSubState_OpenAltar final : public AIPlayerSubState_Objective {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_OPEN_ALTAR;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;

protected:
    void OnAIStateStart() override;
};

class AIPlayerSubState_HealFriend final : public AIPlayerSubState_Objective {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_HEAL_FRIEND;
    static constexpr auto TARGET = &AILogic_Tribe::TryFindDeadFriend;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;
    void OnExternalEvent(AIExternalEventType type, int32_t attackerObjId) override;

protected:
    void OnAIStateStart() override;
};

class AIPlayerSubState_Campsite final : public AIPlayerSubState {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_CAMPSITE;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;

protected:
    void OnAIStateStart() override;

private:
    bool m_bIsHealed = false;
    int32_t m_nFinishedWaitTime = 0; // after that, in milliseconds
};

class AIPlayerSubState_CancleCampsite final : public AIPlayerSubState {
public:
    static constexpr auto TYPE = AIPlayerSubStateType::APSST_CANCLE_CAMPSITE;
    static MyFactor Rate(const AILogic_Tribe& brain);
    static int32_t Duration(const AITables& tables);
    void OnAIStateTick(uint32_t uDeltaTimeMS) override;
    void OnExternalEvent(AIExternalEventType type, int32_t attackerObjId) override;

protected:
    void OnAIStateStart() override;
};

} // namespace client
