/*
 * Keeps the lobby connection alive and carries messages both ways. Each Tick takes the
 * connection's events, pings if need be, hands the queued messages to their handlers and then
 * checks the line. Payloads are decoded in the connection's callback and cross to the main thread
 * through m_Queue. The public calls that start, rest or lose the line change m_Line, and the
 * connection is resumed or paused to match. What must arrive is also kept in m_Outbox, which sends
 * it again after the next sign-in.
 */
#include "net/lobby/lobby_network_system.h"

#include "core/errors.h"
#include "core/log_util.h"
#include "core/ombrevin/log_system.h"
#include "core/ombrevin/time_utility.h"
#include "core/profiler_helper.h"
#include "event/event_define.h"
#include "event/tell_scripts.h"
#include "lobby/user_account_data.h"
#include "net/lobby/lobby_handlers.h"
#include "net/net_work_manager.h"

#include <utility>

namespace client {

using namespace ClientLobbyCSharpMessage;
using Kestlow::Serialize;
using Ombrevin::TimeUtility;

LobbyNetworkSystem& LobbyNetworkSystem::Instance() {
    static LobbyNetworkSystem s_Instance;
    return s_Instance;
}

LobbyNetworkSystem::LobbyNetworkSystem()
    : m_Connection(
          [this](int32_t id, std::string_view payload) {
              try {
                  int32_t idOfPayload;
                  ReceivedMessage info;
                  info.m_Msg = Serialize::DecodeClientLobbyCSharpMessage(payload, idOfPayload);
                  // The id that came beside the payload is the one that counts; the one the
                  // decoder reports is dropped.
                  info.m_MsgId = id;
                  info.m_MsgSize = static_cast<int32_t>(payload.size());
                  // Stamped on arrival, so that ProcessMsg can tell a message of an earlier
                  // session even if it waited in the queue meanwhile.
                  info.m_Session = m_Connection.ThreadSession();
                  if (info.m_Msg)
                      m_Queue.Push(info);
              } catch (...) {
                  LogUtil::ErrorLog("Decode Message exception:{0}\n{1}", CurrentErrorText(),
                                    LogUtil::CallStack());
              }
          },
          [this] { return !m_Queue.IsFull(); }) {
    // The panel hears of each handled message here, and of each sent one in SendMessage.
    m_Dispatch.SetShowWaitingPanle(true);
    RegisterLobbyHandlers(m_Dispatch);
    RegisterRewardHandlers(m_Dispatch);
}

static int64_t Now() {
    return TimeUtility::GetLocalMilliseconds();
}

void LobbyNetworkSystem::Init() {
    m_Outbox = {};
    m_Line = {};
    m_Text = 0;
    m_Connection.Run([this](ConnectionThread::Event event) { OnEvent(event); });
}

void LobbyNetworkSystem::Release() {
    m_Connection.Quit();
    m_Line.Rest();
}

// Whoever showed his former key would seem to come back, and not to sign in on purpose.
void LobbyNetworkSystem::SignIn() {
    SetIdentity(0, 0);
    m_Line.Start(false, Now());
    m_Connection.Pause();
    ShowText();
}

void LobbyNetworkSystem::Start(const std::string& ip, int32_t port) {
    LogUtil::DebugLog("NetworkSystem.Start ip {0} port {1}", ip, port);
    // Whoever is signed in or coming back keeps his guid and key. For others SignIn clears both
    // and pauses the connection, so Connect has to come after this.
    if (UserAccountData::IsLogin() || IsComingBack()) // as a newcomer, too
        m_Line.Start(true, Now());
    else
        SignIn();
    m_Watch.ForgetRoundtripTime();
    m_SendMessageCounts.Clear();
    m_ReceiveMessageCounts.Clear();
    m_Connection.Connect(ip, port);
    ShowText();
}

void LobbyNetworkSystem::PauseNetClient() {
    m_Line.Rest();
    FollowLine();
}

void LobbyNetworkSystem::ResumeNetClient() {
    m_Line.Start(UserAccountData::IsLogin(), Now());
    FollowLine();
}

void LobbyNetworkSystem::Disconnect() {
    m_Line.OnLost(Now());
    FollowLine();
}

void LobbyNetworkSystem::GiveUp() {
    m_Line.GiveUp(Now());
    FollowLine();
}

bool LobbyNetworkSystem::CanTryAgain() const {
    return m_Line.CanTryAgain(Now());
}

// The connection that there was is of no use any more.
void LobbyNetworkSystem::FollowLine() {
    if (m_Line.IsWanted())
        m_Connection.Resume();
    else
        m_Connection.Pause();
    ShowText();
}

void LobbyNetworkSystem::OnEvent(ConnectionThread::Event event) {
    if (event == ConnectionThread::Event::LOST)
        ProcessMsg(); // what came before may say why
    // Read after the messages, whose handling takes time.
    const int64_t now = Now();
    if (event == ConnectionThread::Event::CONNECTED) {
        // The line comes first: SendPayload drops whatever is sent while the line isn't connected.
        // The outbox then forgets a ping of the old connection, whose answer can't come any more.
        m_Line.OnConnected(now);
        m_Outbox.OnConnected();
        m_Watch.OnConnected(now);
        return InternalShakeHands();
    }
    LogUtil::DebugLog(event == ConnectionThread::Event::LOST ? "the lobby server is lost"
                                                             : "the lobby server can't be reached");
    m_Line.OnLost(now);
    // Asked only now, since a handler run by ProcessMsg above may have changed the line. Of those
    // still wanted, a failed attempt on the way back looks for the lobby anew.
    if (!m_Line.IsWanted())
        m_Connection.Pause();
    else if (event == ConnectionThread::Event::FAILED && IsComingBack())
        NetWorkManager::Instance().FindLobby();
}

// Each new day, too, the server tells all that it tells at first, and a newcomer gets names more than once.
void LobbyNetworkSystem::OnSignedIn() {
    // The server may say this several times on one connection; only the change to signed in sends
    // the kept messages. The loop walks the outbox's own list, so it uses SendPayload, which
    // leaves that list alone, where TellMessage would add to it.
    const bool wasSignedIn = IsSignedIn();
    m_Line.OnSignedIn(Now());
    if (IsSignedIn() && !wasSignedIn)
        for (const auto& [player, id, payload] : m_Outbox.OnSignedIn(m_Guid))
            SendPayload(id, payload);
}

void LobbyNetworkSystem::SendPayload(Kestlow::ClientLobbyCSharpMessageEnum id, const std::string& payload) {
    if (!IsConnected())
        return;
    m_SendMessageCounts.Add(static_cast<int32_t>(id), payload.size());
    if (!m_Connection.Send(static_cast<uint16_t>(id), payload)) {
        LogUtil::ErrorLog("the lobby server takes no message any more");
        Disconnect();
    }
}

void LobbyNetworkSystem::SendMessage(Kestlow::ClientLobbyCSharpMessageEnum id, MessageRef message) {
    try {
        if (IsConnected())
            SendPayload(id, Serialize::EncodeClientLobbyCSharpMessage(message, id));
        // A ping must not count as news: it would call for another ping as soon as its answer
        // came, and so on without end.
        if (IsSignedIn() && static_cast<int32_t>(id) != Msg_Ping::s_Info.id)
            m_Outbox.OnSent();
    } catch (...) {
        LogUtil::ErrorLog("NetworkSystem.SendMessage throw Exception:{0}\n{1}", CurrentErrorText(),
                          LogUtil::CallStack());
    }
    TellScripts(CLEventDefine::UI_WaitingPanel_SendMessages, {id});
}

void LobbyNetworkSystem::TellMessage(Kestlow::ClientLobbyCSharpMessageEnum id, MessageRef message) {
    // Kept before it is sent, so a line that breaks meanwhile can't lose it. Without a sign-in it
    // just waits for OnSignedIn.
    m_Outbox.Keep({m_Guid, id, Serialize::EncodeClientLobbyCSharpMessage(message, id)});
    if (IsSignedIn())
        SendMessage(id, message);
}

namespace {

// Wraps a script's message, encoded under its own id, in one ordinary lobby message, so that it
// shares the counts, the pings and the outbox with the others.
Msg_Client2Lobby_LuaMessage Carry(Kestlow::ClientLobbyLuaMessageEnum id, std::string_view message) {
    return {{}, static_cast<int32_t>(id), Serialize::EncodeClientLobbyLuaMessage(message, id)};
}

} // namespace

void LobbyNetworkSystem::SendMessage(Kestlow::ClientLobbyLuaMessageEnum id, std::string_view message) {
    Send(Carry(id, message));
}

void LobbyNetworkSystem::TellMessage(Kestlow::ClientLobbyLuaMessageEnum id, std::string_view message) {
    Tell(Carry(id, message));
}

void LobbyNetworkSystem::ProcessMsg() {
    const auto isTimeUp = [this] { // asked once there is a message
        // Drain asks this before each message, so the line hears of the server even when no time
        // is left to handle anything.
        m_Line.OnWord(Now());
        return ProfilerHelper::IsElapsedTimeOverLimit();
    };
    m_Queue.Drain(isTimeUp, [this](const ReceivedMessage& info) {
        if (info.m_Session != m_Connection.Session())
            return; // for somebody who has signed out, or in anew
        m_ReceiveMessageCounts.Add(info.m_MsgId, static_cast<size_t>(info.m_MsgSize));
        // Caught for each message: otherwise one failing handler would put off the rest of the
        // queue and skip CheckLine in this frame.
        try {
            m_Dispatch.Dispatch(info.m_MsgId, info.m_Msg);
        } catch (...) {
            LogUtil::ErrorLog("ProcessMsg Exception:{0}\n{1}", CurrentErrorText(), LogUtil::CallStack());
        }
    });
}

void LobbyNetworkSystem::Tick() {
    try {
        m_Connection.HandleEvents(INT32_MAX);
        const int64_t now = Now();
        // Two reasons to ping: the watch's interval has passed, or something was sent that no ping
        // has followed yet. The second waits while an earlier ping is unanswered.
        if (CanSendMessage() && (m_Watch.IsPingDue(now) || (IsSignedIn() && m_Outbox.IsPingDue())))
            InternalPing(now);
        ProcessMsg();
        // After ProcessMsg, so that messages which waited in the queue count as word from the
        // server before the line is judged.
        CheckLine(now);
    } catch (...) {
        LogUtil::ErrorLog("Exception:{0}\n{1}", CurrentErrorText(), LogUtil::CallStack());
    }
}

void LobbyNetworkSystem::InternalPing(int64_t now) {
    m_Watch.OnPing(now);
    // Before the sign-in the kept messages haven't gone out on this connection, and the answer
    // would wrongly strike them off. With 3 kept, a ping covers 3; a fourth told meanwhile stays
    // after the answer and gets a ping of its own.
    if (IsSignedIn())
        m_Outbox.OnPing(now);
    Msg_Ping ping;
    // The same time that the outbox has noted: it accepts an answer only if the time that comes
    // back equals it.
    ping.SendPingTime = now;
    Send(ping);
}

void LobbyNetworkSystem::OnPong(int64_t time, int64_t sendPingTime) {
    m_Watch.OnPong(time, sendPingTime);
    m_Outbox.OnPong(sendPingTime);
}

} // namespace client
