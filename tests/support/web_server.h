/*
 * A tiny HTTP server on the local machine for tests of code that downloads or uploads. Its thread
 * waits for a client, reads one whole request, sends what the test's function returns and closes
 * the connection. It serves one client at a time, so a held connection keeps the next one waiting.
 * The function runs on the server's thread, so whatever it shares with the test needs a lock.
 */
#pragma once

#include "local_server/connections/listener.h"

#include <atomic>
#include <functional>
#include <thread>

namespace client {

// Answers each request with what the test makes of it, on a thread of its own: all that goes over the wire.
class WebServer {
public:
    using Answer = std::function<std::string(const std::string& request)>;

    explicit WebServer(Answer answer) : m_Answer(std::move(answer)), m_Thread([this] { Run(); }) {}
    ~WebServer() {
        // The flag must be set before the join, because Run ends only when it sees it.
        m_IsQuited = true;
        m_Thread.join();
    }
    WebServer(const WebServer&) = delete;

    int32_t Port() const { return m_Listener.Port(); }
    std::string Url(const std::string& path) const {
        return "http://127.0.0.1:" + std::to_string(Port()) + path;
    }
    // Content-Length is the body's size in bytes, so a test can make a page incomplete by cutting
    // or altering the returned text.
    static std::string Page(int32_t status, const std::string& body) {
        return "HTTP/1.1 " + std::to_string(status) +
               " Page\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
               body;
    }

private:
    void Run() {
        while (!m_IsQuited) {
            // Waiting in short spells brings the loop back to its flag even when no client comes.
            if (!m_Listener.Wait(20))
                continue;
            const int client = m_Listener.Accept();
            const std::string answer = m_Answer(ReadRequest(client));
            for (size_t sent = 0; sent < answer.size();) {
                // One send may take only part of the answer, so the loop goes on from there.
                // MSG_NOSIGNAL turns a client that hung up into an error result instead of a
                // signal that would end the test program.
                const ssize_t count = send(client, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
                if (count <= 0)
                    break;
                sent += static_cast<size_t>(count);
            }
            // An answer that lacks its end keeps the client waiting.
            const bool trickles = answer.ends_with("trickles");
            // A trickling answer gets one more "." about every 100 ms until the client hangs up. A
            // stalled one gets nothing more and is held until the server quits.
            const auto isServed = [&] { return trickles && send(client, ".", 1, MSG_NOSIGNAL) <= 0; };
            while ((trickles || answer.find("stalled") != std::string::npos) && !m_IsQuited && !isServed())
                std::this_thread::sleep_for(std::chrono::milliseconds(trickles ? 100 : 10));
            close(client);
        }
    }
    static std::string ReadRequest(int client) {
        std::string request;
        char bytes[4096];
        while (true) {
            // The request is complete after the blank line and the announced body. With the blank
            // line at 100 and a Content-Length of 5, that is 100 + 4 + 5 = 109 bytes. The 16 skips
            // the header's name, and a match after the blank line belongs to the body and doesn't
            // count. A client that closes early yields what came so far.
            const size_t end = request.find("\r\n\r\n");
            const size_t length = request.find("Content-Length: ");
            if (end != std::string::npos &&
                request.size() >= end + 4 + (length < end ? std::stoul(request.substr(length + 16)) : 0))
                return request;
            const ssize_t count = recv(client, bytes, sizeof bytes, 0);
            if (count <= 0)
                return request;
            request.append(bytes, static_cast<size_t>(count));
        }
    }

    Answer m_Answer;
    Listener m_Listener;
    std::atomic<bool> m_IsQuited{false};
    std::thread m_Thread; // last, since it uses all else
};

} // namespace client
