#pragma once

#include <atomic>
#include <cstdint>

struct sockaddr;

namespace client {

// Where an address lies. What strangers name may lie no nearer than the server that the player has chosen:
// else they would have his device ask whatever is in his own network.
class NetPlace {
public:
    enum Kind : uint8_t { WORLD, NETWORK, MACHINE }; // the farthest first

    static Kind Of(const sockaddr& address);

    static Kind OfServer() { return s_Server; } // the lobby server that was connected last
    static void SetServer(const sockaddr& address) { s_Server = Of(address); }

private:
    static inline std::atomic<Kind> s_Server{WORLD};
};

} // namespace client
