#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace client {

// A picture in memory: red, green, blue and alpha bytes, the bottom row first, as textures and screens count.
struct Image {
    int32_t width = 0, height = 0;
    std::vector<uint8_t> pixels;

    Image() = default;
    Image(int32_t imageWidth, int32_t imageHeight)
        : width(imageWidth), height(imageHeight), pixels(size_t(imageWidth) * imageHeight * 4) {}

    uint8_t* Pixel(int32_t x, int32_t y) { return &pixels[(size_t(y) * width + x) * 4]; }
    const uint8_t* Pixel(int32_t x, int32_t y) const { return &pixels[(size_t(y) * width + x) * 4]; }

    // Beyond what any device can draw; a damaged header must not ask for all memory.
    static constexpr int32_t LARGEST = 16384;

    // Reads the bytes of a PNG or JPEG file, or the first picture of a GIF file. Throws std::runtime_error
    // naming the picture, also for one with more pixels than `largest` each way, before it takes memory.
    static Image Decode(std::string_view bytes, std::string_view name, int32_t largest = LARGEST);
    Image Halved() const; // each pixel from four, which makes edges smooth
    static bool IsGif(std::string_view bytes) { return bytes.starts_with("GIF8"); }
    std::string EncodePng() const;
};

} // namespace client
