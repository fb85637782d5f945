#include "hud/scene_beside.h"

#include "show/camera/camera_controller.h"
#include "show/scene/scene_show_manager.h"
#include "ui/toolkit/ui_root.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(SceneBeside, m_Width, m_Room)

void SceneBeside::LateUpdate() {
    const float half = UIRoot::ActiveSizeOf(GetNode()).x / 2;
    const float aside = m_Room > 0 ? 1 - (m_Width + m_Room) / half : -m_Width / 2 / half;
    if (CameraController* camera = SceneShowManager::Instance().GetCameraController())
        camera->SetAside(std::min(aside, 0.0f));
}

void SceneBeside::OnDisable() {
    if (CameraController* camera = SceneShowManager::Instance().GetCameraController())
        camera->SetAside(0);
}

} // namespace client
