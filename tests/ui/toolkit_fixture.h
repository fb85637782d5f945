#pragma once

#include "engine/input/input.h"
#include "engine/platform/window.h"
#include "engine/render_fixture.h"
#include "engine/scene/collider.h"
#include "engine/scene_fixture.h"
#include "ui/interface_root.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_panel.h"
#include "ui/toolkit/ui_picture.h"
#include "ui/toolkit/ui_touch_camera.h"

namespace client {

// An interface of 320 by 240 units on a screen of 640 by 480 pixels, with a panel. Frames take a tenth of a
// second.
class ToolkitTest : public SceneTest {
protected:
    ToolkitTest() {
        AssetSource::Set(&m_Assets);
        Engine::SetDisplay(&m_Display);
        Input::Reset();
        Screen::SetSize(640, 480);
        const InterfaceRoot interface;
        m_Root = interface.Root;
        interface.Eye->GetNode()->AddComponent<UITouchCamera>();
        m_Panel = Node::Create("Panel", m_Root)->AddComponent<UIPanel>();
    }
    ~ToolkitTest() override {
        NodeTree::Clear();
        Engine::SetDisplay(nullptr);
        AssetSource::Set(nullptr);
    }

    template <typename T>
    T* Add(const char* name, Vector2 place, Vector2 size, Node* parent = nullptr) {
        Node* node = Node::Create(name, parent ? parent : m_Panel->GetNode());
        node->SetLocalPosition({place.x, place.y, 0});
        auto widget = node->AddComponent<T>();
        widget->SetWidth(int32_t(size.x));
        widget->SetHeight(int32_t(size.y));
        auto collider = node->AddComponent<BoxCollider>();
        collider->m_Size = {size.x, size.y, 0};
        return widget;
    }

    // A finger at a place in the interface's units; each call is a frame.
    void Touch(TouchPhase phase, Vector2 place, int64_t finger = 1) {
        Input::OnTouch(finger, phase, {320 + place.x * 2, 240 + place.y * 2});
        Engine::RunFrame();
    }
    void Tap(Vector2 place) {
        Touch(TouchPhase::BEGAN, place);
        Touch(TouchPhase::ENDED, place);
    }

    SourceAssets m_Assets;
    HeadlessDisplay m_Display;
    Node* m_Root;
    UIPanel* m_Panel;
};

} // namespace client
