/*
 * Runs battles through BattleRooms with Talkers as clients and checks whom the server admits, what
 * it tells to whom, and what it does about lines that are lost, silent or greedy. Tests connect
 * with the fixture's keys, enter the battle where turns are needed and compare what the Talkers
 * have heard. Turns fall due with time: some tests serve until enough have passed, others set a
 * FakeClock to the real monotonic time and move it by hand. Since Heard also serves the rooms, it
 * both drives the battle and collects its outcome.
 */
#include "battle_rooms_fixture.h"

#include "support/fake_clock.h"

#include <list>
#include <numeric>
#include <optional>

namespace client {
namespace {

using BattleRoomsTest = BattleRoomsFixture;

TEST_F(BattleRoomsTest, NobodyTriesOneKeyAfterTheOther) {
    Talker oak(m_Rooms, m_Keys[0]), thief(m_Rooms, m_Keys[0] + 1);
    // The wrong key from the constructor has used up his one try. The right ones that follow get
    // no answer, so there is a single Msg_ShakeHandsRet, and his line is closed.
    for (const uint32_t key : m_Keys)
        thief.ShowKey(key);
    thief.Heard();
    EXPECT_EQ(thief.CountOf<Msg_ShakeHandsRet>(), 1);
    EXPECT_FALSE(thief.IsThere());
    // Another valid key on a line that was admitted is ignored: no second answer, and the line
    // stays.
    oak.ShowKey(m_Keys[1]); // nor does who had the right one
    oak.Heard();
    EXPECT_EQ(oak.CountOf<Msg_ShakeHandsRet>(), 1);
    EXPECT_TRUE(oak.IsThere());
}

// Refused, it would say that the battle is over. The lobby tells it why it can't come back.
TEST_F(BattleRoomsTest, WhoFightsOnElsewhereLeavesHisFormerDeviceWaiting) {
    // m_Keys[0] is the key from the opening and is out of date after the first change. The second
    // round makes it two changes old, which must be treated the same way.
    for (int32_t devices = 2; devices < 4; ++devices) {
        m_Rooms.ChangeKey(m_Rooms.All().front().People().at(0));
        Talker former(m_Rooms, m_Keys[0]);
        former.Heard();
        EXPECT_EQ(former.CountOf<Msg_ShakeHandsRet>(), 0);
        EXPECT_TRUE(former.IsThere());
    }
}

// Or he could take the other's place.
TEST_F(BattleRoomsTest, NobodyLearnsAnothersKey) {
    Talker oak(m_Rooms, m_Keys[0]);
    oak.Send(Msg_Client2Battle_RequestBattleInfo());
    oak.Heard();
    ASSERT_EQ(oak.BattleInfo().Users.size(), 2u);
    // The loop makes no exception for Oak: his own key is blanked in the answer too.
    for (const CommonMessage::Msg_User& user : oak.BattleInfo().Users)
        EXPECT_EQ(user.AuthKey, 0u) << "of player " << user.UserId;
}

TEST_F(BattleRoomsTest, WhoseExperienceIsDoubledHearsItAtOnceAndAgainWithHisTeam) {
    // The last room is the team battle, whose keys begin at m_Keys[4]. Its first person has the
    // doubled experience, so the first number in the counts below is his and the second his
    // mate's.
    const BattleRoom& room = m_Rooms.All().back();
    m_Rooms.OnDoubleExp(room.People().at(0));
    // A list leaves its elements where they are. A growing vector would copy the Talkers, and two
    // of them would then destroy the same host.
    std::list<Talker> people;
    for (size_t i = 0; i < 4; ++i)
        people.emplace_back(m_Rooms, m_Keys[4 + i]);
    const auto tell = [&](const auto& message) { // and see who has heard of it
        std::vector<int32_t> counts;
        // All send before the first is asked, so that the counts include what the others' messages
        // have caused.
        for (Talker& each : people)
            each.Send(message);
        for (Talker& each : people) {
            each.Heard();
            counts.push_back(each.CountOf<Msg_Battle2Client_UseDoubleExp>());
        }
        return counts;
    };
    // The counts add up over the test. His first comes with the battle info; by the end of the
    // turns he has one more and his mate the first, which makes 2 and 1. Asking for the info again
    // adds one for both. The other team stays at 0.
    EXPECT_EQ(tell(Msg_Client2Battle_RequestBattleInfo()), (std::vector{1, 0, 0, 0}));
    tell(Msg_Client2Battle_LoadingFinish());
    tell(Msg_Client2Battle_ClientEnter());
    while (room.TurnCount() < room.GetInfo().turnCount)
        m_Rooms.Serve();
    EXPECT_EQ(tell(Msg_Client2Battle_UserData()), (std::vector{2, 1, 0, 0}));
    EXPECT_EQ(tell(Msg_Client2Battle_RequestBattleInfo()), (std::vector{3, 2, 0, 0})) << "who comes back";
}

TEST_F(BattleRoomsTest, EveryCommandReachesTheOthers) {
    Talker oak(m_Rooms, m_Keys[0]), ash(m_Rooms, m_Keys[1]);
    for (const EnumMember& type : EnumMembers<LockstepCmdType>())
        oak.Command(static_cast<LockstepCmdType>(type.value), 2);
    // The types run from 0 to size - 1, so these two lie just below and just above. Neither may
    // show up in the list that is compared with all.
    oak.Command(static_cast<LockstepCmdType>(-1));
    oak.Command(LockstepCmdType(EnumMembers<LockstepCmdType>().size()));
    for (Talker* each : {&oak, &ash})
        each->EnterBattle();
    while (ash.Turns().size() < 2)
        ash.Heard();
    EXPECT_TRUE(ash.Turns()[0].Actions.empty()) << "a client that has run it already never does them";
    const std::vector<Msg_LockStepAction>& commands = ash.Turns()[1].Actions;
    std::vector<int32_t> types;
    for (const Msg_LockStepAction& command : commands)
        types.push_back(command.CmdType);
    std::vector<int32_t> all(EnumMembers<LockstepCmdType>().size());
    std::iota(all.begin(), all.end(), 0);
    EXPECT_EQ(types, all);
    // Each command was sent with the parameter 2, but here the server has put in the sender's own
    // id, 1. The type can serve as an index because the types were just found to be 0, 1, 2 and so
    // on.
    const auto voice = static_cast<size_t>(LockstepCmdType::JOIN_VOICE_ROOM);
    EXPECT_EQ(commands.at(voice).CmdParams.at(0), 1) << "he speaks in the other's name";
}

// Also when all that he said last comes at once.
TEST_F(BattleRoomsTest, WhoseLineIsLostStandsStill) {
    const int64_t now = Clock::MonotonicNanoseconds();
    FakeClock clock;
    clock.nanoseconds = now;
    Talker ash(m_Rooms, m_Keys[1]);
    // Optional, so that reset can drop his line in the middle of the battle and emplace can bring
    // him back with the same key.
    std::optional<Talker> oak(std::in_place, m_Rooms, m_Keys[0]);
    for (Talker* each : {&ash, &*oak}) {
        each->EnterBattle();
        each->Heard();
    }
    const auto nextTurn = [&] {
        // A turn of this battle lasts 1 millisecond, so this makes just one more due, which Heard
        // then fetches.
        clock.nanoseconds += 1'000'000;
        ash.Heard();
        std::vector<LockstepCmdType> types;
        for (const Msg_LockStepAction& command : ash.Turns().back().Actions)
            types.push_back(static_cast<LockstepCmdType>(command.CmdType));
        return types;
    };
    nextTurn();
    using enum LockstepCmdType;
    // His last word is a start, yet the turn has to end with a stop, which the loss of his line
    // adds after his own commands. Without it he would run on with nobody to steer him.
    for (const LockstepCmdType type : {MOVE_STOP, MOVE_START})
        oak->Command(type);
    oak->Heard();
    oak.reset();
    ash.Heard();
    EXPECT_EQ(nextTurn(), (std::vector{MOVE_START, MOVE_STOP}));

    oak.emplace(m_Rooms, m_Keys[0]).Send(Msg_Client2Battle_ReconnectLockstep{{}, 1});
    oak->Command(MOVE_START); // he still holds the stick
    oak->Heard();
    EXPECT_EQ(nextTurn(), std::vector{MOVE_START});
}

// It takes much longer until such a line counts as lost.
TEST_F(BattleRoomsTest, WhoseLineIsSilentStandsStillUntilHeIsHeard) {
    const int64_t now = Clock::MonotonicNanoseconds();
    FakeClock clock;
    clock.nanoseconds = now;
    BattleRoom::Info info;
    info.turnTime = std::chrono::milliseconds(500);
    info.turnCount = 60;
    info.users.resize(2);
    for (const int32_t i : {0, 1})
        info.users[size_t(i)].UserId = i + 1;
    const auto& users = m_Rooms.Open(info).GetInfo().users;
    Talker oak(m_Rooms, users[0].AuthKey), ash(m_Rooms, users[1].AuthKey);
    for (Talker* each : {&oak, &ash}) {
        each->EnterBattle();
        each->Heard();
    }
    // Gives the number of turns until a command reaches ash, or 0 if 19 turns bring none. Just the
    // rooms and ash are polled here, never oak's host, so oak doesn't answer even ENet's own pings
    // and falls silent while his connection still stands.
    const auto turnsUntilOakStops = [&] {
        for (int32_t count = 1; count < 20; ++count) {
            clock.nanoseconds += 500'000'000;
            usleep(2000); // the port's own time has to move on
            ash.Heard();
            if (!ash.Turns().back().Actions.empty())
                return count;
        }
        return 0;
    };
    for (int32_t loss = 0; loss < 2; ++loss) {
        const int32_t count = turnsUntilOakStops();
        // 6 to 8 turns of 500 milliseconds are 3 to 4 seconds of silence.
        EXPECT_TRUE(count >= 6 && count <= 8) << count << " half seconds";
        EXPECT_EQ(ash.Turns().back().Actions[0].ObjId, 1);
        EXPECT_EQ(ash.Turns().back().Actions[0].CmdType, static_cast<int32_t>(LockstepCmdType::MOVE_STOP));
        EXPECT_EQ(turnsUntilOakStops(), 0) << "once is enough";
        // Polls oak's host again. He is heard, which ends the silence, and the second round can
        // find a new one.
        oak.Heard();
    }
}

TEST_F(BattleRoomsTest, NobodyKeepsABattleOpenForEver) {
    const int64_t now = Clock::MonotonicNanoseconds();
    FakeClock clock;
    clock.nanoseconds = now;
    Talker oak(m_Rooms, m_Keys[0]);
    oak.EnterBattle();
    const BattleRoom* room = &m_Rooms.All().front();
    std::vector<uint64_t> paid;
    // It is called for the other battles too, which end in the same call of Serve; comparing the
    // addresses keeps their people out of the list. After that call the room is gone, so the
    // pointer may be compared but not followed.
    m_Rooms.m_OnLeave = [&](const BattleRoom& left, uint64_t guid) {
        if (&left == room)
            paid.push_back(guid);
    };
    m_Rooms.Serve();
    EXPECT_TRUE(paid.empty());
    clock.nanoseconds += 7200'000'000'000; // two hours
    m_Rooms.Serve();
    // Both are reported though 2 never connected, and oak's open line doesn't hold the battle
    // back.
    EXPECT_EQ(paid, (std::vector<uint64_t>{1, 2}));
    EXPECT_TRUE(m_Rooms.All().empty());
    oak.Heard();
    EXPECT_FALSE(oak.IsThere());
}

// The whole battle is long: whoever gets it keeps the others from their turns.
TEST_F(BattleRoomsTest, NobodyGetsTheWholeBattleAgainAndAgain) {
    const BattleRoom& room = m_Rooms.All().front();
    Talker oak(m_Rooms, m_Keys[0]);
    std::optional<Talker> greedy(std::in_place, m_Rooms, m_Keys[1]);
    for (Talker* each : {&oak, &*greedy})
        each->EnterBattle();
    // With the one above these are 1001 requests to enter. He must still end up with each turn
    // once, as many as oak has and as the room counts.
    for (int32_t i = 0; i < 1000; ++i)
        greedy->EnterBattle();
    while (room.TurnCount() < room.GetInfo().turnCount)
        m_Rooms.Serve();
    for (Talker* each : {&oak, &*greedy}) {
        each->Heard();
        EXPECT_EQ(each->Turns().size(), room.TurnCount());
    }
    EXPECT_TRUE(greedy->IsThere());

    // Nor does he by coming back each time.
    const int64_t now = Clock::MonotonicNanoseconds();
    FakeClock clock;
    clock.nanoseconds = now;
    size_t count = 0;
    // The clock stands still, so no time passes between his returns. count goes up before the
    // condition is tested: 21 means that he was kept 20 times and let go on the 21st.
    for (; count < 100 && greedy->IsThere(); ++count) {
        greedy.reset();
        greedy.emplace(m_Rooms, m_Keys[1]).EnterBattle();
        greedy->Heard();
    }
    EXPECT_EQ(count, 21u); // the last time he is let go
    // Asking for the battle info instead of the turns doesn't get him back in either.
    greedy.emplace(m_Rooms, m_Keys[1]).Send(Msg_Client2Battle_RequestBattleInfo());
    greedy->Heard();
    EXPECT_FALSE(greedy->IsThere());
}

} // namespace
} // namespace client
