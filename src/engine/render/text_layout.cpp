/*
 * Lays a text out in lines, with a place for each letter and caret. The constructor goes from line
 * to line: at a paragraph's beginning it works out the reading levels and readies the LineBreaker,
 * which then tells where each line ends. PlaceShaped places the lines of a paragraph that needs
 * shaping, PlacePlain the others, and both append to the same letters and carets. Align comes
 * last, because it needs the widest line. Places in the text count whole characters, not UTF-16
 * units.
 */
#include "engine/render/text_layout.h"

#include "core/text.h"
#include "engine/render/text_shaper.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace client {

namespace {

// Chinese and the like, written without spaces; Korean has them.
bool IsIdeograph(char32_t c) {
    return c >= 0x2E80 && !(c >= 0xAC00 && c <= 0xD7FF);
}

constexpr std::u32string_view CLOSING = U"!%),.:;?]}¢°’”‰›℃、。〉》」』】〕〗〞︰！％），．：；？］｝〜～…—·";
constexpr std::u32string_view OPENING = U"$([{£¥‘“‹〈《「『【〔〖（［｛￥";

// Tells whether a line may start with `after`. In a row of blanks only the last allows it, so they
// all stay on the line before. Otherwise a closing mark can't start a line, nor an opening one end
// it.
bool CanBreakBetween(char32_t before, char32_t after) {
    if (before == ' ')
        return after != ' ';
    if (CLOSING.find(after) != CLOSING.npos || after == ' ' || OPENING.find(before) != OPENING.npos)
        return false;
    return IsIdeograph(before) || IsIdeograph(after);
}

class LineBreaker {
public:
    LineBreaker(Font& font, const std::u32string& text, const TextStyle& style)
        : m_Font(font), m_Text(text), m_Style(style) {}

    // To be called where one begins; without levels its letters just stand side by side.
    void StartParagraph(size_t begin, std::u32string_view paragraph,
                        const std::optional<TextLevels>& levels) {
        m_Paragraph = begin;
        m_Characters = paragraph;
        // Left empty, they tell AdvanceOf and IsWithinLetter that the paragraph is plain.
        m_Advances.clear();
        if (levels && m_Style.maxWidth > 0) {
            m_Advances =
                ShapedLine(m_Font, paragraph, levels->OfLine(0, paragraph.size()), m_Style.fontSize).advances;
            m_LetterBounds = ShapedLine::LetterBounds(paragraph);
        }
    }

    // The end of the line that begins at `begin`.
    size_t EndOf(size_t begin) {
        if (m_Style.maxWidth <= 0)
            return std::min(m_Text.find(U'\n', begin), m_Text.size());
        float width = 0;
        size_t lastBreak = begin;
        for (size_t i = begin; i < m_Text.size(); ++i) {
            if (m_Text[i] == '\n')
                return i;
            // Asked before the character's width is added, so that one that doesn't fit can itself
            // start the next line. With 10 pixels for each character and a maxWidth of 35, "ab cd"
            // reaches 40 at the "c" and ends at 3, behind the blank.
            if (i > begin && CanBreakBetween(m_Text[i - 1], m_Text[i]) && !IsWithinLetter(i))
                lastBreak = i;
            width += AdvanceOf(i);
            // A space may hang over the edge. A word longer than a line is broken where it must be.
            if (width > m_Style.maxWidth && m_Text[i] != ' ' && i > begin) {
                // At least one character stays on the line, even one wider than maxWidth, or the
                // constructor's loop would not get on.
                while (i > begin + 1 && IsWithinLetter(i))
                    --i;
                return lastBreak > begin ? lastBreak : i;
            }
        }
        return m_Text.size();
    }

private:
    // Letters that join are narrower than by themselves.
    float AdvanceOf(size_t character) {
        const size_t place = character - m_Paragraph;
        return m_Advances.empty() ? m_Font.Advance(m_Font.FindIn(m_Characters, place, m_Style.fontSize))
                                  : m_Advances[place];
    }
    // Marks stay with what they stand on, and flags are two characters.
    bool IsWithinLetter(size_t character) const {
        // Without advances the bounds may still be a former paragraph's, so the advances are asked
        // first. The search needs the ascending order in which LetterBounds gives them.
        return !m_Advances.empty() && !std::ranges::binary_search(m_LetterBounds, character - m_Paragraph);
    }

    Font& m_Font;
    const std::u32string& m_Text;
    const TextStyle& m_Style;
    size_t m_Paragraph = 0;           // where it begins
    std::u32string_view m_Characters; // the paragraph's
    std::vector<float> m_Advances;    // none where each character is a letter
    std::vector<size_t> m_LetterBounds;
};

} // namespace

std::u32string TextLayout::Characters(std::string_view text) {
    std::u32string characters;
    for (char16_t unit : Text::ToUtf16(text)) {
        // U+1F600 comes as D83D and DE00: 0x3D shifted by 10 bits, plus 0x200 and 0x10000.
        if ((unit & 0xFC00) == 0xDC00 && !characters.empty()) // the second half of one beyond U+FFFF
            characters.back() = 0x10000 + ((characters.back() & 0x3FF) << 10) + (unit & 0x3FF);
        else
            characters += unit;
    }
    return characters;
}

