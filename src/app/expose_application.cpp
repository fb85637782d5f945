/*
 * Registers with the script side the methods of the application's phases, its scenes and the
 * registration panel that scripts may call. Each class gets a static table of members, which
 * Expose takes together with the class name that scripts use.
 */
#include "app/expose_application.h"

#include "app/game_manager.h"
#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "app/sign_in_panels.h"
#include "script/expose.h"

namespace client {

namespace {

// Pairs the scene singleton with the application object; scripts get at it by calling Instance.
ScriptPart<SceneManager> Scenes() {
    return {GameManager::gameManager(), &SceneManager::Instance()};
}

} // namespace

void ExposeApplication() {
    using P = GameProcedure;
    // ChangeScene is entered with its signature, which picks the overload that takes Args.
    static constexpr ScriptMember procedure[] = {
        SCRIPT_METHOD(P, ForceUpdate),
        SCRIPT_METHOD(P, Login),
        SCRIPT_METHOD(P, Register),
        SCRIPT_METHOD(P, Logout),
        SCRIPT_OVERLOAD(P, ChangeScene, void(Args)),
    };
    Expose<P>("Game.Procedure.GameProcedure", procedure);
    using S = SceneManager;
    static constexpr ScriptMember scenes[] = {
        SCRIPT_CALL(S, "Instance", &Scenes),    SCRIPT_METHOD(S, IsOnLobbyScene),
        SCRIPT_METHOD(S, IsOnLoadingScene),     SCRIPT_METHOD(S, IsOnBattleScene),
        SCRIPT_METHOD(S, IsBattleScene),        SCRIPT_METHOD(S, IsNextSceneBattleScene),
        SCRIPT_METHOD(S, GetNextLoadABSceneId), SCRIPT_METHOD(S, EnableNextSceneActivation),
        SCRIPT_METHOD(S, LoadInnerScene),
    };
    Expose<S>("Game.Scene.SceneManager", scenes);
    static constexpr ScriptMember registration[] = {SCRIPT_METHOD(RegisterPanel, ShowError)};
    Expose<RegisterPanel, Component>("Game.UI.RegisterPanel", registration);
}

} // namespace client
