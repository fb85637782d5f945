/*
 * Turns a line of mixed scripts and directions into placed glyphs, carets and advances, with
 * FriBidi for the reading order and HarfBuzz for the shapes. TextLevels gives each character of a
 * paragraph a level, odd where it reads from the right, and OfLine cuts out those of a line.
 * ShapedLine splits the line into runs, puts them in the order in which they show, adds their
 * glyphs from left to right and at last evens out the carets. A character's index in the line
 * serves as HarfBuzz's cluster, which ties each glyph to its caret and advance.
 */
#include "engine/render/text_shaper.h"

#include "core/shown_as.h"

#include <algorithm>
#include <fribidi/fribidi.h>
#include <harfbuzz/hb.h>
#include <memory>
#include <new>
#include <numeric>

namespace client {

namespace {

// All other characters stand side by side as they come.
constexpr std::pair<char32_t, char32_t> SHAPED[] = {{0x0300, 0x036F},   {0x0590, 0x109F},  {0x1780, 0x18AF},
                                                    {0x200B, 0x200F},   {0x202A, 0x202E},  {0x2060, 0x206F},
                                                    {0xFB1D, 0xFDFF},   {0xFE00, 0xFE0F},  {0xFE70, 0xFEFF},
                                                    {0x1F000, 0x1FFFF}, {0xE0000, 0xE0FFF}};

bool IsShaped(char32_t c) {
    // The first range must stay the lowest: what lies below it, such as plain Latin, is settled by
    // one comparison.
    return c >= SHAPED[0].first && std::ranges::any_of(SHAPED, [c](const auto& range) {
               return c >= range.first && c <= range.second;
           });
}

bool IsCommon(hb_script_t script) {
    return script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED;
}

} // namespace

TextLevels::TextLevels(std::u32string_view paragraph) : m_Paragraph(paragraph), m_Levels(paragraph.size()) {
    const std::vector<FriBidiChar> characters(paragraph.begin(), paragraph.end());
    const auto count = static_cast<FriBidiStrIndex>(paragraph.size());
    std::vector<FriBidiCharType> types(paragraph.size());
    fribidi_get_bidi_types(characters.data(), count, types.data());
    FriBidiParType direction = FRIBIDI_PAR_ON; // that of the first letter
    // The result is the highest level plus 1, so 0 stands for a failure. `direction` then holds
    // the one that was found.
    if (fribidi_get_par_embedding_levels_ex(types.data(), nullptr, count, &direction, m_Levels.data()) == 0)
        throw std::bad_alloc();
    m_Own = direction == FRIBIDI_PAR_RTL;
}

// Both ends count from the paragraph's beginning. In a paragraph read from the right, "ab " at a
// line's end goes from levels 2, 2, 2 to 2, 2, 1.
std::vector<int8_t> TextLevels::OfLine(size_t begin, size_t end) const {
    std::vector<int8_t> levels(m_Levels.begin() + static_cast<ptrdiff_t>(begin),
                               m_Levels.begin() + static_cast<ptrdiff_t>(end));
    for (size_t i = end; i > begin && m_Paragraph[i - 1] == ' '; --i)
        levels[i - 1 - begin] = m_Own; // the blanks at which it breaks stay at its end
    return levels;
}

// What is shaped at once.
struct ShapedLine::Run {
    size_t begin, end;
    FriBidiLevel level;
    size_t face;
    hb_script_t script;
};

bool ShapedLine::IsNeededFor(std::u32string_view paragraph) {
    return std::ranges::any_of(paragraph, &IsShaped);
}

// Gives where each letter begins and, last, the text's length: "e", U+0301 and "x" give 0, 2, 3,
// and an empty text just 0.
std::vector<size_t> ShapedLine::LetterBounds(std::u32string_view text) {
    // Without any letters of its own a font only joins what belongs together in all of them.
    static hb_font_t* const s_Empty = hb_font_create(hb_face_create(hb_blob_get_empty(), 0));
    std::vector<size_t> bounds{0}; // also where nothing shows
    const auto add = [&bounds](size_t bound) {
        if (bound != bounds.back())
            bounds.push_back(bound);
    };
    if (IsNeededFor(text)) {
        const std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> buffer(hb_buffer_create(),
                                                                                &hb_buffer_destroy);
        for (size_t i = 0; i < text.size(); ++i)
            hb_buffer_add(buffer.get(), text[i], static_cast<uint32_t>(i));
        hb_buffer_set_content_type(buffer.get(), HB_BUFFER_CONTENT_TYPE_UNICODE);
        // Used for scripts read from the right, too, so that the clusters come in ascending order
        // and `add` need compare only with the last bound.
        hb_buffer_set_direction(buffer.get(), HB_DIRECTION_LTR);
        hb_shape(s_Empty, buffer.get(), nullptr, 0);
        uint32_t count = 0;
        const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer.get(), &count);
        for (uint32_t i = 0; i < count; ++i)
            add(glyphs[i].cluster);
    } else {
        for (size_t i = 0; i < text.size(); ++i)
            add(i);
    }
    add(text.size());
    return bounds;
}

bool ShapedLine::IsInvisible(char32_t character) {
    return character >= 0x2066 && character <= 0x2069; // what marks a part that has a way of its own
}

