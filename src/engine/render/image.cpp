#include "engine/render/image.h"

#include <memory>
#include <png.h>
#include <stdexcept>
#include <turbojpeg.h>

namespace client {

// Beyond what any device can draw; a damaged header must not ask for all memory.
static constexpr int32_t MAX_SIZE = 16384;

[[noreturn]] static void Fail(std::string_view name, const std::string& why) {
    throw std::runtime_error("Picture " + std::string(name) + ": " + why);
}

static Image MakeImage(int64_t width, int64_t height, std::string_view name) {
    if (width < 1 || height < 1 || width > MAX_SIZE || height > MAX_SIZE)
        Fail(name, "its size is " + std::to_string(width) + " by " + std::to_string(height));
    return Image(int32_t(width), int32_t(height));
}

static Image DecodePng(std::string_view bytes, std::string_view name) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, bytes.data(), bytes.size()))
        Fail(name, png.message);
    std::unique_ptr<png_image, decltype(&png_image_free)> guard(&png, &png_image_free);
    png.format = PNG_FORMAT_RGBA;
    Image image = MakeImage(png.width, png.height, name);
    // A negative row length turns the rows over.
    if (!png_image_finish_read(&png, nullptr, image.pixels.data(), -image.width * 4, nullptr))
        Fail(name, png.message);
    return image;
}

static Image DecodeJpeg(std::string_view bytes, std::string_view name) {
    std::unique_ptr<void, decltype(&tjDestroy)> decoder(tjInitDecompress(), &tjDestroy);
    auto data = reinterpret_cast<const unsigned char*>(bytes.data());
    int width, height, sampling, colours;
    if (tjDecompressHeader3(decoder.get(), data, bytes.size(), &width, &height, &sampling, &colours) != 0)
        Fail(name, tjGetErrorStr2(decoder.get()));
    Image image = MakeImage(width, height, name);
    if (tjDecompress2(decoder.get(), data, bytes.size(), image.pixels.data(), width, 0, height, TJPF_RGBA,
                      TJFLAG_BOTTOMUP) != 0)
        Fail(name, tjGetErrorStr2(decoder.get()));
    return image;
}

Image Image::Decode(std::string_view bytes, std::string_view name) {
    if (bytes.starts_with("\x89PNG"))
        return DecodePng(bytes, name);
    if (bytes.starts_with("\xFF\xD8"))
        return DecodeJpeg(bytes, name);
    Fail(name, "neither PNG nor JPEG");
}

std::string Image::EncodePng() const {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = width;
    png.height = height;
    png.format = PNG_FORMAT_RGBA;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::string bytes(size, 0);
    if (!png_image_write_to_memory(&png, bytes.data(), &size, 0, pixels.data(), -width * 4, nullptr))
        Fail("to write", png.message);
    bytes.resize(size);
    return bytes;
}

} // namespace client
