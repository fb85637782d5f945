/*
 * Opens a font from memory with FreeType and lets HarfBuzz work on the same face. That face has
 * one size at a time, which At sets and ShapesAt sets through it, so what either returns is good
 * only until another size is asked for. GlyphOf works in the font's own units and leaves the size
 * alone.
 */
#include "engine/render/typeface.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <harfbuzz/hb-ft.h>
#include <stdexcept>
#include <string_view>
#include <utility>

namespace client {

static FT_Library Library() {
    // Started once, at first use. If that throws, the next call tries again.
    static FT_Library s_Library = [] {
        FT_Library library = nullptr;
        if (FT_Init_FreeType(&library) != 0)
            throw std::runtime_error("The font library doesn't start");
        return library;
    }();
    return s_Library;
}

Typeface::Typeface(std::string bytes) : m_Bytes(std::move(bytes)) {
    // FreeType reads from these bytes without copying them, so m_Bytes must stay unchanged as long
    // as the face lives.
    auto data = reinterpret_cast<const FT_Byte*>(m_Bytes.data());
    if (FT_New_Memory_Face(Library(), data, FT_Long(m_Bytes.size()), 0, &m_Face) != 0)
        throw std::runtime_error("no font that can be read");
    if (!FT_IS_SCALABLE(m_Face)) {
        // A constructor that throws gets no destructor call, so the face is released here.
        FT_Done_Face(m_Face);
        throw std::runtime_error("it has fixed sizes only");
    }
}

Typeface::~Typeface() {
    // The HarfBuzz font goes first, as it uses the face but doesn't own it.
    if (m_Shapes)
        hb_font_destroy(m_Shapes);
    FT_Done_Face(m_Face);
}

// What is rightly empty.
static bool IsBlank(char32_t character) {
    // Letters and signs by their kind, but made to fill a place.
    constexpr std::u32string_view FILLERS = U"\u115f\u1160\u2800\u3164\uffa0\U0001d159";
    switch (hb_unicode_general_category(hb_unicode_funcs_get_default(), character)) {
    case HB_UNICODE_GENERAL_CATEGORY_CONTROL:
    case HB_UNICODE_GENERAL_CATEGORY_FORMAT:
    case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK: // some choose how the letter before them looks
    case HB_UNICODE_GENERAL_CATEGORY_SPACE_SEPARATOR:
    case HB_UNICODE_GENERAL_CATEGORY_LINE_SEPARATOR:
    case HB_UNICODE_GENERAL_CATEGORY_PARAGRAPH_SEPARATOR:
        return true;
    default:
        return FILLERS.find(character) != FILLERS.npos;
    }
}

uint32_t Typeface::GlyphOf(char32_t character) const {
    const FT_UInt glyph = FT_Get_Char_Index(m_Face, character);
    // Loading replaces what the face's glyph slot held, so a glyph loaded through At must be used
    // before this is called.
    const bool isDrawn = glyph != 0 && FT_Load_Glyph(m_Face, glyph, FT_LOAD_NO_SCALE) == 0 &&
                         m_Face->glyph->outline.n_points > 0;
    // A space keeps its glyph without an outline, while a letter whose outline is empty counts as
    // lacking.
    return isDrawn || IsBlank(character) ? glyph : 0;
}

FT_Face Typeface::At(int32_t pixelSize) {
    if (std::exchange(m_Size, pixelSize) != pixelSize) {
        FT_Set_Pixel_Sizes(m_Face, 0, FT_UInt(pixelSize));
        // HarfBuzz keeps its own scale and must be told that the face's has changed.
        if (m_Shapes)
            hb_ft_font_changed(m_Shapes);
    }
    return m_Face;
}

hb_font_t* Typeface::ShapesAt(int32_t pixelSize) {
    At(pixelSize);
    if (!m_Shapes)
        m_Shapes = hb_ft_font_create(m_Face, nullptr);
    return m_Shapes;
}

} // namespace client
