#pragma once

#include "core/enum_members.h"
#include "engine/scene/node.h"

namespace client {

CLIENT_ENUM(LightType, DIRECTIONAL, POINT);

// Shines along its node's forward axis, or from its place to all sides.
class Light : public Component {
    CLIENT_COMPONENT(Light, Component)
public:
    LightType m_Type = LightType::DIRECTIONAL;
    Color m_Color{1, 1, 1, 1};
    float m_Intensity = 1;
    float m_Range = 10; // of a point light
    // A fire at night throws shadows, too, as if it burned so far above its place: low ones would have no
    // end. While a camera sees such a point light, the one from afar throws none. 0: it doesn't.
    float m_ShadowHeight = 0;

    void OnEnable() override;
    void OnDisable() override;
};

// Daylight reaches only the circle around its node: all else lies in another light. The one enabled last
// counts, for cameras that show its layer.
class DaylightCircle : public Component {
    CLIENT_COMPONENT(DaylightCircle, Component)
public:
    float m_Radius = 10;
    float m_Edge = 0.05f;       // how wide it fades
    Color m_Beyond{1, 1, 1, 1}; // what daylight is multiplied by outside, as the eye sees it

    void OnEnable() override;
    void OnDisable() override;
};

// The light from everywhere, and the fog. The one enabled last counts; without any there is a grey light and
// no fog.
class Environment : public Component {
    CLIENT_COMPONENT(Environment, Component)
public:
    static Environment* Active();

    Color m_SkyLight{0.5f, 0.55f, 0.62f, 1};    // falls on what faces up
    Color m_GroundLight{0.32f, 0.3f, 0.28f, 1}; // on what faces down
    bool m_HasFog = false;
    Color m_FogColor{0.5f, 0.5f, 0.5f, 1};
    float m_FogStart = 0; // how far ahead of the camera it begins
    float m_FogEnd = 300; // and hides everything

    void OnEnable() override;
    void OnDisable() override;
};

} // namespace client
