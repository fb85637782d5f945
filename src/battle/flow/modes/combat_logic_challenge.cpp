/*
 * Sends waves of bots, the next one when the last has fallen. The constructor builds the waves
 * from the scene's events and born points. Each bot that falls on the waves' side passes through
 * OnCombatTribeDie, where IsWaveCleared counts it; a cleared wave moves m_WaveDataIndex on, and
 * the next wave starts or the battle ends. Those who stand against the waves go through the base
 * class's elimination instead.
 */
#include "battle/flow/modes/combat_logic_challenge.h"

#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/events/combat_event_pool.h"
#include "battle/flow/scene_points.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/tables/tab_copy_scene_event.h"
#include "event/event_define.h"

namespace client {

CombatLogic_Challenge::CombatLogic_Challenge() : CombatLogic_Base(BattleType::CHALLENGE) {
    for (const auto& [id, rows] : TableManager::GetCopySceneEvent()) {
        const Tab_CopySceneEvent* row = rows[0];
        if (row->CopySceneId == CombatManager::Instance().CurBattleCopySceneId() && !row->IsTriggerByTime &&
            row->EventType == static_cast<int32_t>(CombatEventType::EVENT_REFRESH_TRIBE))
            m_ChallengeWaveDataDic.Add(row->WaveCount, {{}, 0, row->Id});
    }
    // Needs the waves from the loop above, as a point whose wave has no event is passed over. Each
    // score kept adds one bot to the size of its wave.
    for (const Tab_CopyScenePoint* point : ScenePoints(PointType::POINT_BORN))
        if (ChallengeWaveData* wave = m_ChallengeWaveDataDic.Find(point->WaveCount);
            wave && point->AIScore != -1)
            wave->AIScoreList.push_back(point->AIScore);
}

void CombatLogic_Challenge::ReadState(StateReader& reader) const {
    CombatLogic_Base::ReadState(reader);
    reader.Read<ChallengeState>(*this);
}

void CombatLogic_Challenge::OnCombatPreEnter() {
    CombatLogic_Base::OnCombatPreEnter();
    ShowWaveNum();
}

void CombatLogic_Challenge::OnCombatTribeDie(Obj_Tribe& objTribe, bool) {
    if (StandsAgainstWaves(objTribe)) {
        TryEliminatePlayer(&objTribe);
        return;
    }
    BookKill(objTribe);
    ShowBattleKillTip(objTribe, true, false);
    if (!IsWaveCleared(objTribe))
        return;
    ++m_WaveDataIndex;
    const ChallengeWaveData* wave = m_ChallengeWaveDataDic.Find(m_WaveDataIndex);
    // A wave without bots could not be cleared, since no death would ever bring its count to 0; it
    // ends the battle just as a missing one does.
    if (wave && wave->WaveTribeCount() > 0)
        StartWave(*wave);
    else
        OnCambatEnd();
}

// Bots do, too, beside people or without any: a team of which nobody is left has lost.
bool CombatLogic_Challenge::StandsAgainstWaves(const Obj_Tribe& tribe) {
    return !tribe.IsAI() || (!CombatUtil::IsCurrentModePK() && tribe.GetTeamType() != WAVES);
}

// The bots that are there from the beginning are no wave: the first that falls brings the first one.
bool CombatLogic_Challenge::IsWaveCleared(const Obj_Tribe& fallen) {
    ChallengeWaveData* wave = m_ChallengeWaveDataDic.Find(m_WaveDataIndex);
    if (!wave)
        return m_WaveDataIndex == 0;
    // Bots of another event are not counted, because the increment is reached only when the event
    // matches. Of three bots, the third to fall makes it 3 == 3.
    return fallen.SceneEventId() == wave->CopySceneEventId && ++wave->DieTribeCount == wave->WaveTribeCount();
}

void CombatLogic_Challenge::StartWave(const ChallengeWaveData& wave) const {
    for (int32_t score : wave.AIScoreList)
        CombatManager::Instance().GetTribeChooseDataContainer().AddAIAndInit(1, wave.CopySceneEventId, score);
    CombatManager::Instance().AddCombatEvent(wave.CopySceneEventId);
    ShowWaveNum();
}

// The first one is who is there from the beginning.
CombatLogic_Base::Waves CombatLogic_Challenge::GetWaves() const {
    return {m_WaveDataIndex, static_cast<int32_t>(m_ChallengeWaveDataDic.Size()) + 1};
}

void CombatLogic_Challenge::ShowWaveNum() const {
    CCEventDefine::UI_ShowTribeWaveNum.Enqueue(WaveText());
}

} // namespace client
