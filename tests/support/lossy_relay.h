/*
 * Passes UDP datagrams between clients and a server over loopback. The clients send to one socket,
 * and each client port gets another one towards the server, so that an answer finds its way back.
 * Datagrams of both directions go through the same draw for loss and delay into one queue, sorted
 * by the time they are due. There is no thread here: Serve must be called again and again, since
 * datagrams move only during a call.
 */
#pragma once

#include <arpa/inet.h>
#include <chrono>
#include <deque>
#include <memory>
#include <random>
#include <string>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>
#include <vector>

namespace client {

// Datagrams pass it on their way to a server and back, but for some that are lost; the others are late.
class LossyRelay {
public:
    LossyRelay(int32_t serverPort, double loss, int32_t mostDelay) // milliseconds
        : m_Server(Address(serverPort)), m_Loss(loss), m_MostDelay(mostDelay), m_Front(Open()) {
        // With port 0 the system picks a free one; getsockname writes it into the same address,
        // from which Port gets it.
        sockaddr_in address = Address(0);
        socklen_t size = sizeof address;
        if (bind(m_Front, reinterpret_cast<sockaddr*>(&address), size) != 0 ||
            getsockname(m_Front, reinterpret_cast<sockaddr*>(&address), &size) != 0)
            throw std::system_error(errno, std::generic_category(), "the relay");
        m_Port = ntohs(address.sin_port);
    }
    ~LossyRelay() {
        close(m_Front);
        for (const auto& client : m_Clients)
            close(client->back);
    }
    LossyRelay(const LossyRelay&) = delete;

    int32_t Port() const { return m_Port; }

    void Serve() {
        sockaddr_in from{};
        for (std::string bytes; !(bytes = Receive(m_Front, &from)).empty();)
            Delay({ClientAt(from).back, m_Server, std::move(bytes)});
        // Answers leave through m_Front, so a client sees them come from the port it sent to.
        for (const auto& client : m_Clients)
            for (std::string bytes; !(bytes = Receive(client->back, nullptr)).empty();)
                Delay({m_Front, client->address, std::move(bytes)});
        // The first one not yet due ends the loop, which is right only because Delay keeps the
        // queue sorted.
        for (; !m_Late.empty() && m_Late.front().time <= Clock::now(); m_Late.pop_front()) {
            const Datagram& datagram = m_Late.front();
            sendto(datagram.socket, datagram.bytes.data(), datagram.bytes.size(), 0,
                   reinterpret_cast<const sockaddr*>(&datagram.to), sizeof datagram.to);
        }
    }

private:
    using Clock = std::chrono::steady_clock;
    // Serve leaves the time out; Delay sets it.
    struct Datagram {
        int socket;
        sockaddr_in to;
        std::string bytes;
        Clock::time_point time{};
    };
    struct Client {
        sockaddr_in address;
        int back; // towards the server, which so tells the clients apart
    };

    static sockaddr_in Address(int32_t port) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(static_cast<uint16_t>(port));
        return address;
    }
    static int Open() { return socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0); }
    static std::string Receive(int socket, sockaddr_in* from) {
        char bytes[65536];
        // sizeof doesn't evaluate its operand, so a null from does no harm here.
        socklen_t size = sizeof *from;
        const ssize_t count = recvfrom(socket, bytes, sizeof bytes, 0, reinterpret_cast<sockaddr*>(from),
                                       from ? &size : nullptr);
        // A failed call, as when nothing waits on the non-blocking socket, gives the empty text
        // that ends the loops in Serve.
        return count > 0 ? std::string(bytes, static_cast<size_t>(count)) : "";
    }
    Client& ClientAt(const sockaddr_in& address) {
        for (const auto& client : m_Clients)
            if (client->address.sin_port == address.sin_port)
                return *client;
        return *m_Clients.emplace_back(std::make_unique<Client>(Client{address, Open()}));
    }
    void Delay(Datagram datagram) {
        if (std::bernoulli_distribution(m_Loss)(m_Random))
            return;
        // Both ends are included: 50 gives 0 to 50 milliseconds.
        datagram.time =
            Clock::now() + std::chrono::milliseconds(std::uniform_int_distribution(0, m_MostDelay)(m_Random));
        // Searches from the back, where new ones mostly belong. With 10, 30 and 40 queued, 25 goes
        // between 10 and 30 and so overtakes two; equal times keep their order of arrival.
        auto later = m_Late.end();
        while (later != m_Late.begin() && std::prev(later)->time > datagram.time)
            --later;
        m_Late.insert(later, std::move(datagram));
    }

    sockaddr_in m_Server;
    double m_Loss;
    int32_t m_MostDelay;
    int m_Front;
    int32_t m_Port;
    std::vector<std::unique_ptr<Client>> m_Clients;
    std::deque<Datagram> m_Late; // by time
    // A fixed seed, so the draws come in the same sequence in each run.
    std::mt19937 m_Random{1};
};

} // namespace client
