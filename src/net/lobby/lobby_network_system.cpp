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

constexpr int64_t SIGN_IN_TIME = 10000; // milliseconds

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
                  info.m_MsgId = id;
                  info.m_MsgSize = static_cast<int32_t>(payload.size());
                  info.m_Session = m_Connection.ThreadSession();
                  if (info.m_Msg)
                      m_Queue.Push(info);
              } catch (...) {
                  LogUtil::ErrorLog("Decode Message exception:{0}\n{1}", CurrentErrorText(),
                                    LogUtil::CallStack());
              }
          },
          [this] { return !m_Queue.IsFull(); }) {
    m_Dispatch.SetShowWaitingPanle(true);
    RegisterLobbyHandlers(m_Dispatch);
    RegisterRewardHandlers(m_Dispatch);
}

void LobbyNetworkSystem::Init() {
    m_Outbox = {};
    m_IsWaitStart = true;
    m_IsConnectFailed = false;
    SetDisconnected();
    ResetReconnectInfo();
    m_Connection.Run([this](ConnectionThread::Event event) { OnEvent(event); });
}

void LobbyNetworkSystem::Release() {
    m_Connection.Quit();
    SetDisconnected();
}

void LobbyNetworkSystem::Start(const std::string& ip, int32_t port) {
    LogUtil::DebugLog("NetworkSystem.Start ip {0} port {1}", ip, port);
    m_IsWaitStart = m_IsGivenUp = false;
    m_IsConnectFailed = false;
    if (!UserAccountData::IsLogin()) // else a lobby that is looked for again has another address
        m_RenewalEnd = 0;
    m_SignInEnd = TimeUtility::GetLocalMilliseconds() + SIGN_IN_TIME;
    NetWorkManager::Instance().StopInsisting(NetWorkType::TYPE_LOBBY);
    SetDisconnected();
    ResetReconnectInfo();
    m_Watch.ForgetRoundtripTime();
    m_SendMessageCounts.Clear();
    m_ReceiveMessageCounts.Clear();
    m_Connection.Connect(ip, port);
}

void LobbyNetworkSystem::PauseNetClient() {
    m_IsWaitStart = true;
    m_IsGivenUp = false;
    NetWorkManager::Instance().StopInsisting(NetWorkType::TYPE_LOBBY);
    SetDisconnected();
    m_Connection.Pause();
}

bool LobbyNetworkSystem::IsSigningIn() const {
    return !m_IsWaitStart && !UserAccountData::IsLogin() && TimeUtility::GetLocalMilliseconds() < m_SignInEnd;
}

bool LobbyNetworkSystem::IsComingBack() const {
    return !m_IsWaitStart && !m_IsConnected && UserAccountData::IsLogin();
}

void LobbyNetworkSystem::ResumeNetClient() {
    m_IsWaitStart = m_IsGivenUp = false;
    NetWorkManager::Instance().StopInsisting(NetWorkType::TYPE_LOBBY);
    SetDisconnected();
    ResetReconnectInfo();
    m_Connection.Resume();
}

void LobbyNetworkSystem::Disconnect() {
    SetDisconnected();
    if (!m_IsWaitStart)
        m_Connection.Resume();
}

// A dead line doesn't say so, and pings alone give it up after a minute only. Until then the player is waited
// for, as he would be without another one.
void LobbyNetworkSystem::CheckAnswer(int64_t now) {
    if (!m_Outbox.IsUnanswered(now, m_LastWord))
        return;
    LogUtil::DebugLog("the lobby server is silent");
    m_RenewalStart = now;
    m_RenewalEnd = m_LastWord + c_PingTimeout;
    m_IsRenewalTold = false;
    Disconnect();
}

void LobbyNetworkSystem::OnLost() {
    Disconnect();
    m_IsConnectFailed = true;
}

