#pragma once

#include "core/value.h"
#include "engine/assets/resource_manager.h"

namespace client {

// Leads to another scene. Behind the loading scene it loads all that a battle shows, and tells the player and
// the battle server how far it is.
class ProcedureState_SceneChange {
public:
    static void Execute(Args paramArr); // the scene's id
    static void ChangeABScene();        // the loading scene has been entered
    static void Stop();                 // the change ends where it is

private:
    static void LoadInnerScene(int32_t toSceneId);
    static void RefreshLobby();
    static Routine OnABSceneChange(int32_t toSceneId);
    static void StartSceneChange();
    static Routine PreloadBattleSceneABRes(int32_t toSceneId);
    static Routine LoadABScene();
    static void FinishSceneChange(int32_t toSceneId);
    static Routine UploadLoadingProgress();

    static Routine DoAsyncShowProgress(std::vector<std::shared_ptr<ResAsyncInfo>> preloads, float start,
                                       float target);
    static Routine DoAsyncShowProgress(AsyncProcessInfoPtr process, float start, float target);
    static void ShowChangeProgressTips(float fProgress);

    static inline float m_ChangeProgress = 0; // as last shown
};

} // namespace client
