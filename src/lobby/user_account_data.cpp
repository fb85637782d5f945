/*
 * Holds the signed-in account in one static record and queues the texts that scroll over the
 * screen. The setters fill the record piece by piece, and CleanUp replaces it whole; the account
 * id is also written to the preferences.
 */
#include "lobby/user_account_data.h"

#include "lobby/user_preference_data.h"

namespace client {

UserAccountData::Account UserAccountData::s_Account;

void UserAccountData::SetIsLogin(bool isLogin) {
    s_Account.isLogin = isLogin;
    if (isLogin)
        s_Account.isNeedRegister = false;
}

void UserAccountData::SetTestData(const std::string& accountId) {
    // The other fields, such as the SDK ids and the login flag, stay as they are.
    s_Account.name.clear();
    s_Account.validateInfo.clear();
    s_Account.connectType = ConnnectType::TEST;
    SetAccountInfo(accountId);
}

void UserAccountData::SetAccountInfo(const std::string& accountId) {
    s_Account.id = accountId;
    UserPreferenceData::SetLastAccount(accountId);
}

void UserAccountData::SetSdkAccount(const std::string& openId, const std::string& accessToken) {
    s_Account.sdkOID = openId;
    s_Account.sdkAccessToken = accessToken;
}

void UserAccountData::SetSocialIcons(const std::string& url, const std::string& bigUrl) {
    s_Account.socialIconUrl = url;
    s_Account.socialBigIconUrl = bigUrl;
}

void UserAccountData::CleanUp() {
    s_Account = {};
    UserPreferenceData::SetLastAccount("");
}

ScrollNoticeManager& ScrollNoticeManager::Instance() {
    static ScrollNoticeManager s_Instance;
    return s_Instance;
}

void ScrollNoticeManager::AddScrollNotice(const std::string& text, int32_t loopTimes) {
    m_NoticeQueue.push_back({text, loopTimes});
    // Raised after the push, so a handler can take the notice at once with GetScrollNotice.
    OnAddScrollNotice();
}

std::optional<ScrollNotice> ScrollNoticeManager::GetScrollNotice() {
    if (m_NoticeQueue.empty())
        return std::nullopt;
    // Moved out first, because pop_front destroys the element that front refers to.
    ScrollNotice notice = std::move(m_NoticeQueue.front());
    m_NoticeQueue.pop_front();
    return notice;
}

} // namespace client
