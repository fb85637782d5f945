#pragma once

#include <arpa/inet.h>
#include <poll.h>
#include <string>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>
#include <utility>

namespace client {

// A TCP port of this machine at which clients ask to be heard. Tests' servers listen with it, too.
class Listener {
public:
    enum class For { THIS_MACHINE, EVERYBODY };

    explicit Listener(int32_t port = 0, For whom = For::THIS_MACHINE) // port 0: any that is free
        : m_Socket(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
        constexpr int MOST_WAITING = 64;
        const int isOn = 1;
        setsockopt(m_Socket, SOL_SOCKET, SO_REUSEADDR, &isOn, sizeof isOn);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(whom == For::EVERYBODY ? INADDR_ANY : INADDR_LOOPBACK);
        address.sin_port = htons(static_cast<uint16_t>(port));
        socklen_t size = sizeof address;
        if (bind(m_Socket, reinterpret_cast<sockaddr*>(&address), size) != 0 ||
            listen(m_Socket, MOST_WAITING) != 0 ||
            getsockname(m_Socket, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
            const int error = errno;
            Close();
            throw std::system_error(error, std::generic_category(), "port " + std::to_string(port));
        }
        m_Port = ntohs(address.sin_port);
    }
    ~Listener() { Close(); }
    Listener(const Listener&) = delete;

    int32_t Port() const { return m_Port; }
    int Socket() const { return m_Socket; } // readable when a client waits

    // The next client that waits, as a socket, and where it is; -1 without one.
    int Accept(int flags = 0, sockaddr_in* address = nullptr) {
        socklen_t size = sizeof *address;
        return accept4(m_Socket, reinterpret_cast<sockaddr*>(address), address ? &size : nullptr,
                       flags | SOCK_CLOEXEC);
    }
    bool Wait(int mostMilliseconds) const {
        pollfd news{m_Socket, POLLIN, 0};
        return poll(&news, 1, mostMilliseconds) > 0;
    }
    void Close() { // refuses all clients from now on
        if (m_Socket >= 0)
            close(std::exchange(m_Socket, -1));
    }

private:
    int m_Socket;
    int32_t m_Port = 0;
};

} // namespace client
