#pragma once

#include "core/my_action.h"

#include <deque>
#include <mutex>

namespace client::Ombrevin {

// Work that other threads leave for the main thread.
class ClientAsyncActionProcessor {
public:
    void QueueAction(MyAction<> action); // on any thread
    // Runs the oldest actions, `maxCount` at the most. One that fails is logged and ends alone.
    void HandleActions(int32_t maxCount);

private:
    bool TakeAction(MyAction<>& action);

    std::mutex m_Lock;
    std::deque<MyAction<>> m_Actions;
};

} // namespace client::Ombrevin
