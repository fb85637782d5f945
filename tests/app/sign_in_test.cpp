/*
 * Runs the whole application against a web service and a lobby held by the test itself, and checks
 * launch, login, logout, team and match calls, registration and a lost line. The web service hands
 * out the pages the launch asks for, one of which names the lobby's port. From there a test plays
 * the lobby by hand: it takes what the client sends and answers it. Until runs the frames between
 * two looks at its condition, so client and lobby move on while a test waits. Each test launches
 * first and signs in only after that.
 */
#include "application_fixture.h"

#include "app/client_data.h"
#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/local_battle.h"
#include "bridge/guide/guide_manager.h"
#include "core/build_config.h"
#include "event/event_define.h"
#include "event/tell_scripts.h"
#include "lobby/user_account_data.h"
#include "lobby/user_game_data.h"
#include "lobby/user_preference_data.h"
#include "net/lobby/lobby_network_system.h"
#include "protocol/lobby_script_messages.h"
#include "protocol/message_writer.h"
#include "support/lobby_server.h"
#include "support/temp_roots.h"
#include "support/web_server.h"
#include "ui/toolkit/ui_button.h"
#include "ui/toolkit/ui_label.h"

#include <mutex>
#include <set>

namespace client {
namespace {

using namespace ClientLobbyCSharpMessage;
using namespace ClientLobbyLuaMessage;
using testing::HasSubstr;

// Four header lines come first, then rows of fields parted by tabs; "store" is the third field and
// ends up in ForceUpdateAppUrl. The \r\n ends and the blank line before the row belong to the
// test: the reader must cope with both.
constexpr const char* UPDATES = "1\r\n2\r\n3\r\n4\r\n\r\na\tb\tstore\tresources\t2\t0\r\n";
// {0} becomes the web service's own port, so the server chosen from this row leads back to the
// service that also answers /ServerList/.
constexpr const char* SERVERS = "1\n2\n3\n4\na\tCamp\t127.0.0.1\t{0}\t1\t1\n";

// The application and a service beside it: gate and lobby.
class SignInTest : public ApplicationFixture {
protected:
    SignInTest()
        : m_Service([this](const std::string& request) {
              // Guards m_Pages, which the launch test exchanges while the service stands ready to
              // answer.
              std::lock_guard guard(m_Lock);
              // The lobby's port is asked for at each request, so this page is made here and not
              // kept in m_Pages.
              if (request.find(" /ServerList/") != request.npos)
                  return WebServer::Page(200, "127.0.0.1:" + std::to_string(m_Lobby.Port()));
              // The blank before each path ties it to the start of the request's target. An empty
              // page stands for a failing service and gives 503, while a path that isn't listed
              // gives 404.
              for (const auto& [path, page] : m_Pages)
                  if (request.find(path) != request.npos)
                      return WebServer::Page(page.empty() ? 503 : 200, page);
              return WebServer::Page(404, "");
          }) {
        // Filled in the body, as the last page needs the port of a service that already stands.
        m_Pages = {{" /UpdateServer/?", UPDATES},
                   {" /ServerNotice/Release/?", R"({"Title": "t", "Text": "x"})"},
                   {" /GateServer/?", Text::Format(SERVERS, m_Service.Port())}};
        BuildConfig::SetServerEntryUrl(m_Service.Url(""));
    }
    void SetUp() override {
        ClientData::PrepareScripts();
        UserPreferenceData::SetNewPlayerGuideFinishFlag(std::string(CCEventDefine::GSE_GuideCombatGuide),
                                                        true); // or he would be led into the lesson
        ApplicationFixture::SetUp();
    }
    void TearDown() override {
        ApplicationFixture::TearDown();
        // The account data is static and would outlive the fixture, so the next test would begin
        // with this one's server and login.
        UserAccountData::CleanUp();
    }
    // Names the base's Until, because the one below hides it and needs an object.
    static bool EndOfLaunch() {
        return ApplicationFixture::Until([] { return !ProcedureState_Launch::IsRunning(); });
    }
    // Looks at the condition between frames. Pings are answered along the way, or a long wait
    // would look like a dead line to the client; m_IsLineDead brings about just that.
    template <typename F>
    bool Until(F isTrue) {
        return WaitUntil(isTrue, [this] {
            Engine::RunFrame();
            if (!m_IsLineDead)
                m_Lobby.AnswerPings();
        });
    }
    template <AMessage M>
    void Expect() {
        EXPECT_TRUE(Until([&] { return m_Lobby.Take<M>().has_value(); })) << M::s_Info.fullName;
    }
    // Plays both sides of a login in the order the client keeps: connection, handshake, direct
    // login, configuration. Each answer is sent only once its question has come. It needs a
    // finished launch, and a failed ASSERT leaves only this method, not the test that called it.
    void SignIn() {
        const Value direct[] = {Value(0), Value(false)};
        GameProcedure::Login(Args(direct));
        ASSERT_TRUE(Until([&] { return m_Lobby.Accept(); }));
        Expect<Msg_ShakeHands>();
        m_Lobby.Send(Msg_ShakeHandsRet());
        Expect<Msg_Client2Lobby_DirectLogin>();
        m_Lobby.Send(Msg_Lobby2Client_ResponseConfig());
        ASSERT_TRUE(Until([] { return UserAccountData::IsLogin(); }));
        Frames(3);
    }
    // Of the scripts' messages, and what they have said until then.
    template <AMessage M>
    std::set<int32_t> ExpectScripts() {
        std::set<int32_t> said;
        EXPECT_TRUE(Until([&] {
            // Takes one payload at each look and stops at the first M, so the set holds what came
            // before M, and M itself. Whatever was sent after it is still in the lobby for the
            // next call. Payloads of other kinds are taken too, and dropped.
            const std::optional<std::string> payload = m_Lobby.TakePayload();
            int32_t id = 0;
            if (payload && payload->at(0) == Msg_Client2Lobby_LuaMessage::s_Info.id)
                said.insert(Kestlow::Serialize::DecodeClientLobbyCSharpMessage(*payload, id)
                                .As<Msg_Client2Lobby_LuaMessage>()
                                ->Id);
            return said.contains(M::s_Info.id);
        })) << M::s_Info.fullName;
        return said;
    }
    // Scripts' messages travel inside one common message, which carries the id and the written
    // bytes of the inner one.
    void SendToScripts(const auto& message) {
        m_Lobby.Send(Msg_Lobby2Client_LuaMessage{{}, message.s_Info.id, WriteMessage(message)});
    }
    // Who is ready.
    void LeadFriend() {
        // The player comes first and his friend, with the next Guid, second. The player must be
        // signed in by now, or his own Guid isn't known. m_Team stays as it was sent, so that a
        // test can change it and send it again.
        m_Team.TeamInfo.resize(2);
        m_Team.TeamInfo[0].MemberGuid = UserGameData::Instance().Guid;
        m_Team.TeamInfo[1].MemberGuid = UserGameData::Instance().Guid + 1;
        m_Team.TeamInfo[1].MemberState = true;
        SendToScripts(LuaMsg_Lobby2Client_ReceivedTeamInvite_Response{{}, std::nullopt, 13});
        SendToScripts(m_Team);
        ASSERT_TRUE(Until([] { return Node::FindActive("Team"); }));
    }
    static void PressFight() {
        // Presses whatever on the button can be touched and passes over its other components. The
        // button has to be active, as FindActive's result is used unchecked.
        for (Component* component : Node::FindActive("Fight")->Components())
            if (auto* receiver = dynamic_cast<TouchReceiver*>(component))
                receiver->OnClick();
    }

