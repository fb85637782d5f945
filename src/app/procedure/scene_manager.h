#pragma once

#include "config/running_scene.h"
#include "core/async_process_info.h"
#include "core/singleton.h"
#include "engine/scene/routine.h"
#include "engine/scene/scene_loader.h"

namespace client {

// Which scene runs and which one comes next. The lobby loads at once, by its name; a battle's scene loads
// behind the loading scene, and then waits until it may begin. Main thread only.
class SceneManager {
public:
    static SceneManager& Instance() { return *Singleton<SceneManager>::GetInstance(); }

    int32_t GetRunningScene() const { return RunningScene::Current().SceneId; }
    bool IsOnLobbyScene() const { return RunningScene::Current().IsOnLobbyScene(); }
    bool IsOnLoadingScene() const { return RunningScene::Current().IsOnLoadingScene(); }
    bool IsOnBattleScene() const { return RunningScene::Current().IsOnBattleScene(); }
    static bool IsBattleScene(int32_t sceneId) { return RunningScene{sceneId}.IsOnBattleScene(); }
    int32_t GetNextLoadABSceneId() const { return m_nextSceneID; }
    bool IsNextSceneBattleScene() const { return IsBattleScene(m_nextSceneID); }

    void OnSceneEnter() {}
    void OnSceneExit(); // only now does the next one count as running

    // Starts a change. An id that can't be loaded is logged, and the running scene goes on.
    void LoadInnerScene(int32_t nextSceneID);
    // Loads the scene of the last change from its bundle. It begins once EnableNextSceneActivation is called.
    Routine LoadABScene(AsyncProcessInfoPtr asyncProcessInfo);
    void EnableNextSceneActivation();
    bool IsNextSceneLoaded() const { return m_curAsync && !m_curAsync->HasFailed(); }
    void CancelLoad();

private:
    int32_t m_nextSceneID = RunningScene::LOBBY;
    int32_t m_tempSceneID = RunningScene::LOBBY; // runs once the current one has ended
    std::string m_nextSceneName;
    std::shared_ptr<SceneLoad> m_curAsync;
};

} // namespace client
