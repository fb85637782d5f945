/*
 * Answers where on a map's ground one can stand and keeps the triangles for it up to date. m_Base
 * holds the map with its walls; m_Triangles is a copy with the battle's cuts, and questions are
 * answered from that. AddCut and RemoveCut just change the list of cuts: the triangles follow at
 * the next Update, which also prepares the search again. Hints give each lookup a triangle nearby
 * to start from.
 */
#include "navigation/nav_mesh.h"

namespace client {

namespace {

using Corners::NEXT;
constexpr int32_t MAX_SIZE = 250000; // of a cut
constexpr int32_t HINT_SIZE = 8000;  // side of the squares that know a triangle nearby

} // namespace

NavMesh::NavMesh(MapGround ground, std::span<const Outline> blocked) : m_Ground(std::move(ground)) {
    int32_t x = m_Ground.HalfWidth(), z = m_Ground.HalfLength();
    m_Base.Reset(x + MARGIN, z + MARGIN);
    // Frees the ground itself before the outlines are blocked; the other way round, this would
    // open the walls again.
    m_Base.SetBlocked(Outline{{-x, -z}, {x, -z}, {x, z}, {-x, z}}, false);
    for (const Outline& outline : blocked)
        m_Base.SetBlocked(outline, true);
    MakeHints();
    Reload();
}

NavMesh::NavMesh(MapGround ground, Triangulation triangulation)
    : m_Ground(std::move(ground)), m_Base(std::move(triangulation)) {
    // The walls are already part of the given triangles, so nothing is blocked here.
    MakeHints();
    Reload();
}

// Cuts change triangles but never take their numbers away, so the hints stay good.
void NavMesh::MakeHints() {
    int32_t triangle = 0;
    for (int32_t z = -m_Ground.HalfLength(); z <= m_Ground.HalfLength(); z += HINT_SIZE) {
        for (int32_t x = -m_Ground.HalfWidth(); x <= m_Ground.HalfWidth(); x += HINT_SIZE) {
            // Starts from the square before, whose triangle is usually close. The order of these
            // loops is the one that HintAt counts on.
            triangle = m_Base.Locate({x + HINT_SIZE / 2, z + HINT_SIZE / 2}, triangle);
            m_Hints.push_back(triangle);
        }
    }
}

// Where nothing was triangulated, nothing can be answered.
MyInt2 NavMesh::Inside(MyInt3 position) const {
    // One less than the triangulated half sides, so the point lies truly inside and not on the
    // outer edge.
    int32_t x = m_Ground.HalfWidth() + MARGIN - 1, z = m_Ground.HalfLength() + MARGIN - 1;
    return {std::clamp(position.x, -x, x), std::clamp(position.z, -z, z)};
}

int32_t NavMesh::HintAt(MyInt2 position) const {
    // Matches the loops in MakeHints, which include the far edge: a width of 20000 gives 20000 /
    // 8000 + 1 = 3 columns. The position must already be clamped to the ground, or the index
    // leaves the list.
    int32_t columns = m_Ground.HalfWidth() * 2 / HINT_SIZE + 1;
    int32_t column = (position.x + m_Ground.HalfWidth()) / HINT_SIZE;
    return m_Hints[(position.y + m_Ground.HalfLength()) / HINT_SIZE * columns + column];
}

int32_t NavMesh::GetNearest(MyInt3 position) const {
    // -1 stands for an empty mesh. Otherwise there is a node, but it may be a blocked one.
    return IsEmpty() ? -1 : NodeAt(Inside(position));
}

int32_t NavMesh::NodeAt(MyInt2 position) const {
    const auto& triangles = m_Triangles.Triangles();
    const int32_t node = m_Triangles.Locate(position, HintAt(m_Ground.Clamp(position)));
    if (IsWalkable(node))
        return node;
    // A wall's edge belongs to the ground beside it.
    for (int32_t i = 0; i < 3; ++i) {
        // Zero means that the position is on the line through this side; just then can a triangle
        // beyond it hold the position too.
        if (Orientation(m_Triangles.Corner(node, i), m_Triangles.Corner(node, NEXT[i]), position) != 0)
            continue;
        const int32_t vertex = triangles[node].vertices[i];
        int32_t around = node;
        // Walks around the side's first vertex from neighbour to neighbour, which also finds free
        // ground that touches the blocked triangle in a corner alone. It ends back at node, or at
        // -1 on the outer edge.
        do {
            around = triangles[around].neighbours[triangles[around].IndexOf(vertex)];
            if (IsWalkable(around) && m_Triangles.Contains(around, position))
                return around;
        } while (around >= 0 &&
                 around != node); // a corner of all that was triangulated has an end on each side
    }
    return node;
}

bool NavMesh::Contains(int32_t node, MyInt3 position) const {
    return IsNode(node) && m_Triangles.Contains(node, position.xz());
}

MyInt3 NavMesh::ClosestPoint(int32_t node, MyInt3 position) const {
    return IsNode(node) ? OnGround(NearestIn(node, position.xz())) : position;
}

MyInt2 NavMesh::NearestIn(int32_t node, MyInt2 position) const {
    if (m_Triangles.Contains(node, position))
        return position;
    // A corner surely belongs to the triangle, so there is a valid answer even if no candidate
    // below passes.
    MyInt2 nearest = m_Triangles.Corner(node, 0);
    for (int32_t i = 0; i < 3; ++i) {
        MyInt2 point =
            NearestBetween(m_Triangles.Corner(node, i), m_Triangles.Corner(node, NEXT[i]), position);
        // Rounding may have put it just outside.
        for (MyInt2 step : {MyInt2{0, 0}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
            // Tries the rounded point and its four neighbours, and takes one just when it is
            // nearer and inside the node.
            MyInt2 candidate = Sum(point, step);
            if (SquareDistance(candidate, position) < SquareDistance(nearest, position) &&
                m_Triangles.Contains(node, candidate))
                nearest = candidate;
        }
    }
    return nearest;
}

void NavMesh::AddCut(int32_t id, const NavCut& cut) {
    m_Cuts.push_back({id, cut});
}

void NavMesh::RemoveCut(int32_t id) {
    auto found = std::ranges::find(m_Cuts, id, &PlacedCut::id);
    if (found == m_Cuts.end())
        return;
    // A cut already made can't be taken out of the triangles alone, so Update has to start again
    // from m_Base. One still waiting simply leaves the list.
    if (found - m_Cuts.begin() < static_cast<ptrdiff_t>(m_DoneCuts))
        m_IsRemoved = true;
    m_Cuts.erase(found);
}

void NavMesh::Update() {
    // Reload makes the waiting cuts as well, so one of the two is enough.
    if (m_IsRemoved)
        Reload();
    else if (m_DoneCuts < m_Cuts.size())
        MakeCuts();
}

void NavMesh::Reload() {
    m_Triangles = m_Base;
    m_DoneCuts = 0;
    m_IsRemoved = false;
    MakeCuts();
}

void NavMesh::MakeCuts() {
    // Goes on after the last cut made, so new cuts cost nothing for the old ones. m_DoneCuts is
    // thus also the index of the first waiting cut.
    for (; m_DoneCuts < m_Cuts.size(); ++m_DoneCuts) {
        const NavCut& cut = m_Cuts[m_DoneCuts].cut;
        MyInt2 middle = m_Ground.Clamp(cut.position.xz());
        SetOutline(cut);
        for (MyInt2& point : m_Points)
            point = Sum(middle, MyInt3(point.x, 0, point.y).RotateY(cut.direction, true).xz());
        m_Triangles.SetBlocked(m_Points, true, HintAt(middle));
    }
    // Needed even without a single cut, because Reload has just replaced the triangles.
    m_Search.Prepare(m_Triangles);
}

// Around the origin.
void NavMesh::SetOutline(const NavCut& cut) {
    if (cut.shape == NavCut::Shape::CIRCLE) {
        int32_t radius = std::clamp(cut.radius, 0, MAX_SIZE / 2);
        // An outline needs three corners at least; the upper end bounds the work for one cut.
        int32_t corners = std::clamp(cut.corners, 3, 64);
        m_Points.clear();
        // The angle stays a fraction, so counts that don't divide 360, such as 7, still go around
        // evenly.
        for (int32_t i = 0; i < corners; ++i)
            m_Points.push_back(MyInt3(radius, 0, 0).RotateY(MyFactor(-360 * i, corners), true).xz());
    } else {
        // The limit holds for the whole side, and half of it goes each way: 300000 becomes 250000
        // and reaches from -125000 to 125000.
        int32_t x = std::clamp(cut.size.x, 0, MAX_SIZE) / 2;
        int32_t z = std::clamp(cut.size.y, 0, MAX_SIZE) / 2;
        m_Points = {{-x, -z}, {x, -z}, {x, z}, {-x, z}};
    }
}

} // namespace client
