#pragma once

#include "core/value.h"

namespace client {

// The one entry point to every change of the application's phase. An error within one is logged, and the
// caller goes on.
class GameProcedure {
public:
    static bool CheckNeedStartUp(); // no application object exists
    static void StartUp(Args paramArr);
    static void Launch(Args paramArr);
    static void EnterScene(Args paramArr);
};

} // namespace client
