#pragma once

#include "engine/render/graphics_device.h"
#include "engine/render/renderer.h"

namespace client {

class Camera;
class DaylightCircle;
class Environment;
class Light;

// Draws what the scene's cameras see.
class SceneRenderer {
public:
    // Tells the components what is seen. Without a device, that is all it does. `screen` is drawn into
    // instead of the screen itself.
    static void DrawFrame(GraphicsDevice* device, RenderTexture* screen = nullptr);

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

private:
    struct Item;
    static inline float s_WorldPart = 1;

    static void ClearScreen(GraphicsDevice& device, RenderTexture* screen);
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
