#pragma once

#include "ui/toolkit/ui_picture.h"

namespace client {

// A ring, or from radius 0 a disc, in the colour of its sprite's middle.
class UIRing : public UISprite {
    CLIENT_COMPONENT(UIRing, UISprite)
public:
    float MinRadius() const { return m_MinRadius; }
    float MaxRadius() const { return m_MaxRadius; }
    void SetRadii(float minRadius, float maxRadius);

protected:
    void Fill(WidgetShape& shape, WidgetLook& look, Color color) override;

private:
    float m_MinRadius = 0, m_MaxRadius = 50; // in the interface's units
    int32_t m_Segments = 64;
};

} // namespace client
