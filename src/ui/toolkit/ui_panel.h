#pragma once

#include "engine/render/renderer.h"
#include "engine/scene/callback.h"
#include "ui/toolkit/ui_widget.h"

namespace client {

// What of a panel shows: everything, a rectangle with soft edges, or a circle.
CLIENT_ENUM(UIClipping, NONE, SOFT_CLIP, TEXTURE_MASK);

// Draws the widgets below it as one mesh, which is made anew only when one of them changes. Higher depths are
// drawn over lower ones, whatever the widgets' own depths; but a panel never lies behind the one it stands
// in.
class UIPanel : public Renderer, public Tinted {
    CLIENT_COMPONENT(UIPanel, Renderer)
public:
    int32_t Depth() const { return m_Depth; }
    void SetDepth(int32_t depth);
    // Among all panels; higher ones lie on top.
    struct Place {
        int32_t depth, owner, level, id; // the owner is the panel that the depth comes from
        auto operator<=>(const Place&) const = default;
    };
    Place PlaceAmongAll() const;
    static const std::vector<UIPanel*>& All(); // that are switched on
    float Alpha() const { return m_Alpha; }
    void SetAlpha(float alpha) { m_Alpha = alpha; }
    float FinalAlpha() const { return m_ParentPanel ? m_Alpha * m_ParentPanel->FinalAlpha() : m_Alpha; }
    Color GetColor() const override { return {1, 1, 1, m_Alpha}; }
    void SetColor(Color color) override { m_Alpha = color.a; }

    // ---- clipping. The region is its centre's x and y, width and height, relative to the panel's node; the
    // offset moves it.
    UIClipping Clipping() const { return m_Clipping; }
    void SetClipping(UIClipping clipping) { m_Clipping = clipping; }
    const Vector4& BaseClipRegion() const { return m_ClipRegion; }
    void SetBaseClipRegion(const Vector4& region);
    const Vector2& ClipOffset() const { return m_ClipOffset; }
    void SetClipOffset(const Vector2& offset);
    Vector4 FinalClipRegion() const; // of the whole screen without clipping
    Vector2 ViewSize() const;
    const Vector2& ClipSoftness() const { return m_ClipSoftness; }
    void SetClipSoftness(const Vector2& softness) { m_ClipSoftness = softness; }
    std::array<Vector3, 4> WorldCorners() const; // of the region, from the lower left one on clockwise
    bool IsVisible(const Vector3& worldPoint) const;
    // Whether anything of a widget's rectangle shows, which has that place in the panel.
    bool Shows(const Matrix4& place, Vector2 low, Vector2 high) const;
    Callbacks m_OnClipMove;

    // How far content from `low` to `high` has to move to lie in the region, or to fill it when it is larger.
    Vector3 CalculateConstrainOffset(Vector2 low, Vector2 high) const;

    const std::vector<UIWidget*>& Widgets() const { return m_Widgets; }
    const std::vector<UIDrawCall>& DrawCalls() const { return m_DrawCalls; }
    const UIDrawCall* DrawCall(int32_t index) const;
    void MarkOrderChanged() { m_IsOrderChanged = true; }

    const MeshPtr& CurrentMesh() override;
    void SetPixelsPerUnit(float pixels) override { m_PixelsPerUnit = pixels; }
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;

private:
    friend class UIWidget;

    void Add(UIWidget* widget);
    void Remove(UIWidget* widget);
    void TakeWidgetsBelow();
    void Rebuild();
    int32_t DrawCallFor(const WidgetLook& look, size_t count);
    void AddShape(const UIWidget& widget, MeshData& data, size_t drawCall);
    const UIPanel* ClippingPanel() const;
    WidgetBounds FindShown() const;
    void UpdateClip();
    void SkipUnseen();
    static void OrderAll();

    int32_t m_Depth = 0;
    float m_Alpha = 1;
    UIClipping m_Clipping = UIClipping::NONE;
    Vector4 m_ClipRegion{0, 0, 300, 200};
    Vector2 m_ClipOffset, m_ClipSoftness{4, 4};

    Ref<UIPanel> m_ParentPanel;
    std::vector<UIWidget*> m_Widgets;
    bool m_IsOrderChanged = true;
    std::vector<UIDrawCall> m_DrawCalls; // one for each of the mesh's parts
    int32_t m_FirstQueue = 0;
    MeshPtr m_Mesh;
    WidgetBounds m_Shown; // what clipping leaves, relative to the panel
    float m_PixelsPerUnit = 1;
};

} // namespace client
