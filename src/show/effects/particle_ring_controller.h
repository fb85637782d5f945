#pragma once

#include "engine/scene/node.h"

namespace client {

class ParticleSystem;

// Keeps a ring of particles as wide as its members say, which clips may change.
class ParticleRingController : public Component {
    CLIENT_COMPONENT(ParticleRingController, Component)
public:
    Ref<ParticleSystem> m_ParticleSystem;
    float m_Scale = 0.1f;
    float m_MinRadius = 100;
    float m_ParticleCount = 200; // a second
    float m_Angle = 8;           // degrees

    void Update() override;

private:
    float m_LastCount = -1;
};

// A sector on the ground, with two side pieces that open with its angle.
class BuffEffectSector : public Component {
    CLIENT_COMPONENT(BuffEffectSector, Component)
public:
    float m_Angle = 0; // degrees
    float m_Scale = 0;

    void LateUpdate() override;
    void SetAngle(float angle, float scale);
    void SetColor(const Color& color); // half clear, whatever its alpha

private:
    float m_LastAngle = 0, m_LastScale = 0;
};

} // namespace client
