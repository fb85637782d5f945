#pragma once

#include "core/enum_members.h"
#include "engine/render/font.h"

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
        Vector2 position; // of the lower left corner
        Vector2 size;
        AtlasRect rect;
    };
    std::vector<Letter> letters;
    Vector2 size;
    int32_t lineCount = 0;

    TextLayout() = default;
    TextLayout(Font& font, std::string_view text, const TextStyle& style);

private:
    void Place(Font& font, const std::u32string& characters, const TextStyle& style);
};

} // namespace client
