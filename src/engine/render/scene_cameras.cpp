/*
 * Turns an offset into a level one in the world, as the main camera faces: looking along +z, (2,
 * 3) becomes (2, 0, 3).
 */
#include "engine/render/scene_cameras.h"

namespace client::Utils {

Vector3 GetSceneOffsetPosByUI(float offsetX, float offsetY) {
    Node* camera = SceneCameras::Host() ? SceneCameras::Host()->MainCameraTransform() : nullptr;
    if (!camera)
        return {};
    Vector3 forward = camera->Forward();
    forward.y = 0;
    forward = Normalized(forward);
    Vector3 right{forward.z, 0, -forward.x};
    return right * offsetX + forward * offsetY;
}

} // namespace client::Utils
