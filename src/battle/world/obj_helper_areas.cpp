// Everybody in a circle, a sector or a rectangle.
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/scratch.h"
#include "battle/world/collision_manager.h"
#include "battle/world/obj_helper.h"
#include "battle/world/obj_range.h"
#include "config/tables/tab_model.h"
#include "config/tables/tab_model_collider.h"
#include "config/tables/table_manager.h"
#include "core/math/utils_geometry.h"

namespace client::ObjHelper {

namespace {

// Each of these tells whether a place lies in the area.
struct Circle {
    MyInt3 centre;
    MyFactor radius;
    bool Contains(MyInt3 position) const {
        return Utils::CalculateIsTargetInCircle(centre, position, radius);
    }
};

// With isOriginInside the apex is set one radius back against forward, so the given origin lies on
// the middle of the far arc instead of at the tip. With origin 0, radius 5 and forward along z,
// the apex is at z = -5 and the sector opens towards the origin.
struct Sector {
    Sector(MyInt3 origin, MyInt3 forward, MyFactor radius, MyFactor angles, bool isOriginInside)
        : apex(isOriginInside ? origin - MyInt3(forward).Normalize() * radius : origin), forward(forward),
          radius(radius), angles(angles) {}
    bool Contains(MyInt3 position) const {
        return Utils::CalculateIsTargetInSector(apex, forward, position, radius, angles);
    }
    // The apex is initialised first, as it is declared first. Its formula reads the constructor's
    // parameters, which hide the members of the same names, so it does not depend on members that
    // are not set yet.
    MyInt3 apex, forward;
    MyFactor radius, angles;
};

struct Rectangle {
    // The callers fill these fields by position in braces, so the order origin, forward, width,
    // length must hold; swapping the two factors would still compile.
    MyInt3 origin, forward;
    MyFactor width, length;
    bool Contains(MyInt3 position) const {
        return Utils::CalculateIsTargetInRecangle(origin, forward, position, width, length);
    }
};

template <typename Area>
void FindMers(const Area& area, std::vector<Obj_Mercenary*>& list) {
    // The result replaces whatever the caller's list held, so a list can be reused from one search
    // to the next. The order is that of the object table, not of distance.
    list.clear();
    for (Obj_Mercenary* mercenary : ObjRange<Obj_Mercenary>())
        if (area.Contains(mercenary->Position()) && mercenary->IsOnValidCalTargetState())
            list.push_back(mercenary);
}

template <typename Area>
void FindSummoned(const Area& area, std::vector<Obj_Summoned*>& list) {
    list.clear();
    // A unit on bind is dropped before its position is tested.
    for (Obj_Summoned* unit : ObjRange<Obj_Summoned>())
        if (!unit->IsOnBind() && area.Contains(unit->Position()))
            list.push_back(unit);
}

// A tribe counts by the place of its first mercenary, not by its own Position(). Without a first
// mercenary, or with one that is no valid target at the moment, the tribe is outside, even if
// others of its mercenaries stand in the area.
template <typename Area>
bool IsFirstMerIn(const Area& area, const Obj_Tribe& tribe) {
    const Obj_Mercenary* first = tribe.GetFirstMer();
    return first && first->IsOnValidCalTargetState() && area.Contains(first->Position());
}

template <typename Area>
void FindTribes(const Area& area, std::vector<Obj_Tribe*>& list) {
    list.clear();
    // Neither death nor side is tested here; GetTargetTribeInCircle has its own loop for that.
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (IsFirstMerIn(area, *tribe))
            list.push_back(tribe);
}

// The tree is asked for the square of half-side `range` around the position.
template <typename Area>
void FindNpcs(const Area& area, MyInt3 position, MyFactor range, std::vector<Obj_Npc*>& list) {
    // Cleared before the tree is looked at, so that without a tree the caller gets an empty list
    // and not the old one.
    list.clear();
    const QuadTree* tree = CollisionManager::Instance().NpcQuadTree();
    if (!tree)
        return;
    Scratch<std::vector<ICollisionObject*>> found;
    // This is a first selection only, and the area decides below. With range 10, an NPC 8 away
    // along both axes is in the square but about 11.3 from the centre, so a circle of radius 10
    // leaves it out.
    tree->Query(position, range, *found);
    for (const ICollisionObject* shape : found) {
        // The tree yields shapes that carry only an object id here, so the NPC is looked up again
        // and skipped if there is none under that id.
        Obj_Npc* npc =
            ObjManager::Instance().Find<Obj_Npc>(static_cast<const MyCollisionShape*>(shape)->ObjId());
        if (npc && npc->MaxHp() > 0 && !npc->IsDie() && area.Contains(npc->Position()))
            list.push_back(npc);
    }
}

} // namespace

void GetTargetMerInCircle(MyInt3 originPos, MyFactor fRadius, std::vector<Obj_Mercenary*>& objMerList) {
    FindMers(Circle{originPos, fRadius}, objMerList);
}

void GetTargetNpcInCircle(MyInt3 originPos, MyFactor fRadius, bool ignoreCanNotAimByAI,
                          std::vector<Obj_Npc*>& objNpcList) {
    FindNpcs(Circle{originPos, fRadius}, originPos, fRadius, objNpcList);
    // True removes the NPCs that the AI cannot aim at; false keeps them.
    if (ignoreCanNotAimByAI)
        std::erase_if(objNpcList, [](const Obj_Npc* npc) { return !npc->CanAimByAI(); });
}

void GetTargetSumInCircle(MyInt3 originPos, MyFactor fRadius, std::vector<Obj_Summoned*>& objSumList) {
    FindSummoned(Circle{originPos, fRadius}, objSumList);
}

// Adds to objDict without clearing it, unlike the searches that fill a list, so earlier entries
// stay. The key is the tribe's object id.
void GetTargetTribeInCircle(MyInt3 originPos, MyFactor fRadius, bool bCheckAlive, int32_t nIgnoreObjId,
                            bool bCheckForceType, OrderedMap<int32_t, Obj_Tribe*>& objDict) {
    const Circle circle{originPos, fRadius};
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        // The ignored id applies whatever the two flags say. The force check drops FRIEND alone,
        // so tribes of other force types remain.
        const bool isIgnored = (bCheckAlive && tribe->IsDie()) || tribe->ObjID() == nIgnoreObjId ||
                               (bCheckForceType && tribe->GetForceType() == ForceType::FRIEND);
        if (!isIgnored && IsFirstMerIn(circle, *tribe))
            objDict.Add(tribe->ObjID(), tribe);
    }
}

