#pragma once

#include "engine/scene/node.h"
#include "ui/toolkit/widget_bounds.h"

#include <vector>

namespace client {

// Marks a part of a panel that words over the scene may neither cover nor lie under.
class KeepClear : public Component {
    CLIENT_COMPONENT(KeepClear, Component)
public:
    // How far words, seen from the screen's middle, must go to be clear of all that show: off to the middle
    // from what stands at the sides, above or below what stands elsewhere.
    static Vector2 WayFrom(WidgetBounds words);

    void OnEnable() override { s_Active.push_back(this); }
    void OnDisable() override { std::erase(s_Active, this); }

private:
    static inline std::vector<KeepClear*> s_Active;
};

} // namespace client
