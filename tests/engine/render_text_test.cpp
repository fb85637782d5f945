/*
 * Lays out and shapes texts and checks where lines break, which glyphs are chosen and what the
 * atlas of glyph pictures keeps. Layout tests compare carets, line ends and letter positions;
 * atlas tests ask a Font for many pictures and look at the atlas afterwards. Tests with
 * SourceAssets register a local object as the asset source before they ask for the main font, and
 * must take it away before that object ends. Some texts come twice, once with an emoji, so that
 * plain and shaped lines have to agree.
 */
#include "core/clock.h"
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
    TextStyle style{20, 1, 8 * font.Advance(font.Find(U'部', 20)), TextAlign::LEFT};
    // A line break at the very end still opens a line, so "a\n\nb\n" has an empty second and an
    // empty fourth one. A word wider than the line is split inside.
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
    // Letter 7 is the eighth character, just before the stop. y falls from line to line, so it has
    // to be well below letter 6.
    EXPECT_LT(stop.letters[7].position.y, stop.letters[6].position.y - 10);
}

// As texts do that show together: when the atlas starts anew, they ask for all of their pictures again.
static void Show(Font& font, char32_t first, int32_t count, int32_t pixelSize) {
    constexpr int32_t MOST_TRIES = 8;
    // A whole pass without a new atlas means that all pictures are in it at once. Starting at -1
    // forces a first pass; the limit ends the loop when the letters keep pushing each other out.
    for (int32_t atlas = -1, tries = 0; atlas != font.AtlasCount(); ++tries) {
        ASSERT_LT(tries, MOST_TRIES) << count << " letters of " << pixelSize << " pixels";
        atlas = font.AtlasCount();
        for (int32_t i = 0; i < count; ++i)
            font.Picture(font.Find(first + char32_t(i), pixelSize));
    }
}

TEST(TextTest, WhatShowsTogetherStaysTogetherInTheAtlas) {
    // The coarseness is how many pixels of text one pixel of the atlas stands for: 10000 letters
    // of 52 pixels are kept at half size, while size.x still counts text pixels.
    for (const auto& [count, pixelSize, coarseness] :
         {std::tuple(800, 40, 1), {200, 256, 1}, {10000, 52, 2}}) {
        Font font("Font", FontBytes());
        Show(font, 0x4E00, count, pixelSize);
        const Glyph& glyph = font.Picture(font.Find(0x4E00 + 100, pixelSize));
        EXPECT_NEAR(glyph.size.x, 0.9f * float(pixelSize), 0.1f * float(pixelSize));
        EXPECT_EQ(glyph.rect.width * float(font.Atlas()->Width() * coarseness), glyph.size.x);
    }
}

TEST(TextTest, LettersOfLongAgoGiveWay) {
    constexpr int32_t COUNT = 300, A_WHILE = 1000; // letters, frames
    Font font("Font", FontBytes());
    const int32_t size = font.Atlas()->Width();
    for (int32_t round = 0; round < 10; ++round) {
        // Every round shows letters that are new: 3000 in all, of which 300 are in use at a time.
        // If the old ones did not give way, the atlas would have to grow.
        Show(font, 0x4E00 + char32_t(round * COUNT), COUNT, 40);
        for (int32_t i = 0; i < A_WHILE; ++i)
            Clock::StartFrame();
    }
    EXPECT_EQ(font.Atlas()->Width(), size);
}

TEST(TextTest, WhatATypefaceHasNoPictureForComesFromAnother) {
    SourceAssets assets;
    AssetSource::Set(&assets);
    const std::shared_ptr<Font> font = SourceAssets::MainFont();
    constexpr int32_t SIZE = 30;
    const auto isSeen = [&](const FontLetter& letter) { return font->Picture(letter).size.x > 0; };
    // The second one is shaped.
    for (const std::u32string text : {U"30℃ 86℉ ⅤⅩ nǐ hǎo ǒǔǘǚǜ ‾∼Å", U"30℃ 86℉ ⅤⅩ nǐ hǎo ǒǔǘǚǜ ‾∼Å 😀"})
        for (const TextLayout::Letter& letter :
             TextLayout(*font, text, {SIZE, 1, 0, TextAlign::LEFT}).letters)
            EXPECT_EQ(isSeen(letter.letter), text[size_t(letter.character)] != ' ')
                << uint32_t(text[size_t(letter.character)]);
    for (const char32_t blank : std::u32string_view(U" \u00a0\u2003\u200b\u3000\u3164\ufeff")) {
        EXPECT_TRUE(font->Has(blank)) << uint32_t(blank);
        EXPECT_FALSE(isSeen(font->Find(blank, SIZE))) << uint32_t(blank);
    }
    for (const char32_t spoilt :
         std::u32string_view(U"½¾⅜ǖờỡ")) // one sees half of them there, or another letter
        EXPECT_GT(font->Find(spoilt, SIZE).face, 0) << uint32_t(spoilt);
    // A wave dash is drawn with the glyph of the full-width tilde, in plain and in shaped lines
    // alike.
    for (const std::u32string text : {U"〜", U"〜😀"})
        EXPECT_EQ(TextLayout(*font, text, {SIZE, 1, 0, TextAlign::LEFT}).letters[0].letter.glyph,
                  font->Find(U'～', SIZE).glyph);
    AssetSource::Set(nullptr);
}

