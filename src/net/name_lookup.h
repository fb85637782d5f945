#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <sys/socket.h>
#include <vector>

namespace client {

struct SocketAddress {
    sockaddr_storage bytes{};
    socklen_t size = 0;

    const sockaddr& Get() const { return reinterpret_cast<const sockaddr&>(bytes); }
};

// Finds the addresses of a server's name. The system can take half a minute for that and hears nobody
// meanwhile, so it is asked on a thread of its own, for which nobody has to wait.
class NameLookup {
public:
    // `family`: AF_UNSPEC for any; those of IPv4 come first then, since IPv6 leads nowhere in many homes.
    // None when the name has none, after `timeout` milliseconds, and when something is readable on `wake`.
    // Who asks again for the same waits on for the first answer.
    std::vector<SocketAddress> Find(const std::string& host, uint16_t port, int family, int wake,
                                    int32_t timeout);

private:
    struct Question;
    std::shared_ptr<Question> m_Question; // not answered yet
};

} // namespace client
