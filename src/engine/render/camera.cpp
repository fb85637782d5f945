/*
 * Converts points between the world, a camera's viewport and pixels, and keeps enabled cameras in
 * the SceneRenderer's list. World points pass through View and Projection to viewport parts, which
 * PixelArea turns into pixels of the target or the screen. The way back solves Projection's
 * equations by hand in ViewportToWorld, so the two have to change together.
 */
#include "engine/render/camera.h"

#include "engine/platform/screen.h"
#include "engine/render/scene_renderer.h"

namespace client {

CLIENT_COMPONENT_FIELDS(Camera, m_IsOrthographic, m_FieldOfView, m_OrthographicSize, m_NearDistance,
                        m_FarDistance, m_Depth, m_Viewport, m_ClearMode, m_Background, m_Corners,
                        m_CullingMask, m_Target, m_HasDepthTexture)

void Camera::OnEnable() {
    SceneRenderer::Add(this);
}
void Camera::OnDisable() {
    SceneRenderer::Remove(this);
}

// Null if no listed camera's node has the tag, so callers have to check.
Camera* Camera::Main() {
    for (Camera* camera : SceneRenderer::Cameras()) {
        if (camera->GetNode()->Tag() == "MainCamera")
            return camera;
    }
    return nullptr;
}

Camera::Area Camera::PixelArea() const {
    auto width = float(m_Target ? m_Target->Width() : Screen::Width());
    auto height = float(m_Target ? m_Target->Height() : Screen::Height());
    return {m_Viewport.x * width, m_Viewport.y * height, m_Viewport.z * width, m_Viewport.w * height};
}

Matrix4 Camera::View() const {
    // The node's scale must not stretch the picture.
    return Inverse(Matrix4::From(GetNode()->Position(), GetNode()->Rotation()));
}

// Stored column by column; the near distance comes out at depth -1, the far one at 1. In
// perspective the clip w is the distance ahead, so m_Aside, multiplied by that distance, is a
// constant shift after the division. For 60 degrees y is 1 / tan(30°), about 1.73.
Matrix4 Camera::Projection() const {
    float n = m_NearDistance, f = m_FarDistance;
    if (m_IsOrthographic) {
        float y = 1 / m_OrthographicSize;
        return {{y / Aspect(), 0, 0, 0, 0, y, 0, 0, 0, 0, 2 / (f - n), 0, 0, 0, -(f + n) / (f - n), 1}};
    }
    float y = 1 / std::tan(m_FieldOfView / 2 / DEGREES);
    return {
        {y / Aspect(), 0, 0, 0, 0, y, 0, 0, m_Aside, 0, (f + n) / (f - n), 1, 0, 0, -2 * f * n / (f - n), 0}};
}

Vector3 Camera::WorldToViewport(const Vector3& point) const {
    Vector3 seen = View().Point(point);
    Vector4 clip = Projection() * Vector4{seen.x, seen.y, seen.z, 1};
    // In perspective a point in the camera's own plane has w = 0, which can't be divided by.
    float w = clip.w != 0 ? clip.w : 1e-6f;
    return {clip.x / w / 2 + 0.5f, clip.y / w / 2 + 0.5f, seen.z};
}

Vector3 Camera::ViewportToWorld(const Vector3& point) const {
    Matrix4 projection = Projection();
    // An orthographic picture doesn't widen with distance. In perspective, with y = 1.73, aspect 1
    // and no shift, x = 0.75 at distance 10 gives 0.5 * 10 / 1.73, about 2.9 to the right.
    float depth = m_IsOrthographic ? 1 : point.z;
    Vector3 seen{(point.x * 2 - 1 - projection.m[8]) * depth / projection.m[0],
                 (point.y * 2 - 1) * depth / projection.m[5], point.z};
    return GetNode()->Position() + GetNode()->Rotation() * seen;
}

Vector3 Camera::WorldToScreen(const Vector3& point) const {
    Vector3 part = WorldToViewport(point);
    Area area = PixelArea();
    return {area.x + part.x * area.width, area.y + part.y * area.height, part.z};
}

Vector3 Camera::ScreenToViewport(const Vector3& point) const {
    Area area = PixelArea();
    return {(point.x - area.x) / area.width, (point.y - area.y) / area.height, point.z};
}

Vector3 Camera::ScreenToWorld(const Vector3& point) const {
    return ViewportToWorld(ScreenToViewport(point));
}

Ray Camera::ScreenToRay(const Vector2& point) const {
    // Two points serve both projections: orthographic rays come out parallel, perspective ones
    // spread. The ray begins at the near distance, not at the node.
    Vector3 near = ScreenToWorld({point.x, point.y, m_NearDistance});
    Vector3 far = ScreenToWorld({point.x, point.y, m_FarDistance});
    return {near, Normalized(far - near)};
}

} // namespace client
