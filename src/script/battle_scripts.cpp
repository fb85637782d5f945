#include "core/text.h"
#include "script/lua_api.h"
#include "script/script_stack.h"

#include <algorithm>

namespace client {

namespace {

// What battle scripts find, by where it lies among the globals. Everything here gives the same on every
// client: no clock, no random source but the battle's, no count of memory, no file, no function that machines
// round differently. Classes of the battle belong below Game.Logic.
struct Group {
    std::string_view table;
    std::initializer_list<const char*> names;
};
constexpr Group FOUND[] = {
    {"",
     {"assert", "error", "getmetatable", "ipairs", "pcall", "print", "rawget", "rawequal", "rawset", "select",
      "tonumber", "type", "unpack", "setmetatable", "xpcall", "IsNil", "Guard", "coroutine"}},
    {"math", {"abs", "ceil", "floor", "fmod", "huge", "max", "min", "modf"}},
    {"table", {"concat", "insert", "maxn", "remove", "sort"}},
    {"string",
     {"byte", "char", "find", "format", "gmatch", "gsub", "len", "lower", "match", "rep", "reverse", "sub",
      "upper"}},
    {"Game", {"Logic", "MyFactor", "MyInt2", "MyInt3", "PooledObj", "GlobalConfig"}},
    {"Game.Table", {"TableManager"}},
    {"Game.LogUtil", {"DebugLog", "ErrorLog", "LogAI", "TextLog", "WarningLog"}},
    {"Game.Lua.LuaDataUtil", {"GetSkillRandomValue"}},
    {"Game.Utils",
     {"CalArcLength",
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
      "TryGetValueInArrayOverLast"}},
};
// These read or write files, or are for screens.
constexpr Group NOT_FOUND[] = {{"Game.GlobalConfig", {"AddOrUpdate", "Init", "Save"}},
                               {"Game.Table.TableManager", {"InitTable", "ReaderPList"}},
                               {"Game.Logic.Combat.CombatDataContainer", {"Create", "TryAddTeamCombatData"}}};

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

// A table's keys lie in an order that depends on what else it ever held, so battle scripts walk them sorted.
struct Key {
    int type = LUA_TNIL;
    double number = 0; // also of true and false
    std::string_view text = {};
    auto operator<=>(const Key&) const = default;
};

Key KeyAt(lua_State* L, int index) {
    switch (const int type = lua_type(L, index)) {
    case LUA_TNIL:
        return {};
    case LUA_TBOOLEAN:
        return {type, static_cast<double>(lua_toboolean(L, index))};
    case LUA_TNUMBER:
        return {type, lua_tonumber(L, index)};
    case LUA_TSTRING:
        return {type, 0, Script::ToText(L, index)};
    default:
        luaL_error(L, "battle scripts can't walk a table with a %s as key: its order differs between clients",
                   lua_typename(L, type));
        return {};
    }
}

int Next(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    lua_settop(L, 2);
    const Key last = KeyAt(L, 2);
    Key next;
    lua_pushnil(L);
    for (lua_pushnil(L); lua_next(L, 1); lua_pop(L, 1)) {
        const Key key = KeyAt(L, -2);
        if (last < key && (next.type == LUA_TNIL || key < next)) {
            next = key;
            lua_pushvalue(L, -2);
            lua_replace(L, 3);
        }
    }
    if (next.type == LUA_TNIL)
        return 1;
    lua_pushvalue(L, 3);
    lua_rawget(L, 1);
    return 2;
}

// Upvalues: the sorted keys, and how many were walked. Those that are gone by now are passed over.
int NextSorted(lua_State* L) {
    auto position = static_cast<int>(lua_tointeger(L, lua_upvalueindex(2)));
    do {
        lua_settop(L, 1);
        lua_rawgeti(L, lua_upvalueindex(1), ++position);
        if (lua_isnil(L, 2))
            return 1;
        lua_pushvalue(L, 2);
        lua_rawget(L, 1);
    } while (lua_isnil(L, 3));
    lua_pushinteger(L, position);
    lua_replace(L, lua_upvalueindex(2));
    return 2;
}

int Pairs(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    lua_settop(L, 1);
    lua_newtable(L);
    // Static, as an error of the interpreter would not free it.
    static std::vector<std::pair<Key, int>> s_Keys;
    s_Keys.clear();
    for (lua_pushnil(L); lua_next(L, 1); lua_pop(L, 1)) {
        s_Keys.emplace_back(KeyAt(L, -2), static_cast<int>(s_Keys.size()) + 1);
        lua_pushvalue(L, -2);
        lua_rawseti(L, 2, s_Keys.back().second);
    }
    if (!std::is_sorted(s_Keys.begin(), s_Keys.end())) {
        std::sort(s_Keys.begin(), s_Keys.end());
        lua_createtable(L, static_cast<int>(s_Keys.size()), 0);
        for (size_t i = 0; i < s_Keys.size(); ++i) {
            lua_rawgeti(L, 2, s_Keys[i].second);
            lua_rawseti(L, 3, static_cast<int>(i) + 1);
        }
    }
    lua_pushinteger(L, 0);
    lua_pushcclosure(L, &NextSorted, 2);
    lua_pushvalue(L, 1);
    return 2;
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

// The methods of texts. Screens may add to them, so battle scripts find those of the battle's own library.
int IndexText(lua_State* L) {
    lua_Debug caller;
    bool isInBattle = false;
    if (lua_getstack(L, 1, &caller) && lua_getinfo(L, "f", &caller)) {
        lua_getfenv(L, -1);
        lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_BATTLE);
        isInBattle = lua_rawequal(L, -1, -2);
    }
    lua_pushvalue(L, 2);
    lua_gettable(L, lua_upvalueindex(isInBattle ? 1 : 2));
    return 1;
}

// Puts a copy in place of the table on the top, and of all tables in it. Their metatables are out of the
// scripts' reach and shared.
void CopyTable(lua_State* L) {
    luaL_checkstack(L, 8, "tables of classes");
    lua_newtable(L);
    for (lua_pushnil(L); lua_next(L, -3);) {
        if (lua_istable(L, -1))
            CopyTable(L);
        lua_pushvalue(L, -2);
        lua_insert(L, -2);
        lua_rawset(L, -4);
    }
    if (lua_getmetatable(L, -2))
        lua_setmetatable(L, -2);
    lua_remove(L, -2);
}

// Copies the group's members from the globals into the table on the top. What this program lacks is left out.
void CopyGroup(lua_State* L, const Group& group) {
    PushNamespace(L, -1, group.table);
    PushNamespace(L, LUA_GLOBALSINDEX, group.table);
    for (const char* name : group.names) {
        lua_pushstring(L, name);
        lua_pushvalue(L, -1);
        lua_rawget(L, -3);
        if (lua_istable(L, -1))
            CopyTable(L);
        lua_rawset(L, -4);
    }
    lua_pop(L, 2);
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

void KeepBattleOriginals(lua_State* L) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_BATTLE_ORIGINALS);
    for (const Group& group : FOUND)
        CopyGroup(L, group);
    for (const auto& [table, names] : NOT_FOUND) {
        PushNamespace(L, -1, table);
        for (const char* name : names) {
            lua_pushnil(L);
            lua_setfield(L, -2, name);
        }
        lua_pop(L, 1);
    }
    lua_pushboolean(L, 1); // finds battle scripts only
    lua_pushcclosure(L, &RequireScript, 1);
    lua_setfield(L, -2, "require");
    constexpr luaL_Reg own[] = {{"tostring", &ToString}, {"next", &Next}, {"pairs", &Pairs}};
    for (const luaL_Reg& function : own) {
        lua_pushcfunction(L, function.func);
        lua_setfield(L, -2, function.name);
    }

    lua_pushliteral(L, "");
    lua_getmetatable(L, -1);
    lua_getfield(L, -3, LUA_STRLIBNAME);
    lua_getglobal(L, LUA_STRLIBNAME);
    lua_pushcclosure(L, &IndexText, 2);
    lua_setfield(L, -2, "__index");
    lua_pushboolean(L, 0);
    lua_setfield(L, -2, "__metatable");
    lua_pop(L, 3);
}

void MakeBattleEnvironment(lua_State* L) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_BATTLE_ORIGINALS);
    CopyTable(L);
    lua_pushvalue(L, -1);
    lua_setfield(L, -2, "_G");
    lua_rawseti(L, LUA_REGISTRYINDEX, SCRIPT_BATTLE);
}

} // namespace client
