/*
 * Looks up a host's addresses without holding up the caller for longer than he allows. getaddrinfo
 * can't be interrupted, so it runs on a detached thread, and Find polls for its answer beside the
 * caller's wake descriptor. If none has come, the question is kept, and the next Find for the same
 * host, port and family goes on waiting for it.
 */
#include "net/name_lookup.h"

#include <algorithm>
#include <atomic>
#include <cstring>
#include <netdb.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <system_error>
#include <thread>
#include <unistd.h>
#include <utility>

namespace client {

struct NameLookup::Question {
    Question(std::string name, uint16_t number, int kind)
        : host(std::move(name)), port(number), family(kind), answer(eventfd(0, EFD_CLOEXEC)) {
        if (answer < 0)
            throw std::system_error(errno, std::generic_category(), "eventfd");
    }
    ~Question() { close(answer); }
    Question(const Question&) = delete;

    void Ask() {
        addrinfo hints{};
        hints.ai_family = family;
        hints.ai_socktype = SOCK_STREAM;
        addrinfo* found = nullptr;
        if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found) == 0) {
            for (const addrinfo* each = found; each; each = each->ai_next) {
                SocketAddress& address = addresses.emplace_back();
                address.size = each->ai_addrlen;
                std::memcpy(&address.bytes, each->ai_addr, each->ai_addrlen);
            }
            freeaddrinfo(found);
            // IPv4 goes first, and each part keeps the resolver's order: v6a, v4a, v6b, v4b
            // becomes v4a, v4b, v6a, v6b.
            std::ranges::stable_partition(
                addresses, [](const SocketAddress& address) { return address.bytes.ss_family == AF_INET; });
        }
        // Set after the addresses, which it hands to the other thread, and before the wakeup, as
        // Find checks it then. A failed lookup is answered, too, with an empty list.
        isAnswered = true;
        eventfd_write(answer, 1);
    }

    const std::string host;
    const uint16_t port;
    const int family;
    const int answer; // readable when it is there
    std::atomic<bool> isAnswered{false};
    std::vector<SocketAddress> addresses; // the thread's own until then
};

std::vector<SocketAddress> NameLookup::Find(const std::string& host, uint16_t port, int family, int wake,
                                            int32_t timeout) {
    if (!m_Question || m_Question->host != host || m_Question->port != port || m_Question->family != family) {
        m_Question = std::make_shared<Question>(host, port, family);
        // The thread shares the question, which thus outlives a Find that has moved on to another
        // host.
        std::thread([question = m_Question] { question->Ask(); }).detach();
    }
    pollfd waits[] = {{m_Question->answer, POLLIN, 0}, {wake, POLLIN, 0}};
    poll(waits, 2, timeout);
    // Timeout, wake and error all end here; the flag alone decides.
    if (!m_Question->isAnswered)
        return {};
    // Gives up the question, so the next call asks anew.
    return std::exchange(m_Question, nullptr)->addresses;
}

} // namespace client
