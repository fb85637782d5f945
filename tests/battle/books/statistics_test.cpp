/*
 * Stages small battles and checks the books kept about them: counters per player, ranks of players
 * and teams, and the messages and the text dump made from them. Data enters through dispatched
 * events, through direct calls on the container, or by writing into a player's record, and is read
 * back from the same records. Events and records are addressed by Guid, damage and NPC calls by
 * object id, so the two must not be mixed up. Tables have to be set before Meet starts the battle
 * that uses them.
 */
#include "battle/books/combat_data_container.h"
#include "battle/books/combat_messages.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/talent_logic.h"
#include "event/event_define.h"
#include "protocol/battle_messages.h"
#include "protocol/common_messages.h"
#include "support/tribe_battle_fixture.h"

namespace client {
namespace {

// Reads a missing key as 0, without adding it to the map. The key type is taken from the map
// alone, through type_identity_t, which is what lets callers pass a pair key as plain braces such
// as {1, 2}.
template <typename Key, typename... Hash>
int32_t Count(const OrderedMap<Key, int32_t, Hash...>& counts, const std::type_identity_t<Key>& key) {
    const int32_t* count = counts.Find(key);
    return count ? *count : 0;
}

// Player N has the main weapon N.
class StatisticsTest : public TribeBattleFixture {
protected:
    // Slot 5 is the main weapon's slot, so each card can serve as one. The beast has Id 1 but
    // NameId 55, which keeps apart the statistics that are keyed by one or the other.
    StatisticsTest() {
        std::vector<TableCells> cards;
        for (const char* id : {"1", "2", "3"})
            cards.push_back({{"Id", id}, {"TalentSlot", "5"}, {"LvAttr_1", "-1"}});
        SetTableRows("TalentCard", cards);
        SetTableRows("ObjSceneItemBaseAttr", {{{"Id", "7"}}});
        SetTableRows("ObjNpcBaseAttr", {{{"Id", "1"},
                                         {"MaxHp", "100"},
                                         {"NpcType", "2"},
                                         {"NameId", "55"},
                                         {"AIRuleID", "-1"},
                                         {"BornImpactId", "-1"}}});
    }

    // Each entry is the team of one player, counted from 0, while player ids count from 1: {0, 1,
    // 0} puts players 1 and 3 into team ONE and player 2 into TWO. Every player then gets the card
    // with his own id, so weapon keys can be read as player numbers.
    void Meet(std::initializer_list<int32_t> teams, TableCells battle = {},
              BattleType type = BattleType::CASUAL) {
        Begin(type, teams, std::move(battle));
        for (int32_t id = 1; id <= static_cast<int32_t>(teams.size()); ++id) {
            OrderedMap<int32_t, int32_t> cards;
            cards.Add(id, 0);
            Tribe(id).UpdateTalentInfo(cards);
        }
    }
    static CombatDataContainer& Books() { return CombatManager::Instance().PlayerCombatDataContainer(); }
    // Dereferences the search result directly, so the id has to belong to a player of the current
    // battle.
    static PlayerCombatData& Player(int32_t id) { return *Books().GetTribeCombatData(Tribe(id).Guid()); }

