#pragma once

#include "core/value.h"
#include "engine/scene/coroutine_helper.h"

#include <string_view>
#include <vector>

namespace client {

struct GlobalSettings;

// Loads what the client needs before the lobby opens: the scripts, then the settings and all tables on a
// worker thread, while the frames go on.
class ProcedureState_Launch {
public:
    static void Execute(Args paramArr);
    static void Stop(); // waits for the worker, so that it does not outlive what it fills

    struct Phase {
        std::string_view name;
        float milliseconds;
    };
    static const std::vector<Phase>& Phases(); // of the last launch, as far as it has come
    static bool IsRunning();
    static bool IsSuccess();

private:
    static Routine Run();
    static Routine ReloadGameRes(AsyncProcessInfoPtr info);
    static void ThreadLoadFileRes(AsyncProcessInfoPtr info, std::shared_ptr<GlobalSettings> settings);
};

} // namespace client
