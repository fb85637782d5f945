#pragma once

#include "core/collision/kd_tree.h"
#include "core/collision/quad_tree.h"
#include "core/enum_members.h"
#include "core/game_component.h"
#include "core/singleton.h"

#include <optional>

namespace client {

struct MapShape;

// Kinds of collision shapes. A shape's type is the bit 1 << kind, and its mask holds the bits of the kinds
// that it can touch.
CLIENT_ENUM(CollisionTriggerType, INVALID = 0, TRIBE = 1, NORMALSUM = 2, NORMALSUMFORWALL = 3, MER = 4,
            NPC = 5, WALL = 6, PATH = 7, BLOODPACK = 8, STATIC_GRASS = 9, DYNAMIC_GRASS = 10, PEDESTAL = 11,
            SCENEITEM = 12);

constexpr int32_t BitOf(CollisionTriggerType type) {
    return 1 << static_cast<int32_t>(type);
}

// The battle's collision world. Once a turn it tells shapes of what they touch, again in each turn as long as
// they do; the order is part of the game. Shapes belong to who registered them.
//
// The map's walls, terrain and grass have the object id -1. The ground itself counts as terrain: a shape
// touches it when its middle has sunk below.
class CollisionManager final : public IGameLogicComponent {
public:
    static CollisionManager& Instance() { return *Singleton<CollisionManager>::GetInstance(); }

    void Init() override; // with the map of the battle, which ObstacleManager holds
    void Tick(uint32_t uDeltaTimeMS) override;
    void Release() override;

    // Ignored for no shape and for INVALID.
    void AddCollision(CollisionTriggerType type, MyCollisionShape* shape);
    void RemoveCollision(CollisionTriggerType type, MyCollisionShape* shape);
    const std::vector<MyCollisionShape*>* GetCollisionListByType(CollisionTriggerType type) const;

    static bool CheckIsIntersets(const MyCollisionShape& shapeA, const MyCollisionShape& shapeB);
    int32_t CheckInGrass(const MyCollisionShape* shape); // the id of the grass around its middle, or -1
    // Something that stops what flies for a time, until its maker gives it back.
    MyCollisionShape* AddWall(const MapShape& wall);
    void RemoveWall(MyCollisionShape* shape);                     // an unknown one is ignored
    int32_t CheckOnPedestal(const MyCollisionShape* shape) const; // the object's id, or -1

    // None outside of battles.
    QuadTree* NpcQuadTree() { return m_NpcQuadTree ? &*m_NpcQuadTree : nullptr; }
    QuadTree* SceneItemKdTree() { return m_SceneItemQuadTree ? &*m_SceneItemQuadTree : nullptr; }
    bool IsGrassLastChanged() const { return m_IsGrassLastChanged; } // in the last turn
    static int32_t GetCollisionMask(CollisionTriggerType type);      // of the map's shapes

private:
    using ShapeList = std::vector<MyCollisionShape*>;
    static constexpr size_t KIND_COUNT = 13;

    // A shape of a running turn, with the square around it on the ground: only shapes whose squares meet can
    // touch. Released shapes stay readable until the next turn.
    struct Candidate {
        MyCollisionShape* shape;
        bool isFeeling; // wants to be told
        int32_t minX, minZ, maxX, maxZ;

        bool Meets(const Candidate& other) const {
            return (minX <= other.maxX) & (other.minX <= maxX) & (minZ <= other.maxZ) & (other.minZ <= maxZ);
        }
    };
    using CandidateList = std::vector<Candidate>;

    ShapeList& ListOf(CollisionTriggerType type) { return m_CollisionLists[static_cast<size_t>(type)]; }
    void AddMapShapes(const std::vector<MapShape>& shapes, CollisionTriggerType type);
    MyCollisionShape* AddMapShape(const MapShape& mapShape, CollisionTriggerType type);
    void RecordGrassLength(const MyCollisionShape& shape);
    int32_t FindGrass(KdTree& grass, const MyCollisionShape& shape);

    void BuildWallTree();
    void ProcessSummonedNpc();
    void ProcessSummonedWall();
    void ProcessSummonedPairs();
    void ProcessCollisionIntersection(const CandidateList& listA, CollisionTriggerType typeB);
    const CandidateList& CollectCandidates(CollisionTriggerType type, int32_t mask, CandidateList& list);
    bool IsInGround(const MyCollisionShape& shape) const;
    void OnNpcFound(ICollisionObject* shape, ICollisionObject* npc);
    void OnShapeFound(MyCollisionShape* shape, MyCollisionShape* found);

    ShapeList m_CollisionLists[KIND_COUNT]; // by kind
    CandidateList m_Summoned;               // of this turn
    CandidateList m_TempProcessCollisionListA, m_TempProcessCollisionListB;
    std::vector<size_t> m_FeelingPlaces; // of those among the summoned that feel
    std::vector<ICollisionObject*> m_FindCollisionList;
    ShapeList m_MapShapes;                // owned, as is the next
    MyCollisionShape* m_Ground = nullptr; // stands for all of it

    std::optional<QuadTree> m_SceneItemQuadTree, m_NpcQuadTree;
    KdTree m_WallKdTree, m_GrassStaticKdTree, m_GrassDynamicKdTree;
    bool m_IsGrassDynamicChanged = false, m_IsWallChanged = false; // since their trees were built
    bool m_IsGrassLastChanged = true;
    MyFactor m_fGrassMaxLength = MyFactor::zero; // world units; what the tree must be asked for beyond a
    MyFactor m_fWallMaxLength = MyFactor::zero;  // shape's own size, since it goes by centres
};

} // namespace client
