/*
 * Serves the player who has fallen, and later the one who is out and watches his team.
 * DeathBarLogic chooses in each Update between two countdowns, the player's own revival from the
 * combat data and the time left on his grave, and shows the words that fit. EliminateLookLogic
 * keeps the camera off those who are eliminated, hides its parts under the big map and closes the
 * result tip after a while. Its two click methods pass straight on to SceneShowManager.
 */
#include "hud/status/fallen_player.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "core/clock.h"
#include "hud/map/little_map_logic.h"
#include "show/camera/camera_controller.h"
#include "show/scene/scene_show_manager.h"
#include "ui/framework/ui_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(DeathBarLogic, m_TimeLabel, m_BackWords, m_FriendWords)
CLIENT_COMPONENT_FIELDS(EliminateLookLogic)
CLIENT_COMPONENT_METHODS(EliminateLookLogic, OnClickNext, OnClickPrevious)

// How long friends can still help him up.
static int32_t SecondsToHelp(const Obj_MainPlayer* player) {
    // Graves are matched by their owner's object id. No player or no grave gives 0, which the
    // label shows as nothing.
    for (const Obj_Grave* grave : ObjRange<Obj_Grave>()) {
        if (player != nullptr && grave->OwnerObjID() == player->ObjID())
            return grave->SecondsLeft();
    }
    return 0;
}

void DeathBarLogic::Update() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const PlayerCombatData* data =
        player ? CombatManager::Instance().PlayerCombatDataContainer().GetTribeCombatData(player->Guid())
               : nullptr;
    const int32_t milliseconds = data ? data->ReviveTime : 0;
    const bool comesBack = milliseconds > 0;
    // Rounded up, so that 1 ms still reads 1 and 1001 ms reads 2; 0 never shows while time is
    // left.
    const int32_t seconds = comesBack ? (milliseconds + 999) / 1000 : SecondsToHelp(player);
    m_TimeLabel->SetText(seconds > 0 ? std::to_string(seconds) : "");
    m_BackWords->SetActive(comesBack);
    m_FriendWords->SetActive(!comesBack && player && !player->IsInRefuge()); // which has words of its own
}

void EliminateLookLogic::Update() {
    constexpr float WORDS_TIME = 4;
    if (CombatUtil::IsStatusEnd())
        return UIManager::CloseUI(UIDefine::EliminateLookPanel);
    // Tested every frame, so if the next one is out as well, the following Update moves on again.
    const CameraController* camera = SceneShowManager::Instance().GetCameraController();
    if (const Obj_Tribe* watched = camera ? camera->FocusPlayer() : nullptr;
        watched && watched->IsEliminated())
        OnClickNext();
    const auto shown = [](const UIPathData& panel) {
        const Node* node = UIManager::Instance()->GetUIObjByPath(panel.name);
        return node && node->IsActive() ? node : nullptr;
    };
    const bool isMapOpen = LittleMapLogic::IsBigMapOpen();
    for (Node* part : GetNode()->Children())
        part->SetActive(!isMapOpen);
    // Counts only while the tip is up and starts from 0 whenever it isn't, so a tip that opens
    // again gets its full four seconds.
    m_WordsTime = shown(UIDefine::BattleResultTip) ? m_WordsTime + Clock::DeltaTime() : 0;
    if (m_WordsTime > WORDS_TIME)
        UIManager::CloseUI(UIDefine::BattleResultTip);
}

void EliminateLookLogic::OnClickNext() {
    SceneShowManager::Instance().LookNextTeamMember();
}

void EliminateLookLogic::OnClickPrevious() {
    SceneShowManager::Instance().LookPrevTeamMember();
}

} // namespace client
