/*
 * Hands actions from one thread to another through a locked queue, oldest first. An action runs
 * after the lock is released, so it may queue further ones itself.
 */
#include "net/client_async_action_processor.h"

#include "core/errors.h"
#include "core/log_util.h"
#include "core/ombrevin/log_system.h"

namespace client::Ombrevin {

void ClientAsyncActionProcessor::QueueAction(MyAction<> action) {
    std::lock_guard guard(m_Lock);
    m_Actions.push_back(std::move(action));
}

bool ClientAsyncActionProcessor::TakeAction(MyAction<>& action) {
    std::lock_guard guard(m_Lock);
    if (m_Actions.empty())
        return false;
    action = std::move(m_Actions.front());
    m_Actions.pop_front();
    return true;
}

void ClientAsyncActionProcessor::HandleActions(int32_t maxCount) {
    MyAction<> action;
    // The count is tested before an action is taken, so none is removed without being run.
    for (; maxCount > 0 && TakeAction(action); --maxCount) {
        try {
            action();
        } catch (...) {
            LogSystem::Error("ClientConcurrentActionProcessor action() throw exception:{0}\n{1}",
                             CurrentErrorText(), LogUtil::CallStack());
        }
    }
}

} // namespace client::Ombrevin
