/*
 * Carries out HTTP exchanges with libcurl, on a handle that belongs to a connection. The
 * constructor turns the request into options; then either Perform blocks until the end, or
 * WebRequest drives the same handle a step at a time. Both ways lead to Finish, which makes an
 * error text and flags of the library's result. The library holds pointers to the transfer and its
 * data, so these must stay in place until the exchange is over.
 */
#include "net/http/http_transfer.h"

#include "core/clock.h"

#include <algorithm>
#include <curl/curl.h>
#include <new>
#include <utility>

namespace client {

namespace {

// Percent signs stay, so what is escaped already isn't escaped twice: "a b+c%20" becomes
// "a%20b%2Bc%20".
std::string Escape(const std::string& url) {
    std::string escaped;
    for (char c : url)
        c == ' ' ? escaped += "%20" : c == '+' ? escaped += "%2B" : escaped += c;
    return escaped;
}

std::string s_Certificates; // a file

} // namespace

void HttpTransfer::AddCertificates(const std::string& file) {
    s_Certificates = file;
}

HttpTransfer::HttpTransfer(Request request) : m_Request(std::move(request)) {
    if (!m_Request.connection)
        m_Request.connection = std::make_shared<HttpConnection>();
    // The request shares ownership of the connection, which keeps the handle valid as long as this
    // object lives.
    m_Handle = m_Request.connection->Begin(m_Request.nearest);
    m_Request.url = Escape(m_Request.url);
    constexpr long MOST_REDIRECTS = 10;
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(m_Handle, option, value); };
    set(CURLOPT_URL, m_Request.url.c_str());
    const char* protocols = m_Request.isSecureOnly ? "https" : "http,https";
    set(CURLOPT_PROTOCOLS_STR, protocols);
    set(CURLOPT_REDIR_PROTOCOLS_STR, protocols);
    // The system's are looked up in their folder, one by one; to read the file with all takes 30 ms.
    if (!s_Certificates.empty())
        set(CURLOPT_CAINFO, s_Certificates.c_str());
    else if (curl_version_info(CURLVERSION_NOW)->capath)
        set(CURLOPT_CAINFO, nullptr);
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, MOST_REDIRECTS);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L); // who gives up doesn't wait for a silent name server
    set(CURLOPT_WRITEFUNCTION, &HttpTransfer::OnData);
    set(CURLOPT_WRITEDATA, this);
    // The library doesn't copy the POST body, it reads it from m_Request while sending. The size
    // is given, so zero bytes within it don't end it.
    if (m_Request.method == "POST") {
        set(CURLOPT_POSTFIELDSIZE, static_cast<long>(m_Request.body.size()));
        set(CURLOPT_POSTFIELDS, m_Request.body.c_str());
    } else {
        set(CURLOPT_CUSTOMREQUEST, m_Request.method.c_str());
    }
    const std::string type =
        m_Request.contentType.empty() ? "application/octet-stream" : m_Request.contentType;
    // A POST always names its type, or the library would declare it a web form.
    if (m_Request.method == "POST" || !m_Request.contentType.empty())
        m_Headers = curl_slist_append(m_Headers, ("Content-Type: " + type).c_str());
    set(CURLOPT_HTTPHEADER, m_Headers);
    // Both are set, or the environment's would count.
    set(CURLOPT_PROXY, m_Request.proxy.c_str());
    set(CURLOPT_NOPROXY, "");
    if (m_Request.timeout > 0)
        set(CURLOPT_TIMEOUT_MS, static_cast<long>(m_Request.timeout));
    // The library calls OnWait only with this set, so without an idle timeout neither onMoved nor
    // the stop token is looked at.
    if (m_Request.idleTimeout > 0) {
        set(CURLOPT_NOPROGRESS, 0L);
        set(CURLOPT_XFERINFOFUNCTION, &HttpTransfer::OnWait);
        set(CURLOPT_XFERINFODATA, this);
    }
}

HttpTransfer::~HttpTransfer() {
    // The library uses the list without copying it, so it is freed only here.
    curl_slist_free_all(m_Headers);
}

size_t HttpTransfer::OnData(char* data, size_t size, size_t count, void* transfer) {
    auto& self = *static_cast<HttpTransfer*>(transfer);
    // Checked before anything is added, so the body never exceeds the limit; an answer of exactly
    // that size still passes.
    if (self.m_Body.size() + size * count > self.m_Request.mostBytes)
        return 0; // which ends the exchange
    self.m_Body.append(data, size * count);
    if (self.m_Request.onProgress)
        self.m_Request.onProgress(self.m_Body.size());
    return size * count;
}

