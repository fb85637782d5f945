#include "ui/toolkit/ui_touch_camera.h"

namespace client {

CLIENT_COMPONENT_FIELDS(UITouchCamera)

Camera* UITouchCamera::CurrentCamera() {
    return s_Current ? s_Current->GetComponent<Camera>() : nullptr;
}

} // namespace client
