/*
 * Takes a scene apart before the next one runs, and can send the player back to the lobby after a
 * delay. OnSceneExit stops what is still waiting, then closes battle, panels, sounds and show, and
 * tells SceneManager near the end, because the steps before it ask which scene is running. Leaving
 * the loading scene is the lighter case: it skips the emptying of pools and resources at the end,
 * as the next scene has just been loaded.
 */
#include "app/procedure/procedure_state_scene_exit.h"

#include "app/procedure/game_procedure.h"
#include "app/procedure/procedure_state_login.h"
#include "app/procedure/procedure_state_scene_enter.h"
#include "app/procedure/scene_manager.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/lockstep/lockstep_reconnector.h"
#include "bridge/guide/guide_manager.h"
#include "config/settings/global_config.h"
#include "core/log_util.h"
#include "core/pooled_tool.h"
#include "engine/assets/resource_manager.h"
#include "engine/scene/coroutine_helper.h"
#include "event/async_show_center.h"
#include "hud/controls/game_move_input.h"
#include "lobby/user_account_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/net_work_manager.h"
#include "script/lua_manager.h"
#include "show/scene/scene_show_manager.h"
#include "sound/sound_manager.h"
#include "tools/test_up_load_file.h"
#include "ui/framework/ui_manager.h"

namespace client {

namespace {

constexpr const char* KEY_LEAVE = "LeaveScene";

} // namespace

// One wait at a time, and the newest counts. After a call with 5 seconds and another with 2 a
// second later, the player leaves 3 seconds after the first.
void ProcedureState_SceneExit::LeaveLater(float seconds) {
    CoroutineHelper::StopCoroutine(KEY_LEAVE);
    CoroutineHelper::StartCoroutine(KEY_LEAVE, Leave(seconds));
}

Routine ProcedureState_SceneExit::Leave(float seconds) {
    co_await Seconds(seconds);
    GameProcedure::ChangeToLobbyScene();
}

void ProcedureState_SceneExit::OnSceneExit() {
    ProcedureState_SceneEnter::Stop();
    // A leave still waiting would otherwise pull the player out of the next scene.
    CoroutineHelper::StopCoroutine(KEY_LEAVE);
    SceneManager& scenes = SceneManager::Instance();
    // Kept, because it is needed again after SceneManager has been told of the exit.
    const bool wasLoading = scenes.IsOnLoadingScene();
    if (scenes.IsOnBattleScene())
        LeaveBattle();
    const bool isBattleLoaded = wasLoading && scenes.IsNextSceneBattleScene();
    if (wasLoading && !isBattleLoaded)
        Singleton<LockstepReconnector>::GetInstance()->Reset(); // a return that failed on the way
    // Has to be read before the panels close, since the box may go with them and its being open is
    // the only sign of the question.
    const bool isQuitAsked = ProcedureState_Quit::IsAsked();
    // A loaded battle still prepares behind the loading panel, so the panels get a call of their
    // own for it instead of the usual exit.
    if (UIManager* panels = UIManager::Instance())
        isBattleLoaded ? panels->OnBattleLoaded() : panels->OnSceneExit();
    if (isQuitAsked && !isBattleLoaded) // it went with the scene's own messages
        ProcedureState_Quit::Ask();
    if (!wasLoading)
        SoundManager::Instance().OnSceneExit();
    SceneShowManager::Instance().Release(); // while it still knows the scene
    scenes.OnSceneExit();
    // The cleaning below would hit what was preloaded for the scene about to run.
    if (wasLoading)
        return BundleManager::LoadSceneFinish();
    PooledTool::CleanUpAll();
    ResourceManager::Reset();
    Singleton<LuaManager>::GetInstance()->LuaGC();
}

void ProcedureState_SceneExit::LeaveBattle() {
    GameMoveInput::Instance().Release();
    Singleton<GuideManager>::GetInstance()->BreakOff(); // or it would teach in the next battle
    NetWorkManager::Instance().QuitBattleServer();
    LobbyMsgSender::StopBattleEndRequests(); // or they would end the next battle
    LockstepManager::Instance().StopLockstep();
    Singleton<AsyncShowCenter>::GetInstance()->CleanUp();
    // Last, after the lockstep has stopped, so that the log holds the final turns.
    UploadSyncLog();
}

void ProcedureState_SceneExit::UploadSyncLog() {
    const std::string file = LogUtil::LogFileName();
    // Finds where the bare name begins, for the upload: "logs/LockStepSync_7.txt" is sent as
    // "LockStepSync_7.txt". Not found means that the current log is of another kind and stays
    // here.
    const size_t name = file.find("LockStepSync_");
    // Either switch is enough, the local setting or the server's.
    const bool isWanted = GlobalConfig::IsUpLoadSyncLog() || ServerConfigData::IsServerEnableLog;
    if (!isWanted || name == file.npos || GlobalConfig::SyncLogServerUrl().empty())
        return;
    LogUtil::Stop(); // writes what still waits: the last turns tell most
    TestUpLoadFile::Instance().UpFileToServer(GlobalConfig::SyncLogServerUrl(), file, file.substr(name));
}

} // namespace client
