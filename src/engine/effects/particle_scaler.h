#pragma once

#include "engine/scene/node.h"

namespace client {

class ParticleSystem;
class TrailRenderer;

// Makes all particles and trails of its node and of those below larger or smaller, with their speed and
// weight.
class ParticleScaler : public Component {
    CLIENT_COMPONENT(ParticleScaler, Component)
public:
    float m_ParticleScale = 1, m_ParticleRatio = 1; // both apply
    bool m_AlsoScaleObject = true;                  // the node itself, too
    bool m_AutoUpdateScale = false;                 // each frame

    void CheckAndApplyScale();
    const Vector3& StartScale() const { return m_StartScale; } // the node's own
    bool IsUsed() const { return m_IsUsed; }                   // it was hidden once
    void Release();                                            // gives the node its own scale back

    void Awake() override { Collect(); }
    void Start() override { CheckAndApplyScale(); }
    void Update() override;
    void OnDisable() override { m_IsUsed = true; }

private:
    void Collect();
    void Apply(float scale);

    bool m_HasCollected = false;
    std::vector<Ref<ParticleSystem>> m_ParticleSystems;
    std::vector<Ref<TrailRenderer>> m_Trails;
    float m_PrevScale = 1; // which is in force
    Vector3 m_StartScale = ONES;
    bool m_IsUsed = false;
};

} // namespace client
