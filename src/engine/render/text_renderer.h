#pragma once

#include "engine/render/renderer.h"
#include "engine/render/text_layout.h"

namespace client {

// A text in the scene, a unit for each of its font's pixels. It is sharpest where the node's scale makes
// those the screen's own.
class TextRenderer : public Renderer {
    CLIENT_COMPONENT(TextRenderer, Renderer)
public:
    std::string m_Text;
    std::shared_ptr<Font> m_Font; // none: the client's own
    int32_t m_FontSize = 32;
    Color m_Color{1, 1, 1, 1};
    TEXT_ALIGN m_Align = TEXT_ALIGN::CENTER;
    Vector2 m_Anchor{0.5f, 0.5f}; // which point of the text lies on the node; (0, 0) is its lower left corner
    float m_MaxWidth = 0;         // beyond it a new line starts; 0 never starts one
    float m_LineSpacing = 1;

    const MeshPtr& CurrentMesh() override;
    Vector2 Size(); // of the text, in units

private:
    // What the mesh was made from.
    struct Made {
        std::string text;
        const Font* font = nullptr;
        int32_t atlas = 0, fontSize = 0;
        Color color;
        TEXT_ALIGN align = TEXT_ALIGN::LEFT;
        Vector2 anchor;
        float maxWidth = 0, lineSpacing = 0;
        bool operator==(const Made&) const = default;
    };
    void Make(Font& font);

    Made m_Made;
    MeshPtr m_Mesh;
    Vector2 m_Size;
};

} // namespace client
