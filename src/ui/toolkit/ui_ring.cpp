/*
 * Draws a ring as a closed chain of four-cornered pieces around the node's origin, with the radii
 * and not the widget's size deciding its extent.
 */
#include "ui/toolkit/ui_ring.h"

#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(UIRing, m_MinRadius, m_MaxRadius, m_Segments)

void UIRing::SetRadii(float minRadius, float maxRadius) {
    Set(m_MinRadius, minRadius);
    Set(m_MaxRadius, maxRadius);
}

void UIRing::Fill(WidgetShape& shape, WidgetLook& look, Color color) {
    const Source source = FindSource();
    if (!source.texture || m_MaxRadius <= m_MinRadius || m_Segments < 3)
        return;
    look.texture = source.texture;
    // All corners share this one texture point, which gives the ring a single colour.
    const Vector2 uv{source.rect.x + source.rect.width / 2, source.rect.y + source.rect.height / 2};
    Vector2 last{0, 1};
    // Running up to m_Segments itself brings the last piece back to the top, where last began.
    for (int32_t i = 1; i <= m_Segments; ++i) {
        const float angle = 2 * PI * float(i) / float(m_Segments);
        const Vector2 next{std::sin(angle), std::cos(angle)};
        for (Vector2 corner :
             {last * m_MinRadius, last * m_MaxRadius, next * m_MaxRadius, next * m_MinRadius})
            shape.AddCorner(corner, uv, color);
        last = next;
    }
}

} // namespace client
