/*
 * Holds the address of the service and builds from it the addresses that the client asks for
 * updates, notices, activities and servers. The address starts as the build's and may be replaced
 * while running; later requests then use the new one.
 */
#include "core/build_config.h"

#include "core/clock.h"
#include "core/text.h"

namespace client {

namespace {

std::string s_ServerEntryUrl = CLIENT_SERVICE_URL;

std::string Address(const char* form) {
    constexpr int64_t SECONDS_FROM_YEAR_1_TO_1970 = 62135596800, TICKS_IN_MS = 10000;
    // Time in ticks of 100 ns since the year 1: Unix time 0 gives 621355968000000000. It changes
    // with the clock, which keeps the addresses apart.
    const int64_t now = Clock::UnixMilliseconds() + SECONDS_FROM_YEAR_1_TO_1970 * 1000;
    return Text::Format(form, s_ServerEntryUrl, now * TICKS_IN_MS,
                        BuildConfig::GetStrMediaChannel(static_cast<int32_t>(MediaChannelType::Release)));
}

} // namespace

const std::string& BuildConfig::ServerEntryUrl() {
    return s_ServerEntryUrl;
}

void BuildConfig::SetServerEntryUrl(const std::string& url) {
    std::string address = url;
    if (url.find("://") == url.npos)
        address =
            "http://" + url + (url.find(':') == url.npos ? ":" + std::to_string(LOCAL_SERVER_PORT) : "");
    while (address.ends_with('/'))
        address.pop_back();
    const size_t hostStart = address.find("://") + 3;
    const bool isOfTheWeb = address.starts_with("http://") || address.starts_with("https://");
    if (!isOfTheWeb || hostStart >= address.size() || address.find_first_of(" \t\r\n") != address.npos)
        throw ArgumentError("\"" + url + "\" is no address of a server");
    // Stored only after the checks, so a refused address leaves the former one in use.
    s_ServerEntryUrl = address;
}

bool BuildConfig::IsServiceHere() {
    const std::string& url = s_ServerEntryUrl;
    // Without a service there is no "://" to find, and substr would throw for a start beyond the
    // empty text.
    const std::string_view host = std::string_view(url).substr(HasService() ? url.find("://") + 3 : 0);
    return host.starts_with("127.") || host.starts_with("localhost") || host.starts_with("[::1]");
}

std::string BuildConfig::GetUpdateUrlListUrl() {
    return Address("{0}/UpdateServer/?{1}");
}
std::string BuildConfig::GetNoticeInfoUrl() {
    return Address("{0}/ServerNotice/{2}/?{1}");
}
std::string BuildConfig::GetActivityInfoUrl() {
    return Address("{0}/ServerActivity/{2}/?{1}");
}
std::string BuildConfig::GetServerListUrl() {
    return Address("{0}/GateServer/?{1}");
}

std::string BuildConfig::GetStrMediaChannel(int32_t mediaChannel) {
    constexpr const char* NAMES[] = {"Release", "Debug", "AppStore_En", "GooglePlay_En"};
    // The channel's number is the index, so the names must keep their order; 4 or -1 gives
    // "OtherChannel".
    return mediaChannel >= 0 && mediaChannel < 4 ? NAMES[mediaChannel] : "OtherChannel";
}

} // namespace client
