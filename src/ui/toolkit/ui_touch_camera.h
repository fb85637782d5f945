#pragma once

#include "engine/input/input.h"
#include "engine/render/camera.h"

#include <optional>

namespace client {

// Stands beside the camera that shows the interface.
class UITouchCamera : public Component {
    CLIENT_COMPONENT(UITouchCamera, Component)
public:
    static Camera* CurrentCamera(); // none while no interface is shown

    // The touch that a widget is being told of, for the time of that call.
    static inline std::optional<Touch> s_CurrentTouch;

    void OnEnable() override { s_Current = this; }
    void OnDisable() override {
        if (s_Current == this)
            s_Current = nullptr;
    }

private:
    static inline Ref<UITouchCamera> s_Current;
};

} // namespace client
