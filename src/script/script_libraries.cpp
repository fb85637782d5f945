#include "core/log_util.h"
#include "script/lua_api.h"
#include "script/script_stack.h"

namespace client {

namespace {

// What would read files, or run text and compiled chunks from anywhere.
constexpr const char* REMOVED[] = {"dofile", "load", "loadfile", "loadstring", "newproxy"};
constexpr const char* CLOCKS[] = {"clock", "date", "difftime", "time"};

// What battle scripts find. Everything here gives the same on every client: no clock, no random source, no
// count of memory, no function that machines round differently.
constexpr const char* BATTLE_FUNCTIONS[] = {
    "assert", "error",   "getmetatable", "ipairs",   "pcall", "print",  "rawequal", "rawget", "rawset",
    "select", "require", "setmetatable", "tonumber", "type",  "unpack", "xpcall",   "IsNil",  "Guard"};
constexpr const char* BATTLE_CLASSES[] = {"GlobalConfig", "Logic", "LogUtil",   "MyFactor", "MyInt2",
                                          "MyInt3",       "Table", "PooledObj", "Utils"};
constexpr const char* BATTLE_MATH[] = {"abs", "ceil", "floor", "fmod", "huge", "max", "min", "modf"};
constexpr const char* BATTLE_TABLE[] = {"concat", "insert", "maxn", "remove", "sort"};
constexpr const char* BATTLE_STRING[] = {"byte",  "char",  "find", "format",  "gmatch", "gsub", "len",
                                         "lower", "match", "rep",  "reverse", "sub",    "upper"};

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

// Guard(f, ...) calls the function. An error in it is logged and goes no further; answers whether all went
// well.
int Guard(lua_State* L) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_TRACEBACK);
    lua_insert(L, 1);
    const bool isDone = lua_pcall(L, lua_gettop(L) - 2, 0, 1) == 0;
    if (!isDone)
        LogUtil::ErrorLog("{0}", Script::ToText(L, -1));
    lua_pushboolean(L, isDone);
    return 1;
}

// Walks by keys whose place in a table depends on memory addresses are errors.
int BattleNext(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    lua_settop(L, 2);
    if (!lua_next(L, 1)) {
        lua_pushnil(L);
        return 1;
    }
    const int key = lua_type(L, 2);
    if (key != LUA_TSTRING && key != LUA_TNUMBER && key != LUA_TBOOLEAN)
        return luaL_error(
            L, "battle scripts can't walk a table with a %s as key: its order differs between clients",
            lua_typename(L, key));
    return 2;
}

int BattlePairs(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    lua_pushvalue(L, lua_upvalueindex(1));
    lua_pushvalue(L, 1);
    lua_pushnil(L);
    return 3;
}

// Without the addresses of tables and functions.
int BattleToString(lua_State* L) {
    luaL_checkany(L, 1);
    if (luaL_callmeta(L, 1, "__tostring"))
        return 1;
    switch (lua_type(L, 1)) {
    case LUA_TNUMBER:
    case LUA_TSTRING:
        lua_pushvalue(L, 1);
        lua_tostring(L, -1);
        break;
    case LUA_TBOOLEAN:
        lua_pushstring(L, lua_toboolean(L, 1) ? "true" : "false");
        break;
    default:
        lua_pushstring(L, luaL_typename(L, 1));
    }
    return 1;
}

// Copies fields from the table below the top to the one on the top.
void CopyFields(lua_State* L, std::span<const char* const> names) {
    for (const char* name : names) {
        lua_getfield(L, -2, name);
        lua_setfield(L, -2, name);
    }
}

// Puts a part of a library into the environment on the top.
void CopyLibrary(lua_State* L, const char* library, std::span<const char* const> names) {
    lua_getglobal(L, library);
    lua_newtable(L);
    CopyFields(L, names);
    lua_remove(L, -2);
    lua_setfield(L, -2, library);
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
    lua_getglobal(L, "debug");
    lua_getfield(L, -1, "traceback");
    lua_rawseti(L, LUA_REGISTRYINDEX, SCRIPT_TRACEBACK);
    lua_pop(L, 1);
    lua_pushnil(L);
    lua_setglobal(L, "debug");

    lua_getglobal(L, "os");
    lua_newtable(L);
    CopyFields(L, CLOCKS);
    lua_setglobal(L, "os");
    lua_getglobal(L, "string");
    lua_pushnil(L);
    lua_setfield(L, -2, "dump");
    lua_pop(L, 2);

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

void MakeBattleEnvironment(lua_State* L) {
    lua_newtable(L);
    lua_pushvalue(L, LUA_GLOBALSINDEX);
    lua_pushvalue(L, -2);
    CopyFields(L, BATTLE_FUNCTIONS);
    CopyFields(L, std::to_array({"coroutine"}));
    lua_pop(L, 2);
    CopyLibrary(L, "Game", BATTLE_CLASSES);
    CopyLibrary(L, "math", BATTLE_MATH);
    CopyLibrary(L, "table", BATTLE_TABLE);
    CopyLibrary(L, "string", BATTLE_STRING);
    lua_pushvalue(L, -1);
    lua_setfield(L, -2, "_G");
    lua_pushcfunction(L, &BattleToString);
    lua_setfield(L, -2, "tostring");
    lua_pushcfunction(L, &BattleNext);
    lua_pushvalue(L, -1);
    lua_setfield(L, -3, "next");
    lua_pushcclosure(L, &BattlePairs, 1);
    lua_setfield(L, -2, "pairs");
    lua_rawseti(L, LUA_REGISTRYINDEX, SCRIPT_BATTLE);
}

} // namespace client
