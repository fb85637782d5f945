/*
 * Keeps a rectangle of the interface ready for the panel above it to draw. When switched on, a
 * widget finds that panel and the nearest widget between them, and signs up with the panel.
 * Setters merely mark it as changed; Refresh then does the work, filling the shape anew and
 * finding the place in the panel, and returns whether either differs. Refresh needs a panel, since
 * the place is reckoned from the panel's node.
 */
#include "ui/toolkit/ui_widget.h"

#include "engine/scene/collider.h"
#include "ui/toolkit/ui_panel.h"

namespace client {

CLIENT_COMPONENT_FIELDS(UIWidget, m_Width, m_Height, m_Depth, m_Color, m_Pivot, m_AutoResizeBoxCollider)

Vector2 PartOf(UISide side) {
    // The order must stay that of the enum: TOP is number 3 and gives (0.5, 1).
    constexpr Vector2 PARTS[] = {{0, 0},    {0, 0.5f}, {0, 1},    {0.5f, 1},   {1, 1},
                                 {1, 0.5f}, {1, 0},    {0.5f, 0}, {0.5f, 0.5f}}; // by UISide
    return PARTS[int32_t(side)];
}

// ---- shapes

void WidgetShape::Clear() {
    corners.clear();
    uvs.clear();
    colors.clear();
}

void WidgetShape::AddCorner(Vector2 corner, Vector2 uv, Color color) {
    corners.push_back(corner);
    uvs.push_back(uv);
    colors.push_back(color);
}

void WidgetShape::AddRectangle(Vector2 low, Vector2 high, const AtlasRect& rect, Color color) {
    AddCorner(low, {rect.x, rect.y}, color);
    AddCorner({low.x, high.y}, {rect.x, rect.y + rect.height}, color);
    AddCorner(high, {rect.x + rect.width, rect.y + rect.height}, color);
    AddCorner({high.x, low.y}, {rect.x + rect.width, rect.y}, color);
}

// ---- the tree

void UIWidget::OnEnable() {
    m_Panel = GetNode()->GetComponentAbove<UIPanel>();
    m_ParentWidget = nullptr;
    // The search ends at the panel's node, so a widget of an outer panel never becomes the parent
    // and its alpha isn't counted here.
    for (Node* node = GetNode()->Parent(); node && m_Panel && node->IsBelow(m_Panel->GetNode());
         node = node->Parent()) {
        if ((m_ParentWidget = node->GetComponent<UIWidget>()))
            break;
    }
    m_IsChanged = true;
    if (m_Panel)
        m_Panel->Add(this);
}

void UIWidget::OnDisable() {
    if (m_Panel)
        m_Panel->Remove(this);
    m_Panel = nullptr;
    m_DrawCall = -1;
}

void UIWidget::OnParentChanged() {
    if (!IsActiveAndEnabled())
        return;
    OnDisable();
    UIWidget::OnEnable();
}

void UIWidget::SetDepth(int32_t depth) {
    // Depth changes only the order of drawing, so the shape needn't be filled again.
    if (std::exchange(m_Depth, depth) != depth && m_Panel)
        m_Panel->MarkOrderChanged();
}

UIPanel* UIWidget::Panel() const {
    return m_Panel;
}

const UIDrawCall* UIWidget::DrawCall() const {
    return m_Panel ? m_Panel->DrawCall(m_DrawCall) : nullptr;
}

// ---- place and size

Vector2 UIWidget::LowCorner() const {
    // With 200 by 50 units and the pivot TOP_LEFT, the low corner is (0, -50) and the high one
    // (200, 0).
    Vector2 part = PartOf(m_Pivot);
    return {-part.x * float(m_Width), -part.y * float(m_Height)};
}
Vector2 UIWidget::HighCorner() const {
    return LowCorner() + Vector2{float(m_Width), float(m_Height)};
}

std::array<Vector3, 4> UIWidget::WorldCorners() const {
    Vector2 low = LowCorner(), high = HighCorner();
    const Matrix4& place = GetNode()->LocalToWorld();
    return {place.Point({low.x, low.y, 0}), place.Point({low.x, high.y, 0}), place.Point({high.x, high.y, 0}),
            place.Point({high.x, low.y, 0})};
}

float UIWidget::FinalAlpha() const {
    const UIWidget* parent = m_ParentWidget;
    // The panel's alpha enters once, at the topmost widget: 0.5 within 0.5 on a panel of 1 gives
    // 0.25.
    return m_Color.a * (parent ? parent->FinalAlpha() : m_Panel ? m_Panel->FinalAlpha() : 1);
}

// From the local places alone: a panel that moves leaves this exactly as it was.
Matrix4 UIWidget::FindPlace() const {
    const Node* top = m_Panel->GetNode();
    const Node* node = GetNode();
    if (node == top)
        return Matrix4();
    Matrix4 place = node->LocalPlace();
    // Each node further up is multiplied from the left, and the panel's own place is left out.
    while ((node = node->Parent()) && node != top)
        place = AffineProduct(node->LocalPlace(), place);
    return place;
}

bool UIWidget::Refresh(float pixelsPerUnit) {
    bool isMoved = false;
    GetNode()->LocalToWorld(); // so that a move since then is counted
    if (std::exchange(m_MoveCount, GetNode()->MoveCount()) != m_MoveCount || m_IsChanged) {
        const Matrix4 place = FindPlace();
        isMoved = !(place == m_Place);
        m_Place = place;
    }
    float alpha = FinalAlpha();
    // IsOutdated stands first so that it is asked every time, even when the widget is already
    // marked.
    const bool isChanged = IsOutdated(pixelsPerUnit) || m_IsChanged || alpha != m_ShownAlpha;
    if (isChanged) {
        // Cleared before Fill: a size that Fill sets marks the widget again, and the next Refresh
        // takes it up.
        m_IsChanged = false;
        m_ShownAlpha = alpha;
        m_Shape.Clear();
        m_Look = {};
        if (alpha > 0)
            Fill(m_Shape, m_Look, {m_Color.r, m_Color.g, m_Color.b, alpha});
        // After Fill, which may change the size. For the 200 by 50 example the center becomes
        // (100, -25).
        auto collider = m_AutoResizeBoxCollider ? GetComponent<BoxCollider>() : nullptr;
        if (collider) {
            Vector2 middle = (LowCorner() + HighCorner()) / 2;
            collider->m_Center = {middle.x, middle.y, 0};
            collider->m_Size = {float(m_Width), float(m_Height), 0};
        }
    }
    return isChanged || isMoved;
}

} // namespace client
