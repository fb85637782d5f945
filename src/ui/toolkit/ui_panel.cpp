/*
 * Turns the widgets of each panel into one mesh and a list of materials, with a draw call for each
 * run of neighbours that look the same. CurrentMesh leads through the work: it finds the region
 * that shows, refreshes the widgets, rebuilds the mesh if one changed, updates the clipping and,
 * if needed, numbers the draw calls of all panels. Adding or removing widgets and changing depths
 * merely set flags for this. The panels that are switched on share one list, from which their
 * order of drawing comes.
 */
#include "ui/toolkit/ui_panel.h"

#include "core/log_util.h"
#include "engine/render/camera.h"
#include "engine/scene/callback.h"
#include "ui/toolkit/ui_root.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(UIPanel, m_Depth, m_Alpha, m_Clipping, m_ClipRegion, m_ClipOffset, m_ClipSoftness,
                        m_OnClipMove)

namespace {

constexpr int32_t FIRST_QUEUE = 3000;
constexpr const char* WIDGET_SHADER = "Unlit/Transparent Colored";

// Gives a shader in either case, so a material can be made from the result without a test. The
// substitute paints plain magenta, which makes the lack easy to see.
std::shared_ptr<Shader> WidgetShader() {
    if (std::shared_ptr<Shader> shader = Shader::Find(WIDGET_SHADER))
        return shader;
    LogUtil::ErrorLog("there is no shader \"{0}\"", WIDGET_SHADER);
    return std::make_shared<Shader>("Missing", "fragment\nvec4 Fragment() { return vec4(1, 0, 1, 1); }");
}

// Plain pointers, held from OnEnable to OnDisable. A newcomer stands at the end until OrderAll
// sorts the list.
std::vector<UIPanel*> s_Panels;
bool s_IsOrderChanged = false; // of the panels, or the number of some panel's draw calls

} // namespace

// ---- the tree

void UIPanel::OnEnable() {
    Renderer::OnEnable();
    // The search starts at the parent, so the panel can't take itself for the one above.
    Node* above = GetNode()->Parent();
    m_ParentPanel = above ? above->GetComponentAbove<UIPanel>() : nullptr;
    s_Panels.push_back(this);
    s_IsOrderChanged = true;
    TakeWidgetsBelow();
}

void UIPanel::OnDisable() {
    Renderer::OnDisable();
    std::erase(s_Panels, this);
    // The list is emptied and each widget forgets its panel and draw call, so neither side keeps a
    // pointer or index into the other.
    for (UIWidget* widget : std::exchange(m_Widgets, {})) {
        widget->m_Panel = nullptr;
        widget->m_DrawCall = -1;
    }
    // Makes the first CurrentMesh after the panel is switched on again rebuild, even if no widget
    // comes back.
    m_IsOrderChanged = true;
    // Those that go on showing belong to the panel above.
    if (m_ParentPanel && GetNode()->IsActive())
        m_ParentPanel->TakeWidgetsBelow();
}

void UIPanel::OnParentChanged() {
    Node* above = GetNode()->Parent();
    m_ParentPanel = above ? above->GetComponentAbove<UIPanel>() : nullptr;
    // The place is worked out from the panels above, so a move can change it though the depth
    // stays the same.
    s_IsOrderChanged = true;
}

void UIPanel::TakeWidgetsBelow() {
    // Passes over widgets that are switched off and those with a nearer panel in between. The
    // others are told as if their parent had changed, and aren't added here.
    for (UIWidget* widget : GetNode()->GetComponentsBelow<UIWidget>()) {
        if (widget->IsActiveAndEnabled() && widget->GetNode()->GetComponentAbove<UIPanel>() == this)
            widget->OnParentChanged();
    }
}

void UIPanel::Add(UIWidget* widget) {
    m_Widgets.push_back(widget);
    m_IsOrderChanged = true;
}

void UIPanel::Remove(UIWidget* widget) {
    std::erase(m_Widgets, widget);
    m_IsOrderChanged = true;
}

void UIPanel::SetDepth(int32_t depth) {
    m_Depth = depth;
    s_IsOrderChanged = true;
}

const std::vector<UIPanel*>& UIPanel::All() {
    return s_Panels;
}

UIPanel::Place UIPanel::PlaceAmongAll() const {
    // A panel of depth 5 and id 1 gets {5, 1, 0, 1}. One inside it of depth 3 and id 2 gets {5, 1,
    // 1, 2}, right above it, while depth 7 would give {7, 2, 0, 2}. A separate panel of depth 5
    // and id 9 comes after the first two, so nothing slips between a panel and those that took its
    // depth.
    Place place{m_Depth, Id(), 0, Id()};
    if (!m_ParentPanel)
        return place;
    Place above = m_ParentPanel->PlaceAmongAll();
    return m_Depth > above.depth ? place : Place{above.depth, above.owner, above.level + 1, Id()};
}

