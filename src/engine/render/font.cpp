/*
 * Finds glyphs for characters, measures them, and draws their pictures into one atlas texture.
 * Find picks the first face that has the character, loading further fonts only when those at hand
 * lack it, and remembers the answer for all sizes. Picture draws a glyph when it is first asked
 * for and keeps its place in the atlas. When the atlas is full, a new one replaces it and all kept
 * places are forgotten, so glyphs and texture coordinates from before no longer fit the current
 * texture.
 */
#include "engine/render/font.h"

#include "core/clock.h"
#include "core/shown_as.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include <cstring>
#include <harfbuzz/hb.h>
#include <stdexcept>

namespace client {

// Doubling leads from the first size exactly to the largest: 1024, 2048, 4096.
static constexpr int32_t FIRST_FONT_ATLAS = 1024, LARGEST_FONT_ATLAS = 4096;
// Hinted upright only: strokes are sharp and the letters keep their distances.
static constexpr FT_Int32 HINTING = FT_LOAD_TARGET_LIGHT;

// What the font's own typeface draws wrongly: without a part, or with another letter's accent.
static constexpr std::u32string_view SPOILT = U"½¾⅜ǖờỡ";
// What is as wide there as Chinese letters.
static constexpr std::u32string_view WIDE_QUOTES = U"‘’“”";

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
        // Turned over, as the texture's rows count from the bottom: with y = 20 and 10 rows, the
        // bitmap's row 0 lands in row 29 and its row 9 in row 20. Bitmap rows lie pitch bytes
        // apart, which may be more than their width.
        for (int32_t row = 0; row < height; ++row)
            std::memcpy(&m_Pixels[size_t(y + height - 1 - row) * Width() + x],
                        bitmap.buffer + ptrdiff_t(row) * bitmap.pitch, bitmap.width);
        MarkChanged(y, y + height);
    }

private:
    // A byte for each pixel, all 0 at first, so the free edges around letters stay empty.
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

// False means that there is nothing left to try. A file that gives no font still answers true, so
// that the caller goes on to the next; positions in m_Faces therefore needn't match those in
// OTHERS.
bool Font::LoadNextFace() {
    constexpr const char* OTHERS[] = {"Arabic.ttf", // of which the next one has too little for Urdu
                                      "Hebrew.ttf", // and Armenian, Georgian, Lao and rarer Latin letters
                                      "Hindi.ttf",   "Thai.ttf",      "Emoji.ttf",    "NewerEmoji.otf",
                                      "Bengali.ttf", "Tamil.ttf",     "Telugu.ttf",   "Gujarati.ttf",
                                      "Kannada.ttf", "Malayalam.ttf", "Gurmukhi.ttf", "Oriya.ttf",
                                      "Sinhala.ttf", "Myanmar.ttf",   "Khmer.ttf",    "Ethiopic.ttf"};
    AssetSource* source = AssetSource::Get();
    if (!source || m_TriedFaces == std::size(OTHERS))
        return false;
    if (const auto font =
            std::dynamic_pointer_cast<Font>(source->LoadAsset(std::string("Font/") + OTHERS[m_TriedFaces++])))
        m_Faces.push_back(font->m_Faces[0]);
    return true;
}

// The order of the faces decides between several that have the character. One that none has makes
// all of them load, and gives glyph 0.
FontLetter Font::FindFrom(size_t face, char32_t character) {
    for (;; ++face) {
        while (face >= m_Faces.size())
            if (!LoadNextFace())
                return {};
        if (const uint32_t glyph = m_Faces[face]->GlyphOf(Text::ShownAs(character)))
            return {uint16_t(face), 0, glyph};
    }
}

FontLetter Font::Find(char32_t character, int32_t pixelSize, bool isOwnFaceLast) {
    // Two maps, because the same character can come from different faces depending on the flag.
    // Misses are kept too, so the faces are searched once for each character and flag.
    auto& letters = isOwnFaceLast ? m_LettersOfOthers : m_Letters;
    auto known = letters.find(character);
    if (known == letters.end()) {
        FontLetter letter = isOwnFaceLast ? FindFrom(1, character) : FontLetter();
        if (letter.glyph == 0)
            letter = FindFrom(0, character);
        known = letters.emplace(character, letter).first;
    }
    // The size is filled in only here, since face and glyph are the same for every size.
    return {known->second.face, uint16_t(pixelSize), known->second.glyph};
}

FontLetter Font::Find(char32_t character, int32_t pixelSize) {
    return Find(character, pixelSize, SPOILT.find(character) != SPOILT.npos);
}

static bool IsChinese(hb_script_t script) {
    return script == HB_SCRIPT_HAN || script == HB_SCRIPT_HIRAGANA || script == HB_SCRIPT_KATAKANA ||
           script == HB_SCRIPT_BOPOMOFO;
}

// Also in a Chinese line, if it stands within another language's word.
static bool IsNarrowQuote(std::u32string_view line, size_t at) {
    const auto scriptAt = [&](size_t i) {
        // For the line's first character, at - 1 wraps to the largest size_t, which counts as
        // outside the line, like the place after its end.
        return i < line.size() ? hb_unicode_script(hb_unicode_funcs_get_default(), line[i])
                               : HB_SCRIPT_COMMON;
    };
    const auto isOthersLetter = [](hb_script_t script) {
        return script != HB_SCRIPT_COMMON && script != HB_SCRIPT_INHERITED && !IsChinese(script);
    };
    // The apostrophe of "don’t" stands between two Latin letters and is narrow even in a Chinese
    // line. Quotes around Chinese words fail this test, and the Chinese letters found below make
    // them wide.
    if (isOthersLetter(scriptAt(at - 1)) && isOthersLetter(scriptAt(at + 1)))
        return true;
    for (size_t i = 0; i < line.size(); ++i)
        if (IsChinese(scriptAt(i)))
            return false;
    return true;
}

