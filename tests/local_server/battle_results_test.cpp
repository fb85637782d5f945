/*
 * Checks how the clients' reports about who is out, and in which place, become a player's final
 * records and his standing while the battle goes on. Tests feed in reports with Report and counted
 * deeds with NoteDeeds. They read ResultOf, which is empty until the result is settled,
 * StandingOf, which gives a record before that too, and TakeDifferent, which names pairs of
 * clients that disagree. The first argument of Report is the client that speaks, while the record
 * names the player it speaks of. What comes out depends on the order of the reports.
 */
#include "local_server/battles/battle_results.h"

#include <cmath>
#include <gtest/gtest.h>

namespace client {
namespace {

using CommonMessage::Msg_PlayerCombatData;
using Records = BattleResults::Records;

constexpr uint64_t OAK = 101, ASH = 102, ELM = 103, FIR = 104;

// Four tribes, or two teams of two.
std::vector<CommonMessage::Msg_User> Users(const std::set<uint64_t>& people) {
    // Guids run on from OAK in the order of the constants, so i / 2 puts OAK and ASH into team 0,
    // ELM and FIR into team 1. Whoever isn't among the people is an AI.
    std::vector<CommonMessage::Msg_User> users(4);
    for (size_t i = 0; i < users.size(); ++i) {
        users[i].Guid = OAK + i;
        users[i].UserId = static_cast<int32_t>(i) + 1;
        users[i].TeamType = static_cast<int32_t>(i) / 2;
        users[i].IsAI = !people.contains(OAK + i);
    }
    return users;
}

Records Out(uint64_t guid, int32_t place, uint32_t time = 0) {
    Msg_PlayerCombatData record;
    record.UserGuid = guid;
    record.Rank = place;
    record.BattleTime = time;
    return {record};
}

// 60000 is the battle time to put into the record, which doesn't matter here, where just the place
// is read. isHere tells whether the player is still connected.
int32_t StandingOf(const BattleResults& results, uint64_t guid, bool isHere) {
    return results.StandingOf(guid, 60000, isHere).at(0).Rank;
}

TEST(BattleResultsTest, ATeamHasTheResultOfItsLast) {
    const auto users = Users({OAK});
    BattleResults results(users, {.isTeamBattle = true});
    results.Report(OAK, Out(OAK, 2));
    EXPECT_TRUE(results.ResultOf(OAK).empty()); // his friend still fights
    results.Report(OAK, Out(999, 1));           // isn't here
    results.Report(OAK, Out(ASH, 1));
    results.Report(OAK, Out(ASH, 2)); // said already
    // Neither the unknown 999 nor ASH's second report changes anything: ASH keeps his 1. OAK's own
    // 2 becomes 1 as well, since a team lasts as long as its last member.
    const Records result = results.ResultOf(OAK);
    ASSERT_EQ(result.size(), 2u);
    EXPECT_EQ(result[0].UserGuid, OAK);
    EXPECT_EQ(result[0].Rank, 1);
    EXPECT_EQ(result[1].Rank, 1);
}

// A changed client's. They would stand in the players' file.
TEST(BattleResultsTest, NumbersHaveAnEnd) {
    const auto users = Users({OAK});
    // 3e38f is finite and a valid float, so a check for NaN and infinity alone would let it
    // through. A distance that is refused is kept as 0.
    for (const float distance : {std::nanf(""), INFINITY, -1.0f, 3e38f}) {
        BattleResults results(users, {});
        Records told = Out(OAK, 4);
        told[0].TotalMoveDis = distance;
        told[0].Res = INT32_MAX;
        results.Report(OAK, told);
        const Msg_PlayerCombatData kept = results.StandingOf(OAK, 60000, true).at(0);
        EXPECT_EQ(kept.TotalMoveDis, 0);
        EXPECT_LT(kept.Res, INT32_MAX);
    }
}

TEST(BattleResultsTest, WhoLeavesHasThePlaceWhereHeStood) {
    const auto users = Users({OAK});
    for (const bool isTeamBattle : {true, false}) {
        BattleResults results(users, {isTeamBattle});
        results.NoteDeeds(OAK, {1, 5});
        EXPECT_EQ(results.StandingOf(OAK, 60000, true).at(0).EliminateTribeNum, 1);
        EXPECT_EQ(results.StandingOf(OAK, 60000, true).at(0).BattleTime, 60000u);
        // While nobody is out he stands last, at 2 of two teams or 4 of four tribes. Each tribe
        // that falls moves him up, from 4 to 3 to 2. A team falls with both its members: ELM alone
        // leaves him at 2, ELM and FIR bring him to 1.
        EXPECT_EQ(StandingOf(results, OAK, true), isTeamBattle ? 2 : 4);
        results.Report(OAK, Out(ELM, 4));
        EXPECT_EQ(StandingOf(results, OAK, true), isTeamBattle ? 2 : 3);
        results.Report(OAK, Out(FIR, 3));
        EXPECT_EQ(StandingOf(results, OAK, true), isTeamBattle ? 1 : 2);
    }
}

// Oak is honest. The others are a mate and a foe of his, and may lie together.
TEST(BattleResultsTest, NobodyEndsAnothersBattleOrTakesHisPlace) {
    const auto users = Users({OAK, ASH, ELM});
    for (const bool isTeamBattle : {true, false})
        for (const std::set<uint64_t>& liars : {std::set{ASH}, {ELM}, {ASH, ELM}})
            for (const bool isHere : {true, false}) {
                BattleResults results(users, {isTeamBattle});
                results.Report(OAK, Out(FIR, 4, 9000));
                const int32_t place = StandingOf(results, OAK, isHere);
                // There is no place 24 among four players. Even if both liars agree that OAK is
                // out, his result must stay empty and his place and time must stay as they were.
                for (const uint64_t liar : liars)
                    for (const uint64_t guid : {OAK, ASH})
                        results.Report(liar, Out(guid, 24));
                EXPECT_TRUE(results.ResultOf(OAK).empty());
                EXPECT_EQ(StandingOf(results, OAK, isHere), place);
                EXPECT_EQ(results.StandingOf(OAK, 60000, isHere).at(0).BattleTime, 60000u);
                // His own client then ends the battle, and the result has its place 1 and its time
                // 30000, not the 24 and 0 that the liars told before.
                results.Report(OAK, Out(ELM, 3, 20000));
                results.Report(OAK, Out(ASH, 2, 30000));
                results.Report(OAK, Out(OAK, 1, 30000));
                EXPECT_EQ(results.ResultOf(OAK).at(0).Rank, 1);
                EXPECT_EQ(results.ResultOf(OAK).at(0).BattleTime, 30000u);
            }
}

// He fell, and closed his game.
TEST(BattleResultsTest, AnAbsentOneHasHisTeamsVictory) {
    const auto users = Users({OAK, ASH, ELM});
    BattleResults results(users, {.isTeamBattle = true});
    for (const uint64_t guid : {OAK, ASH, ELM})
        results.Report(guid, Out(OAK, 2, 9000));
    EXPECT_EQ(StandingOf(results, OAK, false), 2);
    results.Report(ELM, Out(ASH, 2, 10000)); // who lies, or sees another battle
    EXPECT_EQ(StandingOf(results, OAK, false), 2);
    // ASH's client says that both foes are out and that he himself came first. For an absent OAK
    // his mate's word makes the place 1; for one who is here his own client's reports count, and
    // they end with his fall.
    for (const uint64_t guid : {ELM, FIR, ASH})
        results.Report(ASH, Out(guid, guid == ASH ? 1 : 2, 60000));
    EXPECT_EQ(StandingOf(results, OAK, true), 2); // his own game hasn't come as far
    EXPECT_EQ(StandingOf(results, OAK, false), 1);
    // The victory changes his place but not his time: 9000 is when he fell, and neither the 0
    // passed in nor ASH's 60000 replaces it.
    EXPECT_EQ(results.StandingOf(OAK, 0, false).at(0).BattleTime, 9000u);
    EXPECT_TRUE(results.ResultOf(OAK).empty()); // so that he may come back and see it
}

// Whose tables were changed by hand, for one.
TEST(BattleResultsTest, ClientsThatSeeAnotherBattleAreFound) {
    const auto users = Users({OAK, ASH, ELM});
    BattleResults results(users, {});
    using Pairs = std::vector<std::pair<uint64_t, uint64_t>>;
    for (const uint64_t guid : {OAK, ASH, ELM})
        results.Report(guid, Out(FIR, 4, 66));
    EXPECT_EQ(results.TakeDifferent(), Pairs());
    results.Report(OAK, Out(ELM, 3, 660));
    results.Report(ASH, Out(ELM, 3, 660));
    results.Report(OAK, Out(FIR, 4, 66));  // he comes back and computes it anew
    // The first report of a client about a player counts, so this 2 doesn't replace OAK's earlier
    // 3 for ELM.
    results.Report(OAK, Out(ELM, 2, 660)); // and so it stays
    EXPECT_EQ(results.TakeDifferent(), Pairs());
    // The place is the same, but the time is 726 instead of 660, and that is enough. ELM differs
    // from both others, who agree with each other, so there are two pairs.
    results.Report(ELM, Out(ELM, 3, 726));
    EXPECT_EQ(results.TakeDifferent(), (Pairs{{ELM, OAK}, {ELM, ASH}}));
    // ASH and ELM differ once more, 1 against 2, but their pair has been taken already and isn't
    // named again.
    results.Report(ASH, Out(ASH, 1, 990));
    results.Report(ELM, Out(ASH, 2, 990)); // they know
    EXPECT_EQ(results.TakeDifferent(), Pairs());
}

// However many others stand.
TEST(BattleResultsTest, AmongWavesThoseOvercomeMakeThePlace) {
    const auto users = Users({OAK, ASH});
    BattleResults results(users, {.isTeamBattle = true, .waveCount = 6});
    // The place is the number of waves left plus one: 6 - 0 + 1 = 7. With 4 overcome it is 3, with
    // all 6 it is 1. Whoever is here is judged by his own count, an absent one by his mate's.
    EXPECT_EQ(StandingOf(results, OAK, true), 7);
    results.NoteDeeds(OAK, {0, 0, 4});
    results.NoteDeeds(ASH, {0, 0, 6});
    EXPECT_EQ(StandingOf(results, OAK, true), 3);
    EXPECT_EQ(StandingOf(results, OAK, false), 1); // his telephone has died meanwhile
    // These reports end the battle for the team, but their 5 isn't used: the place is still
    // reckoned from OAK's 4 waves.
    results.Report(OAK, Out(OAK, 5));
    results.Report(OAK, Out(ASH, 5));
    EXPECT_EQ(results.ResultOf(OAK).at(0).Rank, 3);
}

} // namespace
} // namespace client
