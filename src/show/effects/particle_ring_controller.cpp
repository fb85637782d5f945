/*
 * Passes members that may change from frame to frame on to particles and nodes. The ring copies
 * its radius, angle and rate to a particle system, and the sector turns its angle and scale into
 * the pose of its node and side pieces. Both remember what they last applied, the ring for its
 * rate alone.
 */
#include "show/effects/particle_ring_controller.h"

#include "engine/effects/particle_system.h"
#include "show/effects/effect_instances.h"

#include <utility>

namespace client {

CLIENT_COMPONENT_FIELDS(ParticleRingController, m_ParticleSystem, m_Scale, m_MinRadius, m_ParticleCount,
                        m_Angle)
CLIENT_COMPONENT_FIELDS(BuffEffectSector, m_Angle, m_Scale)

void ParticleRingController::Update() {
    if (!m_ParticleSystem)
        return;
    m_ParticleSystem->m_Radius = m_MinRadius * m_Scale;
    m_ParticleSystem->m_Angle = m_Angle;
    // The exchange stores the new count and returns the former one; m_LastCount starts at -1, so
    // the first update sets the rate.
    if (std::exchange(m_LastCount, m_ParticleCount) != m_ParticleCount) // a value that is made anew allocates
        m_ParticleSystem->m_Rate = ParticleValue{m_ParticleCount};
}

void BuffEffectSector::LateUpdate() {
    if (m_Angle == m_LastAngle && m_Scale == m_LastScale)
        return;
    m_LastAngle = m_Angle;
    m_LastScale = m_Scale;
    SetAngle(m_Angle, m_Scale);
}

void BuffEffectSector::SetAngle(float angle, float scale) {
    constexpr float CLOSED = 40; // degrees that the middle covers by itself
    GetNode()->SetLocalScale({scale, 1, scale});
    // An angle of 100 leaves (100 - 40) / 2 = 30 degrees for each side: left turns to -30, right
    // to 30.
    const float opening = (angle - CLOSED) * 0.5f;
    if (opening <= 0)
        return;
    const auto open = [&](const char* side, float turn) {
        if (Node* wing = GetNode()->Find(side)) {
            const Vector3 euler = wing->LocalEuler();
            wing->SetLocalEuler({euler.x, turn, euler.z});
        }
    };
    open("left", -opening);
    open("right", opening);
}

void BuffEffectSector::SetColor(const Color& color) {
    for (const MaterialPtr& material : EffectInstances::OwnMaterials(GetNode()))
        if (material->HasProperty("_TintColor"))
            material->SetColor("_TintColor", {color.r, color.g, color.b, 0.5f});
}

} // namespace client
