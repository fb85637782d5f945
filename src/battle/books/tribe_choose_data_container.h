#pragma once

#include "battle/books/tribe_choose_data.h"
#include "core/math/my_int3.h"

#include <deque>

namespace client {

// Who fights: the battle server's list, or the local player with bots. Before the tribes are made, the
// preparation chooses what is still open, with the same draws on every client. Entries stay where they are
// until the roster is emptied.
class TribeChooseDataContainer {
public:
    // Building the roster.
    void AddAllPlayersForOnline(const std::vector<UserReadyChooseData>& users);
    // Level and looks are those of the signed-in player.
    void AddMainPlayerForStandAlone(int32_t nTribeBaseID, TeamType teamType, int32_t maxMerCount,
                                    int32_t curMerCount, const OrderedMap<int32_t, int32_t>& talentDic,
                                    const std::vector<int32_t>& clothes,
                                    const OrderedMap<int32_t, int32_t>& communicationDic);
    void AddAIForStandAloneByTeam(TeamType nAITeamNum, const std::string& strAIName);
    void AddAIForStandAloneByCount(int32_t nAICount); // and nobody else
    void AddAIAndInit(int32_t nAICount, int32_t copySceneEventId, int32_t score);
    void CleanUpTribeChooseDataList();

    // Of the local player's entry, offline.
    void AddMainPlayerTalentInfoForStandAlone(int32_t id, int32_t level); // keeps a card that is there
    void AddMainPlayerCommunicationInfoForStandAlone(int32_t id, int32_t index);
    void SetMainPlayerClothesForStandAlone(int32_t head, int32_t body, int32_t hand, int32_t leg);
    void SetMainPlayerSkillIds(int32_t nCampsiteConfigId, int32_t nDodgeSkillId, int32_t nTauntId);

    // Prepare all entries that aren't yet.
    void GenerateTribeChooseDatasInfo();
    void TryInitTribeChooseData(int32_t waveCount, int32_t curAIScore);

    std::deque<TribeChooseData>& TribeChooseDataList() { return m_TribeChooseDataList; }
    const std::deque<TribeChooseData>& TribeChooseDataList() const { return m_TribeChooseDataList; }
    TribeChooseData& MainPlayerTribeChooseData(); // an empty one without a local player
    TribeChooseData* GetMainPlayerTribeChooseData();
    std::vector<TribeChooseData*> GetMainPlayerTeamList(); // without himself
    MyInt3 MainPlayerBornPos() const { return m_MainPlayerBornPos; }

private:
    void AddPlayer(TribeChooseData data, bool isMainPlayer);
    template <typename Step>
    void ForEachNew(const Step& step);
    std::vector<int32_t> BornPointsOf(int32_t copySceneId, int32_t waveCount) const;
    void InitBornPosByWave(int32_t copySceneId, int32_t waveCount);
    void InitBornPosByRandom(int32_t copySceneId, int32_t waveCount);
    void InitBornPosByTeam(const std::vector<int32_t>& pointIds);
    void KeepMainPlayerBornPos();
    int32_t GetRandomTabAIRuleId(int32_t copySceneId, int32_t score);
    void InitAIBaseInfo(TribeChooseData& data);
    bool InitBotBaseInfo(TribeChooseData& data); // false without a tribe for it
    static void InitClothes(TribeChooseData& data);
    static void InitTalents(TribeChooseData& data);

    std::deque<TribeChooseData> m_TribeChooseDataList; // whose entries stay where they are
    TribeChooseData m_NoMainPlayer;
    int32_t m_MainPlayerIndex = -1;
    MyInt3 m_MainPlayerBornPos;
    int32_t m_CurAICount = 0;                  // while only one is wanted
    OrderedMap<int32_t, int32_t> m_AIRuleDict; // how many bots follow each rule
};

} // namespace client
