#pragma once

#include "engine/render/renderer.h"

#include <deque>

namespace client {

// Base of the bands through a row of points that turn their flat side to the camera.
class Ribbon : public Renderer {
    CLIENT_COMPONENT(Ribbon, Renderer)
public:
    virtual ~Ribbon() = 0;

    float m_StartWidth = 1, m_EndWidth = 1;
    Color m_StartColor{1, 1, 1, 1}, m_EndColor{1, 1, 1, 1};

    // None with fewer than two points.
    const MeshPtr& CurrentMesh() override { return m_Points.size() < 2 ? s_NoMesh : m_Mesh; }
    const Matrix4& MeshPlace() const override { return s_World; }
    void FaceCamera(const Node& camera) override;

protected:
    Bounds FindWorldBounds(const Mesh& mesh) override;
    // The list to fill, in the world and from the start on; ShowPoints follows.
    std::vector<Vector3>& NewPoints() {
        m_Points.clear();
        return m_Points;
    }
    void ShowPoints();

private:
    std::vector<Vector3> m_Points;
    MeshPtr m_Mesh;
    static inline const MeshPtr s_NoMesh;
    static inline const Matrix4 s_World;
};

// A line between points that others set.
class LineRenderer : public Ribbon {
    CLIENT_COMPONENT(LineRenderer, Ribbon)
public:
    std::vector<Vector3> m_Positions;
    bool m_IsInWorld = true; // else relative to the node

    void SetPosition(int32_t index, const Vector3& position); // adds points up to it
    void LateUpdate() override;
};

// What its node leaves behind when it moves.
class TrailRenderer : public Ribbon {
    CLIENT_COMPONENT(TrailRenderer, Ribbon)
public:
    float m_Time = 1; // seconds until a place is forgotten
    float m_MinVertexDistance = 0.1f;

    void Clear() { m_Places.clear(); }
    void OnDisable() override;
    void LateUpdate() override;

private:
    struct Place {
        Vector3 position;
        float time;
    };
    std::deque<Place> m_Places; // the newest first
};

} // namespace client
