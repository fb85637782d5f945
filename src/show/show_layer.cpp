#include "show/show_layer.h"

namespace client {

void ShowLayer::Start() {
    HandleSceneActions();
    HandleObjectActions();
    HandleCameraActions();
    HandleEffectActions();
    HandleSoundActions();
}

} // namespace client
