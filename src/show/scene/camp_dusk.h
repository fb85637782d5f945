#pragma once

#include "engine/render/light.h"

namespace client {

// While the player's own camp burns, day turns to dusk, and the fire lights the scene. So it does after his
// victory.
class CampDusk : public Component {
    CLIENT_COMPONENT(CampDusk, Component)
public:
    Ref<Light> m_Sun;
    Color m_SunColor, m_SkyLight, m_GroundLight; // as they are at dusk
    float m_SunIntensity = 0;
    Ref<Light> m_Fire;
    float m_Seconds = 1.2f; // in which dusk falls

    void FallAround(const Node* fire) { m_VictoryFire = fire; } // for good

    void Start() override;
    void LateUpdate() override;

private:
    struct Daylight {
        Color sun, sky, ground;
        float intensity = 0;
    };
    const Node* BurningCamp() const; // none: the player has none
    void Show(float dusk);

    Ref<const Node> m_VictoryFire;
    Daylight m_Day;
    float m_FireIntensity = 0;
    float m_Dusk = 0; // from 0 to 1
};

} // namespace client
