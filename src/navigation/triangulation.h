#pragma once

#include "navigation/plane.h"

#include <span>
#include <vector>

namespace client {

// The corner after each of a triangle's three, counter-clockwise, and the one before it.
namespace Corners {
inline constexpr int32_t NEXT[3] = {1, 2, 0}, LAST[3] = {2, 0, 1};
}

// A rectangle divided into triangles, each of which is blocked or free. They are as few and as compact as the
// blocked areas allow. Corners are integers and every decision is exact, so the same areas in the same order
// give the same triangles on every machine.
class Triangulation {
public:
    struct Vertex {
        MyInt2 position;
        int32_t triangle; // one of those around it
    };
    struct Triangle {
        int32_t vertices[3];   // counter-clockwise
        int32_t neighbours[3]; // [i] lies beyond the edge from vertex i to the next; -1 beyond the rectangle
        bool isBlocked;

        int32_t IndexOf(int32_t vertex) const {
            return vertices[0] == vertex ? 0 : vertices[1] == vertex ? 1 : 2;
        }
        int32_t EdgeTo(int32_t triangle) const {
            return neighbours[0] == triangle ? 0 : neighbours[1] == triangle ? 1 : 2;
        }
    };

    Triangulation() = default;
    // Of what an earlier one had. Throws FormatError when that is no whole triangulation.
    Triangulation(std::vector<MyInt2> vertices, std::vector<Triangle> triangles);

    // One blocked rectangle around the origin.
    void Reset(int32_t halfWidth, int32_t halfLength);
    // The outline is convex, counter-clockwise and inside the rectangle. `hint` is a triangle near it.
    void SetBlocked(std::span<const MyInt2> outline, bool isBlocked, int32_t hint = 0);

    const std::vector<Vertex>& Vertices() const { return m_Vertices; }
    const std::vector<Triangle>& Triangles() const { return m_Triangles; }
    MyInt2 Corner(int32_t triangle, int32_t index) const {
        return m_Vertices[m_Triangles[triangle].vertices[index]].position;
    }
    bool Contains(int32_t triangle, MyInt2 position) const; // its edges belong to it
    // The position must lie inside the rectangle; the nearer the hint, the faster.
    int32_t Locate(MyInt2 position, int32_t hint) const;
    // Whether blocked and free ground meet there.
    bool IsBorder(int32_t triangle, int32_t edge) const {
        int32_t beyond = m_Triangles[triangle].neighbours[edge];
        return beyond < 0 || m_Triangles[beyond].isBlocked != m_Triangles[triangle].isBlocked;
    }

private:
    struct Edge {
        int32_t triangle, index;
    };
    // By its vertices, since flips change the triangles.
    struct VertexPair {
        int32_t from, to;
    };

    int32_t AddVertex(MyInt2 position, int32_t hint);
    int32_t SplitTriangle(int32_t triangle, MyInt2 position);
    int32_t SplitEdge(Edge edge, MyInt2 position);
    bool CanSplitEdge(Edge edge, MyInt2 position) const;
    int32_t SplitBorder(Edge edge, MyInt2 from, MyInt2 to);

    void AddEdge(int32_t from, int32_t to);
    int32_t CollectCrossed(int32_t from, int32_t to, Edge& border);
    void Uncross(MyInt2 from, MyInt2 to);
    Edge FindEdge(VertexPair pair) const;
    bool IsFlippable(Edge edge) const;
    void Flip(Edge edge);

    void Fill(std::span<const MyInt2> outline, bool isBlocked);
    void ShortenEdges();

    void Set(int32_t triangle, const int32_t (&vertices)[3], const int32_t (&neighbours)[3]);
    void Relink(int32_t triangle, int32_t from, int32_t to);

    std::vector<Vertex> m_Vertices;
    std::vector<Triangle> m_Triangles;

    // Of the running SetBlocked.
    std::vector<int32_t> m_Outline;
    std::vector<VertexPair> m_Crossed;
    std::vector<int32_t> m_Changed; // triangles
    std::vector<int32_t> m_Stack;
    std::vector<bool> m_Seen;
};

} // namespace client
