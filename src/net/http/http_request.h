#pragma once

#include "engine/scene/routine.h"
#include "net/http/http_transfer.h"

namespace client {

// Gets a file for one of the downloader's threads, and waits for it there. Everything is told by the
// callbacks, which may be absent: in the end either that it came or why it didn't.
class HttpRequest {
public:
    using ProgressCallback = std::function<void(int32_t threadIndex, int64_t received)>; // all so far
    using SucceedCallback =
        std::function<void(int32_t threadIndex, const std::string& downloadPath, const std::string& body)>;
    using FailedCallback = std::function<void(int32_t threadIndex, const std::string& message)>;

    // `timeout` is the line's longest silence, in milliseconds. The path is only handed on.
    HttpRequest(const std::string& url, const std::string& downloadPath, int32_t timeout,
                const std::string& method, int32_t threadIndex, ProgressCallback onProgress,
                SucceedCallback onSuccess, FailedCallback onFailure);
    void SetProxy(const std::string& ip, int32_t port) { m_Request.proxy = ip + ":" + std::to_string(port); }
    void SetMostBytes(size_t mostBytes) { m_Request.mostBytes = mostBytes; } // of the answer
    void SetConnection(std::shared_ptr<HttpConnection> connection) {
        m_Request.connection = std::move(connection);
    }
    void SetSecureOnly(bool isSecureOnly) { m_Request.isSecureOnly = isSecureOnly; }
    // Called each second at the least, with the bytes over the line so far, both ways. Encrypted ones arrive
    // long before they can be read.
    void SetOnMoved(std::function<void(int64_t moved)> onMoved) { m_Request.onMoved = std::move(onMoved); }
    void SetStopToken(std::stop_token stop) { m_Request.stop = std::move(stop); }
    void SetContentType(const std::string& contentType) { m_Request.contentType = contentType; }
    bool Send(); // false when the line was cut off: another try may bring it

private:
    HttpTransfer::Request m_Request;
    std::string m_DownloadPath;
    int32_t m_ThreadIndex;
    ProgressCallback m_ProgressCallback;
    SucceedCallback m_SucceedCallback;
    FailedCallback m_FailedCallback;
};

// A request of the launch that is tried several times, and how it went.
struct AsyncWwwReqInfo {
    AsyncWwwReqInfo(std::string url, int32_t tries) : Url(std::move(url)), TryReqTime(tries) {}

    std::shared_ptr<WebRequest> Www; // of the latest try; none when that ran out of time
    std::string Url;
    int32_t TryReqTime; // left
    bool ReqOK = false;
};

class AsyncWwwRequest {
public:
    static Routine DoAsyncRequest(std::shared_ptr<AsyncWwwReqInfo> info);
};

} // namespace client
