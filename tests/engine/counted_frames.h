#pragma once

#include "engine/counting_driver.h"
#include "engine/engine.h"
#include "engine/platform/screen.h"
#include "engine/render/scene_renderer.h"
#include "engine/scene/node_tree.h"
#include "engine/source_assets.h"

namespace client {

// Frames as on a screen of 1280 by 720 pixels, up to what the graphics driver is told.
class CountedFrames : public Display {
public:
    CountedFrames() {
        AssetSource::Set(&m_Assets);
        Screen::SetSize(1280, 720);
        Engine::SetDisplay(this);
    }
    ~CountedFrames() override {
        NodeTree::Clear();
        Engine::SetDisplay(nullptr);
        AssetSource::Set(nullptr);
    }
    void ReadInput() override {}
    void Draw() override { SceneRenderer::DrawFrame(&m_Device); }

private:
    SourceAssets m_Assets;
    GraphicsDevice m_Device{&CountingDriver::Load};
};

} // namespace client
