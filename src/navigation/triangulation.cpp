/*
 * Keeps a rectangle divided into triangles and makes the ground inside convex outlines blocked or
 * free. SetBlocked turns an outline's corners into vertices, forces edges between them, sets the
 * flags inside and then flips edges to make the free triangles compact. Corners go
 * counter-clockwise, and neighbour i lies beyond the edge from corner i to the next, which all the
 * walks here count on. Splits and flips write triangles with Set, which also gives vertices a
 * triangle to start from, and correct the links of the neighbours around them with Relink.
 */
#include "navigation/triangulation.h"

#include "core/errors.h"

#include <algorithm>

namespace client {

namespace {

using Corners::NEXT, Corners::LAST;
constexpr int32_t RECTANGLE_CORNERS = 4; // the first vertices
constexpr int64_t NEAR = 2;              // what lies so close together is made one, so that no gap stays

bool IsNear(MyInt2 a, MyInt2 b) {
    return SquareDistance(a, b) <= NEAR * NEAR;
}

// Adds up a fan of triangles from the first corner. A clockwise outline comes out negative and one
// with fewer than three corners 0, so SetBlocked ignores both.
bool HasArea(std::span<const MyInt2> outline) {
    int64_t area = 0;
    for (size_t i = 2; i < outline.size(); ++i)
        area += Orientation(outline[0], outline[i - 1], outline[i]);
    return area > 0;
}

} // namespace

// Takes given triangles only if they fit together, and throws a FormatError otherwise. The indexes
// of the whole list are checked first, since the later checks look up vertices and neighbours by
// them.
Triangulation::Triangulation(std::vector<MyInt2> vertices, std::vector<Triangle> triangles)
    : m_Triangles(std::move(triangles)) {
    for (MyInt2 position : vertices)
        m_Vertices.push_back({position, -1});
    auto check = [](bool isRight) {
        if (!isRight)
            throw FormatError("the triangles don't fit together");
    };
    auto isIndex = [](int32_t index, const auto& list) {
        return index >= 0 && index < static_cast<int32_t>(list.size());
    };
    for (const Triangle& triangle : m_Triangles) {
        for (int32_t i = 0; i < 3; ++i)
            check(isIndex(triangle.vertices[i], m_Vertices) &&
                  (triangle.neighbours[i] == -1 || isIndex(triangle.neighbours[i], m_Triangles)));
    }
    int64_t area = 0;
    for (int32_t triangle = 0; triangle < static_cast<int32_t>(m_Triangles.size()); ++triangle) {
        const auto [corners, neighbours, isBlocked] = m_Triangles[triangle];
        for (int32_t i = 0; i < 3; ++i) {
            if (neighbours[i] < 0)
                continue;
            const Triangle& beyond = m_Triangles[neighbours[i]];
            int32_t back = beyond.EdgeTo(triangle);
            check(beyond.neighbours[back] == triangle && beyond.vertices[back] == corners[NEXT[i]] &&
                  beyond.vertices[NEXT[back]] == corners[i]);
        }
        int64_t size = Orientation(Corner(triangle, 0), Corner(triangle, 1), Corner(triangle, 2));
        check(size > 0);
        area += size;
        // Writes back what is there already, but gives the vertices, which began with -1, their
        // triangles. One that still has none fails the last check.
        Set(triangle, corners, neighbours);
    }
    // Both sides are doubled areas. In a rectangle of 4 by 3 the first three corners give 12, so
    // the triangles have to add up to 24.
    check(m_Vertices.size() >= RECTANGLE_CORNERS &&
          area == 2 * Orientation(m_Vertices[0].position, m_Vertices[1].position, m_Vertices[2].position));
    check(std::ranges::none_of(m_Vertices, [](const Vertex& vertex) { return vertex.triangle < 0; }));
    // Set has listed all triangles as changed. Left there, the next SetBlocked could flip edges
    // far away from its outline.
    m_Changed.clear();
}

// Everything starts out blocked, divided by the diagonal between vertices 0 and 2. Each corner
// gets the triangle whose edge from that corner is an outer one, as Set keeps it later.
void Triangulation::Reset(int32_t halfWidth, int32_t halfLength) {
    m_Vertices = {{{-halfWidth, -halfLength}, 0},
                  {{halfWidth, -halfLength}, 0},
                  {{halfWidth, halfLength}, 1},
                  {{-halfWidth, halfLength}, 1}};
    m_Triangles = {{{0, 1, 2}, {-1, -1, 1}, true}, {{2, 3, 0}, {-1, -1, 0}, true}};
}

void Triangulation::SetBlocked(std::span<const MyInt2> outline, bool isBlocked, int32_t hint) {
    if (!HasArea(outline))
        return;
    // The order matters. Edges need their vertices, Fill needs triangles that don't reach across
    // the outline, and only the flags it sets make the outline a border, which ShortenEdges then
    // spares. Corners that share a vertex are fine: AddEdge does nothing between them.
    for (MyInt2 corner : outline) {
        m_Outline.push_back(AddVertex(corner, hint));
        hint = m_Vertices[m_Outline.back()].triangle;
    }
    for (size_t i = 0; i < m_Outline.size(); ++i)
        AddEdge(m_Outline[i], m_Outline[(i + 1) % m_Outline.size()]);
    Fill(outline, isBlocked);
    ShortenEdges();
    m_Outline.clear();
}

bool Triangulation::Contains(int32_t triangle, MyInt2 position) const {
    for (int32_t i = 0; i < 3; ++i) {
        if (Orientation(Corner(triangle, i), Corner(triangle, NEXT[i]), position) < 0)
            return false;
    }
    return true;
}

// Walks from the hint, which must be an existing triangle, through edges that have the position on
// their far side, and never straight back. After as many steps as there are triangles it tries
// them one by one, which finds an end only for a position inside the rectangle.
int32_t Triangulation::Locate(MyInt2 position, int32_t hint) const {
    int32_t triangle = hint, last = -1;
    // Turning the order of the edges keeps the walk out of circles, but nothing proves that it always does.
    for (size_t step = 0; step < m_Triangles.size(); ++step) {
        int32_t beyond = -1;
        for (int32_t turn = 0, i = static_cast<int32_t>(step % 3); turn < 3 && beyond < 0;
             ++turn, i = NEXT[i]) {
            int32_t neighbour = m_Triangles[triangle].neighbours[i];
            if (neighbour != last &&
                Orientation(Corner(triangle, i), Corner(triangle, NEXT[i]), position) < 0)
                beyond = neighbour;
        }
        if (beyond < 0)
            return triangle;
        last = triangle;
        triangle = beyond;
    }
    triangle = 0;
    while (!Contains(triangle, position))
        ++triangle;
    return triangle;
}

int32_t Triangulation::AddVertex(MyInt2 position, int32_t hint) {
    int32_t triangle = Locate(position, hint);
    for (int32_t vertex : m_Triangles[triangle].vertices) {
        if (IsNear(m_Vertices[vertex].position, position))
            return vertex;
    }
    for (int32_t i = 0; i < 3; ++i) {
        MyInt2 a = Corner(triangle, i), b = Corner(triangle, NEXT[i]);
        // Orientation is the distance from the line times the edge's length. So a border 1000 long
        // is split by a position that gives 1500, as it lies 1.5 away. Other edges must be met
        // exactly.
        int64_t nearest = IsBorder(triangle, i) ? NEAR * Distance(a, b) : 0;
        if (Orientation(a, b, position) <= nearest && CanSplitEdge({triangle, i}, position))
            return SplitEdge({triangle, i}, position);
    }
    return SplitTriangle(triangle, position);
}

int32_t Triangulation::SplitTriangle(int32_t triangle, MyInt2 position) {
    // Copies, since the list grows and the triangle is overwritten. The old number stays with the
    // part at edge 0, so only the neighbours at the other two edges need new links.
    const auto [vertices, neighbours, isBlocked] = m_Triangles[triangle];
    int32_t vertex = static_cast<int32_t>(m_Vertices.size());
    int32_t second = static_cast<int32_t>(m_Triangles.size()), third = second + 1;
    m_Vertices.push_back({position, triangle});
    m_Triangles.resize(m_Triangles.size() + 2, {{}, {}, isBlocked});
    Relink(neighbours[1], triangle, second);
    Relink(neighbours[2], triangle, third);
    Set(triangle, {vertices[0], vertices[1], vertex}, {neighbours[0], second, third});
    Set(second, {vertices[1], vertices[2], vertex}, {neighbours[1], third, triangle});
    Set(third, {vertices[2], vertices[0], vertex}, {neighbours[2], triangle, second});
    return vertex;
}

bool Triangulation::CanSplitEdge(Edge edge, MyInt2 position) const {
    int32_t beyond = m_Triangles[edge.triangle].neighbours[edge.index];
    if (beyond < 0)
        return false;
    MyInt2 a = Corner(edge.triangle, edge.index), b = Corner(edge.triangle, NEXT[edge.index]);
    MyInt2 c = Corner(edge.triangle, LAST[edge.index]);
    MyInt2 d = Corner(beyond, LAST[m_Triangles[beyond].EdgeTo(edge.triangle)]);
    // These are the four triangles that SplitEdge would make. Each must have an area and go
    // counter-clockwise.
    return Orientation(a, position, c) > 0 && Orientation(position, b, c) > 0 &&
           Orientation(position, a, d) > 0 && Orientation(b, position, d) > 0;
}

// The position counts as lying on the edge.
int32_t Triangulation::SplitEdge(Edge edge, MyInt2 position) {
    // The halves at `a` keep their numbers and those at `b` get new ones, so only the outer
    // neighbours at `b` are relinked. Each new triangle takes the flag of its own side, so both
    // halves of a border are borders again.
    int32_t near = edge.triangle, far = m_Triangles[near].neighbours[edge.index];
    const Triangle nearOld = m_Triangles[near], farOld = m_Triangles[far];
    int32_t i = edge.index, j = farOld.EdgeTo(near);
    int32_t a = nearOld.vertices[i], b = nearOld.vertices[NEXT[i]];
    int32_t c = nearOld.vertices[LAST[i]], d = farOld.vertices[LAST[j]];

    int32_t vertex = static_cast<int32_t>(m_Vertices.size());
    int32_t nearNew = static_cast<int32_t>(m_Triangles.size()), farNew = nearNew + 1;
    m_Vertices.push_back({position, near});
    m_Triangles.push_back({{}, {}, nearOld.isBlocked});
    m_Triangles.push_back({{}, {}, farOld.isBlocked});
    Relink(nearOld.neighbours[NEXT[i]], near, nearNew);
    Relink(farOld.neighbours[LAST[j]], far, farNew);
    Set(near, {a, vertex, c}, {far, nearNew, nearOld.neighbours[LAST[i]]});
    Set(nearNew, {vertex, b, c}, {farNew, nearOld.neighbours[NEXT[i]], near});
    Set(far, {vertex, a, d}, {near, farOld.neighbours[NEXT[j]], farNew});
    Set(farNew, {b, vertex, d}, {nearNew, far, farOld.neighbours[LAST[j]]});
    return vertex;
}

// Where the line between two positions crosses a border, a vertex is made, or the nearest taken.
int32_t Triangulation::SplitBorder(Edge edge, MyInt2 from, MyInt2 to) {
    const Triangle& triangle = m_Triangles[edge.triangle];
    int32_t a = triangle.vertices[edge.index], b = triangle.vertices[NEXT[edge.index]];
    MyInt2 start = m_Vertices[a].position, end = m_Vertices[b].position;
    MyInt2 crossing = Crossing(from, to, start, end);
    if (IsNear(crossing, start))
        return a;
    if (IsNear(crossing, end))
        return b;
    // Rounding may have put it outside of both triangles, when they are thin.
    for (MyInt2 step : {MyInt2{0, 0}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {-1, -1}, {1, -1}, {-1, 1}}) {
        MyInt2 position = Sum(crossing, step);
        if (CanSplitEdge(edge, position))
            return SplitEdge(edge, position);
    }
    // No point around the crossing will do, so the line bends to the nearer end of the border.
    return SquareDistance(crossing, start) < SquareDistance(crossing, end) ? a : b;
}

// Makes triangles keep to the line between two vertices. Borders that it crosses stay where they are.
void Triangulation::AddEdge(int32_t from, int32_t to) {
    while (from != to) {
        Edge border{-1, 0};
        int32_t end = CollectCrossed(from, to, border);
        if (border.triangle >= 0) {
            end = SplitBorder(border, m_Vertices[from].position, m_Vertices[to].position);
            // The new vertex may lie beside the line, and the split has changed the triangles, so
            // the stretch up to it is followed afresh. What was collected so far is dropped.
            AddEdge(from, end);
        } else {
            Uncross(m_Vertices[from].position, m_Vertices[end].position);
        }
        from = end;
    }
}

// Follows the line up to the first vertex on it, which is the result, or to the first border.
int32_t Triangulation::CollectCrossed(int32_t from, int32_t to, Edge& border) {
    m_Crossed.clear();
    MyInt2 start = m_Vertices[from].position, end = m_Vertices[to].position;
    auto sideOf = [&](int32_t vertex) { return Orientation(start, end, m_Vertices[vertex].position); };

    // Turns counter-clockwise around the start until the line runs along an edge or into a
    // triangle. Along an edge nothing is collected, as there is nothing left to flip.
    Edge crossed{m_Vertices[from].triangle, 0};
    while (true) {
        const Triangle& triangle = m_Triangles[crossed.triangle];
        int32_t i = triangle.IndexOf(from);
        int32_t right = triangle.vertices[NEXT[i]], left = triangle.vertices[LAST[i]];
        int64_t rightSide = sideOf(right);
        if (rightSide == 0 && MyInt2::DotLong(end - start, m_Vertices[right].position - start) > 0)
            return right;
        if (rightSide < 0 && sideOf(left) > 0) {
            crossed.index = NEXT[i];
            break;
        }
        crossed.triangle = triangle.neighbours[LAST[i]];
    }
    while (true) {
        if (IsBorder(crossed.triangle, crossed.index)) {
            border = crossed;
            return -1;
        }
        const Triangle& triangle = m_Triangles[crossed.triangle];
        // Kept as vertices, since a flip changes which triangles an edge belongs to, but not the
        // vertices' numbers.
        m_Crossed.push_back({triangle.vertices[crossed.index], triangle.vertices[NEXT[crossed.index]]});
        const int32_t beyond = triangle.neighbours[crossed.index];
        const int32_t entry = m_Triangles[beyond].EdgeTo(crossed.triangle);
        const int32_t apex = m_Triangles[beyond].vertices[LAST[entry]];
        int64_t side = sideOf(apex);
        if (side == 0)
            return apex;
        // The line enters between the edge's first vertex, on its left, and its second.
        crossed = {beyond, side > 0 ? NEXT[entry] : LAST[entry]};
    }
}

// Flips the collected edges until none crosses the line any more.
void Triangulation::Uncross(MyInt2 from, MyInt2 to) {
    // The list grows during the loop, hence the index and the copy of the pair. An edge that can't
    // be flipped yet, or still crosses the line afterwards, goes to the end for another try. One
    // that merely touches the line is done.
    for (size_t i = 0; i < m_Crossed.size(); ++i) {
        VertexPair pair = m_Crossed[i];
        Edge edge = FindEdge(pair);
        if (IsFlippable(edge)) {
            Flip(edge);
            const Triangle& triangle = m_Triangles[edge.triangle];
            pair = {triangle.vertices[1], triangle.vertices[2]};
            int64_t side = Orientation(from, to, m_Vertices[pair.from].position);
            int64_t otherSide = Orientation(from, to, m_Vertices[pair.to].position);
            if (side == 0 || otherSide == 0 || (side > 0) == (otherSide > 0))
                continue;
        }
        m_Crossed.push_back(pair);
    }
}

Triangulation::Edge Triangulation::FindEdge(VertexPair pair) const {
    // Turns around the first vertex until the second one follows it. Only that ends the loop, so
    // the two must be joined by an edge.
    int32_t triangle = m_Vertices[pair.from].triangle;
    while (true) {
        int32_t i = m_Triangles[triangle].IndexOf(pair.from);
        if (m_Triangles[triangle].vertices[NEXT[i]] == pair.to)
            return {triangle, i};
        triangle = m_Triangles[triangle].neighbours[LAST[i]];
    }
}

bool Triangulation::IsFlippable(Edge edge) const {
    if (IsBorder(edge.triangle, edge.index))
        return false;
    int32_t beyond = m_Triangles[edge.triangle].neighbours[edge.index];
    MyInt2 a = Corner(edge.triangle, edge.index), b = Corner(edge.triangle, NEXT[edge.index]);
    MyInt2 c = Corner(edge.triangle, LAST[edge.index]);
    MyInt2 d = Corner(beyond, LAST[m_Triangles[beyond].EdgeTo(edge.triangle)]);
    // The four corners must not have a dent. With a (0, 0), b (10, 0) and c (5, 5), a d at (5, -5)
    // gives 50 and 50. At (20, -5) it gives 125 and -25, as the shape bends inwards at b.
    return Orientation(a, d, c) > 0 && Orientation(d, b, c) > 0;
}

// The new edge lies between the triangle's vertices 1 and 2.
void Triangulation::Flip(Edge edge) {
    int32_t near = edge.triangle, far = m_Triangles[near].neighbours[edge.index];
    const Triangle nearOld = m_Triangles[near], farOld = m_Triangles[far];
    int32_t i = edge.index, j = farOld.EdgeTo(near);
    int32_t a = nearOld.vertices[i], b = nearOld.vertices[NEXT[i]];
    int32_t c = nearOld.vertices[LAST[i]], d = farOld.vertices[LAST[j]];
    // Each triangle hands one neighbour to the other: the one at a and d, and the one at b and c.
    // The flags can stay, since callers ask IsFlippable first, which refuses borders.
    Relink(farOld.neighbours[NEXT[j]], far, near);
    Relink(nearOld.neighbours[NEXT[i]], near, far);
    Set(near, {a, d, c}, {farOld.neighbours[NEXT[j]], far, nearOld.neighbours[LAST[i]]});
    Set(far, {d, b, c}, {farOld.neighbours[LAST[j]], nearOld.neighbours[NEXT[i]], near});
}

// Spreads from the middle of the outline over the triangles whose own middles lie inside.
void Triangulation::Fill(std::span<const MyInt2> outline, bool isBlocked) {
    int64_t x = 0, y = 0;
    for (MyInt2 corner : outline) {
        x += corner.x;
        y += corner.y;
    }
    const int64_t count = static_cast<int64_t>(outline.size());
    MyInt2 middle{static_cast<int32_t>(x / count), static_cast<int32_t>(y / count)};
    auto isInside = [&](int32_t triangle) {
        MyInt2 a = Corner(triangle, 0), b = Corner(triangle, 1), c = Corner(triangle, 2);
        // Three times the middle, compared with a tripled outline, so that nothing is rounded: (0,
        // 0), (3, 0) and (1, 1) give (4, 1). Corners would be a poor test, as merged or shifted
        // vertices may lie slightly outside.
        MyInt2 sum{a.x + b.x + c.x, a.y + b.y + c.y};
        MyInt2 from = outline.back();
        for (MyInt2 to : outline) {
            if (Orientation({from.x * 3, from.y * 3}, {to.x * 3, to.y * 3}, sum) < 0)
                return false;
            from = to;
        }
        return true;
    };

    m_Seen.assign(m_Triangles.size(), false);
    m_Stack.push_back(Locate(middle, m_Vertices[m_Outline[0]].triangle));
    while (!m_Stack.empty()) {
        int32_t triangle = m_Stack.back();
        m_Stack.pop_back();
        if (triangle < 0 || m_Seen[triangle] || !isInside(triangle))
            continue;
        m_Seen[triangle] = true;
        m_Triangles[triangle].isBlocked = isBlocked;
        // New flags can turn a border into a plain edge, which may now be flipped.
        m_Changed.push_back(triangle);
        m_Stack.insert(m_Stack.end(), std::begin(m_Triangles[triangle].neighbours),
                       std::end(m_Triangles[triangle].neighbours));
    }
    m_Seen.clear();
}

// Compact triangles make for short searches on free ground. Each flip shortens the edges in all, so this
// ends.
void Triangulation::ShortenEdges() {
    while (!m_Changed.empty()) {
        int32_t triangle = m_Changed.back();
        m_Changed.pop_back();
        for (int32_t i = 0; i < 3 && !m_Triangles[triangle].isBlocked; ++i) {
            if (IsBorder(triangle, i))
                continue;
            int32_t beyond = m_Triangles[triangle].neighbours[i];
            MyInt2 apex = Corner(triangle, LAST[i]);
            MyInt2 otherApex = Corner(beyond, LAST[m_Triangles[beyond].EdgeTo(triangle)]);
            // Strictly shorter, or two equal diagonals would replace each other for ever. An edge
            // 10 long with apexes 6 apart compares 36 with 100 and is flipped.
            if (SquareDistance(apex, otherApex) <
                    SquareDistance(Corner(triangle, i), Corner(triangle, NEXT[i])) &&
                IsFlippable({triangle, i})) {
                Flip({triangle, i}); // which marks both as changed
                break;
            }
        }
    }
}

void Triangulation::Set(int32_t triangle, const int32_t (&vertices)[3], const int32_t (&neighbours)[3]) {
    for (int32_t i = 0; i < 3; ++i) {
        m_Triangles[triangle].vertices[i] = vertices[i];
        m_Triangles[triangle].neighbours[i] = neighbours[i];
        // Going counter-clockwise around a corner of the rectangle, all its triangles follow this one.
        if (vertices[i] >= RECTANGLE_CORNERS || neighbours[i] < 0)
            m_Vertices[vertices[i]].triangle = triangle;
    }
    // A triangle may be listed several times, which only costs ShortenEdges another look.
    m_Changed.push_back(triangle);
}

void Triangulation::Relink(int32_t triangle, int32_t from, int32_t to) {
    // Outer edges have no neighbour to correct. Otherwise the link is found by the old number, so
    // the neighbour must still have it.
    if (triangle >= 0)
        m_Triangles[triangle].neighbours[m_Triangles[triangle].EdgeTo(from)] = to;
}

} // namespace client
