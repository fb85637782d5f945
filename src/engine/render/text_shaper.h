#pragma once

#include "engine/render/font.h"

#include <string_view>

namespace client {

// Which way the characters of a paragraph run: from right to left where the level is odd. The paragraph
// itself follows its first letter, for all its lines. What Text::Isolate has marked in it keeps a way of its
// own, and doesn't count as a letter.
class TextLevels {
public:
    explicit TextLevels(std::u32string_view paragraph); // which must outlive it
    std::vector<int8_t> OfLine(size_t begin, size_t end) const;
    bool IsFromRight() const { return m_Own % 2 == 1; }

private:
    std::u32string_view m_Paragraph;
    std::vector<int8_t> m_Levels;
    int8_t m_Own = 0; // the paragraph's
};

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
    std::vector<float> advances; // how much room each takes; one letter's characters share the first one's
    float width = 0;

    ShapedLine(Font& font, std::u32string_view line, const std::vector<int8_t>& levels, int32_t pixelSize);

    static bool IsNeededFor(std::u32string_view paragraph);
    // Where what one sees as a letter begins or ends: some signs and faces are many characters.
    static std::vector<size_t> LetterBounds(std::u32string_view text);
    static bool IsInvisible(char32_t character); // and takes no room

private:
    struct Run;
    static std::vector<Run> Split(Font& font, std::u32string_view line, const std::vector<int8_t>& levels);
    void Add(Font& font, std::u32string_view line, const Run& run, int32_t pixelSize);
    void PlaceCarets(const std::vector<size_t>& bounds, const std::vector<int8_t>& levels);
};

} // namespace client
