/*
 * Keeps a list of handlers for each event name and runs that list when the event is raised.
 * Registering, removing and raising all look the name up through Find, and they work on the same
 * list, even when a handler calls back in while its event is still running.
 */
#include "event/game_event_manager.h"

#include "core/errors.h"
#include "core/log_util.h"

#include <algorithm>

namespace client {

void GameEventManager::Release() {
    // Empties the lists but keeps the names: a HandlerEvent further up the stack still points to
    // its list, finds the size 0 and ends.
    for (auto& [name, handlers] : m_EventHandlerDic)
        handlers.clear();
}

GameEventManager::HandlerList* GameEventManager::Find(std::string_view name) {
    // Tells a view without data from an empty string, which passes as a name.
    if (!name.data())
        throw ArgumentError("an event needs a name");
    auto entry = m_EventHandlerDic.find(name);
    return entry == m_EventHandlerDic.end() ? nullptr : &entry->second;
}

void GameEventManager::RegisterEventHandler(std::string_view strEventDefine, const EventHandler& myAction) {
    HandlerList* handlers = Find(strEventDefine);
    if (!handlers)
        handlers = &m_EventHandlerDic[std::string(strEventDefine)];
    if (std::find(handlers->begin(), handlers->end(), myAction) == handlers->end())
        handlers->push_back(myAction);
}

void GameEventManager::RemoveEventHandler(std::string_view strEventDefine, const EventHandler& myAction) {
    HandlerList* handlers = Find(strEventDefine);
    if (!handlers)
        return;
    auto handler = std::find(handlers->begin(), handlers->end(), myAction);
    if (handler != handlers->end())
        handlers->erase(handler);
}

void GameEventManager::HandlerEvent(std::string_view strEventDefine, Args paramArr) {
    HandlerList* handlers = Find(strEventDefine);
    if (!handlers)
        return;
    // Index and size are read anew in each round, since a handler may add to the list or remove
    // from it. If the first of A, B, C removes itself, B moves to index 0 and the loop goes on
    // with C at index 1.
    for (size_t i = 0; i < handlers->size(); ++i) {
        try {
            const EventHandler& handler = (*handlers)[i];
            // An empty handler is accepted at registration and shows up here, as one log entry
            // each time the event is raised.
            if (!handler)
                throw ArgumentError("the event has an empty handler");
            handler(paramArr);
        } catch (...) {
            LogUtil::ErrorLog("HandlerEvent error for reason {0}",
                              std::string(strEventDefine) + ": " + CurrentErrorText());
        }
    }
}

} // namespace client
