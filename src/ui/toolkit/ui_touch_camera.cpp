/*
 * Turns each frame's touches into calls on the TouchReceiver components of a node: press, drag,
 * click and selection. Update hands the touches one by one to Handle, which keeps an entry for
 * each finger that is down, and NodeAt picks the node under a new finger by a ray through the
 * screen point. That node stays with its finger until the lift or a rest, so drags go to it
 * wherever the finger is. A receiver may switch this camera off or make it rest, so the entries
 * are changed before Tell calls out. Selection and current touch are shared by all cameras.
 */
#include "ui/toolkit/ui_touch_camera.h"

#include "core/clock.h"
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

constexpr float DOUBLE_TAP = 0.5f; // seconds from the first one's end

// How far a finger may tremble before that is a drag: a sixteenth of an inch, or so many pixels.
float DragThreshold() {
    // At 320 dpi this gives 20 pixels; below 96 dpi the 6 pixels take over.
    return std::max(Screen::Dpi() / 16, 6.0f);
}

// Where it meets the node's plane at that height, relative to the node; none when it runs along it.
std::optional<Vector3> Meet(const Node& node, const Ray& ray, float height) {
    // In the node's own space the plane is simply z = height, whatever the node's turn or scale.
    // With the origin at z = -10, a way of z = 2 and height 0 the factor is 5. A way almost
    // without z would divide by nearly zero, hence the check.
    Matrix4 toLocal = node.WorldToLocal();
    Vector3 origin = toLocal.Point(ray.origin), way = toLocal.Direction(ray.direction);
    if (std::abs(way.z) < 1e-9f)
        return std::nullopt;
    return origin + way * ((height - origin.z) / way.z);
}

// Whether the collider lies behind that point of the screen; `hit` is where.
bool IsHit(const BoxCollider& collider, const Ray& ray, Vector3& hit) {
    // The box counts as a flat rectangle at its center's z; its depth plays no part. The edges
    // belong to it, and `hit` is in the world, as IsVisible wants it.
    std::optional<Vector3> point = Meet(*collider.GetNode(), ray, collider.m_Center.z);
    if (!point)
        return false;
    hit = collider.GetNode()->LocalToWorld().Point(*point);
    return std::abs(point->x - collider.m_Center.x) <= collider.m_Size.x / 2 &&
           std::abs(point->y - collider.m_Center.y) <= collider.m_Size.y / 2;
}

// A list also hears of the fingers that press between its entries.
bool IsHit(const UIPanel& panel, const Ray& ray) {
    // Only a clipped panel with a switched-on receiver on its own node takes fingers; others leave
    // them to what lies below.
    if (panel.Clipping() == UIClipping::NONE ||
        std::ranges::none_of(panel.GetNode()->Components(), [](const Component* component) {
            return component->IsActiveAndEnabled() && dynamic_cast<const TouchReceiver*>(component);
        }))
        return false;
    std::optional<Vector3> point = Meet(*panel.GetNode(), ray, 0);
    return point && panel.IsVisible(panel.LocalToWorld().Point(*point));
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

bool IsStick(const Node* node) {
    return node != nullptr && std::ranges::any_of(node->Components(), [](const Component* component) {
               const auto receiver = dynamic_cast<const TouchReceiver*>(component);
               return receiver != nullptr && receiver->IsStick();
           });
}

} // namespace

Camera* UITouchCamera::CurrentCamera() {
    return Current() ? Current()->GetComponent<Camera>() : nullptr;
}

Node* UITouchCamera::NodeAt(Vector2 screenPoint) {
    const Camera* camera = CurrentCamera();
    if (!camera)
        return nullptr;
    Ray ray = camera->ScreenToRay(screenPoint);
    Node* best = nullptr;
    std::tuple<UIPanel::Place, int32_t, int32_t> bestPlace;
    auto offer = [&](Node* node, const UIPanel* panel, int32_t depth) {
        // Compared from left to right: the panel's place first, then the depth, then the node's
        // id, which settles ties the same way each time. A collider without a panel gets the
        // lowest place.
        std::tuple place(panel ? panel->PlaceAmongAll() : UIPanel::Place{INT32_MIN, 0, 0, 0}, depth,
                         node->Id());
        if (!best || place > bestPlace) {
            best = node;
            bestPlace = place;
        }
    };
    // One bit per layer: a mask of 32 shows layer 5 alone.
    auto isShown = [&](const Node* node) { return camera->m_CullingMask >> node->Layer() & 1; };
    for (const Collider* each : Collider::Active()) {
        auto collider = dynamic_cast<const BoxCollider*>(each);
        Node* node = each->GetNode();
        Vector3 hit;
        if (!collider || !isShown(node) || !IsHit(*collider, ray, hit))
            continue;
        // What the panel clips away can't be touched, though its collider reaches there.
        auto panel = node->GetComponentAbove<UIPanel>();
        if (!panel || panel->IsVisible(hit))
            offer(node, panel, DepthOf(node));
    }
    for (const UIPanel* panel : UIPanel::All()) {
        // With the least depth, the panel loses to a collider of its own that is hit at the same
        // point.
        if (isShown(panel->GetNode()) && IsHit(*panel, ray))
            offer(panel->GetNode(), panel, INT32_MIN);
    }
    return best;
}

void UITouchCamera::Rest(float seconds) {
    if (UITouchCamera* camera = Current()) {
        // The later end wins, so a short rest asked for during a long one doesn't cut it off.
        camera->m_RestEnd = std::max(camera->m_RestEnd, Clock::Time() + seconds);
        camera->LetGo();
    }
}

void UITouchCamera::RestFromDoubleTap(float seconds) {
    if (UITouchCamera* camera = Current()) {
        camera->m_DoubleTapEnd = std::max(camera->m_DoubleTapEnd, Clock::Time() + seconds);
        camera->LetGo();
    }
}

