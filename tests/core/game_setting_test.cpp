/*
 * Runs GameSetting against a made-up device and checks the level, frame rate and resolution it
 * picks. GameSetting holds its state in statics and reaches the device through the host, so
 * SetHost must come before Init. Switching the quality goes through the host as well, which calls
 * back into GameSetting to apply it.
 */
#include "core/game_setting.h"

#include <gtest/gtest.h>

namespace client {
namespace {

struct Device : GameSettingHost {
    int32_t width = 1920, height = 1080, frequency = 2048, memory = 8192;
    bool isFantastic = false, isHighFrames = false;
    int32_t frameRate = 0, quality = -1, language = 0, resolutionWidth = 0, resolutionHeight = 0;

    // Reports the resolution once one is set, as a real screen would; 0 means none was set. A
    // calculation that started from the reported size would therefore shrink it again on each run.
    int32_t ScreenWidth() override { return resolutionWidth ? resolutionWidth : width; }
    int32_t ScreenHeight() override { return resolutionHeight ? resolutionHeight : height; }
    int32_t ProcessorFrequency() override { return frequency; }
    int32_t SystemMemorySize() override { return memory; }
    void SetTargetFrameRate(int32_t rate) override { frameRate = rate; }
    void SetQualityLevel(int32_t level) override { quality = level; }
    void KeepScreenAwake() override {}
    void DisablePortraitRotation() override {}
    void SetResolution(int32_t w, int32_t h) override { resolutionWidth = w, resolutionHeight = h; }
    void SetLanguage(int32_t systemLanguage) override { language = systemLanguage; }
    void UpdateSceneSetting() override {}
    bool IsOpenHighFrames() override { return isHighFrames; }
    bool IsOpenFantasticQuality() override { return isFantastic; }
    // The new value must be stored before the call, because the update reads it back through
    // IsOpenFantasticQuality.
    void SetOpenFantasticQuality(bool isOpen) override {
        isFantastic = isOpen;
        GameSetting::UpdateGameQuatitySetting();
    }
};

TEST(GameSetting, ChoosesLevelAndResolution) {
    using Level = GameSetting::DeviceLevel;
    struct Case {
        int32_t frequency, memory, width, height;
        Level level;
        int32_t lowWidth, lowHeight; // with high quality switched off
    };
    // The rows stand on the limits: a frequency of 1500 or a memory of 4095 is low, and above 2048
    // the level is high if the memory reaches 4096. The smaller resolution depends on more than
    // the screen: 1920 stays whole on the low and middle devices but becomes 1728 on the high one.
    const Case cases[] = {{1500, 8192, 1920, 1080, Level::LEVEL_LOW, 1920, 1080},
                          {1501, 4096, 1920, 1080, Level::LEVEL_MIDDLE, 1920, 1080},
                          {1501, 4095, 2560, 1440, Level::LEVEL_LOW, 2248, 1264},
                          {2048, 8192, 2560, 1440, Level::LEVEL_MIDDLE, 2248, 1264},
                          {2049, 4096, 1920, 1080, Level::LEVEL_HIGH, 1728, 972}};
    for (const Case& c : cases) {
        Device device;
        device.frequency = c.frequency, device.memory = c.memory, device.width = c.width,
        device.height = c.height;
        GameSetting::SetHost(&device);
        GameSetting::Init();
        GameSetting::Init(); // the resolution set by the first does not feed back
        EXPECT_EQ(GameSetting::Level(), c.level);
        EXPECT_EQ(device.isFantastic, c.level == Level::LEVEL_HIGH);
        EXPECT_EQ(device.frameRate, 30);
        EXPECT_EQ(device.language, 40);
        device.SetOpenFantasticQuality(false);
        EXPECT_EQ(device.quality, 0);
        EXPECT_EQ(device.resolutionWidth, c.lowWidth);
        EXPECT_EQ(device.resolutionHeight, c.lowHeight);
        device.SetOpenFantasticQuality(true);
        EXPECT_EQ(device.resolutionWidth, c.width);
        // Setting the field calls nothing, so the frame rate changes only with the update below.
        device.isHighFrames = true;
        GameSetting::UpdateGameFrameSetting();
        EXPECT_EQ(device.frameRate, 60);
    }
    EXPECT_TRUE(GameSetting::IsLimitLogicSpeed); // the weak devices set it, and nothing takes it back
    // The last device went out of scope with the loop, so the static host must not keep pointing
    // to it.
    GameSetting::SetHost(nullptr);
}

} // namespace
} // namespace client