// ---- drawing

const UIDrawCall* UIPanel::DrawCall(int32_t index) const {
    // A widget that isn't drawn has the index -1, which gives null just like one past the end.
    return index >= 0 && size_t(index) < m_DrawCalls.size() ? &m_DrawCalls[size_t(index)] : nullptr;
}

// All panels' draw calls follow each other, so that what isn't a widget can stand between them.
void UIPanel::OrderAll() {
    s_IsOrderChanged = false;
    std::ranges::sort(s_Panels, {}, &UIPanel::PlaceAmongAll);
    // Counts on across panels: if the lowest has two draw calls, they get 3000 and 3001, and the
    // next panel begins at 3002.
    int32_t queue = FIRST_QUEUE;
    for (UIPanel* panel : s_Panels) {
        panel->m_FirstQueue = queue;
        for (UIDrawCall& call : panel->m_DrawCalls) {
            call.renderQueue = queue++;
            call.material->SetRenderQueue(call.renderQueue);
        }
    }
}

const MeshPtr& UIPanel::CurrentMesh() {
    // Comes first because Shows compares with it, and a widget may ask that while it refreshes.
    m_Shown = FindShown();
    // Gathered with |=, which doesn't stop at the first change, so the widgets after it are
    // refreshed too.
    bool isChanged = m_IsOrderChanged;
    for (size_t i = 0; i < m_Widgets.size(); ++i)
        isChanged |= m_Widgets[i]->Refresh(m_PixelsPerUnit);
    if (isChanged)
        Rebuild();
    // Needed without a rebuild as well, since a moved region changes materials and not the mesh.
    // It follows Rebuild, which may have made new materials that lack the clipping values.
    UpdateClip();
    if (s_IsOrderChanged)
        OrderAll();
    return m_Mesh;
}

void UIPanel::Rebuild() {
    // The id settles equal depths, so such widgets don't swap places from one rebuild to the next.
    if (std::exchange(m_IsOrderChanged, false))
        std::ranges::sort(m_Widgets, {},
                          [](const UIWidget* widget) { return std::tuple(widget->m_Depth, widget->Id()); });
    if (!m_Mesh) {
        m_Mesh = std::make_shared<Mesh>();
        m_Mesh->SetName(GetNode()->Name());
    }
    MeshData& data = m_Mesh->Edit();
    data.vertices.clear();
    data.uvs.clear();
    data.colors.clear();
    for (std::vector<uint32_t>& triangles : data.subMeshes)
        triangles.clear();
    for (UIDrawCall& call : m_DrawCalls)
        call.bounds = {};
    // The draw call being filled. It only moves on, even if an earlier one looks the same: looks
    // A, B, A make three draw calls, as joining both A would break the order of depths.
    int32_t last = -1;
    for (UIWidget* widget : m_Widgets) {
        widget->m_DrawCall = -1;
        // A widget with nothing to draw keeps -1 and doesn't end the run of its neighbours.
        if (!widget->Look().texture || widget->Shape().corners.empty())
            continue;
        if (last < 0 || !(m_DrawCalls[size_t(last)].look == widget->Look()))
            last = DrawCallFor(widget->Look(), size_t(last + 1));
        widget->m_DrawCall = last;
        data.subMeshes.resize(std::max(data.subMeshes.size(), size_t(last) + 1));
        AddShape(*widget, data, size_t(last));
    }
    // Cuts off what an earlier, longer build left behind: after five draw calls and now three, the
    // last two go.
    auto count = size_t(last + 1);
    // m_Materials still has the length of the last build here, so this has to come before it is
    // cleared. Another count shifts the numbers of the panels on top.
    s_IsOrderChanged |= count != m_Materials.size();
    m_DrawCalls.resize(count);
    data.subMeshes.resize(count);
    m_Materials.clear();
    for (const UIDrawCall& call : m_DrawCalls)
        m_Materials.push_back(call.material);
}

