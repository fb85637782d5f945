#pragma once

#include "core/my_action.h"
#include "core/singleton.h"
#include "event/show_action.h"

#include <unordered_map>

namespace client {

using ShowActionHandler = MyAction<const ShowActionData&>;

// Runs one show action at a time. The two event kinds are handled here; presentation brings the handlers of
// all others.
class ShowActionProcesser {
public:
    void Init() {}
    void Release() { m_ActionHandlerDic.clear(); }
    // May come before Init. A later handler of the same kind takes the place of the former.
    void RegisterAction(ShowActionType type, ShowActionHandler handler) {
        m_ActionHandlerDic[type] = std::move(handler);
    }

    bool IsShown(ShowActionType type) const { return m_ActionHandlerDic.contains(type); }

    // A kind without a handler does nothing. Failures are logged and never reach the caller.
    void ProcessAction(const ShowActionData& actionData);

private:
    static void OnUIEventC2L(std::string_view eventName, Args objectParamArr);

    std::unordered_map<ShowActionType, ShowActionHandler> m_ActionHandlerDic;
};

} // namespace client
