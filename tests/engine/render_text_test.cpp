#include "core/text.h"
#include "engine/render/text_layout.h"
#include "engine/render/text_shaper.h"
#include "engine/render_fixture.h"
#include "engine/source_assets.h"

#include <algorithm>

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

// As it reads from left to right, line by line.
static std::u32string SeenIn(Font& font, const std::u32string& text, float maxWidth = 0) {
    const TextLayout layout(font, text, {30, 1, maxWidth, TextAlign::LEFT});
    std::vector<TextLayout::Letter> letters = layout.letters;
    const auto lineOf = [&](const TextLayout::Letter& letter) {
        return std::ranges::upper_bound(layout.lineEnds, letter.character) - layout.lineEnds.begin();
    };
    std::ranges::stable_sort(
        letters, {}, [&](const auto& letter) { return std::pair(lineOf(letter), letter.position.x); });
    std::u32string seen;
    for (size_t i = 0; i < letters.size(); ++i) {
        if (i > 0 && lineOf(letters[i]) != lineOf(letters[i - 1]))
            seen += '/';
        seen += text[size_t(letters[i].character)];
    }
    return seen;
}

TEST(TextTest, EachScriptIsReadInItsOwnWay) {
    SourceAssets assets;
    AssetSource::Set(&assets);
    const std::shared_ptr<Font> font = SourceAssets::MainFont();
    constexpr int32_t SIZE = 30;
    for (const char32_t letter : std::u32string_view(U"Oakאשم钟หहिไ🔥🐺😀❤"))
        EXPECT_TRUE(font->Has(letter)) << uint32_t(letter);
    EXPECT_FALSE(font->Has(U'አ'));

    // Hebrew from the right, with numbers as everybody writes them, after a name that isn't.
    EXPECT_EQ(SeenIn(*font, U"Oak שלום 12"), U"Oak12םולש");
    const TextLayout line(*font, U"Oak שלום 12", {SIZE, 1, 0, TextAlign::LEFT});
    EXPECT_GT(line.carets[4].x, line.carets[5].x);
    // A player's words follow their first letter, in all their lines.
    EXPECT_EQ(SeenIn(*font, U"שלום Oak!"), U"!Oakםולש");
    EXPECT_EQ(SeenIn(*font, U"שלום Oak, Fir!", 150), U"Oak,םולש/!Fir");
    // A sentence of the game keeps its order around names, whichever comes first.
    const std::string sentence = Text::Isolate("אריה") + " fells " + Text::Isolate("דוד 7") + ".";
    EXPECT_EQ(SeenIn(*font, TextLayout::Characters(sentence)), U"היראfells7דוד.");

    // Arabic letters join, and what stands in the middle looks another way than at the end.
    const ShapedLine arabic(*font, U"ببب", TextLevels(U"ببب").OfLine(0, 3), SIZE);
    ASSERT_EQ(arabic.letters.size(), 3u);
    EXPECT_EQ(arabic.letters[0].character, 2u);
    EXPECT_NE(arabic.letters[0].glyph, arabic.letters[1].glyph);
    EXPECT_NE(arabic.letters[1].glyph, arabic.letters[2].glyph);

    // A Hindi vowel that is read after its consonant stands before it.
    const ShapedLine hindi(*font, U"कि", TextLevels(U"कि").OfLine(0, 2), SIZE);
    ASSERT_EQ(hindi.letters.size(), 2u);
    EXPECT_EQ(hindi.letters[1].glyph, font->Face(hindi.letters[1].face).GlyphOf(U'क'));

    // Thai marks stay with their letters where a line ends.
    const std::u32string thai = U"ที่นี่ที่นี่ที่นี่";
    const TextLayout lines(*font, thai, {SIZE, 1, 50, TextAlign::LEFT});
    EXPECT_GT(lines.LineCount(), 1);
    for (const int32_t end : lines.lineEnds)
        EXPECT_TRUE(size_t(end) == thai.size() || !ShapedLine::IsMark(thai[size_t(end)])) << end;
    AssetSource::Set(nullptr);
}

TEST(TextTest, WhatIsNoFontIsAnError) {
    EXPECT_THROW(Font("Bad", "no font"), std::runtime_error);
}

} // namespace client
