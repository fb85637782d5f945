#pragma once

#include "battle/ai/ai_logic_npc_base.h"

namespace client {

struct BoxAIState {
    int32_t m_curAIPointId = -1; // it walks there
    MyInt3 m_targetPos;
    bool m_onPath = false;
    int32_t m_nCurSummondNpcIndex = 0;
    bool m_bIsSummonedOver = false;
    std::vector<int32_t> m_SummonedNpcObjIdList;
    bool m_bFirstInLive = true;

    STATE_MEMBERS(m_curAIPointId, m_targetPos, m_onPath, m_nCurSummondNpcIndex, m_bIsSummonedOver,
                  m_SummonedNpcObjIdList, m_bFirstInLive)
};

// A box: it appears, goes its way from point to point and takes fright when it is hit, and its group with it.
// At the end it stays, or leaves the battle if it has a skill for that.
class AILogic_Npc_001 final : public Pooled<BoxAIState, AILogic_Npc_Base> {
public:
    void Tick(uint32_t uDeltaTimeMS) override; // once a second
    void ReadState(StateReader& reader) const override;

    int32_t CurAIPointId() const override { return m_curAIPointId; }

    void TriggerBeHitAI(int32_t nLastHp, int32_t nCurHp, Obj_Character* attacker) override;
    void TriggerUseCorpseAI() override;
    void TriggerUseDisappearAI() override;
    void TriggerScareAI(int32_t nSourceObjId, std::vector<int32_t>& notifyList) override;
    MyFactor GetSummonedNpcPercent() const override;
    int32_t GetCurSummondNpcWave() const override { return m_nCurSummondNpcIndex; }

protected:
    void OnAIStart() override { m_bFirstInLive = true; }
    void ChangeAIState(AINpcState toState) override;
    void LoadState(AINpcState state) override;
    void OnSkillEnd(int32_t nSkillId) override;

private:
    void BeginLive();
    void BeginDisappear();
    void GoOnAfterHit();
    void Die();
    void BuildPathWithId(int32_t pointId);
    void GoOn();
};

} // namespace client