// The one at that place, whose material serves again when it looks the same.
int32_t UIPanel::DrawCallFor(const WidgetLook& look, size_t place) {
    // The place is at most one past the end, as Rebuild goes forward by one at a time.
    if (place == m_DrawCalls.size()) {
        m_DrawCalls.emplace_back();
        s_IsOrderChanged = true;
    }
    // Taken after the list has grown, because growing may move its elements.
    UIDrawCall& call = m_DrawCalls[place];
    // Keeping the material also keeps its clipping values and queue.
    if (call.material && call.look == look)
        return int32_t(place);
    call.look = look;
    // A copy, so the texture, queue and clipping set on it don't reach other users of the look's
    // material.
    call.material = look.material ? std::make_shared<Material>(*look.material)
                                  : std::make_shared<Material>(WidgetShader());
    if (look.shader)
        call.material->SetShader(look.shader);
    call.material->SetTexture("_MainTex", look.texture);
    if (look.isGrey)
        call.material->SetFloat("_Grey", 1);
    // A new material at an old place takes over that place's number, so the panels needn't be
    // ordered again. A new place gets its number from OrderAll.
    call.material->SetRenderQueue(call.renderQueue);
    return int32_t(place);
}

void UIPanel::AddShape(const UIWidget& widget, MeshData& data, size_t drawCall) {
    const WidgetShape& shape = widget.Shape();
    // Indices count from the start of the whole mesh, so the corners of earlier widgets have to be
    // added to them.
    auto first = uint32_t(data.vertices.size());
    WidgetBounds& bounds = m_DrawCalls[drawCall].bounds;
    for (Vector2 corner : shape.corners) {
        const Vector3& point =
            data.vertices.emplace_back(widget.PlaceInPanel().Point({corner.x, corner.y, 0}));
        // The bounds are in the panel's coordinates like m_Shown, with which SkipUnseen compares
        // them.
        bounds.Add({point.x, point.y});
    }
    data.uvs.insert(data.uvs.end(), shape.uvs.begin(), shape.uvs.end());
    data.colors.insert(data.colors.end(), shape.colors.begin(), shape.colors.end());
    std::vector<uint32_t>& triangles = data.subMeshes[drawCall];
    // Each four corners are a quad of two triangles: with 8 vertices before it, it gets 8, 9, 10
    // and 8, 10, 11. The corners have to come in fours, or the last indices would point past them.
    for (uint32_t end = uint32_t(data.vertices.size()); first < end; first += 4) {
        for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u})
            triangles.push_back(first + corner);
    }
}

// ---- clipping

void UIPanel::SetBaseClipRegion(const Vector4& region) {
    // The new region is in place before the listeners run, and setting the same one again doesn't
    // call them.
    if (std::exchange(m_ClipRegion, region) != region)
        m_OnClipMove();
}

void UIPanel::SetClipOffset(const Vector2& offset) {
    if (std::exchange(m_ClipOffset, offset) != offset)
        m_OnClipMove();
}

Vector4 UIPanel::FinalClipRegion() const {
    if (m_Clipping != UIClipping::NONE)
        return {m_ClipRegion.x + m_ClipOffset.x, m_ClipRegion.y + m_ClipOffset.y, m_ClipRegion.z,
                m_ClipRegion.w};
    // Without clipping the screen's size is taken, centred on the panel's node; region and offset
    // are ignored.
    Vector2 screen = UIRoot::ActiveSizeOf(GetNode());
    return {0, 0, screen.x, screen.y};
}

Vector2 UIPanel::ViewSize() const {
    Vector4 region = FinalClipRegion();
    return {region.z, region.w};
}

std::array<Vector3, 4> UIPanel::WorldCorners() const {
    Vector4 region = FinalClipRegion();
    // A region of {10, 0, 300, 200} reaches from (-140, -100) to (160, 100). Corners 0 and 2 are
    // opposite, which other code here relies on.
    float x = region.z / 2, y = region.w / 2;
    const Matrix4& place = LocalToWorld();
    auto corner = [&](float dx, float dy) { return place.Point({region.x + dx, region.y + dy, 0}); };
    return {corner(-x, -y), corner(-x, y), corner(x, y), corner(x, -y)};
}

bool UIPanel::IsVisible(const Vector3& worldPoint) const {
    // An unclipped panel leaves the answer to the one above, and a clipped one asks it too, so a
    // point must lie within every clipping panel on the way up.
    if (m_Clipping == UIClipping::NONE)
        return !m_ParentPanel || m_ParentPanel->IsVisible(worldPoint);
    Vector3 point = WorldToLocal().Point(worldPoint);
    Vector4 region = FinalClipRegion();
    Vector2 way{std::abs(point.x - region.x), std::abs(point.y - region.y)};
    // Soft edges count as visible. The circle fits the shorter side: 300 by 200 has a radius of
    // 100.
    bool isInside = m_Clipping == UIClipping::SOFT_CLIP ? way.x <= region.z / 2 && way.y <= region.w / 2
                                                        : Length(way) <= std::min(region.z, region.w) / 2;
    return isInside && (!m_ParentPanel || m_ParentPanel->IsVisible(worldPoint));
}

