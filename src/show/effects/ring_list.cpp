/*
 * Hands one operation on to the ring meshes gathered below a root. Collect comes first, as the
 * other methods do nothing on an empty list.
 */
#include "show/effects/ring_list.h"

#include "config/settings/global_config.h"

namespace client {

// Replaces the former list; rings added below the root afterwards need another Collect.
void RingList::Collect(const Node& root) {
    const auto rings = root.GetComponentsBelow<RingMesh>(true);
    m_Rings.assign(rings.begin(), rings.end());
}

template <typename F>
void RingList::ForEach(F use) {
    for (const Ref<RingMesh>& ring : m_Rings)
        if (ring)
            use(*ring);
}

// Switches the nodes of the rings, not the root they were collected from.
void RingList::SetActive(bool isActive) {
    ForEach([=](RingMesh& ring) { ring.GetNode()->SetActive(isActive); });
}

void RingList::Shrink() {
    ForEach([](RingMesh& ring) { ring.m_MinRadius = ring.m_MaxRadius = 0; });
}

void RingList::Smooth(float minRadius, float maxRadius) {
    ForEach([=](RingMesh& ring) {
        ring.Smooth(minRadius, maxRadius, GlobalConfig::RingMeshSmoothTime(),
                    GlobalConfig::RingMeshSmoothOutScale());
    });
}

void RingList::Shock() {
    ForEach([](RingMesh& ring) { ring.Shock(); });
}

void RingList::UnShock() {
    ForEach([](RingMesh& ring) { ring.UnShock(); });
}

} // namespace client
