#include "local_server/battles/battle_room.h"

#include "support/fake_clock.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using namespace ClientBattleCSharpMessage;
using CommonMessage::Msg_PlayerCombatData;

constexpr uint32_t KEY = 11;

// Two teams of two; the first player is a person.
BattleRoom::Info TeamBattle() {
    BattleRoom::Info info;
    info.isTeamBattle = true;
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

AnyMessage Out(uint64_t guid, int32_t rank, uint32_t time = 0) {
    Msg_PlayerCombatData record;
    record.BattleTime = time;
    record.UserGuid = guid;
    record.Rank = rank;
    record.TeamType = static_cast<int32_t>(guid - 101) / 2;
    Msg_Client2Battle_CombatEliminated message;
    message.PlayerCombatInfoList = {record};
    return message;
}

TEST(BattleRoomTest, ATeamHasTheResultOfItsLast) {
    BattlePort port;
    BattleRoom room(port, TeamBattle());
    ENetPeer person{}, stranger{};
    EXPECT_FALSE(room.Admit(&stranger, KEY + 1));
    EXPECT_FALSE(room.Answer(&stranger, Out(101, 1)));
    ASSERT_TRUE(room.Admit(&person, KEY));

    EXPECT_TRUE(room.Answer(&person, Out(101, 2)));
    EXPECT_TRUE(room.ResultOf(101).empty()); // his friend still fights
    room.Answer(&person, Out(999, 1));       // isn't here
    room.Answer(&person, Out(102, 1));
    room.Answer(&person, Out(102, 2)); // said already
    const BattleRoom::Records result = room.ResultOf(101);
    ASSERT_EQ(result.size(), 2u);
    EXPECT_EQ(result[0].UserGuid, 101u);
    EXPECT_EQ(result[0].Rank, 1);

    room.Leave(101);
    EXPECT_EQ(room.Find(101), nullptr);
    EXPECT_FALSE(room.IsDeserted()); // he looks on
    room.OnLoss(&person);
    EXPECT_TRUE(room.IsDeserted());
}

TEST(BattleRoomTest, WhoLeavesHasThePlaceWhereHeStood) {
    BattlePort port;
    for (const bool isTeamBattle : {true, false}) {
        BattleRoom::Info info = TeamBattle();
        info.isTeamBattle = isTeamBattle;
        BattleRoom room(port, info);
        ENetPeer person{};
        ASSERT_TRUE(room.Admit(&person, KEY));
        room.NoteDeeds(101, {1, 5});
        EXPECT_EQ(room.StandingOf(101).at(0).Rank, isTeamBattle ? 2 : 4);
        EXPECT_EQ(room.StandingOf(101).at(0).EliminateTribeNum, 1);
        room.Answer(&person, Out(103, 4));
        EXPECT_EQ(room.StandingOf(101).at(0).Rank, isTeamBattle ? 2 : 3);
        room.Answer(&person, Out(104, 3));
        EXPECT_EQ(room.StandingOf(101).at(0).Rank, isTeamBattle ? 1 : 2);
        EXPECT_EQ(room.People(), std::vector<uint64_t>{101});
        room.Leave(101);
        EXPECT_TRUE(room.People().empty());
    }
}

// His client asks for no result then.
TEST(BattleRoomTest, WhoFellBeforeHisTeamHearsOfItsEnd) {
    FakeClock clock;
    clock.nanoseconds = 1;
    BattlePort port;
    BattleRoom room(port, TeamBattle());
    ENetPeer person{};
    ASSERT_TRUE(room.Admit(&person, KEY));
    room.Answer(&person, Out(101, 2));
    clock.nanoseconds += 60'000'000'000;
    EXPECT_TRUE(room.Unasked().empty()); // he watches his friend
    room.Answer(&person, Out(102, 2));
    EXPECT_TRUE(room.Unasked().empty()); // he may still ask
    clock.nanoseconds += 7'000'000'000;
    EXPECT_EQ(room.Unasked(), std::vector<uint64_t>{101});
    room.OnSignIn(101);
    EXPECT_TRUE(room.Unasked().empty()); // his line was lost
    clock.nanoseconds += 7'000'000'000;
    EXPECT_EQ(room.Unasked(), std::vector<uint64_t>{101});
    room.Leave(101);
    EXPECT_TRUE(room.Unasked().empty());
}

TEST(BattleRoomTest, NobodyEndsAnothersBattle) {
    BattlePort port;
    BattleRoom::Info info = TeamBattle();
    info.isTeamBattle = false;
    info.users[2].IsAI = false;
    info.users[2].AuthKey = KEY + 1;
    BattleRoom room(port, info);
    ENetPeer person{}, liar{};
    ASSERT_TRUE(room.Admit(&person, KEY));
    ASSERT_TRUE(room.Admit(&liar, KEY + 1));
    room.Answer(&liar, Out(101, 4));
    EXPECT_TRUE(room.ResultOf(101).empty());
    EXPECT_EQ(room.StandingOf(101).at(0).Rank, 4); // nobody else is out yet
    room.Answer(&person, Out(101, 1));
    room.Answer(&liar, Out(101, 3));
    EXPECT_EQ(room.ResultOf(101).at(0).Rank, 1);
}

// Whose tables were changed by hand, for one.
TEST(BattleRoomTest, ClientsThatSeeAnotherBattleAreFound) {
    BattlePort port;
    BattleRoom::Info info = TeamBattle();
    info.isTeamBattle = false;
    for (uint32_t i = 0; i < 3; ++i) {
        info.users[i].IsAI = false;
        info.users[i].AuthKey = KEY + i;
    }
    BattleRoom room(port, info);
    ENetPeer peers[3]{};
    for (uint32_t i = 0; i < 3; ++i)
        ASSERT_TRUE(room.Admit(&peers[i], KEY + i));
    using Pairs = std::vector<std::pair<uint64_t, uint64_t>>;
    for (ENetPeer& peer : peers)
        room.Answer(&peer, Out(104, 4, 66));
    EXPECT_EQ(room.TakeDifferent(), Pairs());
    room.Answer(&peers[0], Out(103, 3, 660));
    room.Answer(&peers[1], Out(103, 3, 660));
    room.Answer(&peers[0], Out(104, 4, 66));  // he comes back and computes it anew
    room.Answer(&peers[0], Out(103, 2, 660)); // and so it stays
    EXPECT_EQ(room.TakeDifferent(), Pairs());
    room.Answer(&peers[2], Out(103, 3, 726));
    EXPECT_EQ(room.TakeDifferent(), (Pairs{{103, 101}, {103, 102}}));
    room.Answer(&peers[1], Out(102, 1, 990));
    room.Answer(&peers[2], Out(102, 2, 990)); // they know
    EXPECT_EQ(room.TakeDifferent(), Pairs());
}

// However many others stand, and whoever has told of them.
TEST(BattleRoomTest, AmongWavesThoseOvercomeMakeThePlace) {
    BattlePort port;
    BattleRoom::Info info = TeamBattle();
    info.waveCount = 6;
    info.users[1].IsAI = false;
    info.users[1].AuthKey = KEY + 1;
    BattleRoom room(port, info);
    ENetPeer person{};
    ASSERT_TRUE(room.Admit(&person, KEY));
    EXPECT_EQ(room.StandingOf(101).at(0).Rank, 7);
    room.NoteDeeds(101, {0, 0, 4});
    EXPECT_EQ(room.StandingOf(101).at(0).Rank, 3);
    room.Answer(&person, Out(101, 5));
    room.Answer(&person, Out(102, 5));
    EXPECT_EQ(room.ResultOf(101).at(0).Rank, 3);
    room.NoteDeeds(102, {0, 0, 6});
    EXPECT_EQ(room.ResultOf(101).at(0).Rank, 1);
}

} // namespace
} // namespace client
