/*
 * Turns the open triangles of a NavMesh into a Detour mesh of one tile and answers nearest-place,
 * line and path queries on it. The constructor shifts and scales the vertices to unsigned steps,
 * renumbers the triangles without the blocked ones and lets Detour build its data. Nearest and
 * FindPath take thousandths of a world unit and convert them to floats. Linecast expects a polygon
 * and points in world units, such as Nearest gives.
 */
#pragma once

#include "navigation/nav_mesh.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <memory>

namespace client {

// The peer: the usual library for such meshes, with the same triangles. It computes in floating point.
class DetourMesh {
public:
    explicit DetourMesh(const NavMesh& mesh) {
        // In Detour's input this marks an edge with no polygon beyond it.
        constexpr uint16_t NONE = 0xffff;
        const Triangulation& triangles = mesh.Triangles();
        const int32_t halfWidth = mesh.Ground().HalfWidth(), halfLength = mesh.Ground().HalfLength();
        std::vector<uint16_t> vertices, polygons, flags;
        std::vector<uint8_t> areas;
        for (const Triangulation::Vertex& vertex : triangles.Vertices()) {
            // Detour wants 16-bit steps from the tile's corner. On a map 400,000 wide, -200,000
            // becomes 0 and 200,000 becomes 40,000; a width of up to 655,359 fits. What is finer
            // than a step is cut off.
            vertices.push_back(static_cast<uint16_t>((vertex.position.x + halfWidth) / STEP));
            vertices.push_back(0);
            vertices.push_back(static_cast<uint16_t>((vertex.position.y + halfLength) / STEP));
        }
        std::vector<uint16_t> numbers(triangles.Triangles().size(), NONE);
        uint16_t count = 0;
        // Numbers the open triangles without gaps: if the second of three is blocked, they get 0,
        // NONE and 1. This has to be complete before the next loop, as a neighbour may come later
        // in the list.
        for (size_t i = 0; i < numbers.size(); ++i)
            numbers[i] = triangles.Triangles()[i].isBlocked ? NONE : count++;
        for (const Triangulation::Triangle& triangle : triangles.Triangles()) {
            if (triangle.isBlocked)
                continue;
            for (int32_t i : {0, 2, 1}) // clockwise
                polygons.push_back(static_cast<uint16_t>(triangle.vertices[i]));
            // Detour's edges join each corner to the next in the turned order: 0-2, 2-1, 1-0.
            // Neighbour i lies across the edge from corner i to the one after it, hence 2, 1, 0. A
            // blocked neighbour yields NONE too, so its edge becomes a wall.
            for (int32_t i : {2, 1, 0})
                polygons.push_back(triangle.neighbours[i] < 0 ? NONE : numbers[triangle.neighbours[i]]);
            // A polygon without flags would pass no filter, as Detour's default filter asks for at
            // least one shared bit.
            flags.push_back(1);
            areas.push_back(0);
        }

        dtNavMeshCreateParams params{};
        params.verts = vertices.data();
        params.vertCount = static_cast<int>(vertices.size() / 3);
        params.polys = polygons.data();
        params.polyFlags = flags.data();
        params.polyAreas = areas.data();
        params.polyCount = count;
        params.nvp = 3;
        // Has to match the shift of the vertices above, since Detour adds them to this corner:
        // 200,000 thousandths make -200.
        params.bmin[0] = -halfWidth * 0.001f;
        params.bmin[2] = -halfLength * 0.001f;
        params.bmax[0] = halfWidth * 0.001f;
        params.bmax[1] = 1;
        params.bmax[2] = halfLength * 0.001f;
        params.walkableHeight = 2;
        // Undoes the division by STEP: one step is 0.01 world units.
        params.cs = STEP * 0.001f;
        params.ch = 0.1f;
        params.buildBvTree = true;
        unsigned char* data = nullptr;
        int size = 0;
        // The checks stop at the first failure, and the query needs the mesh to be set up.
        // DT_TILE_FREE_DATA leaves freeing the data to the mesh; 4096 bounds the nodes of a
        // search.
        if (!dtCreateNavMeshData(&params, &data, &size) ||
            dtStatusFailed(m_Mesh->init(data, size, DT_TILE_FREE_DATA)) ||
            dtStatusFailed(m_Query->init(m_Mesh.get(), 4096)))
            throw std::runtime_error("the peer takes no such mesh");
    }

    // Searches a box reaching 2 units to each side and 4 up and down. The position's height is
    // ignored, as the mesh is flat. Returns 0 if no polygon is in reach.
    dtPolyRef Nearest(MyInt3 position, float* point) const {
        const float reach[3] = {2, 4, 2}, centre[3] = {position.x * 0.001f, 0, position.z * 0.001f};
        dtPolyRef nearest = 0;
        m_Query->findNearestPoly(centre, reach, &m_Filter, &nearest, point);
        return nearest;
    }

    bool Linecast(dtPolyRef node, const float* from, const float* to) const {
        float hit = 0, normal[3];
        dtPolyRef passed[256];
        int count = 0;
        m_Query->raycast(node, from, to, &m_Filter, &hit, normal, passed, &count, 256);
        // Detour sets hit to FLT_MAX if the line reaches its end, otherwise to the fraction passed
        // before the wall; so true means blocked.
        return hit <= 1;
    }

    int FindPath(MyInt3 start, MyInt3 end) const {
        float from[3], to[3], points[256 * 3];
        dtPolyRef first = Nearest(start, from), last = Nearest(end, to), passed[512];
        int count = 0, turns = 0;
        // First finds the polygons to pass, at most 512, then pulls a line tight through them. The
        // result counts its points, ends included, up to 256.
        m_Query->findPath(first, last, from, to, &m_Filter, passed, &count, 512);
        m_Query->findStraightPath(from, to, passed, count, points, nullptr, nullptr, &turns, 256);
        return turns;
    }

private:
    static constexpr int32_t STEP = 10; // thousandths

    // Declared before the query, which points to it, so that the query is destroyed first.
    std::unique_ptr<dtNavMesh, void (*)(dtNavMesh*)> m_Mesh{dtAllocNavMesh(), dtFreeNavMesh};
    std::unique_ptr<dtNavMeshQuery, void (*)(dtNavMeshQuery*)> m_Query{dtAllocNavMeshQuery(),
                                                                       dtFreeNavMeshQuery};
    dtQueryFilter m_Filter;
};

} // namespace client
