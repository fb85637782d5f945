/*
 * Runs HTTP requests in two ways on top of the transfer. One blocks the calling thread, passes on
 * progress in steps and ends in a callback for success or failure. The other is a routine that
 * lets frames pass while it waits, and repeats the request until an answer with a status below 400
 * comes or the tries are used up. Its outcome stays in the info that the caller shares with it.
 */
#include "net/http/http_request.h"

#include "core/errors.h"
#include "core/text.h"

#include <thread>

namespace client {

HttpRequest::HttpRequest(const std::string& url, const std::string& downloadPath, int32_t timeout,
                         const std::string& method, int32_t threadIndex, ProgressCallback onProgress,
                         SucceedCallback onSuccess, FailedCallback onFailure)
    : m_DownloadPath(downloadPath), m_ThreadIndex(threadIndex), m_ProgressCallback(std::move(onProgress)),
      m_SucceedCallback(std::move(onSuccess)), m_FailedCallback(std::move(onFailure)) {
    m_Request.url = url;
    m_Request.idleTimeout = timeout;
    m_Request.method.clear();
    // Only ASCII letters change: "post" becomes "POST", which the transfer compares letter for
    // letter.
    for (char c : method)
        m_Request.method += c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
}

bool HttpRequest::Send() {
    constexpr size_t CHUNK = 102400;
    size_t reported = 0;
    const auto report = [&](size_t received) {
        reported = received;
        if (m_ProgressCallback)
            m_ProgressCallback(m_ThreadIndex, static_cast<int64_t>(received));
    };
    m_Request.onProgress = [&](size_t received) {
        // The body only grows, so the difference can't wrap. After a report at 110000 bytes the
        // next comes at 212400 at the earliest.
        if (received - reported < CHUNK)
            return;
        report(received);
        std::this_thread::sleep_for(std::chrono::milliseconds(1)); // leaves the processor to the game
    };
    HttpTransfer transfer(m_Request);
    transfer.Perform();
    constexpr int32_t STATUS_OK = 200, NO_STATUS = -1;
    if (transfer.ResponseCode() == STATUS_OK) {
        // The rest, smaller than a chunk, is told here; an empty body brings no report.
        if (transfer.Body().size() > reported)
            report(transfer.Body().size());
        if (m_SucceedCallback)
            m_SucceedCallback(m_ThreadIndex, m_DownloadPath, transfer.Body());
    } else if (m_FailedCallback) {
        // Without an error text a status other than 200 came, say 404, and the message names it;
        // otherwise it has -1 and the error.
        const bool isAnswered = transfer.Error().empty();
        m_FailedCallback(m_ThreadIndex,
                         Text::Format("Failed Code: {0} Url: {1} Content : {2}",
                                      isAnswered ? transfer.ResponseCode() : NO_STATUS, transfer.Url(),
                                      isAnswered ? "Status Not OK" : transfer.Error()));
    }
    return !transfer.IsCutOff();
}

Routine AsyncWwwRequest::DoAsyncRequest(std::shared_ptr<AsyncWwwReqInfo> info) {
    constexpr int32_t TIMEOUT = 10000, FIRST_ERROR_STATUS = 400;
    // A success leaves before the count goes down: of 3 tries, one that succeeds at the second
    // leaves 2. With 0 nothing is asked and Www stays as it was.
    for (; info->TryReqTime > 0; --info->TryReqTime) {
        HttpTransfer::Request request;
        request.url = info->Url;
        request.timeout = TIMEOUT;
        request.isSecureOnly = info->Url.starts_with("https://"); // what decides what runs stays so
        const auto www = std::make_shared<WebRequest>(std::move(request));
        co_await AsyncOperationPtr(www);
        const HttpTransfer& answer = www->Answer();
        info->Www = answer.IsTimedOut() ? nullptr : www;
        info->ReqOK = answer.Error().empty() && answer.ResponseCode() < FIRST_ERROR_STATUS;
        if (info->ReqOK)
            co_return;
    }
}

} // namespace client
