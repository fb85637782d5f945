// The ways out of a battle, and what one meets on them.

#include "person.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_refuge.h"
#include "event/event_define.h"
#include "net/net_work_manager.h"

#include <nlohmann/json.hpp>

namespace client {
namespace {

// Nobody helps him up any more.
void PutOut(Obj_Tribe& tribe) {
    // The refuges go before the fall, so that none is left to save him.
    for (Obj_Refuge* refuge : ObjRange<Obj_Refuge>())
        refuge->Release();
    tribe.KillSelf();
    // The fall alone may have put the tribe out. The event is sent only if it has not, so that one
    // death isn't told twice.
    if (!tribe.IsEliminated())
        CCEventDefine::CombatTribeDie.Dispatch(tribe.ObjID(), true);
}

// With true it puts out the player's own team, himself included, with false all the others. Who is
// out already is passed over.
void PutOutTeams(bool isOwn) {
    const TeamType own = ObjManager::Instance().MainPlayer()->GetTeamType();
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if ((tribe->GetTeamType() == own) == isOwn && !tribe->IsEliminated())
            PutOut(*tribe);
}

void StandThere() {}
// Without a grave, or his team would help him up: turns pass by the clock, also while a busy machine draws.
void Fall() {
    // The order counts: graves released before he falls would not include his own.
    ObjManager::Instance().MainPlayer()->KillSelf();
    for (Obj_Grave* grave : ObjRange<Obj_Grave>())
        grave->Release();
}
void BeOut() {
    PutOut(*ObjManager::Instance().MainPlayer());
}
// He lies there but is not out when the last rival goes, so his team wins with him down.
void FallAndWin() {
    Fall();
    PutOutTeams(false);
}
void Lose() {
    PutOutTeams(true);
}
void WinAsTheLobbyIsLost() {
    // The connection goes first, so that the battle is decided while there is no lobby to tell.
    NetWorkManager::Instance().DisconnectLobbyServer();
    PutOutTeams(false);
}
// Which comes back when the last wave has fallen.
void OvercomeAllWithoutLobby() {
    NetWorkManager::Instance().PauseLobbyNetClient();
    // One call reaches only the tribes that are there now. The ten frames let the battle go on to
    // its next wave or its end.
    while (!CombatUtil::IsStatusEnd()) {
        PutOutTeams(false);
        Person::Frames(10);
    }
    NetWorkManager::Instance().ResumeLobbyNetClient();
}

// Take knows the back key by the address of this constant, not by its letters, so the table has to
// use BACK_KEY itself.
constexpr const char *BACK_KEY = "the back key", *ASKED = "Leave this battle?",
                     *WARNED = "Your team can still win for you. Leave all the same?";

struct Way {
    const char* battle;
    void (*happens)();
    const char* exit;     // which he takes: a button, or the back key; none if he waits for the end
    const char* question; // that he is asked then
    const char* result;   // where "#" is the place that is settled; none for who is led to the camp at once
    const char* back;     // from there
};
// A player who still stands is asked the plain question and goes straight to the camp, without a
// result. One who is down in a team battle is warned, and sees his place after leaving. Rows of
// one battle stand together, so that Choose has to change it only three times.
constexpr Way WAYS[] = {
    {"Ember valley", &StandThere, BACK_KEY, ASKED, nullptr, nullptr},
    {"Ember valley", &BeOut, nullptr, nullptr, "Place #", BACK_KEY},
    {"The mist, teams", &Fall, BACK_KEY, WARNED, "Place #", "Back"},
    {"The mist, teams", &BeOut, "Leave", WARNED, "Place #", BACK_KEY},
    {"The mist, teams", &FallAndWin, nullptr, nullptr, "Place 1", "Back"},
    {"The mist, teams", &Lose, nullptr, nullptr, "Place #", "Back"},
    {"The mist, teams", &WinAsTheLobbyIsLost, nullptr, nullptr, "Place 1", "Back"},
    {"Waves of tribes, teams", &Lose, nullptr, nullptr, "0 of 5 waves", BACK_KEY},
    {"Waves of tribes, teams", &OvercomeAllWithoutLobby, nullptr, nullptr, "5 of 5 waves", "Back"},
};

class WaysOutTest : public PlayedTest {
protected:
    // Leaves by the back key or by the button of that name, and waits until isDone holds. The exit
    // must not be null: the test asks for that before the first use, and each row with a result
    // also has a way back.
    static void Take(Person& person, const char* exit, bool (*isDone)()) {
        if (exit == BACK_KEY) {
            Person::Press(KeyCode::ESCAPE);
            person.WaitFor("what the back key does", isDone);
        } else {
            person.Tap(exit, isDone);
        }
    }
    void Choose(Person& person, const char* battle) {
        // The choice outlasts a battle, so a second row of the same battle has nothing to tap.
        if (m_Chosen == battle)
            return;
        // The button bears the name of the battle chosen now. The first tap opens the list, done
        // when the new name can be seen; the second picks it, done when the old name is gone. Only
        // then may m_Chosen change, as both taps still need the old one.
        person.Tap(m_Chosen.c_str(), Is(battle));
        person.Tap(battle, [&] { return !Person::IsThere(m_Chosen.c_str()); });
        m_Chosen = battle;
    }
    // Which place a lost battle gives depends on its course, so it is read from the server's own
    // record: with a 3 there, "Place #" becomes "Place 3". A text without "#" comes back as it
    // was.
    std::string WithSettledPlace(std::string text) const {
        const auto players = nlohmann::json::parse(std::ifstream(m_Folder + "/players.json"));
        const int32_t place = players[0]["battles"]["BattleRecordRank"][0].get<int32_t>();
        if (const size_t at = text.find('#'); at != text.npos)
            text.replace(at, 1, std::to_string(place));
        return text;
    }

