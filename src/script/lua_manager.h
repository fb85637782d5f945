#pragma once

#include "core/game_component.h"
#include "core/singleton.h"
#include "event/game_event_dispatch.h"
#include "script/script_function.h"
#include "script/script_state.h"

#include <functional>

namespace client {

struct LuaConst {
    static constexpr const char* luaBundleName = "lua";
    static constexpr const char* luaRootFileName = "LuaRoot";
    static constexpr const char* luaEventListenByEventName = "OnEventListenByEventName";
    static constexpr const char* luaEventListenByTabAndFunc = "OnEventListenByTabAndFunc";
};

// The host of the scripts. All calls into them pass through two functions of the root script; what goes wrong
// there is logged and reaches no caller. Before a successful load every call does nothing. Main thread only.
class LuaManager : public IGameFrameComponent, public ScriptEventReceiver {
public:
    ~LuaManager() override { Release(); }

    // Opens the scripts anew for each load. Classes must have been exposed by then.
    using OpenSource = std::function<std::shared_ptr<ScriptSource>()>;
    void SetSource(OpenSource openSource) { m_OpenSource = std::move(openSource); }

    void Init() override {}
    void Update() override; // calls the root table's "Update" with the game time in seconds
    void Release() override;

    // Runs the root script in a fresh state and calls its "Start". False when it can't be run.
    bool LoadFile();
    void LuaGC(); // a full collection
    // To be called before the first turn of a battle, so that its scripts start alike on every client.
    void StartBattle();

    void DispatchEventToL(std::string_view eventName, Args params) override;
    void DispatchEventToLWithLuaTabName(std::string_view luaTabName, std::string_view funcName,
                                        Args params) override;

private:
    void Load();
    ScriptFunction RootFunction(const char* name);

    OpenSource m_OpenSource;
    std::shared_ptr<ScriptState> m_luaState;
    ScriptFunction m_luaFuncByEventName;
    ScriptFunction m_luaFuncByTabAndFunc;
};

} // namespace client
