/*
 * Owns the interpreter's state, loads the root script into it and carries the game's calls to the
 * scripts. Load fetches two functions of the root table, and the dispatch methods send every event
 * through one of them by way of Call. Load begins with Release, and a failed load ends with it, so
 * no half-loaded state remains.
 */
#include "script/lua_manager.h"

#include "core/clock.h"
#include "core/errors.h"
#include "core/log_util.h"
#include "event/event_define.h"
#include "script/exposed/exposed.h"
#include "script/lua_api.h"
#include "script/script_stack.h"

namespace client {

namespace {

void Call(const ScriptFunction& function, std::initializer_list<std::string_view> names, Args params) {
    try {
        ScriptCalling calling(function);
        lua_State* L = calling.Lua();
        // No interpreter stands behind an empty function, as before a load.
        if (!L)
            return;
        for (std::string_view name : names)
            Script::PushText(L, name);
        for (const Value& param : params)
            Script::PushValue(L, param);
        // The count must match what was pushed: a table name, a function name and one value make
        // 3. No results are asked for.
        calling.Run(static_cast<int>(names.size() + params.size()), 0);
    } catch (...) {
        Script::LogError();
    }
}

} // namespace

// The functions refer into the state, so they are dropped while it is still open. Close is called
// explicitly because reset() gives up only this manager's share. Works without a state too.
void LuaManager::Release() {
    m_luaFuncByEventName = ScriptFunction();
    m_luaFuncByTabAndFunc = ScriptFunction();
    if (m_luaState)
        m_luaState->Close();
    m_luaState.reset();
    GameEventDispatch::RemoveScripts(this);
}

bool LuaManager::LoadFile() {
    try {
        Load();
    } catch (...) {
        LogUtil::ErrorLog("Lua Load Failed, Exception:{0}", CurrentErrorText());
        Release();
        return false;
    }
    // Call logs errors of this first event itself, so they don't change the result.
    DispatchEventToLWithLuaTabName(LuaConst::luaRootFileName, CLEventDefine::UI_Start, {});
    return true;
}

void LuaManager::Load() {
    Release();
    // A static's initializer runs once, so later loads don't expose the classes again. If it
    // throws, the next load tries it anew.
    static const bool s_IsExposed = (ExposeLowerLayers(), true);
    (void)s_IsExposed;
    if (!m_OpenSource)
        throw ScriptError("there is no source of scripts");
    m_luaState = std::make_shared<ScriptState>(m_OpenSource());
    lua_State* L = m_luaState->Lua();
    if (!m_luaState->Require(L, LuaConst::luaRootFileName))
        throw ScriptError("there is no root script");
    lua_settop(L, 0);
    m_luaFuncByEventName = RootFunction(LuaConst::luaEventListenByEventName);
    m_luaFuncByTabAndFunc = RootFunction(LuaConst::luaEventListenByTabAndFunc);
    // Comes last, so that events arrive only when both functions have been looked up.
    GameEventDispatch::SetScripts(this);
}

// Looks up the root table among the globals, then the name in it. A missing function is logged and
// gives an empty one, which doesn't fail the load.
ScriptFunction LuaManager::RootFunction(const char* name) {
    lua_State* L = m_luaState->Lua();
    // Read as they lie: scripts may have made missing globals an error, which nothing would catch here.
    lua_pushstring(L, LuaConst::luaRootFileName);
    lua_rawget(L, LUA_GLOBALSINDEX);
    if (lua_istable(L, -1)) {
        lua_pushstring(L, name);
        lua_rawget(L, -2);
    }
    ScriptFunction function;
    if (lua_isfunction(L, -1))
        function = ScriptFunction(L, -1);
    else
        LogUtil::ErrorLog("The root script has no function {0}.{1}", LuaConst::luaRootFileName, name);
    lua_settop(L, 0);
    return function;
}

void LuaManager::Update() {
    const Value time(Clock::Time());
    DispatchEventToLWithLuaTabName(LuaConst::luaRootFileName, CLEventDefine::UI_Update, Args(&time, 1));
}

void LuaManager::LuaGC() {
    if (m_luaState)
        lua_gc(m_luaState->Lua(), LUA_GCCOLLECT, 0);
}

void LuaManager::StartBattle() {
    if (!m_luaState)
        return;
    m_luaState->ForgetBattleScripts();
    DispatchEventToLWithLuaTabName(LuaConst::luaRootFileName, "ForgetScripts", {});
}

void LuaManager::DispatchEventToL(std::string_view eventName, Args params) {
    const Value none; // arrives in place of no values
    // Named, because Args only points to it during the call. An event without values thus still
    // passes 2 arguments: its name and this empty value.
    Call(m_luaFuncByEventName, {eventName}, params.empty() ? Args(&none, 1) : params);
}

void LuaManager::DispatchEventToLWithLuaTabName(std::string_view luaTabName, std::string_view funcName,
                                                Args params) {
    Call(m_luaFuncByTabAndFunc, {luaTabName, funcName}, params);
}

} // namespace client
