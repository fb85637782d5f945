/*
 * Checks who hears a line of speech in a battle room. Talkers enter, choose whom they listen to
 * with Hear, and speak; Heard gives all the words that have reached one so far, so later
 * expectations repeat the earlier words. The speaker's own SpeakToAll decides whether a line goes
 * to everybody or to his team.
 */
#include "battle_rooms_fixture.h"

#include "support/fake_clock.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using BattleVoicesTest = BattleRoomsFixture;
using Words = std::vector<std::string>;

TEST_F(BattleVoicesTest, OnlyWhoWantsToHearSomebodyOfHisBattleDoes) {
    Talker oak(m_Rooms, m_Keys[0]), ash(m_Rooms, m_Keys[1]), elm(m_Rooms, m_Keys[2]), stranger(m_Rooms, 1);
    for (Talker* each : {&oak, &ash, &elm, &stranger}) {
        each->SpeakToAll(true);
        each->Send({Kind::ENTER});
        each->Hear(1);
        each->Heard();
    }
    const auto say = [](Talker& who, const char* what) {
        // The message says number 2, yet ash hears "1: hello": the number comes from the room and
        // not from the sender.
        who.Send({Kind::SPEECH, 2, 0, what}); // in another's name
        who.Heard();
    };
    say(oak, "hello");
    say(stranger, "money");
    EXPECT_EQ(ash.Heard(), Words{"1: hello"});
    EXPECT_EQ(oak.Heard(), Words{}); // himself
    EXPECT_EQ(elm.Heard(), Words{});
    EXPECT_EQ(stranger.Heard(), Words{});

    oak.SpeakToAll(false); // to his team, which is himself
    say(oak, "hm");
    EXPECT_EQ(ash.Heard(), Words{"1: hello"});
    oak.SpeakToAll(true);

    ash.Hear(2); // has walked away
    ash.Heard();
    say(oak, "where are you");
    ash.Hear(1);
    ash.Heard();
    say(oak, "there");
    oak.Send({Kind::LEAVE});
    say(oak, "anybody");
    EXPECT_EQ(ash.Heard(), (Words{"1: hello", "1: there"}));
}

TEST_F(BattleVoicesTest, WhoSpeaksToHisTeamIsHeardByNobodyElse) {
    Talker oak(m_Rooms, m_Keys[4]), ash(m_Rooms, m_Keys[5]), foe(m_Rooms, m_Keys[6]);
    for (Talker* each : {&oak, &ash, &foe}) {
        each->Send({Kind::ENTER});
        each->Hear(1);
        each->Heard();
    }
    // The last turn shows that going public ends when he switches back: foe hears one line of the
    // three.
    for (const bool isPublic : {false, true, false}) {
        oak.SpeakToAll(isPublic);
        oak.Send({Kind::SPEECH, 0, 0, isPublic ? "all" : "us"});
        oak.Heard();
    }
    EXPECT_EQ(ash.Heard(), (Words{"1: us", "1: all", "1: us"}));
    EXPECT_EQ(foe.Heard(), Words{"1: all"});
}

TEST_F(BattleVoicesTest, NobodyShoutsTheOthersDown) {
    // Time stands still here, so no right to speak grows back while he floods the room.
    const FakeClock clock;
    Talker oak(m_Rooms, m_Keys[0]), ash(m_Rooms, m_Keys[1]);
    for (Talker* each : {&oak, &ash}) {
        each->SpeakToAll(true);
        each->Send({Kind::ENTER});
        each->Hear(1);
        each->Heard();
    }
    for (uint32_t i = 0; i < 200; ++i) { // 4 seconds of speech at once, each time as if he were new
        // Leaving and entering again renews nothing: of 200 rounds ash hears 14 lines and is told
        // of 16 departures.
        oak.Send({Kind::LEAVE});
        oak.Send({Kind::ENTER});
        oak.Send({Kind::SPEECH, 0, i, "a"});
    }
    oak.Heard();
    EXPECT_EQ(ash.Heard().size(), 14u); // half of the 29 that he had left
    EXPECT_EQ(ash.CountOf<Msg_Battle2Client_QuitVoiceRoomNotify>(), 16);
    EXPECT_TRUE(oak.IsThere());
    // A single line of 1000 characters costs him his place, which the flood before didn't.
    oak.Send({Kind::SPEECH, 0, 0, std::string(1000, 'a')});
    oak.Heard();
    EXPECT_FALSE(oak.IsThere());
}

} // namespace
} // namespace client
