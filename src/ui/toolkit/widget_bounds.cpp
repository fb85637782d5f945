/*
 * Gathers the corners of the enabled widgets in a node's tree into one rectangle, measured in
 * another node's space.
 */
#include "ui/toolkit/widget_bounds.h"

#include "ui/toolkit/ui_widget.h"

namespace client {

void WidgetBounds::Add(Vector2 point) {
    // The bounds start inside out, so the first point sets both corners.
    low = {std::min(low.x, point.x), std::min(low.y, point.y)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y)};
}

WidgetBounds WidgetBounds::Of(const Node* content, const Node* relativeTo) {
    WidgetBounds bounds;
    Matrix4 toSpace = relativeTo->WorldToLocal();
    for (UIWidget* widget : content->GetComponentsBelow<UIWidget>()) {
        if (!widget->IsActiveAndEnabled())
            continue;
        // Brings the size up to date before the corners are read from it.
        widget->UpdateSize();
        for (const Vector3& corner : widget->WorldCorners()) {
            Vector3 point = toSpace.Point(corner);
            bounds.Add({point.x, point.y});
        }
    }
    return bounds;
}

} // namespace client
