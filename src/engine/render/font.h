#pragma once

#include "engine/render/material.h"
#include "engine/render/typeface.h"

#include <unordered_map>

namespace client {

// In pixels, from the place on the line where the letter stands.
struct Glyph {
    Vector2 offset; // of its lower left corner
    Vector2 size;   // zero for a space
    AtlasRect rect; // in the atlas
    float advance = 0;
};

// Letters are drawn when they are first asked for, in exactly the size asked for, into one atlas. Those that
// the font's own typeface lacks come from others, which load when they are needed.
class Font : public Asset {
public:
    Font(std::string name, std::string bytes); // throws std::runtime_error for bytes that are no font

    // "Font/Main.ttc"; none when there is none.
    static std::shared_ptr<Font> Default();

    const Glyph& GetGlyph(char32_t character, int32_t pixelSize);
    const Glyph& GetGlyph(size_t face, uint32_t glyph, int32_t pixelSize); // of a typeface
    Typeface& Face(size_t face) { return *m_Faces[face]; }
    size_t FaceFor(char32_t character); // the first one that has it, or the font's own
    bool Has(char32_t character) { return Face(FaceFor(character)).GlyphOf(character) != 0; }
    float Ascent(int32_t pixelSize) { return Metric(pixelSize, true); } // above the line
    float LineHeight(int32_t pixelSize) { return Metric(pixelSize, false); }

    const std::shared_ptr<Texture>& Atlas() const { return m_Texture; }

    // Grows when the atlas is full and starts anew: what was made from glyphs before has to be made again.
    int32_t AtlasCount() const { return m_AtlasCount; }
    static int32_t AtlasCountOfAll() { return s_AtlasCount; }

private:
    class AlphaTexture;

    float Metric(int32_t pixelSize, bool isAscent);
    bool LoadNextFace();
    Glyph Draw(size_t face, uint32_t glyph, int32_t pixelSize);
    void StartAtlas(int32_t size);
    Vector2 Place(int32_t width, int32_t height); // in the atlas, which may start anew for it

    std::vector<std::shared_ptr<Typeface>> m_Faces; // its own first
    size_t m_TriedFaces = 0;                        // of the others
    std::unordered_map<uint64_t, Glyph> m_Glyphs;   // by size and character, or by size, face and glyph
    std::shared_ptr<AlphaTexture> m_Atlas;
    std::shared_ptr<Texture> m_Texture; // the same
    int32_t m_AtlasCount = 0;
    static inline int32_t s_AtlasCount = 0;
    int32_t m_X = 0, m_Y = 0, m_RowHeight = 0; // where the next glyph goes
};

} // namespace client
