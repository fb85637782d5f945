/*
 * Runs HTTP requests against small servers in the same process, first alone and then through the
 * coroutines that the game builds on them. The plain tests block until the transfer has ended and
 * then compare what the callbacks have left behind. The tests with RoutinesTest start work through
 * NetWorkManager, LobbyMsgSender or CoroutineHelper, and it advances as they run engine frames.
 * Long waits are made by moving a clock ahead. The managers, the environment and the fixed frame
 * time belong to the whole process, so a test that changes them has to put them back.
 */
#include "engine/engine.h"
#include "engine/scene/coroutine_helper.h"
#include "engine/scene/node.h"
#include "engine/scene/node_tree.h"
#include "lobby/user_game_data.h"
#include "lobby/user_preference_data.h"
#include "names.h"
#include "net/http/http_request.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/lobby/lobby_network_system.h"
#include "net_fixture.h"
#include "support/lobby_server.h"
#include "support/script_events.h"
#include "support/web_server.h"

#include <future>
#include <netinet/tcp.h>

namespace client {
namespace {

using testing::HasSubstr;
using testing::StartsWith;

// Sends one request in its constructor, so the fields hold the outcome as soon as the object
// exists. The callbacks keep a pointer to this object, which is fine because the request is a
// temporary that is gone before the constructor returns.
struct Download {
    std::vector<int64_t> progress;
    std::string body, failure;

