#include "engine/render/typeface.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <harfbuzz/hb-ft.h>
#include <stdexcept>
#include <utility>

namespace client {

static FT_Library Library() {
    static FT_Library s_Library = [] {
        FT_Library library = nullptr;
        if (FT_Init_FreeType(&library) != 0)
            throw std::runtime_error("The font library doesn't start");
        return library;
    }();
    return s_Library;
}

Typeface::Typeface(std::string bytes) : m_Bytes(std::move(bytes)) {
    auto data = reinterpret_cast<const FT_Byte*>(m_Bytes.data());
    if (FT_New_Memory_Face(Library(), data, FT_Long(m_Bytes.size()), 0, &m_Face) != 0)
        throw std::runtime_error("no font that can be read");
    if (!FT_IS_SCALABLE(m_Face)) {
        FT_Done_Face(m_Face);
        throw std::runtime_error("it has fixed sizes only");
    }
}

Typeface::~Typeface() {
    if (m_Shapes)
        hb_font_destroy(m_Shapes);
    FT_Done_Face(m_Face);
}

uint32_t Typeface::GlyphOf(char32_t character) const {
    return FT_Get_Char_Index(m_Face, character);
}

FT_Face Typeface::At(int32_t pixelSize) {
    if (std::exchange(m_Size, pixelSize) != pixelSize) {
        FT_Set_Pixel_Sizes(m_Face, 0, FT_UInt(pixelSize));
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
