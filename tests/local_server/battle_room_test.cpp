/*
 * Checks whom a battle room listens to, which of a player's lines it keeps, and when it names
 * people whose result is due although they haven't asked. Admit ties a peer to a player by his
 * key, and Answer takes messages from the peer that holds the place. Leave, OnLoss and OnSignIn
 * then change whom the room still counts or waits for. The peers are blank values told apart by
 * their addresses, and a FakeClock moves the time for the last test.
 */
#include "local_server/battles/battle_room.h"

#include "support/fake_clock.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using namespace ClientBattleCSharpMessage;

constexpr uint32_t KEY = 11;

// Two teams of two; the first player is a person.
BattleRoom::Info TeamBattle() {
    BattleRoom::Info info;
    info.rules.isTeamBattle = true;
    for (int32_t i = 0; i < 4; ++i) {
        CommonMessage::Msg_User& user = info.users.emplace_back();
        user.Guid = 101 + static_cast<uint64_t>(i);
        user.UserId = i + 1;
        user.TeamType = i / 2;
        user.IsAI = i > 0;
        user.AuthKey = i > 0 ? 0 : KEY;
    }
    return info;
}

AnyMessage Out(uint64_t guid, int32_t rank) {
    Msg_Client2Battle_CombatEliminated message;
    CommonMessage::Msg_PlayerCombatData& record = message.PlayerCombatInfoList.emplace_back();
    record.UserGuid = guid;
    record.Rank = rank;
    return message;
}

TEST(BattleRoomTest, OnlyItsPeopleAreHeard) {
    BattlePort port;
    BattleRoom room(port, TeamBattle());
    ENetPeer person{}, stranger{};
    EXPECT_FALSE(room.Admit(&stranger, KEY + 1, {}));
    EXPECT_FALSE(room.Answer(&stranger, Out(101, 1)));
    ASSERT_TRUE(room.Admit(&person, KEY, {}));
    EXPECT_TRUE(room.Answer(&person, Out(101, 2)));
    EXPECT_EQ(room.People(), std::vector<uint64_t>{101});

    // Leaving takes him off the people at once, but his peer is still connected. The room is over
    // when that line is gone too.
    room.Leave(101);
    EXPECT_EQ(room.Find(101), nullptr);
    EXPECT_TRUE(room.People().empty());
    EXPECT_FALSE(room.IsOver()); // he looks on
    room.OnLoss(&person);
    EXPECT_TRUE(room.IsOver());
}

TEST(BattleRoomTest, OfHisLinesTheNewerOneStaysWhicheverIsHeardLast) {
    constexpr std::chrono::seconds FIRST{1}, NEXT{2}, LAST{3};
    BattlePort port;
    BattleRoom room(port, TeamBattle());
    ENetPeer first{}, next{}, last{};
    // The third argument decides, not the order of the calls. FIRST is admitted after NEXT and
    // even gets true, yet NEXT keeps the place until LAST takes it.
    ASSERT_TRUE(room.Admit(&next, KEY, NEXT));
    ASSERT_TRUE(room.Admit(&first, KEY, FIRST));
    EXPECT_FALSE(room.Answer(&first, Out(101, 2)));
    EXPECT_TRUE(room.Answer(&next, Out(101, 2)));
    ASSERT_TRUE(room.Admit(&last, KEY, LAST));
    EXPECT_FALSE(room.Answer(&next, Out(101, 2)));
    EXPECT_TRUE(room.Answer(&last, Out(101, 2)));
}

// His client asks for no result then.
TEST(BattleRoomTest, WhoFellBeforeHisTeamHearsOfItsEnd) {
    FakeClock clock;
    clock.nanoseconds = 1;
    BattlePort port;
    BattleRoom room(port, TeamBattle());
    ENetPeer person{};
    ASSERT_TRUE(room.Admit(&person, KEY, {}));
    room.Answer(&person, Out(101, 2));
    // A whole minute after his own fall doesn't count, because 102, his mate, is still in. The
    // wait begins when the team is out, and 7 seconds later he is named.
    clock.nanoseconds += 60'000'000'000;
    EXPECT_TRUE(room.Unasked().empty()); // he watches his friend
    room.Answer(&person, Out(102, 2));
    EXPECT_TRUE(room.Unasked().empty()); // he may still ask
    clock.nanoseconds += 7'000'000'000;
    EXPECT_EQ(room.Unasked(), std::vector<uint64_t>{101});
    // Signing in starts the wait anew, so he is named again after 7 more seconds. Leaving ends it
    // for good.
    room.OnSignIn(101);
    EXPECT_TRUE(room.Unasked().empty()); // his line was lost
    clock.nanoseconds += 7'000'000'000;
    EXPECT_EQ(room.Unasked(), std::vector<uint64_t>{101});
    room.Leave(101);
    EXPECT_TRUE(room.Unasked().empty());
}

} // namespace
} // namespace client