    explicit Download(const std::string& url, int32_t timeout = 5000) {
        HttpRequest(
            url, "file", timeout, "get", 3,
            [this](int32_t, int64_t received) { progress.push_back(received); },
            [this](int32_t thread, const std::string& path, const std::string& all) {
                // The path "file", the number 3 and the answer "abc" would give "file3:abc", so
                // one comparison shows that all three were handed through.
                body = path + std::to_string(thread) + ":" + all;
            },
            [this](int32_t, const std::string& message) { failure = message; })
            .Send();
    }
};

TEST(HttpRequestTest, DownloadsOrTellsWhyNot) {
    // Long enough to come in several pieces, which the count of progress calls below relies on.
    const std::string large(300000, 'x');
    WebServer server([&](const std::string& request) {
        // The address is given as "/a b+c%25". The space and the plus have to be escaped on the
        // way, while the %25 is already an escape and mustn't become %2525.
        if (request.starts_with("GET /a%20b%2Bc%25 "))
            return WebServer::Page(200, large);
        if (request.starts_with("GET /empty"))
            return WebServer::Page(200, "");
        // The header promises 100 bytes and eight follow, so the answer can't be complete.
        if (request.starts_with("GET /trickle"))
            return std::string("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\ntrickles");
        if (request.starts_with("GET /stall"))
            return std::string("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nstalled");
        return WebServer::Page(404, "nothing");
    });
    const Download whole(server.Url("/a b+c%25"));
    EXPECT_EQ(whole.body, "file3:" + large);
    EXPECT_GE(whole.progress.size(), 3u);
    EXPECT_EQ(whole.progress.back(), 300000);
    EXPECT_TRUE(std::ranges::is_sorted(whole.progress));

    HttpTransfer::Request request;
    request.url = server.Url("/a b+c%25");
    // One byte less than the answer has. The transfer then counts as failed as a whole: the code
    // is 0 although the server has said 200, and the body stays short of 300000 bytes.
    request.mostBytes = 299999;
    HttpTransfer bounded(request);
    bounded.Perform();
    EXPECT_EQ(bounded.ResponseCode(), 0);
    EXPECT_LT(bounded.Body().size(), 300000u);

    // An answer without a body is a success: the body callback still comes, with an empty text,
    // but no progress is told.
    const Download empty(server.Url("/empty"));
    EXPECT_EQ(empty.body, "file3:");
    EXPECT_TRUE(empty.progress.empty());

    // The message names the escaped address and not the one that was given, and the page's own
    // text "nothing" isn't part of it.
    EXPECT_EQ(Download(server.Url("/an other")).failure,
              "Failed Code: 404 Url: " + server.Url("/an%20other") + " Content : Status Not OK");
    // One second in place of five, since both requests last until their time is up.
    for (const char* url : {"/stall", "/trickle"})
        EXPECT_THAT(Download(server.Url(url), 1000).failure, StartsWith("Failed Code: -1")) << url;
    // An empty address, one without a scheme, a scheme that isn't HTTP and a port where nobody is
    // expected to listen. None of them yields an HTTP status, so the code told is -1.
    for (const char* url : {"", "nonsense", "file:///etc/hostname", "http://127.0.0.1:1/"})
        EXPECT_THAT(Download(url).failure, StartsWith("Failed Code: -1")) << url;
}

TEST(HttpRequestTest, OnlyTheNamedProxyCounts) {
    const WebServer server([](const std::string&) { return WebServer::Page(200, "direct"); });
    // Answers with the first line of the request. Whoever talks to a proxy puts the whole address
    // into that line, and not just the path, so the text shows who was asked and how.
    const WebServer proxy([](const std::string& request) {
        return WebServer::Page(200, request.substr(0, request.find('\r')));
    });
    // Both callbacks write to the same text, so that a failure shows up in the comparison with its
    // message.
    const auto get = [&](bool isNamed) {
        std::string body;
        HttpRequest request(
            server.Url("/"), "", 5000, "GET", 0, {},
            [&](int32_t, const std::string&, const std::string& all) { body = all; },
            [&](int32_t, const std::string& message) { body = message; });
        if (isNamed)
            request.SetProxy("127.0.0.1", proxy.Port());
        request.Send();
        return body;
    };
    // Variables that HTTP libraries commonly obey. With the first two a direct request would go to
    // port 1 and fail, and with "*" in the third the named proxy would be passed over. Each stays
    // set during the rounds after it.
    for (const auto& [name, value] : {std::pair("http_proxy", "http://127.0.0.1:1"),
                                      {"all_proxy", "http://127.0.0.1:1"},
                                      {"no_proxy", "*"}}) {
        setenv(name, value, 1);
        EXPECT_EQ(get(false), "direct") << name;
        EXPECT_EQ(get(true), "GET " + server.Url("/") + " HTTP/1.1") << name;
    }
    // The environment belongs to the process, so later tests would inherit these.
    for (const char* name : {"http_proxy", "all_proxy", "no_proxy"})
        unsetenv(name);
}

// Knows how often each thread has looked at it.
struct WatchedClock : JumpingClock {
    int64_t MonotonicNanoseconds() override {
        if (s_Looks)
            ++*s_Looks;
        return JumpingClock::MonotonicNanoseconds();
    }
    // And with that at all that happened before this call.
    static void WaitForLook(const std::atomic<int64_t>& looks) {
        // Two looks, because the first may end a round of work that had begun before this call. If
        // 7 have been seen, the work between the 8th and the 9th lies wholly after it.
        for (const int64_t seen = looks; looks < seen + 2;)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    // One clock serves all threads, so each thread names its own counter. Where it is null, looks
    // aren't counted.
    static inline thread_local std::atomic<int64_t>* s_Looks = nullptr;
};

// On a slow line many files come at once, and what comes may be of use only minutes later.
TEST(HttpRequestTest, ALineIsAliveWhileAnythingComes) {
    WatchedClock clock;
    Listener listener;
    tcp_info info;
    socklen_t size = sizeof info;
    // The call writes back how many bytes it has filled in. Fewer than the struct has means that
    // some fields would be missing.
    if (getsockopt(listener.Socket(), IPPROTO_TCP, TCP_INFO, &info, &size) != 0 || size < sizeof info)
        GTEST_SKIP() << "an emulator doesn't tell what a socket has carried";
    // Shared by the connections of both requests. Through it, bytes that come for one of them keep
    // the other one alive.
    const auto line = std::make_shared<HttpLine>();
    std::atomic<int64_t> slowLooks{0}, silentLooks{0}, slowMoved{0}, silentMoved{0};
    const auto get = [&](std::atomic<int64_t>* looks, std::atomic<int64_t>* shown) {
        // Has to happen in here, on the thread that runs the request, as the pointer is
        // thread-local.
        WatchedClock::s_Looks = looks;
        std::string outcome;
        HttpRequest request(
            "http://127.0.0.1:" + std::to_string(listener.Port()) + "/", "", 30000, "GET", 0, {},
            [&](int32_t, const std::string&, const std::string& all) { outcome = all; },
            [&](int32_t, const std::string& message) { outcome = message; });
        request.SetConnection(std::make_shared<HttpConnection>(line));
        request.SetOnMoved([=](int64_t moved) { *shown = moved; });
        request.Send();
        return outcome;
    };
    const auto accept = [&] {
        while (!listener.Wait(1000)) {
        }
        return listener.Accept();
    };
    std::future<std::string> slow = std::async(std::launch::async, get, &slowLooks, &slowMoved);
    // Accepted before the second request starts, so it's certain which socket belongs to which
    // request.
    const int slowServer = accept();
    std::future<std::string> silent = std::async(std::launch::async, get, &silentLooks, &silentMoved);
    const int silentServer = accept();

    const auto sendSlowly = [&](const std::string& text) {
        ASSERT_EQ(send(slowServer, text.data(), text.size(), MSG_NOSIGNAL), ssize_t(text.size()));
    };
    // The last header line is left open, so all that follows up to the empty line still belongs to
    // the header.
    sendSlowly("HTTP/1.1 200 OK\r\nContent-Length: 4\r\nA: ");
    // Three steps of 20000 ms make 60000, twice the 30000 that each request allows, yet no single
    // step exceeds that limit.
    for (int32_t i = 0; i < 3; ++i) {
        sendSlowly(std::string(31000, 'a')); // the header isn't over
        // Without this, two jumps could fall between two looks of the thread, which would then see
        // 40000 ms of silence at once and give up.
        clock.WaitForLook(slowLooks);
        clock.ahead += 20000;
        EXPECT_TRUE(WaitUntil([&] { return slowMoved > 31000 * (i + 1); },
                              [] { std::this_thread::sleep_for(std::chrono::milliseconds(1)); }));
    }
    sendSlowly("\r\n\r\nslow");
    EXPECT_EQ(slow.get(), "slow");
    // The silent request hasn't had a byte in 60000 ms. After a fresh look at the clock it still
    // has to be waiting.
    clock.WaitForLook(silentLooks);
    EXPECT_EQ(silent.wait_for(std::chrono::seconds(0)), std::future_status::timeout);
    // Now nothing comes on either connection, and 31000 ms is more than the 30000 allowed.
    clock.ahead += 31000;
    EXPECT_THAT(silent.get(), HasSubstr("Timeout was reached"));
    close(slowServer);
    close(silentServer);
}

// Has no behaviour of its own. RoutinesTest puts it on a node so that coroutines have a component
// to run on.
class Application : public Component {
    CLIENT_COMPONENT(Application, Component)
};
CLIENT_COMPONENT_FIELDS(Application)

TEST(HttpRequestTest, IsGivenUpAtOnceWhileTheNameServerIsSilent) {
    {
        HttpTransfer::Request request;
        request.url = std::string("http://") + SILENT + "/";
        // Destroyed at the end of this block, in the middle of the lookup. The destructor mustn't
        // wait for the name server, which the check after the block proves: the lookup is still
        // going on.
        const WebRequest www(std::move(request));
        while (!s_IsLookingUp)
            EXPECT_FALSE(www.IsDone());
    }
    EXPECT_TRUE(s_IsLookingUp);
    // Lets the lookup end and waits for it, so that it doesn't reach into the next test.
    s_IsGivenUp = true;
    while (s_IsLookingUp)
        std::this_thread::yield();
}

// With an engine that runs the routines.
class RoutinesTest : public NetFixture {
protected:
    RoutinesTest() {
        NodeTree::Clear();
        CoroutineHelper::SetHost(Node::Create("application")->AddComponent<Application>());
    }
    ~RoutinesTest() override { NodeTree::Clear(); }

