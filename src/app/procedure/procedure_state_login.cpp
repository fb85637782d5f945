/*
 * Brings the player to the lobby server and takes him back out, by signing out or by quitting.
 * Signing in goes through the platform first; DoLogin and OnRegister then share Connect, which
 * takes its address from the server kept in UserAccountData. Signing out pauses both net clients,
 * empties the user's data and ends in the lobby scene or in a new launch. Quitting is a question
 * in a message box, and the open box is itself the record that it was asked. The classes keep no
 * state of their own.
 */
#include "app/procedure/procedure_state_login.h"

#include "app/battle/battle_report.h"
#include "app/platform/platform_helper.h"
#include "app/platform/push_notification.h"
#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/text/text_helper.h"
#include "engine/engine.h"
#include "event/game_event_dispatch.h"
#include "files/preferences.h"
#include "lobby/user_account_data.h"
#include "lobby/user_game_data.h"
#include "lobby/user_preference_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/net_work_manager.h"
#include "ui/framework/ui_manager.h"
#include "ui/panels/message_box.h"
#include "ui/toolkit/ui_touch_camera.h"

namespace client {

namespace {

// Decides the icon of a new user. A type that is not listed counts as not social.
bool IsSocial(LoginType type) {
    return type == LoginType::WE_CHAT || type == LoginType::QQ || type == LoginType::FACEBOOK ||
           type == LoginType::GOOGLEPLUS;
}

void ShowConnecting() {
    NetHost::Instance().ShowTips(TextHelper::GetStrDicByID(TextId::CONNECTING));
}

} // namespace

// Only the platform's login begins here; the line to the lobby server is opened by Connect.
void ProcedureState_Login::Execute(Args paramArr) {
    PlatformHelper::UserLogin(static_cast<LoginType>(paramArr.Get<int32_t>(0)), paramArr.Get<bool>(1));
}

void ProcedureState_Login::SetLoginType(LoginType loginType) {
    NetWorkManager::Instance().SetLoginType(loginType);
}

// Where the account can't be remembered, the player is told why first, and Connect is handed to
// that box as its action instead of being called here.
void ProcedureState_Login::DoLogin() {
    if (PlatformHelper::IsAccountKept())
        return Connect();
    NetHost::Instance().OpenOKBox(Preferences::IsDiskFull() ? TextId::NO_ROOM_TO_REMEMBER
                                                            : TextId::NO_FOLDER_TO_REMEMBER,
                                  TextId::NOTICE, MyAction<>::Of<&ProcedureState_Login::Connect>());
}

// With no server chosen there is nothing to connect to: the player gets a message without an
// action, and the network is left alone.
void ProcedureState_Login::Connect() {
    const auto& server = UserAccountData::CurServerUrlData;
    if (!server)
        return NetHost::Instance().OpenOKBox(TextId::CONNECT_FAILED, TextId::NOTICE, {});
    NetWorkManager::Instance().StartConnectLoginServer(server->Ip, server->Port);
}

void ProcedureState_Register::Execute(Args paramArr) {
    OnRegister(paramArr[0].Get<std::string>(), paramArr[1].Get<bool>());
}

void ProcedureState_Register::OnRegister(const std::string& nickName, bool isBoy) {
    constexpr int32_t DEFAULT_ICON = 1, SOCIAL_ICON = 2;
    ShowConnecting();
    ProcedureState_Login::Connect(); // if the line was given up
    // Goes by the login type remembered in the preferences, since the caller passes only name and
    // sex.
    const bool isSocial = IsSocial(static_cast<LoginType>(UserPreferenceData::LastLoginType()));
    const int32_t defaultIcon =
        isBoy ? GlobalConfig::DefaultMaleIconId() : GlobalConfig::DefaultFamaleIconId();
    // A boy who came by QQ is sent with icon kind 2 and icon -1; one with a type that is not
    // social gets kind 1 and the default male icon. The social addresses go along in both cases.
    LobbyMsgSender::SendCreateUser(nickName, isBoy, isSocial ? SOCIAL_ICON : DEFAULT_ICON,
                                   isSocial ? -1 : defaultIcon, UserAccountData::SocialIconUrl(),
                                   UserAccountData::SocialBigIconUrl());
}

// Each scene is left and entered once: the lobby here, where it runs already, and else by the scenes' own
// reports.
void ProcedureState_Logout::OnLogout() {
    GameEventDispatch::DispatchEventToL("SignsOut", Args()); // at once: scripts still reach the lobby server
    // Read once and kept, so that leaving the lobby here and entering it again below go by the
    // same answer.
    const bool wasInLobby = SceneManager::Instance().IsOnLobbyScene();
    if (wasInLobby)
        GameProcedure::ExitScene({});
    NetWorkManager::Instance().PauseLobbyNetClient();
    NetWorkManager::Instance().PauseBattleNetClient();
    UserAccountData::CleanUp();
    ServerConfigData::CleanUp();
    UserGameData::Instance().CleanUp();
    PlatformHelper::UserLogout();
    PushNotification::CleanUpServerNotification();
    if (!wasInLobby)
        GameProcedure::ChangeScene(RunningScene::LOBBY);
    // Takes the wish for a new launch and clears it in one step, so that the next signing out does
    // not launch again. In the lobby the launch replaces EnterScene; from elsewhere it comes in
    // addition to the scene change above.
    if (std::exchange(UserAccountData::IsNeedReLaunch, false))
        GameProcedure::Launch({});
    else if (wasInLobby)
        GameProcedure::EnterScene({});
}

// The panel may exist and be hidden, so being found is not enough. Without a panel manager the
// answer is no.
static bool IsResultShown() {
    const UIManager* panels = UIManager::Instance();
    const Node* result = panels ? panels->GetUIObjByPath("BattleResultPanel") : nullptr;
    return result && result->IsActive();
}

// Asked once more, it takes its question back. Whoever has his result need not be asked.
void ProcedureState_Quit::Execute() {
    const SceneManager& scenes = SceneManager::Instance();
    const bool isInBattle =
        scenes.IsOnBattleScene() || scenes.IsOnLoadingScene(); // whose server may have gone
    if (isInBattle && IsResultShown())
        return GameProcedure::ChangeToLobbyScene();
    // Before IsLaunch is set, a notice is not answered here and the call goes on to the questions.
    if (UserAccountData::IsLaunch && CMessageBoxLogic::AnswerNotice())
        return; // it may be the only way out of a battle that is gone
    // The text also serves as the box's identity below. Outside a battle it is the quit question;
    // inside, it depends on whether the team can still win.
    const int32_t question = !isInBattle                  ? TextId::QUIT_QUESTION
                             : BattleReport::CanTeamWin() ? TextId::LEAVE_TEAM_QUESTION
                                                          : TextId::LEAVE_BATTLE_QUESTION;
    // The quit question is looked for as well, because it may have been opened before a battle
    // began. By then the question chosen above is one about leaving, and its id alone would not
    // find that box.
    if (CMessageBoxLogic::IsShown(question) || IsAsked())
        CMessageBoxLogic::CloseBox();
    else if (isInBattle)
        NetHost::Instance().OpenOKCancelBox(question, TextId::NOTICE,
                                            [] { NetWorkManager::Instance().QuitBattle(); });
    else if (UserAccountData::IsLaunch && !UITouchCamera::IsResting()) // who leaves a result may press twice
        Ask();
}

// Opens the box without looking for an open one. ProcedureState_SceneExit calls it too, to bring
// the question back after the panels of a scene were closed.
void ProcedureState_Quit::Ask() {
    NetHost::Instance().OpenOKCancelBox(TextId::QUIT_QUESTION, TextId::NOTICE,
                                        MyAction<>::Of<&ProcedureState_Quit::OnQuit>());
}

bool ProcedureState_Quit::IsAsked() {
    return CMessageBoxLogic::IsShown(TextId::QUIT_QUESTION);
}

// The notifications are handed over before the platform's logout, and the engine is told to quit
// last. OnLogout, in contrast, cleans the server's notifications up.
void ProcedureState_Quit::OnQuit() {
    PushNotification::NotificationMessageFromClient();
    PushNotification::NotificationMessageFromServer();
    PlatformHelper::UserLogout();
    Engine::Quit();
}

} // namespace client
