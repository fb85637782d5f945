/*
 * Gathers free functions and static methods from many managers into one script class, so that
 * scripts needn't know which manager answers. Many functions here are thin: they fetch a singleton
 * and forward the call. Others add a rule, such as which login types are on offer, when a purchase
 * also counts as one for real money, or when a voice setting goes out to the running battle.
 * ExposeDevice puts them into one table and registers it.
 */
#include "app/exposed/expose_application.h"
#include "app/platform/ads_manager.h"
#include "app/platform/platform_helper.h"
#include "app/platform/platform_listener.h"
#include "app/platform/statistical_manager.h"
#include "app/procedure/procedure_state_login.h"
#include "app/procedure/scene_manager.h"
#include "battle/flow/lockstep/lockstep_sender.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_buy_box.h"
#include "config/tables/tab_new_tribe.h"
#include "config/tables/table_manager.h"
#include "config/version_config.h"
#include "core/build_config.h"
#include "lobby/user_account_data.h"
#include "lobby/user_game_data.h"
#include "lobby/user_preference_data.h"
#include "net/lobby/lobby_network_system.h"
#include "script/expose.h"
#include "show/voice/voice_manager.h"
#include "sound/sound_manager.h"
#include "tools/debug_console.h"
#include "ui/toolkit/ui_picture.h"