void UITouchCamera::LetGo() {
    // Each entry stays, but without a node: the finger's later moves and its lift then reach
    // nobody, and no click follows. The size is read anew each round because OnDisable empties the
    // list.
    for (size_t i = 0; i < m_Fingers.size(); ++i) // who hears of it may switch this camera off
        Tell(std::exchange(m_Fingers[i].pressed, nullptr),
             [](TouchReceiver& receiver) { receiver.OnPress(false); });
}

bool UITouchCamera::IsResting() {
    return Current() && Clock::Time() < std::max(Current()->m_RestEnd, Current()->m_DoubleTapEnd);
}

bool UITouchCamera::HasJustTapped() {
    return Current() && Current()->m_LastTapTime >= 0 &&
           Clock::Time() - Current()->m_LastTapTime <= DOUBLE_TAP;
}

bool UITouchCamera::IsSecondTap(Vector2 place) const {
    const float near = float(Screen::Height()) / 9; // the width of the least button
    // All three must hold: the rest still runs, the last lift was at most half a second ago, and
    // this place is close to it. On a screen 1080 pixels high, close means less than 120 pixels.
    return Clock::Time() < m_DoubleTapEnd && HasJustTapped() && Length(place - m_LastTap) < near;
}

void UITouchCamera::Select(Node* node) {
    // The new selection is in place before anyone is told, so a receiver that asks for Selected()
    // in OnSelect gets the new node.
    Ref<Node> before = std::exchange(s_Selected, node);
    if (before == node)
        return;
    Tell(before, [](TouchReceiver& receiver) { receiver.OnSelect(false); });
    Tell(node, [](TouchReceiver& receiver) { receiver.OnSelect(true); });
}

void UITouchCamera::Tell(Node* node, const std::function<void(TouchReceiver&)>& tell) {
    if (!node)
        return;
    // A copy, since a receiver may add or remove components while it is told. Each is checked
    // again just before its turn, and one that throws doesn't keep the rest from hearing.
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
    if (Current() != this)
        return;
    Tell(s_Selected, [](TouchReceiver& receiver) { receiver.OnType(); });
    for (const Touch& touch : std::vector<Touch>(Input::Touches())) {
        s_CurrentTouch = touch;
        Handle(touch);
    }
    s_CurrentTouch.reset();
    if (float lines = Input::ScrollDelta(); lines != 0)
        Tell(NodeAt(Input::MousePosition()), [=](TouchReceiver& receiver) { receiver.OnScroll(lines); });
}

bool UITouchCamera::IsTaken(const Node* node) const {
    // A stick belongs to one finger; a second one on it presses nothing. Other nodes may be
    // pressed by several fingers at once.
    return IsStick(node) && std::ranges::find(m_Fingers, node, &Finger::pressed) != m_Fingers.end();
}

void UITouchCamera::Handle(const Touch& touch) {
    auto finger = std::ranges::find(m_Fingers, touch.fingerId, &Finger::id);
    if (touch.phase == TouchPhase::BEGAN) {
        if (finger != m_Fingers.end())
            m_Fingers.erase(finger);
        const bool isIgnored = Clock::Time() < m_RestEnd || IsSecondTap(touch.position);
        Node* pressed = isIgnored ? nullptr : NodeAt(touch.position);
        if (IsTaken(pressed))
            pressed = nullptr;
        // Entered before anyone is told, so that a Rest called from OnSelect or OnPress finds this
        // finger too.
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
    // Noted before the calls below, so a receiver that asks for a rest from double taps in OnClick
    // has this very lift as the first tap.
    m_LastTap = touch.position;
    m_LastTapTime = Clock::Time();
    Tell(lifted.pressed, [](TouchReceiver& receiver) { receiver.OnPress(false); });
    // A click needs a finger that never became a drag, a touch that wasn't canceled, and the
    // pressed node still on top where the finger lifts.
    if (lifted.isDragging)
        Tell(lifted.pressed, [](TouchReceiver& receiver) { receiver.OnDragEnd(); });
    else if (touch.phase == TouchPhase::ENDED && lifted.pressed && NodeAt(touch.position) == lifted.pressed)
        Tell(lifted.pressed, [](TouchReceiver& receiver) { receiver.OnClick(); });
}

void UITouchCamera::Move(Finger& finger, const Touch& touch) {
    Vector2 delta = touch.deltaPosition;
    finger.way += delta;
    // Held here because OnDragStart may lead to the finger's entry being cleared or dropped before
    // OnDrag is told.
    Ref<Node> pressed = finger.pressed;
    if (!finger.isDragging) {
        if (Length(finger.way) < DragThreshold() && !IsStick(pressed))
            return;
        finger.isDragging = true;
        // With a threshold of 20 pixels, moves of 12 and then 10 the same way begin the drag with
        // 22. A stick has no threshold and drags from the first move.
        delta = finger.way; // nothing of the way is lost
        Tell(pressed, [](TouchReceiver& receiver) { receiver.OnDragStart(); });
    }
    Tell(pressed, [=](TouchReceiver& receiver) { receiver.OnDrag(delta); });
}

void UITouchCamera::OnDisable() {
    // Out of the list first, so that the next camera is already the current one when receivers are
    // told. They see a canceled touch with the finger's id, but no position.
    std::erase(s_Enabled, this);
    for (const Finger& finger : std::exchange(m_Fingers, {})) {
        s_CurrentTouch = {finger.id, TouchPhase::CANCELED, {}, {}};
        Tell(finger.pressed, [](TouchReceiver& receiver) { receiver.OnPress(false); });
    }
    s_CurrentTouch.reset();
}

} // namespace client
