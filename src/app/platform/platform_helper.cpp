/*
 * Passes the client's requests on to Platform and turns its answers into the client's own terms.
 * It also makes the ID and the account by which this device signs in, and starts the login that
 * belongs to a login type. ID and account are kept in Preferences and depend on each other:
 * GetDeviceUDID makes both for a newcomer, and DeviceAccount adds the account where only an ID was
 * kept.
 */
#include "app/platform/platform_helper.h"

#include "app/platform/ads_manager.h"
#include "app/platform/platform.h"
#include "app/platform/statistical_manager.h"
#include "app/procedure/procedure_state_login.h"
#include "core/text.h"
#include "event/show_actions.h"
#include "files/file_helper.h"
#include "files/preferences.h"
#include "lobby/user_account_data.h"
#include "lobby/user_preference_data.h"
#include "net/net_work_manager.h"

#include <random>

namespace client {

namespace {

constexpr const char *KEY_DEVICE_ID = "keyDeviceId", *KEY_ACCOUNT = "keyAccount";
constexpr const char* PACKAGE = "/assets"; // wherever the game lies

std::string MakeId() {
    std::random_device random;
    // Two draws of eight hex digits each make sixteen. None of them is a "/", which GetDeviceUDID
    // relies on to find the end of the ID.
    return Text::Format("{0:X8}{1:X8}", random(), random());
}

} // namespace

void PlatformHelper::AppStart() {
    AdsManager::Instance().Init();
    StatisticalManager::Instance().Start();
    Platform::Instance().CallService("appStart");
}

// Made at random once, so that it tells nothing of the device or its owner.
std::string PlatformHelper::GetDeviceUDID() {
    const std::string id = Preferences::GetString(KEY_DEVICE_ID);
    if (!id.empty())
        return id;
    // The ID is cut from the account that KeepFirst returns, not from the fresh one, so the two
    // agree even if an account was there already. For example, "0123456789ABCDEF/assets" gives the
    // ID "0123456789ABCDEF".
    const std::string account = Preferences::KeepFirst(KEY_ACCOUNT, MakeId() + PACKAGE);
    return Preferences::KeepFirst(KEY_DEVICE_ID, account.substr(0, account.find('/')));
}

// Who signed in before accounts were kept has one that ends in the folder where the game lay then.
static std::string DeviceAccount() {
    const std::string id = PlatformHelper::GetDeviceUDID(); // which makes a newcomer's account
    // Read only after the ID was asked for, because that call may just have stored the account.
    const std::string account = Preferences::GetString(KEY_ACCOUNT);
    if (!account.empty())
        return account;
    const std::string last = UserPreferenceData::LastAccount();
    // Comes into play when there is an ID but no account. The last account is taken over if it
    // begins with this ID, so the player keeps it although the game's folder may have changed;
    // otherwise one is built from the ID and the present folder.
    return Preferences::KeepFirst(KEY_ACCOUNT,
                                  last.starts_with(id) ? last : id + FileHelper::StreamingAssetsPath());
}

std::string PlatformHelper::GetUniqueAccount(LoginType loginType) {
    switch (loginType) {
    case LoginType::WE_CHAT:
    case LoginType::QQ:
    case LoginType::FACEBOOK:
    case LoginType::GOOGLEPLUS:
        // The type's number in front keeps apart two players who have the same ID at different
        // services.
        return std::to_string(static_cast<int32_t>(loginType)) + "_" + UserAccountData::SdkOID();
    default:
        return DeviceAccount();
    }
}

bool PlatformHelper::IsAccountKept() {
    // Called for its effect: it makes the account if there is none, so that the next line asks
    // about one that exists.
    DeviceAccount();
    return Preferences::IsKept(KEY_ACCOUNT);
}

std::string PlatformHelper::GetIp() {
    return Platform::Instance().LocalAddress();
}

PlatformHelper::NetworkState PlatformHelper::GetDeviceNetworkState() {
    const std::string answer = Platform::Instance().CallService("getNetworkType");
    // Platform's own CallService answers with an empty text, so without a maker's service the
    // state comes from the reachability. That can't tell the carriers' kinds apart, hence
    // STATE_UNKNOWN for them.
    if (answer.empty()) // nobody there knows more than the system
        return !IsDeviceInternetReachable() ? NetworkState::NOTCONNECT
               : IsDeviceWifiReachable()    ? NetworkState::STATE_WIFI
                                            : NetworkState::STATE_UNKNOWN;
    // A cast to NetworkState would be wrong here: the service's 2 means 3G, where the enum has 4G,
    // and its 3 means 2G, where the enum has 3G.
    switch (Text::ToInt32(answer)) {
    case -1:
    case 0:
        return NetworkState::NOTCONNECT;
    case 1:
        return NetworkState::STATE_WIFI;
    case 2:
        return NetworkState::STATE_3G;
    case 3:
        return NetworkState::STATE_2G;
    default:
        return NetworkState::STATE_UNKNOWN;
    }
}

int32_t PlatformHelper::GetDeviceBatteryLevel() {
    // The cast cuts off the fraction: a level of 0.509 gives 50.
    return static_cast<int32_t>(Platform::Instance().BatteryLevel() * 100);
}

bool PlatformHelper::IsDeviceInternetReachable() {
    return Platform::Instance().InternetReachability() != Platform::Reachability::NONE;
}

bool PlatformHelper::IsDeviceWifiReachable() {
    return Platform::Instance().InternetReachability() == Platform::Reachability::LOCAL_NETWORK;
}

void PlatformHelper::ShowLoginPanel() {
    Platform::Instance().CallService("doLogin");
    QueueShow(Show::UiShow{"LoginPanel"});
}

void PlatformHelper::UserLogin(LoginType loginType, bool autoEnterLobby) {
    NetWorkManager& net = NetWorkManager::Instance();
    // Set for every type, also for those that the switch below starts nothing for.
    net.SetLoginType(loginType);
    switch (loginType) {
    case LoginType::DIRECT:
        // The direct login has no use for autoEnterLobby; only the social ones pass it on.
        return ProcedureState_Login::DoLogin();
    case LoginType::WE_CHAT:
        return net.WeChatLogin(autoEnterLobby);
    case LoginType::QQ:
        return net.QQLogin(autoEnterLobby);
    case LoginType::FACEBOOK:
        return net.FacebookLogin(autoEnterLobby);
    case LoginType::GOOGLEPLUS:
        return net.GooglePlusLogin(autoEnterLobby);
    default:
        return;
    }
}

void PlatformHelper::UserLogout() {
    Platform::Instance().CallService("doLogout");
}
void PlatformHelper::UserClickLike() {
    Platform::Instance().CallService("doClickLike");
}
void PlatformHelper::Notification(const std::string& news) {
    Platform::Instance().CallService("notification", news);
}

} // namespace client
