/*
 * Connects the log and the game settings to the window, the device, the player's preferences and
 * the sound. The object registers itself as host of both while it lives, so it has to outlive
 * their use of it. Screen size and resolution share m_FirstWidth, which makes the order of those
 * calls matter.
 */
#include "app/hosts/client_host.h"

#include "app/platform/platform_helper.h"
#include "app/platform/statistical_manager.h"
#include "config/settings/global_config.h"
#include "config/text/text_helper.h"
#include "core/build_config.h"
#include "engine/engine.h"
#include "engine/platform/window.h"
#include "engine/render/scene_renderer.h"
#include "event/lockstep_view.h"
#include "files/file_helper.h"
#include "lobby/user_account_data.h"
#include "lobby/user_preference_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "show/scene/scene_show_manager.h"
#include "sound/sound_manager.h"

namespace client {

ClientHost::ClientHost(const ClientOptions& options, Window* window)
    : m_Options(options), m_Window(window), m_Device(DeviceInfo::Read()),
      m_DeviceId(PlatformHelper::GetDeviceUDID()) {
    LogUtil::SetHost(this);
    GameSetting::SetHost(this);
}

// Both are given up before the object goes, or they would keep a pointer to a dead host.
ClientHost::~ClientHost() {
    GameSetting::SetHost(nullptr);
    LogUtil::SetHost(nullptr);
}

bool ClientHost::IsEnableLogOnConsole() {
    return BuildConfig::IsEnableLogOnConsole() || m_Options.isLogOnConsole;
}
bool ClientHost::IsOpenSyncLog() {
    return GlobalConfig::IsOpenSyncLog();
}
bool ClientHost::IsServerEnableLog() {
    return ServerConfigData::IsServerEnableLog;
}
// The statistics get the error in either case; only the base class's report depends on the
// console.
void ClientHost::ReportError(const std::string& text) {
    if (!IsEnableLogOnConsole()) // which shows it anyway
        LogHost::ReportError(text);
    StatisticalManager::ErrorLog(text);
}
uint32_t ClientHost::CurProcessTurnId() {
    return LockstepView::Get().CurProcessTurnId();
}
std::string ClientHost::PersistentDataPath() {
    return FileHelper::Roots().persistentDataPath;
}

// Remembers the width as the measure for SetResolution, so it has to be called before that.
int32_t ClientHost::ScreenWidth() {
    return m_FirstWidth = Screen::Width();
}
int32_t ClientHost::ScreenHeight() {
    return Screen::Height();
}
// Headless, the wish is replaced by 0.
void ClientHost::SetTargetFrameRate(int32_t framesPerSecond) {
    Engine::SetTargetFrameRate(m_Options.isHeadless ? 0 : framesPerSecond);
}
// Level 0 and below gives 0.8, any higher level 1.
void ClientHost::SetQualityLevel(int32_t level) {
    constexpr float SIMPLE = 0.8f;
    SceneRenderer::SetWorldPart(level > 0 ? 1 : SIMPLE);
}
void ClientHost::KeepScreenAwake() {
    if (m_Window)
        m_Window->KeepScreenAwake();
}
// The window takes a share and not pixels: a width of 960 after a first width of 1280 gives 0.75.
// The height isn't needed for that.
void ClientHost::SetResolution(int32_t width, int32_t /*height*/) {
    if (m_Window)
        m_Window->SetResolution(float(width) / float(m_FirstWidth));
}
// As long as the player hasn't chosen one, the game speaks his machine's: Chinese, or else English.
void ClientHost::SetLanguage(int32_t systemLanguage) {
    constexpr int32_t ENGLISH = 10;
    const std::string machine = Platform::Instance().Language();
    const int32_t first = machine.starts_with("zh") ? systemLanguage : ENGLISH;
    // 0 means that nothing is chosen. Then "zh-TW" gives systemLanguage and "de" gives 10; a
    // stored choice wins over both.
    const int32_t chosen = UserPreferenceData::Language();
    TextHelper::SetCurLanguage(chosen ? chosen : first);
}

bool ClientHost::IsOpenHighFrames() {
    return UserPreferenceData::IsOpenHighFrames();
}
bool ClientHost::IsOpenFantasticQuality() {
    return UserPreferenceData::IsOpenFantasticQuality();
}
void ClientHost::SetOpenFantasticQuality(bool isOpen) {
    UserPreferenceData::SetIsOpenFantasticQuality(isOpen);
}

void ClientHost::SendRequestUseItem(int32_t itemId, int32_t itemCount) {
    LobbyMsgSender::SendRequestUseItemMessage(itemId, itemCount);
}

void ClientHost::SetMusicOn(bool isOn) {
    if (isOn)
        SoundManager::Instance().BGMGoesOn();
    else
        SoundManager::Instance().BGMPause();
}
// The scene's own sounds are switched separately from the sound manager's, so both have to be
// told.
void ClientHost::SetSoundEffectsOn(bool isOn) {
    SoundManager::Instance().SetEnableSFX(isOn);
    SceneShowManager::Instance().SetSceneSoundEffect(isOn);
}

} // namespace client