TEST(TextTest, QuotesAreWideAmongChineseLettersOnly) {
    SourceAssets assets;
    AssetSource::Set(&assets);
    const std::shared_ptr<Font> font = SourceAssets::MainFont();
    constexpr int32_t SIZE = 30;
    // Gives one 'n' or 'w' for each quote or apostrophe, in reading order. The width is the step
    // between the carets before and after it; less than 21 pixels at size 30 counts as narrow.
    const auto widthsIn = [&](const std::u32string& text) {
        const TextLayout line(*font, text, {SIZE, 1, 0, TextAlign::LEFT});
        std::string widths;
        for (size_t i = 0; i < text.size(); ++i)
            if (text[i] >= U'‘' && text[i] <= U'”')
                widths += line.carets[i + 1].x - line.carets[i].x < 0.7f * SIZE ? 'n' : 'w';
        return widths;
    };
    // The apostrophe in don’t stays narrow even where the quotes around it are wide, as in "wnw".
    // Korean takes narrow quotes, Japanese wide ones.
    for (const auto& [text, widths] : std::initializer_list<std::pair<const char32_t*, const char*>>{
             {U"“don’t”", "nnn"},
             {U"“don’t” 😀", "nnn"},
             {U"“도끼”", "nn"},
             {U"他说：“你好”", "ww"},
             {U"他说：“你好”😀", "ww"},
             {U"他说：“don’t”", "wnw"},
             {U"“さくら”", "ww"},
         })
        EXPECT_EQ(widthsIn(text), widths) << TextLayout::TextOf(text);
    AssetSource::Set(nullptr);
}

