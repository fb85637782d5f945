/*
 * Moves a panel's contents by touch, wheel, momentum or spring, centres children, and reuses a few
 * children for long lists. UIDragScrollView passes touches on its node to the view above, where
 * drags move the contents at once and leave a speed behind; LateUpdate then glides until it calls
 * Stop. The view's movements end in MoveRelative, which keeps node and clip region in step.
 * UICenterOnChild hooks into the end of a drag and replaces whatever glide or spring was begun,
 * while UIWrapContent follows the clip region and moves children that have fallen behind it.
 */
#include "ui/toolkit/ui_scroll_view.h"

#include "core/clock.h"
#include "ui/toolkit/ui_root.h"
#include "ui/toolkit/ui_touch_camera.h"

#include <algorithm>
#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(UIScrollView, m_Movement, m_Momentum, m_WheelDistance, m_IsRestricted, m_OnlyIfNeeded,
                        m_OnDragStarted, m_OnDragFinished, m_OnMomentumMove, m_OnStoppedMoving)
CLIENT_COMPONENT_METHODS(UIScrollView, ResetPosition, Stop)
CLIENT_COMPONENT_FIELDS(UIDragScrollView)
CLIENT_COMPONENT_FIELDS(UICenterOnChild, m_SpringStrength, m_OnCenter)
CLIENT_COMPONENT_METHODS(UICenterOnChild, Recenter)
CLIENT_COMPONENT_FIELDS(UIWrapContent, m_ItemSize, m_MinIndex, m_MaxIndex)

namespace {

constexpr float STANDSTILL = 4;      // units per second
// Used as an exponent in Glide: after one second exp(-2.2), about 11 percent of the speed, is
// left.
constexpr float SLOWING = 2.2f;      // parts of the speed that are lost in a second, roughly
constexpr float OUTSIDE_PULL = 0.5f; // of a drag that leads out of the region

} // namespace

WidgetBounds UIScrollView::Bounds() const {
    WidgetBounds bounds;
    for (const Node* child : GetNode()->Children()) {
        WidgetBounds part = WidgetBounds::Of(child, GetNode());
        if (!part.IsEmpty() && child->IsActive()) {
            bounds.Add(part.low);
            bounds.Add(part.high);
        }
    }
    return bounds;
}

Vector2 UIScrollView::Allowed(Vector2 way) const {
    return {m_Movement == UIMovement::VERTICAL ? 0 : way.x, m_Movement == UIMovement::HORIZONTAL ? 0 : way.y};
}

bool UIScrollView::ShouldMove() const {
    if (!m_OnlyIfNeeded || !Panel())
        return true;
    Vector2 content = Bounds().Size(), view = Panel()->ViewSize();
    // Allowed serves as a mask of ones and zeros here. Content of 500 by 900 in a view of 500 by
    // 750 may move vertically, but not if the movement is HORIZONTAL.
    return Allowed({1, 0}).x * (content.x - view.x) > 0 || Allowed({0, 1}).y * (content.y - view.y) > 0;
}

void UIScrollView::MoveRelative(Vector2 way) {
    UIPanel* panel = Panel();
    if (!panel || way == Vector2())
        return;
    GetNode()->SetLocalPosition(GetNode()->LocalPosition() + Vector3{way.x, way.y, 0});
    // The clip region is moved against the node by the same amount, so it stays in place on the
    // screen while the contents pass beneath it.
    panel->SetClipOffset(panel->ClipOffset() - way);
}

// Returns true if a correction was needed, whether it was made at once or left to a spring.
// OnDragEnd uses this to drop the momentum.
bool UIScrollView::RestrictWithinBounds(bool isInstant, bool isHorizontal, bool isVertical) {
    UIPanel* panel = Panel();
    WidgetBounds bounds = Bounds();
    if (!panel || bounds.IsEmpty())
        return false;
    Vector3 offset = panel->CalculateConstrainOffset(bounds.low, bounds.high);
    Vector2 way = Allowed({isHorizontal ? offset.x : 0, isVertical ? offset.y : 0});
    if (Length(way) < 0.1f)
        return false;
    if (isInstant)
        MoveRelative(way);
    else
        SpringTo(GetNode()->LocalPosition() + Vector3{way.x, way.y, 0});
    return true;
}

