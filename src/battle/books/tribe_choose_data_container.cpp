/*
 * Fills the roster from the server's list or from the local player and bots, and gives access to
 * the local player's entry. Entries reach the list through AddPlayer, which records the local
 * player's position in m_MainPlayerIndex; the setters and getters go through that index, so it has
 * to change together with the list. The offline setters belong after AddMainPlayerForStandAlone,
 * as without a local player they write into a spare entry outside the roster. AddAIAndInit and
 * GenerateTribeChooseDatasInfo then hand over to TryInitTribeChooseData, which fills what is still
 * open.
 */
#include "battle/books/tribe_choose_data_container.h"

#include "battle/battle_host.h"
#include "battle/flow/combat_manager.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene_event.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/errors.h"
#include "core/log_util.h"

#include <algorithm>

namespace client {

void TribeChooseDataContainer::AddPlayer(TribeChooseData data, bool isMainPlayer) {
    constexpr size_t MOST = 1000; // far more than any battle's, but scripts name any number
    // The count rises only for bots in this debug mode: the first finds 0 and gets in, the second
    // finds 1 and is dropped without a message.
    if (GlobalConfig::IsDebugOneAI() && data.IsAI && m_CurAICount++ > 0)
        return;
    // Thrown before the index and the list change, so both still fit together afterwards.
    if (m_TribeChooseDataList.size() >= MOST)
        throw ArgumentError("a battle has room for " + std::to_string(MOST) + " tribes");
    if (isMainPlayer) {
        m_MainPlayerIndex = static_cast<int32_t>(m_TribeChooseDataList.size());
        data.ForceType = ForceType::OWN;
    }
    m_TribeChooseDataList.push_back(std::move(data));
}

void TribeChooseDataContainer::AddAllPlayersForOnline(const std::vector<UserReadyChooseData>& users) {
    CleanUpTribeChooseDataList();
    // Passing a user on keeps only its TribeChooseData part, so IsMainPlayer has to travel as an
    // argument of its own.
    for (const UserReadyChooseData& user : users)
        AddPlayer(user, user.IsMainPlayer);
}

void TribeChooseDataContainer::AddMainPlayerForStandAlone(
    int32_t nTribeBaseID, TeamType /*teamType*/, int32_t maxMerCount, int32_t curMerCount,
    const OrderedMap<int32_t, int32_t>& talentDic, const std::vector<int32_t>& clothes,
    const OrderedMap<int32_t, int32_t>& communicationDic) {
    const BattleHost::LocalPlayer player = BattleHost::Instance().GetLocalPlayer();
    TribeChooseData data;
    data.Guid = player.Guid;
    data.TribeBaseID = nTribeBaseID;
    data.PlayerName =
        player.UserName.empty() ? TextHelper::GetStrDicByID(TextId::YOUR_TRIBE) : player.UserName;
    // The bots added by count go to team TWO, which makes them this player's enemies in
    // InitAIBaseInfo.
    data.TeamType = TeamType::ONE;
    data.BornMaxMerCount = maxMerCount;
    data.BornCurMerCount = curMerCount;
    data.TalentInfo = talentDic;
    data.Clothes = clothes;
    data.CommunicationInfo = communicationDic;
    data.IconType = player.IconType;
    data.IconId = player.IconId;
    data.SocialIconUrl = player.SocialIconUrl;
    data.IconBgId = player.IconBgId;
    data.Level = std::max(player.Lv, 1); // who isn't signed in has none
    AddPlayer(std::move(data), true);
}

void TribeChooseDataContainer::AddAIForStandAloneByTeam(TeamType nAITeamNum, const std::string& strAIName) {
    TribeChooseData data;
    data.PlayerName = strAIName;
    data.TeamType = nAITeamNum;
    data.IsAI = true;
    data.Level = 1;
    AddPlayer(std::move(data), false);
}

// Clears the local player's entry too, so AddMainPlayerForStandAlone has to come after this call.
void TribeChooseDataContainer::AddAIForStandAloneByCount(int32_t nAICount) {
    CleanUpTribeChooseDataList();
    for (int32_t i = 0; i < nAICount; ++i)
        AddAIForStandAloneByTeam(TeamType::TWO, "");
}

void TribeChooseDataContainer::AddAIAndInit(int32_t nAICount, int32_t copySceneEventId, int32_t score) {
    for (int32_t i = 0; i < nAICount; ++i)
        AddAIForStandAloneByTeam(TeamType::TWO, "");
    // Without the event's row the bots stay in the roster unprepared, and the next preparation
    // takes them up.
    if (const Tab_CopySceneEvent* row = TableManager::GetCopySceneEventByID(copySceneEventId, 0))
        TryInitTribeChooseData(row->WaveCount, score);
}

void TribeChooseDataContainer::CleanUpTribeChooseDataList() {
    m_TribeChooseDataList.clear();
    m_MainPlayerIndex = -1;
}

void TribeChooseDataContainer::AddMainPlayerTalentInfoForStandAlone(int32_t id, int32_t level) {
    MainPlayerTribeChooseData().TalentInfo.Add(id, level);
}

void TribeChooseDataContainer::AddMainPlayerCommunicationInfoForStandAlone(int32_t id, int32_t index) {
    // The slot is the key here, so a second card for the same slot replaces the first.
    MainPlayerTribeChooseData().CommunicationInfo[index] = id;
}

void TribeChooseDataContainer::SetMainPlayerClothesForStandAlone(int32_t head, int32_t body, int32_t hand,
                                                                 int32_t leg) {
    MainPlayerTribeChooseData().Clothes = {head, body, hand, leg};
}

void TribeChooseDataContainer::SetMainPlayerSkillIds(int32_t nCampsiteConfigId, int32_t nDodgeSkillId,
                                                     int32_t nTauntId) {
    // Only warns: a -1 is stored all the same, and InitClothes later puts the default in its
    // place.
    if (nCampsiteConfigId == -1 || nDodgeSkillId == -1 || nTauntId == -1)
        LogUtil::WarningLog("camp skill id {0} dodge skill id {1} taunt skill id {2}", nCampsiteConfigId,
                            nDodgeSkillId, nTauntId);
    TribeChooseData& data = MainPlayerTribeChooseData();
    data.CampsiteConfigId = nCampsiteConfigId;
    data.DodgeSkillId = nDodgeSkillId;
    data.TauntId = nTauntId;
}

void TribeChooseDataContainer::GenerateTribeChooseDatasInfo() {
    TryInitTribeChooseData(0, CombatManager::Instance().AverageScore());
}

TribeChooseData& TribeChooseDataContainer::MainPlayerTribeChooseData() {
    return m_MainPlayerIndex == -1 ? m_NoMainPlayer
                                   : m_TribeChooseDataList[static_cast<size_t>(m_MainPlayerIndex)];
}

TribeChooseData* TribeChooseDataContainer::GetMainPlayerTribeChooseData() {
    return m_MainPlayerIndex == -1 ? nullptr : &m_TribeChooseDataList[static_cast<size_t>(m_MainPlayerIndex)];
}

std::vector<TribeChooseData*> TribeChooseDataContainer::GetMainPlayerTeamList() {
    std::vector<TribeChooseData*> list;
    const TribeChooseData* own = GetMainPlayerTribeChooseData();
    // Without a local player the list comes out empty.
    for (TribeChooseData& data : m_TribeChooseDataList)
        if (own && &data != own && data.TeamType == own->TeamType)
            list.push_back(&data);
    return list;
}

} // namespace client
