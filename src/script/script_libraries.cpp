#include "core/log_util.h"
#include "script/lua_api.h"
#include "script/script_stack.h"

namespace client {

namespace {

// What would read files, or run text and compiled chunks from anywhere.
constexpr const char* REMOVED[] = {"dofile", "load", "loadfile", "loadstring", "newproxy"};
constexpr const char* CLOCKS[] = {"clock", "date", "difftime", "time"};

int Print(lua_State* L) {
    const int count = lua_gettop(L);
    lua_pushliteral(L, "");
    for (int i = 1; i <= count; ++i) {
        lua_getglobal(L, "tostring");
        lua_pushvalue(L, i);
        lua_call(L, 1, 1);
        lua_pushstring(L, i < count ? "\t" : "");
        lua_concat(L, 3);
    }
    LogUtil::DebugLog("{0}", Script::ToText(L, -1));
    return 0;
}

// True for nil and for an object that is gone.
int IsNil(lua_State* L) {
    auto* object = static_cast<ScriptObject*>(lua_touserdata(L, 1));
    lua_pushboolean(L, lua_isnoneornil(L, 1) || (object && object->IsGone()));
    return 1;
}

// What becomes of every error that ends a call: a text, whatever was thrown, with the lines that led there.
int ErrorText(lua_State* L) {
    if (!lua_isstring(L, 1)) {
        lua_pushfstring(L, "an error without a text (%s)", luaL_typename(L, 1));
        lua_replace(L, 1);
    }
    lua_settop(L, 1);
    lua_pushvalue(L, lua_upvalueindex(1)); // debug.traceback
    lua_insert(L, 1);
    lua_pushinteger(L, 2); // begins with what called this function
    lua_call(L, 2, 1);
    return 1;
}

// Guard(f, ...) calls the function. An error in it is logged and goes no further; answers whether all went
// well.
int Guard(lua_State* L) {
    luaL_checkany(L, 1);
    lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_TRACEBACK);
    lua_insert(L, 1);
    const bool isDone = lua_pcall(L, lua_gettop(L) - 2, 0, 1) == 0;
    if (!isDone)
        LogUtil::ErrorLog("{0}", Script::ToText(L, -1));
    lua_pushboolean(L, isDone);
    return 1;
}

// Leaves only these members of a library.
void KeepOnly(lua_State* L, const char* library, std::span<const char* const> names) {
    lua_getglobal(L, library);
    lua_newtable(L);
    for (const char* name : names) {
        lua_getfield(L, -2, name);
        lua_setfield(L, -2, name);
    }
    lua_setglobal(L, library);
    lua_pop(L, 1);
}

} // namespace

void OpenScriptLibraries(lua_State* L) {
    constexpr luaL_Reg libraries[] = {{"", &luaopen_base},
                                      {LUA_TABLIBNAME, &luaopen_table},
                                      {LUA_STRLIBNAME, &luaopen_string},
                                      {LUA_MATHLIBNAME, &luaopen_math},
                                      {LUA_OSLIBNAME, &luaopen_os},
                                      {LUA_DBLIBNAME, &luaopen_debug}};
    for (const luaL_Reg& library : libraries) {
        lua_pushcfunction(L, library.func);
        lua_pushstring(L, library.name);
        lua_call(L, 1, 0);
    }
    lua_getglobal(L, LUA_DBLIBNAME);
    lua_getfield(L, -1, "traceback");
    lua_pushcclosure(L, &ErrorText, 1);
    lua_rawseti(L, LUA_REGISTRYINDEX, SCRIPT_TRACEBACK);
    lua_getglobal(L, LUA_STRLIBNAME);
    lua_pushnil(L);
    lua_setfield(L, -2, "dump");
    lua_pop(L, 2);

    KeepOnly(L, LUA_OSLIBNAME, CLOCKS);
    KeepOnly(L, LUA_DBLIBNAME, std::to_array({"traceback"}));
    for (const char* name : REMOVED) {
        lua_pushnil(L);
        lua_setglobal(L, name);
    }
    lua_register(L, "print", &Print);
    lua_register(L, "IsNil", &IsNil);
    lua_register(L, "Guard", &Guard);

    // Handles are kept only as long as a script holds them.
    lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_OBJECTS);
    lua_newtable(L);
    lua_pushliteral(L, "v");
    lua_setfield(L, -2, "__mode");
    lua_setmetatable(L, -2);
    lua_pop(L, 1);
}

} // namespace client