void UIScrollView::ResetPosition() {
    UIPanel* panel = Panel();
    WidgetBounds bounds = Bounds();
    if (!panel)
        return;
    Stop();
    // Moving by the clip offset itself brings that offset back to zero.
    if (bounds.IsEmpty()) // back to where it began, for what will come
        return MoveRelative(panel->ClipOffset());
    Vector4 region = panel->FinalClipRegion();
    Vector2 soft = panel->ClipSoftness();
    // Lines up the contents' left and upper edges with the region's, inside the soft border. With
    // the region's top at 300, a softness of 10 and contents reaching up to 200, they move up by
    // 90.
    MoveRelative(Allowed(
        {region.x - region.z / 2 + soft.x - bounds.low.x, region.y + region.w / 2 - soft.y - bounds.high.y}));
}

void UIScrollView::SpringTo(Vector3 localPosition, float strength) {
    m_IsSpringing = m_IsMoving = true;
    m_SpringTarget = localPosition;
    m_SpringStrength = strength;
    // Spring and momentum exclude each other, so starting a spring drops the speed.
    m_Speed = {};
}

void UIScrollView::Stop() {
    m_IsSpringing = m_IsMoving = false;
    m_Speed = {};
}

// ---- touches

void UIScrollView::OnPress(bool isPressed) {
    m_IsPressed = isPressed;
    if (isPressed) {
        // After a drag the correction is left to OnDragEnd; this branch serves a press that held a
        // glide outside the bounds without dragging.
        Stop(); // a finger holds what glides
    } else if (!m_IsDragging && m_IsRestricted) {
        RestrictWithinBounds(false);
    }
}

void UIScrollView::OnDragStart() {
    // If the contents fit, m_IsDragging stays false, and OnDrag and OnDragEnd then do nothing.
    if (!ShouldMove())
        return;
    m_IsDragging = true;
    m_LastDrag = Clock::Time();
    m_OnDragStarted();
}

void UIScrollView::OnDrag(Vector2 delta) {
    const Camera* camera = UITouchCamera::CurrentCamera();
    UIPanel* panel = Panel();
    if (!m_IsDragging || !camera || !panel)
        return;
    // Turns pixels into the node's units: an orthographic size of 1 on 1500 pixels with a scale of
    // 2 / 750 gives half a unit per pixel.
    float unit =
        2 * camera->m_OrthographicSize / camera->PixelArea().height / std::max(GetNode()->Scale().y, 1e-9f);
    Vector2 way = Allowed(delta * unit);
    WidgetBounds bounds = Bounds();
    if (m_IsRestricted && !bounds.IsEmpty()) {
        Vector3 offset = panel->CalculateConstrainOffset(bounds.low, bounds.high);
        // The offset points back inside, so opposite signs mean the drag leads further out. With
        // an offset of -30, a way of 10 counts as 5.
        way = {way.x * (offset.x * way.x < 0 ? OUTSIDE_PULL : 1),
               way.y * (offset.y * way.y < 0 ? OUTSIDE_PULL : 1)};
    }
    MoveRelative(way);
    // Several drags within one frame would give almost no time between them and a huge speed, so
    // at least the frame's time counts. The speed moves 60 percent towards each new measure, which
    // evens out jerks.
    float seconds = std::max(Clock::Time() - std::exchange(m_LastDrag, Clock::Time()), Clock::DeltaTime());
    if (seconds > 0)
        m_Speed = Lerp(m_Speed, way / seconds, 0.6f);
}

void UIScrollView::OnDragEnd() {
    if (!std::exchange(m_IsDragging, false))
        return;
    if (Clock::Time() - m_LastDrag > 0.1f || m_Momentum <= 0)
        m_Speed = {}; // it rested before it was lifted
    m_Speed = m_Speed * m_Momentum;
    // Set even without speed, so that Glide still runs once and reports the standstill.
    m_IsMoving = true;
    if (m_IsRestricted && RestrictWithinBounds(false))
        m_Speed = {};
    // Called last, so that a listener such as UICenterOnChild::Recenter can put its own spring in
    // place of the one begun above.
    m_OnDragFinished();
}

