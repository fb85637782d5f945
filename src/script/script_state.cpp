/*
 * Owns one Lua state and loads scripts into it by name. Require looks in the SCRIPT_LOADED table,
 * and on a miss reads the text and lets Run execute it, with an environment of its own for files
 * in the battle folder. C++ calls a script function by PushTraceback, then the function and its
 * arguments, then Call. Require and Call count m_Depth, so that a Close from inside a script waits
 * until the outermost of them leaves.
 */
#include "script/script_state.h"

#include "core/log_util.h"
#include "script/lua_api.h"
#include "script/script_stack.h"

namespace client {

namespace {

constexpr std::string_view BATTLE_FOLDER = "Battle/";

// Unlike require, gives the script no result when the name is unknown; errors while loading are
// still thrown.
int FindScript(lua_State* L) {
    static constexpr ScriptMember s_Member{"FindScript", ScriptMemberKind::FUNCTION, nullptr};
    return InvokeScriptMember(
        L,
        [](lua_State* L, const ScriptMember&) {
            return ScriptState::Of(L).Require(L, std::string(Script::ToText(L, 1))) ? 1 : 0;
        },
        s_Member);
}

// Takes a script's value off the stack and keeps it under the script's name.
void SetLoaded(lua_State* L, std::string_view name) {
    // The value is at -3 once the table and the name lie above it. Storing nil forgets the script.
    lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_LOADED);
    Script::PushText(L, name);
    lua_pushvalue(L, -3);
    lua_rawset(L, -3);
    lua_pop(L, 2);
}

} // namespace

int RequireScript(lua_State* L) {
    static constexpr ScriptMember s_Member{"require", ScriptMemberKind::FUNCTION, nullptr};
    return InvokeScriptMember(
        L,
        [](lua_State* L, const ScriptMember&) {
            const std::string name(Script::ToText(L, 1));
            ScriptState& state = ScriptState::Of(L);
            // The function registered as "require" has no upvalue, which reads as false. A closure
            // with a true one is limited to battle scripts.
            const bool isInBattle = lua_toboolean(L, lua_upvalueindex(1));
            if (isInBattle && !state.IsBattleScript(name))
                throw ScriptError("there is no battle script " + name);
            if (!state.Require(L, name))
                throw ScriptError("there is no script " + name);
            return 1;
        },
        s_Member);
}

ScriptState::ScriptState(std::shared_ptr<ScriptSource> source)
    : m_Lua(luaL_newstate()), m_Source(std::move(source)) {
    if (!m_Lua)
        throw std::bad_alloc();
    lua_State* L = m_Lua;
    // Takes the registry's first places before anything else can.
    lua_pushlightuserdata(L, this);
    lua_rawseti(L, LUA_REGISTRYINDEX, SCRIPT_STATE);
    for (int place = SCRIPT_STATE + 1; place < SCRIPT_REGISTRY_SIZE; ++place) {
        lua_newtable(L);
        lua_rawseti(L, LUA_REGISTRYINDEX, place);
    }
    OpenScriptLibraries(L);
    InstallScriptClasses(L);
    lua_register(L, "require", &RequireScript);
    lua_register(L, "FindScript", &FindScript);
    KeepBattleOriginals(L);
    MakeBattleEnvironment(L);

    for (const std::string& path : m_Source->Files()) {
        // The name is the path without folders and ending: "Battle/Units/Wolf.lua" gives "Wolf".
        // Of two equal names the first path stays.
        const std::string file = path.substr(path.rfind('/') + 1);
        const auto [entry, isNew] = m_Paths.emplace(file.substr(0, file.rfind('.')), path);
        if (!isNew)
            LogUtil::ErrorLog("Two scripts have one name: {0} and {1}", entry->second, path);
    }
}

ScriptState::~ScriptState() {
    if (m_Lua)
        lua_close(m_Lua);
}

// Works from a coroutine as well, since all threads of a Lua state share the registry.
ScriptState& ScriptState::Of(lua_State* L) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_STATE);
    auto* state = static_cast<ScriptState*>(lua_touserdata(L, -1));
    lua_pop(L, 1);
    return *state;
}

// Lua can't be closed under a running call, so at a depth above 0 the object just holds on to
// itself until Leave closes it.
void ScriptState::Close() {
    m_IsClosing = true;
    if (m_Depth > 0) {
        m_Self = shared_from_this();
    } else if (m_Lua) {
        lua_close(m_Lua);
        m_Lua = nullptr;
    }
}

