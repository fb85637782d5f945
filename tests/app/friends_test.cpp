// Two friends, battle after battle: real clients and the server that ./play starts, with touches alone.

#include "person.h"

#include "app/hosts/client_voice_host.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "event/event_define.h"
#include "lobby/user_game_data.h"
#include "local_server/lobby_fixture.h"
#include "local_server/players/players_text.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/lobby/lobby_network_system.h"
#include "net/net_work_manager.h"
#include "protocol/lobby_script_messages.h"
#include "protocol/message_writer.h"
#include "show/voice/voice_manager.h"

namespace client {
namespace {

constexpr uint32_t LAST_TURN = 1000; // more than a minute, or it brings no box

// They only listen.
std::unique_ptr<Microphone> NoMicrophone() {
    throw std::runtime_error("none");
}

class FriendsTest : public PlayedTest {
protected:
    static bool IsReady() { // the other one may have begun at once
        return Person::IsThere("Unready") || Person::IsCalling();
    }

    // What one of them has done, for the other to see. It may take long.
    void Sign(const std::string& deed, uint64_t word = 0) const {
        const std::string file = m_Folder + "/" + deed;
        std::ofstream(file + ".part") << word;
        std::filesystem::rename(file + ".part", file);
    }
    uint64_t Await(const std::string& deed) const {
        const auto end = std::chrono::steady_clock::now() + PATIENCE;
        while (!std::filesystem::exists(m_Folder + "/" + deed)) {
            if (std::chrono::steady_clock::now() > end)
                throw std::runtime_error("nobody is " + deed + "; there is" + Person::Seen());
            Person::Frames(1);
        }
        uint64_t word = 0;
        std::ifstream(m_Folder + "/" + deed) >> word;
        return word;
    }

    // But for a few that stay in reserve: who falls with many yet to come is helped up again.
    static constexpr uint32_t RESERVE = 50;
    static bool HasAllTurns() {
        return LockstepManager::Instance().CurReceiveTurnId() >= LAST_TURN - 1 &&
               Person::Turn() >= LAST_TURN - RESERVE;
    }
    // To the last turn, and until it was so.
    template <typename F>
    void Fight(Person& person, uint64_t mate, F isSo) const {
        person.WaitForBattle();
        bool hasSpoken = false, isHeard = false, wasSo = false;
        person.Fight([&] {
            hasSpoken |= Person::Turn() <= LAST_TURN - RESERVE && CanSpeak(UserGameData::Instance().Guid);
            isHeard |= CanSpeak(mate);
            wasSo |= isSo();
            return HasAllTurns() && wasSo;
        });
        if (mate != 0) {
            ExpectVoice(mate, hasSpoken, isHeard);
            return person.LeaveBattle();
        }
        ObjManager::Instance().MainPlayer()->KillSelf();
        CCEventDefine::ShowEliminateLook.Dispatch(true); // as one who is out and has watched enough
        person.Tap("Leave", Is("OK"));
        person.Tap("OK", &Person::HasResult);
        person.GoBack();
        person.ReadNews();
    }
    void Fight(Person& person, uint64_t mate) const {
        Fight(person, mate, [] { return true; });
    }
    static bool CanSpeak(uint64_t guid) { return VoiceManager::Instance().GetVoiceMember(guid) >= 0; }
    // Of one who joins the voices only after the last turn nobody learns.
    void ExpectVoice(uint64_t mate, bool hasSpoken, bool isHeard) const {
        const std::string room = " in room " + std::to_string(CombatManager::Instance().RoomId());
        Sign(std::to_string(UserGameData::Instance().Guid) + room, hasSpoken);
        const bool hasMateSpoken = Await(std::to_string(mate) + room) != 0;
        EXPECT_TRUE(isHeard || !hasMateSpoken);
    }

    std::string Server() const { return "127.0.0.1:" + std::to_string(m_Port); }

    // One of them is this process, the other one a child of it.
    template <typename F>
    void LetLive(F life) {
        m_Friend = Fork();
        if (m_Friend != 0)
            return;
        try {
            life();
        } catch (const std::exception& error) {
            ADD_FAILURE() << error.what();
        }
        _exit(HasFailure());
    }
    void ExpectGoodEnd() {
        int status = 0;
        waitpid(std::exchange(m_Friend, 0), &status, 0);
        EXPECT_EQ(status, 0) << "the friend says why";
    }

