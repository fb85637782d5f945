/*
 * Scales the particle systems and trails below a node by multiplying their current values. Collect
 * notes them once, together with the node's own scale; Apply then multiplies by the step from the
 * scale in force to the wanted one.
 */
#include "engine/effects/particle_scaler.h"

#include "engine/effects/particle_system.h"
#include "engine/effects/ribbon.h"

namespace client {

CLIENT_COMPONENT_FIELDS(ParticleScaler, m_ParticleScale, m_ParticleRatio, m_AlsoScaleObject,
                        m_AutoUpdateScale)
CLIENT_COMPONENT_METHODS(ParticleScaler, CheckAndApplyScale, Release)

void ParticleScaler::Collect() {
    if (std::exchange(m_HasCollected, true))
        return;
    for (ParticleSystem* system : GetNode()->GetComponentsBelow<ParticleSystem>(true))
        m_ParticleSystems.emplace_back(system);
    for (TrailRenderer* trail : GetNode()->GetComponentsBelow<TrailRenderer>(true))
        m_Trails.emplace_back(trail);
    // Has to be read before Apply changes it, as Release returns to this value.
    m_StartScale = GetNode()->LocalScale();
}

void ParticleScaler::Update() {
    if (m_AutoUpdateScale)
        CheckAndApplyScale();
}

void ParticleScaler::CheckAndApplyScale() {
    float scale = m_ParticleScale * m_ParticleRatio;
    // Zero and negative scales are ignored, so m_PrevScale, which starts at 1, stays positive and
    // can be divided by.
    if (scale > 0 && scale != m_PrevScale)
        Apply(scale);
}

void ParticleScaler::Apply(float scale) {
    Collect(); // its owner may ask while the node is still hidden
    if (m_AlsoScaleObject)
        GetNode()->SetLocalScale(ONES * scale);
    // The values already carry m_PrevScale. Going from 2 to 3 multiplies by 1.5, so a start size
    // of 2, which is 4 at scale 2, becomes 6.
    float factor = scale / m_PrevScale;
    for (const Ref<ParticleSystem>& system : m_ParticleSystems) {
        // Particles that move with the node already grow with it.
        if (!system || (m_AlsoScaleObject && !system->m_IsInWorld))
            continue;
        for (ParticleValue* value : {&system->m_StartSize, &system->m_StartSpeed, &system->m_GravityModifier})
            value->Multiply(factor);
    }
    for (const Ref<TrailRenderer>& trail : m_Trails) {
        if (trail) {
            trail->m_StartWidth *= factor;
            trail->m_EndWidth *= factor;
        }
    }
    m_PrevScale = scale;
}

void ParticleScaler::Release() {
    if (m_HasCollected)
        GetNode()->SetLocalScale(m_StartScale);
}

} // namespace client
