#include "engine/render/font.h"

#include <algorithm>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <cstring>
#include <stdexcept>

namespace client {

static constexpr int32_t FIRST_FONT_ATLAS = 1024, LARGEST_FONT_ATLAS = 4096;

class Font::AlphaTexture : public Texture {
public:
    explicit AlphaTexture(int32_t size)
        : Texture(size, size, PixelFormat::ALPHA, false), m_Pixels(size_t(size) * size) {
        isRepeated = false;
    }
    const uint8_t* Bytes() const override { return m_Pixels.data(); }

    // The bitmap's first row is its upper one.
    void Draw(const FT_Bitmap& bitmap, int32_t x, int32_t y) {
        int32_t height = int32_t(bitmap.rows);
        for (int32_t row = 0; row < height; ++row)
            std::memcpy(&m_Pixels[size_t(y + height - 1 - row) * Width() + x],
                        bitmap.buffer + ptrdiff_t(row) * bitmap.pitch, bitmap.width);
        MarkChanged(y, y + height);
    }

private:
    std::vector<uint8_t> m_Pixels;
};

Font::Font(std::string name, std::string bytes) {
    SetName(std::move(name));
    try {
        m_Faces.push_back(std::make_shared<Typeface>(std::move(bytes)));
    } catch (const std::runtime_error& error) {
        throw std::runtime_error("Font " + Name() + ": " + error.what());
    }
    StartAtlas(FIRST_FONT_ATLAS);
}

std::shared_ptr<Font> Font::Default() {
    AssetSource* source = AssetSource::Get();
    return source ? std::dynamic_pointer_cast<Font>(source->LoadAsset("Font/Main.ttc")) : nullptr;
}

bool Font::LoadNextFace() {
    constexpr const char* OTHERS[] = {"Font/Arabic.ttf", "Font/Hindi.ttf", "Font/Thai.ttf",
                                      "Font/Emoji.ttf"}; // the first one has Hebrew, too
    AssetSource* source = AssetSource::Get();
    if (!source || m_TriedFaces == std::size(OTHERS))
        return false;
    if (const auto font = std::dynamic_pointer_cast<Font>(source->LoadAsset(OTHERS[m_TriedFaces++])))
        m_Faces.push_back(font->m_Faces[0]);
    return true;
}

size_t Font::FaceFor(char32_t character) {
    size_t face = 0;
    do {
        for (; face < m_Faces.size(); ++face)
            if (m_Faces[face]->GlyphOf(character) != 0)
                return face;
    } while (LoadNextFace());
    return 0;
}

float Font::Metric(int32_t pixelSize, bool isAscent) {
    const FT_Size_Metrics& metrics = m_Faces[0]->At(pixelSize)->size->metrics; // in 64ths
    return float(isAscent ? metrics.ascender : metrics.height) / 64;
}

void Font::StartAtlas(int32_t size) {
    m_Glyphs.clear();
    m_Atlas = std::make_shared<AlphaTexture>(size);
    m_Texture = m_Atlas;
    m_X = m_Y = m_RowHeight = 0;
    ++m_AtlasCount;
    ++s_AtlasCount;
}

Vector2 Font::Place(int32_t width, int32_t height) {
    // A row of pixels stays free between neighbours, or they would show in each other's edges.
    if (m_X + width + 1 > m_Atlas->Width()) {
        m_X = 0;
        m_Y += std::exchange(m_RowHeight, 0);
    }
    while (m_Y + height + 1 > m_Atlas->Height() || width + 1 > m_Atlas->Width())
        StartAtlas(std::min(m_Atlas->Width() * 2, LARGEST_FONT_ATLAS));
    Vector2 place{float(m_X), float(m_Y)};
    m_X += width + 1;
    m_RowHeight = std::max(m_RowHeight, height + 1);
    return place;
}

const Glyph& Font::GetGlyph(char32_t character, int32_t pixelSize) {
    const uint64_t key = uint64_t(pixelSize) << 32 | character;
    const auto known = m_Glyphs.find(key);
    if (known != m_Glyphs.end())
        return known->second;
    const size_t face = FaceFor(character);
    const Glyph glyph = Draw(face, m_Faces[face]->GlyphOf(character), pixelSize);
    return m_Glyphs[key] = glyph;
}

const Glyph& Font::GetGlyph(size_t face, uint32_t glyph, int32_t pixelSize) {
    const uint64_t key = uint64_t(pixelSize) << 32 | (face + 1) << 24 | glyph; // beyond all characters
    const auto known = m_Glyphs.find(key);
    if (known != m_Glyphs.end())
        return known->second;
    const Glyph drawn = Draw(face, glyph, pixelSize);
    return m_Glyphs[key] = drawn;
}

Glyph Font::Draw(size_t face, uint32_t index, int32_t pixelSize) {
    FT_Face typeface = m_Faces[face]->At(std::clamp(pixelSize, 1, 256));
    Glyph glyph;
    // Hinted upright only: strokes are sharp and the letters keep their distances.
    if (FT_Load_Glyph(typeface, index, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT) != 0)
        return glyph;
    const FT_GlyphSlot slot = typeface->glyph;
    const FT_Bitmap& bitmap = slot->bitmap;
    glyph.advance = float(slot->advance.x) / 64;
    const bool fits = std::max(bitmap.width, bitmap.rows) < LARGEST_FONT_ATLAS; // a few signs are very wide
    if (bitmap.width > 0 && bitmap.pixel_mode == FT_PIXEL_MODE_GRAY && fits) {
        Vector2 place = Place(int32_t(bitmap.width), int32_t(bitmap.rows));
        m_Atlas->Draw(bitmap, int32_t(place.x), int32_t(place.y));
        float scale = 1.0f / m_Atlas->Width();
        glyph.size = {float(bitmap.width), float(bitmap.rows)};
        glyph.offset = {float(slot->bitmap_left), float(slot->bitmap_top) - glyph.size.y};
        glyph.rect = {place.x * scale, place.y * scale, glyph.size.x * scale, glyph.size.y * scale};
    }
    return glyph;
}

} // namespace client
