#pragma once

#include "engine/render/material.h"
#include "engine/render/typeface.h"

#include <string_view>
#include <unordered_map>

namespace client {

// A letter of one of a font's typefaces, in one size.
struct FontLetter {
    uint16_t face = 0, pixelSize = 0;
    uint32_t glyph = 0; // 0: a box, in place of what no typeface has
};

// Its picture, in pixels from the place on the line where the letter stands.
struct Glyph {
    Vector2 offset; // of its lower left corner
    Vector2 size;   // zero for a space
    AtlasRect rect; // in the atlas
};

// Letters are drawn when their pictures are first asked for, in exactly the size asked for, into one atlas.
// Those that the font's own typeface can't draw come from others, which load when they are needed.
class Font : public Asset {
public:
    Font(std::string name, std::string bytes); // throws std::runtime_error for bytes that are no font

    // "Font/Main.ttc"; none when there is none.
    static std::shared_ptr<Font> Default();

    FontLetter Find(char32_t character, int32_t pixelSize);
    // One of a line: its quotes are as wide as Chinese letters only where there are such.
    FontLetter FindIn(std::u32string_view line, size_t character, int32_t pixelSize);
    float Advance(const FontLetter& letter); // how far behind it the next one stands, in pixels
    const Glyph& Picture(const FontLetter& letter);
    Typeface& Face(size_t face) { return *m_Faces[face]; }
    bool Has(char32_t character) { return Find(character, 0).glyph != 0; }
    float Ascent(int32_t pixelSize) { return Metric(pixelSize, true); } // above the line
    float LineHeight(int32_t pixelSize) { return Metric(pixelSize, false); }

    const std::shared_ptr<Texture>& Atlas() const { return m_Texture; }

    // Grows when the atlas is full and starts anew: pictures from before have to be asked for again.
    int32_t AtlasCount() const { return m_AtlasCount; }
    static int32_t AtlasCountOfAll() { return s_AtlasCount; }

private:
    class AlphaTexture;

    float Metric(int32_t pixelSize, bool isAscent);
    bool LoadNextFace();
    FontLetter Find(char32_t character, int32_t pixelSize, bool isOwnFaceLast);
    FontLetter FindFrom(size_t face, char32_t character); // in that one and those behind it
    Glyph Draw(const FontLetter& letter);
    void StartAtlas(int32_t size);
    void MakeRoom();
    Vector2 Place(int32_t width, int32_t height); // in the atlas, which may start anew for it

    std::vector<std::shared_ptr<Typeface>> m_Faces; // its own first
    size_t m_TriedFaces = 0;                        // of the others
    std::unordered_map<char32_t, FontLetter> m_Letters, m_LettersOfOthers;
    std::unordered_map<uint64_t, Glyph> m_Pictures; // by a letter's bits
    std::shared_ptr<AlphaTexture> m_Atlas;
    std::shared_ptr<Texture> m_Texture; // the same
    int32_t m_AtlasCount = 0;
    static inline int32_t s_AtlasCount = 0;
    int32_t m_AtlasFrame = 0; // in which it began
    int32_t m_Coarseness = 1; // how many of a letter's pixels share one of the atlas's, each way
    int32_t m_X = 0, m_Y = 0, m_RowHeight = 0; // where the next picture goes
};

} // namespace client
