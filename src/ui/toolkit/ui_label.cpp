/*
 * Turns a label's text into coloured letter rectangles and tells where its characters stand.
 * ReadCodes parts the text into plain characters and their colours, Lay breaks these into lines
 * and keeps the result until the text or a setting changes, and Fill draws it from the font's
 * atlas. Questions about size and place go through Lay first, so they needn't wait for drawing.
 * The layout counts in pixels of the letter size, and m_Unit turns these into the label's units.
 * TypewriterEffect uncovers the letters by raising the visible count.
 */
#include "ui/toolkit/ui_label.h"

#include "core/clock.h"
#include "ui/toolkit/ui_panel.h"

#include <algorithm>
#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(UILabel, m_Text, m_Font, m_FontSize, m_HasCodes, m_Overflow, m_Align, m_Anchor,
                        m_LineSpacing, m_MaxLineCount, m_Effect, m_EffectColor, m_EffectDistance)
CLIENT_COMPONENT_FIELDS(TypewriterEffect, m_CharsPerSecond, m_OnFinished)
CLIENT_COMPONENT_METHODS(TypewriterEffect, ResetToBeginning, Finish)

// ---- colours in the text

// "[-]" or "[ff0000]", and for the latter its colour.
static bool ReadCode(std::u32string_view text, size_t& length, bool& isEnd, Color& color) {
    if (text.starts_with(U"[-]")) {
        length = 3;
        return isEnd = true;
    }
    if (text.size() < 8 || text[0] != '[' || text[7] != ']')
        return false;
    int32_t digits[6];
    for (size_t i = 0; i < 6; ++i) {
        char32_t c = text[i + 1] | 0x20; // small letters; digits stay
        digits[i] = c >= '0' && c <= '9'   ? int32_t(c - '0')
                    : c >= 'a' && c <= 'f' ? int32_t(c - 'a' + 10)
                                           : -1;
        if (digits[i] < 0)
            return false;
    }
    // Two digits make a channel: "[ff8000]" gives 255/255, 128/255 and 0. Alpha stays 1, so
    // transparency comes from the label's own colour alone.
    auto part = [&](size_t i) { return float(digits[i] * 16 + digits[i + 1]) / 255; };
    color = {part(0), part(2), part(4), 1};
    length = 8;
    isEnd = false;
    return true;
}

// "a[ff0000]b[-]c" becomes "abc" in white, red and white. What isn't a whole code stays as text.
// Both lists grow together, because AddLetters looks up a colour by the character's index. White
// is never popped, so a surplus "[-]" does no harm.
UILabel::Plain UILabel::ReadCodes() const {
    std::u32string all = TextLayout::Characters(m_Text);
    Plain plain;
    std::vector<Color> colors{{1, 1, 1, 1}}; // open ones, the innermost last
    for (size_t i = 0; i < all.size();) {
        size_t length = 1;
        bool isEnd = false;
        Color color;
        if (m_HasCodes && ReadCode(std::u32string_view(all).substr(i), length, isEnd, color)) {
            if (!isEnd)
                colors.push_back(color);
            else if (colors.size() > 1)
                colors.pop_back();
        } else {
            plain.characters += all[i];
            plain.colors.push_back(colors.back());
        }
        i += length;
    }
    return plain;
}

// Text, size, overflow and alignment stay this label's own.
void UILabel::CopyLook(const UILabel& other) {
    m_Font = other.m_Font;
    m_FontSize = other.m_FontSize;
    m_LineSpacing = other.m_LineSpacing;
    m_Effect = other.m_Effect;
    m_EffectColor = other.m_EffectColor;
    m_EffectDistance = other.m_EffectDistance;
    SetColor(other.GetColor());
    MarkAsChanged();
}

int32_t UILabel::CharacterCount() const {
    return int32_t(ReadCodes().characters.size());
}

// ---- layout

Font* UILabel::FindFont() {
    if (!m_Font && !m_IsFontMissing) {
        m_Font = Font::Default();
        m_IsFontMissing = !m_Font; // looking for it is logged each time
    }
    return m_Font.get();
}

