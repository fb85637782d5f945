/*
 * Carries a scene change through its steps. LoadInnerScene checks the id and loads the scene
 * itself or, for a battle, the loading scene; LoadABScene then fetches the battle's scene and
 * EnableNextSceneActivation lets it begin. At each step m_tempSceneID holds what runs next, and
 * OnSceneExit makes it the running id.
 */
#include "app/procedure/scene_manager.h"

#include "battle/flow/combat_util.h"
#include "config/tables/tab_scene_class.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "engine/assets/bundle_manager.h"

namespace client {

void SceneManager::OnSceneExit() {
    RunningScene& running = RunningScene::Current();
    running.SceneId = m_tempSceneID;
    // Asks about the id written just above, so it has to come second.
    running.CopySceneId = running.IsOnBattleScene() ? CombatUtil::GetCurBattleCopySceneId() : -1;
}

void SceneManager::LoadInnerScene(int32_t nextSceneID) {
    const Tab_SceneClass* row = TableManager::GetSceneClassByID(nextSceneID, 0);
    const Tab_SceneClass* loading = TableManager::GetSceneClassByID(RunningScene::LOADING, 0);
    if (!row || !loading)
        return LogUtil::ErrorLog("next scene not defined: {0}", nextSceneID);
    if (nextSceneID == RunningScene::LOADING)
        return LogUtil::WarningLog("loading scene can not be loaded");
    // Dropped before the names change, so that IsNextSceneLoaded can't answer for the earlier
    // scene.
    CancelLoad();
    m_nextSceneID = nextSceneID;
    m_nextSceneName = row->ResName;
    m_tempSceneID = IsNextSceneBattleScene() ? RunningScene::LOADING : RunningScene::LOBBY;
    SceneLoader::Load(IsNextSceneBattleScene() ? loading->ResName : m_nextSceneName);
}

Routine SceneManager::LoadABScene(AsyncProcessInfoPtr asyncProcessInfo) {
    constexpr float BUNDLE_SHARE = 0.1f, LOADED = 0.9f;
    // The loading scene runs by now; its end has to lead to the battle.
    m_tempSceneID = m_nextSceneID;
    co_await BundleManager::AsyncLoadScene(m_nextSceneName, asyncProcessInfo, BUNDLE_SHARE);
    if (asyncProcessInfo->IsDone())
        co_return;
    m_curAsync = SceneLoader::LoadInBackground(m_nextSceneName, true);
    while (!m_curAsync->IsDone() && m_curAsync->Progress() < LOADED) {
        asyncProcessInfo->SetProgress(BUNDLE_SHARE + m_curAsync->Progress() * BUNDLE_SHARE);
        co_await FrameEnd();
    }
    // Leaving the loop doesn't mean success: a failed load is reported here.
    asyncProcessInfo->FinishProcess(IsNextSceneLoaded());
}

void SceneManager::EnableNextSceneActivation() {
    if (m_curAsync)
        m_curAsync->AllowActivation(true); // in the next frame; until then the player may turn back
}

void SceneManager::CancelLoad() {
    if (m_curAsync)
        m_curAsync->Cancel();
    m_curAsync = nullptr;
}

} // namespace client