// The library calls it at least once a second; another answer than 0 ends the exchange.
int HttpTransfer::OnWait(void* transfer, int64_t, int64_t received, int64_t, int64_t sent) {
    auto& self = *static_cast<HttpTransfer*>(transfer);
    HttpConnection& connection = *self.m_Request.connection;
    // The connection's count includes earlier exchanges, the library's doesn't; m_MovedBefore
    // takes those off again for onMoved.
    const int64_t moved = std::max(connection.Moved(), received + sent);
    if (self.m_Request.onMoved)
        self.m_Request.onMoved(moved - self.m_MovedBefore);
    // Hands over only what is new: after 1000 bytes at the last call and 1500 now, the line is
    // told 500. Connections may share the line.
    const bool isAlive = connection.Line().IsAlive(moved - std::exchange(self.m_Moved, moved),
                                                   self.m_Request.idleTimeout, self.m_Begin);
    return isAlive && !self.m_Request.stop.stop_requested() ? 0 : 1;
}

void HttpTransfer::Perform() {
    // Both start from the connection's present count, or the bytes of earlier exchanges would pass
    // for progress of this one.
    m_Moved = m_MovedBefore = m_Request.connection->Moved();
    m_Begin = Clock::MonotonicNanoseconds();
    Finish(curl_easy_perform(m_Handle));
}

void HttpTransfer::Finish(int result) {
    // A write error comes from OnData refusing a body that is too long, which is the answer's
    // doing and not the line's.
    m_IsCutOff = result != CURLE_OK && result != CURLE_WRITE_ERROR;
    // OnWait's abort counts as a timeout, whether silence or a stop request caused it.
    m_IsTimedOut = result == CURLE_OPERATION_TIMEDOUT || result == CURLE_ABORTED_BY_CALLBACK;
    if (result == CURLE_ABORTED_BY_CALLBACK)
        result = CURLE_OPERATION_TIMEDOUT; // of silence
    if (result != CURLE_OK)
        m_Error = curl_easy_strerror(static_cast<CURLcode>(result));
    const char* last = nullptr; // after all redirections
    // Happens when the address or a redirection leads to plain http; the message then names the
    // address where it ended.
    if (result == CURLE_UNSUPPORTED_PROTOCOL && m_Request.isSecureOnly &&
        curl_easy_getinfo(m_Handle, CURLINFO_EFFECTIVE_URL, &last) == CURLE_OK && last)
        m_Error = std::string("no secure line leads to ") + last;
}

std::string HttpTransfer::Outcome() const {
    return m_Error.empty() ? "status " + std::to_string(ResponseCode()) : m_Error;
}

int32_t HttpTransfer::ResponseCode() const {
    // An error hides the status: an answer that began with 200 but grew too long gives 0.
    long code = 0;
    curl_easy_getinfo(m_Handle, CURLINFO_RESPONSE_CODE, &code);
    return m_Error.empty() ? static_cast<int32_t>(code) : 0;
}

WebRequest::WebRequest(HttpTransfer::Request request)
    : m_Transfer(std::move(request)), m_Multi(curl_multi_init()) {
    if (!m_Multi)
        throw std::bad_alloc();
    curl_multi_add_handle(m_Multi, m_Transfer.m_Handle);
}

WebRequest::~WebRequest() {
    // The handle has to leave the multi handle before that is cleaned up; it is the connection's
    // and may serve another exchange.
    curl_multi_remove_handle(m_Multi, m_Transfer.m_Handle);
    curl_multi_cleanup(m_Multi);
}

// Whoever waits asks once a frame, and that moves it on.
bool WebRequest::IsDone() const {
    // The library tells the end of an exchange only once, so the outcome is kept and Finish runs a
    // single time.
    if (m_IsDone)
        return true;
    int running = 0, left = 0;
    // Does what is possible right now and returns without waiting, so a frame isn't held up.
    curl_multi_perform(m_Multi, &running);
    if (const CURLMsg* message = curl_multi_info_read(m_Multi, &left);
        message && message->msg == CURLMSG_DONE) {
        m_Transfer.Finish(message->data.result);
        m_IsDone = true;
    }
    return m_IsDone;
}

} // namespace client
