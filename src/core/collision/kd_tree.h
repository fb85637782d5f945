#pragma once

#include "core/collision/my_collision_shape.h"

#include <vector>

namespace client {

// Told of each shape found: the shape on whose behalf the query runs, then the found one.
using KdTreeQueryCallback = MyAction<MyCollisionShape*, MyCollisionShape*>;

// A snapshot of shapes that rarely change, by their centres on the ground plane. A shape that moved is found
// where it stood at the last Build, one released since is not found any more. The order in which queries
// report is part of the game: the same list gives the same order on every client.
class KdTree {
public:
    KdTree() = default;

    // Makes room for the usual number of shapes, so that no Build has to.
    void Init();

    // Replaces the whole tree. Takes spheres and boxes, and leaves out whatever else is in the list.
    void Build(const std::vector<MyCollisionShape*>& objs);

    // All shapes that `range` plus their own radius reaches, in whole world units and with heights counting.
    // The visitor may query and build anew.
    void Query(MyInt3 pos, MyFactor range, const KdTreeQueryCallback& visitor, MyCollisionShape* collision);
    // Appends to the list, leaving out shapes of the owners in `ignoreIdList`, which may be none.
    void Query(MyInt3 pos, MyFactor range, std::vector<ICollisionObject*>& list,
               const std::vector<int32_t>* ignoreIdList);

private:
    // What the tree needs of a shape, in world units but for the position.
    struct KdTreeObject {
        bool CopyFrom(MyCollisionShape* obj);

        MyInt3 Position;
        MyFactor Radius;
        MyFactor MaxX, MinX, MaxZ, MinZ;
        Ref<MyCollisionShape> Obj;
    };

    // Of the objects from m_Begin up to but without m_End. Extents are in whole world units.
    struct KdTreeNode {
        int32_t m_Begin, m_End;
        int32_t m_Left, m_Right; // only with more than MAX_LEAF_SIZE objects
        int32_t m_MaxX, m_MaxZ, m_MinX, m_MinZ;
    };

    struct WorkItem {
        int32_t begin, end, node;
    };

    static constexpr int32_t MAX_LEAF_SIZE = 4;

    void BuildImpl();
    int32_t Split(const WorkItem& item, KdTreeNode& node);
    int64_t DistanceSquare(int32_t node, int32_t x, int32_t z) const;
    template <typename Report>
    void QueryImpl(MyInt3 pos, MyFactor range, const Report& report);

    std::vector<KdTreeObject> m_Objects;
    std::vector<KdTreeNode> m_KdTree;
    std::vector<WorkItem> m_BuildStack;
    std::vector<int32_t> m_QueryStack;
    std::vector<Ref<MyCollisionShape>> m_Found; // what running queries still have to report
};

} // namespace client
