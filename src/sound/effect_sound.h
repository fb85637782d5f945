#pragma once

#include "engine/scene/node.h"

namespace client {

// Lets an effect or a panel be heard: plays a sound of the table Sounds each time that its node is shown. In
// a template: [EffectSound] m_SoundId = 401
class EffectSound : public Component {
    CLIENT_COMPONENT(EffectSound, Component)
public:
    int32_t m_SoundId = -1;
    bool m_HasPlace = true; // the farther its node, the quieter; a panel has none

    void OnEnable() override { m_IsDue = true; }
    void LateUpdate() override; // by then the effect stands in its place

private:
    bool m_IsDue = false;
};

} // namespace client
