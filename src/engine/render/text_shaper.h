#pragma once

#include "engine/render/font.h"

#include <string_view>

namespace client {

// A line of scripts whose letters join, change places or run from right to left, as it is read.
struct ShapedLine {
    struct Letter {
        Vector2 position; // where it stands, in pixels from the line's left end
        size_t face;      // of the font's
        uint32_t glyph;
        size_t character; // in the line, that it comes from
    };
    std::vector<Letter> letters; // from left to right
    std::vector<float> carets;   // before each character, and after the last one
    float width = 0;

    ShapedLine(Font& font, std::u32string_view line, int32_t pixelSize);

    static bool IsNeededFor(std::u32string_view line);
    static bool IsMark(char32_t character); // which stays with the letter before it

private:
    struct Run;
    static std::vector<Run> Split(Font& font, std::u32string_view line);
    void Add(Font& font, std::u32string_view line, const Run& run, int32_t pixelSize);
};

} // namespace client
