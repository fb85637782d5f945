#include "core/text.h"
#include "engine/render/text_layout.h"
#include "engine/render_fixture.h"

namespace client {

static std::string FontBytes() {
    return ReadFile(SourceData() / "Font/Main.ttc");
}

TEST(TextTest, LinesBreakWhereReadersExpectThem) {
    Font font("Font", FontBytes());
    // Wide enough for eight Chinese characters.
    TextStyle style{20, 1, 8 * font.GetGlyph(U'部', 20).advance, TextAlign::LEFT};
    for (auto [text, lines] : std::initializer_list<std::pair<const char*, int32_t>>{
             {"", 1},
             {"部落首领率领佣兵", 1},
             {"部落首领率领佣兵作战", 2},
             {"部落首领率领佣兵。", 2},
             {"a\n\nb\n", 4},
             {"warriors gather stones", 2},
             {"Wwwwwwwwwwwwwwwwwwwwwwwwww", 3},
         })
        EXPECT_EQ(TextLayout(font, text, style).LineCount(), lines) << text;

    // A full stop never starts a line: the character before it goes along.
    TextLayout stop(font, "部落首领率领佣兵。", style);
    EXPECT_LT(stop.letters[7].position.y, stop.letters[6].position.y - 10);
}

TEST(TextTest, AFullAtlasStartsAnewAndStaysRight) {
    Font font("Font", FontBytes());
    int32_t first = font.AtlasCount();
    std::string text;
    for (char16_t c = 0x4E00; c < 0x4E00 + 800; ++c)
        text += Text::FromUtf16(std::u16string(1, c));
    TextLayout layout(font, text, {40, 1, 0, TextAlign::LEFT});
    EXPECT_GT(font.AtlasCount(), first);
    for (const TextLayout::Letter& letter : layout.letters)
        EXPECT_EQ(letter.rect.width * font.Atlas()->Width(), letter.size.x);
    const Glyph& last = font.GetGlyph(0x4E00 + 799, 40);
    EXPECT_EQ(last.rect.x, layout.letters.back().rect.x);
}

// Else they would be drawn anew in each frame.
TEST(TextTest, TwoHundredLargeSignsStayTogetherInTheAtlas) {
    Font font("Font", FontBytes());
    std::string text;
    for (char16_t c = 0x4E00; c < 0x4E00 + 200; ++c)
        text += Text::FromUtf16(std::u16string(1, c));
    const TextStyle style{256, 1, 0, TextAlign::LEFT};
    TextLayout(font, text, style);
    const int32_t count = font.AtlasCount();
    TextLayout(font, text, style);
    EXPECT_EQ(font.AtlasCount(), count);
}

TEST(TextTest, WhatIsNoFontIsAnError) {
    EXPECT_THROW(Font("Bad", "no font"), std::runtime_error);
}

} // namespace client
