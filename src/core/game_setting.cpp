/*
 * Sorts the device into a level by processor and memory, then passes frame rate, quality,
 * resolution and language to the host. Init's order matters: InitDeviceLevel leaves the level and
 * the screen scale in static fields for the later steps, and may switch high quality on before the
 * quality step reads it. The host is used without a null check, so SetHost comes first.
 */
#include "core/game_setting.h"

#include "core/define/device_type.h"

namespace client {

namespace {

constexpr float c_AndroidMaxWidthResoution = 2248;
constexpr int32_t CHINESE_SIMPLIFIED = 40;

GameSettingHost* s_SettingHost = nullptr;

} // namespace

bool GameSetting::IsLimitLogicSpeed = false;
bool GameSetting::IsEnableCameraBg = false;
float GameSetting::ElapsedLimitTime = 1.0f / 30;
bool GameSetting::s_IsFirstInit = true;
float GameSetting::s_InitScreenWidth = 1334;
float GameSetting::s_InitScreenHeight = 750;
GameSetting::DeviceLevel GameSetting::s_InitDeviceLevel = DeviceLevel::LEVEL_HIGH;
float GameSetting::s_ScreenParam = 1;

// Only the pointer is kept, so the host must outlive its use here. The next Init takes the screen
// size afresh from the new host.
void GameSetting::SetHost(GameSettingHost* host) {
    s_SettingHost = host;
    s_IsFirstInit = true;
}

void GameSetting::Init() {
    // Only the first size counts, so that the resolutions set below never feed back into it.
    if (s_IsFirstInit) {
        s_IsFirstInit = false;
        s_InitScreenWidth = static_cast<float>(s_SettingHost->ScreenWidth());
        s_InitScreenHeight = static_cast<float>(s_SettingHost->ScreenHeight());
    }
    InitDeviceLevel();
    UpdateGameFrameSetting();
    UpdateGameQuatitySetting();
    UpdateLimitLogicSetting();
    UpdateLanguageSetting();
}

// Either a slow processor or little memory makes a device low. A frequency of 1800 gives the
// middle level with memory of 6144, but the low one with 3072; the high level needs more than 2048
// and enough memory.
void GameSetting::InitDeviceLevel() {
    int32_t frequency = s_SettingHost->ProcessorFrequency();
    bool isLow = frequency < 1501 || s_SettingHost->SystemMemorySize() < 4096;
    if (isLow || frequency <= 2048) {
        s_InitDeviceLevel = isLow ? DeviceLevel::LEVEL_LOW : DeviceLevel::LEVEL_MIDDLE;
        // Limits the width and keeps the proportions: a screen 2560 wide gets about 0.88, while
        // one of 2248 or less stays at 1.
        s_ScreenParam = s_InitScreenWidth > c_AndroidMaxWidthResoution
                            ? c_AndroidMaxWidthResoution / s_InitScreenWidth
                            : 1;
    } else {
        s_InitDeviceLevel = DeviceLevel::LEVEL_HIGH;
        // Takes effect only while high quality is off, since high quality uses the full size.
        s_ScreenParam = 0.9f;
    }
    // A strong device starts with high quality, whatever was chosen before.
    if (s_InitDeviceLevel >= DeviceLevel::LEVEL_MIDDLE_HIGH)
        s_SettingHost->SetOpenFantasticQuality(true);
}

void GameSetting::UpdateGameFrameSetting() {
    s_SettingHost->SetTargetFrameRate(static_cast<int32_t>(
        s_SettingHost->IsOpenHighFrames() ? GameTargetFrame::FRAME_60 : GameTargetFrame::FRAME_30));
}

// Reads the choice from the host each time, so it can run again by itself once that choice has
// changed.
void GameSetting::UpdateGameQuatitySetting() {
    bool isHighQuality = s_SettingHost->IsOpenFantasticQuality();
    s_SettingHost->SetQualityLevel(isHighQuality ? 1 : 0);
    UpdateScreenSetting(isHighQuality);
}

void GameSetting::UpdateSceneSetting() {
    s_SettingHost->UpdateSceneSetting();
}

void GameSetting::UpdateScreenSetting(bool isHighQuality) {
    s_SettingHost->KeepScreenAwake();
    s_SettingHost->DisablePortraitRotation();
    UpdateResoutionSetting(isHighQuality ? 1 : s_ScreenParam);
}

// The casts drop the fraction: a width of 1334 at 0.9 gives 1200.
void GameSetting::UpdateResoutionSetting(float fPercentParam) {
    s_SettingHost->SetResolution(static_cast<int32_t>(s_InitScreenWidth * fPercentParam),
                                 static_cast<int32_t>(s_InitScreenHeight * fPercentParam));
}

// Only switches the limit on; for a higher level the flag stays as it was.
void GameSetting::UpdateLimitLogicSetting() {
    if (s_InitDeviceLevel == DeviceLevel::LEVEL_LOW)
        IsLimitLogicSpeed = true;
}

void GameSetting::UpdateLanguageSetting() {
    s_SettingHost->SetLanguage(CHINESE_SIMPLIFIED);
}

} // namespace client