    // Writes the ids one after another from first to last. This stays readable only while ids have
    // a single digit.
    std::string Ranking() const {
        std::string ranking;
        for (const PlayerCombatData* player : Books().PlayerCombatDataList())
            ranking += std::to_string(player->ObjId);
        return ranking;
    }
};

TEST_F(StatisticsTest, WhatHappensIsCounted) {
    Meet({0, 1});
    using E = CCEventDefine;
    const uint64_t one = Tribe(1).Guid(), two = Tribe(2).Guid();
    // Healer and healed are the same here, so this goes to HealCount. The next one heals somebody
    // else and goes to HealOtherCount under the same impact.
    E::CombatAddHealSelfCount.Dispatch({.HealerGuid = one, .HealedGuid = one, .Number = 2, .ImpactId = 31});
    E::CombatAddHealSelfCount.Dispatch({.HealerGuid = one, .HealedGuid = two, .Number = 3, .ImpactId = 31});
    E::CombatAddSkillHealSelfCount.Dispatch(
        {.HealerGuid = one, .HealedGuid = two, .TalentCardId = 1, .Number = 4});
    // Losses arrive as negative numbers and are booked as a positive total: -3 and -1 make 4.
    E::CombatAddTotalLostMerNum.Dispatch(one, -3);
    E::CombatAddTotalLostMerNum.Dispatch(one, -1);
    E::CombatTryChangeMaxHitDownDistance.Dispatch(one, 9);
    // A smaller distance after a larger one must not replace it.
    E::CombatTryChangeMaxHitDownDistance.Dispatch(one, 4);
    E::CombatAddUsedWeaponData.Dispatch(one, 1);
    E::CombatAddUsedWeaponData.Dispatch(one, 2); // it isn't his
    E::CombatUpdateUseWeaponTime.Dispatch(one, 1, TalentSlot::TS_MAINWEAPON, 10000);
    // One revival is booked twice: as a rescue of another for the helper, and as being saved for
    // the one revived.
    E::CombatOnRevive.Dispatch({.HelperGuid = one, .RevivedGuid = two});
    E::CombatAddDodgeCount.Dispatch(one);
    E::CombatAddDodgeCount.Dispatch(77); // nobody
    const PlayerCombatData &player = Player(1), &other = Player(2);
    EXPECT_EQ(Count(player.HealCount, 31), 2);
    EXPECT_EQ(Count(player.HealOtherCount, 31), 3);
    EXPECT_EQ(Count(player.SkillHealOtherCount, 1), 4);
    EXPECT_EQ(player.TotalLostMerNum, 4);
    EXPECT_EQ(player.MaxHitDownDistance, 9);
    EXPECT_EQ(player.UsedWeaponDataDict.Size(), 1u);
    EXPECT_EQ(Count(player.UseWeaponTime, 1), 10000);
    EXPECT_EQ(player.SaveOtherCount, 1);
    EXPECT_EQ(player.SaveSelfCount, 0);
    EXPECT_EQ(other.SaveSelfCount, 1);
    EXPECT_EQ(player.DodgeCount, 1);
}

TEST_F(StatisticsTest, ItemsCannotBecomeFewerThanNone) {
    Meet({0});
    const uint64_t guid = Tribe(1).Guid();
    // Generic because it has to accept both the adding and the subtracting event.
    const auto change = [&](const auto& event, int32_t item, int32_t count) {
        event.Dispatch({.Guid = guid,
                        .ItemId = item,
                        .Number = count,
                        .Source = ChangeSceneItemSource::Eat,
                        .CoinNum = 10});
    };
    change(CCEventDefine::CombatAddSceneItem, 7, 4);
    // Taking 5 out of 4 is refused as a whole. It neither empties the stock nor takes what is
    // there.
    change(CCEventDefine::CombatSubSceneItem, 7, 5);
    EXPECT_EQ(Books().GetPlayerSceneItemNum(guid, 7), 4);
    change(CCEventDefine::CombatSubSceneItem, 7, 4);
    EXPECT_EQ(Books().GetPlayerSceneItemNum(guid, 7), 0);
    change(CCEventDefine::CombatAddSceneItem, 99, 4); // there is no such item
    EXPECT_EQ(Books().GetPlayerAllResourceNum(guid), 0);
    // What was gained stays on record after it has been used up.
    EXPECT_EQ(Count(Player(1).GotResDataDict, 7), 4);
    // Each of the four events carried 10 coins, yet they don't add up: the balance is 10.
    EXPECT_EQ(Player(1).CoinNum(), 10);
}

TEST_F(StatisticsTest, DamageAndKillsGoToTheWeaponsInUse) {
    Meet({0, 1});
    const int32_t beast =
        CombatUtil::CreateNpcById(1, MyFactor(50, 1), MyFactor::zero, MyFactor::zero, -1, nullptr);
    Obj_Npc& npc = *ObjManager::Instance().Find<Obj_Npc>(beast);
    Books().OnDamage(1, 2, 30);
    Books().OnDamage(beast, 2, 20);
    // 100 - 40 leaves 60. The healing by 70 below stops at 100 instead of 130, which is why a hit
    // of 100 is then enough to kill.
    CCEventDefine::CombatCutHp.Dispatch({.NpcObjId = beast, .Damage = 40, .AttackerObjId = 1});
    EXPECT_EQ(npc.CurHp(), 60);
    npc.AddHp(70); // not above what it had
    CCEventDefine::CombatCutHp.Dispatch({.NpcObjId = beast, .Damage = 100, .AttackerObjId = 1});
    EXPECT_EQ(npc.CurHp(), 0);
    // Healing does nothing for a beast that has already reached 0.
    npc.AddHp(70);
    EXPECT_EQ(npc.CurHp(), 0);
    EXPECT_EQ(Count(Player(1).WeaponDamageData, {1, 2}), 30);
    // 40 + 100, under weapon 1 and the beast's NameId. The kill below is filed under its row Id
    // instead.
    EXPECT_EQ(Count(Player(1).WeaponNpcDamageData, {1, 55}), 140);
    EXPECT_EQ(Count(Player(1).KillNpcCount, {1, 1}), 1);
    EXPECT_EQ(Player(2).ReceiveDamage, 20); // of tribes only what altars had a part in

    // It is the victim who carries the killer's card, so it is set on player 2 before either
    // record is made.
    Tribe(2).SetKillerTechCardId(1);
    Books().RecordKillData(&Tribe(1), &Tribe(2), PlayerDieType::DOWN);
    EXPECT_FALSE(CombatUtil::IsFirstBlood(1));
    Books().RecordKillData(&Tribe(1), &Tribe(2), PlayerDieType::DIE);
    EXPECT_TRUE(CombatUtil::IsFirstBlood(1));
    // Going down and dying both count for the weapon, so the total is 2, although first blood
    // needed the death.
    EXPECT_EQ(Count(Player(1).WeaponKillData, {1, 2}), 2);
    const KillCombatData& kill = Books().KillCombatDataList().back();
    EXPECT_EQ(kill.TalentCardId, 1);
    EXPECT_EQ(kill.VictimTalentCardId, 2);
    EXPECT_EQ(kill.KillerCurMaxMerNum, 3);
}

TEST_F(StatisticsTest, WhoStaysLongerIsAhead) {
    Meet({0, 1, 2}, {{"BattleMode", "1"}});
    Books().OrderPlayerRank();
    Player(1).SetIsEliminated(true);
    // Time has to pass between the two eliminations, as the order depends on who lasted longer.
    RunSeconds(1);
    Player(3).SetIsEliminated(true);
    Books().OrderPlayerRank();
    EXPECT_EQ(Ranking(), "231"); // whatever the teams that people have without being one
    EXPECT_EQ(Player(1).Rank(), 3);
    // A ghost isn't eliminated: player 2 is still the one remaining and the last player.
    Player(2).SetIsGhost(true);
    EXPECT_EQ(Books().GetUneliminatedPlayerCount(), 1);
    EXPECT_EQ(Books().GetLastPlayerObjId(), 2);
    EXPECT_EQ(Books().GetPlayerRank(Tribe(1).Guid()), 3);
    EXPECT_EQ(Books().GetPlayerRank(5), -1);
    EXPECT_EQ(errors.Take(), "can not find player rank with guid 5\n");
}

TEST_F(StatisticsTest, ATeamSharesItsRankAndItsCoins) {
    Meet({0, 1, 0, 2}, {{"BattleMode", "2"}});
    Books().OrderTeamPlayerRank();
    // Nobody is out yet, so the teams stand in reverse: THREE, TWO, ONE. Both members of ONE share
    // the third rank.
    for (int32_t id : {1, 3})
        EXPECT_EQ(Books().GetPlayerRank(Tribe(id).Guid()), 3); // the last team comes first at first
    Player(1).SetCoinNum(5);
    Player(3).SetCoinNum(6);
    Player(2).SetCoinNum(8);
    // The team's sum has to follow a decrease too: 5 + 6 becomes 5 + 4.
    Player(3).SetCoinNum(4);
    EXPECT_EQ(Books().GetTeamCoinNum(TeamType::ONE), 9);
    Books().GetTeamCombatData(TeamType::THREE)->SetIsEliminated(true);
    // Outside a coin battle ranks move only when they are ordered again. THREE, first until now,
    // drops to the end.
    Books().OrderTeamRank();
    EXPECT_EQ(Books().GetPlayerRank(Tribe(4).Guid()), 3);
    EXPECT_EQ(Books().GetLastTeamType(), TeamType::ONE);
}

TEST_F(StatisticsTest, TheRichestTeamLeadsACoinBattle) {
    Meet({0, 1, 0}, {{"BattleMode", "2"}}, BattleType::COIN);
    // No ordering call is needed in this mode: setting coins is enough to change the ranks. Player
    // 2 leads with 8 until 5 + 6 puts team ONE ahead with 11.
    Player(2).SetCoinNum(8);
    EXPECT_EQ(Books().GetPlayerRank(Tribe(2).Guid()), 1);
    Player(1).SetCoinNum(5);
    Player(3).SetCoinNum(6);
    EXPECT_EQ(Books().GetPlayerRank(Tribe(3).Guid()), 1);
    EXPECT_EQ(Books().GetPlayerRank(Tribe(2).Guid()), 2);
    EXPECT_EQ(Books().GetHighestTeamCoinCount(), 11);
}

TEST_F(StatisticsTest, TheServersGetThePlayersBooks) {
    SetTableRows("Impact", {{{"ImpactID", "20"}, {"AltarColor", "3"}}});
    Meet({0, 1});
    PlayerCombatData& player = Player(1);
    // The same beast, 40, killed with two weapons. The two messages below treat this pair
    // differently.
    player.KillNpcCount[{1, 40}] = 2;
    player.KillNpcCount[{9, 40}] = 1;
    player.UseBuffTime[20] = 100;
    player.UseBuffTime[21] = 100; // the table lacks it
    // Halves don't all go the same way: 2500 and 4500 are rounded down, 10500 up. Neither rounding
    // halves up (3 for 2500) nor rounding them to even (10 for 10500) gives this table, so a
    // change of the arithmetic shows here.
    const struct {
        int32_t milliseconds, seconds;
    } times[] = {{2499, 2}, {2500, 2}, {4500, 4}, {10500, 11}};
    for (const auto& [milliseconds, seconds] : times) {
        player.TotalStandTime = milliseconds;
        EXPECT_EQ(CombatUtil::FillMessage(player, 0, 1).StandTime, seconds) << milliseconds;
    }
    const CommonMessage::Msg_PlayerCombatData message = CombatUtil::FillMessage(player, 5000, 2);
    EXPECT_EQ(message.UserId, 1);
    EXPECT_EQ(message.Rank, 2);
    EXPECT_EQ(message.BattleTime, 5000u);
    EXPECT_EQ(message.TalentCardIds, std::vector{1});
    // This message drops the weapon but doesn't merge the entries, so beast 40 appears twice, with
    // 2 and with 1.
    ASSERT_EQ(message.KillNpc.size(), 2u);
    EXPECT_EQ(message.KillNpc[1].Key, 40);
    EXPECT_EQ(message.KillNpc[1].Value, 1);
    // Buff 20 is sent with its altar colour 3 as the value, and 21 is left out for want of a row.
    ASSERT_EQ(message.BuffInfo.size(), 1u);
    EXPECT_EQ(message.BuffInfo[0].Value, 3);

    Player(2).IsAI = true; // only humans have a log
    ClientBattleCSharpMessage::Msg_Client2Battle_CombatOver over;
    CombatUtil::FillLogMessage(over);
    ASSERT_EQ(over.LogDatas.size(), 1u);
    EXPECT_EQ(over.LogDatas[0].Guid, player.Guid);
    ASSERT_EQ(over.LogDatas[0].KillNpcCount.size(), 2u);
    // The log keeps both halves of the key: weapon 9 and beast 40.
    EXPECT_EQ(over.LogDatas[0].KillNpcCount[1].Key->Key, 9);
    EXPECT_EQ(over.LogDatas[0].KillNpcCount[1].Key->Value, 40);
}

TEST_F(StatisticsTest, TheDumpNamesEveryGroup) {
    // Collects what would go to the console into one string.
    struct Console : LogHost {
        bool IsEnableLogOnConsole() override { return true; }
        void WriteConsole(LOG_TYPE, const std::string& line) override { text += line; }
        std::string text;
    } console;
    Meet({0});
    Player(1).GotResDataDict[7] = 4;
    Player(1).ChangeWeaponCount[1] = 2;
    Player(1).WeaponKillData[{1, 2}] = 3;
    // The host is a local object, so it has to be taken out again before the test ends. It is put
    // in after Meet, which keeps the output of the battle's start out of the text.
    LogUtil::SetHost(&console);
    CombatUtil::DumpStatistics(Tribe(1).Guid());
    LogUtil::SetHost(nullptr);
    EXPECT_TRUE(console.text.starts_with("Guid 1001\nRank 1\nMax Hp 3\nApply damage 0\n")) << console.text;
    // Groups without entries still print their title. The blank after each colon belongs to the
    // expected text, so an editor that strips trailing blanks breaks this test.
    EXPECT_TRUE(console.text.ends_with(R"(pick weapon count 1
res group :  resId 7 : count 4;
heal group : 
change weapon group : weaponId 1 : count 2;
use weapon use count group : 
weapon hit target group : 
weapon use time group : 
weapon tribe damage group : 
weapon npc damage group : 
weapon kill group :  weaponId0 1, weaponId1 2 : damage 3;
buff deal damage group : 
buff receive damage group : 
buff time group : 
npc kill group : 
)")) << console.text;
}

} // namespace
} // namespace client
