#pragma once

#include "core/enum_members.h"
#include "engine/render/font.h"

#include <string>
#include <string_view>

namespace client {

CLIENT_ENUM(TextAlign, LEFT, CENTER, RIGHT);

struct TextStyle {
    int32_t fontSize = 32; // pixels
    float lineSpacing = 1; // times the font's own
    float maxWidth = 0;    // beyond it a new line starts; 0 never starts one
    TextAlign align = TextAlign::LEFT;
};

// Where a text's letters go, in pixels from the upper left corner, y up. "\n" starts a line.
struct TextLayout {
    struct Letter {
        Vector2 position; // where it stands on its line
        FontLetter letter;
        int32_t character; // among the text's, counting from 0
    };
    std::vector<Letter> letters;
    // Where the line's upper edge is before each character, and after the last one.
    std::vector<Vector2> carets;
    std::vector<int32_t> lineEnds; // the character that follows each line
    Vector2 size;
    int32_t LineCount() const { return int32_t(lineEnds.size()); }

    TextLayout() = default;
    TextLayout(Font& font, std::string_view text, const TextStyle& style)
        : TextLayout(font, Characters(text), style) {}
    TextLayout(Font& font, const std::u32string& characters, const TextStyle& style);
    static std::u32string Characters(std::string_view text);
    static std::string TextOf(std::u32string_view characters); // the way back

private:
    struct LineEnd {
        float x = 0, width = 0; // of the caret behind it; without the blanks at its end
    };
    // A line from its first character on; `start` is where it stands, and `top` its upper edge.
    LineEnd PlacePlain(Font& font, std::u32string_view line, int32_t fontSize, size_t first, Vector2 start,
                       float top);
    LineEnd PlaceShaped(Font& font, std::u32string_view line, const std::vector<int8_t>& levels,
                        int32_t fontSize, size_t first, Vector2 start, float top);
    struct Line {
        size_t letterEnd, caretEnd;
        float width;
        bool isFromRight;
    };
    void Align(const std::vector<Line>& lines, TextAlign align);
};

} // namespace client
