/*
 * Passes the questions and wishes of the network code and of a battle on to the scene manager, the
 * game procedure, the clock and the coroutines. The hosts hold no state of their own.
 */
#include "app/client_net_host.h"

#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "core/clock.h"
#include "engine/scene/coroutine_helper.h"

namespace client {

bool ClientNetHost::IsOnLobbyScene() const {
    return SceneManager::Instance().IsOnLobbyScene();
}
bool ClientNetHost::IsOnBattleScene() const {
    return SceneManager::Instance().IsOnBattleScene();
}
void ClientNetHost::EnableNextSceneActivation() {
    SceneManager::Instance().EnableNextSceneActivation();
}
void ClientNetHost::ChangeToLobbyScene() {
    GameProcedure::ChangeToLobbyScene();
}

namespace {

// The action is taken by value, because the routine still needs it after CallLater's caller has
// gone on.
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
void ClientBattleHost::CallLater(float seconds, const MyAction<>& action) {
    CoroutineHelper::StartCoroutine(Later(seconds, action));
}

} // namespace client
