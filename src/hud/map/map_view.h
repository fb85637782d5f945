#pragma once

#include "ui/toolkit/ui_panel.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

struct Tab_SceneClass;

// One of the two maps: the scene's picture behind a window, and what lies on it. All of that hangs below the
// picture, so that its places are map positions: interface units from the picture's middle, y upwards.
class MapView : public Component {
    CLIENT_COMPONENT(MapView, Component)
public:
    Ref<UIPanel> m_ClipPanel; // the window
    Ref<UITexture> m_MapTexture;
    Ref<Node> m_Points; // where markers hang
    float m_MarkerScale = 1;

    void Init(const Tab_SceneClass& scene, const std::shared_ptr<Texture>& picture);
    bool IsShown() const { return GetNode()->IsActive(); }

    float Scale() const { return m_Scale * m_Rate; } // interface units for one of the world
    float Rate() const { return m_Rate; }
    void SetRate(float rate);            // zoom; the picture always covers the window
    void ScrollTo(const Vector3& place); // to the window's middle, or as near as the picture's edge allows

    Vector2 GetMapPos(const Vector3& place) const;
    // About the screen's normal, for something that points up and is to look that way in the world.
    float AngleFor(float yaw) const { return -yaw - m_Angle; }

    // ---- the round window
    bool IsRound() const { return m_ClipPanel->Clipping() == UIClipping::TEXTURE_MASK; }
    bool CheckSpriteInMap(const UIWidget& marker) const; // wholly
    // Onto the rim, `inset` within it, in a map position's direction.
    void SetBorderPos(UIWidget& marker, Vector2 mapPos, float inset) const;

private:
    float WindowRadius(const UIWidget& marker) const;

    Vector3 m_PosOffset; // the world's place in the picture's middle
    float m_Width = 0, m_Height = 0, m_Scale = 1, m_Rate = 1;
    float m_Angle = 0; // degrees
};

// Degrees to turn something that points up, so that it points from one place to the other.
float GetAngle(Vector2 from, Vector2 to);

// The markers of one kind. Each pass takes as many as it needs and hides the rest; both maps share them.
class MapMarkers {
public:
    MapMarkers() = default;
    explicit MapMarkers(Node* original, int32_t raise = 0); // by so many depths

    void Begin() { m_UsedCount = 0; }
    UISprite& Add(const MapView& map, const Vector3& place, std::string_view spriteName);
    void End();
    bool IsEmpty() const { return m_UsedCount == 0; }

private:
    Ref<Node> m_Original;
    int32_t m_Raise = 0;
    std::vector<Ref<UISprite>> m_Markers;
    size_t m_UsedCount = 0;
};

// Shows the named part of a marker that has one.
UISprite* SetPart(const Node& marker, std::string_view part, bool isShown, std::string_view spriteName = {});

} // namespace client
