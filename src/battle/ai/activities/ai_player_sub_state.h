#pragma once

#include "battle/ai/ai_logic_base.h"
#include "core/log_util.h"
#include "core/my_action.h"
#include "core/text.h"

namespace client {

struct AITables;

// What a bot can be doing. Numbers without an activity are reserved.
CLIENT_ENUM(AIPlayerSubStateType, NONE = -1, APSST_TRACK_TARGET_TRIBE = 0, APSST_USE_MAINWEAPON_SKILL = 1,
            APSST_USE_SUBWEAPON_SKILL = 2, APSST_USE_DODGE_SKILL = 3, APSST_STAND = 4, APSST_ESCAPE = 5,
            APSST_PICK_RES = 6, APSST_PICK_WEAPON = 7, APSST_CAMPSITE = 8, APSST_CANCLE_CAMPSITE = 9,
            APSST_CHANGE_TALENT = 10, APSST_MOVE_TO_SAFE_PLACE = 11, APSST_HEAL_FRIEND = 12,
            APSST_ATTACK_NPC = 13, APSST_OPEN_HEAP = 14, APSST_OPEN_ALTAR = 15, APSST_RANDOM_MOVE = 16,
            APSST_SUN_REVIVE = 17, APSST_MOVE_TO_SUNSHINE = 18, APSST_ADD_HP_MAX = 19,
            APSST_ADD_MEAT_MAX = 20, APSST_HEAL_HP = 21, APSST_MOVE_TO_ALTAR = 22, APSST_TAKE_TOTEM = 23,
            COUNT = 24);

struct SubStateState {
    int32_t m_nTargetTribeObjId = -1; // the brain's when this began, as is the next
    int32_t m_nTargetNpcObjId = -1;
    uint32_t m_uAccumulatorTickTime = 0; // since this began; milliseconds, as all times
    int32_t m_nDuration = 0;
    bool m_bIsFinished = false;
    MyInt3 m_PosCache;       // at the last tick
    int32_t m_StandTime = 0; // that the bot hasn't moved
    int32_t m_nCheckAutoAimTime = 0;
    bool m_bIsCheckMoveToHealTarget = false;
    int32_t m_nCheckMoveToHealTargetTime = 0;

    STATE_MEMBERS(m_nTargetTribeObjId, m_nTargetNpcObjId, m_uAccumulatorTickTime, m_nDuration, m_bIsFinished,
                  m_PosCache, m_StandTime, m_nCheckAutoAimTime, m_bIsCheckMoveToHealTarget,
                  m_nCheckMoveToHealTargetTime)
};

// One of a bot's activities. The brain keeps an object for each and begins it again every time; what isn't
// set anew at a beginning stays from the last time.
//
// The class of an activity also says, in static members, which one it is (TYPE), how much a bot wants it
// (Rate), what the bot looks for before it weighs that (TARGET), and how long it lasts (Duration).
class AIPlayerSubState : public Pooled<SubStateState> {
public:
    static constexpr void (AILogic_Tribe::*TARGET)() = nullptr;

    void Init(AILogic_Tribe& brain, int32_t duration); // begins it
    virtual void OnAIStateTick(uint32_t uDeltaTimeMS);
    virtual void OnAIStateStop() {}
    virtual void OnExternalEvent(AIExternalEventType type, int32_t attackerObjId);
    virtual void ReadState(StateReader& reader) const;

protected:
    virtual void OnAIStateStart() = 0;
    virtual void CleanUpPosCacheAndTime();
    virtual bool AutoStartRandomAimSkill() const { return false; } // whether the bot aims as it goes
    void OnAIFinished();
    // An eligible attacker becomes the brain's target, and this is over.
    void OnBeAttack(int32_t attackerObjId);
    void TickMoveToHeal(uint32_t uDeltaTimeMS); // back to the friend that it heals
    bool TryPutWeaponAway();                    // unless an enemy is near

    AILogic_Tribe& Brain() const { return *m_OwnAI; }
    const AITables& Tables() const;
    Obj_Tribe& Bot() const;
    Obj_Tribe* TargetTribe() const; // none when it is gone, as is the next
    Obj_Npc* TargetNpc() const;

    // Walks there, or towards it as far as paths reach, and answers where that is.
    MyInt3 WalkTo(MyInt3 position, const MyAction<>& onOver = {});
    bool IsAt(MyInt3 position) const;

    // Only while somebody reads this bot's thoughts; ask the brain before making a costly text.
    template <typename... T>
    void Log(std::string_view format, const T&... args) const {
        LogUtil::LogAI(BotObjId(), DEBUG_AI_TYPE::AI_OTHER, Text::Format(format, args...));
    }

private:
    void RandomAimSkill();
    int32_t BotObjId() const;

    AILogic_Tribe* m_OwnAI = nullptr; // the owner
};

} // namespace client
