/*
 * Finds the shapes near a point through a tree over their extents on the ground plane. Build
 * copies what it needs of each shape into m_Objects, then halves that array again and again; a
 * node stands for a contiguous range of it, and its children for the two parts. A query walks down
 * from the root, skips nodes out of reach and tests the objects of the leaves with height
 * included. Positions are in thousandths of a world unit, node extents in whole units. The stacks
 * are members shared by all calls, so one tree serves one thread at a time.
 */
#include "core/collision/kd_tree.h"

#include "core/collision/my_collision_box.h"
#include "core/collision/my_collision_sphere.h"

#include <algorithm>

namespace client {

namespace {

// As MyFactor::ceilInt rounds: 1500 gives 2 and -1500 gives 0.
int32_t CeilUnits(int32_t thousandths) {
    return thousandths / 1000 + (thousandths % 1000 != 0);
}

// In whole square world units, rounded down.
int64_t SquareDistance(MyInt3 a, MyInt3 b) {
    return (a - b).sqrMagnitudeLong() / 1000000;
}

} // namespace

bool KdTree::KdTreeObject::CopyFrom(MyCollisionShape* obj) {
    // Tells Build to leave out empty entries and cylinder sectors.
    if (!obj || obj->GetShapeType() == MyCollisionShapeType::CylinderSector)
        return false;
    Position = obj->WorldPos();
    Radius = {obj->AvgCollisionRadius(), 1000};
    Obj = obj;
    if (obj->GetShapeType() == MyCollisionShapeType::Box) {
        MyInt3 e = static_cast<MyCollisionBox*>(obj)->WorldExtends();
        MaxX = {Position.x + e.x, 1000};
        MinX = {Position.x - e.x, 1000};
        MaxZ = {Position.z + e.z, 1000};
        MinZ = {Position.z - e.z, 1000};
    } else {
        // In single precision, whose roundings are part of the game.
        float r = static_cast<float>(obj->AvgCollisionRadius() / 1000.0);
        float x = static_cast<float>(Position.x) / 1000, z = static_cast<float>(Position.z) / 1000;
        MaxX = MyFactor(x + r);
        MinX = MyFactor(x - r);
        MaxZ = MyFactor(z + r);
        MinZ = MyFactor(z - r);
    }
    return true;
}

void KdTree::Init() {
    // Build takes two nodes an object, so 600 objects need 1200 of these 1800.
    m_Objects.reserve(600);
    m_KdTree.reserve(1800);
}

void KdTree::Build(const std::vector<MyCollisionShape*>& objs) {
    m_Objects.clear();
    for (MyCollisionShape* obj : objs) {
        if (KdTreeObject record; record.CopyFrom(obj))
            m_Objects.push_back(record);
    }
    // Sized before BuildImpl, which holds references into the nodes and must not see them move.
    m_KdTree.resize(2 * m_Objects.size()); // a subtree of n objects takes 2n - 1 nodes at the most
    if (!m_Objects.empty())
        BuildImpl();
}

void KdTree::BuildImpl() {
    m_BuildStack.push_back({0, static_cast<int32_t>(m_Objects.size()), 0});
    while (!m_BuildStack.empty()) {
        WorkItem item = m_BuildStack.back();
        m_BuildStack.pop_back();
        KdTreeNode& node = m_KdTree[item.node];
        int32_t middle = Split(item, node);
        if (middle == item.end)
            continue;
        node.m_Left = item.node + 1;
        // The left subtree starts right after its parent and gets room for the most nodes it can
        // take. With 10 objects parted 6 to 4 at node 0, the left one has nodes 1 to 11 and the
        // right one starts at 12. Places that a smaller subtree leaves over are never visited.
        node.m_Right = item.node + 2 * (middle - item.begin);
        m_BuildStack.push_back({item.begin, middle, node.m_Left});
        m_BuildStack.push_back({middle, item.end, node.m_Right});
    }
}

// Measures the node and parts its objects by their centres, along the wider side and in its middle. Returns
// where the second part begins, or the end for a leaf.
int32_t KdTree::Split(const WorkItem& item, KdTreeNode& node) {
    const KdTreeObject& first = m_Objects[item.begin];
    MyFactor minX = first.MinX, maxX = first.MaxX, minZ = first.MinZ, maxZ = first.MaxZ;
    for (int32_t i = item.begin + 1; i < item.end; ++i) {
        const KdTreeObject& object = m_Objects[i];
        minX = object.MinX < minX ? object.MinX : minX;
        maxX = object.MaxX > maxX ? object.MaxX : maxX;
        minZ = object.MinZ < minZ ? object.MinZ : minZ;
        maxZ = object.MaxZ > maxZ ? object.MaxZ : maxZ;
    }
    // The minimum is rounded the same way as the maximum and as the point of a query, so that they
    // compare in the same whole units. The children stay 0 until BuildImpl knows where the range
    // is parted.
    node = {item.begin, item.end, 0, 0, maxX.ceilInt(), maxZ.ceilInt(), minX.ceilInt(), minZ.ceilInt()};
    if (item.end - item.begin <= MAX_LEAF_SIZE)
        return item.end;

    // Equal sides are parted along z. This choice, like the swaps below, settles the order of
    // m_Objects and with it the order of reports.
    bool alongX = maxX - minX > maxZ - minZ;
    // The middle of the extents, radii included, not of the centres; all centres may therefore lie
    // on one side of it.
    MyFactor middle = (alongX ? maxX + minX : maxZ + minZ) / 2;
    auto goesLeft = [&](int32_t i) {
        const MyInt3& position = m_Objects[i].Position;
        return MyFactor(alongX ? position.x : position.z, 1000) < middle;
    };
    // Parts the range in place from both ends: each side skips what already lies right, then the
    // two misplaced objects change places. A centre exactly on the middle goes to the second part.
    int32_t left = item.begin, right = item.end;
    while (left < right) {
        while (left < right && goesLeft(left))
            ++left;
        while (right > left && !goesLeft(right - 1))
            --right;
        if (left < right)
            std::swap(m_Objects[left++], m_Objects[--right]);
    }
    // Leaves at least one object on each side. Without it, five shapes with the same centre would
    // all fall into one part, and the building would never end.
    return std::clamp(left, item.begin + 1, item.end - 1);
}

// Square of the distance from a point to the node's rectangle, 0 inside it. For x from 2 to 5 and
// z from 0 to 4, the point (8, 6) is 3 and 2 outside, which gives 9 + 4 = 13.
int64_t KdTree::DistanceSquare(int32_t node, int32_t x, int32_t z) const {
    const KdTreeNode& n = m_KdTree[node];
    int64_t square = 0;
    for (int32_t distance : {n.m_MinX - x, x - n.m_MaxX, n.m_MinZ - z, z - n.m_MaxZ}) {
        if (distance > 0)
            square += distance * distance;
    }
    return square;
}

template <typename Report>
void KdTree::QueryImpl(MyInt3 pos, MyFactor range, const Report& report) {
    if (m_Objects.empty())
        return;
    // The range alone is enough for nodes, since their extents already include the radii of their
    // objects.
    int32_t reach = range.ceilInt();
    int64_t rangeSq = reach * reach;
    int32_t x = CeilUnits(pos.x), z = CeilUnits(pos.z);
    m_QueryStack.push_back(0);
    while (!m_QueryStack.empty()) {
        const KdTreeNode& node = m_KdTree[m_QueryStack.back()];
        m_QueryStack.pop_back();
        if (node.m_End - node.m_Begin > MAX_LEAF_SIZE) {
            // The nearer child goes first and so is looked at last.
            int32_t nearer = node.m_Left, farther = node.m_Right;
            int64_t nearerSq = DistanceSquare(nearer, x, z), fartherSq = DistanceSquare(farther, x, z);
            // On a tie, as when the point lies within both children, the right one is pushed first
            // and the left one is looked at first. Changing this comparison changes the order of
            // reports.
            if (nearerSq >= fartherSq) {
                std::swap(nearer, farther);
                std::swap(nearerSq, fartherSq);
            }
            if (nearerSq < rangeSq)
                m_QueryStack.push_back(nearer);
            if (fartherSq < rangeSq)
                m_QueryStack.push_back(farther);
            continue;
        }
        for (int32_t i = node.m_Begin; i < node.m_End; ++i) {
            const KdTreeObject& object = m_Objects[i];
            // The sum is rounded up and the distance down: range 2 and radius 0.5 give 3, so a
            // shape 3.1 units away is still found, its 9.61 counting as 9.
            int32_t touch = (range + object.Radius).ceilInt();
            // Obj turns empty once its shape is released, though the record stays until the next
            // Build.
            if (SquareDistance(pos, object.Position) <= touch * touch && object.Obj)
                report(object.Obj);
        }
    }
}

void KdTree::Query(MyInt3 pos, MyFactor range, const KdTreeQueryCallback& visitor,
                   MyCollisionShape* collision) {
    // Gives this query its own stretch at the end of m_Found and cuts it off on leaving, even by
    // an exception. If the outer query holds entries 0 to 2, one started by its visitor uses those
    // from 3 on and shrinks the list back to 3.
    struct Frame {
        std::vector<Ref<MyCollisionShape>>& found;
        size_t begin = found.size();
        ~Frame() { found.resize(begin); }
    } frame{m_Found};
    // Collected first and reported afterwards: by then m_QueryStack is empty and the nodes are no
    // longer read, so the visitor is free to query or build.
    QueryImpl(pos, range, [this](const Ref<MyCollisionShape>& shape) { m_Found.push_back(shape); });
    size_t end = m_Found.size();
    for (size_t i = frame.begin; i < end; ++i) {
        // Read by index each time, because a nested query may move the storage of m_Found. An
        // entry is empty if an earlier visitor released its shape.
        if (MyCollisionShape* shape = m_Found[i])
            visitor(collision, shape);
    }
}

void KdTree::Query(MyInt3 pos, MyFactor range, std::vector<ICollisionObject*>& list,
                   const std::vector<int32_t>* ignoreIdList) {
    // Here the shapes go straight to the list, as no foreign code runs during the walk. The ids
    // are searched one by one for each shape found, which suits short lists.
    QueryImpl(pos, range, [&](MyCollisionShape* shape) {
        if (!ignoreIdList ||
            std::find(ignoreIdList->begin(), ignoreIdList->end(), shape->ObjId()) == ignoreIdList->end())
            list.push_back(shape);
    });
}

} // namespace client