void UIScrollView::OnScroll(float lines) {
    if (!ShouldMove())
        return;
    Stop();
    bool isFlat = m_Movement == UIMovement::HORIZONTAL;
    MoveRelative(isFlat ? Vector2{lines * m_WheelDistance, 0} : Vector2{0, -lines * m_WheelDistance});
    // The wheel corrects at once and leaves no spring behind.
    if (m_IsRestricted)
        RestrictWithinBounds(true);
}

// ---- gliding

void UIScrollView::LateUpdate() {
    if (m_IsMoving && !m_IsPressed)
        Glide(Clock::DeltaTime());
}

void UIScrollView::Glide(float seconds) {
    if (m_IsSpringing) {
        Vector3 left = m_SpringTarget - GetNode()->LocalPosition();
        // The exponential makes the pace nearly independent of the frame rate: strength 10 over
        // 0.02 seconds covers about 18 percent of what is left. Below half a unit the rest is done
        // in one step.
        float part = std::min(1 - std::exp(-m_SpringStrength * seconds), 1.0f);
        bool isThere = Length(left) < 0.5f;
        MoveRelative(Vector2{left.x, left.y} * (isThere ? 1 : part));
        if (!isThere)
            return;
        m_IsSpringing = false;
    } else if (Length(m_Speed) > STANDSTILL) {
        MoveRelative(m_Speed * seconds);
        m_Speed = m_Speed * std::exp(-SLOWING * seconds);
        m_OnMomentumMove();
        // Once outside, this calls SpringTo, which clears the speed, and the next frame takes the
        // spring branch.
        if (m_IsRestricted)
            RestrictWithinBounds(false); // from there on it springs
        return;
    }
    // Stopping comes before the callbacks, so a movement they start is not cancelled.
    Stop();
    m_OnStoppedMoving();
}

// ---- what lies within

template <typename F>
static void Pass(const Node* node, F tell) {
    if (auto view = node->GetComponentAbove<UIScrollView>())
        tell(*view);
}

void UIDragScrollView::OnPress(bool isPressed) {
    Pass(GetNode(), [=](UIScrollView& view) { view.OnPress(isPressed); });
}
void UIDragScrollView::OnDragStart() {
    Pass(GetNode(), [](UIScrollView& view) { view.OnDragStart(); });
}
void UIDragScrollView::OnDrag(Vector2 delta) {
    Pass(GetNode(), [=](UIScrollView& view) { view.OnDrag(delta); });
}
void UIDragScrollView::OnDragEnd() {
    Pass(GetNode(), [](UIScrollView& view) { view.OnDragEnd(); });
}
void UIDragScrollView::OnScroll(float lines) {
    Pass(GetNode(), [=](UIScrollView& view) { view.OnScroll(lines); });
}

void UICenterOnChild::Start() {
    if (UIScrollView* view = ScrollView())
        view->m_OnDragFinished.Add(MyAction<>::Of<&UICenterOnChild::Recenter>(this));
}

void UICenterOnChild::Recenter() {
    UIScrollView* view = ScrollView();
    if (!view || !view->Panel())
        return;
    std::array<Vector3, 4> corners = view->Panel()->WorldCorners();
    // Corners 0 and 2 lie opposite each other, so their mean is the panel's middle.
    Vector3 middle = (corners[0] + corners[2]) / 2;
    Node* nearest = nullptr;
    for (Node* child : GetNode()->Children()) {
        if (child->IsActive() &&
            (!nearest || Distance(child->Position(), middle) < Distance(nearest->Position(), middle)))
            nearest = child;
    }
    if (nearest)
        CenterOn(nearest, middle);
}

void UICenterOnChild::CenterOn(Node* target) {
    UIScrollView* view = ScrollView();
    if (!view || !view->Panel() || !target)
        return;
    std::array<Vector3, 4> corners = view->Panel()->WorldCorners();
    CenterOn(target, (corners[0] + corners[2]) / 2);
}

