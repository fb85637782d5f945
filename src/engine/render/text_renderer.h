#pragma once

#include "engine/render/renderer.h"
#include "engine/render/text_layout.h"
#include "engine/scene/tinted.h"

namespace client {

// A text in the scene, a unit for each of its font's pixels. Its letters are drawn as large as they show, so
// that they are sharp at every size.
class TextRenderer : public Renderer, public Tinted {
    CLIENT_COMPONENT(TextRenderer, Renderer)
public:
    std::string m_Text;
    std::shared_ptr<Font> m_Font; // none: the client's own
    int32_t m_FontSize = 32;
    Color m_Color{1, 1, 1, 1};
    TextAlign m_Align = TextAlign::CENTER;
    Vector2 m_Anchor{0.5f, 0.5f}; // which point of the text lies on the node; (0, 0) is its lower left corner
    float m_MaxWidth = 0;         // beyond it a new line starts; 0 never starts one
    float m_LineSpacing = 1;

    Color GetColor() const override { return m_Color; }
    void SetColor(Color color) override { m_Color = color; }

    const MeshPtr& CurrentMesh() override;
    void SetPixelsPerUnit(float pixels) override;
    Vector2 Size(); // of the text, in units

private:
    // What the mesh was made from, beside the text.
    struct Look {
        const Font* font = nullptr;
        int32_t atlas = 0, fontSize = 0, letterSize = 0;
        Color color;
        TextAlign align = TextAlign::LEFT;
        Vector2 anchor;
        float maxWidth = 0, lineSpacing = 0;
        bool operator==(const Look&) const = default;
    };
    Look CurrentLook() const;
    void Make(Font& font);

    bool m_IsFontMissing = false;
    int32_t m_LetterSize = 0; // in the screen's pixels; 0 until a camera has seen it
    int32_t m_SeenSize = 0;   // what would have been right in the last frame
    std::string m_MadeText;
    Look m_MadeLook;
    MeshPtr m_Mesh;
    Vector2 m_Size;
};

} // namespace client
