/*
 * Rebuilds the list of the player's buffs every frame and lays it on a fixed row of places.
 * Collect empties the list, has Add filter and merge the impacts, and sorts it; Update then shows
 * as many as places and setting allow. Between frames only the places remember anything, namely
 * the picture they show last.
 */
#include "hud/status/buff_icon_bar.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/skills/impact/impact_logic.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_impact.h"
#include "config/tables/table_manager.h"
#include "engine/animation/tweener.h"
#include "engine/scene/utils_nodes.h"

#include <algorithm>
#include <tuple>

namespace client {

CLIENT_COMPONENT_FIELDS(BuffIconBar, m_Places, m_HarmIcons)

// Of those that look alike the one that lasts longest.
void BuffIconBar::Add(const ImpactAction& impact) {
    const Tab_Impact* row = TableManager::GetImpactByID(impact.GetImpactInfoId(), 0);
    const bool isAtWork = impact.Stage() == ImpactStage::STAGE_ACTIVATE && !impact.IsIconHidden();
    // What lasts forever counts as the longest, so it wins among its like and sorts last within
    // its kind.
    const int32_t left = impact.IsForever() ? INT32_MAX : impact.GetRemainTime();
    if (row == nullptr || row->BuffIcon.empty() || row->IgnoreBuffIconBar || !isAtWork || left <= 0)
        return;
    const Buff buff{row->BuffIcon, std::ranges::find(m_HarmIcons, row->BuffIcon) != m_HarmIcons.end(), left,
                    impact.IsForever() ? 1 : impact.GetBuffIconPercent()};
    const auto alike = std::ranges::find(m_Buffs, buff.icon, &Buff::icon);
    if (alike == m_Buffs.end())
        m_Buffs.push_back(buff);
    else if (alike->left < left)
        *alike = buff;
}

void BuffIconBar::Collect() {
    m_Buffs.clear();
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    // The list is empty by now, so Update hides every place.
    if (player == nullptr || player->IsDie() || player->ObjImpactLogic() == nullptr)
        return;
    for (const ImpactAction* impact : player->ObjImpactLogic()->ImpactList())
        Add(*impact);
    // False sorts before true, so harm leads. The icon settles equal times, lest two buffs swap
    // places from frame to frame.
    std::ranges::sort(m_Buffs, {},
                      [](const Buff& buff) { return std::tuple(!buff.isHarm, buff.left, buff.icon); });
}

void BuffIconBar::Update() {
    Collect();
    const auto most = static_cast<size_t>(std::max(GlobalConfig::BuffIconLimintCount(), 0));
    for (size_t i = 0; i < m_Places.size(); ++i) {
        const bool isShown = i < std::min(m_Buffs.size(), most);
        Utils::SetShown(m_Places[i], isShown);
        if (isShown)
            Show(*m_Places[i], m_Buffs[i]);
    }
}

void BuffIconBar::Show(Node& place, const Buff& buff) {
    auto* icon = place.Find("Icon")->GetComponent<UISprite>();
    // The animation plays only when this place gets another picture, which also happens when buffs
    // move up.
    if (icon->SpriteName() != buff.icon) {
        icon->SetSpriteName(buff.icon);
        Tweener::ReplayAll(place);
    }
    for (const char* kind : {"Bad", "Good"}) {
        Node* ground = place.Find(kind);
        Utils::SetShown(ground, (kind[0] == 'B') == buff.isHarm);
        ground->Find("Time")->GetComponent<UISprite>()->SetFillAmount(buff.part);
    }
}

} // namespace client
