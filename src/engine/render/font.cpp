#include "engine/render/font.h"

#include "core/clock.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include <cstring>
#include <stdexcept>

namespace client {

static constexpr int32_t FIRST_FONT_ATLAS = 1024, LARGEST_FONT_ATLAS = 4096;
// Hinted upright only: strokes are sharp and the letters keep their distances.
static constexpr FT_Int32 HINTING = FT_LOAD_TARGET_LIGHT;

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
    constexpr const char* OTHERS[] = {"Arabic.ttf", // and Hebrew
                                      "Hindi.ttf",   "Thai.ttf",      "Emoji.ttf",    "NewerEmoji.otf",
                                      "Bengali.ttf", "Tamil.ttf",     "Telugu.ttf",   "Gujarati.ttf",
                                      "Kannada.ttf", "Malayalam.ttf", "Gurmukhi.ttf", "Oriya.ttf",
                                      "Sinhala.ttf", "Myanmar.ttf",   "Khmer.ttf"};
    AssetSource* source = AssetSource::Get();
    if (!source || m_TriedFaces == std::size(OTHERS))
        return false;
    if (const auto font =
            std::dynamic_pointer_cast<Font>(source->LoadAsset(std::string("Font/") + OTHERS[m_TriedFaces++])))
        m_Faces.push_back(font->m_Faces[0]);
    return true;
}

FontLetter Font::Find(char32_t character, int32_t pixelSize) {
    FontLetter letter;
    if (const auto known = m_Letters.find(character); known != m_Letters.end()) {
        letter = known->second;
    } else {
        do {
            for (; letter.face < m_Faces.size() && letter.glyph == 0; ++letter.face)
                letter.glyph = m_Faces[letter.face]->GlyphOf(character);
        } while (letter.glyph == 0 && LoadNextFace());
        letter.face = letter.glyph != 0 ? uint16_t(letter.face - 1) : 0;
        m_Letters[character] = letter;
    }
    letter.pixelSize = uint16_t(pixelSize);
    return letter;
}

float Font::Advance(const FontLetter& letter) {
    FT_Fixed advance = 0; // in 65536ths
    FT_Get_Advance(m_Faces[letter.face]->At(letter.pixelSize), letter.glyph, HINTING, &advance);
    return std::round(float(advance) / 65536);
}

float Font::Metric(int32_t pixelSize, bool isAscent) {
    const FT_Size_Metrics& metrics = m_Faces[0]->At(pixelSize)->size->metrics; // in 64ths
    return float(isAscent ? metrics.ascender : metrics.height) / 64;
}

void Font::StartAtlas(int32_t size) {
    m_Pictures.clear();
    m_Atlas = std::make_shared<AlphaTexture>(size);
    m_Texture = m_Atlas;
    m_X = m_Y = m_RowHeight = 0;
    m_AtlasFrame = Clock::FrameCount();
    ++m_AtlasCount;
    ++s_AtlasCount;
}

// What was shown long ago gives way. The atlas grows for what shows together, and if even the largest one
// can't hold that, its pictures get coarser: each new atlas makes all texts ask for theirs again.
void Font::MakeRoom() {
    constexpr int32_t SOON = 300, AT_ONCE = 3; // frames
    const int32_t age = Clock::FrameCount() - m_AtlasFrame;
    const bool canGrow = m_Atlas->Width() < LARGEST_FONT_ATLAS;
    m_Coarseness = !canGrow && age < AT_ONCE ? m_Coarseness * 2 : 1;
    StartAtlas(canGrow && age < SOON ? m_Atlas->Width() * 2 : m_Atlas->Width());
}

Vector2 Font::Place(int32_t width, int32_t height) {
    // A row of pixels stays free between neighbours, or they would show in each other's edges.
    if (m_X + width + 1 > m_Atlas->Width()) {
        m_X = 0;
        m_Y += std::exchange(m_RowHeight, 0);
    }
    while (m_Y + height + 1 > m_Atlas->Height() || width + 1 > m_Atlas->Width())
        MakeRoom();
    Vector2 place{float(m_X), float(m_Y)};
    m_X += width + 1;
    m_RowHeight = std::max(m_RowHeight, height + 1);
    return place;
}

const Glyph& Font::Picture(const FontLetter& letter) {
    const auto key = std::bit_cast<uint64_t>(letter);
    const auto known = m_Pictures.find(key);
    if (known != m_Pictures.end())
        return known->second;
    const Glyph drawn = Draw(letter);
    return m_Pictures[key] = drawn;
}

Glyph Font::Draw(const FontLetter& letter) {
    const int32_t drawnSize = std::max(letter.pixelSize / m_Coarseness, 1);
    const float pixel = float(letter.pixelSize) / float(drawnSize);
    FT_Face typeface = m_Faces[letter.face]->At(drawnSize);
    Glyph glyph;
    if (FT_Load_Glyph(typeface, letter.glyph, FT_LOAD_RENDER | HINTING) != 0)
        return glyph;
    const FT_GlyphSlot slot = typeface->glyph;
    const FT_Bitmap& bitmap = slot->bitmap;
    const bool fits = std::max(bitmap.width, bitmap.rows) < LARGEST_FONT_ATLAS; // a few signs are very wide
    if (bitmap.width > 0 && bitmap.pixel_mode == FT_PIXEL_MODE_GRAY && fits) {
        const Vector2 place = Place(int32_t(bitmap.width), int32_t(bitmap.rows));
        m_Atlas->Draw(bitmap, int32_t(place.x), int32_t(place.y));
        const Vector2 size{float(bitmap.width), float(bitmap.rows)};
        const float scale = 1.0f / float(m_Atlas->Width());
        glyph.size = size * pixel;
        glyph.offset = Vector2{float(slot->bitmap_left), float(slot->bitmap_top) - size.y} * pixel;
        glyph.rect = {place.x * scale, place.y * scale, size.x * scale, size.y * scale};
    }
    return glyph;
}

} // namespace client
