#pragma once

#include "battle/flow/modes/combat_logic_base.h"

namespace client {

struct ChallengeWaveData {
    std::vector<int32_t> AIScoreList; // of each bot
    int32_t DieTribeCount = 0;
    int32_t CopySceneEventId = -1; // which brings the wave
    int32_t WaveTribeCount() const { return static_cast<int32_t>(AIScoreList.size()); }

    STATE_MEMBERS(AIScoreList, DieTribeCount, CopySceneEventId)
};

struct ChallengeState {
    OrderedMap<int32_t, ChallengeWaveData> m_ChallengeWaveDataDic; // by number
    int32_t m_WaveDataIndex = 0;                                   // the wave that is being fought

    STATE_MEMBERS(m_ChallengeWaveDataDic, m_WaveDataIndex)
};

// Waves of bots, each after the last one fell.
class CombatLogic_Challenge final : public CombatLogic_Base, protected ChallengeState {
public:
    CombatLogic_Challenge();
    void ReadState(StateReader& reader) const override;
    void OnCombatPreEnter() override;
    void OnCombatTribeDie(Obj_Tribe& objTribe, bool bForceEliminate) override;
    Waves GetWaves() const override;

private:
    static constexpr TeamType WAVES = TeamType::TWO; // people are always in the other team

    static bool StandsAgainstWaves(const Obj_Tribe& tribe);
    bool IsWaveCleared(const Obj_Tribe& fallen);
    void StartWave(const ChallengeWaveData& wave) const;
    void ShowWaveNum() const;
};

} // namespace client
