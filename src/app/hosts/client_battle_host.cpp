/*
 * Answers a running battle's questions and requests with the application's clock, camera, voice
 * and statistics. Most calls go straight to a singleton; settling a battle and calling later hold
 * the logic. Settling falls back to the online base class when the player is signed in.
 */
#include "app/hosts/client_battle_host.h"

#include "app/battle/battle_report.h"
#include "app/platform/statistical_manager.h"
#include "app/procedure/procedure_state_scene_exit.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "core/clock.h"
#include "engine/scene/coroutine_helper.h"
#include "event/event_define.h"
#include "lobby/user_account_data.h"
#include "show/camera/camera_controller.h"
#include "show/scene/scene_show_manager.h"
#include "show/voice/voice_manager.h"

namespace client {

namespace {

// The action is taken by value, so the coroutine keeps its own copy. CallLater gets only a
// reference, which may be gone when the seconds are over.
Routine Later(float seconds, MyAction<> action) {
    co_await Seconds(seconds);
    action();
}

} // namespace

float ClientBattleHost::DeltaTime() const {
    return Clock::DeltaTime();
}
float ClientBattleHost::RealtimeSinceStartup() const {
    return Clock::RealtimeSinceStartup();
}
// There may be no camera, or a camera that follows nobody; both give 0.
uint64_t ClientBattleHost::FocusPlayerGuid() const {
    const CameraController* camera = SceneShowManager::Instance().GetCameraController();
    const Obj_Tribe* watched = camera ? camera->FocusPlayer() : nullptr;
    return watched ? watched->Guid() : 0;
}
void ClientBattleHost::LookNextTeamMember() {
    SceneShowManager::Instance().LookNextTeamMember();
}
void ClientBattleHost::CountBattleOver(int32_t rank, int32_t battleType, uint32_t battleTime) {
    StatisticalManager::Instance().BattleOver(rank, battleType, battleTime);
}
// Without a lobby server there is nobody to settle it: the player sees what this device has counted. Who only
// watched has a look around, and is back at the fire.
void ClientBattleHost::SendRequestBattleSettlement(int32_t battleMode, bool isCombatOver) {
    constexpr float LOOK_AROUND = 10; // seconds
    // Signed in, the server settles it. Otherwise a report with a player opens the result panel,
    // and one without leaves the scene after 10 seconds.
    if (UserAccountData::IsLogin())
        OnlineBattleHost::SendRequestBattleSettlement(battleMode, isCombatOver);
    else if (BattleReport::HasPlayer())
        GameEventDispatch::DispatchEventToLWithLuaTabName("BattleResult", "Show");
    else
        ProcedureState_SceneExit::LeaveLater(LOOK_AROUND);
}
void ClientBattleHost::JoinVoiceRoom(const std::string& name) {
    VoiceManager::Instance().JoinRoom(name);
}
void ClientBattleHost::SetVoiceMemberGuid(int32_t memberId, uint64_t guid) {
    VoiceManager::Instance().SetVoiceMemberGuid(memberId, guid);
}
// Being in a room isn't enough: with the speaker closed, voice counts as off.
bool ClientBattleHost::IsVoiceOn() const {
    const VoiceManager& voice = VoiceManager::Instance();
    return voice.IsInRoom() && voice.IsSpeakerOpen();
}
int32_t ClientBattleHost::GetVoiceMember(uint64_t guid) const {
    return VoiceManager::Instance().GetVoiceMember(guid);
}
// Returns at once; the action runs later from the coroutine, so it mustn't rely on the caller's
// locals.
void ClientBattleHost::CallLater(float seconds, const MyAction<>& action) {
    CoroutineHelper::StartCoroutine(Later(seconds, action));
}

} // namespace client