    // The service's handler uses the lock, the lobby and the pages. m_Service is declared last so
    // that it is built after them and gone before them.
    std::mutex m_Lock;
    LobbyServer m_Lobby;
    bool m_IsLineDead = false;
    LuaMsg_Lobby2Client_TeamStateChange_Response m_Team;
    std::map<std::string, std::string> m_Pages;
    WebServer m_Service;
};

TEST_F(SignInTest, TheLaunchAsksTheServiceForWhatItNeeds) {
    ASSERT_TRUE(Launch());
    EXPECT_EQ(UserAccountData::CurUpdateUrlData->ForceUpdateAppUrl, "store");
    EXPECT_EQ(UserAccountData::CurServerUrlData->Name, "Camp");
    EXPECT_EQ(UserAccountData::NoticeText(), "x"); // though the rest is missing
    EXPECT_TRUE(UserAccountData::IsLaunch);

    // Each case spoils one page and names the tip that must follow. In the last one three rows
    // fail for a reason each: the port "abc", the flag "1 " with a blank, and a last field of 0
    // where the good row has 1.
    const struct {
        const char *path, *page, *tip;
    } cases[] = {
        {" /UpdateServer/?", "", "info: 23"},
        {" /UpdateServer/?", "1\n2\n3\na\tb\tc\td\t2\t0\n", "info: 23"}, // it stands in the header
        {" /UpdateServer/?", "1\n2\n3\n4\na\tb\tc\td\t1\t0\na\tb\tc\td\t2\t0\te\n", "info: 23"},
        {" /GateServer/?", "", "info: 12"},
        {" /GateServer/?", "1\n2\n3\n4\na\tb\tc\tabc\t1\t1\na\tb\tc\t9\t1 \t1\na\tb\tc\t9\t1\t0\n",
         "info: 12"},
    };
    for (const auto& each : cases) {
        const auto pages = m_Pages;
        {
            std::lock_guard guard(m_Lock);
            m_Pages[each.path] = each.page;
        }
        // Empties the log, so that the tip found below can't be one of an earlier case.
        m_Errors.Take();
        GameProcedure::Launch({});
        GameProcedure::Launch({}); // one is enough
        EXPECT_TRUE(EndOfLaunch());
        EXPECT_FALSE(UserAccountData::IsLaunch);
        const std::string errors = m_Errors.Take();
        EXPECT_THAT(errors, HasSubstr(each.tip));
        // First and last place are the same only if the text doesn't come twice, so the second
        // Launch above has added no failure of its own.
        EXPECT_EQ(errors.find("launch failed"), errors.rfind("launch failed"));
        std::lock_guard guard(m_Lock);
        m_Pages = pages;
    }
    // With the good pages back, the failures before must not keep a launch from succeeding.
    GameProcedure::Launch({});
    EXPECT_TRUE(Launch());
}

TEST_F(SignInTest, InAndOutAndInAgain) {
    ASSERT_TRUE(Launch());
    size_t nodeCount = 0;
    for (int32_t i = 0; i < 3; ++i) {
        Frames(60);
        // exchange stores the new count and returns that of the round before. The first round gets
        // 0, which is why it isn't compared.
        const size_t before = std::exchange(nodeCount, NodeTree::SceneNodes().size());
        EXPECT_TRUE(i == 0 || nodeCount == before) << "nothing is left behind";
        SignIn();
        Frames(10);
        int32_t questions = 0; // whether a battle waits for him
        // Empties the lobby's queue to the end, adding 1 for each such question, so a second one
        // would show as well.
        while (const std::optional<std::string> payload = m_Lobby.TakePayload())
            questions += payload->at(0) == Msg_Client2Lobby_RequestRoomInfo::s_Info.id;
        EXPECT_EQ(questions, 1);
        const GuideAction* guide = Singleton<GuideManager>::GetInstance()->CurGuideAction();
        EXPECT_TRUE(guide && guide->TabNewPlayerGuide()->LuaFileName == "ShowStartMatchGuide");
        // Any value but 0 will do: it shows that the logout really clears the data.
        UserGameData::Instance().Gold = 5;
        GameProcedure::Logout();
        EXPECT_FALSE(UserAccountData::IsLogin() || LobbyNetworkSystem::Instance().IsConnected());
        EXPECT_EQ(UserGameData::Instance().Gold, 0);
        EXPECT_TRUE(SceneManager::Instance().IsOnLobbyScene());
        // The chosen server outlives the logout, and the next round signs in without another
        // launch.
        EXPECT_TRUE(UserAccountData::CurServerUrlData);
    }
}

// A band that stands in a battle beside its friends' would fall there.
TEST_F(SignInTest, OnlyWhoseTribesAreStillCalledCancelsTheCall) {
    ASSERT_TRUE(Launch());
    SignIn();
    for (const bool isFound : {false, true}) {
        PressFight();
        ExpectScripts<LuaMsg_Client2Lobby_RequestMatch>();
        if (isFound) {
            SendToScripts(LuaMsg_Lobby2Client_MatchResult{{}, "127.0.0.1", 1, 1, 12});
            ASSERT_TRUE(Until([] { return Node::FindActive("Found"); }));
        }
        TellScripts("BattleUnreachable");
        // The set ends at RequestTeamInfo, so a cancel counts only if it came before that. While
        // still calling there must be one; once the match is found there must be none.
        EXPECT_NE(ExpectScripts<LuaMsg_Client2Lobby_RequestTeamInfo>().contains(
                      LuaMsg_Client2Lobby_RequestCancelMatch::s_Info.id),
                  isFound);
        ASSERT_TRUE(Until([] { return Node::FindActive("Fight"); }));
    }
}

// He wouldn't want to go alone, and can't know it yet.
TEST_F(SignInTest, WhoseFriendLeavesAsHeCallsStaysAtTheCamp) {
    ASSERT_TRUE(Launch());
    SignIn();
    LeadFriend();
    PressFight();
    ExpectScripts<LuaMsg_Client2Lobby_StartTeamMatch_Request>();
    // The smaller team goes out before the answer to the call, so the client learns of the loss
    // while its call is still under way.
    m_Team.TeamInfo.pop_back();
    SendToScripts(m_Team);
    SendToScripts(LuaMsg_Lobby2Client_StartTeamMatch_Response());
    ExpectScripts<LuaMsg_Client2Lobby_RequestCancelMatch>();
    EXPECT_FALSE(Node::FindActive("MatchPanel"));
}

TEST_F(SignInTest, NobodyWaitsForAFriendWhoSignsOutOrClosesTheGame) {
    ASSERT_TRUE(Launch());
    // Quit has to be the last, since the round after Logout signs in again.
    for (const auto leave : {&GameProcedure::Logout, &NodeTree::Quit}) {
        SignIn();
        LeadFriend();
        leave();
        ExpectScripts<LuaMsg_Client2Lobby_LeaveTeam_Request>();
    }
}

TEST_F(SignInTest, WhoCallsOverADeadLineGetsANewOne) {
    ASSERT_TRUE(Launch());
    SignIn();
    // From here on pings stay unanswered, which is how the client finds out that the line is dead.
    m_IsLineDead = true;
    PressFight();
    ExpectScripts<LuaMsg_Client2Lobby_RequestMatch>();
    EXPECT_EQ(
        Node::FindActive("MatchPanel")->Find("Calling/Waiting/Text")->GetComponent<UILabel>()->GetText(), "");
    ASSERT_TRUE(Until([&] { return m_Lobby.Accept(); }));
    Expect<Msg_ShakeHands>();
    m_Lobby.Send(Msg_ShakeHandsRet());
    // No direct login is awaited here. The call must then come a second time, by itself, as nobody
    // presses the button again.
    m_Lobby.Send(Msg_Lobby2Client_ResponseConfig());
    ExpectScripts<LuaMsg_Client2Lobby_RequestMatch>();
}

TEST_F(SignInTest, ANewcomerSaysWhoHeIs) {
    ASSERT_TRUE(Launch());
    const auto press = [this](const char* panel, const char* button) {
        ASSERT_TRUE(Until([&] { return Node::FindActive(panel); })) << panel;
        Frames(2); // it has begun
        Node::FindActive(panel)->Find(button)->GetComponent<UIButton>()->OnClick();
    };
    press("LoginPanel", "Enter");
    ASSERT_TRUE(Until([&] { return m_Lobby.Accept(); }));
    Expect<Msg_ShakeHands>();
    m_Lobby.Send(Msg_ShakeHandsRet());
    Expect<Msg_Client2Lobby_DirectLogin>();
    m_Lobby.Send(Msg_Lobby2Client_RequestLoginResult{{}, 0, 0, "visitor", {}});
    Expect<Msg_Client2Lobby_RequestProvidedNickNames>();
    m_Lobby.Send(Msg_Lobby2Client_ResponseProvidedNickNames{{}, {"Free Fox", "自由的狐狸"}});
    Expect<Msg_Client2Lobby_RequestProvidedNickNames>(); // that was the last one
    press("RegisterPanel", "Woman");
    press("RegisterPanel", "Me");
    std::optional<Msg_Client2Lobby_CreateRole> role;
    // Take hands the message out, so it is kept in role for the checks below.
    ASSERT_TRUE(Until([&] { return (role = m_Lobby.Take<Msg_Client2Lobby_CreateRole>()).has_value(); }))
        << m_Errors.Take();
    EXPECT_FALSE(role->IsBoy);
    EXPECT_EQ(role->RoleName.Get(), "Free Fox");
    // A result of 2 refuses the role, and the panel has to say so.
    m_Lobby.Send(Msg_Lobby2Client_CreateRoleResult{{}, 2, "Oak", true, 0});
    EXPECT_TRUE(Until([] { return !Node::FindActive("Error")->GetComponent<UILabel>()->GetText().empty(); }));
}

TEST_F(SignInTest, WhoSignsOutInABattleComesToTheLobbyOnce) {
    ASSERT_TRUE(Launch());
    SignIn();
    LocalBattle::Choose({12, 6, 1});
    GameProcedure::ChangeScene(10);
    // Waits until the battle is well under way, so that the logout has running turns to end.
    ASSERT_TRUE(Until([] { return LockstepManager::Instance().CurProcessTurnId() > 10; }));
    m_Errors.Take();
    GameProcedure::Logout();
    EXPECT_TRUE(Until([] { return SceneManager::Instance().IsOnLobbyScene(); }));
    // A second change of scene would show itself within these frames.
    Frames(10);
    EXPECT_EQ(LockstepManager::Instance().CurProcessTurnId(), 0u);
    EXPECT_EQ(SceneLoader::ActiveScene(), "Lobby");
    EXPECT_EQ(m_Errors.Take(), "");
    SignIn();
}

} // namespace
} // namespace client
