#pragma once

#include "app/client_options.h"
#include "core/game_setting.h"
#include "core/log_util.h"
#include "engine/platform/device_info.h"
#include "lobby/lobby_host.h"

namespace client {

class Window;

// What the lower layers ask of the application: the device, the player's stored choices, where to log.
class ClientHost : public LogHost, public GameSettingHost, public LobbyHost {
public:
    // Without a window, what would change one has no effect.
    ClientHost(const ClientOptions& options, Window* window);
    ~ClientHost() override;

    bool IsEnableLogOnConsole() override;
    bool IsOpenSyncLog() override;
    bool IsServerEnableLog() override;
    void ReportError(const std::string& text) override;
    uint32_t CurProcessTurnId() override;
    std::string PersistentDataPath() override;
    std::string DeviceUDID() override { return m_DeviceId; }

    int32_t ScreenWidth() override;
    int32_t ScreenHeight() override;
    int32_t ProcessorFrequency() override { return m_Device.processorFrequency; }
    int32_t SystemMemorySize() override { return m_Device.systemMemorySize; }
    void SetTargetFrameRate(int32_t framesPerSecond) override;
    void SetQualityLevel(int32_t level) override;
    void KeepScreenAwake() override;
    void DisablePortraitRotation() override {} // a desktop's screen doesn't turn
    void SetResolution(int32_t width, int32_t height) override;
    void SetLanguage(int32_t systemLanguage) override;
    void UpdateSceneSetting() override {}
    bool IsOpenHighFrames() override;
    bool IsOpenFantasticQuality() override;
    void SetOpenFantasticQuality(bool isOpen) override;

    void SendRequestUseItem(int32_t itemId, int32_t itemCount) override;
    void SetMusicOn(bool isOn) override;
    void SetSoundEffectsOn(bool isOn) override;

private:
    const ClientOptions m_Options;
    Window* m_Window;
    int32_t m_FirstWidth = 0; // of the screen, by which settings count
    DeviceInfo m_Device;
    std::string m_DeviceId;
};

} // namespace client
