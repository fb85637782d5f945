/*
 * Draws the tribes on the maps anew at each call of UpdatePlayer, by one of two ways that Start
 * chooses for good. In common battles both maps are filled in one pass with the own side, the foes
 * that the followed player perceives, arrows on the small map's rim and discs for sight. In coin
 * battles one map shows everybody with crowns, and a leader near the goal gets a mark and a light.
 * Both ways take their markers from shared pools between Begin and End, and AddMarker gives each
 * its head and colour.
 */
#include "hud/map/map_tribes.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/obj_range.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "config/tables/table_manager.h"
#include "hud/shown_place.h"
#include "show/camera/camera_controller.h"
#include "show/scene/scene_show_manager.h"
#include "show/side_look.h"
#include "ui/toolkit/ui_ring.h"

namespace client {

CLIENT_COMPONENT_FIELDS(MapTribes, m_PlayerPoint, m_FriendArrowPoint, m_RadarPoint, m_ExcMarkPoint,
                        m_WarningLight)

namespace {

const Tab_ObjTribeBaseAttr* RowOf(const Obj_Tribe& tribe) {
    // Null for a tribe without a row. AddMarker reads the row unchecked, so its callers must have
    // sorted such tribes out first, as ForEachTribe does.
    return TableManager::GetObjTribeBaseAttrByID(tribe.BaseAttrID(), 0);
}

bool IsOwnSide(const Obj_Tribe& tribe) {
    return tribe.GetForceType() == ForceType::OWN || tribe.GetForceType() == ForceType::FRIEND;
}

// A friend's ring is whole, a foe's has gaps, as those on the ground.
void ShowTeam(const Node& marker, const Obj_Tribe& tribe, bool isShown) {
    const ForceType side = tribe.GetForceType();
    UISprite* ring = SetPart(marker, "Team", isShown, side == ForceType::ENEMY ? "team_foe" : "team_friend");
    if (ring != nullptr)
        ring->SetColor(SideLook::ColorOf(side, tribe.GetTeamType()));
}

template <typename F>
void ForEachTribe(F&& mark) {
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (!tribe->IsEliminated() && RowOf(*tribe) != nullptr)
            mark(*tribe);
}

// From 0; a team's members share theirs.
int32_t PlaceOf(const Obj_Tribe& tribe) {
    const CombatManager& combat = CombatManager::Instance();
    const CombatDataContainer& books = combat.PlayerCombatDataContainer();
    // Ranks count from 1, hence the 1 taken off: the first has place 0, which is also the index of
    // the first crown.
    return combat.IsMeleeCombat() ? books.GetPlayerRank(tribe.Guid()) - 1
                                  : books.GetTeamIndex(tribe.GetTeamType());
}

} // namespace

void MapTribes::Start() {
    constexpr int32_t OVER_SKULLS = 10; // so that one finds oneself beside a fallen friend
    m_IsCoinLogic = CombatUtil::GetCoinCombatLogic() != nullptr;
    m_Players = MapMarkers(m_PlayerPoint);
    // The own living player has a pool to himself because the raise is given to a copy when it is
    // made, not at each use.
    m_Own = MapMarkers(m_PlayerPoint, OVER_SKULLS);
    m_RimArrows = MapMarkers(m_FriendArrowPoint);
    m_Radars = MapMarkers(m_RadarPoint);
    m_ExcMarkPoint->GetNode()->SetActive(false);
    m_WarningLight->SetActive(false);
}

void MapTribes::UpdatePlayer(const MapView& littleMap, const MapView& bigMap) {
    if (!m_IsCoinLogic)
        UpdatePlayerCommonLogic(littleMap, bigMap);
    else if (littleMap.IsShown() || bigMap.IsShown())
        UpdatePlayerCoinLogic(bigMap.IsShown() ? bigMap : littleMap);
}

void MapTribes::UpdatePlayerCommonLogic(const MapView& littleMap, const MapView& bigMap) {
    const CameraController* camera = SceneShowManager::Instance().GetCameraController();
    if (camera == nullptr)
        return;
    const Obj_Tribe* focusPlayer = camera->FocusPlayer();
    // One Begin and one End enclose both maps, since they draw on the same pools. A Begin between
    // them would hand the small map's markers over to the big one.
    m_Players.Begin();
    m_Own.Begin();
    m_RimArrows.Begin();
    m_Radars.Begin();
    ForEachTribe([&](const Obj_Tribe& tribe) {
        // A foe must be alive and perceived by the player whom the camera follows; with nobody to
        // follow, no foe shows. The own side's fallen stay on the map.
        const bool isSeenEnemy = tribe.GetForceType() == ForceType::ENEMY && !tribe.IsDie() &&
                                 focusPlayer != nullptr && focusPlayer->CanApperceiveTribe(&tribe, true);
        if (!IsOwnSide(tribe) && !isSeenEnemy)
            return;
        if (littleMap.IsShown())
            MarkTribe(littleMap, tribe, focusPlayer, tribe.GetForceType() != ForceType::OWN);
        if (bigMap.IsShown())
            MarkTribe(bigMap, tribe, focusPlayer, false);
    });
    m_Players.End();
    m_Own.End();
    m_RimArrows.End();
    m_Radars.End();
}

// Whoever lies dead is grey.
UISprite& MapTribes::AddMarker(const MapView& map, const Obj_Tribe& tribe, const Vector3& place) {
    const bool isFallen = tribe.IsDie(), isOwn = tribe.GetForceType() == ForceType::OWN;
    // The own player loses the raised marker on falling and lies among the others, so that living
    // ones aren't covered by him.
    UISprite& marker = (isOwn && !isFallen ? m_Own : m_Players).Add(map, place, RowOf(tribe)->HeadIcon);
    // Set for the living too, as the marker may have been a fallen one's in the pass before.
    marker.SetColor(isFallen ? Color{0.45f, 0.45f, 0.5f, 1} : Color{1, 1, 1, 1});
    return marker;
}

void MapTribes::MarkTribe(const MapView& map, const Obj_Tribe& tribe, const Obj_Tribe* focusPlayer,
                          bool hasRimArrow) {
    const UISprite& marker = AddMarker(map, tribe, ShownPlace(tribe));
    SetTribeIcon(map, marker, tribe);
    // AddMarker has to place the marker first, because the check reads its position. The hidden
    // marker still counts as used in this pass; Add shows it again in the next.
    if (hasRimArrow && !map.CheckSpriteInMap(marker)) {
        marker.GetNode()->SetActive(false);
        // Added without a place or picture of its own: SetBorderPos puts it on the rim below, and
        // the "Tip" part carries the side's look.
        UISprite& arrow = m_RimArrows.Add(map, {}, {});
        SetPart(*arrow.GetNode()->Find("Arrow"), "Tip", true, SideLook::Of(tribe.GetForceType()).MapArrow);
        const Vector2 place = map.GetMapPos(tribe.Position().vec3());
        // With nobody to follow, the arrow points away from the picture's middle, which is map
        // position 0, 0.
        const Vector2 focus = focusPlayer ? map.GetMapPos(focusPlayer->Position().vec3()) : Vector2();
        arrow.GetNode()->Find("Arrow")->SetLocalEuler({0, 0, GetAngle(focus, place)});
        map.SetBorderPos(arrow, place, 2);
    }
    if (!IsOwnSide(tribe))
        return;
    // Reached for friends beyond the rim as well, so that a disc can still reach into the window
    // from outside.
    if (!tribe.IsSensingAll())
        MarkRange(map, tribe.Position().vec3(), tribe.GetApperceiveRange());
    for (int32_t id : tribe.LeaveMercenaryIDList()) {
        const Obj_Mercenary* mercenary = ObjManager::Instance().FindMercenaryObjInScene(id);
        if (mercenary != nullptr && !mercenary->IsDie())
            MarkRange(map, mercenary->Position().vec3(), mercenary->ApperceiveRange());
    }
    for (int32_t id : tribe.ApperceiveSummondIdList()) {
        const Obj_Summoned* unit = ObjManager::Instance().Find<Obj_Summoned>(id);
        if (unit != nullptr)
            MarkRange(map, unit->Position().vec3(), unit->ApperceiveRange());
    }
}

// The range is given in hundredths of a world unit.
void MapTribes::MarkRange(const MapView& map, const Vector3& place, int32_t range) {
    if (range > 0)
        static_cast<UIRing&>(m_Radars.Add(map, place, "Disc"))
            .SetRadii(0, float(range) * 0.01f * map.Scale() / map.m_MarkerScale);
}

void MapTribes::SetTribeIcon(const MapView& map, const UISprite& marker, const Obj_Tribe& tribe) {
    const ObjBehaviour* shown = ShownAs(tribe);
    if (shown == nullptr)
        return;
    const Node& node = *marker.GetNode();
    // SetPart runs for foes too and hides the arrow that a reused marker may still show from a
    // friend.
    if (SetPart(node, "Arrow", IsOwnSide(tribe)); IsOwnSide(tribe)) {
        const Node* arrow = node.Find("Arrow");
        node.Find("Arrow")->SetLocalEuler({0, 0, map.AngleFor(shown->GetNode()->LocalEuler().y)});
        SetPart(*arrow, "Sprite", true, SideLook::Of(tribe.GetForceType()).MapArrow);
    }
    ShowTeam(node, tribe, tribe.GetForceType() == ForceType::ENEMY);
    SetPart(node, "Crown", false);
}

// ---- coin battles

// Once somebody may win soon, all but him, his team and the player's own turn pale. Of a team the richest is
// marked.
void MapTribes::UpdatePlayerCoinLogic(const MapView& map) {
    constexpr float PALE = 0.5f;
    m_Players.Begin();
    m_Own.Begin();
    const Obj_Tribe* leader = nullptr;
    ForEachTribe([&](const Obj_Tribe& tribe) {
        // The leader has to be known before the first marker is drawn, since the others' paleness
        // depends on it; hence two passes. In a team with 120, 200 and 80 coins the one with 200
        // is taken, and on a tie the one met first stays.
        if (PlaceOf(tribe) == 0 && CheckCanTipMark(tribe) &&
            (leader == nullptr || tribe.CurCoinNum() > leader->CurCoinNum()))
            leader = &tribe;
    });
    const UISprite* leaderMarker = nullptr;
    bool isOwnSeen = false;
    ForEachTribe([&](const Obj_Tribe& tribe) {
        // Everybody gets a marker here, whether perceived or not.
        UISprite& marker = AddMarker(map, tribe, ShownPlace(tribe));
        const bool isOwn = tribe.GetForceType() == ForceType::OWN;
        const int32_t place = PlaceOf(tribe);
        if (leader != nullptr && place != 0 && !isOwn)
            marker.SetAlpha(PALE);
        // The pointer outlasts later calls of Add: a growing pool moves its references, not the
        // sprites.
        if (&tribe == leader)
            leaderMarker = &marker;
        isOwnSeen |= isOwn;
        SetRankSprite(map, marker, place, tribe);
    });
    const Obj_Tribe* mainPlayer = ObjManager::Instance().MainPlayer();
    // The player's own marker is added here if the pass above met none of the own force, for
    // instance because he is eliminated. Rank -1 gives him no crown.
    if (!isOwnSeen && mainPlayer != nullptr && !mainPlayer->IsDie() && RowOf(*mainPlayer) != nullptr)
        SetRankSprite(map, AddMarker(map, *mainPlayer, mainPlayer->Position().vec3()), -1, *mainPlayer);
    ShowLeader(map, leaderMarker);
    m_Players.End();
    m_Own.End();
}

// One who is beyond the round map is marked on its rim.
void MapTribes::ShowLeader(const MapView& map, const UISprite* leader) const {
    Node& mark = *m_ExcMarkPoint->GetNode();
    mark.SetActive(leader != nullptr);
    m_WarningLight->SetActive(leader != nullptr);
    if (leader == nullptr)
        return;
    // The one mark serves both maps and moves to the one being drawn. Only below the same parent
    // does the leader's local position fit it.
    if (mark.Parent() != map.m_Points)
        mark.SetParent(map.m_Points, false);
    const Vector3 place = leader->GetNode()->LocalPosition();
    mark.SetLocalPosition(place);
    // The check reads the mark's own place and size, so it must have been set on the leader
    // before. On a map that isn't round it stays there, even out of sight.
    if (map.IsRound() && !map.CheckSpriteInMap(*m_ExcMarkPoint))
        map.SetBorderPos(*m_ExcMarkPoint, {place.x, place.y}, 0);
}

void MapTribes::SetRankSprite(const MapView& map, const UISprite& marker, int32_t rank,
                              const Obj_Tribe& tribe) {
    const ObjBehaviour* shown = ShownAs(tribe);
    if (shown == nullptr)
        return;
    constexpr std::string_view CROWNS[] = {"crown", "crown_silver", "crown_copper"};
    const Node& node = *marker.GetNode();
    // hasCrown also guards the index into CROWNS: -1 and places from 3 on get none.
    const bool isOwn = tribe.GetForceType() == ForceType::OWN, hasCrown = rank >= 0 && rank < 3;
    SetPart(node, "Arrow", isOwn);
    if (Node* arrow = node.Find("Arrow"); arrow != nullptr && isOwn)
        arrow->SetLocalEuler({0, 0, map.AngleFor(shown->GetNode()->LocalEuler().y)});
    SetPart(node, "Crown", hasCrown, hasCrown ? CROWNS[rank] : "");
    ShowTeam(node, tribe, !isOwn);
}

bool MapTribes::CheckCanTipMark(const Obj_Tribe& tribe) {
    const int32_t count = CombatUtil::GetCurBattleTipCoinCount();
    const CombatManager& combat = CombatManager::Instance();
    // A goal of 0 or less means that nobody is marked. Otherwise reaching it is enough: with a
    // goal of 100, a team holding 60 and 40 counts, while in a melee each needs the 100 alone.
    return count > 0 &&
           (combat.IsMeleeCombat()
                ? tribe.CurCoinNum()
                : combat.PlayerCombatDataContainer().GetTeamCoinNum(tribe.GetTeamType())) >= count;
}

} // namespace client