// What scripts may ask of the device, its services and the way to the servers.
namespace client {

namespace {

// Compared with a tribe's first price type and with a box's BuyType, to tell purchases for money
// from the rest.
constexpr int32_t REAL_MONEY = 3; // as tables number what a price is paid in

// Makes a function without arguments out of a constant, since the script table holds functions and
// not values. Always<1> returns an int, Always<true> a bool.
template <auto Value>
auto Always() {
    return Value;
}

// ---- version, scene and device

std::string GetGameVersionString() {
    return VersionConfig::GetGameVersionString(true);
}
uint32_t GetGameVersionNum() {
    return VersionConfig::GetGameVersionNum(true);
}
bool IsLaunch() {
    return UserAccountData::IsLaunch;
}
int32_t GetRunningSceneId() {
    return SceneManager::Instance().GetRunningScene();
}
int32_t GetLobbyLatency() {
    return static_cast<int32_t>(LobbyNetworkSystem::Instance().AverageRoundtripTime());
}

using NetworkState = PlatformHelper::NetworkState;
// An unknown state counts as broken too, so scripts see a working network only when the device
// names one.
bool NetworkIsBroken() {
    const NetworkState state = PlatformHelper::GetDeviceNetworkState();
    return state == NetworkState::NOTCONNECT || state == NetworkState::STATE_UNKNOWN;
}
bool IsShowWifi() {
    return PlatformHelper::GetDeviceNetworkState() == NetworkState::STATE_WIFI;
}

// ---- signing in

bool IsClientValid(int32_t loginType) {
    // The number comes from a script and may be none of the enum's; the default case below takes
    // care of that.
    const auto type = static_cast<LoginType>(loginType);
    const bool isByAccount = GlobalConfig::CanShowAccountLogin();
    switch (type) {
    case LoginType::DIRECT:
    case LoginType::TEST:
        return true;
    case LoginType::GOOGLEPLUS:
        return !isByAccount;
    case LoginType::WE_CHAT:
    case LoginType::QQ:
    case LoginType::FACEBOOK:
        // The platform is asked only when the account login is hidden. With FACEBOOK and
        // CanShowAccountLogin() true, the answer is false without a look at the platform.
        return !isByAccount && PlatformListener::IsClientValid(PlatformListener::PlatformOf(type));
    default:
        return false;
    }
}
// The type has to be set before DoLogin, which takes no argument. It comes from the stored
// preferences, so this repeats the player's last way of signing in.
void LoginLast() {
    ProcedureState_Login::SetLoginType(static_cast<LoginType>(UserPreferenceData::LastLoginType()));
    ProcedureState_Login::DoLogin();
}
void LoginTest() {
    ProcedureState_Login::SetLoginType(LoginType::TEST);
    ProcedureState_Login::DoLogin();
}
// Without a platform object there is no authorisation to cancel, and the call does nothing.
void LogoutSDK() {
    if (PlatformListener* platform = PlatformListener::Instance())
        platform->CancelAuthorize();
}

// ---- sharing, adverts and reports

using ShareResult = const PlatformListener::ShareResult&;
// Without a platform object nothing is shared and onShareOver isn't called from here, so a script
// shouldn't wait for it without end.
void ShareScreenshot(int32_t titleId, int32_t contentId, int32_t shareType, ShareResult onShareOver) {
    if (PlatformListener* platform = PlatformListener::Instance())
        platform->ShareScreenshot(titleId, contentId, shareType, onShareOver);
}
void ShareTexture(const UITexture* textureComponent, int32_t titleId, int32_t contentId, int32_t shareType,
                  ShareResult onShareOver) {
    PlatformListener* platform = PlatformListener::Instance();
    // A script may pass a component that is null or has no texture yet. The order matters:
    // MainTexture() can only be asked once the component is known to exist.
    if (platform && textureComponent && textureComponent->MainTexture())
        platform->ShareTexture(textureComponent->MainTexture().get(), titleId, contentId, shareType,
                               onShareOver);
}
void ShowAds() {
    AdsManager::Instance().ShowAd();
}

StatisticalManager& Statistics() {
    return StatisticalManager::Instance();
}
// Reports a tribe the player has got, and once more as a purchase if it was bought for real money.
// With isBuy true, price type 3 and price 30, both GetNewTribe and BuyTribe are called, the latter
// with 30; with price type 2, or with isBuy false, only the first. Just the first of the tribe's
// prices is looked at.
void CountGetNewTribe(int32_t tribeId, bool isBuy) {
    const Tab_NewTribe* tribe = TableManager::GetNewTribeByID(tribeId, 0);
    // An id that the table doesn't have is left out of the statistics.
    if (!tribe)
        return;
    Statistics().GetNewTribe(tribeId, isBuy, tribe->m_PriceType[0], tribe->m_Price[0]);
    if (isBuy && tribe->m_PriceType[0] == REAL_MONEY)
        Statistics().BuyTribe(tribeId, tribe->m_Price[0]);
}
// The same two steps for boxes: each known box goes to BuyBox, and one with BuyType 3 to BuyItem
// as well. There is no isBuy here, as a box reported here counts as bought.
void CountBuyBox(int32_t itemId, int32_t count) {
    const Tab_BuyBox* box = TableManager::GetBuyBoxByID(itemId, 0);
    if (!box)
        return;
    Statistics().BuyBox(itemId, count, box->BuyType, box->BuyNumber);
    // BuyItem takes its id as text and gets the table's BoxId, not the itemId that the row was
    // found by. The amount is BoxNumber from the row too, whereas count goes to BuyBox alone.
    if (box->BuyType == REAL_MONEY)
        Statistics().BuyItem(std::to_string(box->BoxId), box->BoxNumber, box->BuyNumber);
}
void CountLevelUpCard(int32_t cardId, int32_t cardLevel) {
    Statistics().LevelUpCard(cardId, cardLevel);
}
void CountMakeCard(int32_t cardId, int32_t count) {
    Statistics().MakeCard(cardId, count);
}
void CountStartBattle(int32_t battleId) {
    Statistics().StartBattle(battleId);
}
void CountFaildBattle(int32_t battleId) {
    Statistics().FaildBattle(battleId);
}
void CountFinishedBattle(int32_t battleId) {
    Statistics().FinishedBattle(battleId);
}

// ---- sound and voices

VoiceManager& Voice() {
    return VoiceManager::Instance();
}
void PlaySceneBgMusic() {
    SoundManager::Instance().PlaySceneMusic();
}
bool SpeakerIsOpen() {
    return Voice().IsSpeakerOpen();
}
bool MicIsOpen() {
    return Voice().IsMicOpen();
}
void ClickSpeaker() {
    Voice().OnChangeSpeaker();
}
void ClickMic() {
    Voice().OnChangeMic();
}
void SetSpeakerVolumePercent(float percent) {
    Voice().SetSpeakerVolume(percent);
}
void SetMicVolumePercent(float percent) {
    Voice().SetMicVolume(percent);
}
// The choice is stored in any case. Only during a battle is it sent through the lockstep as well;
// elsewhere the preference is all that changes.
void SetVoicePublicChannel(bool isOpen) {
    UserPreferenceData::SetIsOpenPublicChannel(isOpen);
    if (SceneManager::Instance().IsOnBattleScene())
        LockstepSender::SetVoicePublicChannel(isOpen);
}

// ---- for developers

// Plenty of everything, and the mails that go with it. The lobby server decides about that.
void Send99() {
    DebugConsole& console = DebugConsole::Instance();
    // Without a password for these commands none of them is sent.
    if (console.GMPassword().empty())
        return;
    // Three commands, one for each item, such as "+ 2 1000000".
    for (const char* item : {"2", "3", "4"})
        console.Execute(std::string("+ ") + item + " 1000000");
    // The mails are addressed by the player's Guid: for Guid 42 the first command is "@ 42 29",
    // the last "@ 42 33".
    const std::string user = std::to_string(UserGameData::Instance().Guid);
    for (const char* mail : {"29", "30", "31", "32", "33"})
        console.Execute("@ " + user + " " + mail);
}

// Turns a data member of the player's data into a function for the script table. The member is a
// template argument, so each instance is a plain function with an address of its own, and the
// value is read anew at every call.
template <auto Member>
int32_t OfPlayer() {
    return UserGameData::Instance().*Member;
}

} // namespace

void ExposeDevice() {
    // An empty type that only gives the table a class to belong to; the functions in it are free
    // or static and need no object.
    struct C {};
    using A = UserAccountData;
    using G = GlobalConfig;
    using P = PlatformHelper;
    // The strings are the names that scripts call, and some differ from the C++ function behind
    // them: SubscriptionGame leads to UserClickLike, GetBattery to GetDeviceBatteryLevel.
    // SCRIPT_DELEGATE names the callback type that the two sharing functions take.
    static constexpr ScriptMember members[] = {
        SCRIPT_CALL(C, "GetGameVersionString", &GetGameVersionString),
        SCRIPT_CALL(C, "GetGameVersionNum", &GetGameVersionNum),
        SCRIPT_CALL(C, "GetDefinitionType", &Always<1>),
        SCRIPT_CALL(C, "IsEnableLog", &BuildConfig::IsEnableLogOnConsole),
        SCRIPT_CALL(C, "IsMobile", &Always<true>),
        SCRIPT_CALL(C, "IsChineseLanguage", &Always<true>),
        SCRIPT_CALL(C, "IsEnglishLanguage", &Always<false>),
        SCRIPT_CALL(C, "IsLaunch", &IsLaunch),
        SCRIPT_CALL(C, "IsLogin", &A::IsLogin),
        SCRIPT_CALL(C, "GetRunningSceneId", &GetRunningSceneId),
        SCRIPT_CALL(C, "GetLobbyLatency", &GetLobbyLatency),
        SCRIPT_CALL(C, "NetworkIsBroken", &NetworkIsBroken),
        SCRIPT_CALL(C, "IsShowWifi", &IsShowWifi),
        SCRIPT_CALL(C, "GetBattery", &P::GetDeviceBatteryLevel),
        SCRIPT_CALL(C, "IsBatteryCharging", &Always<false>),
        SCRIPT_CALL(C, "GetLatencyGreen", &G::LatencyGreen),
        SCRIPT_CALL(C, "GetLatencyYellow", &G::LatencyYellow),
        SCRIPT_CALL(C, "GetBatteryLow", &G::BatteryLow),
        SCRIPT_CALL(C, "GetBatteryRed", &G::BatteryRed),
        SCRIPT_CALL(C, "GetBatteryYellow", &G::BatteryYellow),
        SCRIPT_CALL(C, "IsClientValid", &IsClientValid),
        SCRIPT_CALL(C, "LastLoginType", &UserPreferenceData::LastLoginType),
        SCRIPT_CALL(C, "LoginLast", &LoginLast),
        SCRIPT_CALL(C, "SetTestAccount", &A::SetTestAccount),
        SCRIPT_CALL(C, "LoginTest", &LoginTest),
        SCRIPT_CALL(C, "LogoutSDK", &LogoutSDK),
        SCRIPT_CALL(C, "GetSDKName", &A::SDKName),
        SCRIPT_CALL(C, "ShareScreenshot", &ShareScreenshot),
        SCRIPT_CALL(C, "ShareTexture", &ShareTexture),
        SCRIPT_DELEGATE(ShareResult),
        SCRIPT_CALL(C, "SubscriptionGame", &P::UserClickLike),
        SCRIPT_CALL(C, "ShowAds", &ShowAds),
        SCRIPT_CALL(C, "GetUserTodaySeeAdCount", &OfPlayer<&UserGameData::TodaySeeAdCount>),
        SCRIPT_CALL(C, "GetSeeAdMaxCount", &OfPlayer<&UserGameData::SeeAdMaxCount>),
        SCRIPT_CALL(C, "GetAdRewardDiamond", &OfPlayer<&UserGameData::AdRewardDiamond>),
        SCRIPT_CALL(C, "CountGetNewTribe", &CountGetNewTribe),
        SCRIPT_CALL(C, "CountLevelUpCard", &CountLevelUpCard),
        SCRIPT_CALL(C, "CountMakeCard", &CountMakeCard),
        SCRIPT_CALL(C, "CountStartBattle", &CountStartBattle),
        SCRIPT_CALL(C, "CountFaildBattle", &CountFaildBattle),
        SCRIPT_CALL(C, "CountFinishedBattle", &CountFinishedBattle),
        SCRIPT_CALL(C, "CountBuyBox", &CountBuyBox),
        SCRIPT_CALL(C, "PlaySceneBgMusic", &PlaySceneBgMusic),
        SCRIPT_CALL(C, "SpeakerIsOpen", &SpeakerIsOpen),
        SCRIPT_CALL(C, "MicIsOpen", &MicIsOpen),
        SCRIPT_CALL(C, "ClickSpeaker", &ClickSpeaker),
        SCRIPT_CALL(C, "ClickMic", &ClickMic),
        SCRIPT_CALL(C, "SetSpeakerVolumePercent", &SetSpeakerVolumePercent),
        SCRIPT_CALL(C, "SetMicVolumePercent", &SetMicVolumePercent),
        SCRIPT_CALL(C, "SetVoicePublicChannel", &SetVoicePublicChannel),
        SCRIPT_CALL(C, "Send99", &Send99),
    };
    Expose<C>("Game.Lua.LuaDataUtil", members);
}

} // namespace client
