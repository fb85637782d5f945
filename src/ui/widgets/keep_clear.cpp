/*
 * Finds the shift that frees words from the marked parts of panels. Enabled parts enter a shared
 * list, and their bounds are measured once a frame for all callers. WayFrom first settles the way
 * up or down, then the way sideways for the words as already moved.
 */
#include "ui/widgets/keep_clear.h"

#include "core/clock.h"
#include "ui/toolkit/ui_root.h"
#include "ui/toolkit/ui_widget.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace client {

CLIENT_COMPONENT_FIELDS(KeepClear)

namespace {

struct Area {
    WidgetBounds bounds; // from the screen's middle
    bool isAtSide;
};

// Of all that show in this frame.
const std::vector<Area>& Areas(const std::vector<KeepClear*>& parts) {
    static std::vector<Area> s_Areas;
    static int32_t s_Frame = -1;
    // The exchange notes this frame and returns the one noted before; when they are equal the list
    // is already filled. A part that moves later in the frame counts from the next one.
    if (std::exchange(s_Frame, Clock::FrameCount()) == Clock::FrameCount())
        return s_Areas;
    s_Areas.clear();
    for (const KeepClear* part : parts) {
        const auto root = part->GetNode()->GetComponentAbove<UIRoot>();
        const auto* widget = part->GetNode()->GetComponent<UIWidget>();
        if (!root || (widget && widget->FinalAlpha() <= 0))
            continue;
        const WidgetBounds bounds = WidgetBounds::Of(part->GetNode(), root->GetNode());
        // At the side means more than a quarter of the width from the middle: beyond 320 of 1280.
        if (!bounds.IsEmpty())
            s_Areas.push_back({bounds, std::abs(bounds.Center().x) > root->ActiveWidth() / 4});
    }
    return s_Areas;
}

} // namespace

Vector2 KeepClear::WayFrom(WidgetBounds words) {
    float up = 0, down = 0;
    for (const auto& [area, isAtSide] : Areas(s_Active)) {
        if (isAtSide || !area.Overlaps(words))
            continue;
        // The largest push wins. An area reaching up to -200 lifts words that begin at -220 by 20.
        if (area.Center().y < 0)
            up = std::max(up, area.high.y - words.low.y);
        else
            down = std::max(down, words.high.y - area.low.y);
    }
    words.low.y += up - down;
    words.high.y += up - down;
    float right = 0, left = 0;
    for (const auto& [area, isAtSide] : Areas(s_Active)) {
        if (!isAtSide || words.low.y >= area.high.y || words.high.y <= area.low.y)
            continue;
        if (area.Center().x < 0)
            right = std::max(right, area.high.x - words.low.x);
        else
            left = std::max(left, words.high.x - area.low.x);
    }
    // Pushes from opposite sides are set off against each other.
    return {right - left, up - down};
}

} // namespace client