// A panel without a region of its own shows as much as the one above.
const UIPanel* UIPanel::ClippingPanel() const {
    const UIPanel* panel = this;
    while (panel && panel->m_Clipping == UIClipping::NONE)
        panel = panel->m_ParentPanel;
    // Null if no panel up to the top clips.
    return panel;
}

WidgetBounds UIPanel::FindShown() const {
    const UIPanel* clipping = ClippingPanel();
    // So wide that widgets at ordinary coordinates overlap it, which spares the callers a special
    // case.
    if (!clipping)
        return {{-1e9f, -1e9f}, {1e9f, 1e9f}};
    // An upright box around the corners. If the clipping panel is turned against this one, the box
    // is larger than the region, so too much is drawn rather than too little.
    WidgetBounds shown;
    const Matrix4 toLocal = WorldToLocal();
    for (const Vector3& corner : clipping->WorldCorners()) {
        const Vector3 point = toLocal.Point(corner);
        shown.Add({point.x, point.y});
    }
    return shown;
}

bool UIPanel::Shows(const Matrix4& place, Vector2 low, Vector2 high) const {
    WidgetBounds bounds;
    // Four corners and not two, since a turned widget's outermost points can be any of them.
    for (const Vector2 corner : {low, Vector2{low.x, high.y}, high, Vector2{high.x, low.y}}) {
        const Vector3 point = place.Point({corner.x, corner.y, 0});
        bounds.Add({point.x, point.y});
    }
    return bounds.Overlaps(m_Shown);
}

void UIPanel::UpdateClip() {
    const UIPanel* panel = ClippingPanel();
    if (!panel)
        return;
    std::array<Vector3, 4> corners = panel->WorldCorners();
    Vector4 area{corners[0].x, corners[0].y, corners[2].x, corners[2].y};
    // The length of one of the panel's units in world space, as the corners are in world space
    // too. A softness of 4 at a scale of 0.5 becomes 2.
    float unit = Length(panel->LocalToWorld().Column(0));
    Vector2 soft = panel->m_ClipSoftness * unit;
    // A circle is passed as centre and radius instead of two corners: (0, 0, 300, 200) becomes
    // (150, 100, 100, 0).
    if (panel->m_Clipping == UIClipping::TEXTURE_MASK)
        area = {(area.x + area.z) / 2, (area.y + area.w) / 2, std::min(area.z - area.x, area.w - area.y) / 2,
                0};
    for (const UIDrawCall& call : m_DrawCalls) {
        if (call.material->GetVector("_Area") != area ||
            call.material->GetVector("_AreaSoftness").x != soft.x) {
            call.material->SetVector("_Area", area);
            call.material->SetVector("_AreaSoftness", {soft.x, soft.y, 0, 0});
        }
    }
    SkipUnseen();
}

// A long list draws only the rows that show: what has no material isn't drawn.
void UIPanel::SkipUnseen() {
    // Filled again from the draw calls, so one that was skipped returns when it scrolls into view.
    // Null keeps the place, because materials and parts of the mesh go by the same index.
    for (size_t i = 0; i < m_Materials.size(); ++i)
        m_Materials[i] = m_DrawCalls[i].bounds.Overlaps(m_Shown) ? m_DrawCalls[i].material : nullptr;
}

Vector3 UIPanel::CalculateConstrainOffset(Vector2 low, Vector2 high) const {
    Vector4 region = FinalClipRegion();
    // Works on one axis, in the panel's coordinates. In a region from -100 to 100, content from
    // 120 to 180 moves by -80. Content from -50 to 350 is larger and moves by -50, so no gap stays
    // at its beginning; from -100 to 300 it covers the region and stays.
    auto constrain = [](float lowest, float highest, float middle, float size) {
        float begin = middle - size / 2, end = middle + size / 2;
        if (highest - lowest > size) // larger: it fills the region
            return lowest > begin ? begin - lowest : highest < end ? end - highest : 0;
        return lowest < begin ? begin - lowest : highest > end ? end - highest : 0;
    };
    // Content keeps clear of the soft edges on both sides: a width of 300 with a softness of 4
    // leaves 292. With other clippings the factor is 0.
    return {constrain(low.x, high.x, region.x,
                      region.z - 2 * m_ClipSoftness.x * float(m_Clipping == UIClipping::SOFT_CLIP)),
            constrain(low.y, high.y, region.y,
                      region.w - 2 * m_ClipSoftness.y * float(m_Clipping == UIClipping::SOFT_CLIP)),
            0};
}

} // namespace client