// True means that the state is closing, and at depth 0 Lua is gone and `this` may be destroyed
// with `self`. Callers must then touch neither.
bool ScriptState::Leave() {
    --m_Depth;
    if (!m_IsClosing)
        return false;
    if (m_Depth == 0) {
        const std::shared_ptr<ScriptState> self = std::move(m_Self);
        Close();
    }
    return true;
}

bool ScriptState::IsBattleScript(const std::string& name) const {
    const auto path = m_Paths.find(name);
    return path != m_Paths.end() && path->second.starts_with(BATTLE_FOLDER);
}

// A name's entry is nil before loading, false while its script runs and the script's value
// afterwards. If A needs B and B needs A, the second look at A finds false and throws. On true the
// value is on the top; on false nothing is left.
bool ScriptState::Require(lua_State* L, const std::string& name) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_LOADED);
    Script::PushText(L, name);
    lua_rawget(L, -2);
    lua_remove(L, -2);
    if (lua_toboolean(L, -1))
        return true;
    if (!lua_isnil(L, -1))
        throw ScriptError(name + " needs itself, perhaps through others");
    lua_pop(L, 1);

    const auto path = m_Paths.find(name);
    const std::optional<std::string> text =
        path == m_Paths.end() ? std::nullopt : m_Source->Read(path->second);
    if (!text)
        return false;
    lua_pushboolean(L, 0);
    SetLoaded(L, name);
    const int top = lua_gettop(L);
    // The script may close the state, which must last until its name is set.
    ++m_Depth;
    // Stands outside the try block, so that it leaves, and perhaps closes Lua, after the handler
    // has used the stack.
    const struct Leaving {
        ScriptState* state;
        ~Leaving() { state->Leave(); }
    } leaving{this};
    try {
        Run(L, path->second, *text);
    } catch (...) {
        // Drops what Run left behind and clears the mark, so that a later call can try again.
        lua_settop(L, top);
        lua_pushnil(L);
        SetLoaded(L, name);
        throw;
    }
    lua_pushvalue(L, -1);
    SetLoaded(L, name);
    return true;
}

void ScriptState::Run(lua_State* L, const std::string& path, const std::string& text) {
    // Compiled chunks aren't checked by the interpreter and could do anything.
    if (text.starts_with(LUA_SIGNATURE[0]))
        throw ScriptError(path + " is no text");
    lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_TRACEBACK);
    const int traceback = lua_gettop(L);
    int status = luaL_loadbuffer(L, text.data(), text.size(), ("@" + path).c_str());
    if (status == 0 && path.starts_with(BATTLE_FOLDER)) {
        CheckBattleScript(path, text);
        // Set before the chunk runs, as functions it creates inherit its environment.
        lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_BATTLE);
        lua_setfenv(L, -2);
    }
    if (status == 0)
        status = lua_pcall(L, 0, 1, traceback);
    if (status != 0)
        throw ScriptError(std::string(Script::ToText(L, -1)));
    if (m_IsClosing)
        throw ScriptError("the scripts were closed by " + path);
    // Nil or false would look like an unloaded or a running script in Require, so true takes their
    // place.
    if (!lua_toboolean(L, -1)) {
        lua_pop(L, 1);
        lua_pushboolean(L, 1);
    }
    lua_remove(L, traceback);
}

// Clears the entries, so the next Require reads and runs these scripts again.
void ScriptState::ForgetBattleScripts() {
    for (const auto& [name, path] : m_Paths) {
        if (path.starts_with(BATTLE_FOLDER)) {
            lua_pushnil(m_Lua);
            SetLoaded(m_Lua, name);
        }
    }
    MakeBattleEnvironment(m_Lua);
}

void ScriptState::PushTraceback() {
    if (m_Depth > 0) // else there is always room
        lua_checkstack(m_Lua, LUA_MINSTACK);
    lua_rawgeti(m_Lua, LUA_REGISTRYINDEX, SCRIPT_TRACEBACK);
}

ScriptState::Outcome ScriptState::Call(int arguments, int results) {
    lua_State* L = m_Lua;
    // The handler lies below the function and its arguments: with 2 arguments and a top of 4 it is
    // at 1. It stays on the stack after the call, below the results or the error, for the caller
    // to pop.
    const int traceback = lua_gettop(L) - arguments - 1;
    ++m_Depth;
    const int status = lua_pcall(L, arguments, results, traceback);
    if (status != 0)
        LogUtil::ErrorLog("{0}", Script::ToText(L, -1));
    // Comes after the error is logged, since its text lies on a stack that Leave may close.
    if (Leave())
        return Outcome::CLOSED;
    return status == 0 ? Outcome::DONE : Outcome::FAILED;
}

} // namespace client
