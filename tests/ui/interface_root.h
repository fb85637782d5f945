#pragma once

#include "engine/render/camera.h"
#include "ui/toolkit/ui_root.h"

namespace client {

// An interface 240 units high, and the camera that shows it.
struct InterfaceRoot {
    Node* Root = Node::Create("Interface");
    Camera* Eye;

    InterfaceRoot() {
        Root->AddComponent<UIRoot>()->m_ManualHeight = 240;
        Eye = Node::Create("Camera", Root)->AddComponent<Camera>();
        Eye->GetNode()->SetLocalPosition({0, 0, -500});
        Eye->m_IsOrthographic = true;
        Eye->m_OrthographicSize = 1;
        Eye->m_NearDistance = 0.1f;
    }
};

} // namespace client
