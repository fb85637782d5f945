/*
 * Builds a player's login data from two sets of key and value pairs that a social network gives:
 * the stored authorisation and the latest answer. TryLoginByAuthUserInfo takes the common fields
 * first, then lets each platform's own keys replace them or fill gaps, and then looks for the
 * icons. Just a missing user id makes the login fail; a missing icon is only logged.
 */
#include "app/platform/social_account.h"

#include "config/text/text_helper.h"
#include "core/log_util.h"

namespace client {

namespace {

// The networks' own sizes; 0 is the largest.
constexpr int32_t SMALL_ICON = 132, BIG_ICON = 0;

// An absent key leaves the target as it was, so successive calls form a chain in which a later key
// that is present wins.
void Read(const SocialResult& from, const char* key, std::string& to) {
    if (const std::string* text = from.Find(key))
        to = *text;
}
// The fallback form: an earlier source keeps its value, and this one counts only while there is
// none.
void ReadIfEmpty(const SocialResult& from, const char* key, std::string& to) {
    if (to.empty())
        Read(from, key, to);
}

} // namespace

bool LoginData::TryLoginByAuthUserInfo(SocialPlatform platform, const SocialResult& user,
                                       const SocialResult& result) {
    *this = {};
    // Old values are gone by now, so nothing from an earlier account can pass for a fallback
    // below.
    Read(user, "token", Token);
    Read(user, "uid", UserId);
    Read(user, "nickname", Nickname);
    ReadIfEmpty(result, "nickname", Nickname);
    switch (platform) {
    case SocialPlatform::FACEBOOK:
        // Facebook's userID only fills in for a missing uid, while for WeChat and QQ it replaces
        // the uid.
        ReadIfEmpty(user, "userID", UserId);
        Read(user, "userName", Nickname);
        break;
    case SocialPlatform::GOOGLE_PLUS:
        Read(result, "DisplayName", Nickname);
        ReadIfEmpty(result, "id", UserId);
        break;
    case SocialPlatform::WE_CHAT:
        Read(user, "userID", UserId);
        ReadIfEmpty(result, "userID", UserId);
        break;
    case SocialPlatform::QQ:
        Read(user, "userID", UserId);
        break;
    default:
        break;
    }
    ReadIcon(platform, user, result);
    if (UserId.empty()) {
        LogUtil::ErrorLog("can not get sdk union id from platform {0}", static_cast<int32_t>(platform));
        return false;
    }
    LogUtil::DebugLog("type {0} name {1},url {2},data.UserId {3}", static_cast<int32_t>(platform), Nickname,
                      SocialIconUrl, UserId);
    return true;
}

// Sets both icon addresses from the authorisation where it can. The answer's own picture keys for
// QQ and WeChat are left to GetSocialIcon, which runs only if the small icon is still empty.
void LoginData::ReadIcon(SocialPlatform platform, const SocialResult& user, const SocialResult& result) {
    if (platform == SocialPlatform::FACEBOOK) {
        Read(user, "userIcon", SocialIconUrl);
        ReadIfEmpty(result, "icon", SocialIconUrl);
        SocialBigIconUrl = SocialIconUrl;
    } else if (platform == SocialPlatform::GOOGLE_PLUS) {
        Read(result, "image", SocialIconUrl);
        SocialBigIconUrl = SocialIconUrl;
    }
    if (const std::string* icon = user.Find("icon")) {
        if (platform == SocialPlatform::QQ)
            SocialIconUrl = SocialBigIconUrl = *icon;
        else if (platform == SocialPlatform::WE_CHAT)
            TextHelper::GetSizeUrl(*icon, SocialIconUrl, SocialBigIconUrl, SMALL_ICON, BIG_ICON);
    }
    if (SocialIconUrl.empty())
        GetSocialIcon(platform, result);
}

void LoginData::GetSocialIcon(SocialPlatform platform, const SocialResult& result) {
    const auto type = static_cast<int32_t>(platform);
    // The big icon may be set though the small one is not; both start afresh here so that they
    // come from the same source.
    SocialIconUrl.clear();
    SocialBigIconUrl.clear();
    const char* key = platform == SocialPlatform::QQ ? "figureurl_qq_2" : "headimgurl";
    if (platform != SocialPlatform::QQ && platform != SocialPlatform::WE_CHAT) {
        LogUtil::ErrorLog("get social icon error by type {0}", type);
    } else if (const std::string* icon = result.Find(key); icon && platform == SocialPlatform::WE_CHAT) {
        TextHelper::GetSizeUrl(*icon, SocialIconUrl, SocialBigIconUrl, SMALL_ICON, BIG_ICON);
    } else {
        // QQ gets here with or without its own key, WeChat only without it; lacking it, both try
        // the plain "icon" and use that address for both sizes.
        Read(result, icon ? key : "icon", SocialIconUrl);
        SocialBigIconUrl = SocialIconUrl;
    }
    if (SocialIconUrl.empty())
        LogUtil::ErrorLog("get social mini icon error by type {0}", type);
    if (SocialBigIconUrl.empty())
        LogUtil::ErrorLog("get social big icon error by type {0}", type);
}

} // namespace client
