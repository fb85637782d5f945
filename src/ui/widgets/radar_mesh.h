#pragma once

#include "engine/render/renderer.h"

namespace client {

// A chart of five values, from the middle out to each corner.
class RadarMesh : public Component {
    CLIENT_COMPONENT(RadarMesh, Component)
public:
    float m_Scale = 1;
    Color m_RadarColor{58 / 255.0f, 127 / 255.0f, 253 / 255.0f, 1};

    // The first stands for the middle and is not used. Corners without a value are full.
    void SetValueInfo(const std::vector<float>& valueList);

    void Start() override { DrawVertices(); }
    void Update() override;

private:
    void DrawVertices();

    std::vector<float> m_ValueList;
    std::vector<Vector3> m_Vertices; // before scaling
    MeshPtr m_Mesh;
    float m_ShownScale = 0;
};

} // namespace client
