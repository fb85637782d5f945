#include "navigation/nav_mesh.h"

namespace client {

namespace {

using Corners::NEXT, Corners::LAST;
constexpr int32_t CLEARANCE = 700; // thousandths that a way keeps from corners where there is room

MyInt2 Unit(MyInt2 direction) {
    return MyInt3(direction.x, 0, direction.y).Normalize().xz();
}

// Along an edge with the free ground on its left, in the direction of the line. Rounded steps along a
// slanting wall would lead into it sooner or later, so the tangent leans away by half a degree.
MyInt3 TangentOf(MyInt2 edge, MyInt2 line) {
    MyInt2 along = Unit(edge);
    MyInt3 tangent(along.x, 0, along.y);
    if (MyInt2::DotLong(edge, line) < 0)
        tangent = -tangent;
    if (edge.x != 0 && edge.y != 0)
        tangent += MyInt3(-along.y, 0, along.x) * MyFactor(1, 100);
    return tangent.Normalize();
}

} // namespace

bool NavMesh::Linecast(MyInt3 start, MyInt3 end, int32_t startNode, NavHit& hit) const {
    hit = {end, {}};
    if (IsEmpty())
        return false;
    const MyInt2 from = Inside(start), to = Inside(end);
    int32_t node = IsWalkable(startNode) && m_Triangles.Contains(startNode, from) ? startNode : NodeAt(from);
    while (!m_Triangles.Contains(node, to)) {
        int64_t sides[3];
        for (int32_t i = 0; i < 3; ++i)
            sides[i] = Orientation(from, to, m_Triangles.Corner(node, i));
        // The line leaves through the edge that begins on its right and ends on its left...
        int32_t edge = 0;
        while (edge < 3 && !(sides[edge] < 0 && sides[NEXT[edge]] > 0))
            ++edge;
        int32_t next, vertex = -1;
        if (edge < 3) {
            next = m_Triangles.Triangles()[node].neighbours[edge];
        } else {
            // ...or else through a vertex, the last one on it.
            for (int32_t i = 0; i < 3; ++i) {
                if (sides[i] == 0 &&
                    (vertex < 0 || MyInt2::DotLong(to - from, m_Triangles.Corner(node, i) -
                                                                  m_Triangles.Corner(node, vertex)) > 0))
                    vertex = i;
            }
            next = PassVertex(node, vertex, from, to);
        }
        if (IsWalkable(node) && !IsWalkable(next)) {
            MyInt2 point, stopping;
            if (vertex < 0) {
                MyInt2 right = m_Triangles.Corner(node, edge), left = m_Triangles.Corner(node, NEXT[edge]);
                point = Crossing(from, to, right, left);
                stopping = left - right;
            } else {
                point = m_Triangles.Corner(node, vertex);
                stopping = EdgeAhead(node, vertex, to - from);
            }
            hit = {OnGround(point), TangentOf(stopping, to - from)};
            return true;
        }
        node = next;
    }
    hit.point = OnGround(to);
    return false;
}

// The node that a line enters at a vertex on it. When it runs along an edge from there, the walkable side
// counts.
int32_t NavMesh::PassVertex(int32_t node, int32_t index, MyInt2 from, MyInt2 to) const {
    const auto& triangles = m_Triangles.Triangles();
    const int32_t vertex = triangles[node].vertices[index];
    int32_t next = -1, around = node;
    do {
        int32_t i = triangles[around].IndexOf(vertex);
        MyInt2 middle = m_Triangles.Corner(around, i);
        MyInt2 right = m_Triangles.Corner(around, NEXT[i]), left = m_Triangles.Corner(around, LAST[i]);
        int64_t rightSide = Orientation(from, to, right), leftSide = Orientation(from, to, left);
        bool isEntered = (rightSide < 0 && leftSide > 0) ||
                         (rightSide == 0 && MyInt2::DotLong(to - from, right - middle) > 0) ||
                         (leftSide == 0 && MyInt2::DotLong(to - from, left - middle) > 0);
        if (isEntered && (next < 0 || IsWalkable(around)))
            next = around;
        around = triangles[around].neighbours[i];
    } while (around != node);
    return next;
}

// Of the edges at a vertex where walkable ground ends, the one that leads on most nearly along the line.
MyInt2 NavMesh::EdgeAhead(int32_t node, int32_t index, MyInt2 line) const {
    const auto& triangles = m_Triangles.Triangles();
    const int32_t vertex = triangles[node].vertices[index];
    MyInt2 best;
    int64_t furthest = INT64_MIN;
    int32_t around = node;
    do {
        int32_t i = triangles[around].IndexOf(vertex);
        for (int32_t edge : {i, LAST[i]}) {
            if (!IsWalkable(around) || !m_Triangles.IsBorder(around, edge))
                continue;
            MyInt2 along = m_Triangles.Corner(around, NEXT[edge]) - m_Triangles.Corner(around, edge);
            int64_t ahead = MyInt2::DotLong(Unit(along), line) * (edge == i ? 1 : -1);
            if (ahead > furthest) {
                furthest = ahead;
                best = along;
            }
        }
        around = triangles[around].neighbours[i];
    } while (around != node);
    return best;
}

bool NavMesh::FindPath(MyInt3 start, MyInt3 end, NavPath& path) {
    path.nodes.clear();
    path.points.clear();
    if (IsEmpty())
        return false;
    MyInt2 from = Inside(start), to = Inside(end);
    int32_t first = m_Search.FindNearest(m_Triangles, NodeAt(from), from, -1);
    if (first < 0)
        return false;
    int32_t last = m_Search.FindNearest(m_Triangles, NodeAt(to), to, m_Search.AreaOf(first));
    m_Search.Find(m_Triangles, first, NearestIn(first, from), last, NearestIn(last, to), m_Points);
    KeepClearOfCorners();
    for (MyInt2 point : m_Points) {
        path.points.push_back(OnGround(point));
        path.nodes.push_back({NodeAt(point), path.points.back()});
        if (path.points.size() > 1 && path.points.size() < m_Points.size())
            path.nodes.push_back(path.nodes.back());
    }
    return true;
}

bool NavMesh::IsFree(MyInt2 from, MyInt2 to) const {
    NavHit hit;
    return !Linecast({from.x, 0, from.y}, {to.x, 0, to.y}, -1, hit);
}

// The shortest way touches the corners that it goes around.
void NavMesh::KeepClearOfCorners() {
    for (size_t i = 1; i + 1 < m_Points.size(); ++i) {
        MyInt2 former = m_Points[i - 1], corner = m_Points[i], next = m_Points[i + 1];
        MyInt2 away = Unit(Unit(corner - former) - Unit(next - corner));
        MyInt2 point = Sum(corner, away * MyFactor(CLEARANCE, 1000));
        NavHit hit;
        if (Linecast({corner.x, 0, corner.y}, {point.x, 0, point.y}, -1, hit))
            point = Between(corner, hit.point.xz(), 1, 2);
        for (int32_t tries = 0; tries < 3 && m_Points[i] == corner; ++tries) {
            if (IsFree(former, point) && IsFree(point, next))
                m_Points[i] = point;
            point = Between(corner, point, 1, 2);
        }
    }
}

} // namespace client
