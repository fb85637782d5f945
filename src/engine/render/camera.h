#pragma once

#include "core/enum_members.h"
#include "engine/render/texture.h"
#include "engine/scene/node.h"

namespace client {

CLIENT_ENUM(ClearMode, COLOR, DEPTH, NOTHING); // colour and depth, depth alone, nothing

struct Ray {
    Vector3 origin, direction;
};

// Shows the scene along its node's forward axis, on the screen or in a texture. Screen points are pixels from
// the lower left corner, viewport points run from 0 to 1 within this camera's picture; their z is the
// distance ahead of the camera.
class Camera : public Component {
    CLIENT_COMPONENT(Camera, Component)
public:
    // The first active one whose node has the tag "MainCamera".
    static Camera* Main();

    bool m_IsOrthographic = false;
    float m_FieldOfView = 60;     // degrees from the lower to the upper edge
    float m_OrthographicSize = 5; // half the height of what it shows
    float m_NearDistance = 0.3f, m_FarDistance = 1000;
    float m_Aside = 0; // how far right of the middle it shows what is ahead, in halves of the width
    float m_Depth = 0; // lower ones draw first
    Vector4 m_Viewport{0, 0, 1, 1}; // left, bottom, width and height, as parts of the screen
    ClearMode m_ClearMode = ClearMode::COLOR;
    Color m_Background{0.19f, 0.30f, 0.47f, 1};
    Color m_Corners{0, 0, 0, 0};             // what its picture's corners sink into; the alpha says how far
    uint32_t m_CullingMask = ~0u;            // a bit for each layer it shows
    std::shared_ptr<RenderTexture> m_Target; // none: the screen
    // Its shaders can read as "_CameraDepthTexture" how far away each pixel's opaque thing is: from 0 at the
    // near distance to 1 at the far one, as the projection has it.
    bool m_HasDepthTexture = false;

    struct Area {
        float x, y, width, height;
    };
    Area PixelArea() const;
    float Aspect() const { return PixelArea().width / PixelArea().height; }
    Matrix4 View() const; // from the world into the camera's space
    Matrix4 Projection() const;

    Vector3 WorldToViewport(const Vector3& point) const;
    Vector3 ViewportToWorld(const Vector3& point) const;
    Vector3 WorldToScreen(const Vector3& point) const;
    Vector3 ScreenToWorld(const Vector3& point) const;
    Vector3 ScreenToViewport(const Vector3& point) const;
    Ray ScreenToRay(const Vector2& point) const;

    void OnEnable() override;
    void OnDisable() override;
};

} // namespace client
