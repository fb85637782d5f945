#pragma once

#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "core/profiler_helper.h"
#include "show/objects/obj_behaviour_manager.h"
#include "ui/toolkit/utils_widgets.h"
#include "ui/toolkit/widget_bounds.h"

// Where things of a battle are seen, for what the interface lays over them.
namespace client {

inline const ObjBehaviour* ShownAs(const Obj& obj) {
    return ObjBehaviourManager::Instance().GetLogicObjBehaviour(obj.ObjID());
}

// Near enough to the camera to be worth a tip.
inline bool CanViewInScene(const Obj& obj) {
    const ObjBehaviour* shown = ShownAs(obj);
    return shown != nullptr && shown->IsCurNeedUpdateTrans();
}

inline Vector3 ShownPlace(const Obj& obj) {
    const ObjBehaviour* shown = ShownAs(obj);
    return shown != nullptr ? shown->GetNode()->Position() : obj.Position().vec3();
}

// Over a place of the scene: so high above it in the world, and then in the interface.
inline void PlaceOver(Node& tip, const Vector3& place, float worldHeight, float height = 0) {
    const Vector3 onScreen = Utils::WorldPosToUIPos(place + AXIS_Y * worldHeight);
    tip.SetPosition({onScreen.x, onScreen.y + height, 0});
}

// From the player's feet to his leader's feathers, in a panel's units.
inline WidgetBounds OwnBand(const Node& panel) {
    constexpr float WIDTH = 240, FEET = 110, HEADS = 150;
    const Obj* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr)
        return {};
    const Vector3 place = panel.WorldToLocal().Point(Utils::WorldPosToUIPos(ShownPlace(*player)));
    return {{place.x - WIDTH / 2, place.y - FEET}, {place.x + WIDTH / 2, place.y + HEADS}};
}

inline void SetShown(Node& node, bool isShown) {
    if (node.IsActiveSelf() != isShown)
        node.SetActive(isShown);
}

} // namespace client
