#include "bridge/bridge.h"
#include "script/expose.h"
#include "ui/framework/ui_manager.h"

namespace client {

namespace {

using M = UIManager;

bool ShowUI(const std::string& path, int32_t type) {
    return M::ShowUI(path, type);
}

} // namespace

void ExposePanels() {
    static constexpr ScriptMember members[] = {
        SCRIPT_CALL(M, "ShowUI", &ShowUI),    SCRIPT_OVERLOAD(M, CloseUI, void(const std::string&, int32_t)),
        SCRIPT_METHOD(M, ShowSplashPanel),    SCRIPT_METHOD(M, ShowLaunchPanel),
        SCRIPT_METHOD(M, CloseLoadingPanel),  SCRIPT_METHOD(M, IsShowLoadingPanel),
        SCRIPT_METHOD(M, EnableAllUIVisible), SCRIPT_METHOD(M, CloseBattleBaseAndTipUI),
    };
    Expose<M, Component>("Game.UI.UIManager", members);
}

} // namespace client
