// The game as people meet it: real clients and the server that ./play starts, with touches alone.

#include "person.h"

#include "battle/battle_hash.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/scene_logic_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "event/event_define.h"
#include "event/listening.h"
#include "lobby/statistics_host.h"
#include "lobby/user_game_data.h"
#include "local_server/players/seasons.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/net_work_manager.h"
#include "ui/framework/ui_manager.h"

#include <nlohmann/json.hpp>
#include <sstream>

namespace client {
namespace {

using SteadyClock = std::chrono::steady_clock;

// Both clients have to stop at the same turn, or their hashes can't be compared. The tests pass it
// to the server as --turns too.
constexpr uint32_t LAST_TURN = 1500;

// To the last turn, which the server ends. The state of the battle then.
uint64_t FightTogether(Person& person, bool isCutOff) {
    LockstepManager& lockstep = LockstepManager::Instance();
    // Fight asks this again and again until it is true.
    person.Fight([&] {
        // The exchange clears the flag, so the break comes once, at turn 750 or soon after.
        if (Person::Turn() >= LAST_TURN / 2 && std::exchange(isCutOff, false)) {
            NetWorkManager::Instance().OnApplicationPause(true); // somebody calls
            // Frames go on for a real second while the connection is paused, so the client falls
            // behind the server and has to catch up afterwards.
            for (const auto end = SteadyClock::now() + std::chrono::seconds(1); SteadyClock::now() < end;)
                Engine::RunFrame();
            NetWorkManager::Instance().OnApplicationPause(false);
        }
        // Counts the turns received, not those computed; the loop below computes the rest.
        return lockstep.CurReceiveTurnId() >= LAST_TURN - 1;
    });
    while (Person::Turn() < LAST_TURN) // a few are still kept in reserve
        lockstep.RunTurn();
    return BattleHash::Total(BattleHash().Read());
}

// Comes when the sign is there, and leaves a word of how the battle stood at its end.
void BeAFriend(const std::string& folder, const std::string& server) {
    // The friend must not come before the server has been started anew for the battle together, so
    // he looks for the sign every 10 ms.
    while (!std::filesystem::exists(folder + "/come"))
        usleep(10000);
    Person person("friend", folder, server);
    person.ComeForTheFirstTime();
    // An empty file is enough, since the other side asks whether it exists.
    std::ofstream(folder + "/there").flush();
    person.GoIntoBattle();
    // The friend is the one who is cut off. If his hash still matches, he has caught up with all
    // he missed.
    const uint64_t hash = FightTogether(person, true);
    // Written under another name and renamed when closed, because the other process reads the word
    // as soon as the file exists. It can't meet a half-written number this way.
    std::ofstream(folder + "/word.part") << hash;
    std::filesystem::rename(folder + "/word.part", folder + "/word");
}

TEST_F(PlayedTest, FromTheFirstStartToABattleWithAFriend) {
    StartServer({"--turn-time", "2", "--tribes", "8"});
    const std::string server = "127.0.0.1:" + std::to_string(m_Port);
    // Forks before this process makes its Person, so that each side starts a client of its own and
    // shares none of its state.
    m_Friend = Fork();
    if (m_Friend == 0) {
        try {
            BeAFriend(m_Folder, server);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
        }
        // The child must not return into the test framework, which would go on with the tests in
        // both processes. If it failed, the word is missing and the parent's wait for it shows
        // that.
        _exit(0);
    }

    Person person("player", m_Folder, server);
    person.ComeForTheFirstTime();
    person.GoIntoBattle();
    person.Fight(&Person::HasResult);
    person.WaitFor("the result", &Person::HasResult);
    person.GoBack();
    person.WaitFor("the news", Is("News from the camp"));
    person.ReadNews();
    // Kept for two comparisons: after the server's restart it has to be the same, after the second
    // battle more.
    const int32_t gold = UserGameData::Instance().Gold;
    EXPECT_GT(gold, 0);

    // The server fails, and remembers all the same.
    Kill(m_Server);
    person.Tap("OK", [] { return !UserAccountData::IsLogin(); });
    // This server ends a battle at LAST_TURN, which FightTogether counts on; the first one wasn't
    // told any number of turns.
    StartServer({"--turn-time", "3", "--turns", std::to_string(LAST_TURN)});
    person.Tap("Enter", &UserAccountData::IsLogin);
    EXPECT_EQ(UserGameData::Instance().Gold, gold);

    // The order matters: the sign calls the friend, his answer says that he is in, and then both
    // go into battle at about the same time.
    std::ofstream(m_Folder + "/come").flush();
    person.WaitFor("the friend", [&] { return std::filesystem::exists(m_Folder + "/there"); });
    person.GoIntoBattle();
    const uint64_t hash = FightTogether(person, false);
    person.WaitFor("the friend's word", [&] { return std::filesystem::exists(m_Folder + "/word"); });
    uint64_t word = 0;
    std::ifstream(m_Folder + "/word") >> word;
    // Two processes have computed the battle on their own, one of them with a break. Equal hashes
    // mean that they agree after turn 1500.
    EXPECT_EQ(word, hash);

    // Whoever leaves has what he earned until then, and what it completes.
    person.LeaveBattle();
    person.WaitFor("the pay", [&] { return UserGameData::Instance().Gold > gold; });
    person.ReadNews(); // a new level can come with it
    person.Tap("Goals", [] { return Person::IsThere("MissionsScreen"); });
    const char* FIRST_BATTLE = "1/1";
    person.WaitFor("a goal that is reached", [&] { return Person::IsThere(FIRST_BATTLE); });
    // More than one goal may stand at 1/1. Each round takes one reward and closes its message,
    // until none is left.
    while (Person::IsThere(FIRST_BATTLE)) {
        person.Tap("Take", [] { return Person::IsThere("You gained"); });
        person.Tap("OK", [] { return !Person::IsThere("You gained"); });
    }
    person.Look("goals");
}

// Fells all but one player a few seconds after the battle has opened, in the same turn on every client.
class Fate {
public:
    // The listener has to be there before the battle opens, so whoever uses this makes it before
    // going into battle.
    Fate() { m_Listening.To<&Fate::OnCount>(CCEventDefine::ShowCombatOpenTip, this); }

private:
    void OnCount(Events::CombatOpen count) {
        constexpr int32_t DELAY = 5000; // ms
        // A notice without a closing time is passed over. The blow is put among the battle's own
        // timed events rather than on a real clock, as clients run at different speeds but have to
        // strike in the same turn.
        if (count.CloseTime > 0)
            SceneLogicManager::Instance().PushEvent(DELAY, 1, -1,
                                                    TimeEventAction<int32_t>::Of<&Fate::Strike>(this));
    }
    void Strike(std::span<const int32_t, 11>) {
        const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
        // Sorted copies of the pointers; the books themselves keep their order.
        std::vector<const PlayerCombatData*> players(books.PlayerCombatDataList().begin(),
                                                     books.PlayerCombatDataList().end());
        // The order must not depend on the client, or each would spare somebody else. False sorts
        // before true, so people come before computer players, and the lower Guid first: people 7
        // and 4 and a computer player 1 give 4, 7, 1, and 4 survives.
        std::ranges::sort(players, {}, [](const PlayerCombatData* player) {
            return std::pair(player->IsAI, player->Guid);
        });
        // Begins at 1 to spare the first. A player whose tribe isn't found in the scene is
        // skipped.
        for (size_t i = 1; i < players.size(); ++i)
            if (Obj_Tribe* tribe = ObjManager::Instance().FindTribeObjInScene(players[i]->ObjId))
                tribe->KillSelf();
    }
    Listening m_Listening;
};

// Whether this player has won, and how the battle stands after its turns from there until he reads his
// result.
std::string SeeTheEnd(const std::string& name, const std::string& folder, const std::string& server) {
    Person person(name, folder, server);
    // Made before the battle, so that it hears the opening, and kept to the end of the function,
    // since the timed event holds a pointer to it.
    const Fate fate;
    person.ComeForTheFirstTime();
    person.GoIntoBattle();
    std::map<uint32_t, uint64_t> states;
    // Several frames can fall into one turn. The last look at a turn replaces the earlier ones.
    const auto look = [&] { states[Person::Turn()] = BattleHash::Total(BattleHash().Read()); };
    // The condition is asked while time passes, so it also serves to take a sample each time.
    person.WaitFor("the end", [&] {
        look();
        return CombatUtil::IsStatusEnd();
    });
    // Goes on looking for 60 frames after the end, when the feast is shown: it must not change the
    // battle.
    for (int32_t i = 0; i < 60; ++i, Person::Frames(1))
        look();
    person.Look("end");
    person.WaitFor("the result", [&] {
        look();
        return Person::HasResult();
    });
    Person::Frames(60);
    person.Look("result");
    // Computes the turns that are left, so that both clients have a state for LAST_TURN however
    // long each took to get here.
    while (Person::Turn() < LAST_TURN)
        LockstepManager::Instance().RunTurn();
    look();
    std::string told = ObjManager::Instance().MainPlayer()->IsDie() ? "lost" : "won";
    // One line of text, so that it can go through a file to the other process: "won 700 123 701
    // 456" holds two turns with their hashes.
    for (const auto& [turn, state] : states)
        told += " " + std::to_string(turn) + " " + std::to_string(state);
    return told;
}

// Expects the stream behind the first word, "won" or "lost". Stops at the first pair that can't be
// read, so a stream with nothing left gives an empty map.
std::map<uint32_t, uint64_t> ReadStates(std::istream& told) {
    std::map<uint32_t, uint64_t> states;
    uint32_t turn = 0;
    for (uint64_t state = 0; told >> turn >> state;)
        states[turn] = state;
    return states;
}

TEST_F(PlayedTest, AFeastIsOnlyShown) {
    StartServer({"--tribes", "8", "--turns", std::to_string(LAST_TURN)});
    const std::string server = "127.0.0.1:" + std::to_string(m_Port);
    m_Friend = Fork();
    if (m_Friend == 0) {
        try {
            // Needs no second name, unlike the word in BeAFriend: the parent waits for this
            // process to exit before it reads.
            std::ofstream(m_Folder + "/word") << SeeTheEnd("friend", m_Folder, server);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
        }
        _exit(0);
    }
    std::istringstream own(SeeTheEnd("player", m_Folder, server));
    // Sets m_Friend to 0, because the process is gone once it has been waited for and its number
    // may be given to another.
    waitpid(std::exchange(m_Friend, 0), nullptr, 0);
    std::ifstream friends(m_Folder + "/word");
    std::string ownEnd, friendsEnd;
    // Fails here if the child broke off and left no word. The streams then stand behind the first
    // word, where ReadStates begins.
    ASSERT_TRUE(own >> ownEnd && friends >> friendsEnd);
    EXPECT_NE(ownEnd, friendsEnd); // they were in the same battle
    const std::map<uint32_t, uint64_t> ownStates = ReadStates(own), friendsStates = ReadStates(friends);
    // Makes sure that at least one turn is compared, since the loop below passes over turns that
    // the friend didn't see.
    EXPECT_TRUE(ownStates.contains(LAST_TURN) && friendsStates.contains(LAST_TURN));
    for (const auto& [turn, state] : ownStates) {
        const auto seen = friendsStates.find(turn); // each misses some that it computes in one frame
        EXPECT_TRUE(seen == friendsStates.end() || seen->second == state) << turn;
    }
}

// Somebody's telephone dies in a battle. It leads him back there, with all he had.
TEST_F(PlayedTest, WhoIsTornOutOfABattleFindsBack) {
    StartServer({"--turn-time", "5", "--tribes", "8"});
    // Each life is a process of its own, as it has to end without any chance to save or to take
    // leave. What the next one knows comes from the folder or from the server.
    const auto liveUntilKilled = [&](auto life) {
        m_Friend = Fork();
        if (m_Friend == 0) {
            try {
                Person person("player", m_Folder, "127.0.0.1:" + std::to_string(m_Port));
                life(person);
                // SIGKILL can't be caught, so no destructor runs and nothing is written on the way
                // out.
                kill(getpid(), SIGKILL);
            } catch (const std::exception& error) {
                std::fprintf(stderr, "%s\n", error.what());
            }
            // Reached after an exception alone. The exit is then an ordinary one, WIFSIGNALED is
            // false and the test fails.
            _exit(1);
        }
        int status = 0;
        waitpid(std::exchange(m_Friend, 0), &status, 0);
        EXPECT_TRUE(WIFSIGNALED(status));
    };
    constexpr uint32_t TURN = 200;
    liveUntilKilled([](Person& person) {
        person.ComeForTheFirstTime();
        person.GoIntoBattle();
        person.Fight([] { return Person::Turn() > TURN; });
    });
    // The same name and folder, but no first start and no GoIntoBattle: logging in must lead into
    // the battle by itself. Being past turn 200 shows that it is the old battle, caught up, or one
    // that has run as long.
    liveUntilKilled([](Person& person) {
        person.WaitFor("the launch", &ProcedureState_Launch::IsSuccess);
        person.Tap("Enter", &UserAccountData::IsLogin);
        person.WaitFor("the battle", [] { return CombatUtil::IsStatusOpen() && Person::Turn() > TURN; });
    });
}

// Somebody's last battle was a month ago. What he earned then waits for him.
TEST_F(PlayedTest, WhoComesBackReadsHowTheSeasonEnded) {
    StartServer({});
    Person person("guest", m_Folder, "127.0.0.1:" + std::to_string(m_Port));
    person.ComeForTheFirstTime();
    // The file is changed while no server runs, so that none writes over it, and the next one
    // reads it when it starts.
    Kill(m_Server);
    person.Tap("OK", [] { return !UserAccountData::IsLogin(); });
    const std::string file = m_Folder + "/players.json";
    nlohmann::json players = nlohmann::json::parse(std::ifstream(file));
    constexpr int32_t BEACON = 1450, DAILY = 3, COMPLETE = 3;
    // Puts the player into the season before this one, with a score and a level that the client
    // hasn't seen yet.
    players[0].update({{"score", BEACON}, {"season", CurrentSeason() - 1}, {"level", 5}});
    // With the day set back by one, the daily goals below count as yesterday's: reached, but never
    // taken. They come back as a mail.
    players[0]["day"] = players[0]["day"].get<int32_t>() - 1;
    for (nlohmann::json& goal : players[0]["missions"])
        if (goal["MissionType"] == DAILY)
            goal["State"] = COMPLETE;
    // The temporary stream is closed at the end of this statement, so the file is complete before
    // the server starts.
    std::ofstream(file) << players;
    StartServer({});
    person.Tap("Enter", &UserAccountData::IsLogin);

    person.WaitFor("the news", Is("LaunchNewsPanel"));
    person.ReadNews();
    person.WaitFor("the season's end", Is("SeasonPanel"));
    EXPECT_TRUE(Person::IsThere("Beacon III"));
    // The new season begins with a lower score than the old one ended with.
    EXPECT_LT(UserGameData::Instance().Score, BEACON);
    person.Tap("OK", IsGone("SeasonPanel"));
    person.WaitFor("his new level", Is("Level 5 reached!"));
    person.Tap("Take", Is("You gained"));
    person.Tap("OK", IsGone("You gained"));
    person.Tap("Mail", Is("MailScreen"));
    // Two mails are expected: one for the season and one for the goals that were reached but not
    // taken.
    person.Tap("The season is over",
               Is("This is how far your tribe came, and what it has earned. A new season "
                  "begins: up you go again!"));
    person.Tap("Rewards you hadn't taken", Is("You reached your goals. Here are the rewards, kept for you."));
    person.Tap("Take all", Is("You gained"));
    person.Tap("OK", IsGone("You gained"));
    person.Tap("Back", IsGone("MailScreen"));
    person.Tap("Player", Is("ProfileScreen"));
    person.Tap("Frames", Is("Choices"));
    const char* CHOICE = "Choice(Clone)";
    constexpr size_t ICE = 4;
    // The old frame is copied when the condition is made, before the tap, so the wait ends as soon
    // as the number differs.
    person.Tap(
        CHOICE,
        [before = UserGameData::Instance().IconBgId] { return UserGameData::Instance().IconBgId != before; },
        ICE);
    person.Look("framed");
}

// As the analytics hear it.
struct GainedCrystals : StatisticsHost {
    // Adds up the first number and leaves the second alone.
    void Bonus(int32_t crystals, int32_t) override { count += crystals; }
    int32_t count = 0;
};

// Each of the lobby's screens does what it offers.
TEST_F(PlayedTest, TheLobbyKeepsItsWord) {
    const char* PASSWORD = "flint";
    // Set before the server starts, because a child process gets the environment as it is at that
    // moment. The gifts below send the same word.
    setenv("CLIENT_GM_PASSWORD", PASSWORD, true);
    StartServer({});
    Person person("guest", m_Folder, "127.0.0.1:" + std::to_string(m_Port));
    person.ComeForTheFirstTime();
    // A reference to the live data, so each condition below sees what the server has changed
    // since.
    const UserGameData& me = UserGameData::Instance();
    // Keeps a reference to the purse and a copy of its value now. It has to be made right before
    // the tap: with 9000 shells it becomes true once the purse holds 8999 or less.
    const auto isLess = [](const int32_t& purse) {
        return [&purse, before = purse] { return purse < before; };
    };

    constexpr int32_t SHELLS = 10001, CRYSTALS = 10002, STONE_CARD = 20001, DOUBLE = 40002, WOLF = 60010,
                      BEAR = 60011, GOLD_FRAME = 61002, EARLY_RISER = 62001;
    const GainedCrystals gained;
    for (const auto& [item, count] : {std::pair(SHELLS, 9000),
                                      {CRYSTALS, 900},
                                      {STONE_CARD, 5},
                                      {DOUBLE, 2},
                                      {WOLF, 1},
                                      {BEAR, 1},
                                      {GOLD_FRAME, 1},
                                      {EARLY_RISER, 1}}) {
        // Sent straight to the server instead of through a screen. Each gift opens its own
        // message, which has to be closed before the next.
        LobbyMsgSender::SendAddItemMessage(item, count, PASSWORD);
        person.Tap("OK", IsGone("You gained"));
    }
    // Of the eight gifts the row of CRYSTALS alone may count here; the 9000 shells must not be
    // taken for crystals.
    EXPECT_EQ(gained.count, 900);

    person.Tap("Goals", Is("MissionsScreen"));
    person.Tap("Take", Is("You gained")); // today's gift
    person.Tap("OK", IsGone("You gained"));
    person.Tap("Back", IsGone("MissionsScreen"));

    person.Tap("Cards", Is("CardsScreen"));
    person.Tap("Improve", isLess(me.Gold));
    person.WaitFor("a better card", Is("Level 2"));
    person.Tap("Not yet yours", Is("Make"));
    person.Tap("Make", isLess(me.CardFragment));
    person.Tap("Carry", Is("Carried"));
    person.Tap("Words", Is("WordsScreen"));
    // WordsScreen lies over CardsScreen, and both have a way back. The 1 picks the second of them.
    person.Tap("Back", IsGone("WordsScreen"), 1);
    person.Tap("Back", IsGone("CardsScreen"));

    person.Tap("Bag", Is("BackpackScreen"));
    person.Tap("Open", Is("BoxOpening"));
    person.Tap("Take", IsGone("BoxOpening"));
    person.Tap("Double experience", Is("Use"));
    // Two were given, so using one leaves "You have 1".
    person.Tap("Use", Is("You have 1"));
    person.Tap("Sell 60", Is("OK"));
    person.Tap("OK", [&, before = me.Gold] { return me.Gold > before; });
    person.Tap("Tied boxes", Is("Empty"));
    person.Tap("Shop", Is("Buy"));
    person.Tap("Buy", isLess(me.Gold));
    person.Tap("Back", IsGone("BackpackScreen"));

    person.Tap("Tribes", Is("TribesScreen"));
    person.Tap("Wind tribe", Is("Recruit"));
    person.Tap("Recruit", Is("OK")); // nothing costs crystals without a question
    person.Tap("OK", isLess(me.Diamond));
    person.Tap("Lead them", Is("You lead them"));
    person.Tap("Looks", Is("Plain clothes"));
    person.Tap("Antlers", Is("Get it"));
    person.Tap("Get it", isLess(me.Gold));
    person.Tap("Wear it", IsGone("Wear it"));
    person.Tap("Back", IsGone("TribesScreen"));

    person.Tap("Player", Is("ProfileScreen"));
    person.Write("Rename", "Flint");
    const char* CHOICE = "Choice(Clone)";
    person.Tap("Heads", Is("Choices"));
    person.Tap(CHOICE, [&, before = me.IconId] { return me.IconId != before; }, 2);
    // Heads and frames use the same name for their choices, so the name alone can't tell that the
    // list has changed. The missing seventh entry does.
    person.Tap("Frames", [&] { return !Person::IsThere(CHOICE, 6); }); // fewer than heads
    person.Tap(CHOICE, [&, before = me.IconBgId] { return me.IconBgId != before; }, 3);
    person.Tap("Titles", Is("TagChoices"));
    person.Tap(CHOICE, Is("Tag1"));
    person.Look("titled");
    // The same choice again takes the title off, so the first tap shows Tag1 and the second
    // removes it.
    person.Tap(CHOICE, IsGone("Tag1"));
    person.Tap("Back", IsGone("ProfileScreen"));

    const char* WORDS = "Who comes along?";
    person.Tap("Chat", Is("ChatScreen"));
    person.Write("Words", WORDS);
    person.WaitFor("his own words", Is(WORDS));
    EXPECT_TRUE(Input::IsTyping()); // he may have more to say
    // Index 1 would be a second copy: his words must not stand there both as sent and as received.
    EXPECT_FALSE(Person::IsThere(WORDS, 1));
    person.Look("said");
    person.Tap("Back", IsGone("ChatScreen"));

    // All of it is there again for who comes back.
    const auto readAll = [&] {
        // Gathers the text of every label, kept by screen, so that two visits can be compared as a
        // whole.
        std::map<std::string, std::string> read;
        for (const auto& [button, screen] : {std::pair("Goals", "MissionsScreen"),
                                             {"Cards", "CardsScreen"},
                                             {"Bag", "BackpackScreen"},
                                             {"Tribes", "TribesScreen"},
                                             {"Player", "ProfileScreen"}}) {
            person.Tap(button, Is(screen));
            // Answers of the server fill it: all have come once nothing changes any more.
            constexpr std::chrono::milliseconds QUIET{500};
            // Every change starts the half second anew. The first text differs from the empty
            // entry, so the wait begins with what the screen shows first.
            for (auto end = SteadyClock::now() + QUIET; SteadyClock::now() < end;) {
                Person::Frames(1);
                std::string texts;
                for (const UILabel* label :
                     UIManager::Instance()->GetUIObjByPath(screen)->GetComponentsBelow<UILabel>())
                    texts += label->GetText() + "\n";
                // Stores the new text and compares it with the one from the frame before in a
                // single step.
                if (std::exchange(read[screen], texts) != texts)
                    end = SteadyClock::now() + QUIET;
            }
            person.Tap("Back", IsGone(screen));
        }
        return read;
    };
    const auto comeBack = [&] {
        // A new server process knows nothing but what the old one has stored, so what is read
        // afterwards must have been kept.
        Kill(m_Server);
        person.Tap("OK", [] { return !UserAccountData::IsLogin(); });
        StartServer({});
        person.Tap("Enter", &UserAccountData::IsLogin);
        person.WaitFor("the lobby", Is("Goals"));
    };
    std::map<std::string, std::string> before, after;
    int32_t day = 0; // a new one brings other goals
    // The day is noted before the first reading and compared after the second. If midnight fell in
    // between, both readings are taken again.
    do {
        day = Clock::LocalTime().day;
        before = readAll();
        comeBack();
        after = readAll();
    } while (day != Clock::LocalTime().day);
    EXPECT_EQ(after, before);
    person.Look("end");
}

} // namespace
} // namespace client
