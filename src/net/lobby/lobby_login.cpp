// How the client signs in to the lobby, and what the player hears when the connection can't be made or kept.

#include "config/rows/text_id.h"
#include "config/text/text_helper.h"
#include "core/define/device_type.h"
#include "core/log_util.h"
#include "core/ombrevin/log_system.h"
#include "core/ombrevin/time_utility.h"
#include "lobby/user_account_data.h"
#include "lobby/user_preference_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/lobby/lobby_network_system.h"
#include "net/net_work_manager.h"

namespace client {

using namespace ClientLobbyCSharpMessage;
using Ombrevin::TimeUtility;

namespace {

// A battle and its result go on without the lobby, which comes back in silence.
bool IsLobbyShown() {
    return NetWorkManager::Instance().IsCurReconnectLobbyShowType() && !NetHost::Instance().IsOnBattleScene();
}

// Who isn't signed in yet stays where he is, a newcomer with what he has written.
bool StaysThere(int32_t text) {
    return (text == TextId::CONNECT_FAILED || text == TextId::VERSIONS_DIFFER) && !UserAccountData::IsLogin();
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
    if (result == ConnectServerResult::Success) {
        m_Line.OnAccepted(TimeUtility::GetLocalMilliseconds());
        return RequestLogin();
    }
    Ombrevin::LogSystem::Info("auth failed!");
    m_Line.OnRefused(result == ConnectServerResult::VersionNotFit ? TextId::VERSIONS_DIFFER : 0,
                     TimeUtility::GetLocalMilliseconds());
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

void LobbyNetworkSystem::HandleLoginFailed() {
    const bool hasToLeave = UserAccountData::IsLogin() || NetHost::Instance().IsOnLobbyScene();
    m_Line.OnRefused(hasToLeave ? TextId::SIGN_IN_AGAIN : TextId::CONNECT_FAILED,
                     TimeUtility::GetLocalMilliseconds());
}

void LobbyNetworkSystem::OnOtherDeviceLogin() {
    m_Outbox.OnOtherDevice();
    m_Line.OnReplaced(TimeUtility::GetLocalMilliseconds());
    FollowLine();
}

void LobbyNetworkSystem::CheckLine(int64_t now) {
    if (m_Line.DropIfOver(now, IsLobbyShown(), m_Outbox.AskedAt())) {
        LogUtil::DebugLog("the line to the lobby server is given up");
        FollowLine();
    }
    ShowText();
}

void LobbyNetworkSystem::ShowText() {
    const int32_t ifLost = UserAccountData::IsLogin() ? TextId::SIGN_IN_AGAIN : TextId::CONNECT_FAILED;
    const int32_t text = m_Line.Text(TimeUtility::GetLocalMilliseconds(), IsLobbyShown(), ifLost);
    if (text == m_Text)
        return;
    NetWorkManager::Instance().StopInsisting(NetWorkType::TYPE_LOBBY);
    m_Text = text;
    // What a newcomer said of himself goes out again over a new line, and the answer closes the tip.
    const bool isBeingHeard = IsAnswerDue() && !UserAccountData::IsLogin();
    if (const int32_t tip = isBeingHeard ? TextId::CONNECTING : m_Line.IsWanted() ? text : 0; tip != 0)
        return NetHost::Instance().ShowTips(TextHelper::GetStrDicByID(tip));
    NetHost::Instance().CloseTips();
    if (text != 0)
        NetWorkManager::Instance().Insist(
            NetWorkType::TYPE_LOBBY, text,
            StaysThere(text) ? MyAction<>() : [] { NetHost::Instance().Logout(); });
}

// Whose battle shows goes on without the lobby: he need not sign in anew meanwhile.
void LobbyNetworkSystem::ResetReconnectInfo() {
    if (m_Line.IsWanted())
        m_Text = 0;
    if (m_Line.Now() == LobbyLine::State::GIVEN_UP && !IsLobbyShown())
        ResumeNetClient();
}

} // namespace client
