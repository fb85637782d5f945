#pragma once

#include "engine/scene/component.h"

namespace client {

// A player's head within a frame.
class PlayerIcon : public Component {
    CLIENT_COMPONENT(PlayerIcon, Component)
public:
    // Shows the sprite `url` of the atlas, or the picture at that address. The frame is one of the frame
    // table.
    virtual void Init(bool useSprite, const std::string& url, int32_t bgId, bool fitTexture) = 0;
    // `scale` is the head's size within the frame.
    virtual void UpdateSize(int32_t width, int32_t height, bool fitTexture, float scale) = 0;
    virtual void UpdateDepth(int32_t depth) = 0;
    virtual void UpdateIconFrame(int32_t iconFrameIconId, bool forceChange) = 0;
};

} // namespace client
