/*
 * Times the crossing between C++ and Lua: calls of a script function, a script's calls of a C++
 * method, and its reads of a property. The client's script layer runs against the same work done
 * by hand on Lua's C interface, with the same script text on both sides. Manager loads the
 * client's side once for all benchmarks, while each run by hand builds a PeerState. The property
 * reads have no peer.
 */
#include "core/pooled_obj.h"
#include "script/expose.h"
#include "script/lua_api.h"
#include "script/lua_manager.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

class Unit : public PooledObj {
public:
    // Returns the points left, not the damage. The division drops the fraction: 5 at 50 percent is
    // 250 / 100 = 2.
    int32_t Damage(int32_t amount, int32_t percent) { return m_Hp -= amount * percent / 100; }
    int32_t Hp() const { return m_Hp; }

private:
    int32_t m_Hp = 0;
};

// The 1000 rounds in each branch are the same 1000 by which the benchmarks multiply their items;
// change them together.
constexpr const char* ROOT = R"(
LuaRoot = {}
local sum = 0
function LuaRoot.OnEventListenByEventName(name, a, b) sum = sum + a + b end
function LuaRoot.OnEventListenByTabAndFunc(tab, func, a)
    if func == "Loop" then
        local unit = a
        for i = 1, 1000 do unit:Damage(i, 50) end
    elseif func == "Read" then
        local unit = a
        for i = 1, 1000 do sum = sum + unit.Hp end
    end
end
)";

struct Source : ScriptSource {
    std::vector<std::string> Files() override { return {"LuaRoot.lua"}; }
    std::optional<std::string> Read(const std::string&) override { return ROOT; }
};

LuaManager& Manager() {
    static LuaManager s_Manager;
    // Runs once, however many benchmarks call Manager. s_Manager has to stand before it, since
    // this initializer uses it.
    static const bool s_IsLoaded = [] {
        using C = Unit;
        static constexpr ScriptMember members[] = {SCRIPT_METHOD(C, Damage), SCRIPT_GETTER(C, Hp)};
        Expose<C, PooledObj>("Unit", members);
        s_Manager.SetSource([] { return std::make_shared<Source>(); });
        return s_Manager.LoadFile();
    }();
    if (!s_IsLoaded)
        std::abort();
    return s_Manager;
}

// The peers: the same by hand on the C interface, in a state of their own.

struct PeerState {
    lua_State* L = luaL_newstate();
    int traceback, byName, loop, read;
    PeerState() {
        luaL_openlibs(L);
        if (luaL_dostring(L, ROOT))
            std::abort();
        lua_getglobal(L, "debug");
        lua_getfield(L, -1, "traceback");
        // luaL_ref pops the function and keeps it from the garbage collector; the number fetches
        // it later without a lookup by name.
        traceback = luaL_ref(L, LUA_REGISTRYINDEX);
        lua_getglobal(L, "LuaRoot");
        lua_getfield(L, -1, "OnEventListenByEventName");
        byName = luaL_ref(L, LUA_REGISTRYINDEX);
        lua_getfield(L, -1, "OnEventListenByTabAndFunc");
        loop = luaL_ref(L, LUA_REGISTRYINDEX);
        lua_settop(L, 0);
    }
    ~PeerState() { lua_close(L); }
};

void CallScriptByHand(benchmark::State& state) {
    PeerState peer;
    lua_State* L = peer.L;
    for (auto _ : state) {
        lua_rawgeti(L, LUA_REGISTRYINDEX, peer.traceback);
        lua_rawgeti(L, LUA_REGISTRYINDEX, peer.byName);
        lua_pushstring(L, "MainPlayerDie");
        lua_pushinteger(L, 5);
        lua_pushnumber(L, 1.5);
        // The traceback lies at index 1, below the function and its three arguments, and serves as
        // the message handler. lua_pcall leaves it there, so the stack is emptied after each call.
        if (lua_pcall(L, 3, 0, 1))
            std::abort();
        lua_settop(L, 0);
    }
}
BENCHMARK(CallScriptByHand);

void CallScript(benchmark::State& state) {
    // Called only for its effect: the static dispatch below needs the loaded script, and loading
    // here keeps that out of the timing.
    Manager();
    for (auto _ : state)
        GameEventDispatch::DispatchEventToL("MainPlayerDie", 5, 1.5f);
}
BENCHMARK(CallScript);

int DamageByHand(lua_State* L) {
    // The userdata holds a pointer to the unit, not the unit itself, hence the double pointer. For
    // a value with another metatable, luaL_checkudata raises a Lua error.
    auto* unit = *static_cast<Unit**>(luaL_checkudata(L, 1, "Unit"));
    lua_pushinteger(L, unit->Damage(static_cast<int32_t>(luaL_checkinteger(L, 2)),
                                    static_cast<int32_t>(luaL_checkinteger(L, 3))));
    return 1;
}

void CallMethodByHand(benchmark::State& state) {
    PeerState peer;
    lua_State* L = peer.L;
    Unit unit;
    luaL_newmetatable(L, "Unit");
    lua_newtable(L);
    lua_pushcfunction(L, &DamageByHand);
    lua_setfield(L, -2, "Damage");
    // With a table as __index, Lua finds Damage without calling into C for the lookup.
    lua_setfield(L, -2, "__index");
    lua_pop(L, 1);
    for (auto _ : state) {
        lua_rawgeti(L, LUA_REGISTRYINDEX, peer.loop);
        lua_pushstring(L, "Unit");
        lua_pushstring(L, "Loop");
        *static_cast<Unit**>(lua_newuserdata(L, sizeof(Unit*))) = &unit;
        luaL_getmetatable(L, "Unit");
        lua_setmetatable(L, -2);
        if (lua_pcall(L, 3, 0, 0))
            std::abort();
    }
    state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(CallMethodByHand);

void CallMethod(benchmark::State& state) {
    Manager();
    Unit unit;
    for (auto _ : state)
        GameEventDispatch::DispatchEventToLWithLuaTabName("Unit", "Loop", &unit);
    state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(CallMethod);

void ReadProperty(benchmark::State& state) {
    Manager();
    Unit unit;
    for (auto _ : state)
        GameEventDispatch::DispatchEventToLWithLuaTabName("Unit", "Read", &unit);
    state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(ReadProperty);

} // namespace
} // namespace client
