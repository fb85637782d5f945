#pragma once

#include "engine/render/material.h"

#include <unordered_map>

struct FT_FaceRec_;

namespace client {

// In pixels, from the place on the line where the letter stands.
struct Glyph {
    Vector2 offset; // of its lower left corner
    Vector2 size;   // zero for a space
    AtlasRect rect; // in the atlas
    float advance = 0;
};

// A typeface. Letters are drawn when they are first asked for, in exactly the size asked for, into one atlas.
class Font : public Asset {
public:
    Font(std::string name, std::string bytes); // throws std::runtime_error for bytes that are no font
    ~Font() override;

    // "Font/Main.ttc"; none when there is none.
    static std::shared_ptr<Font> Default();

    const Glyph& GetGlyph(char32_t character, int32_t pixelSize);
    float Ascent(int32_t pixelSize) { return Metric(pixelSize, true); } // above the line
    float LineHeight(int32_t pixelSize) { return Metric(pixelSize, false); }

    const std::shared_ptr<Texture>& Atlas() const { return m_Texture; }
    // For all texts of this font that bring no other; it shows the atlas in white.
    const std::shared_ptr<Material>& SharedMaterial();

    // Grows when the atlas is full and starts anew: what was made from glyphs before has to be made again.
    int32_t AtlasCount() const { return m_AtlasCount; }
    static int32_t AtlasCountOfAll() { return s_AtlasCount; }

private:
    class AlphaTexture;

    float Metric(int32_t pixelSize, bool isAscent);
    void SetSize(int32_t pixelSize);
    void StartAtlas(int32_t size);
    Vector2 Place(int32_t width, int32_t height); // in the atlas, which may start anew for it

    std::string m_Bytes;
    FT_FaceRec_* m_Face = nullptr;
    int32_t m_Size = 0;                           // that the face is set to
    std::unordered_map<uint64_t, Glyph> m_Glyphs; // by size and character
    std::shared_ptr<AlphaTexture> m_Atlas;
    std::shared_ptr<Texture> m_Texture; // the same
    std::shared_ptr<Material> m_Material;
    int32_t m_AtlasCount = 0;
    static inline int32_t s_AtlasCount = 0;
    int32_t m_X = 0, m_Y = 0, m_RowHeight = 0; // where the next glyph goes
};

} // namespace client
