/*
 * Turns the platform's answers into login steps and into events for the interface. A social login
 * begins in Authorize, gets the player's data from the authorization itself or through
 * RequestUserInfo, and reports its end through OnLoginOver. Update limits the wait for that data,
 * and TryReLogin asks again when an answer can't be used. The state of the login under way lies in
 * the one instance, which survives scene loads. Calls that arrive as JSON text enter through
 * OnAndroidCallBack.
 */
#include "app/platform/platform_listener.h"

#include "app/procedure/game_procedure.h"
#include "core/clock.h"
#include "core/log_util.h"
#include "engine/scene/node.h"
#include "event/async_show_center.h"
#include "event/event_define.h"
#include "event/show_actions.h"
#include "lobby/user_account_data.h"
#include "lobby/user_preference_data.h"
#include "net/net_work_manager.h"

#include <nlohmann/json.hpp>

namespace client {

CLIENT_COMPONENT_FIELDS(PlatformListener)

namespace {

struct SocialLogin {
    LoginType type;
    SocialPlatform platform;
};
// Read in both directions: PlatformOf goes from type to platform, OnStartLoginOver from platform
// to type. A social login without a row here would count as NONE and wouldn't be remembered as the
// last one.
constexpr SocialLogin SOCIAL_LOGINS[] = {{LoginType::WE_CHAT, SocialPlatform::WE_CHAT},
                                         {LoginType::QQ, SocialPlatform::QQ},
                                         {LoginType::FACEBOOK, SocialPlatform::FACEBOOK},
                                         {LoginType::GOOGLEPLUS, SocialPlatform::GOOGLE_PLUS}};

void Tell(std::string_view event, const ValueList& values = {}) {
    Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(event, values);
}

} // namespace

void PlatformListener::Awake() {
    // A second listener removes its own node and leaves the first in place, with the login it may
    // be leading.
    if (m_instance)
        return GetNode()->Destroy();
    m_instance = this;
    GetNode()->SurviveSceneLoads();
}

SocialPlatform PlatformListener::PlatformOf(LoginType loginType) {
    for (const SocialLogin& login : SOCIAL_LOGINS)
        if (login.type == loginType)
            return login.platform;
    return SocialPlatform::NONE;
}

void PlatformListener::OnAndroidCallBack(const std::string& jsonstr) {
    const nlohmann::json call = nlohmann::json::parse(jsonstr);
    const std::string name = call.at("func").get<std::string>();
    // The data is itself JSON inside a string, which OnUserLogin parses a second time.
    const std::string data = call.at("json").get<std::string>();
    LogUtil::DebugLog("the platform calls {0}", name); // its data may hold secrets
    // Names that aren't listed are passed over. A like raises the same event whether it worked or
    // failed.
    if (name == "onUserLogin")
        OnUserLogin(data);
    else if (name == "onUserLogout")
        GameProcedure::Logout();
    else if (name == "onLikeSuccess" || name == "onLikeFailed")
        Tell(CLEventDefine::UI_PlayerLike);
}

void PlatformListener::OnSplashFinished() {
    GameProcedure::Launch({});
}

void PlatformListener::OnUserLogin(const std::string& json) {
    const nlohmann::json answer = nlohmann::json::parse(json);
    const int32_t code = answer.at("code").get<int32_t>();
    // Read before the code is checked, so an answer that reports a failure must have this field
    // too, or at throws.
    const std::string token = answer.at("accessToken").get<std::string>();
    if (code != 0)
        return LogUtil::ErrorLog("SDK Login failed.");
    // Token and login type are set before the panel is queued, so that they are there when it
    // shows.
    DoSDKLogin(token);
    QueueShow(Show::UiShow{"LoginPanel"});
    LogUtil::DebugLog("SDK Login success.");
}

void PlatformListener::DoSDKLogin(const std::string& token) {
    UserAccountData::SetValidateInfo(token);
    NetWorkManager::Instance().SetLoginType(LoginType::SDK);
}

// ---- social login

void PlatformListener::Authorize(SocialPlatform platform, bool autoEnterLobby) {
    LogUtil::DebugLog("login platform type {0} auto enter lobby {1}", static_cast<int32_t>(platform),
                      autoEnterLobby);
    m_bAutoEnterLobby = autoEnterLobby;
    m_nRetryGetUserInfoCount = 0;
    // Without a social service the login fails at once. If the player wants to enter the lobby,
    // the platform is asked to authorize; otherwise only an authorization that exists already is
    // used, and its lack ends the login.
    if (!Platform::Instance().HasSocialService())
        OnLoginOver(false);
    else if (autoEnterLobby)
        Platform::Instance().Authorize(platform);
    else if (Platform::Instance().IsAuthorized(platform))
        RequestUserInfo(platform);
    else
        OnLoginOver(false);
}

void PlatformListener::RequestUserInfo(SocialPlatform platform) {
    // Clock and flags are set before the request, so that an answer given within the call would
    // find them ready and its StopTimeOut would last.
    m_LoginRunTime = 0;
    m_StartWaitTimeOut = true;
    m_IsTimeOut = false;
    Platform::Instance().GetUserInfo(platform);
}

void PlatformListener::Update() {
    // The clock runs only while an answer is awaited, as the first test skips the addition.
    if (!m_StartWaitTimeOut || (m_LoginRunTime += Clock::DeltaTime()) < m_LoginTimeOut)
        return;
    m_StartWaitTimeOut = false;
    // Makes GetUserInfoResultHandler drop an answer that comes after the login was given up. The
    // next RequestUserInfo takes it back.
    m_IsTimeOut = true;
    CancelAuthorize();
    OnLoginOver(false);
}

void PlatformListener::AuthResultHandler(SocialState state, SocialPlatform platform,
                                         const SocialResult& result) {
    LogUtil::DebugLog("AuthResultHandler  state {0}type= {1}", static_cast<int32_t>(state),
                      static_cast<int32_t>(platform));
    // A cancelled authorization is told as a logout and doesn't pass through OnLoginOver.
    if (state == SocialState::CANCEL)
        return Tell(CLEventDefine::UI_SDK_Logout);
    if (state == SocialState::FAIL)
        return OnLoginOver(false);
    if (state != SocialState::SUCCESS)
        return;
    // The authorization may bring the player's data along, so its result is tried as both the
    // authorization and the user info. If that isn't enough, the data is asked for separately.
    if (LoginData data; !result.IsEmpty() && data.TryLoginByAuthUserInfo(platform, result, result)) {
        StartRoutine(OnStartLoginOver(platform, data));
        return;
    }
    Tell(CLEventDefine::UI_SDK_SetLoginBtnVisible, {false});
    RequestUserInfo(platform);
}

void PlatformListener::GetUserInfoResultHandler(SocialState state, SocialPlatform platform,
                                                const SocialResult& result) {
    // Must come before StopTimeOut, which clears this flag; in the other order a late answer would
    // be taken as valid.
    if (m_IsTimeOut)
        return LogUtil::DebugLog("GetUserInfoResultHandler is time out");
    StopTimeOut();
    if (state != SocialState::SUCCESS)
        return OnLoginOver(false);
    LoginData data;
    if (data.TryLoginByAuthUserInfo(platform, Platform::Instance().GetAuthInfo(platform), result))
        StartRoutine(OnStartLoginOver(platform, data));
    else
        TryReLogin(platform);
}

void PlatformListener::TryReLogin(SocialPlatform platform) {
    // Compares before it counts: 0 and 1 lead to a retry, 2 ends the login. With the first request
    // that makes three.
    if (m_nRetryGetUserInfoCount++ < m_nRetryMaxCount)
        StartRoutine(Retry(platform));
    else
        OnLoginOver(false);
}

Routine PlatformListener::Retry(SocialPlatform platform) {
    co_await Seconds(1);
    // Looked up again after the wait, because the listener may be gone by then.
    if (m_instance)
        m_instance->RequestUserInfo(platform);
}

// Takes the data by value, since the handlers pass a local that is gone when the wait is over.
Routine PlatformListener::OnStartLoginOver(SocialPlatform platform, LoginData data) {
    co_await Seconds(1);
    UserAccountData::SetSdkAccount(data.UserId, data.Token);
    UserAccountData::SetSDKName(data.Nickname);
    UserAccountData::SetSocialIcons(data.SocialIconUrl, data.SocialBigIconUrl);
    // CancelAuthorize later finds the platform to leave by this type.
    for (const SocialLogin& login : SOCIAL_LOGINS)
        if (login.platform == platform)
            UserPreferenceData::SetLastLoginType(static_cast<int32_t>(login.type));
    OnLoginOver(true);
}

void PlatformListener::OnLoginOver(bool isSuccess) {
    // Goes straight on to the server only if the login succeeded, the lobby is wanted and a server
    // is chosen. In every other case the event reports the result, so a success can end there as
    // well.
    const auto& server = UserAccountData::CurServerUrlData;
    if (isSuccess && m_bAutoEnterLobby && server)
        NetWorkManager::Instance().StartConnectLoginServer(server->Ip, server->Port);
    else
        Tell(CLEventDefine::UI_SDK_Login_Over, {isSuccess});
}

void PlatformListener::CancelAuthorize() {
    const SocialPlatform platform = PlatformOf(static_cast<LoginType>(UserPreferenceData::LastLoginType()));
    if (platform == SocialPlatform::NONE || !Platform::Instance().HasSocialService())
        return;
    // DIRECT has no row in SOCIAL_LOGINS, so a second call finds NONE and does nothing.
    UserPreferenceData::SetLastLoginType(static_cast<int32_t>(LoginType::DIRECT));
    Platform::Instance().CancelAuthorize(platform);
    Tell(CLEventDefine::UI_SDK_Logout);
}

} // namespace client
