#pragma once

#include "engine/render/sprite_atlas.h"
#include "ui/toolkit/ui_widget.h"

namespace client {

// How a picture fills its widget: stretched; with edges that keep their size; again and again; or a part of
// it.
CLIENT_ENUM(UIPictureType, SIMPLE, SLICED, TILED, FILLED);
// Radial ones run clockwise: a quarter around the lower left corner, a half around the lower edge's middle,
// or all the way round from the top.
CLIENT_ENUM(UIFillDirection, HORIZONTAL, VERTICAL, RADIAL90, RADIAL180, RADIAL360);

// Base of the widgets that show a picture.
class UIPicture : public UIWidget {
    CLIENT_COMPONENT(UIPicture, UIWidget)
public:
    UIPictureType PictureType() const { return m_Type; }
    void SetPictureType(UIPictureType type) { Set(m_Type, type); }
    float FillAmount() const { return m_FillAmount; }
    void SetFillAmount(float amount) { Set(m_FillAmount, std::clamp(amount, 0.0f, 1.0f)); }
    UIFillDirection FillDirection() const { return m_FillDirection; }
    void SetFillDirection(UIFillDirection direction) { Set(m_FillDirection, direction); }
    bool IsInverted() const { return m_IsInverted; } // it fills from the other end, or counter-clockwise
    void SetInverted(bool isInverted) { Set(m_IsInverted, isInverted); }
    bool IsGrey() const { return m_IsGrey; }
    void SetGrey(bool isGrey) { Set(m_IsGrey, isGrey); }

    virtual Vector2 PictureSize() const { return {}; } // in the interface's units; zero without a picture
    void MakePixelPerfect();                           // as large as the picture

protected:
    struct Source {
        std::shared_ptr<Texture> texture;
        AtlasRect rect{0, 0, 1, 1};
        Vector2 size;
        Vector4 border; // left, bottom, right, top
    };
    void Fill(WidgetShape& shape, WidgetLook& look, Color color) override;
    virtual Source FindSource() const { return {}; }

private:
    void AddSlices(WidgetShape& shape, const Source& source, Color color) const;
    void AddTiles(WidgetShape& shape, const Source& source, Color color) const;
    void AddPart(WidgetShape& shape, const Source& source, Color color) const;
    void AddSector(WidgetShape& shape, const Source& source, Color color, Vector2 centre, float from,
                   float to) const;

    UIPictureType m_Type = UIPictureType::SIMPLE;
    UIFillDirection m_FillDirection = UIFillDirection::RADIAL360;
    float m_FillAmount = 1;
    bool m_IsInverted = false;
    bool m_IsGrey = false;
    bool m_IsMirrored = false; // left and right change places
};

// Shows a picture of an atlas.
class UISprite : public UIPicture {
    CLIENT_COMPONENT(UISprite, UIPicture)
public:
    const std::shared_ptr<SpriteAtlas>& Atlas() const { return m_Atlas; }
    void SetAtlas(std::shared_ptr<SpriteAtlas> atlas) { Set(m_Atlas, atlas); }
    const std::string& SpriteName() const { return m_SpriteName; }
    void SetSpriteName(std::string_view name) {
        Set(m_SpriteName, name);
    } // one that isn't there shows nothing
    Vector2 PictureSize() const override;

protected:
    Source FindSource() const override;

private:
    std::shared_ptr<SpriteAtlas> m_Atlas;
    std::string m_SpriteName;
};

// Shows the sprites whose names begin alike one after the other, in alphabetical order, on the sprite beside
// it.
class UISpriteAnimation : public Component {
    CLIENT_COMPONENT(UISpriteAnimation, Component)
public:
    int32_t m_FramesPerSecond = 30;
    std::string m_NamePrefix;
    bool m_IsLoop = true;

    void Play() { m_IsPlaying = true; }
    void Pause() { m_IsPlaying = false; }
    void ResetToBeginning(); // and goes on from there
    bool IsPlaying() const { return m_IsPlaying; }

    void Animate() override;

private:
    bool m_IsPlaying = true;
    float m_Frame = 0;
};

// Shows a picture of its own.
class UITexture : public UIPicture {
    CLIENT_COMPONENT(UITexture, UIPicture)
public:
    const std::shared_ptr<Texture>& MainTexture() const { return m_Texture; }
    void SetMainTexture(std::shared_ptr<Texture> texture) { Set(m_Texture, texture); }
    void SetMaterial(MaterialPtr material) { Set(m_Material, material); }
    void SetShader(std::shared_ptr<Shader> shader) { Set(m_Shader, shader); }
    Vector2 PictureSize() const override;

protected:
    void Fill(WidgetShape& shape, WidgetLook& look, Color color) override;
    Source FindSource() const override;

private:
    std::shared_ptr<Texture> m_Texture;
    MaterialPtr m_Material;
    std::shared_ptr<Shader> m_Shader;
    Vector4 m_Part{0, 0, 1, 1}; // of the texture: left, bottom, width, height
};

} // namespace client