// The width goes in as pixels of the letter size: 200 units at font size 20 and letter size 30 are
// 200.5 / (20 / 30), about 301. A width of 0 sets no limit.
TextLayout UILabel::LayOut(Font& font, int32_t letterSize) const {
    float unit = float(m_FontSize) / float(letterSize);
    // Half a unit more, since letters of other sizes are a little wider or narrower.
    float width = m_Overflow == UIOverflow::RESIZE_FREELY ? 0 : (float(m_Width) + 0.5f) / unit;
    return TextLayout(font, m_Plain.characters, {letterSize, m_LineSpacing, width, m_Align});
}

// Whatever the line breaks depend on besides the text has to be in here, or Lay would keep an old
// layout. The anchor and the line limit are missing because they are read only when letters are
// placed.
UILabel::Setting UILabel::CurrentSetting(const Font& font) const {
    return {&font,         m_FontSize, m_Width,    m_Height, m_PixelsPerUnit,
            m_LineSpacing, m_HasCodes, m_Overflow, m_Align};
}

void UILabel::Lay(Font& font) {
    if (m_LaidText == m_Text && m_LaidSetting == CurrentSetting(font))
        return;
    m_Plain = ReadCodes();
    int32_t fontSize = std::max(m_FontSize, 1);
    // Letters are made in the size they have on the screen: 20 units at 1.5 pixels each give 30,
    // and m_Unit 20 / 30. Beyond the limits m_Unit stretches them instead.
    m_LetterSize = std::clamp(int32_t(std::lround(float(fontSize) * m_PixelsPerUnit)), 6, 200);
    m_Unit = float(fontSize) / float(m_LetterSize);
    m_Layout = LayOut(font, m_LetterSize);
    if (m_Overflow == UIOverflow::SHRINK_CONTENT) {
        // m_Unit stays as it is, so a smaller size really looks smaller: from 30 down to 27 at 20
        // / 30 makes 18 units instead of 20. Each try breaks the lines anew, as more letters fit
        // into one. It ends at 6 even if the text is still too large.
        for (int32_t size = m_LetterSize; size > 6; --size) {
            float room = float(m_Height) + 1;
            if (m_Layout.size.y * m_Unit <= room && m_Layout.size.x * m_Unit <= float(m_Width) + 1)
                break;
            // Smaller letters on the screen, of the same number of units each.
            m_Layout = TextLayout(font, m_Plain.characters,
                                  {size - 1, m_LineSpacing, (float(m_Width) + 0.5f) / m_Unit, m_Align});
        }
    } else if (m_Overflow != UIOverflow::CLAMP_CONTENT) {
        m_Height = std::max(int32_t(std::ceil(m_Layout.size.y * m_Unit)), 1);
        if (m_Overflow == UIOverflow::RESIZE_FREELY)
            m_Width = std::max(int32_t(std::ceil(m_Layout.size.x * m_Unit)), 1);
    }
    m_LaidText = m_Text;
    // Taken before the resizing, it would differ at the next call, and the same text would be laid
    // out again.
    m_LaidSetting = CurrentSetting(font); // with the size that the text gave it
}

// The upper left corner of the text block, in units; lines go down from it. Where the text is
// larger than the label, the free room is negative, and a centred text stands out equally on both
// sides.
Vector2 UILabel::Origin() const {
    Vector2 low = LowCorner(), high = HighCorner(),
            free{float(m_Width) - m_Layout.size.x * m_Unit, float(m_Height) - m_Layout.size.y * m_Unit};
    float across = m_Align == TextAlign::LEFT ? 0 : m_Align == TextAlign::RIGHT ? 1 : 0.5f;
    return {low.x + free.x * across, high.y - free.y * (1 - PartOf(m_Anchor).y)};
}

// ---- drawing

bool UILabel::IsOutdated(float pixelsPerUnit) {
    // While the interface grows or shrinks, letters of nearly the right size serve.
    if (std::abs(pixelsPerUnit - m_PixelsPerUnit) > 0.02f * m_PixelsPerUnit) {
        m_PixelsPerUnit = pixelsPerUnit;
        return true;
    }
    // Fill left the shape empty then, so it has to be filled once the label is back in sight.
    if (m_IsOutOfSight && IsInSight()) {
        m_IsOutOfSight = false;
        return true;
    }
    // The atlas may have started anew for another label's letters, and the rectangles of this one
    // would then show wrong parts of it.
    return m_Font && std::exchange(m_AtlasCount, m_Font->AtlasCount()) != m_Font->AtlasCount();
}

