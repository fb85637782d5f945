// What the launch asks the game's service: where updates are, today's notice, and where to sign in.

#include "app/procedure/launch_tip.h"
#include "app/procedure/procedure_state_launch.h"
#include "core/build_config.h"
#include "core/errors.h"
#include "core/log_util.h"
#include "core/text.h"
#include "core/time_util.h"
#include "lobby/user_account_data.h"
#include "lobby/user_preference_data.h"
#include "net/http/http_request.h"

#include <nlohmann/json.hpp>
#include <optional>
#include <sstream>

namespace client {

namespace {

using Fields = std::vector<std::string>;

// The first line after the header that `read` makes something of. Fields are separated by tabs.
template <typename T>
std::optional<T> FirstMatch(const std::string& answer, std::optional<T> (*read)(const Fields& fields)) {
    // Lines count from 0, so 0 to 3 are the header and the fifth line is the first that can match.
    constexpr size_t HEADER_LINES = 4, FIELD_COUNT = 6;
    std::istringstream lines(answer);
    std::string line;
    for (size_t number = 0; std::getline(lines, line); ++number) {
        // getline cuts only at the line feed, so a file with CRLF line ends would leave a carriage
        // return in the last field.
        if (line.ends_with('\r'))
            line.pop_back();
        Fields fields;
        std::istringstream cells(line);
        for (std::string cell; std::getline(cells, cell, '\t');)
            fields.push_back(cell);
        // getline gives no cell after a final tab: "a", tab, "b", tab yields two. The empty last
        // field is added here, or such a line would fail the count below.
        if (line.ends_with('\t'))
            fields.emplace_back();
        if (number < HEADER_LINES || fields.size() != FIELD_COUNT)
            continue;
        try {
            // A number that can't be read rules out just this line, and the search goes on with
            // the next.
            if (std::optional<T> found = read(fields))
                return found;
        } catch (const std::runtime_error&) { // no number where one should be
        }
    }
    return std::nullopt;
}

// Takes a line whose fifth field is this build's device type and whose sixth is 0; the third and
// fourth become the result.
std::optional<UpdateUrlData> ReadUpdateUrl(const Fields& fields) {
    if (Text::ToInt32(fields[4]) != BuildConfig::GetDeviceType() || Text::ToInt32(fields[5]) != 0)
        return std::nullopt;
    return UpdateUrlData{fields[2], fields[3]};
}

std::optional<ServerUrlData> ReadServerUrl(const Fields& fields) {
    // The fifth field is compared as text, so "01" doesn't match, while the sixth is compared as a
    // number.
    if (fields[4] != "1" || Text::ToInt32(fields[5]) != 1)
        return std::nullopt;
    return ServerUrlData{fields[1], fields[2], Text::ToInt32(fields[3])};
}

// What the notice lacks stays as it was.
void ParseNoticeInfo(const std::string& notice, NoticeInfoData& noticeInfoData) {
    try {
        const nlohmann::json members = nlohmann::json::parse(notice);
        // Members are taken in this order, and the first missing one ends the reading. A notice
        // without "Text" therefore changes the title but neither the text nor the date, even if it
        // has a date.
        noticeInfoData.Title = members.at("Title").get<std::string>();
        noticeInfoData.Text = members.at("Text").get<std::string>();
        noticeInfoData.Date = members.at("Date").get<std::string>();
    } catch (...) {
        LogUtil::ErrorLog("{0}\n{1}", CurrentErrorText(), LogUtil::CallStack());
    }
}

void LogFailure(const char* what, const AsyncWwwReqInfo& request) {
    // A request may have failed before it had a Www object; "!" then stands for the outcome.
    LogUtil::ErrorLog("request {0} fail {1} {2}", what, request.Www ? request.Www->Answer().Outcome() : "!",
                      request.Url);
}

} // namespace

Routine ProcedureState_Launch::RequestUpdateUrlList() {
    auto request = std::make_shared<AsyncWwwReqInfo>(BuildConfig::GetUpdateUrlListUrl(), 2);
    co_await AsyncWwwRequest::DoAsyncRequest(request);
    if (request->ReqOK)
        UserAccountData::CurUpdateUrlData = FirstMatch(request->Www->Answer().Body(), &ReadUpdateUrl);
    else
        LogFailure("update url list", *request);
    // Both checks are needed: a failed request leaves the address of an earlier launch in place,
    // while an answer without a fitting line empties it.
    if (!request->ReqOK || !UserAccountData::CurUpdateUrlData)
        throw LaunchFailure{LaunchTip::NO_UPDATE_ADDRESS};
}

// The launch goes on without one.
Routine ProcedureState_Launch::RequestNoticeInfo() {
    ShowLaunchProgressTips(1, static_cast<int32_t>(LaunchTip::GETTING_NOTICE));
    // Noted before the request, so the date is kept even if the notice can't be fetched.
    UserPreferenceData::SetLastTime(TimeUtil::GetCurrentDate());
    auto request = std::make_shared<AsyncWwwReqInfo>(BuildConfig::GetNoticeInfoUrl(), 3);
    co_await AsyncWwwRequest::DoAsyncRequest(request);
    if (request->ReqOK)
        ParseNoticeInfo(request->Www->Answer().Body(), *UserAccountData::NoticeInfo);
    else
        LogFailure("notice info", *request);
}

// Works like RequestUpdateUrlList: without a usable server the launch ends here, whereas a missing
// notice doesn't stop it.
Routine ProcedureState_Launch::RequestServerList() {
    ShowLaunchProgressTips(1, static_cast<int32_t>(LaunchTip::GETTING_SERVERS));
    auto request = std::make_shared<AsyncWwwReqInfo>(BuildConfig::GetServerListUrl(), 2);
    co_await AsyncWwwRequest::DoAsyncRequest(request);
    if (request->ReqOK)
        UserAccountData::CurServerUrlData = FirstMatch(request->Www->Answer().Body(), &ReadServerUrl);
    else
        LogFailure("server list", *request);
    if (!request->ReqOK || !UserAccountData::CurServerUrlData)
        throw LaunchFailure{LaunchTip::NO_SERVER};
}

} // namespace client
