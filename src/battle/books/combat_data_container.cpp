/*
 * Keeps the battle's books: a record for each player by guid, one for each team, and a list of
 * kills. The dictionary owns the player records and m_Teams the team records, while the lists
 * beside them hold plain pointers in the order of joining. TryAddTribeCombatData must come first
 * for a player, as the updates by guid do nothing without a record and the queries then answer
 * null or 0.
 */
#include "battle/books/combat_data_container.h"

#include "battle/books/tribe_choose_data.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/impact/impact_logic.h"
#include "config/tables/tab_battle_resource.h"
#include "config/tables/table_manager.h"
#include "event/event_define.h"

namespace client {

namespace {

int32_t MerUpperLimitOf(const Obj_Tribe& tribe) {
    return tribe.GetCurRedMerUpperLimit() + tribe.GetCurYellowMerUpperLimit();
}

// -1 unless the killer still has that card.
int32_t HeldCard(const Obj_Tribe& killer, int32_t talentCardId) {
    // An id of 0 or less means that no card did it.
    if (talentCardId <= 0 || !killer.ObjTalentLogic())
        return -1;
    for (const auto& [slot, card] : killer.ObjTalentLogic()->WeaponTalentDataDic())
        if (card.TabTalentCardId() == talentCardId)
            return talentCardId;
    return -1;
}

// Gives -1 for a tribe without talent logic, which RecordKillData then uses as a key like any card
// id.
int32_t EquippedCard(const Obj_Tribe& tribe) {
    return tribe.ObjTalentLogic() ? tribe.ObjTalentLogic()->GetCurEquipedTalentCardId() : -1;
}

} // namespace

// The kills and lists point into the records, so they are emptied before the owners are. Pointers
// handed out earlier are dead after this.
void CombatDataContainer::CleanUp() {
    m_KillCombatDataList.clear();
    m_TeamCombatDataList.clear();
    m_Teams.clear();
    m_playerCombatDataList.clear();
    m_playerCombatDataDic.Clear();
    m_nNpcCount = 0;
}

// Reports players and then teams, in the order of joining. Kills and m_nNpcCount are not reported,
// so a difference in them doesn't show here.
void CombatDataContainer::ReadState(StateReader& reader) const {
    for (const PlayerCombatData* player : m_playerCombatDataList)
        player->ReadState(reader);
    for (const TeamCombatData* team : m_TeamCombatDataList)
        reader.Read(*team);
}

void CombatDataContainer::TryAddTribeCombatData(uint64_t lGuid, int32_t nObjId,
                                                const TribeChooseData& tribeChooseData, bool bIsCleanItem) {
    // A known guid keeps its record with deaths and kills, and its level isn't added to the team
    // again. Only the ghost flag and, on request, the items are reset.
    if (PlayerCombatData* player = GetTribeCombatData(lGuid)) {
        player->SetIsGhost(false);
        if (bIsCleanItem)
            player->SceneItems.Clear();
        return;
    }
    auto made = std::make_unique<PlayerCombatData>();
    PlayerCombatData& player = *made;
    player.Guid = lGuid;
    player.ObjId = nObjId;
    player.IsAI = tribeChooseData.IsAI;
    player.TribeBaseId = tribeChooseData.TribeBaseID;
    player.TeamType = tribeChooseData.TeamType;
    player.ForceType = tribeChooseData.ForceType;
    player.RoleName = tribeChooseData.PlayerName;
    // Assigns just the PlayerProfile base of the record, not the whole of it.
    static_cast<PlayerProfile&>(player) = tribeChooseData;
    player.BadgeLevel = tribeChooseData.Level;
    player.SetIsGhost(false); // before it is listed
    m_playerCombatDataList.push_back(&player);
    // Moving the owner doesn't move the record, so the pointer listed above and the reference used
    // below stay valid.
    m_playerCombatDataDic.Add(lGuid, std::move(made));
    // Needs TeamType, ForceType and BadgeLevel to be filled in. AddDefaultTalentCard passes on
    // only the guid, so the record is in the dictionary before that call.
    TryAddTeamCombatData(player);
    AddDefaultTalentCard(player);
}

void CombatDataContainer::TryAddTeamCombatData(const PlayerCombatData& player) {
    TeamCombatData* team = GetTeamCombatData(player.TeamType);
    if (!team) {
        // The list keeps the address of the new element, so m_Teams must be a container that
        // doesn't move its elements as it grows.
        team = m_TeamCombatDataList.emplace_back(&m_Teams.emplace_back());
        team->TeamType = player.TeamType;
        team->ForceType = player.ForceType;
    }
    // Players of level 10 and 12 make a total of 22. The first of them also gave the team its
    // ForceType.
    team->TotalLevel += player.BadgeLevel;
}

// Cards that the tribe already holds when it joins are entered as if it had just received them.
void CombatDataContainer::AddDefaultTalentCard(const PlayerCombatData& player) {
    if (const TalentLogic* talents = player.FindTalents())
        for (const auto& [slot, card] : talents->WeaponTalentDataDic())
            OnAddTalentCard(player.Guid, slot, &card);
}

PlayerCombatData* CombatDataContainer::GetTribeCombatData(uint64_t lGuid) const {
    const std::unique_ptr<PlayerCombatData>* player = m_playerCombatDataDic.Find(lGuid);
    return player ? player->get() : nullptr;
}

TeamCombatData* CombatDataContainer::GetTeamCombatData(TeamType nTeamType) const {
    for (TeamCombatData* team : m_TeamCombatDataList)
        if (team->TeamType == nTeamType)
            return team;
    return nullptr;
}

// Null without a main player, and also while that player has no record yet.
PlayerCombatData* CombatDataContainer::GetMainPlayerData() const {
    const Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer();
    return mainPlayer ? GetTribeCombatData(mainPlayer->Guid()) : nullptr;
}

// The main player is in the list too, and so are dead members, since only the team is compared.
// Without a main player the list is empty.
std::vector<PlayerCombatData*> CombatDataContainer::GetMainPlayerTeamDataList() const {
    std::vector<PlayerCombatData*> list;
    const Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer();
    for (PlayerCombatData* player : m_playerCombatDataList)
        if (mainPlayer && player->TeamType == mainPlayer->GetTeamType())
            list.push_back(player);
    return list;
}

std::vector<int32_t> CombatDataContainer::GetTeamAllPlayerObjIdList(TeamType teamType) const {
    std::vector<int32_t> list;
    for (const PlayerCombatData* player : m_playerCombatDataList)
        if (player->TeamType == teamType)
            list.push_back(player->ObjId);
    return list;
}

std::vector<uint64_t> CombatDataContainer::GetTeamAllPlayerGuidList(TeamType teamType) const {
    std::vector<uint64_t> list;
    for (const PlayerCombatData* player : m_playerCombatDataList)
        if (player->TeamType == teamType)
            list.push_back(player->Guid);
    return list;
}

// The victim is required, but a death without a killer is recorded as well. Limits, cards and
// buffs are copied as they are at this moment, while VictimData and KillerData point to records
// that go on changing.
void CombatDataContainer::RecordKillData(const Obj_Tribe* killer, const Obj_Tribe* victim,
                                         PlayerDieType type) {
    if (!victim)
        return;
    KillCombatData kill;
    kill.VictimData = GetTribeCombatData(victim->Guid());
    kill.VictimCurMaxMerNum = MerUpperLimitOf(*victim);
    kill.VictimTalentCardId = EquippedCard(*victim);
    kill.Time = CombatManager::Instance().GetOpenAccmulatorTickTime();
    kill.Type = type;
    if (killer) {
        if (PlayerCombatData* data = GetTribeCombatData(killer->Guid())) {
            // Counts by the pair of cards equipped now: a killer with card 7 against a victim with
            // card 3 raises {7, 3} by one.
            ++data->WeaponKillData[{EquippedCard(*killer), kill.VictimTalentCardId}];
            kill.KillerData = data;
            // This is the card that the victim names as its killer's, which may differ from the
            // equipped one. It becomes -1 if the killer no longer has it.
            kill.TalentCardId = HeldCard(*killer, victim->KillerTechCardId());
        }
        // Filled in even when the killer has no record of its own.
        kill.KillerCurMaxMerNum = MerUpperLimitOf(*killer);
        if (ImpactLogic* impacts = killer->ObjImpactLogic())
            kill.KillerActiveBuffs = impacts->GetAltarBuffs();
    }
    m_KillCombatDataList.push_back(std::move(kill));
}

void CombatDataContainer::TryAddDieTimes(uint64_t lGuid, int32_t nTimes) {
    if (PlayerCombatData* player = GetTribeCombatData(lGuid))
        player->DieTimes += nTimes;
}

void CombatDataContainer::TryUpdateDeathStatus(uint64_t lGuid, bool bIsDeath) {
    if (PlayerCombatData* player = GetTribeCombatData(lGuid))
        player->IsDeath = bIsDeath;
}

// The time is stored for any player with a record, but only the main player's is announced to the
// display, and only when it is above 0.
void CombatDataContainer::TryUpdateReviveTime(uint64_t lGuid, int32_t nReviveCDTime) {
    PlayerCombatData* player = GetTribeCombatData(lGuid);
    if (!player)
        return;
    player->ReviveTime = nReviveCDTime;
    const Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer();
    if (nReviveCDTime > 0 && mainPlayer && mainPlayer->ObjID() == player->ObjId)
        Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(
            CLEventDefine::UI_DeathBarRoot_UpdateCDTime,
            {static_cast<int32_t>(static_cast<float>(nReviveCDTime) * 0.001f)});
}

int32_t CombatDataContainer::GetTribeDieTimes(uint64_t nGuid) const {
    const PlayerCombatData* player = GetTribeCombatData(nGuid);
    return player ? player->DieTimes : 0;
}

// Points into the live record: later changes show through it, and CleanUp ends its life. Null
// means an unknown guid.
const CountDic* CombatDataContainer::GetPlayerAllSceneItem(uint64_t lGuid) const {
    const PlayerCombatData* player = GetTribeCombatData(lGuid);
    return player ? &player->SceneItems : nullptr;
}

int32_t CombatDataContainer::GetPlayerSceneItemNum(uint64_t lGuid, int32_t nItemId) const {
    const PlayerCombatData* player = GetTribeCombatData(lGuid);
    return player ? player->GetSceneItemNumById(nItemId) : 0;
}

// Adds up the counts of all kinds of item, so 3 of one and 2 of another give 5.
int32_t CombatDataContainer::GetPlayerAllResourceNum(uint64_t lGuid) const {
    int32_t total = 0;
    if (const CountDic* items = GetPlayerAllSceneItem(lGuid))
        for (const auto& [itemId, count] : *items)
            total += count;
    return total;
}

// Weighs each count by its row's Exp: 3 items worth 5 and 2 worth 10 give 35. An item without a
// row adds nothing.
int32_t CombatDataContainer::GetPlayerAllResourceExp(uint64_t lGuid) const {
    int32_t total = 0;
    if (const CountDic* items = GetPlayerAllSceneItem(lGuid))
        for (const auto& [itemId, count] : *items)
            if (const Tab_BattleResource* row = TableManager::GetBattleResourceByID(itemId, 0))
                total += count * row->Exp;
    return total;
}

} // namespace client