// Goes by the last layout, so Fill calls Lay before it. Without a panel the label counts as in
// sight.
bool UILabel::IsInSight() const {
    const Vector2 room{float(m_FontSize), float(m_FontSize)}; // for signs that stand out, and effects
    const Vector2 size = m_Layout.size * m_Unit, low = Origin() - Vector2{0, size.y};
    return !Panel() || Panel()->Shows(PlaceInPanel(), low - room, low + size + room);
}

void UILabel::Fill(WidgetShape& shape, WidgetLook& look, Color color) {
    Font* font = FindFont();
    if (!font)
        return;
    Lay(*font);
    // A long list's letters would fill the atlas, though few of them show.
    m_IsOutOfSight = !IsInSight();
    if (m_IsOutOfSight)
        return;
    // When the atlas starts anew halfway, the letters so far are no longer where they were.
    do {
        m_AtlasCount = font->AtlasCount();
        shape.Clear();
        AddAllLetters(shape, color);
    } while (m_AtlasCount != font->AtlasCount());
    look.texture = font->Atlas();
}

// The effect goes in before the letters, so that they cover it, and takes on the label's alpha to
// fade with it.
void UILabel::AddAllLetters(WidgetShape& shape, Color color) const {
    Color effect = m_EffectColor;
    effect.a *= color.a;
    if (m_Effect == UITextEffect::SHADOW) {
        AddLetters(shape, effect, {m_EffectDistance.x, -m_EffectDistance.y}, true);
    } else if (m_Effect == UITextEffect::OUTLINE) {
        // 0.7 is about the root of one half, so the slanting copies lie as far out as the straight
        // ones.
        for (Vector2 way : {Vector2{1, 0},
                            {-1, 0},
                            {0, 1},
                            {0, -1},
                            {0.7f, 0.7f},
                            {-0.7f, 0.7f},
                            {0.7f, -0.7f},
                            {-0.7f, -0.7f}})
            AddLetters(shape, effect, {way.x * m_EffectDistance.x, way.y * m_EffectDistance.y}, true);
    }
    AddLetters(shape, color, {}, false);
}

void UILabel::AddLetters(WidgetShape& shape, Color color, Vector2 shift, bool isEffect) const {
    Vector2 origin = Origin() + shift;
    float lineHeight = m_Layout.lineEnds.empty() ? 0 : m_Layout.size.y / float(m_Layout.LineCount());
    int32_t lineLimit = m_MaxLineCount > 0 ? m_MaxLineCount : m_Layout.LineCount();
    // Only whole lines show, but at least one: a height of 50 with lines of 20 units leaves 51 /
    // 20, so 2.
    if (m_Overflow == UIOverflow::CLAMP_CONTENT && lineHeight > 0)
        lineLimit = std::min(lineLimit, std::max(int32_t((float(m_Height) + 1) / (lineHeight * m_Unit)), 1));
    // The first character that no longer shows. With line ends 5 and 9 and a limit of one line it
    // is 5, and characters 0 to 4 remain.
    int32_t end =
        lineLimit < m_Layout.LineCount() ? m_Layout.lineEnds[size_t(std::max(lineLimit, 1) - 1)] : INT32_MAX;
    if (m_VisibleCount >= 0)
        end = std::min(end, m_VisibleCount);
    for (const TextLayout::Letter& letter : m_Layout.letters) {
        if (letter.character >= end) // those that run from the right come last first
            continue;
        const Glyph& glyph = m_Font->Picture(letter.letter);
        if (glyph.size.x == 0)
            continue;
        Vector2 low = origin + (letter.position + glyph.offset) * m_Unit;
        Color own = isEffect ? color : color * m_Plain.colors[size_t(letter.character)];
        shape.AddRectangle(low, low + glyph.size * m_Unit, glyph.rect, own);
    }
}

// Where the text decides the size, it is laid out here already, without waiting for Fill.
void UILabel::UpdateSize() {
    bool isOwnSize = m_Overflow == UIOverflow::RESIZE_FREELY || m_Overflow == UIOverflow::RESIZE_HEIGHT;
    if (Font* font = isOwnSize && IsChanged() ? FindFont() : nullptr)
        Lay(*font);
}

