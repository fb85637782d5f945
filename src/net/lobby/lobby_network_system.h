#pragma once

#include "net/connection_watch.h"
#include "net/lobby/lobby_connection.h"
#include "net/lobby/lobby_outbox.h"
#include "net/message_dispatch.h"
#include "net/net_host.h"
#include "protocol/serialize.h"

#include <map>

namespace client {

// The outcome of a connection's handshake, on both servers.
enum class ConnectServerResult : int32_t {
    Success = 0,
    AuthKeyNotFit = 1,
    VersionNotFit = 2,
    UnknownError = 3,
    ServerWaitQuit = 4
};

// The client's side of the lobby server: shakes hands, signs in, keeps the connection alive, hands the
// messages to their handlers, and tells the player when it can't go on. Main thread only.
class LobbyNetworkSystem {
public:
    static LobbyNetworkSystem& Instance();
    ~LobbyNetworkSystem() { Release(); }

    void Init();
    void Tick(); // once a frame
    void Release();

    void Start(const std::string& ip, int32_t port);
    void PauseNetClient(); // until Start or ResumeNetClient
    void ResumeNetClient();
    void Disconnect();    // and connect anew at once
    void OnBattleShown(); // which goes on without the lobby: nobody has to sign in anew meanwhile

    // Messages are lost while there is no connection, and with one that breaks. Whoever has signed in soon
    // gets another one if nobody answers.
    void SendMessage(Kestlow::ClientLobbyCSharpMessageEnum id, MessageRef message);
    void SendMessage(Kestlow::ClientLobbyLuaMessageEnum id, std::string_view message);
    // Under the message's own id.
    template <AMessage M>
    void Send(const M& message) {
        SendMessage(static_cast<Kestlow::ClientLobbyCSharpMessageEnum>(M::s_Info.id), message);
    }
    // These arrive, if need be over the next connection, and may do so twice.
    template <AMessage M>
    void Tell(const M& message) {
        TellMessage(static_cast<Kestlow::ClientLobbyCSharpMessageEnum>(M::s_Info.id), message);
    }
    void TellMessage(Kestlow::ClientLobbyLuaMessageEnum id, std::string_view message);

    // The role's, and what the next connection is known by.
    void SetIdentity(uint64_t guid, uint32_t authKey);
    uint64_t Guid() const { return m_Guid; }
    LoginType GetLoginType() const { return m_LoginType; }
    void SetLoginType(LoginType loginType);

    bool IsConnected() const { return m_IsConnected; }
    bool CanSendMessage() const { return m_CanSendMessage; } // the server has accepted the client
    bool IsSignedIn() const { return m_IsSignedIn; }         // on this connection: it knows who asks
    int64_t AverageRoundtripTime() const { return m_Watch.AverageRoundtripTime(); } // milliseconds
    bool IsSigningIn() const;  // and has had little time for it
    bool IsComingBack() const; // after a loss, which ends no session yet
    void ResetReconnectInfo();
    void LogMessageCount() const { LogMessageCounts(m_SendMessageCounts, m_ReceiveMessageCounts); }

    // Of the handlers.
    void OnShakeHandsRet(ConnectServerResult result);
    void OnPong(int64_t time, int64_t sendPingTime);
    void HandleLoginFailed();
    void OnSignedIn();
    void GiveSignOfLife() { m_Outbox.OnSent(); } // soon

private:
    static constexpr int64_t c_WaitDisconnectTimeout = 5000; // milliseconds
    static constexpr int32_t c_MaxReconnectionCount = 0;     // losses that only show a tip
    static constexpr int64_t c_PingTimeout = 60000;          // milliseconds

    LobbyNetworkSystem();
    void OnEvent(ConnectionThread::Event event);
    void InternalShakeHands();
    void InternalPing(int64_t now);
    void OnLost();
    void SetDisconnected();
    void SendPayload(Kestlow::ClientLobbyCSharpMessageEnum id, const std::string& payload);
    void TellMessage(Kestlow::ClientLobbyCSharpMessageEnum id, MessageRef message);
    void ProcessMsg();
    void OnConnectServer(ConnectServerResult result);
    void RequestLogin();
    void CheckConnection(int64_t now);
    void CheckAnswer(int64_t now);
    void ShowRenewal(int64_t now);
    void OnDisconnectServer();

    uint64_t m_Guid = 0;
    uint32_t m_AuthKey = 0;
    LoginType m_LoginType = LoginType::DIRECT;
    bool m_IsConnected = false;
    bool m_IsConnectFailed = false; // or lost before the player was signed in
    bool m_IsWaitStart = true;
    bool m_IsRefused = false; // by the server, though connected
    bool m_IsGivenUp = false; // after a loss, and the player is told to sign in anew
    bool m_CanSendMessage = false;
    bool m_IsSignedIn = false;
    int64_t m_SignInEnd = 0;               // until when no other attempt is made
    int64_t m_LastWord = 0;                // of the server
    int64_t m_RenewalStart = 0;            // of the line that takes a dead one's place
    int64_t m_RenewalEnd = 0;              // until when it may do so
    bool m_IsRenewalTold = false;          // to the player
    int64_t m_ReconnectShowAcclerTime = 0; // of the last loss that the player was told
    int32_t m_ReconnectShowAcclerCount = 0;

    ConnectionWatch m_Watch{{10000, c_PingTimeout, 60000}};
    LobbyOutbox m_Outbox;
    MessageDispatch m_Dispatch;
    MessageQueue m_Queue;
    MessageCounts m_SendMessageCounts, m_ReceiveMessageCounts;
    LobbyConnection m_Connection;
};

} // namespace client
