/*
 * Keeps one mesh with a rectangle for each letter of a text, and makes it anew when the text or
 * its look has changed. SetPixelsPerUnit chooses how many pixels the letters are drawn with; Make
 * lays them out at that size and scales the result back to units. CurrentMesh compares what the
 * mesh was made from with what is set now, and Size goes through it to have the measure brought up
 * to date first.
 */
#include "engine/render/text_renderer.h"

namespace client {

CLIENT_COMPONENT_FIELDS(TextRenderer, m_Text, m_Font, m_FontSize, m_Color, m_Align, m_Anchor, m_MaxWidth,
                        m_LineSpacing)

const MeshPtr& TextRenderer::CurrentMesh() {
    if (!m_Font && !m_IsFontMissing) {
        m_Font = Font::Default();
        m_IsFontMissing = !m_Font; // looking for it is logged each time
    }
    if (!m_Font)
        return m_Mesh; // none
    if (!m_Mesh || m_MadeLook != CurrentLook() || m_MadeText != m_Text) {
        Make(*m_Font);
        m_MadeText = m_Text;
        m_MadeLook = CurrentLook(); // the atlas may have started anew
    }
    return m_Mesh;
}

// Needs a font, which CurrentMesh makes sure of before it asks.
TextRenderer::Look TextRenderer::CurrentLook() const {
    return {m_Font.get(), m_Font->AtlasCount(), m_FontSize,   m_LetterSize, m_Color, m_Align,
            m_Anchor,     m_MaxWidth,           m_LineSpacing};
}

void TextRenderer::SetPixelsPerUnit(float pixels) {
    int32_t size = std::clamp(int32_t(std::lround(float(m_FontSize) * pixels)), 6, 200);
    // While it grows or shrinks, letters of nearly that size serve.
    bool isStill = std::exchange(m_SeenSize, size) == size;
    // With letters of 40 pixels, sizes from 32 to 50 change nothing until the same size comes
    // twice in a row.
    if (isStill || m_LetterSize == 0 || size * 4 > m_LetterSize * 5 || size * 5 < m_LetterSize * 4)
        m_LetterSize = size;
}

Vector2 TextRenderer::Size() {
    CurrentMesh();
    return m_Size;
}

void TextRenderer::Make(Font& font) {
    int32_t fontSize = std::max(m_FontSize, 1);
    int32_t letterSize = m_LetterSize != 0 ? m_LetterSize : fontSize;
    // With a font size of 32 and letters of 64 pixels this is 0.5, so a m_MaxWidth of 200 units is
    // laid out as 400 pixels.
    float unit = float(fontSize) / float(letterSize); // for each of the letters' pixels
    TextLayout layout(font, m_Text, {letterSize, m_LineSpacing, m_MaxWidth / unit, m_Align});
    m_Size = layout.size * unit;
    // Whole pixels, or every stroke would blur.
    Vector2 shift{-std::round(layout.size.x * m_Anchor.x), std::round(layout.size.y * (1 - m_Anchor.y))};
    MeshData data;
    data.subMeshes.resize(1);
    for (const TextLayout::Letter& letter : layout.letters) {
        auto first = uint32_t(data.vertices.size());
        for (Vector2 corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}}) {
            data.vertices.push_back({(letter.position.x + shift.x + corner.x * letter.size.x) * unit,
                                     (letter.position.y + shift.y + corner.y * letter.size.y) * unit, 0});
            data.uvs.push_back({letter.rect.x + corner.x * letter.rect.width,
                                letter.rect.y + corner.y * letter.rect.height});
        }
        for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u})
            data.subMeshes[0].push_back(first + corner);
    }
    data.colors.assign(data.vertices.size(), m_Color);
    if (!m_Mesh)
        m_Mesh = std::make_shared<Mesh>();
    m_Mesh->isFleeting = true; // many texts become one draw
    m_Mesh->Edit() = std::move(data);
    m_Mesh->materials = {font.SharedMaterial()};
    // The renderer's own materials are not the font's shared one, so they are given its present
    // atlas here.
    for (const MaterialPtr& own : m_Materials) {
        if (own)
            own->SetTexture("_MainTex", font.Atlas());
    }
}

} // namespace client
