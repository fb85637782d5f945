#pragma once

#include "engine/scene/async_operation.h"
#include "net/http/http_connection.h"

#include <cstdint>
#include <functional>
#include <stop_token>
#include <string>

typedef void CURLM;
struct curl_slist;

namespace client {

// One HTTP exchange. Only web addresses are opened, and certificates are checked. Times are milliseconds.
class HttpTransfer {
public:
    struct Request {
        std::string url; // blanks and "+" may stand in it as they are
        std::string method = "GET";
        std::string body;
        std::string contentType;
        std::string proxy;          // host:port; none when empty, whatever the environment names
        int32_t idleTimeout = 0;    // the line's longest silence, and longest time for as many bytes
        int32_t timeout = 0;        // for all of it; 0 for no limit
        size_t mostBytes = 4 << 20; // a longer answer is an error
        bool isSecureOnly = false;  // redirections included, as in the next
        NetPlace::Kind nearest = NetPlace::MACHINE;      // that the server may be
        std::shared_ptr<HttpConnection> connection;      // none for one that closes with it
        std::stop_token stop;                            // ends it within a second
        std::function<void(size_t received)> onProgress; // all that has come so far
        std::function<void(int64_t moved)> onMoved;      // with idleTimeout: bytes over the line so far
    };

    // Trusts those who sign with this certificate too; a file's path. Before the first exchange.
    static void AddCertificates(const std::string& file);

    explicit HttpTransfer(Request request);
    ~HttpTransfer();
    HttpTransfer(const HttpTransfer&) = delete;
    HttpTransfer& operator=(const HttpTransfer&) = delete;

    void Perform(); // waits for its end

    const std::string& Url() const { return m_Request.url; } // as it goes out
    int32_t ResponseCode() const;                            // 0 when no answer came
    const std::string& Body() const { return m_Body; }
    std::string& Body() { return m_Body; }
    const std::string& Error() const { return m_Error; } // empty when there was an answer, of whatever status
    std::string Outcome() const;                         // the error or the status, for the log
    bool IsTimedOut() const { return m_IsTimedOut; }
    bool IsCutOff() const { return m_IsCutOff; } // the line's fault, and not the answer's

private:
    friend class WebRequest;
    static size_t OnData(char* data, size_t size, size_t count, void* transfer);
    static int OnWait(void* transfer, int64_t, int64_t received, int64_t, int64_t sent);
    void Finish(int result);

    Request m_Request;
    CURL* m_Handle; // the connection's
    curl_slist* m_Headers = nullptr;
    std::string m_Body;
    std::string m_Error;
    bool m_IsTimedOut = false;
    bool m_IsCutOff = false;
    int64_t m_Moved = 0; // bytes, both ways, those before it included
    int64_t m_MovedBefore = 0;
    int64_t m_Begin = 0; // nanoseconds
};

// One that goes on while frames pass: routines wait for it with co_await. Main thread only.
class WebRequest : public AsyncOperation {
public:
    explicit WebRequest(HttpTransfer::Request request);
    ~WebRequest() override;

    bool IsDone() const override;
    const HttpTransfer& Answer() const { return m_Transfer; }

private:
    mutable HttpTransfer m_Transfer;
    mutable bool m_IsDone = false;
    CURLM* m_Multi;
};

} // namespace client
