/*
 * Converts places in the world to positions on a scene's picture, zooms and scrolls that picture
 * behind its window, and keeps the pools of markers on it. Init must come first, as it sets the
 * offset, angle and scale that GetMapPos works with. Markers hang below the picture and scroll
 * along, so the checks against the round window add the picture's own position.
 */
#include "hud/map/map_view.h"

#include "config/tables/tab_scene_class.h"

#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(MapView, m_ClipPanel, m_MapTexture, m_Points, m_MarkerScale)

void MapView::Init(const Tab_SceneClass& scene, const std::shared_ptr<Texture>& picture) {
    m_MapTexture->SetMainTexture(picture);
    m_PosOffset = {scene.MapPosOffsetX, 0, scene.MapPosOffsetZ};
    m_Angle = float(scene.MapTextureAngle);
    // Read before SetRate resizes the widget: each zoom is reckoned from these unzoomed sizes. A
    // picture 1024 wide for 512 world units gives a scale of 2.
    m_Width = float(m_MapTexture->Width());
    m_Height = float(m_MapTexture->Height());
    m_Scale = m_Width / float(std::max(scene.MapWidthAfterRotate, 1));
    SetRate(1);
}

void MapView::SetRate(float rate) {
    const float window = m_ClipPanel->ViewSize().x;
    // A window of 300 before a picture of 200 keeps the rate at 1.5 or more.
    m_Rate = m_Width > 0 ? std::max(window / m_Width, rate) : rate;
    m_MapTexture->SetWidth(int32_t(m_Rate * m_Width));
    m_MapTexture->SetHeight(int32_t(m_Rate * m_Height));
}

void MapView::ScrollTo(const Vector3& place) {
    const Vector2 window = m_ClipPanel->ViewSize();
    // How far the picture may move either way: 1000 wide behind a window of 400 gives 300. A
    // smaller picture gets 0 and stays in the middle.
    const Vector2 free{std::max(0.0f, (float(m_MapTexture->Width()) - window.x) / 2),
                       std::max(0.0f, (float(m_MapTexture->Height()) - window.y) / 2)};
    const Vector2 middle = GetMapPos(place);
    m_MapTexture->GetNode()->SetLocalPosition(
        {-std::clamp(middle.x, -free.x, free.x), -std::clamp(middle.y, -free.y, free.y), 0});
}

Vector2 MapView::GetMapPos(const Vector3& place) const {
    // With the offset at 100, 100, no angle and a scale of 2, the place 110, 120 comes to 20, 40.
    // Height drops out.
    const Vector3 way = Quaternion::FromEuler({0, m_Angle, 0}) * (place - m_PosOffset);
    return Vector2{way.x, way.z} * Scale();
}

float MapView::WindowRadius(const UIWidget& marker) const {
    const Vector2 window = m_ClipPanel->ViewSize();
    // Less half the marker's longer side, so that a marker whose middle is within this radius
    // doesn't stick out.
    return std::min(window.x, window.y) / 2 - float(std::max(marker.Width(), marker.Height())) / 2;
}

bool MapView::CheckSpriteInMap(const UIWidget& marker) const {
    const Vector3 place = marker.GetNode()->LocalPosition() + m_MapTexture->GetNode()->LocalPosition();
    const float radius = WindowRadius(marker);
    return place.x * place.x + place.y * place.y <= radius * radius;
}

void MapView::SetBorderPos(UIWidget& marker, Vector2 mapPos, float inset) const {
    const Vector3 scrolled = m_MapTexture->GetNode()->LocalPosition();
    const Vector2 offset{scrolled.x, scrolled.y};
    // The direction is taken from the window's middle, then turned back into a map position.
    // Scrolled by -50, a marker for 250 with a radius of 90 and an inset of 2 goes to 88 + 50 =
    // 138. It holds for the present scroll only.
    const Vector2 place = Normalized(mapPos + offset) * (WindowRadius(marker) - inset) - offset;
    marker.GetNode()->SetLocalPosition({place.x, place.y, 0});
}

float GetAngle(Vector2 from, Vector2 to) {
    const Vector2 way = to - from;
    // Negated because positive turns go anticlockwise: a target to the right gives -90.
    return way == Vector2() ? 0 : -std::atan2(way.x, way.y) * DEGREES;
}

// ---- markers

MapMarkers::MapMarkers(Node* original, int32_t raise) : m_Original(original), m_Raise(raise) {
    original->SetActive(false);
}

UISprite& MapMarkers::Add(const MapView& map, const Vector3& place, std::string_view spriteName) {
    Node* points = map.m_Points;
    if (m_UsedCount == m_Markers.size()) {
        m_Markers.push_back(Node::Copy(m_Original.Get(), points)->GetComponent<UISprite>());
        // Raised once, when copied; doing it at each use would lift the marker further with every
        // pass.
        for (UIWidget* widget : m_Markers.back()->GetNode()->GetComponentsBelow<UIWidget>(true))
            widget->SetDepth(widget->Depth() + m_Raise);
    }
    UISprite& marker = *m_Markers[m_UsedCount++];
    Node& node = *marker.GetNode();
    if (node.Parent() != points)
        node.SetParent(points, false);
    const Vector2 position = map.GetMapPos(place);
    node.SetLocalPosition({position.x, position.y, 0});
    node.SetLocalScale(ONES * map.m_MarkerScale);
    node.SetActive(true);
    // Colour and parts stay as the last user left them, so callers have to set them again.
    marker.SetSpriteName(spriteName);
    return marker;
}

void MapMarkers::End() {
    for (size_t i = m_UsedCount; i < m_Markers.size(); ++i)
        m_Markers[i]->GetNode()->SetActive(false);
}

UISprite* SetPart(const Node& marker, std::string_view part, bool isShown, std::string_view spriteName) {
    Node* node = marker.Find(part);
    if (node == nullptr)
        return nullptr;
    node->SetActive(isShown);
    auto* sprite = node->GetComponent<UISprite>();
    // An empty name keeps the present picture.
    if (sprite != nullptr && !spriteName.empty())
        sprite->SetSpriteName(spriteName);
    return sprite;
}

} // namespace client
