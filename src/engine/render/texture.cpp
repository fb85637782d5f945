/*
 * Tracks which rows of a texture the graphics device has yet to fetch, and packs many pictures
 * into one square atlas. Edit marks the rows and hands out the pixels, and the device later takes
 * the marked span, which empties it. PackImages works on copies: it sorts them by height, looks
 * for places until one attempt succeeds, and only then draws. Until that drawing loop is through,
 * the rectangles hold pixels; it turns them into parts of the atlas.
 */
#include "engine/render/texture.h"

#include <algorithm>
#include <cstring>
#include <numeric>

namespace client {

// Keeps one span that covers all marks: rows 5 to 8 and then 10 to 12 become 5 to 12. An empty
// span is replaced, since widening it from 0 would take in every row below.
void Texture::MarkChanged(int32_t begin, int32_t end) {
    if (m_Changed.begin == m_Changed.end)
        m_Changed = {begin, end};
    else
        m_Changed = {std::min(m_Changed.begin, begin), std::max(m_Changed.end, end)};
}

Texture2D::Texture2D(Image image, bool hasMipmaps, PixelFormat format)
    : Texture(image.width, image.height, format, hasMipmaps), m_Image(std::move(image)) {}

Image& Texture2D::Edit() {
    // The rows are marked before the caller writes. Who keeps the reference past the next
    // TakeChangedRows must call Edit again for later changes to be noticed.
    MarkChanged(0, Height());
    return m_Image;
}

namespace {

// `left` and `bottom` are the picture's own corner, so the caller leaves `border` pixels free on
// every side. Clamping the row fills the border above and below, corners included: with height 4
// and border 2, the rows read are 0, 0, 0, 1, 2, 3, 3, 3.
void DrawWithBorder(Image& atlas, const Image& picture, int32_t left, int32_t bottom, int32_t border) {
    for (int32_t y = -border; y < picture.height + border; ++y) {
        int32_t row = std::clamp(y, 0, picture.height - 1);
        std::memcpy(atlas.Pixel(left, bottom + y), picture.Pixel(0, row), size_t(picture.width) * 4);
        for (int32_t x = 1; x <= border; ++x) {
            std::memcpy(atlas.Pixel(left - x, bottom + y), picture.Pixel(0, row), 4);
            std::memcpy(atlas.Pixel(left + picture.width - 1 + x, bottom + y),
                        picture.Pixel(picture.width - 1, row), 4);
        }
    }
}

// Rows of pictures from the tallest on, each row as high as its first picture. False when they don't fit.
bool PlaceInRows(const std::vector<Image>& images, const std::vector<size_t>& order, int32_t size,
                 int32_t border, std::vector<AtlasRect>& rects) {
    int32_t x = 0, y = 0, rowHeight = 0;
    for (size_t i : order) {
        const Image& image = images[i];
        int32_t width = image.width + 2 * border, height = image.height + 2 * border;
        // With size 64, border 2 and pictures 28 wide, each takes 32, so the third begins a new
        // row. That row starts above the tallest of the last one.
        if (x + width > size) {
            x = 0;
            y += std::exchange(rowHeight, 0);
        }
        // The width is tested again because a picture wider than the whole atlas doesn't fit at
        // the start of a row either. Rectangles already written are overwritten by the next
        // attempt.
        if (x + width > size || y + height > size)
            return false;
        rects[i] = {float(x + border), float(y + border), float(image.width), float(image.height)};
        x += width;
        rowHeight = std::max(rowHeight, height);
    }
    return true;
}

Image Halved(const Image& image) {
    Image half(std::max(image.width / 2, 1), std::max(image.height / 2, 1));
    for (int32_t y = 0; y < half.height; ++y) {
        for (int32_t x = 0; x < half.width; ++x) {
            // A side of one pixel can't be halved, so its only pixel is read twice. An odd side
            // loses its last column or row: 5 becomes 2, made of the first 4.
            int32_t x1 = std::min(x * 2 + 1, image.width - 1), y1 = std::min(y * 2 + 1, image.height - 1);
            for (int32_t c = 0; c < 4; ++c) {
                int32_t sum = image.Pixel(x * 2, y * 2)[c] + image.Pixel(x1, y * 2)[c] +
                              image.Pixel(x * 2, y1)[c] + image.Pixel(x1, y1)[c];
                // Adding 2 rounds to the nearest: 10, 11, 11 and 11 give 45 / 4 = 11 instead of
                // 10.
                half.Pixel(x, y)[c] = uint8_t((sum + 2) / 4);
            }
        }
    }
    return half;
}

} // namespace

Image PackImages(const std::vector<const Image*>& images, int32_t size, int32_t largestSize, int32_t border,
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
    // Only the indices are sorted, so that `rects` keeps the order of `images`. Halving keeps
    // taller pictures no lower than the others, so the order holds for later attempts too.
    std::ranges::stable_sort(order, std::greater(), [&](size_t i) { return parts[i].height; });

    rects.resize(parts.size());
    while (!PlaceInRows(parts, order, size, border, rects)) {
        // From 512 with a largest size of 2048, it tries 1024 and 2048, and then halves all
        // pictures before each further attempt, not just the one that was too big.
        if (size * 2 <= largestSize)
            size *= 2;
        else
            std::ranges::transform(parts, parts.begin(), Halved);
    }

    Image atlas(size, size);
    for (size_t i = 0; i < parts.size(); ++i) {
        AtlasRect& rect = rects[i];
        DrawWithBorder(atlas, parts[i], int32_t(rect.x), int32_t(rect.y), border);
        float scale = 1.0f / size;
        rect = {rect.x * scale, rect.y * scale, rect.width * scale, rect.height * scale};
    }
    return atlas;
}

} // namespace client