    // They come for the first time and become friends. Each learns who the other one is.
    uint64_t MeetAsAsh(Person& ash) const {
        ash.ComeForTheFirstTime();
        const uint64_t oak = Await("oak there");
        Sign("ash there", UserGameData::Instance().Guid);
        Await("asked");
        ash.Tap("Friends", Is("FriendsScreen"));
        ash.Tap("Requests", Is("Accept"));
        ash.Tap("Accept", IsGone("Accept"));
        ash.Tap("Back", IsGone("FriendsScreen"));
        Sign("friends");
        return oak;
    }
    uint64_t MeetAsOak(Person& oak) const {
        oak.ComeForTheFirstTime();
        Sign("oak there", UserGameData::Instance().Guid);
        const uint64_t ash = Await("ash there");
        oak.Tap("Friends", Is("FriendsScreen"));
        oak.Tap("Find", Is("Add"));
        oak.Tap("Add", Is("Request sent"));
        Sign("asked");
        Await("friends");
        oak.WaitFor("a friend in the place of a stranger", Is("Remove"));
        oak.Tap("Back", IsGone("FriendsScreen"));
        return ash;
    }
    static void ChooseTeams(Person& person) {
        person.Tap("The mist", Is("The mist, teams"));
        person.Tap("The mist, teams", IsGone("Ember valley"));
    }

    void LiveAsAsh() {
        const ClientVoiceHost voice(&NoMicrophone);
        Person ash("ash", m_Folder, Server());
        const uint64_t oak = MeetAsAsh(ash);

        ash.Tap("OK", Is("TeamScreen")); // he is invited
        ash.Tap("Go", IsReady);
        Fight(ash, oak, [] {
            if (HasAllTurns())
                LobbyMsgSender::SendUseWeeklyDoubleExp(true);
            return HasAllTurns();
        });

        // The other one has left the team, and fights alone. He can wait for him.
        Await("alone");
        ash.WaitFor("nobody in the team", Is("The mist")); // his own choice is back
        ChooseTeams(ash);
        ash.Tap("Team", Is("TeamScreen"));
        ash.WaitFor("the friend to fight", Is("In a battle"));

        // His line is cut. He comes back to his team, by himself when that goes quickly.
        NetWorkManager::Instance().DisconnectLobbyServer();
        ash.WaitFor("an end of the silence",
                    [] { return Person::IsThere("OK") || LobbyNetworkSystem::Instance().CanSendMessage(); });
        if (Person::IsThere("OK")) {
            ash.Tap("OK", [] { return !UserAccountData::IsLogin(); });
            ash.Tap("Enter", &UserAccountData::IsLogin);
            ash.Tap("Team", Is("TeamScreen"));
        }
        ash.Tap("OK", Is("In your team"));
        ash.Tap("Back", IsGone("TeamScreen"));
        ash.Tap("Fight", IsReady); // the lobby's button is the team's
        Fight(ash, oak);
    }

    // Both press at the same moment, so that neither finds the other one's invitation over the button.
    void InviteEachOther(Person& person, uint64_t mate, const char* own, const char* others) const {
        using Request = ClientLobbyLuaMessage::LuaMsg_Client2Lobby_InviteFriend_Request;
        constexpr int32_t MIST_IN_TEAMS = 13;
        ChooseTeams(person);
        person.Tap("Team", Is("TeamScreen"));
        Sign(own);
        Await(others);
        NetWorkManager::Instance().SendLobbyLuaMessage(Request::s_Info.id,
                                                       WriteMessage(Request{{}, mate, MIST_IN_TEAMS}));
        person.WaitFor("an invitation",
                       [] { return Person::IsThere(BOX) || Person::IsThere("In your team"); });
        if (Person::IsThere(BOX)) // else the other one was quicker
            person.Tap("OK", IsGone(BOX));
        person.WaitFor("the friend", Is("In your team"));
        EXPECT_FALSE(Person::IsThere("That team is gone"));
        person.Look("together");
    }
    // The battle that both go into.
    uint64_t FindBattle(Person& person) const {
        person.WaitFor("a match", &Person::IsOnTheWay);
        return CombatManager::Instance().RoomId();
    }

