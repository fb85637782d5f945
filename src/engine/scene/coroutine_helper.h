#pragma once

#include "core/async_process_info.h"
#include "engine/scene/component.h"

#include <functional>

namespace client {

// Starts routines on the application object, for code that is no component itself. Without that object
// nothing starts.
class CoroutineHelper {
public:
    static void SetHost(Component* host);

    static void StartCoroutine(const Routine& routine);
    // Under a key it can be stopped from anywhere. The key then names this routine only: one started before
    // under the same key runs on.
    static void StartCoroutine(const std::string& strKey, const Routine& routine);
    static void StopCoroutine(const std::string& strKey);

    // Runs the work under a record, then the callback, and ends the record: as failed when either throws or
    // is stopped. Each argument may be none.
    //
    // The function runs at once, and the rest follows in the next frame. Its answer tells the outcome.
    static void StartAsyncProcess(std::function<bool()> func, MyAction<> callBack,
                                  AsyncProcessInfoPtr asyncProcessInfo);
    // A routine reports its outcome in the record; one that reports none has failed.
    static void StartAsyncProcess(const Routine& func, MyAction<> callBack,
                                  AsyncProcessInfoPtr asyncProcessInfo);

    // Shows the progress for a frame.
    static Routine WaitForUpdateProcess(AsyncProcessInfoPtr asyncProcessInfo, float fProgress);
};

} // namespace client
