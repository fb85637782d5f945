#pragma once

#include "engine/scene/routine.h"

namespace client {

// Brings up what belongs to the running scene, over the first frames after it was entered.
class ProcedureState_SceneEnter {
public:
    static void OnSceneEnter();
    static void Stop(); // the scene ends before all is up

private:
    static Routine DelayEnterLoadingScene();
    static Routine DelayEnterLobbyScene();
    static Routine DelayEnterBattleScene();
    static Routine JoinOnlineBattle();
    static Routine ShowBattlePanels();
    static Routine OpenCurtain();
};

} // namespace client
