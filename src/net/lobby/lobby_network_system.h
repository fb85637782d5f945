#pragma once

#include "net/connection_watch.h"
#include "net/lobby/lobby_connection.h"
#include "net/lobby/lobby_line.h"
#include "net/lobby/lobby_outbox.h"
#include "net/message_dispatch.h"
#include "net/net_host.h"
#include "protocol/serialize.h"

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
// messages to their handlers, and tells the player when it can't go on. What becomes of the connection and
// what he reads follows from the state of its line (lobby_line.h). Main thread only.
class LobbyNetworkSystem {
public:
    static LobbyNetworkSystem& Instance();
    ~LobbyNetworkSystem() { Release(); }

    void Init();
    void Tick(); // once a frame
    void Release();

    void SignIn(); // soon: the lobby is being looked for
    void Start(const std::string& ip, int32_t port);
    void PauseNetClient(); // until Start or ResumeNetClient
    void ResumeNetClient();
    void Disconnect(); // and connect anew at once
    void GiveUp();     // he can't go on without it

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

    bool IsConnected() const { return m_Line.IsConnected(); }
    bool CanSendMessage() const { return m_Line.CanSendMessage(); } // the server has accepted the client
    bool IsSignedIn() const { return m_Line.IsSignedIn(); }         // on this connection: it knows who asks
    bool CanTryAgain() const;                                       // whoever wants to sign in
    bool IsComingBack() const { return m_Line.IsComingBack(); }     // after a loss, which ends no session yet
    bool IsRefused() const { return m_Line.IsRefused(); }           // though he was signed in
    bool IsAnswerDue() const { return IsSignedIn() && m_Outbox.IsAnswerDue(); }
    int64_t AverageRoundtripTime() const { return m_Watch.AverageRoundtripTime(); } // milliseconds
    void ResetReconnectInfo(); // what was told of it has been closed
    void LogMessageCount() const { LogMessageCounts(m_SendMessageCounts, m_ReceiveMessageCounts); }

    // Of the handlers.
    void OnShakeHandsRet(ConnectServerResult result);
    void OnPong(int64_t time, int64_t sendPingTime);
    void HandleLoginFailed();
    void OnSignedIn();
    void OnOtherDeviceLogin();
    void GiveSignOfLife() { m_Outbox.OnSent(); } // soon

private:
    LobbyNetworkSystem();
    void OnEvent(ConnectionThread::Event event);
    void InternalShakeHands();
    void InternalPing(int64_t now);
    void FollowLine();
    void SendPayload(Kestlow::ClientLobbyCSharpMessageEnum id, const std::string& payload);
    void TellMessage(Kestlow::ClientLobbyCSharpMessageEnum id, MessageRef message);
    void ProcessMsg();
    void RequestLogin();
    void CheckLine(int64_t now);
    void ShowText();

    uint64_t m_Guid = 0;
    uint32_t m_AuthKey = 0;
    LoginType m_LoginType = LoginType::DIRECT;
    LobbyLine m_Line;
    int32_t m_Text = 0; // of the line, which the player reads

    ConnectionWatch m_Watch{{.pingInterval = 10000}};
    LobbyOutbox m_Outbox;
    MessageDispatch m_Dispatch;
    MessageQueue m_Queue;
    MessageCounts m_SendMessageCounts, m_ReceiveMessageCounts;
    LobbyConnection m_Connection;
};

} // namespace client