FontLetter Font::FindIn(std::u32string_view line, size_t character, int32_t pixelSize) {
    const bool isQuote = WIDE_QUOTES.find(line[character]) != WIDE_QUOTES.npos;
    return isQuote ? Find(line[character], pixelSize, IsNarrowQuote(line, character))
                   : Find(line[character], pixelSize);
}

// Uses the full size, however coarse the pictures are, so that the layout of texts doesn't change
// with m_Coarseness. 606208 is 9.25 pixels and becomes 9.
float Font::Advance(const FontLetter& letter) {
    FT_Fixed advance = 0; // in 65536ths
    FT_Get_Advance(m_Faces[letter.face]->At(letter.pixelSize), letter.glyph, HINTING, &advance);
    return std::round(float(advance) / 65536);
}

float Font::Metric(int32_t pixelSize, bool isAscent) {
    // Asks the font's own face alone, so letters borrowed from other faces don't change the height
    // of a line.
    const FT_Size_Metrics& metrics = m_Faces[0]->At(pixelSize)->size->metrics; // in 64ths
    return float(isAscent ? metrics.ascender : metrics.height) / 64;
}

void Font::StartAtlas(int32_t size) {
    // The kept pictures hold places in the old atlas and have to go along with it.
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
    // A 1024 atlas that fills after 50 frames is followed by one of 2048, after 400 frames by
    // another of 1024. One of 4096 that fills within 2 frames doubles the coarseness; if it lasted
    // 3 or more, full sharpness returns.
    m_Coarseness = !canGrow && age < AT_ONCE ? m_Coarseness * 2 : 1;
    StartAtlas(canGrow && age < SOON ? m_Atlas->Width() * 2 : m_Atlas->Width());
}

// Fills rows from left to right, each as high as its highest picture. The loop ends only if both
// sides are at most LARGEST_FONT_ATLAS, which Draw checks first: an atlas just made is young, so
// it doubles until the picture fits.
Vector2 Font::Place(int32_t width, int32_t height) {
    if (m_X + width > m_Atlas->Width()) {
        m_X = 0;
        m_Y += std::exchange(m_RowHeight, 0);
    }
    while (m_Y + height > m_Atlas->Height() || width > m_Atlas->Width())
        MakeRoom();
    Vector2 place{float(m_X), float(m_Y)};
    m_X += width;
    m_RowHeight = std::max(m_RowHeight, height);
    return place;
}

const Glyph& Font::Picture(const FontLetter& letter) {
    const auto key = std::bit_cast<uint64_t>(letter);
    const auto known = m_Pictures.find(key);
    if (known != m_Pictures.end())
        return known->second;
    // Drawn before it is entered, since drawing may start a new atlas and empty m_Pictures. Empty
    // glyphs, as for spaces, are kept as well.
    const Glyph drawn = Draw(letter);
    return m_Pictures[key] = drawn;
}

Glyph Font::Draw(const FontLetter& letter) {
    // At size 48 and a coarseness of 2 it is drawn at 24, and pixel = 2 stretches its size and
    // offset back to those of 48.
    const int32_t drawnSize = std::max(letter.pixelSize / m_Coarseness, 1);
    const float pixel = float(letter.pixelSize) / float(drawnSize);
    FT_Face typeface = m_Faces[letter.face]->At(drawnSize);
    Glyph glyph;
    if (FT_Load_Glyph(typeface, letter.glyph, FT_LOAD_RENDER | HINTING) != 0)
        return glyph;
    const FT_GlyphSlot slot = typeface->glyph;
    const FT_Bitmap& bitmap = slot->bitmap;
    // A pixel stays free on each side: there its edges fade where it stands between the screen's pixels.
    constexpr int32_t EDGE = 1;
    const int32_t width = int32_t(bitmap.width) + 2 * EDGE, height = int32_t(bitmap.rows) + 2 * EDGE;
    const bool fits = std::max(width, height) <= LARGEST_FONT_ATLAS; // a few signs are very wide
    if (bitmap.width > 0 && bitmap.pixel_mode == FT_PIXEL_MODE_GRAY && fits) {
        const Vector2 place = Place(width, height);
        m_Atlas->Draw(bitmap, int32_t(place.x) + EDGE, int32_t(place.y) + EDGE);
        const Vector2 size{float(width), float(height)};
        // Read after Place, which may have replaced the atlas by a larger one.
        const float scale = 1.0f / float(m_Atlas->Width());
        glyph.size = size * pixel;
        // From the pen's place on the baseline to the picture's lower left corner. With 10 rows
        // whose top is 8 above the baseline, y is 8 + 1 - 12 = -3: two rows of the letter and the
        // free one lie below it.
        glyph.offset =
            Vector2{float(slot->bitmap_left - EDGE), float(slot->bitmap_top + EDGE) - size.y} * pixel;
        glyph.rect = {place.x * scale, place.y * scale, size.x * scale, size.y * scale};
    }
    return glyph;
}

} // namespace client