std::string TextLayout::TextOf(std::u32string_view characters) {
    std::u16string units;
    for (char32_t c : characters) {
        // 0xD7C0 is 0xD800 less the 0x40 that 0x10000 leaves after the shift: 0x1F600 gives 0x7D
        // and so D83D.
        if (c >= 0x10000)
            units += char16_t(0xD7C0 + (c >> 10));
        units += c >= 0x10000 ? char16_t(0xDC00 + (c & 0x3FF)) : char16_t(c);
    }
    return Text::FromUtf16(units);
}

TextLayout::LineEnd TextLayout::PlacePlain(Font& font, std::u32string_view line, int32_t fontSize,
                                           size_t first, Vector2 start, float top) {
    LineEnd end;
    for (size_t i = 0; i < line.size(); ++i) {
        const FontLetter letter = font.FindIn(line, i, fontSize);
        carets.push_back({end.x, top});
        letters.push_back({start + Vector2{end.x, 0}, letter, int32_t(first + i)});
        end.x += font.Advance(letter);
        // Blanks at the end move the caret but don't count for the width by which the line is
        // aligned.
        if (line[i] != ' ')
            end.width = end.x;
    }
    return end;
}

TextLayout::LineEnd TextLayout::PlaceShaped(Font& font, std::u32string_view line,
                                            const std::vector<int8_t>& levels, int32_t fontSize, size_t first,
                                            Vector2 start, float top) {
    const ShapedLine shaped(font, line, levels, fontSize);
    for (size_t i = 0; i < line.size(); ++i)
        carets.push_back({shaped.carets[i], top});
    for (const ShapedLine::Letter& letter : shaped.letters)
        letters.push_back({start + letter.position,
                           {uint16_t(letter.face), uint16_t(fontSize), letter.glyph},
                           int32_t(first + letter.character)});
    // The shaped line has one caret more than it has characters; the constructor places this last
    // one.
    return {shaped.carets.back(), shaped.width};
}

void TextLayout::Align(const std::vector<Line>& lines, TextAlign align) {
    size_t letter = 0, caret = 0;
    for (const Line& line : lines) {
        // Measured against the widest line, not maxWidth. For centred lines the half is rounded
        // down, to shift by whole pixels: 51 free ones give 25.
        float free = size.x - line.width;
        // Those to be read from the right begin below each other, too.
        float shift = align == TextAlign::CENTER                      ? std::floor(free / 2)
                      : align == TextAlign::RIGHT || line.isFromRight ? free
                                                                      : 0;
        for (; letter < line.letterEnd; ++letter)
            letters[letter].position.x += shift;
        for (; caret < line.caretEnd; ++caret)
            carets[caret].x += shift;
    }
}

TextLayout::TextLayout(Font& font, const std::u32string& characters, const TextStyle& style) {
    LineBreaker breaker(font, characters, style);
    float lineHeight = std::round(font.LineHeight(style.fontSize) * style.lineSpacing);
    float baseline = -std::round(font.Ascent(style.fontSize));
    std::vector<Line> lines;
    float top = 0;
    size_t paragraph = 0;             // where the line's begins
    std::optional<TextLevels> levels; // of it; none where letters just stand side by side
    // `begin` may equal the text's size, so an empty text has one line and "a\n" has two, the
    // second empty.
    for (size_t begin = 0; begin <= characters.size();) {
        if (begin == 0 || characters[begin - 1] == '\n') {
            paragraph = begin;
            const auto text =
                std::u32string_view(characters).substr(begin, characters.find(U'\n', begin) - begin);
            levels = ShapedLine::IsNeededFor(text) ? std::optional<TextLevels>(text) : std::nullopt;
            breaker.StartParagraph(begin, text, levels);
        }
        const size_t end = breaker.EndOf(begin);
        std::u32string_view line(characters.data() + begin, end - begin);
        const bool isNewLine = end < characters.size() && characters[end] == '\n',
                   isBroken = end < characters.size() && !isNewLine;
        size_t blanks = 0; // at which it breaks: from the right they would stand before its left end
        // One character is left even of a line of blanks alone, since ShapedLine can't do with an
        // empty line.
        while (levels && isBroken && blanks + 1 < line.size() && line[line.size() - 1 - blanks] == ' ')
            ++blanks;
        line.remove_suffix(blanks);
        const auto [x, width] =
            levels ? PlaceShaped(font, line, levels->OfLine(begin - paragraph, end - blanks - paragraph),
                                 style.fontSize, begin, {0, baseline}, top)
                   : PlacePlain(font, line, style.fontSize, begin, {0, baseline}, top);
        // In all there is one caret for each character and one behind the last. The "\n" gets its
        // own here, but a line broken for its width gets none, because the next line's first
        // character brings it: "ab\nc" has 3 and 2.
        carets.insert(carets.end(), blanks + !isBroken, {x, top}); // also behind everything
        lines.push_back({letters.size(), carets.size(), width, levels && levels->IsFromRight()});
        lineEnds.push_back(int32_t(end));
        size.x = std::max(size.x, width);
        baseline -= lineHeight;
        top -= lineHeight;
        if (end == characters.size())
            break;
        begin = end + isNewLine;
    }
    size.y = lineHeight * float(lines.size());
    Align(lines, style.align);
}

} // namespace client
