/*
 * Marks the things of the battle on both maps, points arrows at what lies outside the small one,
 * and fits the legend to what was marked. Start gives each list of markers its original and has to
 * come before UpdateObjects, which first notes where the focused player stands, since distances
 * and arrows are measured from there. Each kind is then redone between Begin and End. The legend
 * asks the lists whether they are empty and therefore comes last.
 */
#include "hud/map/map_objects.h"

#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_energy_point.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_pedestal.h"
#include "battle/world/scene_objects/obj_refuge.h"
#include "battle/world/scene_objects/obj_resource_building.h"
#include "battle/world/scene_objects/obj_scene_block.h"
#include "config/tables/tab_landmark.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/math/utils_geometry.h"
#include "engine/animation/tweener.h"
#include "hud/shown_place.h"
#include "show/camera/camera_controller.h"
#include "show/scene/scene_show_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(MapObjects, m_HeapPoint, m_HelpPoint, m_NpcPoint, m_AltarPoint, m_RefugePoint,
                        m_SumPoint, m_BlockPoint, m_EnergyPoint, m_HelpArrowPoint, m_HeapArrowPoint,
                        m_BossArrowPoint, m_Legend)

namespace {

constexpr float RIM_INSET = 15;

bool IsNear(const Obj& obj) {
    // Something with no behaviour shown for it counts as far.
    const ObjBehaviour* shown = ShownAs(obj);
    return shown != nullptr && shown->IsCurNeedUpdateInLittleMap();
}

// Those that have an icon: near ones on the small map, all on the big one.
template <typename T, typename Icon>
void MarkAll(MapMarkers& markers, const MapView& littleMap, const MapView& bigMap, Icon iconOf) {
    markers.Begin();
    for (const T* each : ObjRange<T>()) {
        const T& obj = *each;
        const std::string_view icon = iconOf(obj);
        // An empty name and the word "null" both mean no icon.
        if (icon.empty() || icon == "null")
            continue;
        // One object can add a marker to each map, and both go into the same list.
        if (littleMap.IsShown() && IsNear(obj))
            markers.Add(littleMap, obj.ShowPos(), icon);
        if (bigMap.IsShown())
            markers.Add(bigMap, obj.ShowPos(), icon);
    }
    markers.End();
}

// None in the mist, where it serves nobody.
std::string_view LandmarkIcon(const Obj& obj) {
    // The result is a view into the table's row, not a copy; no row, or a place outside the safe
    // area, gives an empty one, which MarkAll skips.
    const Tab_Landmark* row = TableManager::GetLandmarkByID(obj.LogicModelID(), 0);
    return row && CombatUtil::CheckInCurSafeArea(obj.Position(), MyFactor::zero)
               ? std::string_view(row->MapIcon)
               : std::string_view();
}

// A den whose pack is away looks empty.
std::string_view DenIcon(const Obj_ResourceBuilding& den) {
    const std::string_view icon = LandmarkIcon(den);
    // Only the "den" icon has an empty twin; any other, and the empty name of one in the mist,
    // passes through.
    return icon == "den" && !den.HasNpcs() ? "den_empty" : icon;
}

// A pack goes by its den's mark: their heads would cover it.
std::string_view BeastIcon(const Obj_Npc& npc) {
    if (!npc.CanShowInLittleMap() || npc.IsInPoisonArea())
        return "";
    // Each beast walks through the dens, so the cost is beasts times dens: 30 and 10 make up to
    // 300 checks a pass. If the mist has taken the den's mark, the beast can show its own head
    // again.
    for (const Obj_ResourceBuilding* den : ObjRange<Obj_ResourceBuilding>())
        if (den->IsAround(npc.ObjID()) && !LandmarkIcon(*den).empty())
            return "";
    return npc.Row()->HeadIcon;
}

void SetPercent(const UISprite& marker, float percent) {
    if (UISprite* part = SetPart(*marker.GetNode(), "Percent", true))
        part->SetFillAmount(percent);
}

} // namespace

void MapObjects::Nearest::Consider(const Nearest& other) {
    // Gathered before *this may be overwritten. An inside heap at 20 followed by an outer one at
    // 10 leaves the outer as nearest, yet isOneInside stays true and PointAt shows no arrow. A
    // negative distance means nothing was considered yet.
    const bool isInside = isOneInside || other.isOneInside;
    if (distance < 0 || other.distance < distance)
        *this = other;
    isOneInside = isInside;
}

void MapObjects::Start() {
    // Altars, buildings and pedestals share one original but keep lists of their own, so the
    // legend can tell them apart.
    const std::pair<MapMarkers*, Node*> kinds[] = {
        {&m_Heaps, m_HeapPoint},      {&m_Helps, m_HelpPoint},      {&m_HelpArrows, m_HelpArrowPoint},
        {&m_Npcs, m_NpcPoint},        {&m_Altars, m_AltarPoint},    {&m_Refuges, m_RefugePoint},
        {&m_Summoned, m_SumPoint},    {&m_Blocks, m_BlockPoint},    {&m_Energy, m_EnergyPoint},
        {&m_Buildings, m_AltarPoint}, {&m_Pedestals, m_AltarPoint},
    };
    for (const auto& [markers, original] : kinds)
        *markers = MapMarkers(original);
    m_HeapArrowPoint->GetNode()->SetActive(false);
    m_BossArrowPoint->GetNode()->SetActive(false);
}