    void BeInvited() {
        Person ash("ash", m_Folder, Server());
        InviteEachOther(ash, MeetAsAsh(ash), "ash invites", "oak invites");
        Await("one team");
        ash.Tap("Leave", IsGone("TeamScreen"));
        Sign("alone");

        Await("invited twice");
        ash.WaitFor("the invitation", Is(BOX));
        Person::Frames(15);
        Person::Press(KeyCode::ESCAPE); // asks whether to quit, in its place
        Person::Press(KeyCode::ESCAPE); // no
        ash.Tap("OK", Is("TeamScreen"));
        Await("together");
        Person::Frames(30);
        EXPECT_FALSE(Person::IsThere(BOX)); // one answer is enough
        ash.Tap("Leave", IsGone("TeamScreen"));
        Sign("alone again");

        Await("calls"); // for tribes, and Ash reads his invitation only now
        ash.Tap("OK", &Person::IsCalling);
        Sign("ash's battle", FindBattle(ash));
    }

    static constexpr const char* BOX = "CMessageBoxPanel";

    // A server where Elm says as much as he can, and Ash a word now and then.
    void ServeFlood() const {
        const int64_t now = Clock::UnixMilliseconds();
        FakeClock clock; // who says nothing for a minute is let go, and Oak's first start may take longer
        clock.milliseconds = now;
        LocalServer::LoadData();
        LocalServer server(0, std::make_shared<PlayersFile>(m_Folder + "/players.json"));
        Lobby& lobby = server.GetLobby();
        TestClient ash(server), elm(server);
        const uint64_t ashGuid = ash.Enter("Ash").Guid, elmGuid = elm.Enter("Elm").Guid;
        Sign("port", static_cast<uint64_t>(server.Port()));
        const auto serveUntil = [&](const std::string& deed) {
            while (!std::filesystem::exists(m_Folder + "/" + deed))
                server.Serve(1);
        };
        serveUntil("there");
        uint64_t oak = 0;
        std::ifstream(m_Folder + "/there") >> oak;
        lobby.Players().Find(oak)->friends = {ashGuid, elmGuid};
        for (const uint64_t guid : {ashGuid, elmGuid})
            lobby.Players().Find(guid)->friends = {oak};
        Player& flood = *lobby.Players().Find(elmGuid);
        flood.toSay = flood.toBeHeard = {1e9, 1e9}; // not every server is so strict
        Sign("friends");
        serveUntil("listening");
        const auto say = [&](TestClient& client, const std::string& words, int32_t times = 1) {
            for (int32_t i = 0; i < times; ++i)
                client.Send(Msg_Client2Lobby_SendChatMsg{{}, 0, oak, words, 1});
            for (int32_t i = 0; i < times; ++i)
                client.Expect<Msg_Lobby2Client_ReceiveChatMsg>();
        };
        constexpr int32_t LINES = 10000, AT_ONCE = 50, BETWEEN_WORDS = 2000; // each answer waits for the disk
        for (int32_t i = 0; i < LINES; i += AT_ONCE) {
            say(elm, "me" + std::string(190, '\n') + "me", AT_ONCE);
            if (i % BETWEEN_WORDS == 0)
                say(ash, "Are you there?");
        }
        say(ash, "Bye");
        serveUntil("reading");
        say(ash, "Never to be read");
        for (TestClient* client : {&ash, &elm})
            client->Send(LuaMsg_Client2Lobby_RequestUnfriend{{}, oak});
        serveUntil("done");
    }
};

TEST_F(FriendsTest, TalkOnWhileAThirdOneFloodsThem) {
    LetLive([this] { ServeFlood(); });
    ASSERT_TRUE(WaitUntil([&] { return std::filesystem::exists(m_Folder + "/port"); }, [] { usleep(1000); }));
    std::ifstream(m_Folder + "/port") >> m_Port;
    Person oak("oak", m_Folder, Server());
    oak.ComeForTheFirstTime();
    Sign("there", UserGameData::Instance().Guid);
    Await("friends");
    oak.Tap("Chat", Is("ChatScreen"));
    bool isPressed = false;
    oak.Tap("Ash", [&] { return std::exchange(isPressed, true); });
    Sign("listening");
    oak.WaitFor("his friend's words", Is("Bye"));
    oak.Look("flood");
    oak.Tap("Elm", IsGone("Bye"));
    EXPECT_TRUE(Person::IsThere("me me"));
    Sign("reading");
    oak.WaitFor("everybody's words, now that he has no friends", Is("Nobody has said anything yet"));
    oak.Tap("Back", IsGone("ChatScreen"));
    EXPECT_THAT(Person::Seen(), testing::Not(testing::HasSubstr("\"Chat\" \"1\"")));
    Sign("done");
    ExpectGoodEnd();
    EXPECT_THAT(oak.Errors(), testing::Not(testing::HasSubstr("traceback")));
}

TEST_F(FriendsTest, FightTogetherAloneAndTogetherAgain) {
    StartServer({"--turn-time", "2", "--turns", std::to_string(LAST_TURN), "--call-time", "500"});
    LetLive([this] { LiveAsAsh(); });
    const ClientVoiceHost voice(&NoMicrophone);
    Person oak("oak", m_Folder, Server());
    const uint64_t ash = MeetAsOak(oak), own = UserGameData::Instance().Guid;
    ChooseTeams(oak);

    const auto invite = [&] {
        oak.Tap("Team", Is("TeamScreen"));
        oak.Tap("Invite", [] { return Person::IsThere("Invited") || Person::IsThere("In your team"); });
        oak.WaitFor("the friend", Is("In your team"));
    };
    invite();
    oak.WaitFor("the friend to be ready", IsGone("Waiting for the others"));
    oak.Tap("Go", &Person::IsCalling);
    Fight(oak, ash, Is("Double experience!")); // of his friend

    oak.Tap("Team", Is("TeamScreen"));
    oak.Tap("Leave", IsGone("TeamScreen"));
    Sign("alone");
    oak.Tap("Fight", &Person::IsCalling);
    Fight(oak, 0);
    invite();
    oak.Tap("Back", IsGone("TeamScreen"));
    oak.WaitFor("the friend to be ready", IsGone("Waiting for the others"));
    oak.Tap("Fight", &Person::IsCalling);
    Fight(oak, ash);
    ExpectGoodEnd();
    EXPECT_THAT(oak.Errors(), testing::Not(testing::HasSubstr("traceback"))); // of a script

    const PlayersText kept(FileHelper::GetFileText(m_Folder + "/players.json", false));
    const Player& oaks = *std::ranges::find(kept.players, own, &Player::guid);
    const Player& ashes = *std::ranges::find(kept.players, ash, &Player::guid);
    EXPECT_EQ(oaks.timeBoxes.size(), 3u);
    EXPECT_EQ(ashes.timeBoxes.size(), 2u);
    ASSERT_EQ(oaks.battles.BattleRecordRank.size(), 3u);
    ASSERT_EQ(ashes.battles.BattleRecordRank.size(), 2u);
    EXPECT_EQ(oaks.battles.BattleRecordRank[0], ashes.battles.BattleRecordRank[0]);
    EXPECT_EQ(oaks.battles.BattleRecordRank[2], ashes.battles.BattleRecordRank[1]);
}

TEST_F(FriendsTest, InviteEachOtherTwiceAndLate) {
    StartServer({});
    LetLive([this] { BeInvited(); });
    Person oak("oak", m_Folder, Server());
    InviteEachOther(oak, MeetAsOak(oak), "oak invites", "ash invites");

    Sign("one team");
    Await("alone");
    oak.WaitFor("nobody in the team", IsGone("In your team"));
    oak.Tap("Invite", Is("Invited"));
    bool isPressed = false;
    oak.Tap("Invited", [&] { return std::exchange(isPressed, true); });
    Sign("invited twice");
    oak.WaitFor("the friend", Is("In your team"));
    Sign("together");

    Await("alone again");
    oak.WaitFor("nobody in the team", IsGone("In your team"));
    oak.Tap("Invite", Is("Invited"));
    oak.Tap("Go", &Person::IsCalling);
    const int32_t& uses = UserGameData::Instance().WeeklyDoubleExp; // of double experience
    oak.Tap("Week", [&, before = uses] { return uses < before; });
    Sign("calls");
    const uint64_t battle = FindBattle(oak);
    EXPECT_EQ(Await("ash's battle"), battle);
    ExpectGoodEnd();
    EXPECT_THAT(oak.Errors(), testing::Not(testing::HasSubstr("traceback")));
}

} // namespace
} // namespace client
