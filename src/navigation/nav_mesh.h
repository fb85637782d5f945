#pragma once

#include "core/math/my_int3.h"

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
    // Whoever walks goes from position to position; the last one is the way's end.
    struct Node {
        int32_t node;
        MyInt3 position;
    };
    std::vector<Node> nodes;    // begins where the way begins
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
    bool IsEmpty() const; // no ground at all, as outside of battles

    // The node below or above the position; beside the map, the nearest. None only on an empty mesh. It may
    // be one that nobody can walk on, such as a wall's.
    int32_t GetNearest(MyInt3 position) const;
    bool IsWalkable(int32_t node) const;
    bool Contains(int32_t node, MyInt3 position) const; // its edges belong to it
    MyInt3 Centre(int32_t node) const;
    MyInt3 ClosestPoint(int32_t node, MyInt3 position) const;
    int32_t GroundHeight(MyInt3 position) const;

    // Whether something stops the straight line before its end. Along a wall it runs free. `startNode` is a
    // hint.
    bool Linecast(MyInt3 start, MyInt3 end, int32_t startNode, NavHit& hit) const;

    // The shortest way. It begins at the walkable point nearest to `start`, and ends at the one nearest to
    // `end` that can be reached from there. False only when there is nothing to walk on.
    bool FindPath(MyInt3 start, MyInt3 end, NavPath& path) const;

    // Cuts take effect with the next Update, and removing one leaves the mesh as if it had never been. The id
    // is the caller's; an unknown one is ignored.
    void AddCut(int32_t id, const NavCut& cut);
    void RemoveCut(int32_t id);
    void Update();
    void Reload(); // an Update that makes every cut anew
};

} // namespace client