void MapObjects::UpdateObjects(const MapView& littleMap, const MapView& bigMap) {
    const CameraController* camera = SceneShowManager::Instance().GetCameraController();
    const Obj_Tribe* focusPlayer = camera ? camera->FocusPlayer() : nullptr;
    // Without a focused player the distances below start from a default Vector3; PointAt looks at
    // m_HasFocus and hides its arrow then.
    m_HasFocus = focusPlayer != nullptr;
    m_Focus = m_HasFocus ? focusPlayer->Position().vec3() : Vector3();
    // Without a camera heaps, graves and energy points are left as the last pass drew them.
    if (camera != nullptr) {
        UpdateResHeap(littleMap, bigMap);
        UpdateHelp(littleMap, bigMap);
    }
    MarkAll<Obj_Npc>(m_Npcs, littleMap, bigMap, &BeastIcon);
    MarkAll<Obj_Altar>(m_Altars, littleMap, bigMap, std::mem_fn(&Obj_Altar::Icon));
    MarkAll<Obj_Refuge>(m_Refuges, littleMap, bigMap, std::mem_fn(&Obj_Refuge::Icon));
    MarkAll<Obj_Summoned>(m_Summoned, littleMap, bigMap, [](const Obj_Summoned& unit) {
        return unit.CanShowInLittleMap() ? unit.StatusHeadIcon() : "";
    });
    MarkAll<Obj_SceneBlock>(m_Blocks, littleMap, bigMap, std::mem_fn(&Obj_SceneBlock::MapIcon));
    MarkAll<Obj_ResourceBuilding>(m_Buildings, littleMap, bigMap, &DenIcon);
    MarkAll<Obj_Pedestal>(m_Pedestals, littleMap, bigMap, &LandmarkIcon);
    if (camera != nullptr)
        UpdateEnergyPoint(littleMap, bigMap);
    if (bigMap.IsShown())
        UpdateLegend();
}

// It explains what lies on the map now, and nothing else.
void MapObjects::UpdateLegend() const {
    const std::pair<const char*, bool> signs[] = {
        {"Friend", !CombatManager::Instance().IsMeleeCombat()},
        {"Circle",
         CombatUtil::GetEndCollapseSafeAreaRadius() > 0 || CombatUtil::GetTargetSunshineAreaRadius() > 0},
        {"Altar", !m_Altars.IsEmpty()},
        {"Supplies", !m_Heaps.IsEmpty()},
        {"Refuge", !m_Refuges.IsEmpty()},
        {"Beast", !m_Npcs.IsEmpty()},
        {"Gate", !m_Blocks.IsEmpty()},
        {"Den", !m_Buildings.IsEmpty()},
        {"Wheel", !m_Energy.IsEmpty()},
        {"Stand", !m_Pedestals.IsEmpty()},
    };
    // Each name has to be that of a node Find can reach from the legend, since its result is
    // dereferenced.
    for (const auto& [name, isShown] : signs)
        SetShown(*m_Legend->GetNode()->Find(name), isShown);
    // Comes after the switching, so that the layout works with the entries now shown.
    m_Legend->Reposition();
}

void MapObjects::Turn(const MapView& map, UISprite& arrow, const Vector3& target) const {
    const Vector2 place = map.GetMapPos(target);
    // Only the part named "Arrow" turns, so the icon on the same marker keeps its own angle.
    if (Node* turned = arrow.GetNode()->Find("Arrow"))
        turned->SetLocalEuler({0, 0, GetAngle(map.GetMapPos(m_Focus), place)});
    map.SetBorderPos(arrow, place, RIM_INSET);
}

void MapObjects::PointAt(const MapView& map, UISprite* arrow, const Nearest& target) const {
    // An arrow is for when nothing of its kind is seen on the small map: one inside is enough to
    // hide it, however near others are.
    const bool isShown = m_HasFocus && map.IsShown() && target.distance >= 0 && !target.isOneInside;
    arrow->GetNode()->SetActive(isShown);
    if (!isShown)
        return;
    SetPart(*arrow->GetNode(), "Icon", true, target.icon);
    SetPercent(*arrow, target.percent);
    Turn(map, *arrow, target.place);
}

