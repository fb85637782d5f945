#pragma once

#include "core/define/team_type.h"
#include "core/math/float_types.h"

#include <string>

namespace client {

struct Tab_ObjTribeBaseAttr;

// By what the player tells a side from the others, wherever it shows.
struct SideLook {
    Color Cloth, Trim, Hair; // of its people; all else keeps its colours
    // Rows of Effect: the ring around a band, the arrow before it (none for nobody's), the ring at each one's
    // feet (-1 for nobody's).
    int32_t Tab_ObjTribeBaseAttr::* BandRing;
    int32_t (*Arrow)();
    int32_t FootRing;
    const char* MapArrow; // a sprite

    static const SideLook& Of(ForceType side);
    // What marks, bars, rings and names have in common, as "RRGGBB": gold for the player's own, one blue for
    // his team whichever it is, and one for each other team; where all fight all, every foe has the first.
    static std::string ColorCode(ForceType side, TeamType team);
    static Color ColorOf(ForceType side, TeamType team);
    // The player's own people also wear their tribe's colour; all others only tell their side.
    static Color TrimOf(ForceType side, const Tab_ObjTribeBaseAttr* tribe);
};

} // namespace client
