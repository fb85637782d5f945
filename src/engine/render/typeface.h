#pragma once

#include <cstdint>
#include <string>

struct FT_FaceRec_;
struct hb_font_t;

namespace client {

// A font's file: the shapes of its letters, and how they follow each other.
class Typeface {
public:
    explicit Typeface(std::string bytes); // throws std::runtime_error for bytes that are no font
    ~Typeface();
    Typeface(const Typeface&) = delete;
    Typeface& operator=(const Typeface&) = delete;

    uint32_t GlyphOf(char32_t character) const; // 0: it has none, or an empty one where something should show
    FT_FaceRec_* At(int32_t pixelSize);         // what the library knows of it in that size
    hb_font_t* ShapesAt(int32_t pixelSize);     // and the one that joins letters

private:
    std::string m_Bytes;
    FT_FaceRec_* m_Face = nullptr;
    hb_font_t* m_Shapes = nullptr;
    int32_t m_Size = 0;
};

} // namespace client