// As it reads from left to right, line by line.
static std::u32string SeenIn(Font& font, const std::u32string& text, float maxWidth = 0) {
    const TextLayout layout(font, text, {30, 1, maxWidth, TextAlign::LEFT});
    std::vector<TextLayout::Letter> letters = layout.letters;
    // What has no picture, such as a blank, is dropped, hence the expected texts without blanks.
    std::erase_if(letters, [&](const auto& letter) { return font.Picture(letter.letter).size.x == 0; });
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
    for (const char32_t letter : std::u32string_view(U"Oakአאשم钟หहिไ🔥🐺😀❤🥰বதతગಕമਪଓසမខ"))
        EXPECT_TRUE(font->Has(letter)) << uint32_t(letter);
    EXPECT_FALSE(font->Has(U'ꔀ'));

    // Hebrew from the right, with numbers as everybody writes them, after a name that isn't.
    EXPECT_EQ(SeenIn(*font, U"Oak שלום 12"), U"Oak12םולש");
    const TextLayout line(*font, U"Oak שלום 12", {SIZE, 1, 0, TextAlign::LEFT});
    // These carets stand before and after the first Hebrew letter; the later one is further left.
    EXPECT_GT(line.carets[4].x, line.carets[5].x);
    // A player's words follow their first letter, in all their lines.
    EXPECT_EQ(SeenIn(*font, U"שלום Oak!"), U"!Oakםולש");
    EXPECT_EQ(SeenIn(*font, U"שלום Oak, Fir!", 150), U"Oak,םולש/!Fir");
    // Even with LEFT, a Hebrew line starts at the right edge of the whole text, also where it is
    // shorter than the widest line. Characters 0, 5 and 15 begin the three lines.
    const TextLayout lines(*font, U"שלום\nשלום שלום\nOak", {SIZE, 1, 0, TextAlign::LEFT});
    EXPECT_EQ(lines.carets[0].x, lines.size.x);
    EXPECT_EQ(lines.carets[5].x, lines.size.x);
    EXPECT_EQ(lines.carets[15].x, 0);
    const float word = TextLayout(*font, U"שלום", {SIZE, 1, 0, TextAlign::LEFT}).size.x;
    const TextLayout broken(*font, U"שלום שלום", {SIZE, 1, word + 1, TextAlign::LEFT});
    EXPECT_EQ(broken.LineCount(), 2);
    EXPECT_EQ(broken.size.x, word); // without the blank between them
    EXPECT_EQ(broken.carets.size(), 10u);
    // A sentence of the game keeps its order around names, whichever comes first.
    const std::string sentence = Text::Isolate("אריה") + " fells " + Text::Isolate("דוד 7") + ".";
    EXPECT_EQ(SeenIn(*font, TextLayout::Characters(sentence)), U"היראfells7דוד.");

    // Arabic letters join, and what stands in the middle looks another way than at the end.
    const ShapedLine arabic(*font, U"ببب", TextLevels(U"ببب").OfLine(0, 3), SIZE);
    // Shaped letters come from left to right, so the first one is the last character read. All
    // three are the same letter, in its final, middle and initial shape.
    ASSERT_EQ(arabic.letters.size(), 3u);
    EXPECT_EQ(arabic.letters[0].character, 2u);
    EXPECT_NE(arabic.letters[0].glyph, arabic.letters[1].glyph);
    EXPECT_NE(arabic.letters[1].glyph, arabic.letters[2].glyph);

    // Urdu, Persian, Pashto and Kurdish words are of one typeface each, in which they join.
    for (const std::u32string word : {U"شہباز", U"علی\u200cرضا", U"ګلالۍ", U"هێمن", U"ہے۔", U"محمد"}) {
        // Choosing a typeface letter by letter would tear a word apart wherever one of them lacks
        // a letter. Glyph 0 is what a typeface shows for a letter it doesn't have.
        const ShapedLine shaped(*font, word, TextLevels(word).OfLine(0, word.size()), SIZE);
        for (const ShapedLine::Letter& letter : shaped.letters) {
            EXPECT_EQ(letter.face, shaped.letters[0].face) << TextLayout::TextOf(word);
            EXPECT_NE(letter.glyph, 0u) << TextLayout::TextOf(word);
        }
    }

    // A Hindi vowel that is read after its consonant stands before it.
    const ShapedLine hindi(*font, U"कि", TextLevels(U"कि").OfLine(0, 2), SIZE);
    ASSERT_EQ(hindi.letters.size(), 2u);
    EXPECT_EQ(hindi.letters[1].glyph, font->Face(hindi.letters[1].face).GlyphOf(U'क'));

    AssetSource::Set(nullptr);
}

TEST(TextTest, LinesAreFilled) {
    SourceAssets assets;
    AssetSource::Set(&assets);
    for (const char* text : {"محمد حسین", "नमस्ते क्षत्रिय", "Oak Leaf"}) { // the first two are narrow together
        TextStyle style{30, 1, 0, TextAlign::LEFT};
        // The width measured without a limit must be just enough as a limit; with one pixel less,
        // the text needs a second line.
        style.maxWidth = TextLayout(*SourceAssets::MainFont(), text, style).size.x;
        EXPECT_EQ(TextLayout(*SourceAssets::MainFont(), text, style).LineCount(), 1) << text;
        style.maxWidth -= 1;
        EXPECT_EQ(TextLayout(*SourceAssets::MainFont(), text, style).LineCount(), 2) << text;
    }
    AssetSource::Set(nullptr);
}

TEST(TextTest, LinesEndBetweenLetters) {
    SourceAssets assets;
    AssetSource::Set(&assets);
    for (const std::u32string text : {U"ที่นี่ที่นี่ที่นี่", U"Oak 🇫🇷🇩🇪🇫🇷🇩🇪", U"1️⃣2️⃣3️⃣👍🏽👍🏽"}) {
        // The places between what a reader takes for single letters, which may be several code
        // points: a flag has two, a keycap three. They must come sorted for the binary search
        // below.
        const std::vector<size_t> bounds = ShapedLine::LetterBounds(text);
        for (float width = 40; width < 60; width += 4) {
            const TextLayout lines(*SourceAssets::MainFont(), text, {20, 1, width, TextAlign::LEFT});
            // With a single line, no break inside the text would be put to the test.
            EXPECT_GT(lines.LineCount(), 1);
            for (const int32_t end : lines.lineEnds)
                EXPECT_TRUE(std::ranges::binary_search(bounds, size_t(end)))
                    << TextLayout::TextOf(text) << " " << width << " " << end;
        }
    }
    AssetSource::Set(nullptr);
}

TEST(TextTest, WhatIsNoFontIsAnError) {
    // The constructor reads the bytes at once, so no unusable font comes into being.
    EXPECT_THROW(Font("Bad", "no font"), std::runtime_error);
}

} // namespace client
