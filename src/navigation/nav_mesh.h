#pragma once

#include "navigation/map_ground.h"
#include "navigation/path_search.h"
#include "navigation/triangulation.h"

#include <span>
#include <vector>

namespace client {

// A hole in the walkable ground, below an object that stands there. Lengths are in thousandths.
struct NavCut {
    enum class Shape : int32_t { RECTANGLE = 0, CIRCLE = 1 };

    Shape shape = Shape::RECTANGLE;
    MyInt3 position;                     // of its middle
    MyFactor direction = MyFactor::zero; // degrees about the vertical axis
    MyInt2 size;                         // of a rectangle, along x and z
    int32_t radius = 0;                  // of a circle
    int32_t corners = 0;                 // of a circle, which is cut as a polygon
};

// Where a line on the mesh ended.
struct NavHit {
    MyInt3 point;
    MyInt3 tangent; // along the edge that stopped it, 1000 long; zero when none did
};

// A way over the mesh. Keep one and find new ways into it: it holds on to its memory.
struct NavPath {
    struct Node {
        int32_t node;
        MyInt3 position; // where the way passes it
    };
    // From the start to the end. Turning points stand here twice, since whoever walks from node to node may
    // aim past the next one already when he reaches the one before, and must not cut the corner.
    std::vector<Node> nodes;
    std::vector<MyInt3> points; // start, turning points and end
};

// The ground of one battle that can be walked on. Its triangles are called nodes and go by their numbers; an
// Update may change them, so a kept number is no more than a hint, which every operation takes without harm.
// -1 is none.
//
// Positions are in thousandths, and heights don't count: the mesh is as flat as a map, and answers have the
// ground's height. Every client gets the same answers.
class NavMesh {
public:
    using Outline = std::vector<MyInt2>;      // convex, counter-clockwise with x to the right and z up
    static constexpr int32_t MARGIN = 200000; // how far outlines may reach beyond the map's edge

    NavMesh() = default; // empty: no ground at all, as outside of battles
    NavMesh(MapGround ground, std::span<const Outline> blocked);
    NavMesh(MapGround ground, Triangulation triangulation); // as an earlier mesh had them

    bool IsEmpty() const { return m_Hints.empty(); }
    const MapGround& Ground() const { return m_Ground; }
    const Triangulation& Triangles() const { return m_Triangles; }
    const Triangulation& UncutTriangles() const { return m_Base; }

    // The node below or above the position. None only on an empty mesh, but it may be one that nobody can
    // walk on: a wall's, or one beside the map.
    int32_t GetNearest(MyInt3 position) const;
    bool IsWalkable(int32_t node) const { return IsNode(node) && !m_Triangles.Triangles()[node].isBlocked; }
    bool Contains(int32_t node, MyInt3 position) const; // its edges belong to it
    MyInt3 ClosestPoint(int32_t node, MyInt3 position) const;
    int32_t GroundHeight(MyInt3 position) const { return m_Ground.Height(position.xz()); }

    // Whether something stops the straight line before its end. It may run along a wall, and out of what is
    // blocked. `startNode` is a hint.
    bool Linecast(MyInt3 start, MyInt3 end, int32_t startNode, NavHit& hit) const;

    // The shortest way, with some room around corners. It begins at the walkable point nearest to `start`,
    // and ends at the one nearest to `end` that can be reached from there. False when there is nothing to
    // walk on.
    bool FindPath(MyInt3 start, MyInt3 end, NavPath& path);

    // Cuts take effect with the next Update, and removing one leaves the mesh as if it had never been. The id
    // is the caller's; an unknown one is ignored.
    void AddCut(int32_t id, const NavCut& cut);
    void RemoveCut(int32_t id);
    void Update();
    void Reload(); // an Update that makes every cut anew

private:
    struct PlacedCut {
        int32_t id;
        NavCut cut;
    };

    bool IsNode(int32_t node) const {
        return node >= 0 && node < static_cast<int32_t>(m_Triangles.Triangles().size());
    }
    MyInt2 Inside(MyInt3 position) const;
    MyInt3 OnGround(MyInt2 position) const { return {position.x, m_Ground.Height(position), position.y}; }
    int32_t NodeAt(MyInt2 position) const;
    MyInt2 NearestIn(int32_t node, MyInt2 position) const;
    void MakeHints();
    int32_t HintAt(MyInt2 position) const; // on the map
    void MakeCuts();
    void SetOutline(const NavCut& cut);

    int32_t PassVertex(int32_t node, int32_t index, MyInt2 from, MyInt2 to) const;
    MyInt2 EdgeAhead(int32_t node, int32_t index, MyInt2 line) const;
    bool IsFree(MyInt2 from, MyInt2 to) const;
    void KeepClearOfCorners();

    MapGround m_Ground;
    Triangulation m_Base; // without cuts
    Triangulation m_Triangles;
    std::vector<int32_t> m_Hints; // a triangle near the middle of each square

    std::vector<PlacedCut> m_Cuts; // in the order in which they came
    size_t m_DoneCuts = 0;         // how many of them m_Triangles has
    bool m_IsRemoved = false;      // m_Triangles has one that is gone

    PathSearch m_Search;
    std::vector<MyInt2> m_Points; // of the path or the cut that is being made
};

} // namespace client
