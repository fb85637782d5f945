/*
 * Answers a screen capture at once with an empty image.
 */
#include "app/platform/platform.h"

#include "engine/render/image.h"

namespace client {

void Platform::CaptureScreen(const std::function<void(const Image&)>& use) {
    use(Image());
}

} // namespace client
