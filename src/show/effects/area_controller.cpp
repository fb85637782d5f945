/*
 * Moves and resizes three ring meshes on the ground. Init finds them by name and has to run before
 * the Refresh methods, which place the rings around a centre and set their radii. A ring that
 * wasn't found stays null and is passed over.
 */
#include "show/effects/area_controller.h"

#include "config/settings/global_config.h"
#include "engine/effects/ring_mesh.h"
#include "engine/render/light.h"

namespace client {

CLIENT_COMPONENT_FIELDS(AreaController)

namespace {

RingMesh* TakeRing(std::string_view name) {
    Node* node = Node::FindActive(name);
    if (node == nullptr)
        return nullptr;
    auto* ring = node->GetComponent<RingMesh>();
    if (ring != nullptr)
        ring->SetIsUseOptimize(false); // it may be all around the view
    // Hidden after the search, which looks for active nodes.
    node->SetActive(false);
    return ring;
}

void SetRing(RingMesh* ring, float radius, float width, bool isShown) {
    if (ring == nullptr)
        return;
    ring->m_MinRadius = radius;
    ring->m_MaxRadius = radius + width;
    // The circle of daylight is optional, and its edge follows the inner radius of the ring.
    if (auto* daylight = ring->GetNode()->GetComponent<DaylightCircle>())
        daylight->m_Radius = radius;
    ring->GetNode()->SetActive(isShown);
}

void PlaceRing(RingMesh* ring, const Vector3& centerPos) {
    if (ring != nullptr)
        ring->GetNode()->SetPosition(centerPos + AXIS_Y * GlobalConfig::PoisonRingMeshHeight());
}

} // namespace

void AreaController::Init() {
    m_SunshineAreaMesh = TakeRing("SunRing");
    m_UnsafeAreaMesh = TakeRing("UnsafeRing");
    m_UnsafeAreaMeshMax = TakeRing("UnsafeRingMax");
}

void AreaController::RefreshUnsafeArea(const Vector3& centerPos, float minRadius) {
    PlaceRing(m_UnsafeAreaMesh, centerPos);
    PlaceRing(m_UnsafeAreaMeshMax, centerPos);
    RefreshUnsafeAreaMinRadius(minRadius);
}

void AreaController::RefreshUnsafeAreaMinRadius(float minRadius) {
    SetRing(m_UnsafeAreaMesh, minRadius, GlobalConfig::SafeRingWidth(), minRadius > 0);
    // Begins where the first ring ends: with a minRadius of 50 and a SafeRingWidth of 2, that one
    // covers 50 to 52 and this one starts at 52. At a radius of 0 the first is hidden and this one
    // stays.
    SetRing(m_UnsafeAreaMeshMax, minRadius + GlobalConfig::SafeRingWidth(), GlobalConfig::SafeRingWidthMax(),
            true);
}

void AreaController::RefreshSunshineArea(const Vector3& centerPos, float maxRadius) {
    PlaceRing(m_SunshineAreaMesh, centerPos);
    SetRing(m_SunshineAreaMesh, maxRadius, GlobalConfig::SunshineRingWidth(), maxRadius > 0);
}

} // namespace client
