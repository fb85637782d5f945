#pragma once

#include "engine/render/camera.h"

namespace client {

// The cameras of the scene that is played, as who runs it knows them. Without a host, and where it has none,
// there are none.
class SceneCameras {
public:
    virtual ~SceneCameras() = default;
    virtual Camera* MainCamera() = 0;
    virtual Node* MainCameraTransform() = 0; // of the camera that the player's moves drive

    // The host must outlive its use; none takes it away.
    static void SetHost(SceneCameras* host) { s_Host = host; }
    static SceneCameras* Host() { return s_Host; }

private:
    static inline SceneCameras* s_Host = nullptr;
};

} // namespace client
