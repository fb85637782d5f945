/*
 * Adds one finished battle to a player's totals, counts of use, list of latest battles and goals.
 * RecordBattle does it in one pass and renews the season and the goals before it adds to them, so
 * that the battle counts for the present ones.
 */
#include "local_server/battles/battle_books.h"

#include "config/tables/table_manager.h"
#include "local_server/battles/settlement.h"
#include "local_server/players/goals.h"
#include "local_server/players/letters.h"
#include "local_server/players/seasons.h"

#include <algorithm>
#include <utility>

namespace client {

using namespace ClientLobbyLuaMessage;
using CommonMessage::Msg_PlayerCombatData;

namespace {

constexpr size_t KEPT = 20; // records

// The fields hold sums, so a mean needs PlayCount: places 1 and 4 leave a RankOverlay of 5 after
// two battles. Time is added in whole seconds, 90500 ms as 90.
void Add(LuaMsg_PlayerData& deeds, const Msg_PlayerCombatData& own) {
    ++deeds.PlayCount;
    deeds.AceCount += own.Rank == 1;
    deeds.KillCount += own.EliminateTribeNum;
    deeds.DeadCount += own.DieTimes;
    deeds.RankOverlay += own.Rank;
    deeds.SurviveOverlay += static_cast<int32_t>(own.BattleTime / 1000);
    deeds.SelfHealingCount += own.HealSelfCount;
    deeds.DodgeCount += own.DodgeCount;
    deeds.UsedWeaponCount += own.UsedWeaponCount;
    deeds.GetResOverlay += own.Res;
    deeds.SacrificeCount += own.SacrificeCount;
    deeds.PickUpResourceBoxCount += own.PickUpResourceBoxCount;
    deeds.RecoverRes += own.RecoverRes;
    deeds.StandTime += own.StandTime;
}

// One more use of a tribe or a card.
template <typename Record>
void CountUse(std::vector<Record>& records, int32_t Record::* id, int32_t used) {
    const auto record = std::ranges::find(records, used, id);
    if (record == records.end())
        records.push_back({{}, used, 1});
    else
        ++record->Count;
}

// The newest first.
template <typename T>
void Keep(std::vector<T>& list, T value) {
    list.insert(list.begin(), std::move(value));
    // The smaller size is taken so that a short list isn't filled up with empty entries; a 21st
    // entry pushes out the oldest.
    list.resize(std::min(list.size(), KEPT));
}

} // namespace

void RecordBattle(Player& player, const Msg_PlayerCombatData& own, int32_t battleId, int32_t changeOfScore) {
    constexpr uint32_t LEAST_TIME = 60000; // milliseconds, or it wasn't a battle
    const int32_t card = own.TalentCardIds.empty() ? 0 : own.TalentCardIds[0];
    player.winCount += own.Rank == 1;
    // The score is read as it stands and changeOfScore is only noted below, so the caller has to
    // apply the change first.
    player.maxScore = std::max(player.maxScore, player.score);
    RenewSeason(player);
    player.season = std::max(player.season, CurrentSeason());
    Add(player.deeds, own);
    Add(player.seasonDeeds, own);
    // Ids without a row in the tables are left out of the counts of use, though the list of
    // battles keeps them as told.
    if (TableManager::GetObjTribeBaseAttrByID(own.TribeId, 0))
        CountUse(player.usedTribes, &LuaMsg_PlayerUsedTribeRecord::TribeId, own.TribeId);
    for (const int32_t id : own.TalentCardIds)
        if (TableManager::GetTalentCardByID(id, 0))
            CountUse(player.usedCards, &LuaMsg_PlayerUsedTalentCardRecord::TalentCardId, id);
    if (battleId != 0) {
        // These lists run in parallel, one index being one battle, so each needs exactly one entry
        // here. The exchange empties beaten, so its text belongs to this battle alone.
        Keep(player.battles.BattleRecordTime, TimeText() + "\n" + std::exchange(player.beaten, ""));
        Keep(player.battles.BattleRecordMode, battleId);
        Keep(player.battles.BattleRecordUseTalentCard, card);
        Keep(player.battles.BattleRecordUseTribe, own.TribeId);
        Keep(player.battles.BattleRecordKillCount, own.EliminateTribeNum);
        Keep(player.battles.BattleRecordRank, own.Rank);
        Keep(player.battles.BattleRecordScore, player.score);
        Keep(player.battles.BattleRecordChangeScore, changeOfScore);
    }
    Goals::Renew(player);
    const bool wasBattle = own.BattleTime >= LEAST_TIME;
    // A bool counts as 1 or 0: a battle of 59999 ms adds nothing to BATTLES and TOP_FIVE, while
    // the other deeds count at any length.
    Goals::Count(player, Deed::BATTLES, wasBattle);
    Goals::Count(player, Deed::TRIBES, own.EliminateTribeNum);
    Goals::Count(player, Deed::VICTORIES, own.Rank == 1);
    Goals::Count(player, Deed::TOP_FIVE, wasBattle && own.Rank <= LastOfTheBest(battleId));
    Goals::Count(player, Deed::WARRIORS, own.EliminateMerNum);
}

} // namespace client
