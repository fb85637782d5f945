/*
 * Sets the camera's sideways shift every frame from the screen's current size, and takes it back
 * when disabled.
 */
#include "hud/scene_beside.h"

#include "show/camera/camera_controller.h"
#include "show/scene/scene_show_manager.h"
#include "ui/toolkit/ui_root.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(SceneBeside, m_Width, m_Room)

void SceneBeside::LateUpdate() {
    constexpr float HEIGHT = 720; // on higher screens the scene is larger, in units, and panels aren't
    const Vector2 size = UIRoot::ActiveSizeOf(GetNode());
    const float half = size.x / 2, room = m_Room * size.y / HEIGHT;
    // At 1280 x 720, width 600 and room 100 give 1 - 700 / 640, about -0.09. Above zero there is
    // space enough, and nothing shifts.
    const float aside = m_Room > 0 ? 1 - (m_Width + room) / half : -m_Width / 2 / half;
    if (CameraController* camera = SceneShowManager::Instance().GetCameraController())
        camera->SetAside(std::min(aside, 0.0f));
}

void SceneBeside::OnDisable() {
    if (CameraController* camera = SceneShowManager::Instance().GetCameraController())
        camera->SetAside(0);
}

} // namespace client
