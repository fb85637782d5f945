#pragma once

#include "net/connection_watch.h"
#include "net/lobby/lobby_network_system.h"
#include "net/message_dispatch.h"
#include "net/room/battle_connection.h"
#include "net/room/room_reconnect.h"
#include "protocol/serialize.h"

namespace client {

// The client's side of the battle server: shakes hands, keeps the connection alive and comes back after a
// loss, and hands the messages to their handlers, all in the frame after they came. Main thread only.
class RoomNetworkSystem {
public:
    static RoomNetworkSystem& Instance();
    ~RoomNetworkSystem() { Release(); }

    void Init();
    void Tick(); // once a frame
    void Release();

    // `authKey` opens the battle's room.
    void Start(const std::string& ip, int32_t port, uint32_t authKey);
    void PauseNetClient(); // until Start or ResumeNetClient
    void ResumeNetClient();
    void QuitBattleServer();

    // Messages are lost while there is no connection.
    void SendMessage(Kestlow::ClientBattleCSharpMessageEnum id, MessageRef message,
                     BattleConnection::Delivery delivery);
    void SendMessage(Kestlow::ClientBattleLuaMessageEnum id, std::string_view message);
    // Under the message's own id.
    template <AMessage M>
    void Send(const M& message,
              BattleConnection::Delivery delivery = BattleConnection::Delivery::RELIABLE_ORDERED) {
        SendMessage(static_cast<Kestlow::ClientBattleCSharpMessageEnum>(M::s_Info.id), message, delivery);
    }
    // What the server must hear in any case. A lost connection may have taken it along, so each new one of
    // this battle brings all of it again.
    void Report(const AnyMessage& message);

    // People's voices go beside the messages. The receiver is called on the connection's thread; any thread
    // may send.
    void SetVoiceReceiver(BattleConnection::Receiver receiver);
    void SendVoice(std::string_view packet, BattleConnection::Delivery delivery) {
        m_Connection.Send(packet, delivery);
    }

    bool IsWanted() const { return m_Connection.IsWanted(); } // the connection, be it there or not
    bool IsConnected() const { return m_IsConnected; }
    bool CanSendMessage() const { return m_CanSendMessage; } // the server has accepted the client
    int64_t AverageRoundtripTime() const { return m_Watch.AverageRoundtripTime(); } // milliseconds
    void ResetReconnectInfo() { m_ReconnectHelper.Reset(); }
    void LogMessageCount() const { LogMessageCounts(m_SendMessageCounts, m_ReceiveMessageCounts); }

    // Steps into the battle that the server answers only when everybody has taken them. They are told again
    // after a loss, or all would wait for this client.
    enum class EntryStep { NONE, LOADED, ENTERED };
    void SetEntryStep(EntryStep step) { m_EntryStep = step; }
    bool IsWaitingForOthers() const { return m_EntryStep != EntryStep::NONE; }

    // Of the handlers.
    void OnShakeHandsRet(ConnectServerResult result);
    void OnPong(int64_t time, int64_t sendPingTime) { m_Watch.OnPong(time, sendPingTime); }
    void OnBattleGone(); // so that the player need not wait for a line to it

private:
    static constexpr int32_t c_MaxReconnectionCount = 5;

    RoomNetworkSystem();
    void Receive(std::string_view payload); // on the connection's thread, as the next
    void Decode(std::string_view payload);
    void OnEvent(ConnectionThread::Event event);
    void OnLost();
    void SetDisconnected() { m_IsConnected = m_CanSendMessage = false; }
    void CheckTimes();
    void ProcessMsg();
    void OnConnectServer(ConnectServerResult result);
    void ReturnToBattle();
    void SendReport(const AnyMessage& message);

    uint32_t m_AuthKey = 0;
    std::vector<AnyMessage> m_Reports;       // of this battle
    EntryStep m_EntryStep = EntryStep::NONE; // not answered yet
    bool m_IsConnected = false;
    bool m_CanSendMessage = false;

    // The library, which goes by the way there and back, takes up to 30 s to find a new line dead. Slow ones
    // take 2.5 s each way, and a server pings twice a second.
    ConnectionWatch m_Watch{{.pingInterval = 5000, .silence = 8000, .shakeHandTimeout = 10000}};
    RoomReconnect m_ReconnectHelper{c_MaxReconnectionCount};
    MessageDispatch m_Dispatch;
    MessageQueue m_Queue;
    ReceivedMessage m_Incoming; // the connection's thread's own
    std::mutex m_VoiceLock;
    BattleConnection::Receiver m_VoiceReceiver;
    MessageCounts m_SendMessageCounts, m_ReceiveMessageCounts;
    BattleConnection m_Connection;
};

} // namespace client
