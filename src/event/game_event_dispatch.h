#pragma once

#include "core/value.h"

#include <initializer_list>
#include <string_view>

namespace client {

// What the script host offers to the layers below it.
class ScriptEventReceiver {
public:
    virtual ~ScriptEventReceiver() = default;
    virtual void DispatchEventToL(std::string_view eventName, Args params) = 0;
    virtual void DispatchEventToLWithLuaTabName(std::string_view luaTabName, std::string_view funcName,
                                                Args params) = 0;
};

// Every raiser of an event goes through here. The call returns when all receivers have run; none of their
// failures reaches the raiser.
class GameEventDispatch {
public:
    // Without a receiver, events for scripts are dropped. It must outlive its use.
    static void SetScripts(ScriptEventReceiver* receiver) { s_Scripts = receiver; }
    static void RemoveScripts(ScriptEventReceiver* receiver) {
        if (s_Scripts == receiver)
            s_Scripts = nullptr;
    }

    // To code. A single value that is none gives an empty array.
    static void DispatchEventToC(std::string_view eventName, Args paramArr = {});
    static void DispatchEventToC(std::string_view eventName, const ValueList& paramArr) {
        DispatchEventToC(eventName, Args(paramArr));
    }
    static void DispatchEventToC(std::string_view eventName, std::initializer_list<Value> paramArr) {
        DispatchEventToC(eventName, Args(paramArr.begin(), paramArr.size()));
    }
    static void DispatchEventToC(std::string_view eventName, const Value& param0);
    // To the tutorial, whose one handler serves many names: [eventName, [param0]], or [eventName].
    static void DispatchEventToCGuide(std::string_view eventName, const Value& param0);

    // To the scripts' event entry: one to seven values.
    static void DispatchEventToL(std::string_view eventName, Args params) {
        if (s_Scripts)
            s_Scripts->DispatchEventToL(eventName, params);
    }
    template <typename... P>
        requires(sizeof...(P) >= 1 && sizeof...(P) <= 7)
    static void DispatchEventToL(std::string_view eventName, const P&... params) {
        const Value values[] = {Value(params)...};
        DispatchEventToL(eventName, Args(values));
    }

    // To the function `funcName` of the script table `luaTabName`: none to four values.
    static void DispatchEventToLWithLuaTabName(std::string_view luaTabName, std::string_view funcName,
                                               Args params = {}) {
        if (s_Scripts)
            s_Scripts->DispatchEventToLWithLuaTabName(luaTabName, funcName, params);
    }
    template <typename... P>
        requires(sizeof...(P) >= 1 && sizeof...(P) <= 4)
    static void DispatchEventToLWithLuaTabName(std::string_view luaTabName, std::string_view funcName,
                                               const P&... params) {
        const Value values[] = {Value(params)...};
        DispatchEventToLWithLuaTabName(luaTabName, funcName, Args(values));
    }

private:
    static inline ScriptEventReceiver* s_Scripts = nullptr;
};

} // namespace client
