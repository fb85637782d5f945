#pragma once

#include <cstdint>

namespace client {

// What the device settings read and change: the device, its screen, the player's stored choices, and the
// parts of the client that follow a choice.
class GameSettingHost {
public:
    virtual ~GameSettingHost() = default;
    virtual int32_t ScreenWidth() = 0;
    virtual int32_t ScreenHeight() = 0;
    virtual int32_t ProcessorFrequency() = 0; // MHz
    virtual int32_t SystemMemorySize() = 0;   // MB
    virtual void SetTargetFrameRate(int32_t framesPerSecond) = 0;
    virtual void SetQualityLevel(int32_t level) = 0;
    virtual void KeepScreenAwake() = 0;
    virtual void DisablePortraitRotation() = 0;
    virtual void SetResolution(int32_t width, int32_t height) = 0;
    virtual void SetLanguage(int32_t systemLanguage) = 0;
    virtual void UpdateSceneSetting() = 0;
    virtual bool IsOpenHighFrames() = 0;
    virtual bool IsOpenFantasticQuality() = 0;
    // Stores the choice and applies it at once, through UpdateGameQuatitySetting.
    virtual void SetOpenFantasticQuality(bool isOpen) = 0;
};

// How hard the device may be driven, decided once at start, and the player's display choices.
class GameSetting {
public:
    enum class DeviceLevel : int32_t {
        LEVEL_LOW = 0,
        LEVEL_MIDDLE_LOW = 1,
        LEVEL_MIDDLE = 2,
        LEVEL_MIDDLE_HIGH = 3,
        LEVEL_HIGH = 4
    };

    static bool IsLimitLogicSpeed; // the battle then runs at most 50 turns in a frame instead of 100
    static bool IsEnableCameraBg;  // whether the interface root keeps its background camera
    static float ElapsedLimitTime; // seconds of a frame that the show queue and its like may have used up
    // For that: each frame does all that waits for it, so equal seeds go alike, however busy the machine is.
    static constexpr float NO_LIMIT = 1000;

    static void SetHost(GameSettingHost* host);
    static void Init();
    static void InitDeviceLevel();
    static void UpdateGameFrameSetting();
    static void UpdateGameQuatitySetting();
    static void UpdateSceneSetting();
    static DeviceLevel Level() { return s_InitDeviceLevel; }

private:
    static void UpdateScreenSetting(bool isHighQuality);
    static void UpdateResoutionSetting(float fPercentParam);
    static void UpdateLimitLogicSetting();
    static void UpdateLanguageSetting();

    static bool s_IsFirstInit;
    static float s_InitScreenWidth, s_InitScreenHeight;
    static DeviceLevel s_InitDeviceLevel;
    static float s_ScreenParam; // scale of the resolution while high quality is off
};

} // namespace client