    template <typename F>
    static bool UntilFrame(F isTrue) {
        // A frame runs before each check, so the condition is first looked at after one frame.
        return Until([&] {
            Engine::RunFrame();
            return isTrue();
        });
    }
    // What has been sent is answered, and what comes of the answers is done.
    static void Settle() {
        // A fixed number of rounds, for tests that must show that something doesn't happen and so
        // have no condition to wait for.
        for (int32_t i = 0; i < 50; ++i) {
            EXPECT_TRUE(LetOtherThreadsFinish());
            Frame();
            Engine::RunFrame();
        }
    }
    ScriptEvents m_Events;
};

TEST_F(RoutinesTest, TheGateNamesTheLobby) {
    LobbyServer lobby;
    std::string answer = "127.0.0.1:" + std::to_string(lobby.Port()) + ":more";
    int32_t status = 200;
    std::string asked;
    WebServer gate([&](const std::string& request) {
        asked = request;
        return WebServer::Page(status, answer);
    });
    NetWorkManager::Instance().StartConnectLoginServer("127.0.0.1", gate.Port());
    EXPECT_TRUE(UntilFrame([&] { return lobby.Accept(); }));
    EXPECT_THAT(asked, AllOf(StartsWith("POST /ServerList/"), HasSubstr("\r\n\r\nvisitor")));
    NetWorkManager::Instance().PauseLobbyNetClient();

    // No colon, a port that isn't a number, and a status other than 200 all end in the same box.
    for (const auto& [code, text] : {std::pair(200, "no port"), {200, "host:x"}, {500, answer.c_str()}}) {
        status = code;
        answer = text;
        Told();
        NetWorkManager::Instance().StartConnectLoginServer("127.0.0.1", gate.Port());
        EXPECT_TRUE(UntilFrame([&] { return m_IsBoxShown; }));
        EXPECT_EQ(Told(), "tip box 1004 ") << text;
    }
    m_Errors.Take();
}

TEST_F(RoutinesTest, TwoTouchesSignInOnce) {
    LobbyServer lobby;
    std::atomic<int32_t> asked = 0;
    WebServer gate([&](const std::string&) {
        ++asked;
        return WebServer::Page(200, "127.0.0.1:" + std::to_string(lobby.Port()));
    });
    const auto touch = [&] { NetWorkManager::Instance().StartConnectLoginServer("127.0.0.1", gate.Port()); };
    // One touch comes at the start, one after a frame and one when the lobby has accepted but not
    // answered. Only the first may ask the gate.
    touch();
    Engine::RunFrame();
    touch();
    EXPECT_TRUE(UntilFrame([&] { return lobby.Accept(); }));
    touch();
    Settle();
    EXPECT_EQ(asked, 1);
    EXPECT_FALSE(lobby.Accept());
    // After 11 seconds without an answer a touch counts again, so the gate is asked a second time.
    m_Clock.ahead += 11000; // the lobby doesn't answer
    touch();
    EXPECT_TRUE(UntilFrame([&] { return lobby.Accept(); }));

    // Whoever is signed in has nothing to start, so the count stays at 2.
    UserAccountData::SetIsLogin(true);
    touch();
    Settle();
    EXPECT_EQ(asked, 2);
}

TEST_F(RoutinesTest, TheActivityShowsOnceADay) {
    std::atomic<int32_t> asked = 0;
    // A notice with an empty title doesn't count as shown, which is why the next call asks the
    // server again.
    std::string answer = R"({"Title": "", "Text": "b", "Date": "c"})";
    WebServer server([&](const std::string&) {
        ++asked;
        return WebServer::Page(200, answer);
    });
    UserGameData& data = UserGameData::Instance();
    data.CleanUp();
    const auto ask = [&](int32_t expected) {
        NetWorkManager::Instance().TryGetActivityNotice(server.Url("/activity"));
        Settle();
        EXPECT_EQ(asked, expected);
    };
    ask(0); // not for this player
    data.IsShowActivity = true;
    ask(1);
    EXPECT_EQ(data.NoticeText, "");
    // In JSON the two backslashes stand for one, so the text arrives with a backslash and an "n".
    // The client turns that pair into a real line break.
    answer = R"({"Title": "a", "Text": "one\\ntwo", "Date": "c"})";
    ask(2);
    EXPECT_EQ(data.NoticeText, "one\ntwo");
    // A notice with a title has been received, so this call sends nothing.
    ask(2);
}

TEST_F(RoutinesTest, TriesSeveralTimes) {
    int32_t asked = 0;
    // The first two requests get 503 and the third gets 200. A run with two tries therefore fails,
    // and the next run succeeds with its first.
    WebServer server([&](const std::string&) { return WebServer::Page(++asked < 3 ? 503 : 200, "list"); });
    auto info = std::make_shared<AsyncWwwReqInfo>(server.Url("/list"), 2);
    const auto run = [&] {
        const Routine routine = AsyncWwwRequest::DoAsyncRequest(info);
        CoroutineHelper::StartCoroutine(routine);
        EXPECT_TRUE(UntilFrame([&] { return routine.IsDone(); }));
    };
    run();
    EXPECT_FALSE(info->ReqOK);
    EXPECT_EQ(info->TryReqTime, 0);
    EXPECT_EQ(info->Www->Answer().ResponseCode(), 503);
    // The failed run has counted the tries down to 0, so they have to be filled up before the same
    // object is used again.
    info->TryReqTime = 2;
    run();
    EXPECT_TRUE(info->ReqOK);
    EXPECT_EQ(info->Www->Answer().Body(), "list");
}

TEST_F(RoutinesTest, AsksForABattlesResultUntilTheLobbyAnswers) {
    using namespace ClientLobbyCSharpMessage;
    LobbyServer lobby;
    LobbyNetworkSystem::Instance().Start("127.0.0.1", lobby.Port());
    ASSERT_TRUE(Until([&] { return lobby.Accept(); }));
    lobby.Send(Msg_ShakeHandsRet());
    lobby.Send(Msg_Lobby2Client_ResponseConfig());
    ASSERT_TRUE(Until([&] { return LobbyNetworkSystem::Instance().IsSignedIn(); }));
    m_Events.Take();
    // Runs two frames for each second, as a frame is fixed at half a second below, and counts the
    // requests for a result that reach the lobby. The notice request sent last marks the end:
    // messages keep their order, so once it arrives nothing earlier is missing.
    const auto requests = [&](int32_t seconds) {
        for (int32_t i = 0; i < seconds * 2; ++i)
            Engine::RunFrame();
        int32_t count = 0;
        LobbyNetworkSystem::Instance().Send(
            Msg_Client2Lobby_RequestNoticeMessage()); // after all that came before
        std::optional<std::string> payload;
        while (Until([&] { return (payload = lobby.TakePayload()).has_value(); }) &&
               payload->at(0) != Msg_Client2Lobby_RequestNoticeMessage::s_Info.id)
            count += payload->at(0) == Msg_Client2Lobby_RequestCombatResult::s_Info.id;
        return count;
    };
    Clock::SetFixedDelta(0.5f);
    LobbyMsgSender::SendRequestCombatResult();
    EXPECT_EQ(requests(10), 3);
    // If the first series went on beside the second, the next ten seconds would bring more than
    // three requests.
    LobbyMsgSender::SendRequestCombatResult(); // in place of the first
    EXPECT_EQ(requests(10), 3);
    LobbyMsgSender::StopBattleEndRequests();
    EXPECT_EQ(requests(30), 0);
    EXPECT_THAT(m_Events.Take(), Not(HasSubstr("WaitingPanel_MessagesPair(63,1,True)")));

    // Left alone, a series has made 6 requests after 30 seconds and has told the player so. Ten
    // seconds or a stop weren't enough for that.
    LobbyMsgSender::SendRequestCombatResult();
    EXPECT_EQ(requests(30), 6);
    EXPECT_THAT(m_Events.Take(), HasSubstr("WaitingPanel_MessagesPair(63,1,True)"));

    // A dead line is given up for another one, and nobody waits for ever.
    m_IsOnBattleScene = true;
    LobbyMsgSender::SendRequestCombatResult();
    const auto pass = [](int32_t seconds) {
        for (int32_t i = 0; i < seconds * 2; ++i)
            Engine::RunFrame();
    };
    // The lobby leaves the new line unanswered, so frames are run without waiting for a marker. At
    // 14 seconds the player hasn't been told yet, at 34 he has.
    pass(4);
    m_Clock.ahead += 6000;
    ASSERT_TRUE(Until([&] { return lobby.Accept(); }));
    pass(10);
    EXPECT_THAT(m_Events.Take(), Not(HasSubstr("WaitingPanel_MessagesPair(63,1,True)")));
    pass(20);
    EXPECT_THAT(m_Events.Take(), HasSubstr("WaitingPanel_MessagesPair(63,1,True)"));
    LobbyMsgSender::StopBattleEndRequests(); // or the next test would have a battle that ends
    // The fixed frame time would otherwise hold for the tests that follow.
    Clock::SetFixedDelta(0);
}

} // namespace
} // namespace client
