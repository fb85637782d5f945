#pragma once

#include <memory>

namespace client {

// Something that goes on while frames pass. Routines wait for one with co_await; others ask once a frame.
class AsyncOperation {
public:
    virtual ~AsyncOperation() = default;
    virtual bool IsDone() const = 0;
    virtual float Progress() const { return IsDone() ? 1.0f : 0.0f; }
};

using AsyncOperationPtr = std::shared_ptr<AsyncOperation>;

} // namespace client
