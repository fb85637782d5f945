/*
 * Registers with the script side what it may call of the phases, the scenes, the battle report,
 * the lobby and the registration panel, and has ExposeDevice add the device's functions first.
 * Each group is a static table of members, handed to Expose under the class name that scripts use.
 * The names in the tables are therefore a contract with the scripts: renaming a C++ method changes
 * what they have to call.
 */
#include "app/exposed/expose_application.h"

#include "app/battle/battle_report.h"
#include "app/game_manager.h"
#include "app/lobby/lobby_panel.h"
#include "app/lobby/lobby_stage.h"
#include "app/lobby/sign_in_panels.h"
#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "script/expose.h"

namespace client {

namespace {

// SceneManager is reached through its singleton, so the application object is handed over beside
// it. Scripts get the pair under two names, Instance and GetInstance, which both lead here.
ScriptPart<SceneManager> Scenes() {
    return {GameManager::gameManager(), &SceneManager::Instance()};
}

} // namespace

void ExposeApplication() {
    ExposeDevice();
    using P = GameProcedure;
    // The signature beside ChangeScene picks the overload that takes a scene number; the plain
    // entries need none.
    static constexpr ScriptMember procedure[] = {
        SCRIPT_METHOD(P, ForceUpdate),
        SCRIPT_METHOD(P, Login),
        SCRIPT_METHOD(P, Register),
        SCRIPT_METHOD(P, Logout),
        SCRIPT_OVERLOAD(P, ChangeScene, void(int32_t)),
        SCRIPT_METHOD(P, ChangeToLobbyScene),
    };
    Expose<P>("Game.Procedure.GameProcedure", procedure);
    using S = SceneManager;
    // RunningScene is bound as a property, so scripts read it like a field, while the other
    // entries are called.
    static constexpr ScriptMember scenes[] = {
        SCRIPT_CALL(S, "Instance", &Scenes),
        SCRIPT_METHOD(S, IsOnLobbyScene),
        SCRIPT_METHOD(S, IsOnLoadingScene),
        SCRIPT_METHOD(S, IsOnBattleScene),
        SCRIPT_METHOD(S, IsBattleScene),
        SCRIPT_METHOD(S, IsNextSceneBattleScene),
        SCRIPT_METHOD(S, GetNextLoadABSceneId),
        SCRIPT_METHOD(S, EnableNextSceneActivation),
        SCRIPT_METHOD(S, LoadInnerScene),
        SCRIPT_CALL(S, "GetInstance", &Scenes),
        SCRIPT_METHOD(S, LoadABScene),
        SCRIPT_METHOD(S, OnSceneEnter),
        SCRIPT_METHOD(S, OnSceneExit),
        ScriptBinder<&S::GetRunningScene, S>::Property("RunningScene"),
    };
    Expose<S>("Game.Scene.SceneManager", scenes);
    using R = BattleReport;
    // The entries with a name of their own are instances of one template, Count, each bound to
    // another member of PlayerCounts. A new counter needs only its member and a line here.
    static constexpr ScriptMember report[] = {
        SCRIPT_METHOD(R, HasPlayer),
        SCRIPT_METHOD(R, HasFallen),
        SCRIPT_METHOD(R, Rank),
        SCRIPT_METHOD(R, WavesOvercome),
        SCRIPT_METHOD(R, WaveCount),
        SCRIPT_METHOD(R, TribeCount),
        SCRIPT_METHOD(R, TeamCount),
        SCRIPT_METHOD(R, Shells),
        SCRIPT_METHOD(R, Blows),
        SCRIPT_METHOD(R, Hits),
        SCRIPT_METHOD(R, Seconds),
        SCRIPT_METHOD(R, Beaten),
        SCRIPT_CALL(R, "EliminateTribeNum", &R::Count<&PlayerCounts::EliminateTribeNum>),
        SCRIPT_CALL(R, "EliminateMerNum", &R::Count<&PlayerCounts::EliminateMerNum>),
        SCRIPT_CALL(R, "MaxMerNum", &R::Count<&PlayerCounts::MaxMerNum>),
        SCRIPT_CALL(R, "SaveOtherCount", &R::Count<&PlayerCounts::SaveOtherCount>),
        SCRIPT_CALL(R, "AltarCount", &R::Count<&PlayerCounts::AltarCount>),
        SCRIPT_CALL(R, "CampsiteCount", &R::Count<&PlayerCounts::CampsiteCount>),
        SCRIPT_CALL(R, "DodgeCount", &R::Count<&PlayerCounts::DodgeCount>),
    };
    Expose<R>("Game.UI.BattleReport", report);
    // Seat belongs to LobbyStage, yet scripts find it under the panel's class name, beside
    // FightBots.
    static constexpr ScriptMember lobby[] = {SCRIPT_METHOD(LobbyPanel, FightBots),
                                             SCRIPT_METHOD(LobbyStage, Seat)};
    Expose<LobbyPanel, Component>("Game.UI.LobbyPanel", lobby);
    static constexpr ScriptMember registration[] = {SCRIPT_METHOD(RegisterPanel, ShowError),
                                                    SCRIPT_METHOD(RegisterPanel, OfferNames)};
    Expose<RegisterPanel, Component>("Game.UI.RegisterPanel", registration);
}

} // namespace client
