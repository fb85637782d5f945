/*
 * Passes events raised by code to GameEventManager, which runs the handlers before the call
 * returns. The shorter forms just shape the array and end in the first overload.
 */
#include "event/game_event_dispatch.h"

#include "event/game_event_manager.h"

namespace client {

void GameEventDispatch::DispatchEventToC(std::string_view eventName, Args paramArr) {
    Singleton<GameEventManager>::GetInstance()->HandlerEvent(eventName, paramArr);
}

void GameEventDispatch::DispatchEventToC(std::string_view eventName, const Value& param0) {
    DispatchEventToC(eventName, param0.IsNone() ? Args() : Args(&param0, 1));
}

void GameEventDispatch::DispatchEventToCGuide(std::string_view eventName, const Value& param0) {
    // With the value 5, an event named A arrives as [A, [5]].
    if (param0.IsNone())
        DispatchEventToC(eventName, {Value(eventName)});
    else
        DispatchEventToC(eventName, {Value(eventName), Value(ValueList{param0})});
}

} // namespace client
