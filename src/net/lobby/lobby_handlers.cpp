// What follows the lobby server's messages about the account, the role, battles, notices and chat.

#include "net/lobby/lobby_handlers.h"

#include "battle/flow/combat_util.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/text/text_helper.h"
#include "core/log_util.h"
#include "core/ombrevin/time_utility.h"
#include "event/event_define.h"
#include "event/show_actions.h"
#include "event/tell_scripts.h"
#include "lobby/statistics_host.h"
#include "lobby/user_account_data.h"
#include "lobby/user_game_data.h"
#include "lobby/user_preference_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/lobby/lobby_network_system.h"
#include "net/net_work_manager.h"
#include "net/room/room_network_system.h"
#include "script/byte_buffer.h"

namespace client {

using namespace ClientLobbyCSharpMessage;

namespace {

constexpr int32_t ROLE_CREATION = 1001; // a milestone for the analytics

// Both ways into a role meet here: an account that already has one, and a newcomer whose role has
// just been made. The answer comes to OnRoleEnterResult.
void EnterRole(uint64_t guid) {
    LobbyMsgSender::SendRoleEnter(guid, UserAccountData::SocialIconUrl(),
                                  UserAccountData::SocialBigIconUrl());
}

void OnPong(const Msg_Pong& msg) {
    LobbyNetworkSystem::Instance().OnPong(Ombrevin::TimeUtility::GetLocalMilliseconds(), msg.SendPingTime);
}

void OnShakeHandsRet(const Msg_ShakeHandsRet& msg) {
    LobbyNetworkSystem::Instance().OnShakeHandsRet(static_cast<ConnectServerResult>(msg.Result));
}

// A good answer parts the ways: with a role it is entered at once, without one nicknames are asked
// for, and OnProvidedNickNames opens the registration.
void OnRequestLoginResult(const Msg_Lobby2Client_RequestLoginResult& msg) {
    // Example: result 0, no roles, but IsLogin still true from before. That counts as a failure,
    // so a player in the midst of his game isn't sent to registration.
    const bool isForgotten = msg.Roles.empty() && UserAccountData::IsLogin(); // he would have to begin anew
    if (msg.ResultCode != 0 || isForgotten) {
        LogUtil::ErrorLog("RequestLogin failed  resultMsg.ResultCode {0}", msg.ResultCode);
        return LobbyNetworkSystem::Instance().HandleLoginFailed();
    }
    if (msg.Roles.empty()) {
        LobbyMsgSender::SendProvidedNickNames();
        // Begun here and finished in OnCreateRoleResult under the same number, so the milestone
        // spans the whole registration.
        StatisticsHost::Instance().StartBattle(ROLE_CREATION);
    } else {
        // Only the first role counts, however many the account has.
        EnterRole(msg.Roles[0].Guid);
        StatisticsHost::Instance().ProfileSignIn(msg.Roles[0].Name);
    }
    // Reached by newcomers and known players alike; a failed login returns earlier and leaves the
    // account's data as they were.
    UserAccountData::SetAccountInfo(msg.Account);
}

// A newcomer is asked who he is.
void OnProvidedNickNames(const Msg_Lobby2Client_ResponseProvidedNickNames& msg) {
    QueueShow(Show::UiClose{"LoginPanel"});
    QueueShow(Show::UiShow{"RegisterPanel"});
    TellScripts(CLEventDefine::UI_RegisterPanel_SetProvidedNickNameList,
                {ValueList(msg.NickNames.begin(), msg.NickNames.end())});
    UserAccountData::SetIsNeedRegister(true);
    // The line counts as signed in though there is no role yet, since he may take his time to
    // write a name. UserAccountData::IsLogin is set only later, in OnResponseConfig.
    LobbyNetworkSystem::Instance().OnSignedIn();
}

void OnCreateRoleResult(const Msg_Lobby2Client_CreateRoleResult& msg) {
    if (msg.ResultCode != 0) {
        constexpr int32_t REFUSALS[] = {TextId::NAME_TAKEN, TextId::NAME_FORBIDDEN, TextId::NAME_LENGTH,
                                        TextId::NO_NEW_PLAYERS};
        // Codes 1 to 4 pick a text: 2 gives REFUSALS[1], the forbidden name. Any other code gives
        // -1 as the id and never reads beyond the array.
        const bool isKnown = msg.ResultCode >= 1 && msg.ResultCode <= 4;
        NetHost::Instance().CloseTips();
        TellScripts(CLEventDefine::UI_RegisterPanel_CreatRoleResultInfo,
                    {TextHelper::GetStrDicByID(isKnown ? REFUSALS[msg.ResultCode - 1] : -1)});
        // After a refusal no role is entered and the milestone stays open, so he can send another
        // name from the same panel.
        return;
    }
    EnterRole(msg.Guid);
    // OnRoleEnterResult writes the first of these two again from the lobby's answer, but not the
    // second.
    UserPreferenceData::SetIsOpenNewPlayerGuide(false);
    UserPreferenceData::SetIsOpenNewPlayerMatchGuid(false);
    StatisticsHost& statistics = StatisticsHost::Instance();
    statistics.ProfileSignIn(msg.RoleName);
    statistics.SetUserLevel(1);
    statistics.FinishedBattle(ROLE_CREATION);
}

// Takes over what the lobby knows of the role, then asks for the configuration. The player isn't
// logged in until OnResponseConfig has that answer.
void OnRoleEnterResult(const Msg_Lobby2Client_RoleEnterResult& msg) {
    if (msg.ResultCode != 0) {
        LogUtil::ErrorLog("the lobby refused the role, result {0}", msg.ResultCode);
        return LobbyNetworkSystem::Instance().HandleLoginFailed();
    }
    // The key is kept because InternalShakeHands sends it with the next handshake, when a lost
    // line is made anew.
    LobbyNetworkSystem::Instance().SetIdentity(msg.Guid, msg.AuthKey);
    UserAccountData::SetAccountName(msg.RoleName);
    UserAccountData::SetUserGender(msg.IsBoy);
    // Cleared before it is filled, or entries of an earlier role or connection could stay among
    // the new ones. A reconnection comes through here too.
    UserGameData::Instance().CleanUp();
    UserGameData::Instance().InitGameData(msg);
    NetHost::Instance().OnAdsReconnect();
    UserPreferenceData::SetIsOpenNewPlayerGuide(msg.IsCompleteNewPlayerGuide);
    // Asked last: its answer may change the scene, and the role's data have to be in place by
    // then.
    LobbyMsgSender::SendRequsetConfigInfo();
}

// Its end may not have reached the lobby; this device remembers it and tells it again.
bool HasHadLesson() {
    // A reference, so that setting it below marks the lesson in UserGameData itself and a second
    // call sends nothing.
    bool& isKnown = UserGameData::Instance().IsFinishedCombatGuide;
    if (!isKnown &&
        UserPreferenceData::GetNewPlayerGuideFinishFlag(std::string(CCEventDefine::GSE_GuideCombatGuide))) {
        LobbyMsgSender::SendFinishedCombatGuide();
        isKnown = true;
    }
    return isKnown;
}

// The last step of signing in. After a reconnection the player stays where he is.
void OnResponseConfig(const Msg_Lobby2Client_ResponseConfig& msg) {
    // Read before SetIsLogin below, or each first sign-in would pass for a reconnection.
    const bool wasLoggedIn = UserAccountData::IsLogin();
    if (!wasLoggedIn) // else there may be one of his battle's
        NetHost::Instance().CloseTips();
    UserAccountData::SetIsLogin(true);
    LobbyNetworkSystem::Instance().OnSignedIn();
    ServerConfigData::IsServerEnableLog = msg.IsServerEnableLog;
    ServerConfigData::IsUpLoadSyncLog = msg.IsUpLoadSyncLog;
    GameEventDispatch::DispatchEventToL("SignedIn", Args()); // at once, or the lobby might show before it
    // A reconnection ends here, without a change of scene or the guide; the rest is for a first
    // sign-in.
    if (wasLoggedIn)
        return NetWorkManager::Instance().CheckBattle(); // this server may have begun anew, without it
    // The order matters: HasHadLesson may send a message, and with the guide switched off it isn't
    // even called.
    if (!GlobalConfig::IsOpenCombatGuide() || HasHadLesson())
        NetHost::Instance().ChangeToLobbyScene();
    else
        GameEventDispatch::DispatchEventToCGuide(CCEventDefine::GSE_GuideCombatGuide, Value());
}

// One answer serves two questions. Away from the lobby scene it tells whether the battle still
// exists; on it, whether there is a battle to go back to.
void OnResponseRoomInfo(const Msg_Lobby2Client_ResponseRoomInfo& msg) {
    if (!NetHost::Instance().IsOnLobbyScene())
        return NetWorkManager::Instance().OnBattleChecked(msg.HasRoom);
    if (!msg.HasRoom) {
        NetWorkManager::Instance().TryGetActivityNotice(NetHost::Instance().GetActivityInfoUrl());
    } else {
        CombatUtil::SetIsNeedOnLine(true);
        // A room connection that exists is left alone: a second one is never begun over it, and
        // the case is only logged.
        if (RoomNetworkSystem::Instance().IsConnected())
            LogUtil::ErrorLog("ResponseRoomInfo_Handler RoomNetwork is already connected!");
        else
            NetWorkManager::Instance().StartConnectBattleServer(msg.Ip, msg.Port, msg.AuthKey);
    }
    // Every path on the lobby scene ends here, with a battle or without. The early return above
    // leaves the tips alone.
    NetHost::Instance().CloseTips();
}

void OnQuitBattleResult(const Msg_Lobby2Client_RequestQuitBattleResult&) {
    NetWorkManager::Instance().OnQuitBattleResult();
}

void OnCombatResult(const Msg_Lobby2Client_ResponseCombatResult& msg) {
    using Type = Msg_Lobby2Client_ResponseCombatResult::ResultType;
    // This has to stand before the requests are ended below, since it asks whether one is still
    // running.
    if (msg.Type == Type::EXCEPTION && LobbyMsgSender::IsBattleEndRequested()) // else another battle may run
        NetWorkManager::Instance().QuitBattle();
    // UNDONE leaves the requests going; every other result ends them.
    if (msg.Type != Type::UNDONE)
        LobbyMsgSender::EndBattleEndRequests();
    // Pairs of a battle count and its milestone. The count has to match exactly: the 5th battle
    // reports 1004, the 6th nothing.
    constexpr std::pair<int32_t, int32_t> MILESTONES[] = {{1, 1003}, {5, 1004}, {10, 1005}};
    for (const auto& [battles, level] : MILESTONES)
        if (msg.BattleCount == battles) {
            // Begun and finished at once, as this milestone is a moment and not a span like
            // ROLE_CREATION.
            StatisticsHost::Instance().StartBattle(level);
            StatisticsHost::Instance().FinishedBattle(level);
        }
}

// Both connections are dealt with: the lobby's line passes to REPLACED, where none is wanted, and
// the battle's client is paused.
void OnOtherDeviceLogin(const Msg_Lobby2Client_OtherDeviceLogin&) {
    LobbyNetworkSystem::Instance().OnOtherDeviceLogin();
    NetWorkManager::Instance().PauseBattleNetClient();
}

void OnQuitLobby(const Msg_Lobby2Client_QuitLobby&) {
    NetHost::Instance().OpenOKBox(TextId::REMOVED_FROM_LOBBY, TextId::DISCONNECTED, {});
}

void OnTooManyOperations(const Msg_Lobby2Client_TooManyOperations&) {
    NetHost::Instance().OpenOKBox(TextId::TOO_QUICK, TextId::NOTICE, {});
}

void OnNotice(const Msg_Lobby2Client_RequestNoticeMessageResult& msg) {
    // All three parts are needed; if one is empty, nothing is stored and no panel opens.
    if (msg.Title == "" || msg.Text == "" || msg.Date == "")
        return;
    UserGameData::Instance().SetNoticeMessage(WithLineBreaks(msg.Title), WithLineBreaks(msg.Text),
                                              WithLineBreaks(msg.Date));
    QueueShow(Show::UiShow{"NoticeMessagePanel"});
}

void OnScrollNotice(const Msg_Lobby2Client_ResponseScrollNotice& msg) {
    ScrollNoticeManager::Instance().AddScrollNotice(msg.NoticeMsg, msg.LoopTimes);
}

void OnChatMsg(const Msg_Lobby2Client_ReceiveChatMsg& msg) {
    LobbyNetworkSystem::Instance().GiveSignOfLife(); // or the next connection would be told the same
    // The friends' messages are taken even if SendResult is false, for one message carries both
    // them and the fate of what the player sent.
    UserGameData::Instance().SetChatInfo(msg.FriendMsgs);
    if (msg.SendResult)
        return;
    UserGameData::Instance().OnRefused();
    TellScripts(CLEventDefine::GlobalControl_ShowMsgTipPanel, {TextId::NOT_SENT});
}

void OnWorldChatMsg(const Msg_Lobby2Client_ResponseWorldChatMsg& msg) {
    UserGameData::Instance().SetWorldMsg(msg.Result, msg.Msgs);
}

// The answer to SetPlayerIcon. Type and id go to the game data, the addresses to the account data,
// from where EnterRole sends them at the next sign-in.
void OnUpdateSocialIcon(const Msg_Lobby2Client_ResponseUpdateSocialIcon& msg) {
    UserGameData::Instance().IconType = msg.IconType;
    UserGameData::Instance().IconId = msg.IconId;
    UserAccountData::SetSocialIcons(msg.SocialIconUrl, msg.SocialBigIconUrl);
}

// Passed on undecoded, as an id and bytes: the scripts have to know the layout.
void OnLuaMessage(const Msg_Lobby2Client_LuaMessage& msg) {
    GameEventDispatch::DispatchEventToLWithLuaTabName("LuaNetwork", "ReceiveLobbyMessage", msg.Id,
                                                      ByteBuffer(msg.Msg));
}

} // namespace

std::string WithLineBreaks(std::string text) {
    // Example: a, backslash, n, b is found at 1; two characters become one, and the search goes on
    // at 2, behind the new break. A text without the mark comes back unchanged.
    for (size_t at = 0; (at = text.find("\\n", at)) != std::string::npos; ++at)
        text.replace(at, 2, "\n");
    return text;
}

// The handlers are local to this source, so one without a line here is never called. The function
// alone is given, and its parameter tells which message it takes.
void RegisterLobbyHandlers(MessageDispatch& dispatch) {
    dispatch.Register<&OnPong>();
    dispatch.Register<&OnShakeHandsRet>();
    dispatch.Register<&OnRequestLoginResult>();
    dispatch.Register<&OnProvidedNickNames>();
    dispatch.Register<&OnCreateRoleResult>();
    dispatch.Register<&OnRoleEnterResult>();
    dispatch.Register<&OnResponseConfig>();
    dispatch.Register<&OnResponseRoomInfo>();
    dispatch.Register<&OnQuitBattleResult>();
    dispatch.Register<&OnCombatResult>();
    dispatch.Register<&OnOtherDeviceLogin>();
    dispatch.Register<&OnQuitLobby>();
    dispatch.Register<&OnTooManyOperations>();
    dispatch.Register<&OnNotice>();
    dispatch.Register<&OnScrollNotice>();
    dispatch.Register<&OnChatMsg>();
    dispatch.Register<&OnWorldChatMsg>();
    dispatch.Register<&OnUpdateSocialIcon>();
    dispatch.Register<&OnLuaMessage>();
}

} // namespace client
