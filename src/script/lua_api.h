#pragma once

#include <lua5.1/lua.hpp>

#include "script/script_class.h"

// The interpreter itself and what the sources of this layer share. To show a class to the scripts, expose.h
// is enough.
namespace client {

// Places in the interpreter's registry. Metatables lie there too, under the address of their class.
enum ScriptRegistry : int {
    SCRIPT_STATE = 1,
    SCRIPT_TRACEBACK,        // the handler of every call into the scripts
    SCRIPT_OBJECTS,          // handles by their reference's slot
    SCRIPT_LOADED,           // what each script file returned, by name
    SCRIPT_BATTLE,           // the environment of battle scripts
    SCRIPT_BATTLE_ORIGINALS, // what each battle's environment is copied from
    SCRIPT_REGISTRY_SIZE
};

// What a script's handle of an object holds. Every userdata that scripts can get is one.
struct alignas(8) ScriptObject {
    enum Kind : uint8_t {
        REFERENCE, // a pooled or scene object: `guard` names it
        RECORD,    // part of the object that `guard` names, or permanent without one
        COPY,      // lies behind this header and dies with it
        IN_COPY,   // part of a copy, which it keeps alive
    };
    const ScriptClass* type;
    AnyRef guard;
    void* object; // as its `type`
    Kind kind;
    bool isConst;

    bool IsGone() const { return guard.IsGone(); }
    // Why scripts can't write to it; none when they can.
    const char* ReadOnlyReason() const;
};

// In script_objects.cpp.

// Calls a member with the values on the stack. Its exception becomes a script error, so that none ever
// crosses the interpreter; nor may an interpreter's error cross a frame that has destructors to run.
int InvokeScriptMember(lua_State* L, NativeCall call, const ScriptMember& member);
// The tables of all exposed classes.
void InstallScriptClasses(lua_State* L);
// The table under a dotted name in the one at `root`, made with all the tables above it where they are
// missing.
void PushNamespace(lua_State* L, int root, std::string_view path);
// The class's metatable for handles.
void PushScriptMetatable(lua_State* L, const ScriptClass& type);

// In script_state.cpp: what scripts know as "require".

int RequireScript(lua_State* L);

// In script_libraries.cpp.

void OpenScriptLibraries(lua_State* L);

// In battle_scripts.cpp.

// What battle scripts find: kept before any script could change it, and copied for each battle.
void KeepBattleOriginals(lua_State* L);
void MakeBattleEnvironment(lua_State* L);
// Throws ScriptError when a battle script holds what might not be alike on every client.
void CheckBattleScript(std::string_view path, std::string_view text);

} // namespace client
