#pragma once

#include "net/http/net_place.h"

#include <cstdint>
#include <memory>
#include <mutex>
#include <vector>

typedef void CURL;
struct curl_sockaddr;

namespace client {

// What several exchanges share. As long as one of them gets anything, the others only wait for their turn.
class HttpLine {
public:
    // False once it has been silent for so long, or brought fewer bytes than that is milliseconds, since the
    // caller's exchange began (nanoseconds). `moved` are the bytes since his last question.
    bool IsAlive(int64_t moved, int32_t patience, int64_t begin);
    int64_t Moved(); // bytes since its first exchange

private:
    std::mutex m_Lock;
    int64_t m_AllMoved = 0;
    int64_t m_Moved = 0; // since m_LastMove
    int64_t m_LastMove = 0;
};

// Stays open from one exchange to the next, which saves the handshakes. One thread's.
class HttpConnection {
public:
    explicit HttpConnection(std::shared_ptr<HttpLine> line = std::make_shared<HttpLine>());
    ~HttpConnection();
    HttpConnection(const HttpConnection&) = delete;
    HttpConnection& operator=(const HttpConnection&) = delete;

    // As good as new, but for what is open. The server may lie no nearer.
    CURL* Begin(NetPlace::Kind nearest);
    HttpLine& Line() { return *m_Line; }

    // All bytes so far, both ways. Encryption hands on 16 KB at a time, which may take a slow line minutes.
    int64_t Moved() const;

private:
    int Open(const curl_sockaddr& address); // that a name has turned out to mean
    int Close(int socket);

    std::shared_ptr<HttpLine> m_Line;
    CURL* m_Handle;
    NetPlace::Kind m_Nearest = NetPlace::MACHINE;
    std::vector<int> m_Sockets;
    int64_t m_ClosedMoved = 0; // bytes over those that are closed
};

} // namespace client
