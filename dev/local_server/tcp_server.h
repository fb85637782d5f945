#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <poll.h>
#include <string>
#include <string_view>
#include <vector>

namespace client {

// One client's connection. What is sent waits here until the client takes it, so that a slow one holds up
// nobody.
class TcpClient {
public:
    explicit TcpClient(int socket) : m_Socket(socket) {}
    virtual ~TcpClient();
    TcpClient(const TcpClient&) = delete;

    void SendBytes(std::string_view bytes) { m_ToSend += bytes; }
    void Close() { m_IsClosing = true; } // once all is sent
    bool IsClosing() const { return m_IsClosing; }
    std::string OwnAddress() const; // of this machine, as the client reaches it

protected:
    // Takes what is whole from the front of what has come.
    virtual void OnReceived(std::string& received) = 0;

private:
    friend class TcpServer;
    bool Serve(); // false when the connection is over

    int m_Socket;
    bool m_IsClosing = false;
    std::string m_Received, m_ToSend;
};

// Listens on a port. It has no thread: Serve does what there is to do and never waits.
class TcpServer {
public:
    using ClientMaker = std::function<std::unique_ptr<TcpClient>(int socket)>;

    TcpServer(int32_t port, ClientMaker makeClient); // port 0: any that is free
    ~TcpServer();
    TcpServer(const TcpServer&) = delete;

    int32_t Port() const { return m_Port; }
    void AddSockets(std::vector<pollfd>& sockets) const; // on which news may come
    void Serve();

private:
    ClientMaker m_MakeClient;
    int m_Listener;
    int32_t m_Port = 0;
    std::vector<std::unique_ptr<TcpClient>> m_Clients;
};

} // namespace client
