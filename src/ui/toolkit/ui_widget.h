#pragma once

#include "core/enum_members.h"
#include "engine/render/material.h"
#include "engine/scene/node.h"
#include "engine/scene/tinted.h"
#include "ui/toolkit/widget_bounds.h"

#include <array>

namespace client {

class UIPanel;

// A point of a rectangle.
CLIENT_ENUM(UISide, BOTTOM_LEFT, LEFT, TOP_LEFT, TOP, TOP_RIGHT, RIGHT, BOTTOM_RIGHT, BOTTOM, CENTER);
Vector2 PartOf(UISide side); // from (0, 0), the lower left corner, to (1, 1)

// What a widget shows, as quadrilaterals of four corners each, relative to its node.
struct WidgetShape {
    std::vector<Vector2> corners, uvs;
    std::vector<Color> colors;

    void Clear();
    // From the lower left corner on clockwise, like the part of the texture.
    void AddRectangle(Vector2 low, Vector2 high, const AtlasRect& rect, Color color);
    void AddCorner(Vector2 corner, Vector2 uv, Color color);
};

// With what it is drawn; neighbours that agree in it are drawn at one go.
struct WidgetLook {
    std::shared_ptr<Texture> texture;   // none: nothing to draw
    std::shared_ptr<Material> material; // none: the interface's own
    std::shared_ptr<Shader> shader;     // in place of that one's
    bool isGrey = false;
    bool operator==(const WidgetLook&) const = default;
};

// A draw call of a panel.
struct UIDrawCall {
    WidgetLook look;
    MaterialPtr material;
    int32_t renderQueue = 0;
    WidgetBounds bounds{}; // relative to the panel
};

// A rectangle of the interface; its pivot lies on its node. The panel above draws it, higher depths over
// lower ones.
class UIWidget : public Component, public Tinted {
    CLIENT_COMPONENT(UIWidget, Component)
public:
    int32_t Width() const { return m_Width; } // in the interface's units
    void SetWidth(int32_t width) { Set(m_Width, width); }
    int32_t Height() const { return m_Height; }
    void SetHeight(int32_t height) { Set(m_Height, height); }
    int32_t Depth() const { return m_Depth; }
    void SetDepth(int32_t depth);
    UISide Pivot() const { return m_Pivot; }
    void SetPivot(UISide pivot) { Set(m_Pivot, pivot); }

    Color GetColor() const override { return m_Color; }
    void SetColor(Color color) override { Set(m_Color, color); }
    float Alpha() const { return m_Color.a; }
    void SetAlpha(float alpha) { SetColor({m_Color.r, m_Color.g, m_Color.b, alpha}); }
    float FinalAlpha() const; // with those of the widgets above it and of its panel

    virtual void UpdateSize() {} // where it follows from what it shows, before that was ever drawn
    Vector2 LowCorner() const;   // relative to its node
    Vector2 HighCorner() const;
    std::array<Vector3, 4> WorldCorners() const; // from the lower left one on clockwise

    UIPanel* Panel() const;             // none outside of one, or while it is switched off
    const UIDrawCall* DrawCall() const; // that drew it last; none while it shows nothing
    void MarkAsChanged() { m_IsChanged = true; }
    // Whether its box collider takes over its size.
    void SetAutoResizeBoxCollider(bool isOn) { Set(m_AutoResizeBoxCollider, isOn); }

    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;
    void OnFieldsChanged() override { MarkAsChanged(); }

    // ---- for the panel
    bool Refresh(float pixelsPerUnit); // whether it looks or lies otherwise than before
    const WidgetShape& Shape() const { return m_Shape; }
    const WidgetLook& Look() const { return m_Look; }
    const Matrix4& PlaceInPanel() const { return m_Place; }

protected:
    template <typename T, typename V>
    void Set(T& member, const V& value) {
        if (member != value) {
            member = value;
            MarkAsChanged();
        }
    }

    // What it shows now, in that colour. Sizes that follow from the content may change here.
    virtual void Fill(WidgetShape& /*shape*/, WidgetLook& /*look*/, Color /*color*/) {}
    // Asked each frame: what it shows changed by something other than its own members.
    virtual bool IsOutdated(float /*pixelsPerUnit*/) { return false; }
    bool IsChanged() const { return m_IsChanged; } // since it was drawn

    int32_t m_Width = 100, m_Height = 100;

private:
    friend class UIPanel;

    Matrix4 FindPlace() const;

    int32_t m_Depth = 0;
    Color m_Color{1, 1, 1, 1};
    UISide m_Pivot = UISide::CENTER;
    bool m_AutoResizeBoxCollider = false;

    Ref<UIPanel> m_Panel;
    Ref<UIWidget> m_ParentWidget; // within the same panel
    bool m_IsChanged = true;
    float m_ShownAlpha = -1;
    uint32_t m_MoveCount = 0;
    Matrix4 m_Place; // from its node into the panel's
    WidgetShape m_Shape;
    WidgetLook m_Look;
    int32_t m_DrawCall = -1;
};

} // namespace client
