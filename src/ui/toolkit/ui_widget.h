#pragma once

#include "engine/scene/node.h"

namespace client {

// A rectangle of the interface, centred on its node. Higher depths are drawn over lower ones.
class UIWidget : public Component {
    CLIENT_COMPONENT(UIWidget, Component)
public:
    int32_t Width() const { return m_Width; }
    void SetWidth(int32_t width) { m_Width = width; }
    int32_t Height() const { return m_Height; }
    void SetHeight(int32_t height) { m_Height = height; }
    int32_t Depth() const { return m_Depth; }
    void SetDepth(int32_t depth) { m_Depth = depth; }

private:
    int32_t m_Width = 100, m_Height = 100; // in the interface's units
    int32_t m_Depth = 0;
};

// Shows a picture of an atlas.
class UISprite : public UIWidget {
    CLIENT_COMPONENT(UISprite, UIWidget)
};

// Shows a picture of its own.
class UITexture : public UIWidget {
    CLIENT_COMPONENT(UITexture, UIWidget)
};

} // namespace client
