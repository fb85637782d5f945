/*
 * Tells whether a living enemy tribe is shown closer than FIGHT_DISTANCE to the position that the
 * scene follows; at exactly 9 units it no longer counts as near.
 */
#pragma once

#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_range.h"
#include "hud/shown_place.h"
#include "show/shown_scene.h"

namespace client::Utils {

constexpr float FIGHT_DISTANCE = 9; // units

// Who fights has no time to read.
inline bool IsFoeNear() {
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (!tribe->IsDie() && tribe->GetForceType() == ForceType::ENEMY &&
            Distance(ShownPlace(*tribe), ShownScene::Current().FollowedPos) < FIGHT_DISTANCE)
            return true;
    return false;
}

} // namespace client::Utils
