/*
 * Shows the lobby's content once the launch has succeeded and has the script Lobby fill it. Open()
 * waits for the launch and sets m_IsReady; from then on Update() decides in each frame whether the
 * content shows, and calls the script when it appears or the language changes. FightBots() stores
 * the chosen battle and then changes to its scene.
 */
#include "app/lobby/lobby_panel.h"

#include "app/battle/battle_visit.h"
#include "app/procedure/game_procedure.h"
#include "app/procedure/procedure_state_launch.h"
#include "battle/local_battle.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/table_manager.h"
#include "config/tables/utils_tables.h"
#include "config/text/text_helper.h"
#include "core/build_config.h"
#include "core/clock.h"
#include "event/game_event_dispatch.h"
#include "lobby/user_account_data.h"

namespace client {

CLIENT_COMPONENT_FIELDS(LobbyPanel, m_Content)

Routine LobbyPanel::Open() {
    while (!ProcedureState_Launch::IsSuccess())
        co_await NextFrame();
    m_IsReady = true;
    if (!BattleVisit::IsOnItsWay())
        GameEventDispatch::DispatchEventToLWithLuaTabName("Settings", "Greet", !BuildConfig::HasService());
}

void LobbyPanel::Update() {
    const bool isOnline = UserAccountData::IsLogin();
    const bool isShown = m_IsReady && (isOnline || !BuildConfig::HasService());
    // Read before SetActive() below, or content that has just appeared would pass for old and the
    // script might not be called.
    const bool isNew = isShown && !m_Content->IsActive();
    m_Content->SetActive(isShown);
    if (isShown &&
        (std::exchange(m_Language, TextHelper::CurLanguage()) != TextHelper::CurLanguage() || isNew))
        GameEventDispatch::DispatchEventToLWithLuaTabName("Lobby", "Show", m_Content, isOnline);
}

void LobbyPanel::FightBots(int32_t copySceneId) {
    const Tab_CopyScene* battle = TableManager::GetCopySceneByID(copySceneId, 0);
    if (!battle)
        throw ArgumentError("there is no battle " + std::to_string(copySceneId));
    // A battle with 10 team places gets 10 tribes; one without places gets 24.
    const int32_t places = Utils::GetTeamPlaces(*battle), tribes = places > 0 ? places : 24;
    const auto seed = static_cast<int32_t>(Clock::UnixMilliseconds() & INT32_MAX);
    LocalBattle::Choose({copySceneId, tribes, seed, true});
    GameProcedure::ChangeScene(battle->SceneId);
}

} // namespace client
