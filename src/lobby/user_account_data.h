#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <string>

#include "core/my_action.h"

namespace client {

struct UpdateUrlData {
    std::string ForceUpdateAppUrl; // of a whole new application
    std::string HotUpdateResUrl;   // below it lie the resources
};

struct ServerUrlData {
    std::string Name;
    std::string Ip;
    int32_t Port = 0;
};

struct NoticeInfoData {
    std::string Title;
    std::string Text;
    std::string Date;
};

// The account that is signed in, and how it came there. Main thread only, as all here.
class UserAccountData {
public:
    enum class ConnnectType : int32_t { NONE = 0, TEST = 1, SDK = 2 };

    // What the launch found out; it outlasts signing out.
    static inline std::optional<UpdateUrlData> CurUpdateUrlData;
    static inline std::optional<ServerUrlData> CurServerUrlData;
    static inline bool IsLaunch = false;
    static inline bool IsNeedReLaunch = false; // a newer version is there
    static inline std::optional<NoticeInfoData> NoticeInfo = NoticeInfoData();
    static std::string NoticeTitle() { return NoticeInfo ? NoticeInfo->Title : ""; }
    static std::string NoticeText() { return NoticeInfo ? NoticeInfo->Text : ""; }
    static std::string NoticeDate() { return NoticeInfo ? NoticeInfo->Date : ""; }

    static bool IsLogin() { return s_Account.isLogin; }
    static void SetIsLogin(bool isLogin);
    static bool IsNeedRegister() { return s_Account.isNeedRegister; } // it has no role yet
    static void SetIsNeedRegister(bool isNeeded) { s_Account.isNeedRegister = isNeeded; }

    // Both are kept as the device's last account.
    static void SetTestData(const std::string& accountId);
    static void SetAccountInfo(const std::string& accountId);
    static const std::string& UserAccountID() { return s_Account.id; }
    static const std::string& UserName() { return s_Account.name; }
    static void SetAccountName(const std::string& name) { s_Account.name = name; }
    static bool UserIsBoy() { return s_Account.isBoy; }
    static void SetUserGender(bool isBoy) { s_Account.isBoy = isBoy; }

    // Of a social login.
    static const std::string& SdkOID() { return s_Account.sdkOID; }
    static void SetSdkAccount(const std::string& openId, const std::string& accessToken);
    static const std::string& SDKName() { return s_Account.sdkName; }
    static void SetSDKName(const std::string& name) { s_Account.sdkName = name; }
    static const std::string& SocialIconUrl() { return s_Account.socialIconUrl; }
    static const std::string& SocialBigIconUrl() { return s_Account.socialBigIconUrl; }
    static void SetSocialIcons(const std::string& url, const std::string& bigUrl);
    static const std::string& ValidateInfo() { return s_Account.validateInfo; } // a secret; never log it
    static void SetValidateInfo(const std::string& info) { s_Account.validateInfo = info; }
    static const std::string& TestAccount() { return s_Account.testAccount; }
    static void SetTestAccount(const std::string& account) { s_Account.testAccount = account; }

    static void CleanUp();

private:
    struct Account {
        bool isLogin = false;
        bool isNeedRegister = false;
        bool isBoy = false;
        std::string sdkOID, sdkAccessToken; // the token is a secret; never log it
        std::string id, name, sdkName, socialIconUrl, socialBigIconUrl, validateInfo, testAccount;
        ConnnectType connectType = ConnnectType::NONE;
    };
    static Account s_Account;
};

// What the lobby server asks of its clients.
struct ServerConfigData {
    static inline bool IsServerEnableLog = false; // battles write their synchronisation log
    static inline bool IsUpLoadSyncLog = false;
    static void CleanUp() { IsServerEnableLog = IsUpLoadSyncLog = false; }
};

struct ScrollNotice {
    std::string Notice;
    int32_t LoopTimes = 0;
};

// Notices that wait to scroll over the screen.
class ScrollNoticeManager {
public:
    static ScrollNoticeManager& Instance();

    MyAction<> OnAddScrollNotice; // of the one panel that shows them

    void AddScrollNotice(const std::string& text, int32_t loopTimes);
    std::optional<ScrollNotice> GetScrollNotice(); // takes the oldest
    int32_t GetScrollNoticeCount() const { return static_cast<int32_t>(m_NoticeQueue.size()); }

private:
    std::deque<ScrollNotice> m_NoticeQueue;
};

} // namespace client
