/*
 * Shows the number of flints and a mark that lights up when they are wanted. The number and the
 * campsite are read from the player every frame, but an altar's wish is known only from battle
 * tips, so m_IsAltarAsking remembers it between the events that open and close them.
 */
#include "hud/status/flint_count.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/rows/scene_item_id.h"
#include "config/tables/tab_altar_drop_data.h"
#include "config/tables/table_manager.h"
#include "engine/scene/utils_nodes.h"

namespace client {

CLIENT_COMPONENT_FIELDS(FlintCount, m_Count, m_Asked)

void FlintCount::Awake() {
    m_Listening.To<&FlintCount::OnShowTip>(CCEventDefine::UI_ShowBattleTip, this);
    m_Listening.To<&FlintCount::OnCloseTip>(CCEventDefine::UI_CloseBattleTip, this);
    // Death ends the wish too, without waiting for the tip to close.
    m_Listening.To<&FlintCount::OnCloseTip>(CCEventDefine::UI_MainPlayerDie, this);
}

void FlintCount::OnShowTip(Events::BattleTip tip) {
    // A tip of another type leaves row null and so clears the flag: the newest tip alone decides.
    const Tab_AltarDropData* row =
        tip.Type == BattleTipType::BTT_ALTAR ? TableManager::GetAltarDropDataByID(tip.Param, 0) : nullptr;
    const bool isRefused = tip.More2.value_or(0) != 0 || tip.More3.value_or(0) != 0; // he has it, or enough
    m_IsAltarAsking = row != nullptr && row->RequireResType == SceneItemId::FLINT && !isRefused;
}

void FlintCount::Update() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr)
        return;
    m_Count->SetText(std::to_string(player->GetSceneItemResNumById(SceneItemId::FLINT)));
    // Either reason is enough, so closing an altar's tip doesn't darken the mark on a campsite.
    Utils::SetShown(m_Asked, m_IsAltarAsking || player->IsOnCampsite());
}

} // namespace client
