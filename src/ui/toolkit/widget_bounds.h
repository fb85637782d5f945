#pragma once

#include "engine/math/vector.h"

namespace client {

class Node;

// The smallest upright rectangle around widgets.
struct WidgetBounds {
    // Of the node's own widget and all that show below it, in the space of another node.
    static WidgetBounds Of(const Node* content, const Node* relativeTo);

    Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};

    bool IsEmpty() const { return high.x < low.x; }
    Vector2 Size() const { return IsEmpty() ? Vector2() : high - low; }
    Vector2 Center() const { return IsEmpty() ? Vector2() : (low + high) / 2; }
    void Add(Vector2 point);
    bool Overlaps(const WidgetBounds& other) const {
        return low.x <= other.high.x && other.low.x <= high.x && low.y <= other.high.y &&
               other.low.y <= high.y;
    }
};

} // namespace client
