/*
 * Carries out one show action by its kind. The two event kinds go straight to GameEventDispatch,
 * the others to the handler found in the table, and whatever is thrown on the way ends in the log.
 */
#include "event/show_action_processer.h"

#include "core/errors.h"
#include "core/log_util.h"
#include "event/game_event_dispatch.h"

namespace client {

void ShowActionProcesser::ProcessAction(const ShowActionData& actionData) {
    try {
        // Both event kinds are settled before the table is asked, so a handler registered for
        // either of them is not called.
        if (actionData.ActionType == ShowActionType::UI_EVENT_C2C) {
            GameEventDispatch::DispatchEventToC(actionData.EventName, actionData.ObjectParamArr);
        } else if (actionData.ActionType == ShowActionType::UI_EVENT_C2L) {
            OnUIEventC2L(actionData.EventName, actionData.ObjectParamArr);
        } else {
            auto handler = m_ActionHandlerDic.find(actionData.ActionType);
            if (handler != m_ActionHandlerDic.end())
                handler->second(actionData);
        }
    } catch (...) {
        // Failures of single event handlers are logged by GameEventManager already. What gets here
        // from a C2C event is, for example, the ArgumentError for a record whose EventName was
        // never set.
        LogUtil::ErrorLog("ProcessAction Throw Exception, Msg: {0} StackTrace: {1}", CurrentErrorText(),
                          Text::Format("action {0} {1} of object {2}", actionData.ActionType,
                                       actionData.EventName, actionData.ObjId));
    }
}

void ShowActionProcesser::OnUIEventC2L(std::string_view eventName, Args objectParamArr) {
    // The scripts' entry takes one to seven values, so an empty array goes out as a single null.
    // With eight or more, the event is dropped without a log entry.
    if (objectParamArr.empty())
        GameEventDispatch::DispatchEventToL(eventName, nullptr);
    else if (objectParamArr.size() <= 7)
        GameEventDispatch::DispatchEventToL(eventName, objectParamArr);
}

} // namespace client
