#include "script/script_state.h"

#include "core/log_util.h"
#include "script/lua_api.h"
#include "script/script_stack.h"

namespace client {

namespace {

constexpr std::string_view BATTLE_FOLDER = "Battle/";

int RequireScript(lua_State* L) {
    static constexpr ScriptMember s_Member{"require", ScriptMemberKind::FUNCTION, nullptr};
    return InvokeScriptMember(
        L,
        [](lua_State* L, const ScriptMember&) {
            const std::string name(Script::ToText(L, 1));
            if (!ScriptState::Of(L).Require(L, name))
                throw ScriptError("there is no script " + name);
            return 1;
        },
        s_Member);
}

int FindScript(lua_State* L) {
    static constexpr ScriptMember s_Member{"FindScript", ScriptMemberKind::FUNCTION, nullptr};
    return InvokeScriptMember(
        L,
        [](lua_State* L, const ScriptMember&) {
            return ScriptState::Of(L).Require(L, std::string(Script::ToText(L, 1))) ? 1 : 0;
        },
        s_Member);
}

} // namespace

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
    MakeBattleEnvironment(L);

    for (const std::string& path : m_Source->Files()) {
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

ScriptState& ScriptState::Of(lua_State* L) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_STATE);
    auto* state = static_cast<ScriptState*>(lua_touserdata(L, -1));
    lua_pop(L, 1);
    return *state;
}

void ScriptState::Close() {
    m_IsClosing = true;
    if (m_Depth > 0) {
        m_Self = shared_from_this();
    } else if (m_Lua) {
        lua_close(m_Lua);
        m_Lua = nullptr;
    }
}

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

bool ScriptState::Require(lua_State* L, const std::string& name) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_LOADED);
    Script::PushText(L, name);
    lua_rawget(L, -2);
    if (!lua_isnil(L, -1)) {
        lua_remove(L, -2);
        return true;
    }
    lua_pop(L, 2);

    const auto path = m_Paths.find(name);
    const std::optional<std::string> text =
        path == m_Paths.end() ? std::nullopt : m_Source->Read(path->second);
    if (!text)
        return false;
    // Compiled chunks aren't checked by the interpreter and could do anything.
    if (text->starts_with(LUA_SIGNATURE[0]))
        throw ScriptError(path->second + " is no text");
    const int top = lua_gettop(L);
    lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_TRACEBACK);
    int status = luaL_loadbuffer(L, text->data(), text->size(), ("@" + path->second).c_str());
    if (status == 0 && path->second.starts_with(BATTLE_FOLDER)) {
        lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_BATTLE);
        lua_setfenv(L, -2);
    }
    if (status == 0) {
        ++m_Depth;
        status = lua_pcall(L, 0, 1, top + 1);
        if (Leave())
            throw ScriptError("the scripts were closed by " + path->second);
    }
    if (status != 0) {
        const std::string error(Script::ToText(L, -1));
        lua_settop(L, top);
        throw ScriptError(error);
    }
    if (lua_isnil(L, -1)) {
        lua_pop(L, 1);
        lua_pushboolean(L, 1);
    }
    lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_LOADED);
    Script::PushText(L, name);
    lua_pushvalue(L, -3);
    lua_rawset(L, -3);
    lua_pop(L, 1);
    lua_remove(L, top + 1);
    return true;
}

void ScriptState::ForgetBattleScripts() {
    lua_rawgeti(m_Lua, LUA_REGISTRYINDEX, SCRIPT_LOADED);
    for (const auto& [name, path] : m_Paths) {
        if (path.starts_with(BATTLE_FOLDER)) {
            Script::PushText(m_Lua, name);
            lua_pushnil(m_Lua);
            lua_rawset(m_Lua, -3);
        }
    }
    lua_pop(m_Lua, 1);
    MakeBattleEnvironment(m_Lua);
}

void ScriptState::PushTraceback() {
    if (m_Depth > 0) // else there is always room
        lua_checkstack(m_Lua, LUA_MINSTACK);
    lua_rawgeti(m_Lua, LUA_REGISTRYINDEX, SCRIPT_TRACEBACK);
}

ScriptState::Outcome ScriptState::Call(int arguments, int results) {
    lua_State* L = m_Lua;
    const int traceback = lua_gettop(L) - arguments - 1;
    ++m_Depth;
    const int status = lua_pcall(L, arguments, results, traceback);
    if (status != 0)
        LogUtil::ErrorLog("{0}", Script::ToText(L, -1));
    if (Leave())
        return Outcome::CLOSED;
    return status == 0 ? Outcome::DONE : Outcome::FAILED;
}

} // namespace client
