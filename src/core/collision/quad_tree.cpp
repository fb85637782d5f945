/*
 * Indexes objects by their rectangle on the ground and finds those that meet an area. Each object
 * held has an Entry that knows its node and its place there; the object's handler leads back to
 * that entry, so a move updates the tree by itself. An object lies in the deepest node that held
 * it whole when it was placed, full leaves split, sparse subtrees merge, and the root doubles when
 * something lies outside. Entries and nodes are used again through free lists. Queries with a
 * visitor collect their finds first, because visitors may change the tree.
 */
#include "core/collision/quad_tree.h"

#include "core/errors.h"
#include "core/math/int_math.h"

#include <algorithm>

namespace client {

namespace {

// A tree could grow for ever in search of bounds that were never set or that lie beyond every position.
bool IsSomewhere(const MyBounds2D& bounds) {
    constexpr int64_t FARTHEST = 1 << 22; // world units; positions reach half as far
    for (MyFactor corner : {bounds.MinX(), bounds.MinY(), bounds.MaxX(), bounds.MaxY()}) {
        // The denominator is tested first, since the divisions after it would fail on 0.
        if (corner.den <= 0 || corner.nom / corner.den >= FARTHEST || corner.nom / corner.den <= -FARTHEST)
            return false;
    }
    return true;
}

// Cut to what a position can be, which keeps every comparison with one as it is.
int32_t ToPosition(int64_t thousandths) {
    return static_cast<int32_t>(IntMath::Clamp(thousandths, INT32_MIN, INT32_MAX));
}

// A square, not a circle: objects near its corners are found although they are farther away than
// the range.
MyBounds2D Around(MyInt3 pos, MyFactor range) {
    MyFactor x(pos.x, 1000), z(pos.z, 1000);
    return {x - range, z - range, x + range, z + range};
}

bool IntersectsWith(const MyBounds2D& area, const MyBounds2D& bounds) {
    // Negates the four ways of lying apart, so rectangles that share just an edge do meet.
    return !(area.MinX() > bounds.MaxX() || bounds.MinX() > area.MaxX() || area.MinY() > bounds.MaxY() ||
             bounds.MinY() > area.MaxY());
}

} // namespace

// Turns fractions into whole thousandths for quick comparisons. What doesn't fit exactly is
// rounded outwards and marked, so that the box may be too large but never too small, and the
// fractions then decide. A value of 1/3 becomes 333 as a minimum and 334 as a maximum.
QuadTree::Box::Box(const MyBounds2D& bounds) {
    isExact = true;
    auto thousandths = [this](MyFactor value, bool isMax) {
        // The two limits themselves are left out because ToPosition also cuts larger values to
        // them.
        if (value.den == 1000 && value.nom > INT32_MIN && value.nom < INT32_MAX)
            return static_cast<int32_t>(value.nom);
        isExact = false;
        if (value.den <= 0)
            return isMax ? INT32_MAX : INT32_MIN;
        int64_t product = value.nom * 1000, whole = product / value.den, rest = product % value.den;
        // Division rounds towards zero, so only a positive rest raises a maximum and only a
        // negative one lowers a minimum: -1/3 gives -334 to -333.
        return ToPosition(isMax ? whole + (rest > 0) : whole - (rest < 0));
    };
    minX = thousandths(bounds.MinX(), false);
    minZ = thousandths(bounds.MinY(), false);
    maxX = thousandths(bounds.MaxX(), true);
    maxZ = thousandths(bounds.MaxY(), true);
    isExact = isExact && minX <= maxX && minZ <= maxZ;
}

bool QuadTree::QuadNode::Contains(const QuadObject& object) const {
    const Box& inner = object.box;
    if (!inner.isExact)
        return bounds.Contains(*object.entry->bounds);
    // The node's own box may be rounded and still answer correctly, since the object's edges are
    // whole. A lower edge of 0.5 thousandths is kept as 0, which like 0.5 is below 1 but not below
    // 0. Touching the node's edge counts as outside.
    return (box.minX < inner.minX) & (inner.maxX < box.maxX) & (box.minZ < inner.minZ) &
           (inner.maxZ < box.maxZ);
}

QuadTree::QuadTree(MyFactor minLeafSizeX, MyFactor minLeafSizeZ, int32_t maxObjectsPerLeaf)
    : minLeafSizeX(minLeafSizeX), minLeafSizeZ(minLeafSizeZ), maxObjectsPerLeaf(maxObjectsPerLeaf) {
    // Half of a smaller size may round to 0, and a root of that size would never grow.
    if (minLeafSizeX < 1 || minLeafSizeZ < 1)
        throw ArgumentError("the leaves of a quad tree need a size of at least 1");
}

// Shapes that live on must not keep handlers that point to entries of this tree. Entries waiting
// for use have no object.
QuadTree::~QuadTree() {
    for (Entry& entry : m_Entries) {
        // Shapes may have gone before the tree that held them.
        if (entry.object && !entry.alive.IsGone())
            entry.object->RemoveBoundsChanged(BoundsChangedHandler::Of<&Entry::OnBoundsChanged>(&entry));
    }
}

void QuadTree::Insert(ICollisionObject* quadObject) {
    if (objectToNodeLookup.Contains(quadObject))
        throw ArgumentError("the quad tree already holds this object");
    if (m_FreeEntries.empty()) {
        // The lookup, the handlers and the nodes keep pointers to entries, so an entry must not
        // move in memory.
        m_FreeEntries.push_back(&m_Entries.emplace_back());
    }
    Entry& entry = *m_FreeEntries.back();
    m_FreeEntries.pop_back();
    objectToNodeLookup.Add(quadObject, &entry);
    entry.tree = this;
    entry.object = quadObject;
    entry.bounds = &quadObject->Bounds();
    entry.alive = AnyRef(dynamic_cast<Referable*>(quadObject));
    // A new number for each stay in the tree, by which Visit recognises an entry that was freed or
    // used again.
    entry.serial = ++m_Serial;
    quadObject->AddBoundsChanged(BoundsChangedHandler::Of<&Entry::OnBoundsChanged>(&entry));
    Place(entry);
}

void QuadTree::Place(Entry& entry) {
    const MyBounds2D& bounds = *entry.bounds;
    // Bounds inside the root need no further check. Others must be within reach before the root
    // may grow; if not, the object stays registered without a node, isn't found by queries and
    // gets another try when its bounds change.
    if ((!root || !root->bounds.Contains(bounds)) && !IsSomewhere(bounds))
        return;
    if (!root)
        MakeRoot(bounds);
    while (!root->bounds.Contains(bounds))
        ExpandRoot(bounds);
    InsertNodeObject(*root, {Box(bounds), &entry});
}

// A whole number of smallest leaves in both directions, centred on the first object.
void QuadTree::MakeRoot(const MyBounds2D& first) {
    // An object of 2.5 by 1.2 with leaves of 1 by 1 needs 3 and 2 leaves; the larger number serves
    // both directions and gives a root of 3 by 3. A mere point still gets one leaf.
    int32_t leaves =
        std::max({(first.Width() / minLeafSizeX).ceilInt(), (first.Height() / minLeafSizeZ).ceilInt(), 1});
    MyFactor sizeX = minLeafSizeX * leaves, sizeZ = minLeafSizeZ * leaves;
    MyFactor centreX = first.MinX() + first.Width() / 2, centreZ = first.MinY() + first.Height() / 2;
    root = NewNode(centreX - sizeX / 2, centreZ - sizeZ / 2, centreX + sizeX / 2, centreZ + sizeZ / 2);
}

void QuadTree::ExpandRoot(const MyBounds2D& newChildBounds) {
    const MyBounds2D& old = root->bounds;
    // The lower corners, also of bounds that are the wrong way round: else the root would grow away from
    // them.
    bool growsUpX = old.MinX() < IntMath::Min(newChildBounds.MinX(), newChildBounds.MaxX());
    bool growsUpZ = old.MinY() < IntMath::Min(newChildBounds.MinY(), newChildBounds.MaxY());
    // The old root takes the quarter opposite to the growth. If it spans 0 to 4 and the object
    // starts at 5, the new one spans 0 to 8 and the old one is its western half; for an object at
    // -2 it spans -4 to 4 and the old one is the eastern half.
    QTDirection slot = growsUpZ ? (growsUpX ? NW : NE) : (growsUpX ? SW : SE);

    MyFactor minX = growsUpX ? old.MinX() : old.MinX() - old.Width();
    MyFactor minZ = growsUpZ ? old.MinY() : old.MinY() - old.Height();
    QuadNode* grown = NewNode(minX, minZ, minX + old.Width() * 2, minZ + old.Height() * 2);
    SetupChildNodes(*grown);
    // One of the four fresh children makes room for the old root, which keeps its contents, so no
    // object has to be inserted again.
    FreeNode(grown->nodes[slot]);
    grown->nodes[slot] = root;
    root->parent = grown;
    root = grown;
}

void QuadTree::InsertNodeObject(QuadNode& node, const QuadObject& object) {
    if (!node.Contains(object))
        throw std::logic_error("This should not happen, child does not fit within node bounds");

    // With a limit of 4 the fifth object causes the split. Those held so far go down where a child
    // takes them whole; the rest close up at the front, which never overwrites one not yet read.
    if (!node.HasChildNodes() && static_cast<int32_t>(node.quadObjects.size()) >= maxObjectsPerLeaf &&
        CanSplit(node)) {
        SetupChildNodes(node);
        std::vector<QuadObject>& held = node.quadObjects;
        size_t kept = 0;
        for (const QuadObject& old : held) {
            if (QuadNode* child = FindChildFor(node, old)) {
                InsertNodeObject(*child, old);
            } else {
                old.entry->place = kept;
                held[kept++] = old;
            }
        }
        held.resize(kept);
    }
    // An object across a dividing line fits no child and stays here, so an inner node can hold
    // more than the limit.
    if (QuadNode* child = FindChildFor(node, object))
        InsertNodeObject(*child, object);
    else
        AddQuadObjectToNode(node, object);
}

QuadTree::QuadNode* QuadTree::FindChildFor(const QuadNode& node, const QuadObject& object) {
    for (QuadNode* child : node.nodes) {
        if (child && child->Contains(object))
            return child;
    }
    return nullptr;
}

bool QuadTree::CanSplit(const QuadNode& node) const {
    // With leaves of at least 1, a node 3 wide splits into halves of 1.5, which don't split again.
    return minLeafSizeX <= node.bounds.Width() / 2 && minLeafSizeZ <= node.bounds.Height() / 2;
}

void QuadTree::SetupChildNodes(QuadNode& node) {
    MyFactor w = node.bounds.Width(), h = node.bounds.Height();
    MyFactor x = node.bounds.MinX(), z = node.bounds.MinY();
    // North is the side of lower z and west that of lower x; ExpandRoot relies on the same layout.
    node.nodes[NW] = NewNode(x, z, x + w / 2, z + h / 2);
    node.nodes[NE] = NewNode(x + w / 2, z, x + w, z + h / 2);
    node.nodes[SW] = NewNode(x, z + h / 2, x + w / 2, z + h);
    node.nodes[SE] = NewNode(x + w / 2, z + h / 2, x + w, z + h);
    for (QuadNode* child : node.nodes)
        child->parent = &node;
}

void QuadTree::AddQuadObjectToNode(QuadNode& node, const QuadObject& object) {
    object.entry->node = &node;
    object.entry->place = node.quadObjects.size();
    node.quadObjects.push_back(object);
}

void QuadTree::RemoveQuadObjectFromNode(Entry& entry) {
    std::vector<QuadObject>& held = entry.node->quadObjects;
    held.erase(held.begin() + static_cast<ptrdiff_t>(entry.place));
    // Erasing keeps the order in which queries report, but moves the later objects down by one, so
    // their places must follow.
    for (size_t i = entry.place; i < held.size(); ++i)
        held[i].entry->place = i;
    entry.node = nullptr;
}

void QuadTree::Remove(ICollisionObject* quadObject) {
    Entry** found = objectToNodeLookup.Find(quadObject);
    if (!found)
        throw KeyNotFoundError("QuadObject not found in dictionary for removal");
    Entry& entry = **found;
    objectToNodeLookup.Remove(quadObject);
    quadObject->RemoveBoundsChanged(BoundsChangedHandler::Of<&Entry::OnBoundsChanged>(&entry));

    // Remembered here because taking the object out clears the entry's node, and the merge at the
    // end starts from its parent.
    QuadNode* node = entry.node;
    if (node)
        RemoveQuadObjectFromNode(entry);
    entry.object = nullptr;
    // No stay has this number, so a running Visit passes over the removed object.
    entry.serial = 0;
    entry.Forget();
    m_FreeEntries.push_back(&entry);
    if (node)
        CheckChildNodes(node->parent);
}

void QuadTree::OnBoundsChanged(Entry& entry) {
    QuadNode* node = entry.node;
    if (!node) {
        Place(entry);
        return;
    }
    const QuadObject object{Box(*entry.bounds), &entry};
    // Only a leaf can just take the new box. In an inner node the object may now fit a child and
    // has to be placed anew.
    if (!node->HasChildNodes() && node->Contains(object)) {
        node->quadObjects[entry.place] = object;
        return;
    }
    RemoveQuadObjectFromNode(entry);
    // Placing before merging lets the count include the object where it now is; otherwise a
    // subtree could be merged and split again at once.
    Place(entry);
    CheckChildNodes(node->parent);
}

// Merges a subtree into its top node once that can hold it, and then perhaps the one around it.
void QuadTree::CheckChildNodes(QuadNode* node) {
    // Once a node holds too many, the ones around it do as well, so the climb can stop there.
    for (; node && CountObjects(*node, maxObjectsPerLeaf) <= maxObjectsPerLeaf; node = node->parent) {
        for (QuadNode*& child : node->nodes) {
            if (child)
                CollectChildObjects(*child, *node);
            child = nullptr;
        }
    }
}

void QuadTree::CollectChildObjects(QuadNode& from, QuadNode& to) {
    // Adding also redirects each entry to the new node, which has to happen before the old one is
    // emptied and freed.
    for (const QuadObject& object : from.quadObjects)
        AddQuadObjectToNode(to, object);
    for (QuadNode* child : from.nodes) {
        if (child)
            CollectChildObjects(*child, to);
    }
    FreeNode(&from);
}

// Stops counting beyond the limit.
int32_t QuadTree::CountObjects(const QuadNode& node, int32_t limit) const {
    int32_t count = static_cast<int32_t>(node.quadObjects.size());
    // Each child gets only what is left of the limit. A result above the limit just means too
    // many, not the true number.
    for (size_t i = 0; i < 4 && node.nodes[i] && count <= limit; ++i)
        count += CountObjects(*node.nodes[i], limit - count);
    return count;
}

// A node's own objects come before its children's.
template <typename Report>
void QuadTree::Walk(const QuadNode& node, const MyBounds2D& area, const Box& box, const Report& report) {
    for (const auto& [objectBox, entry] : node.quadObjects) {
        // The whole-number boxes rule out what is clearly apart. The fractions are compared only
        // when one of the two boxes was rounded.
        if (box.Overlaps(objectBox) &&
            ((box.isExact && objectBox.isExact) || IntersectsWith(area, *entry->bounds)))
            report(entry);
    }
    if (!node.HasChildNodes())
        return;
    for (const QuadNode* child : node.nodes) {
        if (box.Overlaps(child->box))
            Walk(*child, area, box, report);
    }
}

void QuadTree::Visit(const MyBounds2D& area, const QuadTreeQueryCallback& visitor,
                     MyCollisionShape* collision) {
    // m_Found serves as a stack, so a visitor may start another query: that one appends behind
    // this one's finds and cuts the list back when it leaves, also by an exception.
    struct Frame {
        std::vector<Found>& found;
        size_t begin = found.size();
        ~Frame() { found.resize(begin, {}); }
    } frame{m_Found};
    if (root)
        Walk(*root, area, Box(area), [this](Entry* entry) { m_Found.push_back({entry, entry->serial}); });
    size_t end = m_Found.size();
    for (size_t i = frame.begin; i < end; ++i) {
        // Copied, because a nested query may make the list move in memory.
        Found found = m_Found[i];
        // If an earlier visitor call removed an object numbered 7, its entry now has 0, or a
        // higher number when used again, and is skipped. An object that only moved is still
        // reported.
        if (found.entry->serial == found.serial)
            visitor(collision, found.entry->object);
    }
}

void QuadTree::Query(MyInt3 pos, MyFactor range, const QuadTreeQueryCallback& visitor,
                     MyCollisionShape* collision) {
    Visit(Around(pos, range), visitor, collision);
}

void QuadTree::Query(MyFactor minX, MyFactor minZ, MyFactor maxX, MyFactor maxZ,
                     const QuadTreeQueryCallback& visitor, MyCollisionShape* collision) {
    Visit({minX, minZ, maxX, maxZ}, visitor, collision);
}

// Appends to the list without clearing it. No visitor runs during the walk, so the finds needn't
// be collected first.
void QuadTree::Query(MyInt3 pos, MyFactor range, std::vector<ICollisionObject*>& list) const {
    const MyBounds2D area = Around(pos, range);
    if (root)
        Walk(*root, area, Box(area), [&list](Entry* entry) { list.push_back(entry->object); });
}

QuadTree::QuadNode* QuadTree::NewNode(MyFactor minX, MyFactor minZ, MyFactor maxX, MyFactor maxZ) {
    if (m_FreeNodes.empty())
        m_FreeNodes.push_back(&m_Nodes.emplace_back());
    QuadNode* node = m_FreeNodes.back();
    m_FreeNodes.pop_back();
    // Used nodes were emptied by FreeNode, so only the area is set; the parent is up to the
    // caller. The box must follow the bounds, as both are used for tests.
    node->bounds.Update(minX, minZ, maxX, maxZ);
    node->box = Box(node->bounds);
    return node;
}

// Lets go of the children without freeing them, so the caller must have moved or freed them
// before.
void QuadTree::FreeNode(QuadNode* node) {
    node->parent = nullptr;
    std::fill(std::begin(node->nodes), std::end(node->nodes), nullptr);
    node->quadObjects.clear();
    m_FreeNodes.push_back(node);
}

} // namespace client
