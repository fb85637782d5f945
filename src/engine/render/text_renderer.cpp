#include "engine/render/text_renderer.h"

namespace client {

CLIENT_COMPONENT_FIELDS(TextRenderer, m_Text, m_Font, m_FontSize, m_Color, m_Align, m_Anchor, m_MaxWidth,
                        m_LineSpacing)

const MeshPtr& TextRenderer::CurrentMesh() {
    if (!m_Font)
        m_Font = Font::Default();
    if (!m_Font)
        return m_Mesh; // none
    auto wanted = [&] {
        return Made{m_Text,  m_Font.get(), m_Font->AtlasCount(), m_FontSize,   m_Color,
                    m_Align, m_Anchor,     m_MaxWidth,           m_LineSpacing};
    };
    if (!m_Mesh || m_Made != wanted()) {
        Make(*m_Font);
        m_Made = wanted(); // the atlas may have started anew
    }
    return m_Mesh;
}

Vector2 TextRenderer::Size() {
    CurrentMesh();
    return m_Size;
}

void TextRenderer::Make(Font& font) {
    TextLayout layout(font, m_Text, {m_FontSize, m_LineSpacing, m_MaxWidth, m_Align});
    m_Size = layout.size;
    // Whole pixels, or every stroke would blur.
    Vector2 shift{-std::round(m_Size.x * m_Anchor.x), std::round(m_Size.y * (1 - m_Anchor.y))};
    MeshData data;
    data.subMeshes.resize(1);
    for (const TextLayout::Letter& letter : layout.letters) {
        auto first = uint32_t(data.vertices.size());
        for (Vector2 corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}}) {
            data.vertices.push_back({letter.position.x + shift.x + corner.x * letter.size.x,
                                     letter.position.y + shift.y + corner.y * letter.size.y, 0});
            data.uvs.push_back({letter.rect.x + corner.x * letter.rect.width,
                                letter.rect.y + corner.y * letter.rect.height});
        }
        for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u})
            data.subMeshes[0].push_back(first + corner);
    }
    data.colors.assign(data.vertices.size(), m_Color);
    if (!m_Mesh)
        m_Mesh = std::make_shared<Mesh>();
    m_Mesh->Edit() = std::move(data);
    m_Mesh->materials = {font.SharedMaterial()};
}

} // namespace client
