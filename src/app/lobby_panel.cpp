/*
 * Runs a lobby panel with a list of ranks, a name to greet, a dance switch and a volume. Open()
 * waits for the launch, builds a row with its points for each rank and then sets m_IsReady. From
 * then on Update() shows or hides the content and has ShowTexts() fill in the words whenever the
 * language changes.
 */
#include "app/lobby_panel.h"

#include "app/battle_visit.h"
#include "app/procedure/game_procedure.h"
#include "app/procedure/procedure_state_launch.h"
#include "battle/local_battle.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_rank.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/build_config.h"
#include "core/clock.h"
#include "engine/sound/audio_source.h"
#include "event/event_define.h"
#include "lobby/user_account_data.h"
#include "lobby/user_preference_data.h"

namespace client {

CLIENT_COMPONENT_FIELDS(LobbyPanel, m_Stage, m_Content, m_Rank, m_Ranks, m_Name, m_Greeting, m_DanceText,
                        m_Volume)
CLIENT_COMPONENT_METHODS(LobbyPanel, ToggleDance, Greet, Fight, SetVolume, OpenSettings)

namespace {

enum TextId : int32_t { DANCE = 51003, SIT_DOWN = 51004, NAME_WANTED = 51005, GREETING = 51006 };
constexpr const char* SETTINGS_SCRIPT = "Settings";

} // namespace

Routine LobbyPanel::Open() {
    while (!ProcedureState_Launch::IsSuccess())
        co_await NextFrame();
    for (const auto& [id, rows] : TableManager::GetRank()) {
        const Node* row = m_Rank->Instantiate(m_Ranks->GetNode());
        row->Find("Points")->GetComponent<UILabel>()->SetText(std::to_string(rows[0]->LowSection));
    }
    // Comes after the rows are built, because ShowTexts(), which Update() may call from now on,
    // looks them up by number.
    m_IsReady = true;
    // Puts the control's present value into force before anybody moves it.
    SetVolume();
    if (!UserPreferenceData::Language() && !BattleVisit::IsOnItsWay())
        GameEventDispatch::DispatchEventToLWithLuaTabName(SETTINGS_SCRIPT, "AskLanguage");
}

void LobbyPanel::ShowTexts() {
    int32_t place = 0;
    for (const auto& [id, rows] : TableManager::GetRank()) {
        // Rows are found by their place, so the table must be walked in the same order as in
        // Open(), and its rows must be the first children.
        const Node* row = m_Ranks->GetNode()->Child(place++);
        row->Find("Name")->GetComponent<UILabel>()->SetText(TextHelper::GetStrDicByID(rows[0]->NameDic));
    }
    m_Name->m_DefaultText = TextHelper::GetStrDicByID(NAME_WANTED);
    m_Name->SetValue(std::string(m_Name->Value())); // shows it
    // 0 is neither DANCE nor SIT_DOWN, so Update() writes that text again in the new language.
    m_DanceTextId = 0;
}

// Signing in comes first, where there is a lobby server.
void LobbyPanel::Update() {
    if (m_IsReady)
        m_Content->SetActive(UserAccountData::IsLogin() || !BuildConfig::HasService());
    // The exchange returns the language shown before, so a change counts once. m_IsReady is asked
    // first, or a change would be used up before there are rows to name.
    if (m_IsReady && std::exchange(m_Language, TextHelper::CurLanguage()) != TextHelper::CurLanguage())
        ShowTexts();
    int32_t id = m_Stage->IsDancing() ? SIT_DOWN : DANCE;
    // The id is stored just while the content is active, so a text that changed while it was
    // hidden is set when it shows.
    if (m_Content->IsActive() && std::exchange(m_DanceTextId, id) != id)
        m_DanceText->SetText(TextHelper::GetStrDicByID(id));
}

void LobbyPanel::ToggleDance() {
    m_Stage->SetDancing(!m_Stage->IsDancing());
}

void LobbyPanel::Fight() {
    constexpr int32_t BATTLE = 11, TRIBES = 24;
    // The mask keeps the low 31 bits, so the cast can't give a negative seed.
    const auto seed = static_cast<int32_t>(Clock::UnixMilliseconds() & INT32_MAX);
    LocalBattle::Choose({BATTLE, TRIBES, seed, true});
    GameProcedure::ChangeScene(TableManager::GetCopySceneByID(BATTLE, 0)->SceneId);
}

void LobbyPanel::Greet() {
    if (m_Name->Value().empty())
        return;
    m_Greeting->SetText(TextHelper::GetStrDicByID(GREETING, TextHelper::GetFilterString(m_Name->Value())));
    m_Greeting->GetComponent<TypewriterEffect>()->ResetToBeginning();
    m_Name->SetSelected(false);
}

void LobbyPanel::OpenSettings() {
    GameEventDispatch::DispatchEventToLWithLuaTabName(SETTINGS_SCRIPT, "Open");
}

void LobbyPanel::SetVolume() {
    AudioListener::SetVolume(m_Volume->Value());
}

} // namespace client
