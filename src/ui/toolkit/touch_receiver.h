#pragma once

#include "core/math/float_types.h"

namespace client {

// What hears of touches: components of the node whose collider a finger pressed. Each finger belongs to what
// it pressed until it is lifted, wherever it moves. UITouchCamera::s_CurrentTouch is that finger.
class TouchReceiver {
public:
    virtual ~TouchReceiver() = default;
    virtual void OnPress(bool /*isPressed*/) {}
    // It hears of the slightest drag, and of one finger: others that come meanwhile touch nothing.
    virtual bool IsStick() const { return false; }
    virtual void OnClick() {} // lifted over it, without a drag
    virtual void OnDragStart() {}
    virtual void OnDrag(Vector2 /*delta*/) {} // in pixels
    virtual void OnDragEnd() {}
    virtual void OnScroll(float /*lines*/) {} // the mouse's wheel
    virtual void OnSelect(bool /*isSelected*/) {
    } // the one pressed last is selected, and what is typed is for it
    virtual void OnType() {} // it takes that before the frame's touches, which may select another one
};

} // namespace client
