#pragma once

#include "engine/render/gpu_resource.h"
#include "engine/render/image.h"
#include "engine/scene/asset.h"

#include <utility>

namespace client {

enum class PixelFormat : uint8_t {
    COLOR,  // red, green, blue and alpha as the eye sees them (sRGB)
    DATA,   // the same four bytes as plain numbers
    ALPHA,  // one byte; reads as white with that alpha
    TARGET, // drawn by the graphics device
    DEPTH,  // likewise, but holding only how far away things are
};

// What a shader can read by position. (0, 0) is the lower left corner, (1, 1) the upper right one.
class Texture : public Asset {
public:
    Texture(Texture&&) = delete;
    int32_t Width() const { return m_Width; }
    int32_t Height() const { return m_Height; }
    PixelFormat Format() const { return m_Format; }
    bool HasMipmaps() const { return m_HasMipmaps; }

    bool isRepeated = true; // beyond its edges; else the edge goes on
    bool isSmooth = true;   // between its pixels

    // For the graphics device: row after row, and the rows that changed since it last asked.
    virtual const uint8_t* Bytes() const { return nullptr; }
    struct Rows {
        int32_t begin = 0, end = 0;
    };
    Rows TakeChangedRows() const { return std::exchange(m_Changed, {}); }
    mutable GpuResourcePtr gpu;

protected:
    Texture(int32_t width, int32_t height, PixelFormat format, bool hasMipmaps)
        : m_Width(width), m_Height(height), m_Format(format), m_HasMipmaps(hasMipmaps) {}
    void MarkChanged(int32_t begin, int32_t end);

private:
    int32_t m_Width, m_Height;
    PixelFormat m_Format;
    bool m_HasMipmaps;
    mutable Rows m_Changed;
};

// A picture.
class Texture2D : public Texture {
public:
    explicit Texture2D(Image image, bool hasMipmaps = true, PixelFormat format = PixelFormat::COLOR);

    const Image& Pixels() const { return m_Image; }
    // What is changed shows from the next frame on. The size must stay.
    Image& Edit();
    const uint8_t* Bytes() const override { return m_Image.pixels.data(); }

private:
    Image m_Image;
};

// What a camera draws into instead of the screen.
class RenderTexture : public Texture {
public:
    RenderTexture(int32_t width, int32_t height, PixelFormat format = PixelFormat::TARGET)
        : Texture(width, height, format, false) {
        isRepeated = false;
        isSmooth = format == PixelFormat::TARGET;
    }
    bool isFlat = false; // for pictures made of pictures, which need neither a depth nor smooth edges
};

// Where a picture lies in an atlas, as parts of the atlas's width and height.
struct AtlasRect {
    float x = 0, y = 0, width = 0, height = 0;
};

// Places all pictures in one atlas, apart from each other and none turned, and answers where each lies. The
// atlas starts with the given size, doubles as long as they don't fit, and shrinks them only when they don't
// fit in `largestSize`. A none entry gets a white spot. Each picture's edge goes on for `border` pixels
// around it, or its neighbours would show where it is smoothed.
Image PackImages(const std::vector<const Image*>& images, int32_t size, int32_t largestSize, int32_t border,
                 std::vector<AtlasRect>& rects);

} // namespace client
