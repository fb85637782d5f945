#pragma once

namespace client {

// Takes down what belongs to the running scene, before the next one is entered.
class ProcedureState_SceneExit {
public:
    static void OnSceneExit();

private:
    static void LeaveBattle();
};

} // namespace client
