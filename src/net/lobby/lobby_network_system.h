#pragma once

#include "net/connection_watch.h"
#include "net/lobby/lobby_connection.h"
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
    void ExpectAnswer();  // soon: a dead line doesn't say so, and pings give it up after a minute only
    void OnBattleShown(); // which goes on without the lobby: nobody has to sign in anew meanwhile

    // Messages are lost while there is no connection.
    void SendMessage(Kestlow::ClientLobbyCSharpMessageEnum id, MessageRef message);
    void SendMessage(Kestlow::ClientLobbyLuaMessageEnum id, std::string_view message);
    // Under the message's own id.
    template <AMessage M>
    void Send(const M& message) {
        SendMessage(static_cast<Kestlow::ClientLobbyCSharpMessageEnum>(M::s_Info.id), message);
    }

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
    void OnPong(int64_t time, int64_t sendPingTime) { m_Watch.OnPong(time, sendPingTime); }
    void HandleLoginFailed();
    void OnSignedIn() { m_IsSignedIn = m_CanSendMessage; }

private:
    static constexpr int64_t c_WaitDisconnectTimeout = 5000; // milliseconds
    static constexpr int32_t c_MaxReconnectionCount = 0;     // losses that only show a tip

    LobbyNetworkSystem();
    void OnEvent(ConnectionThread::Event event);
    void InternalShakeHands();
    void InternalPing(int64_t now);
    void OnLost();
    void SetDisconnected() { m_IsConnected = m_CanSendMessage = m_IsSignedIn = m_IsRefused = false; }
    void ProcessMsg();
    void OnConnectServer(ConnectServerResult result);
    void RequestLogin();
    void CheckConnection(int64_t now);
    void CheckAnswer(int64_t now);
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
    int64_t m_AnswerEnd = 0;               // until when any word must have come; 0 when none is expected
    int64_t m_RenewalEnd = 0;              // until when another line may take a dead one's place in silence
    int64_t m_ReconnectShowAcclerTime = 0; // of the last loss that the player was told
    int32_t m_ReconnectShowAcclerCount = 0;

    ConnectionWatch m_Watch{{10000, 60000, 60000}};
    MessageDispatch m_Dispatch;
    MessageQueue m_Queue;
    MessageCounts m_SendMessageCounts, m_ReceiveMessageCounts;
    LobbyConnection m_Connection;
};

} // namespace client
