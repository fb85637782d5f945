#pragma once

#include "engine/scene/async_operation.h"

#include <atomic>
#include <functional>

namespace client {

// What takes too long for a frame, done beside them: one after the other, on a thread that all share. A
// routine waits for it with co_await. It may still be done after everybody has let go of it, so it holds what
// it needs.
class BackgroundWork : public AsyncOperation {
public:
    static std::shared_ptr<BackgroundWork> Start(std::function<void()> work);

    bool IsDone() const override { return m_IsDone; }

private:
    std::atomic<bool> m_IsDone{false};
};

} // namespace client
