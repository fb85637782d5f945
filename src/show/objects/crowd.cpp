#include "show/objects/crowd.h"

#include "core/clock.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace client {

namespace {

constexpr float ROOM = 1.25f; // world units between two who aren't of one band
constexpr float MOST = 0.55f; // a weapon should still hit where one sees it

} // namespace

Crowd& Crowd::Instance() {
    static Crowd s_Instance;
    return s_Instance;
}

Vector3 Crowd::StepAside(int32_t tribeId, Vector3 place) {
    if (std::exchange(m_Frame, Clock::FrameCount()) != Clock::FrameCount()) {
        m_Last.swap(m_Now);
        m_Now.clear();
    }
    m_Now.push_back({tribeId, place.x, place.z});
    float x = 0, z = 0;
    for (const Place& other : m_Last) {
        const float dx = place.x - other.x, dz = place.z - other.z;
        const float square = dx * dx + dz * dz;
        if (square >= ROOM * ROOM || other.tribeId == tribeId)
            continue;
        const float distance = std::sqrt(square);
        // Each of the two makes half the way; who stands on the same spot leaves it by the tribes' ids.
        const float part = (ROOM - distance) / 2 / std::max(distance, 0.01f);
        x += distance > 0.01f ? dx * part : (tribeId < other.tribeId ? ROOM / 2 : -ROOM / 2);
        z += dz * part;
    }
    const float length = std::hypot(x, z);
    return length > MOST ? Vector3{x * MOST / length, 0, z * MOST / length} : Vector3{x, 0, z};
}

} // namespace client
