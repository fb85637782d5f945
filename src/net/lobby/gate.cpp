// What comes over HTTP while the client runs: the lobby's address and the activity of the day.

#include "core/errors.h"
#include "core/log_util.h"
#include "core/time_util.h"
#include "engine/scene/coroutine_helper.h"
#include "event/show_actions.h"
#include "lobby/user_account_data.h"
#include "lobby/user_game_data.h"
#include "lobby/user_preference_data.h"
#include "net/http/http_transfer.h"
#include "net/lobby/lobby_handlers.h"
#include "net/lobby/lobby_network_system.h"
#include "net/net_work_manager.h"

#include <nlohmann/json.hpp>

namespace client {

namespace {

// Only 200 counts as an answer here, so other successes such as 204 are logged as none.
bool IsAnswered(const HttpTransfer& answer) {
    constexpr int32_t STATUS_OK = 200;
    const bool isAnswered = answer.ResponseCode() == STATUS_OK;
    if (!isAnswered)
        LogUtil::WarningLog("no answer from {0}: {1}", answer.Url(), answer.Outcome());
    return isAnswered;
}

// "host:port"; what follows a second ":" doesn't count.
void StartLobby(const std::string& answer) {
    const size_t hostEnd = answer.find(':');
    if (hostEnd == std::string::npos)
        throw FormatError("the gate names no port");
    const std::string port = answer.substr(hostEnd + 1, answer.find(':', hostEnd + 1) - hostEnd - 1);
    LobbyNetworkSystem::Instance().Start(answer.substr(0, hostEnd), Text::ToInt32(port));
}

// Only prepares the question; it moves on when the routine that waits asks whether it is done. The
// number in the address counts 10000 for each millisecond since year 1, so 1970 begins at
// 621355968000000000.
std::shared_ptr<WebRequest> AskGate(const std::string& ip, int32_t port) {
    constexpr int64_t MS_FROM_YEAR_1_TO_1970 = 62135596800000, TICKS_IN_MS = 10000;
    HttpTransfer::Request request;
    // The time makes each address a new one, so that nothing in between answers from memory.
    request.url = Text::Format("http://{0}:{1}/ServerList/{2}", ip, port,
                               (Clock::UnixMilliseconds() + MS_FROM_YEAR_1_TO_1970) * TICKS_IN_MS);
    request.method = "POST";
    request.body = NetHost::Instance().GetUniqueAccount(LobbyNetworkSystem::Instance().GetLoginType());
    request.timeout = 10000;
    return std::make_shared<WebRequest>(std::move(request));
}

// The address is taken by value, since the routine outlives the call that starts it. Success
// leaves early; a missing answer and an exception both end at Disconnect.
Routine StartConnectLoginServerAsyn(std::string ip, int32_t port) {
    const auto www = AskGate(ip, port);
    co_await AsyncOperationPtr(www);
    try {
        if (IsAnswered(www->Answer())) {
            StartLobby(www->Answer().Body());
            co_return;
        }
    } catch (...) {
        LogUtil::ErrorLog("{0}\n{1}", CurrentErrorText(), LogUtil::CallStack());
    }
    LobbyNetworkSystem::Instance().Disconnect();
}

// Unlike the first attempt, a failure here doesn't disconnect, it only ends this search.
Routine FindLobbyAgain(std::string ip, int32_t port) {
    constexpr float PAUSE = 1; // seconds
    const auto www = AskGate(ip, port);
    co_await AsyncOperationPtr(www);
    try {
        // Asked after the wait, because the state may have changed while the answer was on its
        // way.
        if (IsAnswered(www->Answer()) && LobbyNetworkSystem::Instance().IsComingBack())
            StartLobby(www->Answer().Body());
    } catch (...) {
        LogUtil::ErrorLog("{0}\n{1}", CurrentErrorText(), LogUtil::CallStack());
    }
    // Stands behind the try block because a handler can't contain co_await. Each outcome passes
    // through it, and FindLobby starts nothing until this routine is done, so searches begin at
    // least a second apart.
    co_await Seconds(PAUSE); // the next search waits for it
}

// Throws when the answer isn't JSON, or one of the three fields is absent or no string; the caller
// logs that.
void ShowActivity(const std::string& answer) {
    const nlohmann::json notice = nlohmann::json::parse(answer);
    const auto read = [&](const char* name) { return WithLineBreaks(notice.at(name).get<std::string>()); };
    const std::string title = read("Title"), text = read("Text"), date = read("Date");
    // Leaves before the day is marked, so an incomplete notice doesn't keep a later call from
    // asking again.
    if (title.empty() || text.empty() || date.empty())
        return;
    UserGameData::Instance().SetNoticeMessage(title, text, date);
    QueueShow(Show::UiShow{"ActivityMessagePanel"});
    // Comes last, so that only a notice that was queued uses up the day.
    UserPreferenceData::SetLastActivityTime(TimeUtil::GetCurrentDate());
}

// Asks only if no notice was shown today and the user data allow it. A failure leaves the day
// unmarked.
Routine StartGetActivityNotice(std::string url) {
    if (UserPreferenceData::LastActivityTime() == TimeUtil::GetCurrentDate() ||
        !UserGameData::Instance().IsShowActivity)
        co_return;
    HttpTransfer::Request request;
    request.url = url;
    request.timeout = 3000;
    const auto www = std::make_shared<WebRequest>(std::move(request));
    co_await AsyncOperationPtr(www);
    if (!IsAnswered(www->Answer()))
        co_return;
    try {
        ShowActivity(www->Answer().Body());
    } catch (...) {
        LogUtil::ErrorLog("{0}\n{1}", CurrentErrorText(), LogUtil::CallStack());
    }
}

} // namespace

// One attempt at a time: a second one, answered late, would cut off the first.
void NetWorkManager::StartConnectLoginServer(const std::string& ip, int32_t port) {
    if (UserAccountData::IsLogin())
        return NetHost::Instance().CloseTips();
    // m_Gate is empty before the first attempt, so it is asked only when there is one.
    if ((m_Gate && !m_Gate.IsDone()) || !LobbyNetworkSystem::Instance().CanTryAgain())
        return;
    LobbyNetworkSystem::Instance().SignIn();
    // Kept for FindLobby, which searches at the same gate later.
    m_GateIp = ip;
    m_GatePort = port;
    m_Gate = StartConnectLoginServerAsyn(ip, port);
    CoroutineHelper::StartCoroutine(m_Gate);
}

// May be called over and over: it does nothing while a search or its pause still runs. Port 0
// stands for no known gate.
void NetWorkManager::FindLobby() {
    if (m_GatePort == 0 || (m_Search && !m_Search.IsDone()))
        return;
    m_Search = FindLobbyAgain(m_GateIp, m_GatePort);
    CoroutineHelper::StartCoroutine(m_Search);
}

// Nobody waits for the routine; what goes wrong with the answer ends up in the log.
void NetWorkManager::TryGetActivityNotice(const std::string& url) {
    CoroutineHelper::StartCoroutine(StartGetActivityNotice(url));
}

} // namespace client
