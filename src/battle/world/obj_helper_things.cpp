// The best altar, item, heap, weapon, grave, refuge or pedestal around.
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/random_pick.h"
#include "battle/scratch.h"
#include "battle/world/best_choice.h"
#include "battle/world/collision_manager.h"
#include "battle/world/obj_helper.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_pedestal.h"
#include "battle/world/scene_objects/obj_refuge.h"
#include "battle/world/scene_objects/obj_resource_heap.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "battle/world/scene_objects/obj_talent_card_item.h"
#include "config/settings/global_config.h"
#include "core/math/utils_geometry.h"

#include <algorithm>

namespace client::ObjHelper {

namespace {

// An empty list gives null before anything is drawn, since there is no index to draw from a size
// of 0.
template <typename T>
T* PickRandom(const std::vector<T*>& list) {
    return list.empty() ? nullptr : list[DrawIndex(list.size())];
}

// Gathers everything that passes and draws once at the end, so each candidate is in the list one
// time whatever its distance. A flag that is false puts no condition on its area.
template <typename T>
T* GetRandomOf(MyInt3 originPos, MyFactor fRadius, bool bInSafeArea, bool bInSunshineArea) {
    Scratch<std::vector<T*>> found;
    for (T* object : ObjRange<T>())
        if (!(bInSafeArea && object->IsInPoisonArea()) && !(bInSunshineArea && !object->IsInSunshineArea()) &&
            Utils::GetDistance(originPos, object->Position()) <= fRadius)
            found->push_back(object);
    return PickRandom(*found);
}

// No list means that nothing is excluded, so callers may pass null.
bool Contains(const std::vector<int32_t>* list, int32_t id) {
    return list && std::find(list->begin(), list->end(), id) != list->end();
}

// Applies the same two conditions as GetRandomOf, but a scene item answers for poison through
// IsInPoison.
bool IsInAreas(const Obj_SceneItem& item, bool bInSafeArea, bool bInSunshineArea) {
    return !(bInSafeArea && item.IsInPoison()) && !(bInSunshineArea && !item.IsInSunshineArea());
}

// Of equal distances the last one.
template <typename T>
T* GetClosestOf(MyInt3 originPos) {
    T* best = nullptr;
    MyFactor bestDistance = MyFactor::zero;
    // Objects made in this turn are included, so no other range of that sort may be started inside
    // this loop. There is no radius either: the result is null only if there are no such objects.
    for (T* object : ObjRange<T>(true)) {
        const MyFactor distance = Utils::GetDistance(originPos, object->Position());
        // While best is null, bestDistance means nothing, so the first object is taken
        // unconditionally. An equal distance does not skip, which lets a later object replace an
        // earlier one; BestChoice would keep the first.
        if (best && distance > bestDistance)
            continue;
        best = object;
        bestDistance = distance;
    }
    return best;
}

} // namespace

// Returns the closest altar of colour 0 among those that pass, and reports on the rest through the
// other arguments. The list receives every altar that passes, coloured or not, and is not cleared.
// The flags hasBase and hasColor are only ever set to true, so the caller has to start them at
// false. The two unnamed factors have no effect, so distance excludes nothing.
Obj_Altar* GetClosetAltar(const Obj_Tribe* tribe, MyInt3 originPos, MyFactor, bool bInSafeArea, MyFactor,
                          bool bInSunshineArea, bool bIgnoreCD, bool bIgnoreHave, bool bIgnoreLimit,
                          bool bCheckCanOpen, std::vector<Obj_Altar*>* list, bool& hasBase, bool& hasColor) {
    BestChoice<Obj_Altar> best;
    for (Obj_Altar* altar : ObjRange<Obj_Altar>()) {
        // The ignore flags leave altars out: with bIgnoreCD true, one in cooldown is skipped. The
        // same holds for bIgnoreHave and bIgnoreLimit below.
        if ((bIgnoreCD && altar->IsInCD()) || (bInSafeArea && altar->IsInPoisonArea()) ||
            (bInSunshineArea && !altar->IsInSunshineArea()))
            continue;
        // Declared inside the loop so that the answer for one altar is not carried over to the
        // next.
        bool isHave = false, isOverLimit = false;
        const bool canOpen = altar->CheckCanOpen(tribe, isHave, isOverLimit);
        if ((bIgnoreHave && isHave) || (bCheckCanOpen && !canOpen) || (bIgnoreLimit && isOverLimit))
            continue;
        if (list)
            list->push_back(altar);
        // A coloured altar is noted and listed but not offered as the closest; GetColorAltar can
        // pick it from the list afterwards.
        if (altar->Color() != 0) {
            hasColor = true;
            continue;
        }
        hasBase = true;
        best.OfferLeast(altar, Utils::GetHorizontalDistance(originPos, altar->Position()));
    }
    return best.Choice();
}

// Picks from a list such as GetClosetAltar fills, measuring from the tribe. The fallback
// nullResult is returned without a tribe, without a list, or when no altar has the colour.
Obj_Altar* GetColorAltar(const Obj_Tribe* tribe, int32_t color, const std::vector<Obj_Altar*>* list,
                         Obj_Altar* nullResult) {
    if (!tribe || !list)
        return nullResult;
    BestChoice<Obj_Altar> best;
    for (Obj_Altar* altar : *list)
        if (altar->Color() == color)
            best.OfferLeast(altar, Utils::GetHorizontalDistance(tribe->Position(), altar->Position()));
    return best.Choice() ? best.Choice() : nullResult;
}

Obj_ResourceHeap* GetRandomResHeap(MyInt3 originPos, MyFactor fRadius, bool bInSafeArea,
                                   bool bInSunshineArea) {
    return GetRandomOf<Obj_ResourceHeap>(originPos, fRadius, bInSafeArea, bInSunshineArea);
}

Obj_TalentCardItem* GetRandomTalentCardItem(MyInt3 originPos, MyFactor fRadius, bool bInSafeArea,
                                            bool bInSunshineArea) {
    return GetRandomOf<Obj_TalentCardItem>(originPos, fRadius, bInSafeArea, bInSunshineArea);
}

Obj_SceneItem* GetRandomRes(MyInt3 originPos, MyFactor fRadius, bool bInSafeArea, bool bInSunshineArea,
                            const std::vector<int32_t>* ignoreObjIdList) {
    const QuadTree* tree = CollisionManager::Instance().SceneItemKdTree();
    if (!tree)
        return nullptr;
    Scratch<std::vector<ICollisionObject*>> shapes;
    tree->Query(originPos, fRadius, *shapes);
    Scratch<std::vector<Obj_SceneItem*>> found;
    for (const ICollisionObject* shape : shapes) {
        // The id is on the shape, so ignored items are sorted out before any lookup.
        const int32_t objId = static_cast<const MyCollisionShape*>(shape)->ObjId();
        Obj_SceneItem* item =
            Contains(ignoreObjIdList, objId) ? nullptr : ObjManager::Instance().Find<Obj_SceneItem>(objId);
        // Only items whose MagnetObjId is -1 qualify, the value GetCloseMagnetTribeObjId gives for
        // no tribe. The distance is tested again because the tree answers for a square.
        if (item && item->MagnetObjId() == -1 && IsInAreas(*item, bInSafeArea, bInSunshineArea) &&
            Utils::GetDistance(originPos, item->Position()) <= fRadius)
            found->push_back(item);
    }
    return PickRandom(*found);
}

// Walks the whole table, including items made in this turn, where GetRandomRes asks the tree. With
// bIsCreatedByTribe, items of neutral force are left out.
Obj_SceneItem* GetCloseRes(MyInt3 originPos, MyFactor fRadius, bool bIsCreatedByTribe, bool bInSafeArea,
                           bool bInSunshineArea, const std::vector<int32_t>* ignoreObjIdList) {
    BestChoice<Obj_SceneItem> best;
    for (Obj_SceneItem* item : ObjRange<Obj_SceneItem>(true)) {
        if (Contains(ignoreObjIdList, item->ObjID()) || !IsInAreas(*item, bInSafeArea, bInSunshineArea) ||
            (bIsCreatedByTribe && item->GetForceType() == ForceType::NEUTRAL))
            continue;
        const MyFactor distance = Utils::GetDistance(originPos, item->Position());
        if (distance <= fRadius)
            best.OfferLeast(item, distance);
    }
    return best.Choice();
}

// This overload has no radius, areas or ignored ids, and of items equally far away the last one
// wins.
Obj_SceneItem* GetCloseRes(MyInt3 originPos) {
    return GetClosestOf<Obj_SceneItem>(originPos);
}

Obj_TalentCardItem* GetCloseTalentCardItem(MyInt3 originPos) {
    return GetClosestOf<Obj_TalentCardItem>(originPos);
}

Obj_Grave* GetCloseGrave(MyInt3 originPos, MyFactor fRadius) {
    BestChoice<Obj_Grave> best;
    for (Obj_Grave* grave : ObjRange<Obj_Grave>())
        if (const MyFactor distance = Utils::GetDistance(originPos, grave->Position()); distance <= fRadius)
            best.OfferLeast(grave, distance);
    return best.Choice();
}

// Distance is no limit here: the closest refuge that can revive the tribe is returned however far
// away it is.
Obj_Refuge* GetCloseRefuge(const Obj_Tribe* tribe) {
    if (!tribe)
        return nullptr;
    BestChoice<Obj_Refuge> best;
    for (Obj_Refuge* refuge : ObjRange<Obj_Refuge>())
        if (!refuge->IsReleased() && refuge->CanReviveTribe(tribe))
            best.OfferLeast(refuge, Utils::GetDistance(tribe->Position(), refuge->Position()));
    return best.Choice();
}

// Returns the first match in table order; no distance is involved.
Obj_Pedestal* GetCanPickPedestal(int32_t nTribeObjId) {
    for (Obj_Pedestal* pedestal : ObjRange<Obj_Pedestal>())
        if (pedestal->CanPickByTribe(nTribeObjId))
            return pedestal;
    return nullptr;
}

Obj_Pedestal* GetCloseFreePedestal(MyInt3 originPos, MyFactor fRadius) {
    BestChoice<Obj_Pedestal> best;
    for (Obj_Pedestal* pedestal : ObjRange<Obj_Pedestal>()) {
        const MyFactor distance = Utils::GetDistance(originPos, pedestal->Position());
        // A pedestal that will soon be in the poison area is passed over even if it can be picked
        // now.
        if (distance <= fRadius && pedestal->CanPick() && !pedestal->IsInPoisonAreaSoon())
            best.OfferLeast(pedestal, distance);
    }
    return best.Choice();
}

// Returns the first unit within reach, not the closest. The reach is the configured pick distance
// plus curRadius, so 3 and 2 would let in a unit at exactly 5.
Obj_Summoned* FindSceneSummoned(MyInt3 originPos, MyFactor curRadius) {
    const MyFactor reach = GlobalConfig::TribeMaxNormalPickDistance() + curRadius;
    for (Obj_Summoned* unit : ObjRange<Obj_Summoned>())
        if (Utils::GetHorizontalDistance(originPos, unit->Position()) <= reach)
            return unit;
    return nullptr;
}

} // namespace client::ObjHelper
