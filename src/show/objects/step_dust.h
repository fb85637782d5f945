#pragma once

#include "engine/scene/node.h"

namespace client {

class ParticleSystem;

// Stands in a tribe's ring: its people raise dust while they run.
class StepDust : public Component {
    CLIENT_COMPONENT(StepDust, Component)
public:
    Ref<ParticleSystem> m_ParticleSystem;

    void Update() override;
};

} // namespace client
