#pragma once

#include "core/clock.h"
#include "core/host.h"
#include "core/ordered_map.h"

#include <functional>
#include <string>

namespace client {

struct Image;

// The networks that the social service knows, by its numbers.
enum class SocialPlatform : int32_t {
    NONE = 0,
    SINA_WEIBO = 1,
    QZONE = 6,
    FACEBOOK = 10,
    GOOGLE_PLUS = 14,
    WE_CHAT = 22,
    WE_CHAT_MOMENTS = 23,
    QQ = 24,
    WE_CHAT_FAVORITES = 37
};
enum class SocialState : int32_t { BEGIN = 0, SUCCESS = 1, FAIL = 2, CANCEL = 3, BEGIN_UPLOAD = 4 };
using SocialResult = OrderedMap<std::string, std::string>; // what the service tells, by its own names

struct ShareContent {
    std::string title, text, url, imagePath;
};

enum class AdResult : int32_t { FAILED = 0, SKIPPED = 1, FINISHED = 2 };

// The one edge between the client and the device with its services. The answers below are those of a device
// that has none; whoever has some answers later, through PlatformListener and AdsManager. Main thread only,
// but for CountEvent.
class Platform : public Host<Platform> {
public:
    virtual ~Platform() = default;

    // ---- the device
    enum class Reachability { NONE, CARRIER, LOCAL_NETWORK };
    virtual Reachability InternetReachability() const { return Reachability::LOCAL_NETWORK; }
    virtual std::string LocalAddress() const { return ""; }
    virtual std::string Language() const { return ""; } // its user's, as in "en_GB"; empty if he hasn't said
    virtual float BatteryLevel() const { return 1; }    // from 0 to 1
    virtual void ScheduleNotification(const std::string& /*news*/, const CalendarTime& /*first*/) {}
    virtual void OpenUrl(const std::string& /*url*/) {}
    // Hands over the next frame's picture, or an empty one.
    virtual void CaptureScreen(const std::function<void(const Image&)>& use);

    // ---- its maker's service: "appStart", "doLogin", "doLogout", "doClickLike", "getNetworkType",
    // "notification"
    virtual std::string CallService(const std::string& /*function*/, const std::string& /*text*/ = "") {
        return "";
    }

    // ---- the social service
    virtual bool HasSocialService() const { return false; }
    virtual bool IsClientValid(SocialPlatform) const { return false; } // its own application is installed
    virtual bool IsAuthorized(SocialPlatform) const { return false; }
    virtual SocialResult GetAuthInfo(SocialPlatform) const { return {}; }
    virtual void Authorize(SocialPlatform) {}
    virtual void GetUserInfo(SocialPlatform) {}
    virtual void CancelAuthorize(SocialPlatform) {}
    // The player chooses where to share it. Answers the request's number.
    virtual int32_t ShowShareMenu(const ShareContent&) { return 0; }

    // ---- adverts that are rewarded
    virtual bool IsAdReady() const { return false; }
    virtual void ShowAd(const std::string& /*placement*/) {}

    // ---- analytics, on any thread
    virtual void CountEvent(const std::string& /*name*/, const SocialResult& /*attributes*/) {}
};

} // namespace client
