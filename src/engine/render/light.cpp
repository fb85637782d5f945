/*
 * Signs lights, daylight circles and environments up with SceneRenderer when they are enabled and
 * takes them off again when they are disabled. No list is kept here: Environment::Active passes
 * the question on to SceneRenderer.
 */
#include "engine/render/light.h"

#include "engine/render/scene_renderer.h"

namespace client {

CLIENT_COMPONENT_FIELDS(Light, m_Type, m_Color, m_Intensity, m_Range, m_ShadowHeight)
CLIENT_COMPONENT_FIELDS(DaylightCircle, m_Radius, m_Edge, m_Beyond)
CLIENT_COMPONENT_FIELDS(Environment, m_SkyLight, m_GroundLight, m_HasFog, m_FogColor, m_FogStart, m_FogEnd)

void Light::OnEnable() {
    SceneRenderer::Add(this);
}
void Light::OnDisable() {
    SceneRenderer::Remove(this);
}

void DaylightCircle::OnEnable() {
    SceneRenderer::Add(this);
}
void DaylightCircle::OnDisable() {
    SceneRenderer::Remove(this);
}

void Environment::OnEnable() {
    SceneRenderer::Add(this);
}
void Environment::OnDisable() {
    SceneRenderer::Remove(this);
}

Environment* Environment::Active() {
    return SceneRenderer::ActiveEnvironment();
}

} // namespace client
