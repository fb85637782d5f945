/*
 * Passes what the connections ask of the application on to the code that does it: message boxes
 * and tips, scene changes, account and device data, signing in, voice and ads. It keeps no state
 * of its own, so an answer is read afresh from the singletons and static classes behind it. Three
 * calls add a decision: closing a box, telling whether a result is due, and authorizing through a
 * listener that may be absent.
 */
#include "app/hosts/client_net_host.h"

#include "app/battle/battle_report.h"
#include "app/platform/ads_manager.h"
#include "app/platform/platform_helper.h"
#include "app/platform/platform_listener.h"
#include "app/procedure/game_procedure.h"
#include "app/procedure/procedure_state_login.h"
#include "app/procedure/scene_manager.h"
#include "config/version_config.h"
#include "core/build_config.h"
#include "show/voice/voice_manager.h"
#include "ui/panels/connect_tip.h"
#include "ui/panels/message_box.h"

namespace client {

void ClientNetHost::ShowTips(const std::string& text) {
    ConnectTipLogic::ShowTips(text);
}
void ClientNetHost::CloseTips() {
    ConnectTipLogic::CloseTips();
}
void ClientNetHost::OpenOKBox(int32_t text, int32_t title, const MyAction<>& onOK) {
    CMessageBoxLogic::OpenOKBox(text, title, onOK);
}
// The cancel action is left empty, so the caller is called back on OK but not on Cancel.
void ClientNetHost::OpenOKCancelBox(int32_t text, int32_t title, const MyAction<>& onOK) {
    CMessageBoxLogic::OpenOKCancelBox(text, title, onOK, {});
}
// CMessageBoxLogic::CloseBox() names no box, so it would also take away the question whether to
// quit. While that is being asked, this does nothing.
void ClientNetHost::CloseBox() {
    if (!ProcedureState_Quit::IsAsked())
        CMessageBoxLogic::CloseBox();
}
bool ClientNetHost::IsBoxShown() const {
    return CMessageBoxLogic::IsShown();
}

bool ClientNetHost::IsOnLobbyScene() const {
    return SceneManager::Instance().IsOnLobbyScene();
}
bool ClientNetHost::IsOnBattleScene() const {
    return SceneManager::Instance().IsOnBattleScene();
}
// The scene comes first, so HasFallen() counts only during a battle; in the lobby the answer is
// false whatever the report says.
bool ClientNetHost::IsResultDue() const {
    return IsOnBattleScene() && BattleReport::HasFallen();
}
void ClientNetHost::EnableNextSceneActivation() {
    SceneManager::Instance().EnableNextSceneActivation();
}
void ClientNetHost::ChangeScene(int32_t sceneId) {
    GameProcedure::ChangeScene(sceneId);
}
void ClientNetHost::ChangeToLobbyScene() {
    GameProcedure::ChangeToLobbyScene();
}
void ClientNetHost::Logout() {
    GameProcedure::Logout();
}

std::string ClientNetHost::GetUniqueAccount(LoginType loginType) const {
    return PlatformHelper::GetUniqueAccount(loginType);
}
std::string ClientNetHost::GetDeviceUDID() const {
    return PlatformHelper::GetDeviceUDID();
}
std::string ClientNetHost::GetIp() const {
    return PlatformHelper::GetIp();
}
std::string ClientNetHost::GetGameVersionString() const {
    return VersionConfig::GetGameVersionString(false);
}
uint32_t ClientNetHost::GetGameVersionNum() const {
    return VersionConfig::GetGameVersionNum(false);
}
std::string ClientNetHost::GetActivityInfoUrl() const {
    return BuildConfig::GetActivityInfoUrl();
}
// Without a listener nothing is started, and the caller isn't told.
void ClientNetHost::Authorize(LoginType loginType, bool autoEnterLobby) {
    if (PlatformListener* listener = PlatformListener::Instance())
        listener->Authorize(PlatformListener::PlatformOf(loginType), autoEnterLobby);
}

void ClientNetHost::QuitVoiceRoom() {
    VoiceManager::Instance().QuitRoom();
}
void ClientNetHost::RemoveVoiceMemberGuid(int32_t memberId, uint64_t guid) {
    VoiceManager::Instance().RemoveVoiceMemberGuid(memberId, guid);
}

void ClientNetHost::OnAdsReconnect() {
    AdsManager::Instance().OnReconnect();
}
void ClientNetHost::HandleGetAdReward(bool isSuccess, int32_t diamonds, int32_t todaySeeAdCount) {
    AdsManager::Instance().HandleGetAdReward(isSuccess, diamonds, todaySeeAdCount);
}

} // namespace client
