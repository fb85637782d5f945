#include "ui/toolkit/ui_touch_camera.h"

#include "core/errors.h"
#include "core/log_util.h"
#include "engine/platform/screen.h"
#include "engine/scene/collider.h"
#include "ui/toolkit/touch_receiver.h"
#include "ui/toolkit/ui_panel.h"

#include <algorithm>
#include <tuple>

namespace client {

CLIENT_COMPONENT_FIELDS(UITouchCamera)

namespace {

// How far a finger may tremble before that is a drag: a sixteenth of an inch, or so many pixels.
float DragThreshold() {
    return std::max(Screen::Dpi() / 16, 6.0f);
}

// Whether the collider lies behind that point of the screen; `hit` is where.
bool IsHit(const BoxCollider& collider, const Ray& ray, Vector3& hit) {
    Matrix4 toLocal = collider.GetNode()->WorldToLocal();
    Vector3 origin = toLocal.Point(ray.origin), way = toLocal.Direction(ray.direction);
    if (std::abs(way.z) < 1e-9f)
        return false;
    Vector3 point = origin + way * ((collider.m_Center.z - origin.z) / way.z);
    hit = collider.GetNode()->LocalToWorld().Point(point);
    return std::abs(point.x - collider.m_Center.x) <= collider.m_Size.x / 2 &&
           std::abs(point.y - collider.m_Center.y) <= collider.m_Size.y / 2;
}

// A collider lies where its widget does, or below all widgets that stand under it. Without any it covers its
// panel.
int32_t DepthOf(const Node* node) {
    if (auto widget = node->GetComponent<UIWidget>())
        return widget->Depth();
    int32_t depth = INT32_MAX;
    for (const UIWidget* widget : node->GetComponentsBelow<UIWidget>())
        depth = std::min(depth, widget->Depth());
    return depth;
}

} // namespace

Camera* UITouchCamera::CurrentCamera() {
    return s_Current ? s_Current->GetComponent<Camera>() : nullptr;
}

Node* UITouchCamera::NodeAt(Vector2 screenPoint) {
    const Camera* camera = CurrentCamera();
    if (!camera)
        return nullptr;
    Ray ray = camera->ScreenToRay(screenPoint);
    Node* best = nullptr;
    std::tuple<int32_t, int32_t, int32_t, int32_t> bestPlace;
    for (const Collider* each : Collider::Active()) {
        auto collider = dynamic_cast<const BoxCollider*>(each);
        Node* node = each->GetNode();
        Vector3 hit;
        if (!collider || !(camera->m_CullingMask >> node->Layer() & 1) || !IsHit(*collider, ray, hit))
            continue;
        auto panel = node->GetComponentAbove<UIPanel>();
        if (panel && !panel->IsVisible(hit))
            continue;
        std::tuple place(panel ? panel->Depth() : INT32_MIN, panel ? panel->Id() : 0, DepthOf(node),
                         node->Id());
        if (!best || place > bestPlace) {
            best = node;
            bestPlace = place;
        }
    }
    return best;
}

bool UITouchCamera::IsTouched() {
    return s_Current && std::ranges::any_of(s_Current->m_Fingers,
                                            [](const Finger& finger) { return bool(finger.pressed); });
}

void UITouchCamera::Select(Node* node) {
    Ref<Node> before = std::exchange(s_Selected, node);
    if (before == node)
        return;
    Tell(before, [](TouchReceiver& receiver) { receiver.OnSelect(false); });
    Tell(node, [](TouchReceiver& receiver) { receiver.OnSelect(true); });
}

void UITouchCamera::Tell(Node* node, const std::function<void(TouchReceiver&)>& tell) {
    if (!node)
        return;
    std::vector<Ref<Component>> components(node->Components().begin(), node->Components().end());
    for (const Ref<Component>& component : components) {
        auto receiver = component && component->IsActiveAndEnabled()
                            ? dynamic_cast<TouchReceiver*>(component.Get())
                            : nullptr;
        if (!receiver)
            continue;
        try {
            tell(*receiver);
        } catch (...) {
            LogUtil::ErrorLog("A touch of \"{0}\" failed: {1}", node->Path(), CurrentErrorText());
        }
    }
}

void UITouchCamera::Update() {
    for (const Touch& touch : std::vector<Touch>(Input::Touches())) {
        s_CurrentTouch = touch;
        Handle(touch);
    }
    s_CurrentTouch.reset();
    if (float lines = Input::ScrollDelta(); lines != 0)
        Tell(NodeAt(Input::MousePosition()), [=](TouchReceiver& receiver) { receiver.OnScroll(lines); });
}

void UITouchCamera::Handle(const Touch& touch) {
    auto finger = std::ranges::find(m_Fingers, touch.fingerId, &Finger::id);
    if (touch.phase == TouchPhase::BEGAN) {
        if (finger != m_Fingers.end())
            m_Fingers.erase(finger);
        Node* pressed = NodeAt(touch.position);
        m_Fingers.push_back({touch.fingerId, pressed, {}});
        Select(pressed);
        return Tell(pressed, [](TouchReceiver& receiver) { receiver.OnPress(true); });
    }
    if (finger == m_Fingers.end())
        return;
    if (touch.deltaPosition != Vector2())
        Move(*finger, touch);
    if (touch.phase != TouchPhase::ENDED && touch.phase != TouchPhase::CANCELED)
        return;
    Finger lifted = *finger; // what hears of it may switch this camera off
    m_Fingers.erase(finger);
    Tell(lifted.pressed, [](TouchReceiver& receiver) { receiver.OnPress(false); });
    if (lifted.isDragging)
        Tell(lifted.pressed, [](TouchReceiver& receiver) { receiver.OnDragEnd(); });
    else if (touch.phase == TouchPhase::ENDED && lifted.pressed && NodeAt(touch.position) == lifted.pressed)
        Tell(lifted.pressed, [](TouchReceiver& receiver) { receiver.OnClick(); });
}

void UITouchCamera::Move(Finger& finger, const Touch& touch) {
    Vector2 delta = touch.deltaPosition;
    finger.way += delta;
    Ref<Node> pressed = finger.pressed;
    if (!finger.isDragging) {
        if (Length(finger.way) < DragThreshold())
            return;
        finger.isDragging = true;
        delta = finger.way; // nothing of the way is lost
        Tell(pressed, [](TouchReceiver& receiver) { receiver.OnDragStart(); });
    }
    Tell(pressed, [=](TouchReceiver& receiver) { receiver.OnDrag(delta); });
}

void UITouchCamera::OnDisable() {
    for (const Finger& finger : std::exchange(m_Fingers, {}))
        Tell(finger.pressed, [](TouchReceiver& receiver) { receiver.OnPress(false); });
    if (s_Current == this)
        s_Current = nullptr;
}

} // namespace client
