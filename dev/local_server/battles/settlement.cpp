/*
 * Turns a battle's records into what the player gets: points, shells, experience, boxes and an
 * entry in his books. SettleBattle takes his own record from the front of the list, lets GainsOf
 * compute from it and the score he had before, adds CardsPay, writes the gains into the player and
 * fills the answer. MiddlePlace sets the rank at which GainsOf neither gives nor takes points.
 * WaveCount and LastOfTheBest only read the tables.
 */
#include "local_server/battles/settlement.h"

#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_copy_scene_event.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "local_server/battles/battle_books.h"
#include "local_server/players/possessions.h"
#include "local_server/players/time_boxes.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace client {

using namespace ClientLobbyLuaMessage;
using CommonMessage::Msg_PlayerCombatData;

namespace {

struct Gains {
    int32_t score, gold, exp;
};

// Whoever is among the first half climbs; nobody falls from the lowest step. The first minute brings as much
// as the next three, so that nothing is gained by leaving at once.
Gains GainsOf(const Msg_PlayerCombatData& record, int32_t middle, int32_t score) {
    // With a middle of 13, half is 12: rank 1 brings 24 points, rank 13 none, and 25 or worse
    // takes 24, or just what he has if that is less. First after 600 seconds with 3 tribes
    // eliminated, he gets 20 + 30 + 60 = 110 shells and 10 + 60 + 15 = 85 experience. `middle` has
    // to be above 1, else half would be 0 and nothing could be divided by it.
    const int32_t half = middle - 1;
    const int32_t places = std::clamp(middle - record.Rank, -half, half);
    const auto seconds = static_cast<int32_t>(record.BattleTime / 1000), start = std::min(seconds, 60);
    return {std::max(places * 24 / half, -score),
            start / 3 + 10 * record.EliminateTribeNum + std::max(places, 0) * 60 / half,
            start / 6 + seconds / 10 + 5 * record.EliminateTribeNum};
}

// Improved cards bring more shells to who carries them.
int32_t CardsPay(const Player& player, int32_t gold) {
    float part = 0;
    for (const int32_t id : player.cardGroups[static_cast<size_t>(player.cardGroup)]) {
        const auto card = std::ranges::find(player.cards, id, &LuaMsg_TalentCardData::CardId);
        const Tab_TalentCard* row = TableManager::GetTalentCardByID(id, 0);
        // A card that he doesn't own or the table doesn't know adds nothing. Parts of 0.1 in all
        // make 11 more out of 110.
        if (row && card != player.cards.end())
            part += row->GetDetailPercentbyIndex(0) * static_cast<float>(card->CardLevel);
    }
    return static_cast<int32_t>(std::lround(static_cast<float>(gold) * part));
}

LuaMsg_PlayerCombatSettlementData Describe(const Msg_PlayerCombatData& record) {
    LuaMsg_PlayerCombatSettlementData data;
    data.UserGuid = record.UserGuid;
    data.Rank = record.Rank;
    data.TribeId = record.TribeId;
    data.UserName = record.UserName;
    data.TeamType = record.TeamType;
    data.CurLv = record.CurLv;
    data.CoinNum = record.CoinNum;
    data.TalentCardIds = record.TalentCardIds;
    data.MainTalentLv = record.MainTalentLv;
    data.DieTimes = record.DieTimes;
    data.EliminateMerNum = record.EliminateMerNum;
    data.EliminateTribeNum = record.EliminateTribeNum;
    data.ForceType = record.ForceType;
    data.Res = record.Res;
    data.IconType = record.IconType;
    data.IconId = record.IconId;
    data.SocialIconUrl = record.SocialIconUrl;
    data.IconBgId = record.IconBgId;
    return data;
}

} // namespace

// The events that bring them wait for the wave before, not for their time. The first one is there from the
// start.
int32_t WaveCount(int32_t battleId) {
    // Three such events make 4 waves, none makes 0.
    int32_t count = 0;
    for (const auto& [id, rows] : TableManager::GetCopySceneEvent())
        count += rows[0]->CopySceneId == battleId && !rows[0]->IsTriggerByTime && rows[0]->WaveCount > 0;
    return count > 0 ? count + 1 : 0;
}

int32_t LastOfTheBest(int32_t battleId) {
    constexpr int32_t OF_MANY = 5;
    const Tab_CopyScene* row = TableManager::GetCopySceneByID(battleId, 0);
    if (!row || row->PlayerNumPerTeam <= 1)
        return OF_MANY;
    const int32_t waves = WaveCount(battleId);
    // With 5 waves there are 6 places, and 3 is the last of the best.
    return (waves > 0 ? waves + 1 : row->BattleMode) / 2;
}

int32_t MiddlePlace(const std::vector<Msg_PlayerCombatData>& records, int32_t battleId) {
    const Tab_CopyScene* row = TableManager::GetCopySceneByID(battleId, 0);
    // Several records mean a team, also when there is no row for the battle.
    return records.size() > 1 || (row && row->PlayerNumPerTeam > 1) ? 4 : 13;
}

LuaMsg_Lobby2Client_ResponseBattleSettlement
SettleBattle(Player& player, const std::vector<Msg_PlayerCombatData>& records, int32_t battleId) {
    const Msg_PlayerCombatData& own = records.front();
    Gains gains = GainsOf(own, MiddlePlace(records, battleId), player.score);
    gains.gold += CardsPay(player, gains.gold);
    LuaMsg_Lobby2Client_ResponseBattleSettlement answer;
    answer.UserGuid = player.guid;
    answer.Rank = own.Rank;
    // Used up by this battle. It doubles the experience alone, not shells or points.
    answer.ExpMultiple = std::exchange(player.isDoubleExpOn, false) ? 2 : 1;
    answer.AddExp = gains.exp * answer.ExpMultiple;
    // Read before AddExp, as CurExp and CurLevel are read after it.
    answer.OldExp = player.exp;
    answer.OldLevel = player.level;
    player.score += gains.score;
    Give(player, SHELLS, gains.gold);
    ++player.battleCount;
    AddExp(player, answer.AddExp);
    if (own.Rank == 1)
        Give(player, SUPPLY_BOX, 1);
    if (own.BattleTime >= 60000) // else whoever leaves at once would gain one
        TimeBoxes::Give(player);
    RecordBattle(player, own, battleId, gains.score);
    answer.CurExp = player.exp;
    answer.CurLevel = player.level;
    for (const Msg_PlayerCombatData& record : records)
        answer.PlayerSettlementDataList.push_back(Describe(record));
    // The records keep their order, so the front is his own; only there are the gains filled in.
    LuaMsg_PlayerCombatSettlementData& mine = answer.PlayerSettlementDataList.front();
    mine.AddScore = gains.score;
    mine.Score = player.score;
    mine.AddGold = gains.gold;
    return answer;
}

} // namespace client
