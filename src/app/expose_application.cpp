#include "app/expose_application.h"

#include "app/procedure/game_procedure.h"
#include "app/sign_in_panels.h"
#include "script/expose.h"

namespace client {

void ExposeApplication() {
    using P = GameProcedure;
    static constexpr ScriptMember procedure[] = {
        SCRIPT_METHOD(P, ForceUpdate),
        SCRIPT_METHOD(P, Login),
        SCRIPT_METHOD(P, Register),
        SCRIPT_METHOD(P, Logout),
        SCRIPT_OVERLOAD(P, ChangeScene, void(Args)),
    };
    Expose<P>("Game.Procedure.GameProcedure", procedure);
    static constexpr ScriptMember registration[] = {SCRIPT_METHOD(RegisterPanel, ShowError)};
    Expose<RegisterPanel, Component>("Game.UI.RegisterPanel", registration);
}

} // namespace client
