#pragma once

#include "battle/skills/impact/impact_action.h"
#include "script/expose.h"

namespace client {

// What an impact's script can ask and order, by subject. What needs a tribe, or a living one, does nothing
// for other owners. Percentages are thousandths.
struct ImpactOrders {
    using C = ImpactAction;

    static std::span<const ScriptMember> Events();   // life, flags, times and events of the impact itself
    static std::span<const ScriptMember> Impacts();  // impacts on others, and damage
    static std::span<const ScriptMember> Tribe();    // attributes, mercenaries, resources, skills
    static std::span<const ScriptMember> Movement(); // pulls, knocks and turns
    static std::span<const ScriptMember> Looks();    // animations, effects, the camera and the interface

    // The mercenaries that are there, and those of them that follow the tribe. These lists last until the
    // next call.
    static const std::vector<Obj_Mercenary*>& Band(const Obj_Tribe& tribe);
    static const std::vector<Obj_Mercenary*>& Followers(const Obj_Tribe& tribe);
    // Those that the hit touched.
    static const std::vector<Obj_Mercenary*>& HitMercenaries(const C& impact);
    static const std::vector<Obj_Npc*>& HitNpcs(const C& impact);
    // Of the first mercenary that was hit, when it lives.
    static Obj_Tribe* HitTribe(const C& impact);
};

} // namespace client
