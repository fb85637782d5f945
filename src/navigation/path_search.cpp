/*
 * Finds the area of each triangle and the shortest way between two points. Prepare numbers the
 * connected free ground and notes the vertices where a way can bend; both searches rely on this.
 * FindNearest and Find share one heap and one set of marks, so neither can run inside the other.
 * Find takes sights from the heap by the least length of a way through them: a cone moves on to
 * the next triangles, a corner becomes a turn from which new cones start, and a goal ends the
 * search.
 */
#include "navigation/path_search.h"

#include <cassert>
#include <functional>

namespace client {

namespace {

using Corners::NEXT, Corners::LAST;

} // namespace

void PathSearch::Prepare(const Triangulation& triangulation) {
    m_Triangulation = &triangulation;
    size_t vertices = triangulation.Vertices().size(), triangles = triangulation.Triangles().size();
    m_Areas.assign(triangles, -1);
    m_Corners.assign(vertices, {});
    // By triangle in FindNearest and by vertex in Find, so it takes the larger count. Old marks
    // may stay and new ones are 0, since Begin raises m_Mark before anything is compared with it.
    m_Marks.resize(std::max({m_Marks.size(), vertices, triangles}));
    m_Lengths.resize(m_Marks.size());
    FindAreas();
    FindCorners();
}

// An area goes by its lowest triangle, since the loop counts upwards and the first triangle to
// reach an area floods all of it. Blocked ones keep the -1 from Prepare.
void PathSearch::FindAreas() {
    const auto& triangles = m_Triangulation->Triangles();
    for (int32_t first = 0; first < static_cast<int32_t>(triangles.size()); ++first) {
        m_Stack.push_back(first);
        while (!m_Stack.empty()) {
            int32_t triangle = m_Stack.back();
            m_Stack.pop_back();
            if (triangle < 0 || triangles[triangle].isBlocked || m_Areas[triangle] >= 0)
                continue;
            m_Areas[triangle] = first;
            for (int32_t neighbour : triangles[triangle].neighbours)
                m_Stack.push_back(neighbour);
        }
    }
}

// Where the free ground takes more than half of a turn around a vertex.
void PathSearch::FindCorners() {
    const auto& triangles = m_Triangulation->Triangles();
    for (int32_t first = 0; first < static_cast<int32_t>(triangles.size()); ++first) {
        for (int32_t edge = 0; edge < 3 && !triangles[first].isBlocked; ++edge) {
            if (!m_Triangulation->IsBorder(first, edge))
                continue;
            int32_t vertex = triangles[first].vertices[NEXT[edge]];
            int32_t triangle = first, index = NEXT[edge];
            // Passes the free triangles clockwise around the vertex, up to the next border. At the
            // latest that is the one where it began.
            while (!m_Triangulation->IsBorder(triangle, index)) {
                triangle = triangles[triangle].neighbours[index];
                index = triangles[triangle].IndexOf(vertex);
            }
            MyInt2 before = m_Triangulation->Corner(first, edge);
            MyInt2 after = m_Triangulation->Corner(triangle, NEXT[index]);
            // A right turn leaves the larger part to the free ground on the left: (0, 0), (10, 0),
            // (10, -10) gives -100, and three quarters of a turn are free. No vertex has room for
            // two such stretches, so one entry is enough.
            if (Orientation(before, m_Triangulation->Vertices()[vertex].position, after) < 0)
                m_Corners[vertex] = {before, after};
        }
    }
}

// Spreads outwards from the given triangle, nearest first, so the first fitting one that leaves
// the heap is the answer. One that was queued from several sides counts only once.
int32_t PathSearch::FindNearest(const Triangulation& triangulation, int32_t triangle, MyInt2 position,
                                int32_t area) {
    Begin(triangulation);
    Push(0, triangle);
    while (!m_Queue.empty()) {
        triangle = Pop();
        if (m_Marks[triangle] == m_Mark)
            continue;
        m_Marks[triangle] = m_Mark;
        if (area < 0 ? m_Areas[triangle] >= 0 : m_Areas[triangle] == area)
            return triangle;
        for (int32_t i = 0; i < 3; ++i) {
            int32_t beyond = triangulation.Triangles()[triangle].neighbours[i];
            MyInt2 a = triangulation.Corner(triangle, i), b = triangulation.Corner(triangle, NEXT[i]);
            if (beyond >= 0)
                Push(Distance(position, NearestBetween(a, b, position)), beyond);
        }
    }
    return -1;
}

void PathSearch::Find(const Triangulation& triangulation, int32_t startTriangle, MyInt2 start,
                      int32_t goalTriangle, MyInt2 goal, std::vector<MyInt2>& points) {
    Begin(triangulation);
    m_GoalTriangle = goalTriangle;
    m_Goal = goal;
    m_Turns.assign(1, {start, -1, 0});
    m_Sights.clear();
    LookFromStart(startTriangle);
    int32_t turn = -1;
    while (turn < 0) {
        assert(!m_Queue.empty()); // or the areas are wrong
        // A copy, since looking around adds to m_Sights and may move its elements. A goal that
        // comes out ends the search: its length is that of the whole way, while the others are
        // sorted by the least they could come to.
        const Sight sight = m_Sights[Pop()];
        if (sight.kind == Sight::Kind::GOAL)
            turn = sight.turn;
        else if (sight.kind == Sight::Kind::CONE)
            LookAhead(sight);
        else
            LookAroundCorner(sight);
    }
    points.clear();
    for (points.push_back(goal); turn >= 0; turn = m_Turns[turn].former)
        points.push_back(m_Turns[turn].position);
    std::reverse(points.begin(), points.end());
}

void PathSearch::Begin(const Triangulation& triangulation) {
    m_Triangulation = &triangulation;
    m_Queue.clear();
    ++m_Mark;
}

void PathSearch::Push(int32_t length, int32_t index) {
    // The length is in the upper half and decides first. The complement turns the order of the
    // indexes round: of 3 and 7 with equal lengths, 7 comes out first. Lengths must not be
    // negative, or they would sort as huge ones.
    m_Queue.push_back(static_cast<uint64_t>(length) << 32 | ~static_cast<uint32_t>(index));
    std::push_heap(m_Queue.begin(), m_Queue.end(), std::greater());
}

int32_t PathSearch::Pop() {
    std::pop_heap(m_Queue.begin(), m_Queue.end(), std::greater());
    uint32_t index = ~static_cast<uint32_t>(m_Queue.back());
    m_Queue.pop_back();
    return static_cast<int32_t>(index);
}

// A start on a vertex looks into all free triangles around it, not just the given one. That walk
// needs a neighbour at each step, so the vertex can't be one on the outer edge.
void PathSearch::LookFromStart(int32_t triangle) {
    const auto& triangles = m_Triangulation->Triangles();
    for (int32_t i = 0; i < 3; ++i) {
        if (m_Triangulation->Corner(triangle, i) != m_Turns[0].position)
            continue;
        // On a vertex: all around it.
        int32_t vertex = triangles[triangle].vertices[i], first = triangle;
        do {
            i = triangles[triangle].IndexOf(vertex);
            if (!triangles[triangle].isBlocked)
                LookInto(0, triangle, NEXT[i], m_Triangulation->Corner(triangle, LAST[i]),
                         m_Triangulation->Corner(triangle, NEXT[i]));
            triangle = triangles[triangle].neighbours[i];
        } while (triangle != first);
        return;
    }
    for (int32_t i = 0; i < 3; ++i)
        LookInto(0, triangle, i, m_Triangulation->Corner(triangle, NEXT[i]),
                 m_Triangulation->Corner(triangle, i));
}

void PathSearch::LookAhead(const Sight& cone) {
    MyInt2 from = m_Turns[cone.turn].position;
    int32_t apexIndex = LAST[cone.index];
    MyInt2 apex = m_Triangulation->Corner(cone.triangle, apexIndex);
    // From (0, 0) with sides through (-10, 10) and (10, 10), an apex at (0, 20) gives -200 and
    // 200: it is seen and splits the cone between both edges. An apex at (-30, 20) gives 100 and
    // 500: it lies outside, and the whole cone leaves through the right edge.
    int64_t fromLeft = Orientation(from, cone.left, apex), fromRight = Orientation(from, cone.right, apex);
    if (fromLeft <= 0 && fromRight >= 0)
        SeeCorner(cone.turn, cone.triangle, apexIndex);
    SeeGoal(cone.turn, cone.triangle, cone.left, cone.right);
    if (fromLeft < 0)
        AddCone(cone.turn, cone.triangle, apexIndex, cone.left, fromRight > 0 ? apex : cone.right);
    if (fromRight > 0)
        AddCone(cone.turn, cone.triangle, NEXT[cone.index], fromLeft < 0 ? apex : cone.left, cone.right);
}

// What lay straight ahead was seen from the turn before. New is what the corner hid: going around it from
// where the way comes, all that lies past straight on.
void PathSearch::LookAroundCorner(const Sight& corner) {
    const auto& triangles = m_Triangulation->Triangles();
    int32_t vertex = triangles[corner.triangle].vertices[corner.index];
    if (m_Lengths[vertex] < corner.length)
        return; // a shorter way there was found since
    MyInt2 from = m_Turns[corner.turn].position, position = m_Triangulation->Vertices()[vertex].position;
    MyInt2 ahead = Sum(position, position - from);
    int32_t turn = static_cast<int32_t>(m_Turns.size());
    m_Turns.push_back({position, corner.turn, corner.length});
    for (bool isLeft : {true, false}) {
        int32_t triangle = corner.triangle, index = corner.index;
        while (!m_Triangulation->IsBorder(triangle, isLeft ? LAST[index] : index)) {
            triangle = triangles[triangle].neighbours[isLeft ? LAST[index] : index];
            index = triangles[triangle].IndexOf(vertex);
            MyInt2 right = m_Triangulation->Corner(triangle, NEXT[index]);
            MyInt2 left = m_Triangulation->Corner(triangle, LAST[index]);
            int64_t leftSide = Orientation(from, position, left);
            int64_t rightSide = Orientation(from, position, right);
            // Coming from (0, 0) around a corner at (10, 0), a triangle between (15, -5) and (15,
            // 5) is cut at the line to (20, 0). The left turn takes the part up to (15, 5), the
            // right turn the other one.
            if (isLeft && leftSide > 0)
                LookInto(turn, triangle, NEXT[index], left, rightSide < 0 ? ahead : right);
            else if (!isLeft && rightSide < 0)
                LookInto(turn, triangle, NEXT[index], leftSide > 0 ? ahead : left, right);
        }
    }
}

// From inside the triangle, or from its corner, towards an edge.
void PathSearch::LookInto(int32_t turn, int32_t triangle, int32_t edge, MyInt2 left, MyInt2 right) {
    if (m_Triangulation->Corner(triangle, edge) == right)
        SeeCorner(turn, triangle, edge);
    if (m_Triangulation->Corner(triangle, NEXT[edge]) == left)
        SeeCorner(turn, triangle, NEXT[edge]);
    SeeGoal(turn, triangle, left, right);
    AddCone(turn, triangle, edge, left, right);
}

void PathSearch::SeeGoal(int32_t turn, int32_t triangle, MyInt2 left, MyInt2 right) {
    MyInt2 from = m_Turns[turn].position;
    if (triangle == m_GoalTriangle && Orientation(from, left, m_Goal) <= 0 &&
        Orientation(from, right, m_Goal) >= 0)
        AddSight({Sight::Kind::GOAL, 0, turn, triangle, {}, {}, 0}, Distance(from, m_Goal));
}

void PathSearch::SeeCorner(int32_t turn, int32_t triangle, int32_t index) {
    int32_t vertex = m_Triangulation->Triangles()[triangle].vertices[index];
    const Corner& corner = m_Corners[vertex];
    if (corner.before == corner.after)
        return;
    // A way can only turn where it passes the blocked ground, not where it would run into it.
    MyInt2 from = m_Turns[turn].position, position = m_Triangulation->Vertices()[vertex].position;
    // From (0, 0) to a vertex at (10, 0), neighbours at (20, 5) and (20, -5) lie on different
    // sides, so the line meets the tip head-on. With (10, 5) and (20, 5) both lie on the left, and
    // the way may turn there.
    int64_t before = Orientation(from, position, corner.before);
    int64_t after = Orientation(from, position, corner.after);
    if ((before > 0 && after < 0) || (before < 0 && after > 0))
        return;
    int32_t distance = Distance(from, position), length = m_Turns[turn].length + distance;
    // An equally long way brings nothing new. A longer one that is already in the heap stays there
    // until LookAroundCorner drops it.
    if (m_Marks[vertex] == m_Mark && m_Lengths[vertex] <= length)
        return;
    m_Marks[vertex] = m_Mark;
    m_Lengths[vertex] = length;
    AddSight({Sight::Kind::CORNER, static_cast<int8_t>(index), turn, triangle, {}, {}, length},
             distance + Distance(position, m_Goal));
}

void PathSearch::AddCone(int32_t turn, int32_t triangle, int32_t edge, MyInt2 left, MyInt2 right) {
    if (m_Triangulation->IsBorder(triangle, edge))
        return;
    int32_t beyond = m_Triangulation->Triangles()[triangle].neighbours[edge];
    int32_t entry = m_Triangulation->Triangles()[beyond].EdgeTo(triangle);
    // Seen from the triangle beyond, the shared edge runs from the cone's left to its right, which
    // is the order that LeastLength expects.
    AddSight({Sight::Kind::CONE, static_cast<int8_t>(entry), turn, beyond, left, right, 0},
             LeastLength(m_Turns[turn].position, m_Triangulation->Corner(beyond, entry),
                         m_Triangulation->Corner(beyond, NEXT[entry]), left, right));
}

void PathSearch::AddSight(const Sight& sight, int32_t length) {
    Push(m_Turns[sight.turn].length + length, static_cast<int32_t>(m_Sights.size()));
    m_Sights.push_back(sight);
}

// Of a way to the goal that crosses the edge from a to b inside the cone.
int32_t PathSearch::LeastLength(MyInt2 from, MyInt2 a, MyInt2 b, MyInt2 left, MyInt2 right) const {
    // Must not come out longer than a real way, or Find could end too early. So blocked ground
    // past the edge is left out of account.
    MyInt2 goal = m_Goal;
    if (int64_t behind = Orientation(a, b, goal); behind < 0) {
        // On this side of the edge: as far away as its mirror image.
        MyInt2 across{b.y - a.y, a.x - b.x};
        // For an edge from (-10, 10) to (10, 10) and a goal at (0, 5), `behind` is -100 and
        // `across` is (0, -20). Scaled by -200 / 400 it moves the goal to (0, 15).
        goal = Sum(goal, Between({}, across, behind * 2, across.sqrMagnitudeLong()));
    }
    // The cone's sides may meet the edge between its ends.
    bool isLeftCut = Orientation(from, left, a) > 0, isRightCut = Orientation(from, right, b) < 0;
    if (Orientation(from, isLeftCut ? left : a, goal) > 0) {
        MyInt2 end = isLeftCut ? Crossing(a, b, from, left) : a;
        return Distance(from, end) + Distance(end, goal);
    }
    // With the start at (0, 0) and the edge from (-30, 40) to (30, 40), a goal at (110, 100) lies
    // too far right for a straight line. The way bends at the right end: 50 + 100 = 150.
    if (Orientation(from, isRightCut ? right : b, goal) < 0) {
        MyInt2 end = isRightCut ? Crossing(a, b, from, right) : b;
        return Distance(from, end) + Distance(end, goal);
    }
    return Distance(from, goal);
}

} // namespace client
