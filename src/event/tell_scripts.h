#pragma once

#include "event/async_show_center.h"

namespace client {

// The scripts' panels hear of it at the end of the frame.
inline void TellScripts(std::string_view event, AsyncShowCenter::List values = {}) {
    Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(event, values);
}

} // namespace client