void GetTargetNpcInForwardSector(MyInt3 originPos, MyInt3 forwardDir, MyFactor fRadius, MyFactor fAngles,
                                 bool bCenterPosInSector, std::vector<Obj_Npc*>& objNpcList) {
    const Sector sector(originPos, forwardDir, fRadius, fAngles, bCenterPosInSector);
    // The query is centred on the apex, which may have been moved back. A square of half-side
    // fRadius around it holds the whole sector, while one around originPos could miss part of a
    // wide sector.
    FindNpcs(sector, sector.apex, fRadius, objNpcList);
}

void GetTargetMerInForwardSector(MyInt3 originPos, MyInt3 forwardDir, MyFactor fRadius, MyFactor fAngles,
                                 bool bCenterPosInSector, std::vector<Obj_Mercenary*>& objMerList) {
    FindMers(Sector(originPos, forwardDir, fRadius, fAngles, bCenterPosInSector), objMerList);
}

void GetTargetSumInForwardSector(MyInt3 originPos, MyInt3 forwardDir, MyFactor fRadius, MyFactor fAngles,
                                 bool bCenterPosInSector, std::vector<Obj_Summoned*>& objSumList) {
    FindSummoned(Sector(originPos, forwardDir, fRadius, fAngles, bCenterPosInSector), objSumList);
}

void GetTargetTribeInForwardSector(MyInt3 originPos, MyInt3 forwardDir, MyFactor fRadius, MyFactor fAngles,
                                   bool bCenterPosInSector, std::vector<Obj_Tribe*>& objTribeList) {
    FindTribes(Sector(originPos, forwardDir, fRadius, fAngles, bCenterPosInSector), objTribeList);
}

void GetTargetNpcInForwardRecangle(MyInt3 originPos, MyInt3 forwardDir, MyFactor fWidth, MyFactor fLength,
                                   std::vector<Obj_Npc*>& objNpcList) {
    FindNpcs(Rectangle{originPos, forwardDir, fWidth, fLength}, originPos, fLength, objNpcList);
}

void GetTargetMerInForwardRecangle(MyInt3 originPos, MyInt3 forwardDir, MyFactor fWidth, MyFactor fLength,
                                   std::vector<Obj_Mercenary*>& objMerList) {
    FindMers(Rectangle{originPos, forwardDir, fWidth, fLength}, objMerList);
}

void GetTargetSumInForwardRecangle(MyInt3 originPos, MyInt3 forwardDir, MyFactor fWidth, MyFactor fLength,
                                   std::vector<Obj_Summoned*>& objSumList) {
    FindSummoned(Rectangle{originPos, forwardDir, fWidth, fLength}, objSumList);
}

void GetTargetTribeInForwardRecangle(MyInt3 originPos, MyInt3 forwardDir, MyFactor fWidth, MyFactor fLength,
                                     std::vector<Obj_Tribe*>& objTribeList) {
    FindTribes(Rectangle{originPos, forwardDir, fWidth, fLength}, objTribeList);
}

// Tests the position against the first collider of a model. The answer is isInWithoutShape when
// the model or its collider row is not found, or when the collider is neither a circle nor a
// rectangle, so the caller chooses what a model without a usable shape means.
bool IsInModelShape(int32_t modelId, MyInt3 center, MyInt3 forward, MyInt3 position, bool isInWithoutShape) {
    const Tab_Model* model = TableManager::GetModelByID(modelId, 0);
    const Tab_ModelCollider* shape =
        model ? TableManager::GetModelColliderByID(model->GetModelColliderIDbyIndex(0), 0) : nullptr;
    if (!shape)
        return isInWithoutShape;
    // The first size parameter is the radius of a circle or the width of a rectangle; the second
    // is read for a rectangle alone, as its length. A circle takes no notice of forward.
    const MyFactor size(shape->GetSizeParambyIndex(0));
    constexpr int32_t CIRCLE = 0, RECTANGLE = 1;
    if (shape->ColliderType == CIRCLE)
        return Utils::CalculateIsTargetInCircle(center, position, size);
    if (shape->ColliderType == RECTANGLE)
        return Utils::CalculateIsTargetInRecangle(center, forward, position, size,
                                                  MyFactor(shape->GetSizeParambyIndex(1)));
    return isInWithoutShape;
}

} // namespace client::ObjHelper