// ---- questions

std::string UILabel::ProcessedText() {
    if (Font* font = FindFont())
        Lay(*font);
    std::u32string text = m_Plain.characters;
    // From the back, so that an inserted break doesn't shift the ends still to come. An end of 4
    // turns "abcdefg" into "abcd\nefg"; a break that the text has itself isn't doubled.
    for (size_t line = m_Layout.lineEnds.size(); line-- > 1;) {
        auto end = size_t(m_Layout.lineEnds[line - 1]);
        if (text[end] != '\n')
            text.insert(end, 1, '\n');
    }
    return TextLayout::TextOf(text);
}

int32_t UILabel::LineCount() {
    if (Font* font = FindFont())
        Lay(*font);
    return std::max(m_Layout.LineCount(), 1);
}

Vector2 UILabel::PrintedSize() {
    if (Font* font = FindFont())
        Lay(*font);
    return m_Layout.size * m_Unit;
}

float UILabel::LineHeight() {
    return PrintedSize().y / float(std::max(m_Layout.LineCount(), 1));
}

Vector2 UILabel::CaretPosition(int32_t character) {
    // Called for the layout it brings up to date, not for the size.
    PrintedSize();
    if (m_Layout.carets.empty())
        return Origin();
    auto last = int32_t(m_Layout.carets.size()) - 1;
    return Origin() + m_Layout.carets[size_t(std::clamp(character, 0, last))] * m_Unit;
}

std::vector<UILabel::Line> UILabel::LinesUnder(int32_t begin, int32_t end) {
    const float lineHeight = LineHeight();
    std::vector<Line> lines;
    for (const TextLayout::Letter& letter : m_Layout.letters) {
        if (letter.character < begin || letter.character >= end)
            continue;
        const Glyph& glyph = m_Font->Picture(letter.letter);
        if (glyph.size.x == 0)
            continue;
        const float low = Origin().y + m_Layout.carets[size_t(letter.character)].y * m_Unit - lineHeight;
        const float left = Origin().x + (letter.position.x + glyph.offset.x) * m_Unit,
                    right = left + glyph.size.x * m_Unit;
        if (lines.empty() || lines.back().start.y != low)
            lines.push_back({{left, low}, 0});
        Line& line = lines.back();
        // Letters that run from the right come last first, so a line may grow at either end. Its
        // right end is taken before the start moves: 10 to 15 joined by 4 to 10 becomes start 4,
        // length 11.
        const float lineEnd = std::max(line.start.x + line.length, right);
        line.start.x = std::min(line.start.x, left);
        line.length = lineEnd - line.start.x;
    }
    return lines;
}

int32_t UILabel::CharacterAt(Vector2 point) {
    float lineHeight = LineHeight(), nearest = 1e30f;
    int32_t found = 0;
    for (size_t i = 0; i < m_Layout.carets.size(); ++i) {
        Vector2 caret = Origin() + m_Layout.carets[i] * m_Unit;
        float down = caret.y - lineHeight / 2 - point.y, along = caret.x - point.x;
        // A caret 90 units aside in the touched line (8100) beats one straight above that is 10
        // units off (10000).
        float distance = down * down * 100 + along * along; // the line counts first
        if (distance < nearest) {
            nearest = distance;
            found = int32_t(i);
        }
    }
    return found;
}

// ---- writing

void TypewriterEffect::Animate() {
    auto label = GetComponent<UILabel>();
    if (!label)
        return;
    int32_t count = label->CharacterCount();
    // After Finish this holds in every frame, so m_OnFinished isn't called again.
    if (m_Written >= float(count))
        return;
    // Fractions add up: 20 a second at frames of 0.02 make 0.4 each, and the first letter shows in
    // the third.
    m_Written += Clock::DeltaTime() * float(m_CharsPerSecond);
    if (m_Written >= float(count))
        return Finish();
    label->SetVisibleCount(int32_t(m_Written));
}

void TypewriterEffect::Finish() {
    m_Written = 1e9f;
    // Lifts the limit before the callbacks run, so they find the whole text showing.
    OnDisable();
    m_OnFinished();
}

void TypewriterEffect::OnDisable() {
    if (auto label = GetComponent<UILabel>())
        label->SetVisibleCount(-1);
}

} // namespace client
