#pragma once

#include "app/platform/social_account.h"
#include "engine/scene/component.h"
#include "net/net_host.h"

#include <map>

namespace client {

class Texture;

// Hears what the platform answers, and leads a player through a social login. It lives as long as the client.
class PlatformListener : public Component {
    CLIENT_COMPONENT(PlatformListener, Component)

public:
    using ShareResult = MyAction<int32_t>; // a SocialState's number

    static SocialPlatform PlatformOf(LoginType loginType);     // NONE for all but the social ones
    static PlatformListener* Instance() { return m_instance; } // none before it is made

    // ---- of the platform
    void
    OnAndroidCallBack(const std::string& jsonstr); // {"func": name, "json": data}; throws when it is none
    void OnSplashFinished();
    void AuthResultHandler(SocialState state, SocialPlatform platform, const SocialResult& result);
    void GetUserInfoResultHandler(SocialState state, SocialPlatform platform, const SocialResult& result);
    void ShareResultHandler(int32_t requestId, SocialState state, const SocialResult& result);

    // ---- of the client
    // Ends with the event "UI_SDK_Login_Over", or goes on to the lobby server when that is wanted.
    void Authorize(SocialPlatform platform, bool autoEnterLobby);
    void CancelAuthorize(); // of the last social login
    static bool IsClientValid(SocialPlatform platform) {
        return Platform::Instance().IsClientValid(platform);
    }
    static void DoSDKLogin(const std::string& token);

    // Title and content are texts. The type is what the lobby server is told once it was shared.
    void ShareScreenshot(int32_t titleId, int32_t contentId, int32_t shareType,
                         const ShareResult& onShareOver);
    void ShareTexture(const Texture* texture, int32_t titleId, int32_t contentId, int32_t shareType,
                      const ShareResult& onShareOver);

    void Awake() override;
    void Update() override;

private:
    static constexpr float m_LoginTimeOut = 15; // seconds
    static constexpr int32_t m_nRetryMaxCount = 2;

    static void OnUserLogin(const std::string& json);
    void RequestUserInfo(SocialPlatform platform);
    void StopTimeOut() { m_StartWaitTimeOut = m_IsTimeOut = false; }
    void TryReLogin(SocialPlatform platform);
    static Routine Retry(SocialPlatform platform);
    Routine OnStartLoginOver(SocialPlatform platform, LoginData data);
    void OnLoginOver(bool isSuccess);
    void Share(const std::string& file, int32_t titleId, int32_t contentId, int32_t shareType,
               const ShareResult& onShareOver);

    bool m_bAutoEnterLobby = false;
    int32_t m_nRetryGetUserInfoCount = 0;
    float m_LoginRunTime = 0; // seconds that the answer has taken so far
    bool m_StartWaitTimeOut = false;
    bool m_IsTimeOut = false;               // what still comes is dropped
    std::map<int32_t, int32_t> m_ShareType; // by request
    ShareResult m_OnShareResult;

    static inline Ref<PlatformListener> m_instance;
};

} // namespace client