    std::string m_Chosen = "The mist";
};

TEST_F(WaysOutTest, EachLeadsToTheCampStepByStep) {
    // One server and one person serve all rows, so each way has to end in the camp, where the next
    // one begins.
    StartServer({"--turn-time", "10", "--tribes", "8", "--call-time", "1"});
    Person person("player", m_Folder, "127.0.0.1:" + std::to_string(m_Port));
    person.ComeForTheFirstTime();
    for (const Way& way : WAYS) {
        SCOPED_TRACE(std::string(way.battle) + ", way " + std::to_string(&way - WAYS));
        Choose(person, way.battle);
        person.GoIntoBattle();
        way.happens();
        if (way.exit) {
            Take(person, way.exit, [] { return Person::IsThere("OK"); });
            EXPECT_TRUE(Person::IsThere(way.question)) << Person::Seen();
            // Leaving may lead to the camp or to a result; the row's result field then says which
            // of them is checked.
            person.Tap("OK", [] { return Person::IsInLobby() || Person::HasResult(); });
        }
        if (way.result) {
            person.WaitFor("the result", &Person::HasResult);
            Person::Frames(30); // its numbers still count
            person.Look("result");
            const std::string result = WithSettledPlace(way.result);
            EXPECT_TRUE(Person::IsThere(result.c_str())) << Person::Seen();
            EXPECT_FALSE(Person::IsThere("Back to the camp", 1)) << "one way on is enough";
            // Checked both ways: the dancer must be there after a win and must be missing after a
            // defeat.
            EXPECT_EQ(Person::IsThere("Chief"), result == "Place 1" || result == "5 of 5 waves")
                << "who dances has won";
            constexpr float AT_ONCE = 2; // seconds of the game
            const float start = Clock::Time();
            Take(person, way.back, &Person::IsInLobby);
            EXPECT_LT(Clock::Time() - start, AT_ONCE);
            // Whoever pressed the back key to get here may press it once too often. That must not
            // bring up the question whether to quit.
            Person::Press(KeyCode::ESCAPE); // twice
            EXPECT_FALSE(Person::IsThere("Quit the game?"));
        }
        EXPECT_TRUE(Person::IsInLobby());
        // Errors of the way back may come a little late, so a second or so of frames passes before
        // they are searched.
        Person::Frames(60);
        EXPECT_EQ(person.Errors().find("traceback"), std::string::npos);
        person.ReadNews();
    }
}

// His result is there, though nobody has told him yet.
TEST_F(WaysOutTest, WhoWinsAsTheServerFailsReadsHisResultOfTheNextOne) {
    // Both servers get the same arguments, and the second goes on from the files that the first
    // has left.
    const auto start = [&] { StartServer({"--turn-time", "10", "--tribes", "24", "--call-time", "1"}); };
    start();
    Person person("player", m_Folder, "127.0.0.1:" + std::to_string(m_Port));
    person.ComeForTheFirstTime();
    person.GoIntoBattle();
    PutOutTeams(false);
    // The win has to be on the disk before the server dies, as the next one can learn of it only
    // from there. The file is read anew at each look, until the first player's standing shows rank
    // 1.
    person.WaitFor("the server to know", [&] {
        const auto players = nlohmann::json::parse(std::ifstream(m_Folder + "/players.json"));
        const auto& standing = players[0]["standing"];
        return !standing.empty() && standing[0]["Rank"] == 1;
    });
    Kill(m_Server);
    // The client is told nothing and is still in its won battle; it has to find the new server and
    // get the result there.
    start();
    person.WaitFor("the result", &Person::HasResult);
    Person::Frames(30);
    EXPECT_TRUE(Person::IsThere("Place 1")) << Person::Seen();
    person.Tap("Back", &Person::IsInLobby);
    EXPECT_TRUE(UserAccountData::IsLogin());
}

} // namespace
} // namespace client
