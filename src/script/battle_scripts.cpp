#include "core/text.h"
#include "script/lua_api.h"

#include <algorithm>

namespace client {

namespace {

// What battle scripts find. Everything here gives the same on every client: no clock, no random source but
// the battle's, no count of memory, no file, no function that machines round differently.
constexpr const char* FUNCTIONS[] = {"assert",   "error",  "getmetatable", "ipairs",       "pcall",
                                     "print",    "rawget", "rawequal",     "rawset",       "select",
                                     "tonumber", "type",   "unpack",       "setmetatable", "xpcall",
                                     "IsNil",    "Guard",  "coroutine"};
constexpr const char* MATH[] = {"abs", "ceil", "floor", "fmod", "huge", "max", "min", "modf"};
constexpr const char* TABLE[] = {"concat", "insert", "maxn", "remove", "sort"};
constexpr const char* STRING[] = {"byte",  "char",  "find", "format",  "gmatch", "gsub", "len",
                                  "lower", "match", "rep",  "reverse", "sub",    "upper"};

constexpr const char* CLASSES[] = {"Logic", "MyFactor", "MyInt2", "MyInt3", "PooledObj"};
constexpr const char* LOG[] = {"DebugLog", "ErrorLog", "LogAI", "TextLog", "WarningLog"};
constexpr const char* UTILS[] = {"CalArcLength",
                                 "CalculateHorizontalAbsDegAngle",
                                 "CalculateHorizontalDegAngle",
                                 "CalculateIsTargetInCircle",
                                 "CalculateIsTargetInRecangle",
                                 "CalculateIsTargetInSector",
                                 "FormatAngle",
                                 "GetDistance",
                                 "GetHorizontalDistance",
                                 "GetHorizontalIntDistance",
                                 "GetHorizontalSqrDistance",
                                 "GetRandomMyInt2PosExpectOrigin",
                                 "GetRandomMyInt3PosExpectOrigin",
                                 "GetRandomPosByCircle",
                                 "GetSpeedRate",
                                 "GetSynchronizeNumber",
                                 "GetVec3ByAngle",
                                 "IsSameFloat",
                                 "IsSameVector3",
                                 "TryGetValueInArrayOverLast"};
// These read or write files.
constexpr const char* NOT_OF_SETTINGS[] = {"AddOrUpdate", "Init", "Save"};
constexpr const char* NOT_OF_TABLES[] = {"InitTable", "ReaderPList"};

// What a script can't do without its results differing between clients.
struct Refused {
    std::string_view text;
    const char* reason;
};
constexpr const char* WEAK_TABLES = "when weak tables lose their entries depends on the memory";
constexpr Refused REFUSED[] = {{"^", "machines round powers differently"},
                               {"__mode", WEAK_TABLES},
                               {"'__mode'", WEAK_TABLES}, // as in t['__mode']
                               {"\"__mode\"", WEAK_TABLES}};

// Walks by keys whose place in a table depends on memory addresses are errors.
int Next(lua_State* L) {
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

int Pairs(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    lua_pushvalue(L, lua_upvalueindex(1));
    lua_pushvalue(L, 1);
    lua_pushnil(L);
    return 3;
}

// Without the addresses of tables and functions.
int ToString(lua_State* L) {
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

// Copies a class without some of its members from the table below the top to the one on the top.
void CopyClassWithout(lua_State* L, const char* name, std::span<const char* const> members) {
    lua_getfield(L, -2, name);
    lua_newtable(L);
    for (lua_pushnil(L); lua_next(L, -3);) {
        lua_pushvalue(L, -2);
        lua_insert(L, -2);
        lua_rawset(L, -4);
    }
    for (const char* member : members) {
        lua_pushnil(L);
        lua_setfield(L, -2, member);
    }
    if (lua_getmetatable(L, -2))
        lua_setmetatable(L, -2);
    lua_remove(L, -2);
    lua_setfield(L, -2, name);
}

// The end of the text in long brackets, "[[...]]" or "[==[...]==]", that starts here; `start` when none does.
size_t EndOfLongText(std::string_view text, size_t start) {
    const size_t second = text.find_first_not_of('=', start + 1);
    if (start >= text.size() || text[start] != '[' || second == text.npos || text[second] != '[')
        return start;
    const std::string close = "]" + std::string(second - start - 1, '=') + "]";
    return std::min(text.find(close, second), text.size() - close.size()) + close.size();
}

// The end of the comment or text that starts here; `start` when none does.
size_t EndOfCommentOrText(std::string_view text, size_t start) {
    if (text.substr(start, 2) == "--") {
        const size_t end = EndOfLongText(text, start + 2);
        return end > start + 2 ? end : std::min(text.find('\n', start), text.size());
    }
    if (text[start] != '"' && text[start] != '\'')
        return EndOfLongText(text, start);
    size_t end = start + 1;
    while (end < text.size() && text[end] != text[start])
        end += text[end] == '\\' ? 2 : 1;
    return end + 1;
}

} // namespace

void CheckBattleScript(std::string_view path, std::string_view text) {
    for (size_t i = 0; i < text.size();) {
        for (const Refused& refused : REFUSED) {
            if (text.substr(i).starts_with(refused.text))
                throw ScriptError(Text::Format("{0}:{1}: battle scripts can't use {2}: {3}", path,
                                               1 + std::count(text.begin(), text.begin() + i, '\n'),
                                               refused.text, refused.reason));
        }
        i = std::max(EndOfCommentOrText(text, i), i + 1);
    }
}

void MakeBattleEnvironment(lua_State* L) {
    lua_pushvalue(L, LUA_GLOBALSINDEX);
    lua_newtable(L);
    CopyFields(L, FUNCTIONS);
    CopyPart(L, "math", MATH);
    CopyPart(L, "table", TABLE);
    CopyPart(L, "string", STRING);

    lua_getglobal(L, "Game");
    lua_newtable(L);
    CopyFields(L, CLASSES);
    CopyPart(L, "LogUtil", LOG);
    CopyPart(L, "Utils", UTILS);
    CopyClassWithout(L, "GlobalConfig", NOT_OF_SETTINGS);
    lua_getfield(L, -2, "Table");
    lua_newtable(L);
    CopyClassWithout(L, "TableManager", NOT_OF_TABLES);
    lua_setfield(L, -3, "Table");
    lua_pop(L, 1);
    lua_setfield(L, -3, "Game");
    lua_pop(L, 1);

    lua_pushvalue(L, -1);
    lua_setfield(L, -2, "_G");
    lua_pushboolean(L, 1); // finds battle scripts only
    lua_pushcclosure(L, &RequireScript, 1);
    lua_setfield(L, -2, "require");
    lua_pushcfunction(L, &ToString);
    lua_setfield(L, -2, "tostring");
    lua_pushcfunction(L, &Next);
    lua_pushvalue(L, -1);
    lua_setfield(L, -3, "next");
    lua_pushcclosure(L, &Pairs, 1);
    lua_setfield(L, -2, "pairs");
    lua_rawseti(L, LUA_REGISTRYINDEX, SCRIPT_BATTLE);
    lua_pop(L, 1);
}

} // namespace client
