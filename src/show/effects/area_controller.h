#pragma once

#include "engine/scene/node.h"

namespace client {

class RingMesh;

// Draws on the ground where the mist and the sun's light begin, and lets another light fall beyond. The
// battle's scene brings the rings.
class AreaController : public Component {
    CLIENT_COMPONENT(AreaController, Component)
public:
    void Init(); // finds the rings and hides them until there is something to tell
    void RefreshUnsafeArea(const Vector3& centerPos, float minRadius);
    void RefreshUnsafeAreaMinRadius(float minRadius);
    void RefreshSunshineArea(const Vector3& centerPos, float maxRadius);

private:
    Ref<RingMesh> m_UnsafeAreaMesh;    // right outside the safe circle
    Ref<RingMesh> m_UnsafeAreaMeshMax; // and all beyond
    Ref<RingMesh> m_SunshineAreaMesh;
};

} // namespace client
