#pragma once

#include "engine/scene/routine.h"

namespace client {

// Takes down what belongs to the running scene, before the next one is entered.
class ProcedureState_SceneExit {
public:
    static void OnSceneExit();
    static void LeaveLater(float seconds); // to the lobby, unless the scene ends before

private:
    static Routine Leave(float seconds);
    static void LeaveBattle();
    static void UploadSyncLog(); // where somebody has asked for it
};

} // namespace client
