/*
 * Holds in one place how each side looks, so that whoever draws people, rings, arrows or names
 * gets matching colours. Of returns a fixed set for a side, while ColorCode works out the colour
 * of marks from side and team, and ColorOf turns that into a Color. TrimOf lets the tribe's own
 * colour replace the fixed one for the player's people.
 */
#include "show/side_look.h"

#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_manager.h"
#include "config/rows/effect_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "core/utils_hex.h"

namespace client {

const SideLook& SideLook::Of(ForceType side) {
    using Tribe = Tab_ObjTribeBaseAttr;
    using Config = GlobalConfig;
    // The sets live as long as the program, so the reference may be kept. BandRing and Arrow name
    // where a number is found, not the number itself; it is read from the tribe's row or the
    // config on use.
    static constexpr SideLook MINE{.Cloth = {0.97f, 0.91f, 0.76f, 1},
                                   .Trim = {0.98f, 0.74f, 0.23f, 1},
                                   .Hair = {0.72f, 0.38f, 0.17f, 1},
                                   .BandRing = &Tribe::OwnCharModelID,
                                   .Arrow = &Config::OwnArrowEffectId,
                                   .FootRing = EffectId::OWN_FOOT_RING,
                                   .MapArrow = "map_my"};
    static constexpr SideLook TEAM{.Cloth = {0.44f, 0.7f, 0.88f, 1},
                                   .Trim = {0.18f, 0.45f, 0.69f, 1},
                                   .Hair = {0.3f, 0.2f, 0.16f, 1},
                                   .BandRing = &Tribe::FriendCharModelID,
                                   .Arrow = &Config::FriendArrowEffectId,
                                   .FootRing = EffectId::FRIEND_FOOT_RING,
                                   .MapArrow = "map_friend"};
    static constexpr SideLook FOE{.Cloth = {0.87f, 0.29f, 0.2f, 1},
                                  .Trim = {0.64f, 0.15f, 0.11f, 1},
                                  .Hair = {0.16f, 0.1f, 0.1f, 1},
                                  .BandRing = &Tribe::EnemyCharModelID,
                                  .Arrow = &Config::EnemyArrowEffectId,
                                  .FootRing = EffectId::ENEMY_FOOT_RING,
                                  .MapArrow = "map_foe"};
    // Arrow is null here, so it must be checked before it is called.
    static constexpr SideLook NOBODY{.Cloth = {0.78f, 0.74f, 0.66f, 1},
                                     .Trim = {0.55f, 0.46f, 0.36f, 1},
                                     .Hair = {0.35f, 0.24f, 0.17f, 1},
                                     .BandRing = &Tribe::EnemyCharModelID,
                                     .Arrow = nullptr,
                                     .FootRing = -1,
                                     .MapArrow = ""};
    switch (side) {
    case ForceType::OWN:
        return MINE;
    case ForceType::FRIEND:
        return TEAM;
    case ForceType::ENEMY:
        return FOE;
    default:
        return NOBODY;
    }
}

std::string SideLook::ColorCode(ForceType side, TeamType team) {
    constexpr int32_t OWN_TEAM = 0, FOE = 1; // places in the list
    if (side == ForceType::OWN)
        return "ffc733";
    // Takes in every side but the player's own and the enemy, so nobody's things share his team's
    // colour.
    if (side != ForceType::ENEMY)
        return GlobalConfig::TeamColorOrder(OWN_TEAM);
    const CombatManager& battle = CombatManager::Instance();
    const TribeChooseData* own = battle.GetTribeChooseDataContainer().GetMainPlayerTribeChooseData();
    // Without the player's own team, or a valid one for the foe, the teams can't be put in order.
    if (own == nullptr || battle.IsMeleeCombat() || team == TeamType::INVALID)
        return GlobalConfig::TeamColorOrder(FOE);
    // Place 0 belongs to the player's team, so teams numbered below his move up by one and those
    // above keep their number. If his is 2, teams 0, 1, 3 and 4 get places 1, 2, 3 and 4.
    return GlobalConfig::TeamColorOrder(static_cast<int32_t>(team) + (team < own->TeamType ? 1 : 0));
}

Color SideLook::ColorOf(ForceType side, TeamType team) {
    return Utils::GetColorForHex(ColorCode(side, team));
}

Color SideLook::TrimOf(ForceType side, const Tab_ObjTribeBaseAttr* tribe) {
    // Without a tribe's row his people fall back on the side's trim.
    return tribe && side == ForceType::OWN ? Utils::GetColorForHex(tribe->OwnTrimColor) : Of(side).Trim;
}

} // namespace client
