#pragma once

#include "ui/toolkit/ui_panel.h"

namespace client {

// Tells what isn't a widget, such as particles, where the clipped panel beside this shows: twice a second,
// since such things come and go.
class AreaClipper : public Component {
    CLIENT_COMPONENT(AreaClipper, Component)
public:
    void Clip(); // at once
    void Start() override;
    void OnEnable() override;
    void OnDisable() override { CancelAllCalls(); }

protected:
    virtual UIClipping Wanted() const { return UIClipping::SOFT_CLIP; }
    virtual Vector4 Area(const Vector2& centre, const Vector2& size) const; // in the world

private:
    bool m_IsReady = false;
};

class UICircleClipper : public AreaClipper {
    CLIENT_COMPONENT(UICircleClipper, AreaClipper)
public:
    float ratio = 1; // of the circle's radius

protected:
    UIClipping Wanted() const override { return UIClipping::TEXTURE_MASK; }
    Vector4 Area(const Vector2& centre, const Vector2& size) const override;
};

class CustomUIClipper : public AreaClipper {
    CLIENT_COMPONENT(CustomUIClipper, AreaClipper)
};

} // namespace client
