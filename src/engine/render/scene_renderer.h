#pragma once

#include "engine/render/graphics_device.h"
#include "engine/render/renderer.h"

namespace client {

class Camera;
class DaylightCircle;
class Environment;
class Light;

// Fills the screen at times, so that nothing shows through.
class ScreenCover {
public:
    virtual ~ScreenCover() = default;
    virtual bool HidesAllBefore(const Camera& camera) const = 0; // which shows the cover
};

// Draws what the scene's cameras see.
class SceneRenderer {
public:
    // Tells the components what is seen. Without a device, that is all it does, and it is all for a camera
    // whose picture a later one hides. `screen` is drawn into instead of the screen itself.
    static void DrawFrame(GraphicsDevice* device, RenderTexture* screen = nullptr);

    // Draws the next frame even if nobody sees the window: shaders, meshes and textures reach the device when
    // they are first drawn.
    static void PrepareShown() { s_IsPreparing = true; }
    static bool IsPreparing() { return s_IsPreparing; }

    // Draws the world so much smaller, in width and height, and stretches it: weak devices need fewer pixels.
    // What lies over it stays sharp.
    static void SetWorldPart(float part) { s_WorldPart = part; }

    static const std::vector<Camera*>& Cameras(); // active ones, in the order in which they draw
    static Environment* ActiveEnvironment();

    // The components themselves call these while they are enabled.
    static void Add(Renderer* renderer);
    static void Remove(Renderer* renderer);
    static void Add(Camera* camera);
    static void Remove(Camera* camera);
    static void Add(Light* light);
    static void Remove(Light* light);
    static void Add(DaylightCircle* circle);
    static void Remove(DaylightCircle* circle);
    static void Add(Environment* environment);
    static void Remove(Environment* environment);
    static void Add(const ScreenCover* cover);
    static void Remove(const ScreenCover* cover);

private:
    struct Item;
    static inline float s_WorldPart = 1;
    static inline bool s_IsPreparing = false;

    static PixelRect ViewportOf(const Camera& camera);
    static bool BeginsAnew(const Camera& camera);
    static bool HidesFormer(const Camera& camera);
    static size_t FindFirstShown();
    static void ClearScreen(GraphicsDevice& device, RenderTexture* screen, size_t firstShown);
    static void FindSeen(const Camera& camera, const Matrix4& viewProjection, std::vector<Renderer*>& seen);
    static void Notify(std::vector<Renderer*>& seen);
    static void DrawCamera(Camera& camera, GraphicsDevice* device, RenderTexture* screen, bool isLast);
    static std::shared_ptr<RenderTexture> DrawDepth(GraphicsDevice& device, CameraPass pass);
    static void DrawWithEffects(const Camera& camera, GraphicsDevice& device, CameraPass& pass);
    static void Collect(const Camera& camera, const std::vector<Renderer*>& seen);
    static CameraPass PassOf(const Camera& camera);
    static void ForgetUnseen();
};

} // namespace client
