/*
 * Keeps the collision shapes of a battle in one list per kind and finds out on each tick which of
 * them touch. Init makes the map's shapes and the search trees. Afterwards objects add and remove
 * their own shapes, and changes to walls or dynamic grass are marked so that Tick rebuilds those
 * trees. Each pass of Tick collects candidates, narrows the pairs by flat bounds or a tree query,
 * confirms them with CheckIsIntersets and tells the shapes concerned. The map's shapes are owned
 * here, while those of objects are merely listed and must be removed by their owners before they
 * are released.
 */
#include "battle/world/collision_manager.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_summoned.h"
#include "battle/skills/skill/skill_logic_summoned.h"
#include "battle/world/obstacle_manager.h"
#include "core/collision/my_collision_box.h"
#include "core/collision/my_collision_tool.h"
#include "core/math/int_math.h"

#include <algorithm>

namespace client {

namespace {

constexpr int32_t LEAF_SIZE = 50; // world units
constexpr int32_t LEAF_COUNT = 10;
// Has all bits set, so it lets through each shape whose own mask isn't zero. A shape with an empty
// mask is still left out.
constexpr int32_t ANYTHING = -1; // a mask

// How far a map's boxes go into the ground, which isn't flat around them.
constexpr int32_t DEPTH = 10000;

// The heights of round shapes don't count. Grass reaches far up, since people stand in it at any height.
MyCollisionShape* CreateMapShape(const MapShape& shape, CollisionTriggerType type) {
    const bool isGrass = type == CollisionTriggerType::STATIC_GRASS;
    const int32_t grassId = isGrass ? shape.grassId : -1;
    if (shape.isRound)
        return MyCollisionTool::CreateCollisionByData(shape.position, shape.forward,
                                                      MyCollisionShapeType::Sphere, MyInt3::zero,
                                                      {shape.size.x / 2, 0, 0}, nullptr, -1, grassId);
    // The box reaches from DEPTH below its position to `top` above it. With a height of 4000 the
    // edge is 14000 and the centre lies 3000 below the position, which gives -10000 to 4000.
    const int32_t top = isGrass ? DEPTH : shape.size.y;
    return MyCollisionTool::CreateCollisionByData(
        shape.position, shape.forward, MyCollisionShapeType::Box, {0, (top - DEPTH) / 2, 0},
        {shape.size.x, top + DEPTH, shape.size.z}, nullptr, -1, grassId);
}

// Of the sphere around the shape. A box's average radius is half of that.
int32_t OuterRadius(const MyCollisionShape& shape) {
    const int32_t radius = shape.AvgCollisionRadius();
    // The added one is a margin for rounding. A bound that is too large costs one more exact test,
    // one that is too small would lose a contact.
    return shape.GetShapeType() == MyCollisionShapeType::Box ? 2 * radius + 1 : radius;
}

// Shapes count in thousandths of a world unit, the trees' queries in units: 2500 becomes 2.5.
MyFactor InUnits(int32_t thousandths) {
    return {thousandths, 1000};
}

// Summoned units feel something only while their skill works. What is no unit always does.
bool FeelsCollisions(const MyCollisionShape& shape) {
    const Obj_Summoned* unit = ObjManager::Instance().Find<Obj_Summoned>(shape.ObjId());
    return !unit || (unit->ObjSkillLogic() && unit->ObjSkillLogic()->FeelsCollisions());
}

bool IsCoin(const MyCollisionShape& shape) {
    const Obj_Summoned* unit = ObjManager::Instance().Find<Obj_Summoned>(shape.ObjId());
    return unit && unit->GetSumType() == SumType::COIN;
}

// Informs `shape` alone. A contact that concerns both takes a second call with the two swapped.
void Tell(MyCollisionShape& shape, MyCollisionShape& other) {
    shape.TriggerCollision(other.ObjId(), other.CollisionType(), &other);
}

} // namespace

void CollisionManager::Init() {
    // Makes a repeated Init start from nothing, so the map's shapes aren't listed twice.
    Release();
    m_WallKdTree.Init();
    m_GrassStaticKdTree.Init();
    m_GrassDynamicKdTree.Init();
    const MyFactor leafSize(LEAF_SIZE, 1);
    // The pass for summoned units and NPCs uses its quadtree without asking whether it exists, so
    // Init must come before the first Tick.
    m_SceneItemQuadTree.emplace(leafSize, leafSize, LEAF_COUNT);
    m_NpcQuadTree.emplace(leafSize, leafSize, LEAF_COUNT);

    const BattleMap& map = ObstacleManager::Instance().Map();
    // Adding walls marks them as changed, so their tree is built on the first tick and not here.
    AddMapShapes(map.walls, CollisionTriggerType::WALL);
    AddMapShapes(map.terrain, CollisionTriggerType::PATH);
    AddMapShapes(map.grass, CollisionTriggerType::STATIC_GRASS);
    // Static grass has no mark for changes, so its tree is built here, once its shapes are listed.
    m_GrassStaticKdTree.Build(ListOf(CollisionTriggerType::STATIC_GRASS));

    // Stands for the uneven ground as the other side of a contact. It is in no list, since
    // IsInGround decides by height whether something touches it, and so it has to be released
    // separately.
    m_Ground = CreateMapShape({}, CollisionTriggerType::PATH);
    m_Ground->SetCollisionType(BitOf(CollisionTriggerType::PATH));
}

void CollisionManager::Release() {
    // The lists and trees let go of the map's shapes before these are released below.
    for (ShapeList& list : m_CollisionLists)
        list.clear();
    m_SceneItemQuadTree.reset();
    m_NpcQuadTree.reset();
    for (KdTree* tree : {&m_WallKdTree, &m_GrassStaticKdTree, &m_GrassDynamicKdTree})
        tree->Build({});
    for (MyCollisionShape* shape : std::exchange(m_MapShapes, {}))
        shape->Release();
    if (m_Ground)
        std::exchange(m_Ground, nullptr)->Release();
    m_IsGrassDynamicChanged = m_IsWallChanged = false;
    // Grass counts as changed until the first tick replaces this with whether dynamic grass really
    // has.
    m_IsGrassLastChanged = true;
    m_fGrassMaxLength = m_fWallMaxLength = MyFactor::zero;
}

void CollisionManager::AddMapShapes(const std::vector<MapShape>& shapes, CollisionTriggerType type) {
    for (const MapShape& mapShape : shapes)
        AddMapShape(mapShape, type);
}

MyCollisionShape* CollisionManager::AddMapShape(const MapShape& mapShape, CollisionTriggerType type) {
    MyCollisionShape* shape = CreateMapShape(mapShape, type);
    shape->SetCollisionMask(GetCollisionMask(type));
    shape->SetCollisionType(BitOf(type));
    // This list is what makes the shape owned: Release and RemoveWall release what they find in
    // it.
    m_MapShapes.push_back(shape);
    AddCollision(type, shape);
    return shape;
}

MyCollisionShape* CollisionManager::AddWall(const MapShape& wall) {
    return AddMapShape(wall, CollisionTriggerType::WALL);
}

void CollisionManager::RemoveWall(MyCollisionShape* shape) {
    // A pointer that isn't owned here, null included, is left alone, so removing a wall twice does
    // nothing the second time.
    if (std::erase(m_MapShapes, shape) == 0)
        return;
    // Also marks the walls as changed. The tree still knows the old wall until ProcessSummonedWall
    // rebuilds it ahead of its queries.
    RemoveCollision(CollisionTriggerType::WALL, shape);
    shape->Release();
}

// Masks for the map's shapes. Walls and terrain name different shapes of a summoned unit, which
// keeps the two apart. Grass gets 0, because FindGrass doesn't look at masks.
int32_t CollisionManager::GetCollisionMask(CollisionTriggerType type) {
    switch (type) {
    case CollisionTriggerType::WALL:
        return BitOf(CollisionTriggerType::NORMALSUMFORWALL) | BitOf(CollisionTriggerType::SCENEITEM);
    case CollisionTriggerType::PATH:
        return BitOf(CollisionTriggerType::NORMALSUM) | BitOf(CollisionTriggerType::SCENEITEM);
    default:
        return 0;
    }
}

void CollisionManager::AddCollision(CollisionTriggerType type, MyCollisionShape* shape) {
    if (!shape || !GetCollisionListByType(type))
        return;
    ListOf(type).push_back(shape);
    if (type == CollisionTriggerType::NPC && m_NpcQuadTree)
        m_NpcQuadTree->Insert(shape);
    else if (type == CollisionTriggerType::SCENEITEM && m_SceneItemQuadTree)
        m_SceneItemQuadTree->Insert(shape);
    else if (type == CollisionTriggerType::DYNAMIC_GRASS || type == CollisionTriggerType::STATIC_GRASS)
        RecordGrassLength(*shape);
    // Adds to the mark without clearing it, so a change of another kind can't undo one that is
    // still waiting for Tick.
    m_IsGrassDynamicChanged |= type == CollisionTriggerType::DYNAMIC_GRASS;
    m_IsWallChanged |= type == CollisionTriggerType::WALL;
}

void CollisionManager::RemoveCollision(CollisionTriggerType type, MyCollisionShape* shape) {
    // A shape that isn't listed changes neither the trees nor the marks.
    if (!shape || !GetCollisionListByType(type) || std::erase(ListOf(type), shape) == 0)
        return;
    if (type == CollisionTriggerType::NPC && m_NpcQuadTree)
        m_NpcQuadTree->Remove(shape);
    else if (type == CollisionTriggerType::SCENEITEM && m_SceneItemQuadTree)
        m_SceneItemQuadTree->Remove(shape);
    m_IsGrassDynamicChanged |= type == CollisionTriggerType::DYNAMIC_GRASS;
    m_IsWallChanged |= type == CollisionTriggerType::WALL;
}

const std::vector<MyCollisionShape*>*
CollisionManager::GetCollisionListByType(CollisionTriggerType type) const {
    // As an unsigned number a negative type is huge, so the upper bound catches it too. Kind 0 has
    // no list either.
    const auto kind = static_cast<uint32_t>(type);
    return kind == 0 || kind >= KIND_COUNT ? nullptr : &m_CollisionLists[kind];
}

void CollisionManager::RecordGrassLength(const MyCollisionShape& shape) {
    MyFactor length = MyFactor::zero;
    if (shape.GetShapeType() == MyCollisionShapeType::Sphere) {
        length = InUnits(shape.AvgCollisionRadius());
    } else if (shape.GetShapeType() == MyCollisionShapeType::Box) {
        const MyInt3 size = static_cast<const MyCollisionBox&>(shape).Size();
        // Half the sum of the flat edges, which is at least half the diagonal: 4000 by 2000 gives
        // 3 units against about 2.24.
        length = {size.x + size.z, 2000};
    }
    // Grows until Release and isn't lowered when grass goes. A value that is too large merely
    // widens the search in FindGrass.
    m_fGrassMaxLength = IntMath::Max(m_fGrassMaxLength, length);
}

int32_t CollisionManager::CheckInGrass(const MyCollisionShape* shape) {
    if (!shape)
        return -1;
    // Static grass comes first, so a shape standing in both kinds gets the static one's id.
    const int32_t grassId = FindGrass(m_GrassStaticKdTree, *shape);
    return grassId != -1 ? grassId : FindGrass(m_GrassDynamicKdTree, *shape);
}

int32_t CollisionManager::FindGrass(KdTree& grass, const MyCollisionShape& shape) {
    m_FindCollisionList.clear();
    // Widened by the longest grass, so that a big patch with a distant centre is still tested.
    grass.Query(shape.WorldPos(), InUnits(shape.AvgCollisionRadius()) + m_fGrassMaxLength,
                m_FindCollisionList, nullptr);
    for (const ICollisionObject* object : m_FindCollisionList)
        if (const auto* found = static_cast<const MyCollisionShape*>(object);
            found->Intersects(shape.WorldPos()))
            return found->CollisionId();
    return -1;
}

// Unlike grass, pedestals go through the masks as well, and the first one listed that touches
// wins.
int32_t CollisionManager::CheckOnPedestal(const MyCollisionShape* shape) const {
    if (shape)
        for (const MyCollisionShape* pedestal : *GetCollisionListByType(CollisionTriggerType::PEDESTAL))
            if (CheckIsIntersets(*pedestal, *shape))
                return pedestal->ObjId();
    return -1;
}

// The masks must agree in both directions, so either side can refuse a contact. The geometry comes
// last, after the cheap tests.
bool CollisionManager::CheckIsIntersets(const MyCollisionShape& shapeA, const MyCollisionShape& shapeB) {
    return shapeA.IsValid() && shapeB.IsValid() && shapeA.IsEnabled() && shapeB.IsEnabled() &&
           (shapeA.CollisionMask() & shapeB.CollisionType()) &&
           (shapeB.CollisionMask() & shapeA.CollisionType()) && shapeA.Intersects(&shapeB);
}

// The order of the passes is part of the game. They work on the shapes that were there when they began, since
// who is told of a contact may make and release some.
void CollisionManager::Tick(uint32_t) {
    using enum CollisionTriggerType;
    // Keeps the answer for IsGrassLastChanged until the next tick, since the mark itself is
    // cleared when the tree is rebuilt below.
    m_IsGrassLastChanged = m_IsGrassDynamicChanged;
    // Serves the four passes below that use m_Summoned, so whether a unit feels is settled once
    // for all of them.
    CollectCandidates(NORMALSUM, ANYTHING, m_Summoned);
    ProcessSummonedNpc();
    ProcessCollisionIntersection(m_Summoned, MER);
    ProcessSummonedPairs();
    ProcessSummonedWall();
    ProcessCollisionIntersection(m_Summoned, PATH);
    // ProcessCollisionIntersection fills list B itself while it reads this one, so the two must be
    // different lists.
    ProcessCollisionIntersection(CollectCandidates(BLOODPACK, BitOf(MER), m_TempProcessCollisionListA), MER);
    ProcessCollisionIntersection(CollectCandidates(BLOODPACK, BitOf(NPC), m_TempProcessCollisionListA), NPC);
    // Comes after the passes above, so grass that their callbacks add or remove is already taken
    // into account. The mark is cleared before the tree is built.
    if (std::exchange(m_IsGrassDynamicChanged, false))
        m_GrassDynamicKdTree.Build(ListOf(DYNAMIC_GRASS));
    ProcessCollisionIntersection(CollectCandidates(SCENEITEM, BitOf(PATH), m_TempProcessCollisionListA),
                                 PATH);
}

const CollisionManager::CandidateList&
CollisionManager::CollectCandidates(CollisionTriggerType type, int32_t mask, CandidateList& list) {
    // Other kinds count as feeling without a lookup of their object.
    const bool isSummoned =
        type == CollisionTriggerType::NORMALSUM || type == CollisionTriggerType::NORMALSUMFORWALL;
    list.clear();
    for (MyCollisionShape* shape : ListOf(type)) {
        if (!(shape->CollisionMask() & mask))
            continue;
        const MyInt3 centre = shape->WorldPos();
        const int32_t radius = OuterRadius(*shape);
        // Flat bounds of the sphere around the shape: a centre at x 1000 with a radius of 500
        // gives 500 to 1500. They stay as they were at this moment, while the exact test asks the
        // shape itself.
        list.push_back({shape, !isSummoned || FeelsCollisions(*shape), centre.x - radius, centre.z - radius,
                        centre.x + radius, centre.z + radius});
    }
    return list;
}

void CollisionManager::ProcessSummonedNpc() {
    const auto onFound = QuadTreeQueryCallback::Of<&CollisionManager::OnNpcFound>(this);
    for (const auto& [shape, isFeeling, minX, minZ, maxX, maxZ] : m_Summoned)
        if (isFeeling && shape->IsValid() && shape->IsEnabled())
            m_NpcQuadTree->Query(shape->WorldPos(), InUnits(OuterRadius(*shape)), onFound, shape);
}

void CollisionManager::BuildWallTree() {
    const ShapeList& walls = ListOf(CollisionTriggerType::WALL);
    // Measured anew from the present walls, so unlike the grass length it shrinks again when the
    // largest wall goes.
    m_fWallMaxLength = MyFactor::zero;
    for (const MyCollisionShape* wall : walls)
        m_fWallMaxLength = IntMath::Max(m_fWallMaxLength, InUnits(OuterRadius(*wall)));
    m_WallKdTree.Build(walls);
}

void CollisionManager::ProcessSummonedWall() {
    // Walls may have come or gone since the last tick or in the passes before this one, so the
    // tree is renewed ahead of the queries.
    if (std::exchange(m_IsWallChanged, false))
        BuildWallTree();
    const auto onFound = KdTreeQueryCallback::Of<&CollisionManager::OnShapeFound>(this);
    // Shapes without the WALL bit, which DisableCollisionWithWall takes away, don't get this far.
    for (const auto& [shape, isFeeling, minX, minZ, maxX, maxZ] :
         CollectCandidates(CollisionTriggerType::NORMALSUMFORWALL, BitOf(CollisionTriggerType::WALL),
                           m_TempProcessCollisionListA))
        if (isFeeling && shape->IsValid() && shape->IsEnabled())
            m_WallKdTree.Query(shape->WorldPos(), InUnits(OuterRadius(*shape)) + m_fWallMaxLength, onFound,
                               shape);
}

// The quadtree hands out the base type. AddCollision inserts nothing but MyCollisionShape, so the
// casts hold.
void CollisionManager::OnNpcFound(ICollisionObject* shape, ICollisionObject* npc) {
    OnShapeFound(static_cast<MyCollisionShape*>(shape), static_cast<MyCollisionShape*>(npc));
}

// The trees find neighbours by distance alone. The masks and the exact shapes decide here.
void CollisionManager::OnShapeFound(MyCollisionShape* shape, MyCollisionShape* found) {
    if (CheckIsIntersets(*shape, *found))
        Tell(*shape, *found);
}

// Tells the first ones of the second.
void CollisionManager::ProcessCollisionIntersection(const CandidateList& listA, CollisionTriggerType typeB) {
    // With nobody to tell, the second list needn't be collected at all.
    if (std::none_of(listA.begin(), listA.end(), [](const Candidate& a) { return a.isFeeling; }))
        return;
    const CandidateList& listB = CollectCandidates(typeB, ANYTHING, m_TempProcessCollisionListB);
    for (const Candidate& a : listA) {
        if (!a.isFeeling)
            continue;
        // The ground is told of before the terrain shapes and in addition to them.
        if (typeB == CollisionTriggerType::PATH && IsInGround(*a.shape))
            Tell(*a.shape, *m_Ground);
        for (const Candidate& b : listB)
            if (a.Meets(b) && CheckIsIntersets(*a.shape, *b.shape))
                Tell(*a.shape, *b.shape);
    }
}

// Summoned units of each other. Of a pair, at least one must feel. Coins lie in heaps: they don't feel coins.
void CollisionManager::ProcessSummonedPairs() {
    m_FeelingPlaces.clear();
    // Places in m_Summoned in rising order, which the loop over the pairs relies on. A coin left
    // out here can still be met by another unit that feels.
    for (size_t i = 0; i < m_Summoned.size(); ++i)
        if (m_Summoned[i].isFeeling && !IsCoin(*m_Summoned[i].shape))
            m_FeelingPlaces.push_back(i);

    const auto process = [](const Candidate& a, const Candidate& b) {
        if (!a.Meets(b) || !CheckIsIntersets(*a.shape, *b.shape))
            return;
        // Both are told, even if just one of them feels, and the one listed earlier comes first.
        Tell(*a.shape, *b.shape);
        Tell(*b.shape, *a.shape);
    };
    // Visits each pair with at least one feeling unit exactly once. With four units of which 1 and
    // 3 feel, 0 meets 1 and 3, then 1 meets 2 and 3, then 2 meets 3. The pair of 0 and 2 is left
    // out.
    for (size_t i = 0, feeling = 0; feeling < m_FeelingPlaces.size(); ++i) {
        if (m_FeelingPlaces[feeling] == i) {
            ++feeling;
            for (size_t j = i + 1; j < m_Summoned.size(); ++j)
                process(m_Summoned[i], m_Summoned[j]);
        } else {
            // Starts at `feeling`, because the feeling units before that place have already met
            // this one in their own loop.
            for (size_t k = feeling; k < m_FeelingPlaces.size(); ++k)
                process(m_Summoned[i], m_Summoned[m_FeelingPlaces[k]]);
        }
    }
}

bool CollisionManager::IsInGround(const MyCollisionShape& shape) const {
    const MyInt3 centre = shape.WorldPos();
    // Compares the centre alone with the ground's height below it, so the shape's size doesn't
    // count. Just the shape's own mask is asked, as the ground is given none.
    return shape.IsValid() && shape.IsEnabled() && (shape.CollisionMask() & m_Ground->CollisionType()) &&
           centre.y < ObstacleManager::Instance().Mesh().GroundHeight(centre);
}

} // namespace client
