/*
 * Runs the line to the battle server on two threads. On the connection's thread Receive decodes
 * each payload and queues it, or hands it straight to the voice receiver; on the main thread Tick
 * checks the times, works off the queue and lets the connection handle its events. A new
 * connection first sends the handshake, and only a successful answer sets m_CanSendMessage and
 * lets OnConnectServer resume from where the player stands. Failures and losses meet in OnLost,
 * where m_ReconnectHelper decides whether trying goes on.
 */
#include "net/room/room_network_system.h"

#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/lockstep/lockstep_reconnector.h"
#include "config/rows/text_id.h"
#include "core/errors.h"
#include "core/log_util.h"
#include "core/ombrevin/log_system.h"
#include "core/ombrevin/time_utility.h"
#include "net/net_work_manager.h"
#include "net/room/room_handlers.h"
#include "net/room/room_msg_sender.h"
#include "protocol/voice_packet.h"

namespace client {

using namespace ClientBattleCSharpMessage;
using Kestlow::Serialize;
using Ombrevin::TimeUtility;

RoomNetworkSystem& RoomNetworkSystem::Instance() {
    static RoomNetworkSystem s_Instance;
    return s_Instance;
}

// m_Connection is declared as the last member, so the queue, the lock and the rest that Receive
// uses are built before it and destroyed after it. Keep it last.
RoomNetworkSystem::RoomNetworkSystem()
    : m_Connection([this](std::string_view payload) { Receive(payload); }) {
    RegisterRoomHandlers(m_Dispatch);
}

void RoomNetworkSystem::SetVoiceReceiver(BattleConnection::Receiver receiver) {
    // Receive holds the same lock while it calls the receiver, so the old one is no longer running
    // once this returns. For the same reason a receiver must not call this method, as the lock
    // can't be taken twice by one thread.
    const std::lock_guard guard(m_VoiceLock);
    m_VoiceReceiver = std::move(receiver);
}

void RoomNetworkSystem::Receive(std::string_view payload) {
    // Voice is sorted out before decoding and never enters the queue. Without a receiver it is
    // dropped.
    if (VoicePacket::Is(payload)) {
        const std::lock_guard guard(m_VoiceLock);
        if (m_VoiceReceiver)
            m_VoiceReceiver(payload);
        return;
    }
    try {
        Decode(payload);
        // The copy holds on to the compressed message while Decode puts the unpacked one in its
        // place in m_Incoming. Only one layer is unpacked.
        if (const AnyMessage packed = m_Incoming.m_Msg;
            const Msg_Compress* message = packed.As<Msg_Compress>())
            Decode(Serialize::DeCompressData(message->Msg, message->Lenth));
        // The size on the line is counted, not the unpacked one: 300 bytes that unpack to 2000
        // count as 300.
        m_Incoming.m_MsgSize = static_cast<int32_t>(payload.size());
        // Lets ProcessMsg drop what was still queued when the session changed.
        m_Incoming.m_Session = m_Connection.ThreadSession();
        m_Queue.Push(m_Incoming);
    } catch (...) {
        // A payload that can't be decoded is logged and dropped before it reaches the queue, and
        // the connection's thread goes on.
        LogUtil::DebugLog("Decode message exception:{0}\n{1}", CurrentErrorText(), LogUtil::CallStack());
    }
}

void RoomNetworkSystem::Decode(std::string_view payload) {
    // The first byte is the message's id. Turn batches have their own reader, which gets the body
    // without that byte.
    if (payload.starts_with(static_cast<char>(TurnBatch::MESSAGE_ID))) {
        // Otherwise the previous message would still be here, and Receive would look into it for a
        // compressed one.
        m_Incoming.m_Msg = {};
        m_Incoming.m_MsgId = TurnBatch::MESSAGE_ID;
        m_Incoming.m_Turns.Read(payload.substr(1));
    } else {
        m_Incoming.m_Msg = Serialize::DecodeClientBattleCSharpMessage(payload, m_Incoming.m_MsgId);
    }
}

void RoomNetworkSystem::Init() {
    SetDisconnected();
    m_Connection.Run([this](ConnectionThread::Event event) { OnEvent(event); });
}

// The destructor calls this too, so it may run a second time after an explicit call.
void RoomNetworkSystem::Release() {
    m_Connection.Quit();
    SetDisconnected();
}

void RoomNetworkSystem::Start(const std::string& ip, int32_t port, uint32_t authKey) {
    LogUtil::DebugLog("RoomNetworkSystem::Start ip {0} port {1}", ip, port);
    m_AuthKey = authKey;
    // Reports and entry step belong to one battle. They are cleared before connecting, or the new
    // server would be told about the old battle; ResumeNetClient keeps them.
    m_Reports.clear();
    m_EntryStep = EntryStep::NONE;
    NetWorkManager::Instance().StopInsisting(NetWorkType::TYPE_ROOM);
    SetDisconnected();
    m_SendMessageCounts.Clear();
    m_ReceiveMessageCounts.Clear();
    // Reset closes the tip on screen, so the joining tip has to be shown after it.
    m_ReconnectHelper.Reset();
    m_ReconnectHelper.ShowConnectTip();
    m_Connection.Connect(ip, port);
}

void RoomNetworkSystem::PauseNetClient() {
    SetDisconnected();
    m_Connection.Pause();
}

void RoomNetworkSystem::ResumeNetClient() {
    // Starts the wait for turns anew, so that the time spent paused doesn't count as silence.
    m_ReconnectHelper.OnTurns();
    NetWorkManager::Instance().StopInsisting(NetWorkType::TYPE_ROOM);
    SetDisconnected();
    m_Connection.Resume();
}

void RoomNetworkSystem::QuitBattleServer() {
    PauseNetClient();
    NetWorkManager::Instance().StopInsisting(NetWorkType::TYPE_ROOM);
    NetWorkManager::Instance().ChangeReconnectShowType(NetWorkType::TYPE_LOBBY);
}

void RoomNetworkSystem::OnEvent(ConnectionThread::Event event) {
    if (event != ConnectionThread::Event::CONNECTED) {
        LogUtil::DebugLog(event == ConnectionThread::Event::LOST ? "the battle server is lost"
                                                                 : "the battle server can't be reached");
        return OnLost();
    }
    // Must come before the handshake is sent, as SendMessage drops everything while this is false.
    // m_CanSendMessage stays false until the server has accepted the client.
    m_IsConnected = true;
    m_Watch.OnConnected(TimeUtility::GetLocalMilliseconds());
    m_Watch.ForgetRoundtripTime();
    m_ReconnectHelper.Reset();
    Send(Msg_ShakeHands{{}, m_AuthKey});
    if (!NetWorkManager::Instance().IsResultComing())
        m_ReconnectHelper.ShowConnectTip();
}

static void ReturnToLobby() {
    NetHost::Instance().ChangeToLobbyScene();
}

// The connection's thread is trying again already.
void RoomNetworkSystem::OnLost() {
    // UpdateReconnect counts the failure. If it gives up, PauseNetClient stops the attempts.
    SetDisconnected();
    if (!m_ReconnectHelper.UpdateReconnect())
        PauseNetClient();
    else
        NetWorkManager::Instance().CheckBattle();
}

void RoomNetworkSystem::OnBattleGone() {
    PauseNetClient();
    NetHost::Instance().CloseTips();
    NetWorkManager& manager = NetWorkManager::Instance();
    // PauseNetClient leaves the entry step as it was, so it still tells a fight from a wait. On
    // the battle scene with NONE the text is BATTLE_LOST, with LOADED or ENTERED it is
    // BATTLE_REFUSED; a paid battle reads BATTLE_ENDED in either case.
    const bool hasFought = NetHost::Instance().IsOnBattleScene() && !IsWaitingForOthers();
    if (!manager.IsResultComing()) // which leads back itself
        manager.Insist(NetWorkType::TYPE_ROOM,
                       manager.IsPaid() ? TextId::BATTLE_ENDED
                       : hasFought      ? TextId::BATTLE_LOST
                                        : TextId::BATTLE_REFUSED,
                       MyAction<>::Of<&ReturnToLobby>());
}

void RoomNetworkSystem::OnShakeHandsRet(ConnectServerResult result) {
    if (result == ConnectServerResult::Success)
        m_CanSendMessage = m_IsConnected;
    else
        Ombrevin::LogSystem::Info("auth failed!");
    m_Watch.OnShakeHandsRet();
    m_ReconnectHelper.Reset();
    OnConnectServer(result);
}

void RoomNetworkSystem::ReturnToBattle() {
    // Asks for the missed turns first: if 120 was the last one received, for those after 120.
    RoomMsgSender::SendReconnectLockstep(LockstepManager::Instance().CurReceiveTurnId());
    for (const AnyMessage& report : m_Reports)
        SendReport(report);
}

void RoomNetworkSystem::OnConnectServer(ConnectServerResult result) {
    NetHost& host = NetHost::Instance();
    if (result == ConnectServerResult::Success) {
        LogUtil::DebugLog("Battle server connected.");
        host.CloseBox();
        // The entry step is asked before the battle scene, since a client on that scene may still
        // be waiting for the others and has to repeat its step instead of asking for turns.
        if (host.IsOnLobbyScene())
            RoomMsgSender::SendRequestBattleInfo();
        else if (m_EntryStep == EntryStep::LOADED)
            RoomMsgSender::SendLoadingFinished();
        else if (m_EntryStep == EntryStep::ENTERED)
            RoomMsgSender::SendClientEnter();
        else if (host.IsOnBattleScene())
            ReturnToBattle();
        return;
    }
    // A refusal ends the attempts at once, unlike a loss.
    PauseNetClient();
    if (host.IsOnLobbyScene())
        RoomReconnect::GiveUpJoining(TextId::BATTLE_REFUSED);
    else
        OnBattleGone();
    LogUtil::ErrorLog("Can't connect room server, result {0}", result);
}

void RoomNetworkSystem::SendMessage(Kestlow::ClientBattleCSharpMessageEnum id, MessageRef message,
                                    BattleConnection::Delivery delivery) {
    // Asks for the connection and not for m_CanSendMessage, because the handshake itself passes
    // through here.
    if (!m_IsConnected)
        return;
    try {
        const std::string payload = Serialize::EncodeClientBattleCSharpMessage(message, id);
        // The error is caught below, so a message that is too long is logged and not sent, and the
        // caller hears nothing of it. Exactly MOST_PAYLOAD bytes still pass.
        if (payload.size() > BattleConnection::MOST_PAYLOAD)
            throw ArgumentError("a message of " + std::to_string(payload.size()) + " bytes is too long");
        // Counted before sending, so messages that the connection turns down are included.
        m_SendMessageCounts.Add(static_cast<int32_t>(id), payload.size());
        if (!m_Connection.Send(payload, delivery)) { // the loss is on its way
            SetDisconnected();
            LogUtil::DebugLog("SendMessage FailedNotConnected");
        }
    } catch (...) {
        LogUtil::ErrorLog("NetworkSystem.SendMessage throw Exception:{0}\n{1}", CurrentErrorText(),
                          LogUtil::CallStack());
    }
}

void RoomNetworkSystem::SendReport(const AnyMessage& message) {
    // The type is known only at run time here, so the id comes from the message's own info and not
    // from M::s_Info as in Send.
    SendMessage(static_cast<Kestlow::ClientBattleCSharpMessageEnum>(message.Info()->id), message,
                BattleConnection::Delivery::RELIABLE_ORDERED);
}

void RoomNetworkSystem::Report(const AnyMessage& message) {
    SendReport(message);
    m_Reports.push_back(message);
}

void RoomNetworkSystem::SendMessage(Kestlow::ClientBattleLuaMessageEnum id, std::string_view message) {
    // The script's message is encoded under its own id and travels inside a carrier, so it goes
    // through the same checks and counts as the others.
    Msg_Client2Battle_LuaMessage carrier;
    carrier.Id = static_cast<int32_t>(id);
    carrier.Msg = Serialize::EncodeClientBattleLuaMessage(message, id);
    Send(carrier);
}

void RoomNetworkSystem::ProcessMsg() {
    m_Queue.Drain([] { return false; },
                  [this](const ReceivedMessage& info) {
                      if (info.m_Session != m_Connection.Session())
                          return; // of a battle that was left
                      m_ReceiveMessageCounts.Add(info.m_MsgId, static_cast<size_t>(info.m_MsgSize));
                      // Caught for each message, so a handler that throws doesn't keep the rest of
                      // the queue from being handled.
                      try {
                          if (info.m_MsgId == TurnBatch::MESSAGE_ID) {
                              m_ReconnectHelper.OnTurns();
                              ReceiveTurns(info.m_Turns);
                          } else {
                              m_Dispatch.Dispatch(info.m_MsgId, info.m_Msg);
                          }
                      } catch (...) {
                          LogUtil::ErrorLog("ProcessMsg Exception:{0}\n{1}", CurrentErrorText(),
                                            LogUtil::CallStack());
                      }
                  });
}

void RoomNetworkSystem::CheckTimes() {
    const int64_t now = TimeUtility::GetLocalMilliseconds();
    if (m_IsConnected && m_Watch.IsTimedOut(now)) {
        LogUtil::DebugLog("the battle server is silent");
        // Resume has to come before OnLost, which may pause the connection for good; the other way
        // round, Resume would undo that.
        m_Connection.Resume();
        OnLost();
    }
    // After a timeout OnLost has cleared m_CanSendMessage, so no ping goes out in the same pass.
    if (m_CanSendMessage && m_Watch.IsPingDue(now)) {
        m_Watch.OnPing(now);
        Send(Msg_Ping{{}, now});
    }
}

void RoomNetworkSystem::Tick() {
    constexpr int32_t MOST_ACTIONS = 2048;
    try {
        // Taken before CheckTimes, or after a long frame a line could count as silent although
        // something had come in meanwhile.
        if (m_Connection.TakeSignOfLife()) {
            m_Watch.OnSignOfLife(TimeUtility::GetLocalMilliseconds());
            // Who comes back gets hundreds of turns in one message, whose pieces take a slow line seconds.
            if (Singleton<LockstepReconnector>::GetInstance()->Reconnecting())
                m_ReconnectHelper.OnTurns();
        }
        CheckTimes();
        // Goes before the connection's events, so messages queued ahead of a loss are handled
        // before the loss is.
        ProcessMsg();
        m_Connection.HandleEvents(MOST_ACTIONS);
        // Comes last, when this frame's turns have already renewed the time. A paused connection
        // isn't wanted, so its silence is not reported.
        if (IsWanted())
            m_ReconnectHelper.CheckTurns();
    } catch (...) {
        LogUtil::ErrorLog("Exception:{0}\n{1}", CurrentErrorText(), LogUtil::CallStack());
    }
}

} // namespace client
