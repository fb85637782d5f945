/*
 * Turns its node about the vertical axis alone: a camera straight along +x gives 90 degrees plus
 * m_Turn.
 */
#include "show/effects/faces_viewer.h"

#include "show/shown_scene.h"

#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(FacesViewer, m_Turn)

void FacesViewer::LateUpdate() {
    const Vector3 way = ShownScene::Current().CameraPos - GetNode()->Position();
    GetNode()->SetEuler({0, std::atan2(way.x, way.z) * 180 / PI + m_Turn, 0});
}

} // namespace client
