#pragma once

#include "navigation/triangulation.h"

#include <vector>

namespace client {

// Finds the shortest way between the blocked areas of a triangulation. Such a way turns only at their
// corners. So the search looks around from the start, then from each corner it saw, nearest to the goal
// first, and what it sees is a cone that narrows while it passes from triangle to triangle.
class PathSearch {
public:
    // After every change of the triangulation, which all further calls get again.
    void Prepare(const Triangulation& triangulation);

    // Triangles between which one can walk have the same area; that of blocked ones is -1.
    int32_t AreaOf(int32_t triangle) const { return m_Areas[triangle]; }
    // The triangle of an area, or of any when that is -1, nearest to a position that lies in `triangle`. -1
    // when there is none.
    int32_t FindNearest(const Triangulation& triangulation, int32_t triangle, MyInt2 position, int32_t area);

    // Both ends lie in the given triangles, which must be of the same area. The points begin with the start
    // and end with the goal.
    void Find(const Triangulation& triangulation, int32_t startTriangle, MyInt2 start, int32_t goalTriangle,
              MyInt2 goal, std::vector<MyInt2>& points);

private:
    // A point where the way may turn, and the shortest way to it.
    struct Turn {
        MyInt2 position;
        int32_t former; // the turn before it; -1 for the start
        int32_t length; // of the way so far
    };
    // What is still to be looked at.
    struct Sight {
        enum class Kind : int8_t { CONE, CORNER, GOAL };
        Kind kind;
        int8_t index;       // of the edge through which a cone enters the triangle, or of the corner in it
        int32_t turn;       // seen from here
        int32_t triangle;   // a cone's next; the one in which a corner was seen
        MyInt2 left, right; // points on the cone's sides
        int32_t length;     // of the way to a corner
    };
    void FindAreas();
    void FindCorners();

    void Begin(const Triangulation& triangulation);
    void Push(int32_t length, int32_t index);
    int32_t Pop(); // the index of the smallest length; of equal ones, the newest

    void LookFromStart(int32_t triangle);
    void LookAhead(const Sight& cone);
    void LookAroundCorner(const Sight& corner);
    void LookInto(int32_t turn, int32_t triangle, int32_t edge, MyInt2 left, MyInt2 right);
    void SeeGoal(int32_t turn, int32_t triangle, MyInt2 left, MyInt2 right);
    void SeeCorner(int32_t turn, int32_t triangle, int32_t index);
    void AddCone(int32_t turn, int32_t triangle, int32_t edge, MyInt2 left, MyInt2 right);
    void AddSight(const Sight& sight, int32_t length);
    int32_t LeastLength(MyInt2 from, MyInt2 a, MyInt2 b, MyInt2 left, MyInt2 right) const;

    // Blocked ground takes less than half of a turn around it.
    struct Corner {
        MyInt2 before, after; // the vertices next to it along the blocked ground; both its own for no corner
    };

    std::vector<int32_t> m_Areas;  // by triangle
    std::vector<Corner> m_Corners; // by vertex
    std::vector<int32_t> m_Stack;

    // Of the running search.
    const Triangulation* m_Triangulation = nullptr;
    int32_t m_GoalTriangle = 0;
    MyInt2 m_Goal;
    std::vector<Turn> m_Turns;
    std::vector<Sight> m_Sights;
    std::vector<uint64_t> m_Queue;  // a heap: length, then index
    std::vector<uint32_t> m_Marks;  // by vertex or triangle, that of the running search when it was reached
    std::vector<int32_t> m_Lengths; // of the shortest way to a marked vertex
    uint32_t m_Mark = 0;
};

} // namespace client