void LobbyNetworkSystem::OnEvent(ConnectionThread::Event event) {
    if (std::exchange(m_IsRefused, false) && !UserAccountData::IsLogin())
        return PauseNetClient(); // he has heard why
    SetDisconnected();
    m_IsConnected = event == ConnectionThread::Event::CONNECTED;
    m_IsConnectFailed = !m_IsConnected;
    if (!m_IsConnected)
        LogUtil::DebugLog(event == ConnectionThread::Event::LOST ? "the lobby server is lost"
                                                                 : "the lobby server can't be reached");
    if (event == ConnectionThread::Event::FAILED && IsComingBack())
        NetWorkManager::Instance().FindLobby();
    if (!m_IsConnected)
        return;
    const int64_t now = TimeUtility::GetLocalMilliseconds();
    m_ReconnectShowAcclerTime = now;
    m_ReconnectShowAcclerCount = 0;
    m_Watch.OnConnected(now);
    InternalShakeHands();
}

void LobbyNetworkSystem::SetDisconnected() {
    m_IsConnected = m_CanSendMessage = m_IsSignedIn = m_IsRefused = false;
    m_Outbox.OnLost();
}

// Each new day, too, the server tells all that it tells at first.
void LobbyNetworkSystem::OnSignedIn() {
    m_RenewalEnd = 0;
    const bool isNewDay = std::exchange(m_IsSignedIn, m_CanSendMessage);
    if (m_IsSignedIn && !isNewDay)
        for (const auto& [player, id, payload] : m_Outbox.OnSignedIn(m_Guid))
            SendPayload(id, payload);
}

void LobbyNetworkSystem::SendPayload(Kestlow::ClientLobbyCSharpMessageEnum id, const std::string& payload) {
    if (!m_IsConnected)
        return;
    m_SendMessageCounts.Add(static_cast<int32_t>(id), payload.size());
    if (!m_Connection.Send(static_cast<uint16_t>(id), payload)) {
        LogUtil::ErrorLog("the lobby server takes no message any more");
        OnLost();
    }
}

void LobbyNetworkSystem::SendMessage(Kestlow::ClientLobbyCSharpMessageEnum id, MessageRef message) {
    try {
        if (m_IsConnected)
            SendPayload(id, Serialize::EncodeClientLobbyCSharpMessage(message, id));
        if (m_IsSignedIn && static_cast<int32_t>(id) != Msg_Ping::s_Info.id)
            m_Outbox.OnSent();
    } catch (...) {
        LogUtil::ErrorLog("NetworkSystem.SendMessage throw Exception:{0}\n{1}", CurrentErrorText(),
                          LogUtil::CallStack());
    }
    TellScripts(CLEventDefine::UI_WaitingPanel_SendMessages, {id});
}

void LobbyNetworkSystem::TellMessage(Kestlow::ClientLobbyCSharpMessageEnum id, MessageRef message) {
    m_Outbox.Keep({m_Guid, id, Serialize::EncodeClientLobbyCSharpMessage(message, id)});
    if (m_IsSignedIn)
        SendMessage(id, message);
}

namespace {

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
        m_LastWord = TimeUtility::GetLocalMilliseconds();
        return ProfilerHelper::IsElapsedTimeOverLimit();
    };
    m_Queue.Drain(isTimeUp, [this](const ReceivedMessage& info) {
        if (info.m_Session != m_Connection.Session())
            return; // for somebody who has signed out, or in anew
        m_ReceiveMessageCounts.Add(info.m_MsgId, static_cast<size_t>(info.m_MsgSize));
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
        const int64_t now = TimeUtility::GetLocalMilliseconds();
        if (m_IsConnected && m_Watch.IsTimedOut(now)) {
            LogUtil::DebugLog("the lobby server is silent");
            OnLost();
        }
        if (m_CanSendMessage && (m_Watch.IsPingDue(now) || (m_IsSignedIn && m_Outbox.IsPingDue())))
            InternalPing(now);
        ProcessMsg();
        CheckAnswer(now);
        CheckConnection(now);
    } catch (...) {
        LogUtil::ErrorLog("Exception:{0}\n{1}", CurrentErrorText(), LogUtil::CallStack());
    }
}

void LobbyNetworkSystem::InternalPing(int64_t now) {
    m_Watch.OnPing(now);
    if (m_IsSignedIn)
        m_Outbox.OnPing(now);
    Msg_Ping ping;
    ping.SendPingTime = now;
    Send(ping);
}

void LobbyNetworkSystem::OnPong(int64_t time, int64_t sendPingTime) {
    m_Watch.OnPong(time, sendPingTime);
    m_Outbox.OnPong(sendPingTime);
}

} // namespace client
