#pragma once

#include "engine/effects/ring_mesh.h"
#include "engine/scene/node.h"

#include <vector>

namespace client {

// Rings that do everything together: those of an effect, or of a model.
class RingList {
public:
    void Collect(const Node& root);
    void SetActive(bool isActive);
    void Shrink();                                 // to nothing, from which they will grow
    void Smooth(float minRadius, float maxRadius); // as the settings say
    void Shock();
    void UnShock();

    bool IsEmpty() const { return m_Rings.empty(); }
    RingMesh* First() const { return m_Rings.empty() ? nullptr : m_Rings[0].Get(); }

private:
    template <typename F>
    void ForEach(F use);

    std::vector<Ref<RingMesh>> m_Rings;
};

} // namespace client