// In the order in which they are read; blanks and the like go along with what stands before them.
std::vector<ShapedLine::Run> ShapedLine::Split(Font& font, std::u32string_view line,
                                               const std::vector<int8_t>& levels) {
    std::vector<Run> runs;
    for (size_t i = 0; i < line.size(); ++i) {
        const hb_script_t script = hb_unicode_script(hb_unicode_funcs_get_default(), line[i]);
        Run* last = runs.empty() ? nullptr : &runs.back();
        const bool isSame = last && last->level == levels[i] &&
                            (IsCommon(script) || IsCommon(last->script) || last->script == script);
        const bool isFollowing = isSame && IsCommon(script) && !IsCommon(last->script);
        // A blank or mark stays in the face of the letters before it if that has a glyph for it,
        // so that it doesn't cut the run.
        const bool isInItsFace = isFollowing && last->face > 0 && font.Face(last->face).GlyphOf(line[i]) != 0;
        const size_t face = IsInvisible(line[i]) ? 0
                            : isInItsFace        ? last->face
                                                 : font.FindIn(line, i, 0).face;
        if (!isSame || last->face != face) {
            runs.push_back({i, i + 1, levels[i], face, script});
            continue;
        }
        last->end = i + 1;
        // A run that began with a bracket or blank takes the script of the first letter in it that
        // has one.
        if (!IsCommon(script))
            last->script = script;
    }
    return runs;
}

ShapedLine::ShapedLine(Font& font, std::u32string_view line, const std::vector<int8_t>& levels,
                       int32_t pixelSize)
    : carets(line.size() + 1), advances(line.size()) {
    std::vector<Run> runs = Split(font, line, levels);
    // The line must not be empty, or there would be no highest level. From that level down, each
    // stretch of runs at the level or above is turned round: runs A, B, C with levels 1, 2, 1
    // become C, B, A, after B was turned by itself. Within a run HarfBuzz orders the glyphs.
    for (FriBidiLevel level = std::ranges::max(runs, {}, &Run::level).level; level > 0; --level) {
        const auto isWithin = [level](const Run& run) { return run.level >= level; };
        for (auto begin = std::ranges::find_if(runs, isWithin); begin != runs.end();) {
            const auto end = std::find_if_not(begin, runs.end(), isWithin);
            std::reverse(begin, end);
            begin = std::find_if(end, runs.end(), isWithin);
        }
    }
    // Each run begins at the width that the former ones reached, so their order must be settled by
    // now. PlaceCarets needs the carets and advances of them all.
    for (const Run& run : runs)
        Add(font, line, run, pixelSize);
    PlaceCarets(LetterBounds(line), levels);
}

void ShapedLine::Add(Font& font, std::u32string_view line, const Run& run, int32_t pixelSize) {
    // The numbers from HarfBuzz are taken as 64ths of a pixel: an advance of 672 is 10.5 pixels.
    constexpr float PIXEL = 64;
    const bool isFromRight = run.level % 2 == 1;
    const std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> buffer(hb_buffer_create(),
                                                                            &hb_buffer_destroy);
    for (size_t i = run.begin; i < run.end; ++i)
        hb_buffer_add(buffer.get(), Text::ShownAs(line[i]), static_cast<uint32_t>(i));
    hb_buffer_set_content_type(buffer.get(), HB_BUFFER_CONTENT_TYPE_UNICODE);
    hb_buffer_set_direction(buffer.get(), isFromRight ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer.get(), run.script);
    hb_shape(font.Face(run.face).ShapesAt(pixelSize), buffer.get(), nullptr, 0);

    uint32_t count = 0;
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer.get(), &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer.get(), &count);
    const float start = width;
    // Below 0 means that no glyph has this character as its cluster; PlaceCarets goes by it.
    std::fill(carets.begin() + static_cast<ptrdiff_t>(run.begin),
              carets.begin() + static_cast<ptrdiff_t>(run.end), -1.0f);
    for (uint32_t i = 0; i < count; ++i) {
        letters.push_back({{width + static_cast<float>(places[i].x_offset) / PIXEL,
                            static_cast<float>(places[i].y_offset) / PIXEL},
                           run.face,
                           glyphs[i].codepoint,
                           glyphs[i].cluster});
        // Glyphs come from left to right in both directions, but a letter read from the right has
        // its caret at its right edge. Two of them, 10 pixels wide each and starting at 0, come
        // second letter first and get carets at 10 and 20.
        float& caret = carets[glyphs[i].cluster];
        if (!isFromRight && caret < 0)
            caret = width;
        const float advance = static_cast<float>(places[i].x_advance) / PIXEL;
        advances[glyphs[i].cluster] += advance;
        width += advance;
        if (isFromRight)
            caret = width;
    }
    // Gives PlaceCarets a place to start from even where nothing shows.
    if (count == 0)
        carets[run.begin] = start;
    // The line's end in reading order, wherever its last run shows; behind a run read from the
    // right that is the run's left edge.
    if (run.end == line.size())
        carets.back() = isFromRight ? start : width;
}

// Letters that became one picture share its room, and no caret stands within a letter.
void ShapedLine::PlaceCarets(const std::vector<size_t>& bounds, const std::vector<int8_t>& levels) {
    for (size_t first = 0, next = 1; next < bounds.size(); first = next++) {
        while (next + 1 < bounds.size() && carets[bounds[next]] < 0)
            ++next;
        const auto begin = static_cast<ptrdiff_t>(bounds[first]), end = static_cast<ptrdiff_t>(bounds[next]);
        // Two letters in one picture 12 pixels wide, read from the right with the caret at 20, get
        // a step of -6 and carets at 20 and 14. Marks get the caret of their letter.
        const float start = carets[bounds[first]],
                    room = std::accumulate(advances.begin() + begin, advances.begin() + end, 0.0f),
                    step = (levels[bounds[first]] % 2 == 1 ? -room : room) / static_cast<float>(next - first);
        for (size_t letter = first; letter < next; ++letter)
            std::fill(carets.begin() + static_cast<ptrdiff_t>(bounds[letter]),
                      carets.begin() + static_cast<ptrdiff_t>(bounds[letter + 1]),
                      start + step * static_cast<float>(letter - first));
    }
}

} // namespace client
