/*
 * Shows a tip over a tribe's body only to the local player, when he is the tribe that was hit or
 * the one who hit it.
 */
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "core/define/tip_type.h"
#include "event/event_define.h"

namespace client {

void CombatUtil::ShowBodyTip(int32_t type, const Obj_Tribe* attacker, const Obj_Tribe* defender,
                             int32_t textId) {
    const Obj_Tribe* mainPlayer = ObjManager::Instance().MainPlayer();
    if (!mainPlayer || !defender)
        return;
    // Both reaches either side, Owner only the defender and Exert only the attacker.
    const bool isOwner = defender == mainPlayer && type != static_cast<int32_t>(BodyTipType::Exert);
    const bool isExerter = attacker == mainPlayer && type != static_cast<int32_t>(BodyTipType::Owner);
    const bool isKnown =
        type >= static_cast<int32_t>(BodyTipType::Both) && type <= static_cast<int32_t>(BodyTipType::Exert);
    // Each side test rules out a single type, so an unlisted number would pass without the range
    // check.
    if (isKnown && (isOwner || isExerter))
        CCEventDefine::UI_BodyTip.Enqueue({.ObjId = defender->ObjID(), .TextId = textId});
}

} // namespace client