// Expects a view and a target; both callers check them first.
void UICenterOnChild::CenterOn(Node* target, Vector3 panelCenter) {
    UIScrollView* view = ScrollView();
    Matrix4 toView = view->GetNode()->WorldToLocal();
    // Both points are taken into the view's space, so their difference is how far the view has to
    // move to bring the target to the middle.
    Vector3 way = toView.Point(panelCenter) - toView.Point(target->Position());
    way = {view->m_Movement == UIMovement::VERTICAL ? 0 : way.x,
           view->m_Movement == UIMovement::HORIZONTAL ? 0 : way.y, 0};
    m_Centered = target;
    view->SpringTo(view->GetNode()->LocalPosition() + way, m_SpringStrength);
    m_OnCenter();
}

// ---- long lists

bool UIWrapContent::IsFlat() const {
    auto view = GetNode()->GetComponentAbove<UIScrollView>();
    return view && view->m_Movement == UIMovement::HORIZONTAL;
}

int32_t UIWrapContent::IndexOf(const Node* child) const {
    Vector3 place = child->LocalPosition();
    // The index is read back from the position and not stored: with a size of 100, a child at y
    // -300 has index 3. Moving children by other means therefore changes what they stand for.
    return int32_t(std::lround((IsFlat() ? place.x : -place.y) / float(m_ItemSize)));
}

void UIWrapContent::Place(Node* child, int32_t index) {
    float way = float(index) * float(m_ItemSize);
    child->SetLocalPosition(IsFlat() ? Vector3{way, 0, 0} : Vector3{0, -way, 0});
    // The child is switched on before the callback fills it.
    child->SetActive(IsEntry(index));
    if (m_OnInitializeItem && IsEntry(index))
        m_OnInitializeItem(child, index);
}

void UIWrapContent::Start() {
    SortBasedOnScrollMovement();
}

void UIWrapContent::SortBasedOnScrollMovement() {
    // A minimum above the maximum means a list without limits, which starts at 0.
    int32_t index = m_MinIndex > m_MaxIndex ? 0 : m_MinIndex;
    // Goes through a copy, since the callback run by Place may change the children.
    for (Node* child : std::vector<Node*>(GetNode()->Children()))
        Place(child, index++);
}

void UIWrapContent::LateUpdate() {
    auto panel = GetNode()->GetComponentAbove<UIPanel>();
    const std::vector<Node*> children = GetNode()->Children();
    if (!panel || children.empty() || m_ItemSize <= 0)
        return;
    Vector4 region = panel->FinalClipRegion();
    // The region's middle is given in the panel's space and goes through world space into this
    // node's, where the children's positions are counted.
    Vector3 center =
        GetNode()->WorldToLocal().Point(panel->GetNode()->LocalToWorld().Point({region.x, region.y, 0}));
    auto count = int32_t(children.size());
    float middle = (IsFlat() ? center.x : -center.y) / float(m_ItemSize);
    // Children move by whole multiples of their count, so no two land on the same index. With five
    // children and a middle of 7.2, index 1 gets round(6.2 / 5) = 1 turn and becomes 6; together
    // they show 5 to 9.
    for (Node* child : children) {
        int32_t index = IndexOf(child);
        // The one among all that this child could show which lies nearest to the region's middle.
        float turns = std::round((middle - float(index)) / float(count));
        // The limits are rounded inwards to whole turns. With a maximum of 7, index 4 gets floor(3
        // / 5) = 0 turns and stays, so the same five children show 3 to 7.
        if (m_MinIndex <= m_MaxIndex)
            turns = std::min(std::max(turns, std::ceil(float(m_MinIndex - index) / float(count))),
                             std::floor(float(m_MaxIndex - index) / float(count)));
        int32_t best = index + count * int32_t(turns);
        // Place runs only for a changed index, so the callback isn't repeated for children that
        // stay.
        if (best != index && IsEntry(best))
            Place(child, best);
    }
}

} // namespace client
