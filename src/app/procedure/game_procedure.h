#pragma once

#include "core/value.h"

namespace client {

// The one entry point to every change of the application's phase. Each runs one procedure state; an error
// within it is logged, and the caller goes on. Main thread only.
class GameProcedure {
public:
    static bool CheckNeedStartUp(); // no application object exists
    static void StartUp(Args paramArr);
    static void Launch(Args paramArr);
    static void ChangeScene(Args paramArr); // the scene's id
    static void ChangeScene(int32_t sceneId);
    static void ChangeToLobbyScene();
    static void EnterScene(Args paramArr);
    static void ExitScene(Args paramArr);
};

} // namespace client
