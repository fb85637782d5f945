#pragma once

#include "core/collision/my_collision_shape.h"
#include "core/ordered_map.h"

#include <deque>
#include <vector>

namespace client {

// Told of each object found: the shape on whose behalf the query runs, then the object.
using QuadTreeQueryCallback = MyAction<ICollisionObject*, ICollisionObject*>;

// Moving objects by their bounds on the ground plane, in world units. An object that announces new bounds is
// filed again by itself. The tree's shape and the order in which queries report are part of the game: the
// same calls give the same results in the same order on every client.
//
// Objects without bounds yet are held, but found only once they have some.
class QuadTree {
public:
    // A node splits when an object arrives at a full leaf, unless its quarters would be below the smallest
    // size.
    QuadTree(MyFactor minLeafSizeX, MyFactor minLeafSizeZ, int32_t maxObjectsPerLeaf);
    ~QuadTree();
    QuadTree(const QuadTree&) = delete;
    QuadTree& operator=(const QuadTree&) = delete;

    void Insert(ICollisionObject* quadObject); // throws ArgumentError for one that the tree holds already
    void Remove(ICollisionObject* quadObject); // throws KeyNotFoundError for one that it doesn't hold

    // All objects whose bounds overlap or touch the square of half-side `range` around `pos`, or the
    // rectangle. The visitor may insert, move and remove objects: it is told of what the tree held when the
    // query began, but for what was removed since.
    void Query(MyInt3 pos, MyFactor range, const QuadTreeQueryCallback& visitor, MyCollisionShape* collision);
    void Query(MyFactor minX, MyFactor minZ, MyFactor maxX, MyFactor maxZ,
               const QuadTreeQueryCallback& visitor, MyCollisionShape* collision);
    // Appends to the list.
    void Query(MyInt3 pos, MyFactor range, std::vector<ICollisionObject*>& list) const;

private:
    // The children's order. North has the low z, west the low x.
    enum QTDirection { NW = 0, NE = 1, SW = 2, SE = 3 };

    struct QuadNode;

    // Bounds in thousandths of a world unit, as shapes have them, because comparing integers is fast. What
    // isn't exact was rounded outwards: such a box only rules out, and the bounds themselves decide.
    struct Box {
        Box() = default;
        explicit Box(const MyBounds2D& bounds);
        bool Overlaps(const Box& other) const {
            return (minX <= other.maxX) & (other.minX <= maxX) & (minZ <= other.maxZ) & (other.minZ <= maxZ);
        }
        int32_t minX = 0, minZ = 0, maxX = 0, maxZ = 0;
        bool isExact = false;
    };

    // An object in the tree. It listens to the object's bounds itself, so a move needs no search.
    struct Entry : Referable {
        void OnBoundsChanged(ICollisionObject*) { tree->OnBoundsChanged(*this); }
        void Forget() { ForgetRefs(); }

        QuadTree* tree = nullptr;
        QuadNode* node = nullptr; // none while the object has no bounds
        size_t place = 0;         // in the node's list
        ICollisionObject* object = nullptr;
        const MyBounds2D* bounds = nullptr;
        AnyRef alive;        // none for an object that references can't name
        uint64_t serial = 0; // of the insertion
    };

    struct QuadObject {
        Box box;
        Entry* entry = nullptr;
    };

    struct QuadNode {
        // First what queries read.
        Box box;
        QuadNode* nodes[4] = {};
        std::vector<QuadObject> quadObjects; // a leaf's all; otherwise those that fit wholly into no child
        QuadNode* parent = nullptr;
        MyBounds2D bounds;

        bool HasChildNodes() const { return nodes[NW] != nullptr; }
        bool Contains(const QuadObject& object) const;
    };

    struct Found {
        Entry* entry;
        uint64_t serial;
    };

    void Place(Entry& entry);
    void MakeRoot(const MyBounds2D& first);
    void ExpandRoot(const MyBounds2D& newChildBounds);
    void InsertNodeObject(QuadNode& node, const QuadObject& object);
    static QuadNode* FindChildFor(const QuadNode& node, const QuadObject& object);
    bool CanSplit(const QuadNode& node) const;
    void SetupChildNodes(QuadNode& node);
    static void AddQuadObjectToNode(QuadNode& node, const QuadObject& object);
    static void RemoveQuadObjectFromNode(Entry& entry);
    void OnBoundsChanged(Entry& entry);
    void CheckChildNodes(QuadNode* node);
    void CollectChildObjects(QuadNode& from, QuadNode& to);
    int32_t CountObjects(const QuadNode& node, int32_t limit) const;
    template <typename Report>
    static void Walk(const QuadNode& node, const MyBounds2D& area, const Box& box, const Report& report);
    void Visit(const MyBounds2D& area, const QuadTreeQueryCallback& visitor, MyCollisionShape* collision);

    QuadNode* NewNode(MyFactor minX, MyFactor minZ, MyFactor maxX, MyFactor maxZ);
    void FreeNode(QuadNode* node);

    MyFactor minLeafSizeX, minLeafSizeZ;
    int32_t maxObjectsPerLeaf;
    QuadNode* root = nullptr;
    OrderedMap<const ICollisionObject*, Entry*> objectToNodeLookup; // never walked
    uint64_t m_Serial = 0;

    std::deque<Entry> m_Entries;
    std::vector<Entry*> m_FreeEntries;
    std::deque<QuadNode> m_Nodes;
    std::vector<QuadNode*> m_FreeNodes;
    std::vector<Found> m_Found; // what running queries still have to report, an inner one's last
};

} // namespace client
