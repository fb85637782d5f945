/*
 * Writes the part of the world that a clipped panel shows into "_Area" of the materials below it,
 * over and over while enabled. Start checks the panel and only then lets Clip work; calls that
 * come earlier do nothing. Subclasses choose through Wanted which clipping the panel must have,
 * and through Area how the four numbers describe the shape.
 */
#include "ui/widgets/area_clippers.h"

#include <stdexcept>

namespace client {

CLIENT_COMPONENT_FIELDS(AreaClipper)
CLIENT_COMPONENT_FIELDS(UICircleClipper, ratio)
CLIENT_COMPONENT_FIELDS(CustomUIClipper)

namespace {

constexpr float CLIP_INTERVAL = 0.5f; // seconds

}

void AreaClipper::Start() {
    auto panel = GetComponent<UIPanel>();
    if (!panel)
        throw std::invalid_argument("can not find the right panel on " + GetNode()->Path());
    // Throwing here leaves m_IsReady false, so the repeated calls stay idle.
    if (panel->Clipping() != Wanted())
        throw std::logic_error("Don't need to clip " + GetNode()->Path());
    m_IsReady = true;
    Clip();
}

void AreaClipper::OnEnable() {
    CallRepeating<&AreaClipper::Clip>(0, CLIP_INTERVAL);
}

void AreaClipper::Clip() {
    if (!m_IsReady)
        return;
    const auto panel = GetComponent<UIPanel>();
    const Vector4 region = panel->FinalClipRegion();
    const Vector3 centre = panel->LocalToWorld().Point({region.x, region.y, 0});
    const Vector3 scale = GetNode()->Scale();
    const Vector4 area =
        Area({centre.x, centre.y}, {panel->ViewSize().x * scale.x, panel->ViewSize().y * scale.y});
    for (Renderer* renderer : GetNode()->GetComponentsBelow<Renderer>(true)) {
        if (dynamic_cast<UIPanel*>(renderer)) // clips its widgets itself
            continue;
        for (const MaterialPtr& material : renderer->Materials()) {
            if (material && material->HasProperty("_Area"))
                material->SetVector("_Area", area);
        }
    }
}

Vector4 AreaClipper::Area(const Vector2& centre, const Vector2& size) const {
    // Left, bottom, right and top: a size of 4 by 2 around zero gives -2, -1, 2, 1.
    return {centre.x - size.x / 2, centre.y - size.y / 2, centre.x + size.x / 2, centre.y + size.y / 2};
}

Vector4 UICircleClipper::Area(const Vector2& centre, const Vector2& size) const {
    // Centre and radius, the latter from the shorter side: 200 by 100 with a ratio of 0.8 gives
    // 40.
    return {centre.x, centre.y, std::min(size.x, size.y) * 0.5f * ratio, 0};
}

} // namespace client
