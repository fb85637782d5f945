#pragma once

#include <lua5.1/lua.hpp>

#include "script/script_class.h"

namespace client {

// Places in the interpreter's registry. Metatables lie there too, under the address of their class.
enum ScriptRegistry : int {
    SCRIPT_STATE = 1,
    SCRIPT_TRACEBACK,
    SCRIPT_OBJECTS, // handles by their reference's slot
    SCRIPT_LOADED,  // what each script file returned, by name
    SCRIPT_BATTLE,  // the environment of battle scripts
    SCRIPT_REGISTRY_SIZE
};

// What a script's handle of an object holds. Every userdata that scripts can get is one.
struct alignas(8) ScriptObject {
    enum Kind : uint8_t {
        REFERENCE, // a pooled or scene object: `guard` names it
        RECORD,    // part of the object that `guard` names, or permanent without one
        COPY,      // lies behind this header and dies with it
    };
    const ScriptClass* type;
    AnyRef guard;
    void* object; // as its `type`
    Kind kind;
    bool isConst;

    bool IsGone() const { return guard.IsGone(); }
};

// Calls a member with the values on the stack. Its exception becomes a script error, so that none ever
// crosses the interpreter; nor may an interpreter's error cross a frame that has destructors to run.
int InvokeScriptMember(lua_State* L, ScriptCall call, const ScriptMember& member);

// The tables of all exposed classes.
void InstallScriptClasses(lua_State* L);
// The class's metatable for handles.
void PushScriptMetatable(lua_State* L, const ScriptClass& type);
void OpenScriptLibraries(lua_State* L);
void MakeBattleEnvironment(lua_State* L);

} // namespace client
