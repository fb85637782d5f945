#pragma once

#include "engine/scene/node.h"

namespace client {

// Lets an effect be heard: plays a sound of the table Sounds where its node stands, each time that this is
// shown. In a template: [EffectSound] m_SoundId = 401
class EffectSound : public Component {
    CLIENT_COMPONENT(EffectSound, Component)
public:
    int32_t m_SoundId = -1;

    void OnEnable() override { m_IsDue = true; }
    void LateUpdate() override; // by then the effect stands in its place

private:
    bool m_IsDue = false;
};

} // namespace client
