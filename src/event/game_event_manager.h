#pragma once

#include "core/game_component.h"
#include "core/my_action.h"
#include "core/singleton.h"
#include "core/value.h"

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace client {

using EventHandler = MyAction<Args>;

// The code handlers of every event, by name. Whoever registers one removes it when it goes away. Main thread.
class GameEventManager final : public IGameFrameComponent {
public:
    void Init() override {}
    void Update() override {}
    void Release() override; // forgets every handler

    // A handler that is registered already stays where it is.
    void RegisterEventHandler(std::string_view strEventDefine, const EventHandler& myAction);
    void RemoveEventHandler(std::string_view strEventDefine, const EventHandler& myAction);

    // Runs the handlers in order of registration. One that fails is logged and the others still run. The list
    // may change meanwhile: a handler added under way runs too, and when one removes itself or an earlier
    // one, the next is passed over this time.
    void HandlerEvent(std::string_view strEventDefine, Args paramArr);

private:
    struct NameHash {
        using is_transparent = void;
        size_t operator()(std::string_view name) const { return std::hash<std::string_view>()(name); }
    };
    using HandlerList = std::vector<EventHandler>;

    HandlerList* Find(std::string_view name);

    // No name is ever taken out, since its list may be in use further up the stack.
    std::unordered_map<std::string, HandlerList, NameHash, std::equal_to<>> m_EventHandlerDic;
};

} // namespace client
