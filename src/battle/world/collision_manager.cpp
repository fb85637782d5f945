#include "battle/world/collision_manager.h"

#include "battle/world/obstacle_manager.h"
#include "core/collision/my_collision_box.h"
#include "core/collision/my_collision_tool.h"
#include "core/math/int_math.h"

namespace client {

namespace {

constexpr int32_t LEAF_SIZE = 50; // world units
constexpr int32_t LEAF_COUNT = 10;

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
    const int32_t top = isGrass ? DEPTH : shape.size.y;
    return MyCollisionTool::CreateCollisionByData(
        shape.position, shape.forward, MyCollisionShapeType::Box, {0, (top - DEPTH) / 2, 0},
        {shape.size.x, top + DEPTH, shape.size.z}, nullptr, -1, grassId);
}

// Of the sphere around the shape. A box's average radius is half of that.
int32_t OuterRadius(const MyCollisionShape& shape) {
    const int32_t radius = shape.AvgCollisionRadius();
    return shape.GetShapeType() == MyCollisionShapeType::Box ? 2 * radius + 1 : radius;
}

MyFactor InUnits(int32_t thousandths) {
    return {thousandths, 1000};
}

void Tell(MyCollisionShape& shape, MyCollisionShape& other) {
    shape.TriggerCollision(other.ObjId(), other.CollisionType(), &other);
}

} // namespace

void CollisionManager::Init() {
    Release();
    m_WallKdTree.Init();
    m_GrassStaticKdTree.Init();
    m_GrassDynamicKdTree.Init();
    const MyFactor leafSize(LEAF_SIZE, 1);
    m_SceneItemQuadTree.emplace(leafSize, leafSize, LEAF_COUNT);
    m_NpcQuadTree.emplace(leafSize, leafSize, LEAF_COUNT);

    const BattleMap& map = ObstacleManager::Instance().Map();
    AddMapShapes(map.walls, CollisionTriggerType::WALL);
    for (const MyCollisionShape* wall : ListOf(CollisionTriggerType::WALL))
        m_fWallMaxLength = IntMath::Max(m_fWallMaxLength, InUnits(wall->AvgCollisionRadius() + 1));
    m_WallKdTree.Build(ListOf(CollisionTriggerType::WALL));
    AddMapShapes(map.terrain, CollisionTriggerType::PATH);
    AddMapShapes(map.grass, CollisionTriggerType::STATIC_GRASS);
    m_GrassStaticKdTree.Build(ListOf(CollisionTriggerType::STATIC_GRASS));

    m_Ground = CreateMapShape({}, CollisionTriggerType::PATH);
    m_Ground->SetCollisionType(BitOf(CollisionTriggerType::PATH));
}

void CollisionManager::Release() {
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
    m_IsGrassDynamicChanged = false;
    m_IsGrassLastChanged = true;
    m_fGrassMaxLength = m_fWallMaxLength = MyFactor::zero;
}

void CollisionManager::AddMapShapes(const std::vector<MapShape>& shapes, CollisionTriggerType type) {
    for (const MapShape& mapShape : shapes) {
        MyCollisionShape* shape = CreateMapShape(mapShape, type);
        shape->SetCollisionMask(GetCollisionMask(type));
        shape->SetCollisionType(BitOf(type));
        m_MapShapes.push_back(shape);
        AddCollision(type, shape);
    }
}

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
    m_IsGrassDynamicChanged |= type == CollisionTriggerType::DYNAMIC_GRASS;
}

void CollisionManager::RemoveCollision(CollisionTriggerType type, MyCollisionShape* shape) {
    if (!shape || !GetCollisionListByType(type) || std::erase(ListOf(type), shape) == 0)
        return;
    if (type == CollisionTriggerType::NPC && m_NpcQuadTree)
        m_NpcQuadTree->Remove(shape);
    else if (type == CollisionTriggerType::SCENEITEM && m_SceneItemQuadTree)
        m_SceneItemQuadTree->Remove(shape);
    m_IsGrassDynamicChanged |= type == CollisionTriggerType::DYNAMIC_GRASS;
}

const std::vector<MyCollisionShape*>*
CollisionManager::GetCollisionListByType(CollisionTriggerType type) const {
    const auto kind = static_cast<uint32_t>(type);
    return kind == 0 || kind >= KIND_COUNT ? nullptr : &m_CollisionLists[kind];
}

void CollisionManager::RecordGrassLength(const MyCollisionShape& shape) {
    MyFactor length = MyFactor::zero;
    if (shape.GetShapeType() == MyCollisionShapeType::Sphere) {
        length = InUnits(shape.AvgCollisionRadius());
    } else if (shape.GetShapeType() == MyCollisionShapeType::Box) {
        const MyInt3 size = static_cast<const MyCollisionBox&>(shape).Size();
        length = {size.x + size.z, 2000};
    }
    m_fGrassMaxLength = IntMath::Max(m_fGrassMaxLength, length);
}

int32_t CollisionManager::CheckInGrass(const MyCollisionShape* shape) {
    if (!shape)
        return -1;
    const int32_t grassId = FindGrass(m_GrassStaticKdTree, *shape);
    return grassId != -1 ? grassId : FindGrass(m_GrassDynamicKdTree, *shape);
}

int32_t CollisionManager::FindGrass(KdTree& grass, const MyCollisionShape& shape) {
    m_FindCollisionList.clear();
    grass.Query(shape.WorldPos(), InUnits(shape.AvgCollisionRadius()) + m_fGrassMaxLength,
                m_FindCollisionList, nullptr);
    for (const ICollisionObject* object : m_FindCollisionList)
        if (const auto* found = static_cast<const MyCollisionShape*>(object);
            found->Intersects(shape.WorldPos()))
            return found->CollisionId();
    return -1;
}

