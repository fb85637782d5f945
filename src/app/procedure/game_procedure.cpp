/*
 * Passes requests to change the application's phase on to the procedure states. Calls into a state
 * go through Guarded, which logs an exception under the phase's own text and returns normally, so
 * callers can't tell from the call whether it worked. ForceUpdate and Update work without that
 * guard. Update is the one polled each frame, and it can lead to a logout.
 */
#include "app/procedure/game_procedure.h"

#include "app/game_manager.h"
#include "app/platform/platform.h"
#include "app/procedure/procedure_state_launch.h"
#include "app/procedure/procedure_state_login.h"
#include "app/procedure/procedure_state_scene_change.h"
#include "app/procedure/procedure_state_scene_enter.h"
#include "app/procedure/procedure_state_scene_exit.h"
#include "app/procedure/scene_manager.h"
#include "config/rows/text_id.h"
#include "core/clock.h"
#include "core/errors.h"
#include "core/log_util.h"
#include "engine/assets/resource_manager.h"
#include "engine/scene/scene_loader.h"
#include "lobby/user_account_data.h"
#include "net/net_host.h"

#include <algorithm>

namespace client {

namespace {

// The error text needs a {0} for the exception's text. Only what is thrown before the state
// returns is caught here; the launch, for example, goes on as a coroutine and handles its later
// errors itself.
template <typename F>
void Guarded(const char* errorText, F state) {
    try {
        state();
    } catch (...) {
        LogUtil::ErrorLog(errorText, CurrentErrorText());
    }
}

} // namespace

bool GameProcedure::CheckNeedStartUp() {
    return GameManager::gameManager() == nullptr;
}

void GameProcedure::StartUp(Args) {
    Guarded("startup error info: {0}", [] {
        // Does nothing in another scene or once a GameManager exists, so a second call can't
        // create a second one.
        if (SceneLoader::ActiveScene() == "Lobby" && CheckNeedStartUp())
            ResourceManager::InstantiateResource("Prefab/Logic/GameManager", false);
    });
}

void GameProcedure::Launch(Args paramArr) {
    Guarded("launch error info: {0}", [&] { ProcedureState_Launch::Execute(paramArr); });
}

void GameProcedure::ContinueLaunch() {
    // Has an effect only while the launch waits for the player's answer, so a repeated press is
    // harmless.
    Guarded("launch error info: {0}", &ProcedureState_Launch::Continue);
}

void GameProcedure::ForceUpdate() {
    // The address is there only after the launch has fetched the update list; without it nothing
    // opens.
    if (UserAccountData::CurUpdateUrlData)
        Platform::Instance().OpenUrl(UserAccountData::CurUpdateUrlData->ForceUpdateAppUrl);
}

void GameProcedure::Login(Args paramArr) {
    Guarded("login error info: {0}", [&] { ProcedureState_Login::Execute(paramArr); });
}

void GameProcedure::Register(Args paramArr) {
    Guarded("register error info: {0}", [&] { ProcedureState_Register::Execute(paramArr); });
}

void GameProcedure::Logout() {
    Guarded("logout error info: {0}", &ProcedureState_Logout::OnLogout);
}

void GameProcedure::Quit() {
    Guarded("quit error info: {0}", &ProcedureState_Quit::Execute);
}

void GameProcedure::Update() {
    // The order matters: until the launch is complete the flag isn't touched, so a request that
    // comes earlier waits. After that, exchange clears it at once, and the box opens once instead
    // of in every frame.
    if (!UserAccountData::IsLaunch || !std::exchange(UserAccountData::IsNeedReLaunch, false))
        return;
    if (SceneManager::Instance().IsOnLobbyScene())
        NetHost::Instance().OpenOKBox(TextId::OTHER_DEVICE, TextId::NOTICE,
                                      MyAction<>::Of<&GameProcedure::Logout>());
}

void GameProcedure::ChangeScene(Args paramArr) {
    Guarded("change scene error info: {0}", [&] { ProcedureState_SceneChange::Execute(paramArr); });
}

void GameProcedure::ChangeScene(int32_t sceneId) {
    // Wraps the id as a list of one argument, so both overloads take the same guarded path.
    const Value id[] = {Value(sceneId)};
    ChangeScene(Args(id));
}

void GameProcedure::ChangeToLobbyScene() {
    std::string callers = LogUtil::CallStack();
    // Keeps the whole call stack on one line of the log.
    std::ranges::replace(callers, '\n', '_');
    LogUtil::ErrorLog("Time {0} enter ChangeToLobbyScene StackTrace {1}", Clock::Time(), callers);
    // The voice room is left before the scene changes.
    NetHost::Instance().QuitVoiceRoom();
    ChangeScene(RunningScene::LOBBY);
}

void GameProcedure::EnterScene(Args) {
    Guarded("enter scene error info: {0}", &ProcedureState_SceneEnter::OnSceneEnter);
}

void GameProcedure::ExitScene(Args) {
    Guarded("exit scene error info: {0}", &ProcedureState_SceneExit::OnSceneExit);
}

} // namespace client
