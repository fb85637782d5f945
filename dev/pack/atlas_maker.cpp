/*
 * Draws SVG files into images and packs the pictures of a folder into one texture, with a text
 * that says where each lies. Draw turns cairo's picture into the layout of Image, SpreadColors
 * then prepares its clear pixels for smoothing, and either the image is encoded by itself or
 * PackImages places it beside others. Positions in the text are in pixels of the finished texture.
 */
#include "engine/render/texture.h"
#include "pack/asset_maker.h"

#include <algorithm>
#include <cmath>
#include <librsvg/rsvg.h>
#include <memory>
#include <sstream>
#include <stdexcept>

namespace client {

namespace {

constexpr int32_t SCALE = 2; // pixels for each of the drawing's: enough for a large phone
constexpr int32_t BORDER =
    2; // pixels around each picture, so that smaller copies of the texture don't mix them
constexpr int32_t FIRST_SIZE = 64, LARGEST_SIZE = 4096;

// Ties a C object to the function that frees it, so that it is freed when Draw throws as well.
// unique_ptr doesn't call the function for null.
template <typename T, typename F>
std::unique_ptr<T, F> Owned(T* object, F free) {
    return {object, free};
}

Image Draw(const Source& source) {
    g_autoptr(GError) error = nullptr;
    auto data = reinterpret_cast<const guint8*>(source.bytes.data());
    auto svg = Owned(rsvg_handle_new_from_data(data, source.bytes.size(), &error), &g_object_unref);
    gdouble width = 0, height = 0;
    if (!svg || !rsvg_handle_get_intrinsic_size_in_pixels(svg.get(), &width, &height))
        throw std::runtime_error(source.path + ": " +
                                 (error ? error->message : "the drawing has no size in pixels"));
    // A drawing of 24 by 24 becomes 48 by 48 pixels; the rectangle below makes librsvg scale it up
    // to them.
    Image image(int32_t(std::lround(width * SCALE)), int32_t(std::lround(height * SCALE)));
    auto surface = Owned(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, image.width, image.height),
                         &cairo_surface_destroy);
    auto cairo = Owned(cairo_create(surface.get()), &cairo_destroy);
    RsvgRectangle all{0, 0, double(image.width), double(image.height)};
    if (!rsvg_handle_render_document(svg.get(), cairo.get(), &all, &error))
        throw std::runtime_error(source.path + ": " + error->message);
    cairo_surface_flush(surface.get());
    const unsigned char* rows = cairo_image_surface_get_data(surface.get());
    int32_t stride = cairo_image_surface_get_stride(surface.get());
    for (int32_t y = 0; y < image.height; ++y) {
        // Cairo's first row is the top one, the image's first the lowest, so rows are read from
        // the end.
        auto row = reinterpret_cast<const uint32_t*>(rows + ptrdiff_t(image.height - 1 - y) * stride);
        for (int32_t x = 0; x < image.width; ++x) {
            uint32_t pixel = row[x], alpha = pixel >> 24; // the colours are multiplied by it
            // Cairo keeps a full red of alpha 128 as 128; 128 * 255 / 128 gives 255 back. The
            // limit catches a part that is greater than its alpha, and alpha 0 has no colour to
            // divide out.
            auto part = [&](int32_t shift) {
                return alpha == 0 ? uint8_t(0)
                                  : uint8_t(std::min((pixel >> shift & 255) * 255 / alpha, 255u));
            };
            const uint8_t color[] = {part(16), part(8), part(0), uint8_t(alpha)};
            std::ranges::copy(color, image.Pixel(x, y));
        }
    }
    return image;
}

// Clear pixels take the colour beside them: smoothing mixes it in at the edges.
void SpreadColors(Image& image) {
    // Each round carries colours one pixel further, so they reach four pixels into the clear part.
    // Reading from the copy keeps a round to that one step. Alpha stays 0, so nothing becomes
    // visible.
    for (int32_t round = 0; round < 4; ++round) {
        Image before = image;
        for (int32_t y = 0; y < image.height; ++y) {
            for (int32_t x = 0; x < image.width; ++x) {
                uint8_t* pixel = image.Pixel(x, y);
                if (pixel[3] != 0 || pixel[0] != 0 || pixel[1] != 0 || pixel[2] != 0)
                    continue;
                for (auto [dx, dy] : {std::pair(-1, 0), {1, 0}, {0, -1}, {0, 1}}) {
                    int32_t nx = std::clamp(x + dx, 0, image.width - 1),
                            ny = std::clamp(y + dy, 0, image.height - 1);
                    const uint8_t* beside = before.Pixel(nx, ny);
                    // With several coloured neighbours the last one wins. Black ones count as
                    // none, which changes nothing, as the clear pixel is black already.
                    if (beside[0] != 0 || beside[1] != 0 || beside[2] != 0)
                        std::copy_n(beside, 3, pixel);
                }
            }
        }
    }
}

// What no picture needs would only cost time and memory. Rows go up from the lowest.
void CropTop(Image& image, int32_t height) {
    image.height = std::min(image.height, height);
    image.pixels.resize(size_t(image.width) * size_t(image.height) * 4);
}

// A drawing's first element says data-border="left bottom right top" when its edges are to keep their size.
std::string BorderOf(const Source& source) {
    constexpr std::string_view MARK = "data-border=\"";
    size_t begin = source.bytes.find(MARK);
    if (begin == source.bytes.npos)
        return "";
    // data-border="4 4 4 4" becomes " border 4 4 4 4" at the end of the picture's line.
    begin += MARK.size();
    return " border " + source.bytes.substr(begin, source.bytes.find('"', begin) - begin);
}

} // namespace

std::string MakePicture(const Source& drawing) {
    Image image = Draw(drawing);
    SpreadColors(image);
    return image.EncodePng();
}

std::vector<Source> MakeAtlas(const std::string& folder, const std::vector<const Source*>& pictures) {
    std::vector<Image> images;
    for (const Source* source : pictures) {
        images.push_back(source->path.ends_with(".svg") ? Draw(*source)
                                                        : Image::Decode(source->bytes, source->path));
        SpreadColors(images.back());
    }
    // Pointers are taken once the vector has stopped growing, which would move the images.
    std::vector<const Image*> all;
    for (const Image& image : images)
        all.push_back(&image);
    std::vector<AtlasRect> rects;
    Image atlas = PackImages(all, FIRST_SIZE, LARGEST_SIZE, BORDER, rects);
    // PackImages gives parts of the side; the width serves for heights as well and stays the same
    // when CropTop lowers the texture. In one of 256, a top of 0.5 leaves 128 + 2 rows.
    auto pixels = [size = float(atlas.width)](float part) { return std::lround(part * size); };
    float top = 0;
    for (const AtlasRect& rect : rects)
        top = std::max(top, rect.y + rect.height);
    CropTop(atlas, int32_t(pixels(top)) + BORDER);
    std::ostringstream text;
    text << "texture " << folder << ".png\nscale " << SCALE << "\n";
    for (size_t i = 0; i < pictures.size(); ++i) {
        std::string name = pictures[i]->path.substr(pictures[i]->path.rfind('/') + 1);
        text << name.substr(0, name.rfind('.')) << " " << pixels(rects[i].x) << " " << pixels(rects[i].y)
             << " " << pixels(rects[i].width) << " " << pixels(rects[i].height) << BorderOf(*pictures[i])
             << "\n";
    }
    return {{folder + ".atlas", text.str()}, {folder + ".png", atlas.EncodePng()}};
}

} // namespace client
