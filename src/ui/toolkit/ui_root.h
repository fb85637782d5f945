#pragma once

#include "engine/scene/node.h"

namespace client {

class Camera;

// Stands on the interface's top node and scales it so that the camera below sees a fixed number of units from
// the lower to the upper edge of the screen, whatever that has in pixels.
class UIRoot : public Component {
    CLIENT_COMPONENT(UIRoot, Component)
public:
    int32_t m_ManualHeight = 750;
    int32_t m_LeastWidth = 0; // narrower screens see more units from below to above instead

    int32_t ActiveHeight() const;
    float ActiveWidth() const;
    // Of the root above a node; without one, of the screen in pixels.
    static Vector2 ActiveSizeOf(const Node* node);

    void OnEnable() override { LateUpdate(); }
    void LateUpdate() override;

private:
    Ref<Camera> m_Camera;
};

} // namespace client
