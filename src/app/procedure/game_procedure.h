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
    static void ContinueLaunch(); // the player wants the update
    static void ForceUpdate();    // opens the page of the version that he needs

    static void Login(Args paramArr);    // the login type, and whether to enter the lobby then
    static void Register(Args paramArr); // name, and whether it is a boy
    static void Logout();
    static void Quit(); // asks first

    static void ChangeScene(Args paramArr); // the scene's id
    static void ChangeScene(int32_t sceneId);
    static void ChangeToLobbyScene();
    static void EnterScene(Args paramArr);
    static void ExitScene(Args paramArr);

    static void Update(); // once a frame: whether a newer version asks for a new launch
};

} // namespace client
