/*
 * Finds the shadow plane's renderer and hands out its node's matrices; until Init has found a
 * plane, both are a plain Matrix4().
 */
#include "show/scene/shadow_manager.h"

#include "core/log_util.h"

namespace client {

void ShadowManager::Init() {
    Node* plane = Node::FindActive("TerrainColliderRoot/ShadowPlane");
    if (!plane) {
        LogUtil::WarningLog("Can not find TerrainColliderRoot/Land, shadow manager may not work properly.");
        return;
    }
    // A plane without a renderer gets one, as m_Renderer is the way to its node.
    m_Renderer = plane->GetComponentBelow<Renderer>();
    if (!m_Renderer)
        m_Renderer = plane->AddComponent<MeshRenderer>();
}

Matrix4 ShadowManager::World2Ground() const {
    return m_Renderer ? m_Renderer->GetNode()->WorldToLocal() : Matrix4();
}

Matrix4 ShadowManager::Ground2World() const {
    return m_Renderer ? m_Renderer->GetNode()->LocalToWorld() : Matrix4();
}

} // namespace client
