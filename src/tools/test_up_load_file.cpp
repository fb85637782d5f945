/*
 * Posts a file's bytes or a message as a one-part form and logs how it went. Both public methods
 * stop the coroutine still waiting under their key and start a new one, which calls Post and
 * awaits the answer. Post also hands the request to Carry, a coroutine without a key, so stopping
 * the waiting one doesn't stop the sending.
 */
#include "tools/test_up_load_file.h"

#include "core/log_util.h"
#include "engine/scene/coroutine_helper.h"
#include "files/file_helper.h"
#include "net/http/http_transfer.h"

namespace client {

namespace {

// Two keys, so that a message doesn't stop the wait for a file, nor the other way round.
constexpr const char* KEY_FILE = "IUpFileToServer";
constexpr const char* KEY_MSG = "IUpMsgToServer";

// Sees it through, whether or not anybody waits for the outcome.
Routine Carry(AsyncOperationPtr request) {
    co_await request;
}

std::shared_ptr<WebRequest> Post(const std::string& url, const std::string& part, const std::string& fileName,
                                 const std::string& bytes) {
    // Longer than any line of a log, so that it never stands in one.
    static const std::string s_Boundary(60, '-');
    constexpr int32_t TIMEOUT = 60000;
    HttpTransfer::Request request;
    request.url = url;
    request.method = "POST";
    request.timeout = TIMEOUT;
    request.contentType = "multipart/form-data; boundary=" + s_Boundary;
    // Two dashes open the part's boundary line, and two more after the last boundary end the form.
    // The line break before that last boundary belongs to it, not to the file's bytes.
    request.body = "--" + s_Boundary + "\r\nContent-Disposition: form-data; name=\"" + part +
                   "\"; filename=\"" + fileName + "\"\r\nContent-Type: application/octet-stream\r\n\r\n" +
                   bytes + "\r\n--" + s_Boundary + "--\r\n";
    const auto sent = std::make_shared<WebRequest>(std::move(request));
    CoroutineHelper::StartCoroutine(Carry(sent));
    return sent;
}

bool IsTaken(const HttpTransfer& answer) {
    constexpr int32_t FIRST_ERROR_STATUS = 400;
    // A 302 passes and a 404 doesn't; an error text fails the request whatever the code.
    return answer.Error().empty() && answer.ResponseCode() < FIRST_ERROR_STATUS;
}

} // namespace

void TestUpLoadFile::UpFileToServer(const std::string& url, const std::string& filePath,
                                    const std::string& fileName) {
    CoroutineHelper::StopCoroutine(KEY_FILE);
    CoroutineHelper::StartCoroutine(KEY_FILE, IUpFileToServer(url, filePath, fileName));
}

void TestUpLoadFile::UpMsgToServer(const std::string& url, const std::string& msg) {
    CoroutineHelper::StopCoroutine(KEY_MSG);
    CoroutineHelper::StartCoroutine(KEY_MSG, IUpMsgToServer(url, msg));
}

// A file that can't be read is told by who reads it.
Routine TestUpLoadFile::IUpFileToServer(std::string url, std::string filePath, std::string fileName) {
    const std::optional<std::string> bytes = FileHelper::ReadFileBytes(filePath, false);
    if (!bytes)
        co_return;
    const std::shared_ptr<WebRequest> request = Post(url, "SyncLog", fileName, *bytes);
    co_await AsyncOperationPtr(request);
    // A body of "false" counts as a refusal, even with a good status.
    if (IsTaken(request->Answer()) && request->Answer().Body() != "false")
        LogUtil::DebugLog("File UpLoad Success");
    else
        LogUtil::ErrorLog("File UpLoad Failed");
}

// The strings come by value, since the coroutine runs on after its caller's own may be gone.
Routine TestUpLoadFile::IUpMsgToServer(std::string url, std::string msg) {
    const std::shared_ptr<WebRequest> request = Post(url, "MsgInfo", "MsgInfo.dat", msg);
    co_await AsyncOperationPtr(request);
    LogUtil::DebugLog(IsTaken(request->Answer()) ? "Upload Bug Finish" : "Upload Bug Error");
}

} // namespace client