void MapObjects::UpdateResHeap(const MapView& littleMap, const MapView& bigMap) {
    m_Heaps.Begin();
    Nearest nearest;
    const auto mark = [&](const MapView& map, const ResHeapPointInfo& heap) -> UISprite& {
        UISprite& marker = m_Heaps.Add(map, heap.Pos.vec3(), "mask");
        SetPart(*marker.GetNode(), "Icon", true, heap.Icon);
        SetPercent(marker, heap.GetPercent());
        return marker;
    };
    for (const auto& heap : CombatManager::Instance().UsedHeapPointList()) {
        if (!heap->CanShowInLittleMap())
            continue;
        if (littleMap.IsShown()) {
            UISprite& marker = mark(littleMap, *heap);
            // The marker has to be placed before it can be checked, so one outside is added first
            // and then hidden.
            const bool isInside = littleMap.CheckSpriteInMap(marker);
            marker.GetNode()->SetActive(isInside);
            const Vector3 place = heap->Pos.vec3();
            // Heaps outside are considered as well; they are what the arrow is for.
            nearest.Consider({place, heap->Icon, heap->GetPercent(),
                              Utils::GetHorizontalDistance(place, m_Focus), isInside});
        }
        if (bigMap.IsShown())
            mark(bigMap, *heap);
    }
    // After the loop, when each heap has been weighed. If the small map is hidden none was, and
    // the arrow goes.
    PointAt(littleMap, m_HeapArrowPoint, nearest);
    m_Heaps.End();
}

void MapObjects::UpdateHelp(const MapView& littleMap, const MapView& bigMap) {
    m_Helps.Begin();
    m_HelpArrows.Begin();
    for (const Obj_Grave* each : ObjRange<Obj_Grave>()) {
        const Obj_Grave& grave = *each;
        if (grave.GetForceType() != ForceType::OWN && grave.GetForceType() != ForceType::FRIEND)
            continue;
        const Vector3 place = grave.Position().vec3();
        if (littleMap.IsShown()) {
            UISprite& marker = m_Helps.Add(littleMap, place, "mask");
            const bool isInside = littleMap.CheckSpriteInMap(marker);
            marker.GetNode()->SetActive(isInside);
            // Unlike heaps, each grave outside gets an arrow of its own. Its place is left empty
            // because Turn sets it.
            UISprite& shown = isInside ? marker : m_HelpArrows.Add(littleMap, {}, "mask");
            if (!isInside)
                Turn(littleMap, shown, place);
            SetPercent(shown, grave.CurPercent());
        }
        if (bigMap.IsShown())
            SetPercent(m_Helps.Add(bigMap, place, "mask"), grave.CurPercent());
    }
    m_Helps.End();
    m_HelpArrows.End();
}

// ---- energy points

void MapObjects::UpdateEnergyPoint(const MapView& littleMap, const MapView& bigMap) {
    m_Energy.Begin();
    Nearest nearest;
    for (const Obj_EnergyPoint* each : ObjRange<Obj_EnergyPoint>()) {
        const Obj_EnergyPoint& point = *each;
        const bool isGrowing = point.CanShowProgressInSunshine();
        if (point.Icon().empty() || point.Icon() == "null" ||
            !(isGrowing || point.IsActivate() || point.CanFlash() || point.CanShowProgress()))
            continue;
        // Stays false for a point that isn't near, so a growing one far off still counts as
        // outside and can draw the arrow.
        bool isInside = false;
        if (littleMap.IsShown() && IsNear(point)) {
            UISprite& marker = m_Energy.Add(littleMap, point.ShowPos(), point.Icon());
            SetEnergyPointIcon(marker, point);
            isInside = littleMap.CheckSpriteInMap(marker);
            if (isGrowing)
                marker.GetNode()->SetActive(isInside && !point.IsActivate()); // its beast is there
        }
        // Not bound to IsNear like the marker. An activated point inside the map has its marker
        // hidden but still holds back the arrow.
        if (littleMap.IsShown() && isGrowing) {
            const Vector3 place = point.Position().vec3();
            nearest.Consider({place, point.Icon(), point.CurFillPercent(),
                              Utils::GetHorizontalDistance(place, m_Focus), isInside});
        }
        if (bigMap.IsShown() && !point.IsActivate())
            SetEnergyPointIcon(m_Energy.Add(bigMap, point.ShowPos(), point.Icon()), point);
    }
    PointAt(littleMap, m_BossArrowPoint, nearest);
    m_Energy.End();
}

// Dim while it sleeps; it flashes the faster the fuller it is.
void MapObjects::SetEnergyPointIcon(UISprite& marker, const Obj_EnergyPoint& point) {
    constexpr Color WHITE{1, 1, 1, 1}, DIM{0.74f, 0.74f, 0.8f, 1};
    const float fill = point.CurFillPercent();
    const bool isGrowing = point.CanShowProgressInSunshine(), canFlash = point.CanFlash();
    marker.SetColor(isGrowing || canFlash || point.IsActivate() ? WHITE : DIM);
    if (auto* flash = marker.GetComponent<TweenAlpha>()) {
        // Switched only on a change: a Replay on each pass would start the flash anew.
        if (canFlash != flash->IsEnabled())
            canFlash ? flash->Replay() : flash->Rest();
        // With a longest time of 2 and a shortest of 0.4, half full gives 1.2. The clamp keeps a
        // fill outside 0 to 1 from leaving that range.
        flash->m_Duration =
            std::lerp(point.FlashMaxDuration(), point.FlashMinDuration(), std::clamp(fill, 0.0f, 1.0f));
    }
    if (UISprite* percent = SetPart(*marker.GetNode(), "Percent", isGrowing))
        percent->SetFillAmount(fill);
}

} // namespace client
