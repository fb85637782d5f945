#include "engine/render/texture.h"

#include <algorithm>
#include <cstring>
#include <numeric>

namespace client {

void Texture::MarkChanged(int32_t begin, int32_t end) {
    if (m_Changed.begin == m_Changed.end)
        m_Changed = {begin, end};
    else
        m_Changed = {std::min(m_Changed.begin, begin), std::max(m_Changed.end, end)};
}

Texture2D::Texture2D(Image image, bool hasMipmaps, PixelFormat format)
    : Texture(image.width, image.height, format, hasMipmaps), m_Image(std::move(image)) {}

Image& Texture2D::Edit() {
    MarkChanged(0, Height());
    return m_Image;
}

namespace {

// Rows of pictures from the tallest on, each row as high as its first picture. False when they don't fit.
bool PlaceInRows(const std::vector<Image>& images, const std::vector<size_t>& order, int32_t size,
                 std::vector<AtlasRect>& rects) {
    int32_t x = 0, y = 0, rowHeight = 0;
    for (size_t i : order) {
        const Image& image = images[i];
        if (x + image.width > size) {
            x = 0;
            y += std::exchange(rowHeight, 0);
        }
        if (x + image.width > size || y + image.height > size)
            return false;
        rects[i] = {float(x), float(y), float(image.width), float(image.height)};
        x += image.width;
        rowHeight = std::max(rowHeight, image.height);
    }
    return true;
}

Image Halved(const Image& image) {
    Image half(std::max(image.width / 2, 1), std::max(image.height / 2, 1));
    for (int32_t y = 0; y < half.height; ++y) {
        for (int32_t x = 0; x < half.width; ++x) {
            int32_t x1 = std::min(x * 2 + 1, image.width - 1), y1 = std::min(y * 2 + 1, image.height - 1);
            for (int32_t c = 0; c < 4; ++c) {
                int32_t sum = image.Pixel(x * 2, y * 2)[c] + image.Pixel(x1, y * 2)[c] +
                              image.Pixel(x * 2, y1)[c] + image.Pixel(x1, y1)[c];
                half.Pixel(x, y)[c] = uint8_t((sum + 2) / 4);
            }
        }
    }
    return half;
}

} // namespace

Image PackImages(const std::vector<const Image*>& images, int32_t size, int32_t largestSize,
                 std::vector<AtlasRect>& rects) {
    std::vector<Image> parts;
    for (const Image* image : images) {
        if (image) {
            parts.push_back(*image);
        } else {
            parts.emplace_back(4, 4);
            std::ranges::fill(parts.back().pixels, 255);
        }
    }
    std::vector<size_t> order(parts.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, std::greater(), [&](size_t i) { return parts[i].height; });

    rects.resize(parts.size());
    while (!PlaceInRows(parts, order, size, rects)) {
        if (size * 2 <= largestSize)
            size *= 2;
        else
            std::ranges::transform(parts, parts.begin(), Halved);
    }

    Image atlas(size, size);
    for (size_t i = 0; i < parts.size(); ++i) {
        AtlasRect& rect = rects[i];
        for (int32_t y = 0; y < parts[i].height; ++y)
            std::memcpy(atlas.Pixel(int32_t(rect.x), int32_t(rect.y) + y), parts[i].Pixel(0, y),
                        size_t(parts[i].width) * 4);
        float scale = 1.0f / size;
        rect = {rect.x * scale, rect.y * scale, rect.width * scale, rect.height * scale};
    }
    return atlas;
}

} // namespace client
