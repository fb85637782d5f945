/*
 * Holds Lua functions through references in the registry and runs calls to them. Copies of a
 * ScriptFunction share one Entry, which releases the reference when the last copy goes. The Entry
 * keeps the ScriptState object alive but not its Lua state, so Lua() can be null and is tested
 * before it is used.
 */
#include "script/script_function.h"

#include "script/lua_api.h"
#include "script/script_stack.h"
#include "script/script_state.h"

namespace client {

struct ScriptFunction::Entry {
    std::shared_ptr<ScriptState> state;
    int reference;

    ~Entry() {
        if (lua_State* L = state->Lua())
            luaL_unref(L, LUA_REGISTRYINDEX, reference);
    }
};

ScriptFunction::ScriptFunction(lua_State* L, int index) {
    if (Script::IsNil(L, index))
        return;
    if (!lua_isfunction(L, index))
        Script::ThrowType(L, index, "a function");
    // luaL_ref pops what it stores, so a copy is pushed and the argument keeps its place.
    lua_pushvalue(L, index);
    const int reference = luaL_ref(L, LUA_REGISTRYINDEX);
    m_Entry.reset(new Entry{ScriptState::Of(L).shared_from_this(), reference});
}

void ScriptFunction::Push(lua_State* L) const {
    if (m_Entry && m_Entry->state.get() == &ScriptState::Of(L))
        lua_rawgeti(L, LUA_REGISTRYINDEX, m_Entry->reference);
    else
        lua_pushnil(L);
}

bool ScriptFunction::operator==(const ScriptFunction& other) const {
    if (m_Entry == other.m_Entry)
        return true;
    lua_State* L = m_Entry && other.m_Entry ? m_Entry->state->Lua() : nullptr;
    if (!L || m_Entry->state != other.m_Entry->state)
        return false;
    // Two references can name one function, so the functions are compared, not the numbers.
    Push(L);
    other.Push(L);
    const bool isEqual = lua_rawequal(L, -1, -2);
    lua_pop(L, 2);
    return isEqual;
}

ScriptCalling::ScriptCalling(const ScriptFunction& function) {
    if (!function.m_Entry || !function.m_Entry->state->Lua())
        return;
    m_State = function.m_Entry->state.get();
    m_Lua = m_State->Lua();
    // Taken before anything is pushed, so the destructor also removes the traceback function and
    // the results.
    m_Top = lua_gettop(m_Lua);
    m_State->PushTraceback();
    lua_rawgeti(m_Lua, LUA_REGISTRYINDEX, function.m_Entry->reference);
}

ScriptCalling::~ScriptCalling() {
    if (m_Lua)
        lua_settop(m_Lua, m_Top);
}

bool ScriptCalling::Run(int arguments, int results) {
    const ScriptState::Outcome outcome = m_State->Call(arguments, results);
    // The stack went with the state, so the destructor must not touch it.
    if (outcome == ScriptState::Outcome::CLOSED)
        m_Lua = nullptr;
    return outcome == ScriptState::Outcome::DONE;
}

} // namespace client