int32_t CollisionManager::CheckOnPedestal(const MyCollisionShape* shape) const {
    if (shape)
        for (const MyCollisionShape* pedestal : *GetCollisionListByType(CollisionTriggerType::PEDESTAL))
            if (CheckIsIntersets(*pedestal, *shape))
                return pedestal->ObjId();
    return -1;
}

bool CollisionManager::CheckIsIntersets(const MyCollisionShape& shapeA, const MyCollisionShape& shapeB) {
    return shapeA.IsValid() && shapeB.IsValid() && shapeA.IsEnabled() && shapeB.IsEnabled() &&
           (shapeA.CollisionMask() & shapeB.CollisionType()) &&
           (shapeB.CollisionMask() & shapeA.CollisionType()) && shapeA.Intersects(&shapeB);
}

// The order of the passes is part of the game. Each works on the shapes that were there when it began, since
// who is told of a contact may make and release some.
void CollisionManager::Tick(uint32_t) {
    using enum CollisionTriggerType;
    m_IsGrassLastChanged = m_IsGrassDynamicChanged;
    ProcessSummonedNpc();
    ProcessCollisionIntersection(NORMALSUM, MER);
    ProcessCollisionIntersection(NORMALSUM);
    ProcessSummonedWall();
    ProcessCollisionIntersection(NORMALSUM, PATH);
    ProcessCollisionIntersection(BLOODPACK, MER);
    ProcessCollisionIntersection(BLOODPACK, NPC);
    if (std::exchange(m_IsGrassDynamicChanged, false))
        m_GrassDynamicKdTree.Build(ListOf(DYNAMIC_GRASS));
    ProcessCollisionIntersection(SCENEITEM, PATH);
}

void CollisionManager::ProcessSummonedNpc() {
    const auto onFound = QuadTreeQueryCallback::Of<&CollisionManager::OnNpcFound>(this);
    CollectCandidates(CollisionTriggerType::NORMALSUM, CollisionTriggerType::NPC,
                      m_TempProcessCollisionListA);
    for (const Candidate& candidate : m_TempProcessCollisionListA)
        if (MyCollisionShape* shape = candidate.shape; shape->IsValid() && shape->IsEnabled())
            m_NpcQuadTree->Query(shape->WorldPos(), InUnits(OuterRadius(*shape)), onFound, shape);
}

void CollisionManager::ProcessSummonedWall() {
    const auto onFound = KdTreeQueryCallback::Of<&CollisionManager::OnWallFound>(this);
    CollectCandidates(CollisionTriggerType::NORMALSUMFORWALL, CollisionTriggerType::WALL,
                      m_TempProcessCollisionListA);
    for (const Candidate& candidate : m_TempProcessCollisionListA)
        if (MyCollisionShape* shape = candidate.shape; shape->IsValid() && shape->IsEnabled())
            m_WallKdTree.Query(shape->WorldPos(), InUnits(OuterRadius(*shape)) + m_fWallMaxLength, onFound,
                               shape);
}

void CollisionManager::OnNpcFound(ICollisionObject* shape, ICollisionObject* npc) {
    OnWallFound(static_cast<MyCollisionShape*>(shape), static_cast<MyCollisionShape*>(npc));
}

void CollisionManager::OnWallFound(MyCollisionShape* shape, MyCollisionShape* wall) {
    if (CheckIsIntersets(*shape, *wall))
        Tell(*shape, *wall);
}

void CollisionManager::CollectCandidates(CollisionTriggerType type, CollisionTriggerType other,
                                         CandidateList& list) {
    list.clear();
    for (MyCollisionShape* shape : ListOf(type)) {
        if (!(shape->CollisionMask() & BitOf(other)))
            continue;
        const MyInt3 centre = shape->WorldPos();
        const int32_t radius = OuterRadius(*shape);
        list.push_back({shape, centre.x - radius, centre.z - radius, centre.x + radius, centre.z + radius});
    }
}

// Tells the first ones of the second.
void CollisionManager::ProcessCollisionIntersection(CollisionTriggerType typeA, CollisionTriggerType typeB) {
    CandidateList& listA = m_TempProcessCollisionListA;
    CandidateList& listB = m_TempProcessCollisionListB;
    CollectCandidates(typeA, typeB, listA);
    if (listA.empty())
        return;
    CollectCandidates(typeB, typeA, listB);
    for (const Candidate& a : listA) {
        if (typeB == CollisionTriggerType::PATH && IsInGround(*a.shape))
            Tell(*a.shape, *m_Ground);
        for (const Candidate& b : listB)
            if (a.Meets(b) && CheckIsIntersets(*a.shape, *b.shape))
                Tell(*a.shape, *b.shape);
    }
}

void CollisionManager::ProcessCollisionIntersection(CollisionTriggerType type) {
    CandidateList& list = m_TempProcessCollisionListA;
    CollectCandidates(type, type, list);
    for (size_t i = 0; i < list.size(); ++i) {
        for (size_t j = i + 1; j < list.size(); ++j) {
            const Candidate &a = list[i], &b = list[j];
            if (!a.Meets(b) || !CheckIsIntersets(*a.shape, *b.shape))
                continue;
            Tell(*a.shape, *b.shape);
            Tell(*b.shape, *a.shape);
        }
    }
}

bool CollisionManager::IsInGround(const MyCollisionShape& shape) const {
    const MyInt3 centre = shape.WorldPos();
    return shape.IsValid() && shape.IsEnabled() &&
           centre.y < ObstacleManager::Instance().Mesh().GroundHeight(centre);
}

} // namespace client
