#pragma once

#include "battle/ai/ai_logic_base.h"
#include "core/define/obj_type.h"
#include "event/time_event_pool.h"

namespace client {

struct Tab_NpcAIRule;
struct Tab_ObjNpcBaseAttr;

CLIENT_ENUM(AINpcState, NS_APPEAR = 0, NS_LIVE = 1, NS_IDLE = 2, NS_PURSUE = 3, NS_BACK = 4, NS_ATTACK = 5,
            NS_BE_HIT = 6, NS_SCARE = 7, NS_DISAPPEAR = 8, NS_CORPSE = 9, NS_DEATH = 10);

struct NpcAIState {
    AINpcState m_curAINpcState = AINpcState::NS_APPEAR;
    int32_t m_nIntervalTime = 0;         // until the next thought, in milliseconds; below 0 it is always due
    uint32_t m_uAccumulatorTickTime = 0; // since the interval began
    bool m_bIsEnableTick = false;        // that time passes; from the first event on
    bool m_bIsFirstFrame = true;

    STATE_MEMBERS(m_curAINpcState, m_nIntervalTime, m_uAccumulatorTickTime, m_bIsEnableTick, m_bIsFirstFrame)
};

// An NPC that acts by itself: states that begin with a skill of their own, which plays an animation, a sound
// and an effect and ends with the animation. What follows is up to the kind of NPC.
class AILogic_Npc_Base : public Pooled<NpcAIState, AILogic_Base> {
public:
    void Init(Obj_Character* owner) override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    AINpcState CurAINpcState() const { return m_curAINpcState; }

    // What the NPC tells.
    virtual void TriggerBeHitAI(int32_t nLastHp, int32_t nCurHp, Obj_Character* attacker) = 0;
    virtual void TriggerUseCorpseAI() = 0;
    virtual void TriggerUseDisappearAI() { m_bIsEnableTick = true; }
    virtual void TriggerScareAI(int32_t /*nSourceObjId*/, std::vector<int32_t>& /*notifyList*/) {}
    void ReceiveSkillEnd(int32_t nSkillId) { OnSkillEnd(nSkillId); }

    virtual MyFactor GetSummonedNpcPercent() const { return MyFactor::zero; }
    virtual int32_t GetCurSummondNpcWave() const { return 0; }
    virtual int32_t CurAIPointId() const { return -1; } // of its way: where it is going

protected:
    virtual void OnAIStart() = 0;
    virtual void LoadState(AINpcState state) = 0;
    virtual void OnSkillEnd(int32_t nSkillId);
    // What is dead stays so. Entering the current state begins it anew.
    virtual void ChangeAIState(AINpcState toState);

    int32_t SkillIdOf(NpcAnimationType type) const; // -1 for none
    bool HasSkill(NpcAnimationType type) const { return SkillIdOf(type) != -1; }
    void UseSkill(NpcAnimationType type);
    void UseSkill(int32_t nSkillId, const Obj_Tribe& target);

    void GenerateRandomIntervalTime();
    void InitRandomIntervalTime();
    bool IntervalTimeOver() const;

    Obj_Npc* m_OwnObjNpc = nullptr; // the owner
    const Tab_ObjNpcBaseAttr* m_Row = nullptr;
    const Tab_NpcAIRule* m_TabAIRule = nullptr;

private:
    void OnSkillTimeOver(std::span<const int32_t, TIME_EVENT_PARAMS> params);
};

} // namespace client
