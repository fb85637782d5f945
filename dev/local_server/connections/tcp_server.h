#pragma once

#include "local_server/connections/listener.h"

#include <chrono>
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

namespace client {

// One client's connection. What is sent waits here until the client takes it, so that a slow one holds up
// nobody, and a greedy one waits for its turn.
class TcpClient {
public:
    explicit TcpClient(int socket);
    virtual ~TcpClient();
    TcpClient(const TcpClient&) = delete;

    void SendBytes(std::string_view bytes) { m_ToSend += bytes; }
    void Close() { m_IsClosing = true; } // once all is sent
    bool IsClosing() const { return m_IsClosing; }
    std::string OwnAddress() const; // of this machine, as the client reaches it

protected:
    // Takes what is whole from the front of what has come. True when it left something whole for later.
    virtual bool OnReceived(std::string& received) = 0;
    void StayFor(std::chrono::seconds time); // unless there is news
    bool IsBehind() const;                   // it asks for more than it takes

private:
    friend class TcpServer;
    void Receive();
    void Send();
    bool IsOver() const;

    int m_Socket;
    uint32_t m_Address = 0; // of the client
    bool m_IsClosing = false, m_IsLost = false, m_HasMore = false;
    int64_t m_End; // nanoseconds
    std::string m_Received, m_ToSend;
};

// Serves whoever asks at a port. It has no thread: Serve does what there is to do and never waits.
class TcpServer {
public:
    using ClientMaker = std::function<std::unique_ptr<TcpClient>(int socket)>;

    TcpServer(int32_t port, ClientMaker makeClient); // for the whole network; port 0: any that is free

    int32_t Port() const { return m_Listener.Port(); }
    void AddSockets(std::vector<pollfd>& sockets) const; // on which news may come
    void Serve();

    // Called between hearing the clients and answering them. While it says false the answers wait, and so do
    // further questions.
    std::function<bool()> m_BeforeAnswers = [] { return true; };

private:
    void Accept();
    void Hear();

    ClientMaker m_MakeClient;
    Listener m_Listener;
    std::vector<std::unique_ptr<TcpClient>> m_Clients;
    bool m_IsWaiting = false; // with the answers
};

} // namespace client
