// How the client signs in to the lobby, and what the player hears when the connection can't be made or kept.

#include "config/rows/text_id.h"
#include "config/text/text_helper.h"
#include "core/define/device_type.h"
#include "core/log_util.h"
#include "core/ombrevin/log_system.h"
#include "lobby/user_account_data.h"
#include "lobby/user_preference_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/lobby/lobby_network_system.h"
#include "net/net_work_manager.h"

namespace client {

using namespace ClientLobbyCSharpMessage;

namespace {

// A battle and its result go on without the lobby, which comes back in silence.
bool IsLobbyShown() {
    return NetWorkManager::Instance().IsCurReconnectLobbyShowType() && !NetHost::Instance().IsOnBattleScene();
}

void InsistOnLogout(int32_t text) {
    NetWorkManager::Instance().Insist(NetWorkType::TYPE_LOBBY, text, [] { NetHost::Instance().Logout(); });
}

} // namespace

void LobbyNetworkSystem::SetIdentity(uint64_t guid, uint32_t authKey) {
    m_Guid = guid;
    m_AuthKey = authKey;
}

void LobbyNetworkSystem::SetLoginType(LoginType loginType) {
    LogUtil::DebugLog("login type change from {0} to {1}", m_LoginType, loginType);
    m_LoginType = loginType;
}

void LobbyNetworkSystem::InternalShakeHands() {
    Msg_ShakeHands message;
    message.AuthKey = m_AuthKey;
    message.Version = NetHost::Instance().GetGameVersionString();
    Send(message);
}

void LobbyNetworkSystem::OnShakeHandsRet(ConnectServerResult result) {
    m_Watch.OnShakeHandsRet();
    if (result == ConnectServerResult::Success) {
        m_CanSendMessage = m_IsConnected;
        m_ReconnectShowAcclerCount = 0;
    } else {
        Ombrevin::LogSystem::Info("auth failed!");
        m_IsRefused = true;
    }
    OnConnectServer(result);
}

// A client that was refused keeps the silent connection, but one that had signed in gives it up in the lobby.
void LobbyNetworkSystem::OnConnectServer(ConnectServerResult result) {
    if (result == ConnectServerResult::Success)
        return RequestLogin();
    if (UserAccountData::IsLogin() || !IsLobbyShown())
        return;
    m_SignInEnd = 0;
    NetHost::Instance().CloseTips();
    const int32_t text =
        result == ConnectServerResult::VersionNotFit ? TextId::VERSIONS_DIFFER : TextId::CONNECT_FAILED;
    if (UserAccountData::IsNeedRegister()) // he has left the sign-in behind
        InsistOnLogout(text);
    else
        NetHost::Instance().OpenOKBox(text, TextId::NOTICE, {});
}

void LobbyNetworkSystem::RequestLogin() {
    constexpr auto CHANNEL = static_cast<int32_t>(MediaChannelType::Release);
    NetHost& host = NetHost::Instance();
    const std::string account =
        m_LoginType == LoginType::TEST ? UserAccountData::TestAccount() : host.GetUniqueAccount(m_LoginType);
    if (m_LoginType == LoginType::DIRECT || m_LoginType == LoginType::TEST)
        UserPreferenceData::SetLastLoginType(static_cast<int32_t>(LoginType::DIRECT));
    if (m_LoginType == LoginType::SDK)
        LobbyMsgSender::SendUserLogin(account, UserAccountData::ValidateInfo(), host.GetGameVersionNum(),
                                      host.GetDeviceUDID(), host.GetDeviceType(), "", CHANNEL, host.GetIp());
    else
        LobbyMsgSender::SendUserDirectLogin(account, host.GetGameVersionNum(), host.GetDeviceUDID(),
                                            host.GetDeviceType(), CHANNEL, host.GetIp());
    LogUtil::DebugLog("request login, type {0}", m_LoginType); // accounts are no business of a log
}

void LobbyNetworkSystem::CheckConnection(int64_t now) {
    const bool isOfUse = m_IsConnected && !(m_IsRefused && UserAccountData::IsLogin());
    if (m_IsWaitStart)
        return;
    if (now < m_RenewalEnd) // or until the player has signed in
        return ShowRenewal(now);
    if (isOfUse)
        return;
    if (!UserAccountData::IsLogin()) {
        if (m_IsConnectFailed) {
            PauseNetClient();
            OnConnectServer(ConnectServerResult::UnknownError);
        }
        return;
    }
    if (m_ReconnectShowAcclerCount == 0 || (now >= m_ReconnectShowAcclerTime + c_WaitDisconnectTimeout &&
                                            m_ReconnectShowAcclerCount <= c_MaxReconnectionCount)) {
        ++m_ReconnectShowAcclerCount;
        m_ReconnectShowAcclerTime = now;
        OnDisconnectServer();
    }
}

// Mostly it takes a moment only.
void LobbyNetworkSystem::ShowRenewal(int64_t now) {
    if (!m_IsRenewalTold && now >= m_RenewalStart + c_WaitDisconnectTimeout && IsLobbyShown()) {
        m_IsRenewalTold = true;
        NetHost::Instance().ShowTips(TextHelper::GetStrDicByID(TextId::CONNECTION_LOST_RECONNECTING));
    }
}

// What is lost during a battle is given up once the battle is left.
void LobbyNetworkSystem::OnDisconnectServer() {
    if (!IsLobbyShown())
        return;
    if (m_ReconnectShowAcclerCount <= c_MaxReconnectionCount) {
        NetHost::Instance().ShowTips(TextHelper::GetStrDicByID(TextId::CONNECTION_LOST_RECONNECTING));
        return;
    }
    PauseNetClient();
    m_IsGivenUp = true;
    NetHost::Instance().CloseTips();
    InsistOnLogout(TextId::SIGN_IN_AGAIN);
}

void LobbyNetworkSystem::OnBattleShown() {
    if (!m_IsGivenUp)
        return;
    NetHost::Instance().CloseBox();
    ResumeNetClient();
}

void LobbyNetworkSystem::ResetReconnectInfo() {
    m_ReconnectShowAcclerTime = 0;
    m_ReconnectShowAcclerCount = 0;
}

void LobbyNetworkSystem::HandleLoginFailed() {
    m_SignInEnd = 0;
    NetHost::Instance().CloseTips();
    if (!IsLobbyShown())
        return;
    if (NetHost::Instance().IsOnLobbyScene())
        InsistOnLogout(TextId::SIGN_IN_AGAIN);
    else
        NetHost::Instance().OpenOKBox(TextId::CONNECT_FAILED, TextId::NOTICE, {});
}

} // namespace client
