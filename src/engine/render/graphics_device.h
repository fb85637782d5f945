#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"

#include <span>

namespace client {

struct LightSource {
    Vector4 position; // w: 0 for a direction towards the light, else 1 / range
    Color color;      // times its strength, as linear light
};

struct Fog {
    bool isOn = false;
    Color color{0.5f, 0.5f, 0.5f, 1};
    float start = 0, end = 300; // distances ahead of the camera
};

// Ground that daylight reaches. Outside its circle another light falls.
struct LitCircle {
    Vector3 center;
    float radius = 1e9f, edge = 0.05f; // the latter: how wide it fades
    Color beyond{1, 1, 1, 1};          // linear, and multiplied by the daylight
};

struct PixelRect {
    int32_t x = 0, y = 0, width = 0, height = 0;
};

// One camera's picture.
struct CameraPass {
    RenderTexture* target = nullptr; // none: the screen
    PixelRect viewport;
    bool clearsColor = true, clearsDepth = true;
    Color background;
    Matrix4 viewProjection;
    Vector3 position, forward;
    Fog fog;
    Color skyLight, groundLight;         // linear, from above and from below
    std::span<const LightSource> lights; // they outlive the pass
    Vector4 shadowLight;                 // the position of the one that throws the shadows; all 0 for none
    LitCircle litCircle;
    Color corners;                        // what the picture's corners sink into; its alpha says how far
    const RenderTexture* depth = nullptr; // what shaders read as "_CameraDepthTexture"
    bool isLast = false; // nothing more is drawn into the target, so all but the picture itself may go
};

// A sub-mesh to draw, in one of its shader's passes. All it points to outlives the pass.
struct DrawItem {
    const Mesh* mesh;
    int32_t subMesh;
    const Material* material;
    const Matrix4* world;
    const std::vector<Matrix4>* bones = nullptr; // from the mesh's space into the world, if it has any
    int32_t pass = 0;
};

// Draws with OpenGL ES 3. A headless client has none. Assets are handed over when they are first drawn.
class GraphicsDevice {
public:
    static constexpr int32_t MAX_LIGHTS = 8, MAX_BONES = 340;

    using Loader = void* (*)(const char* function);
    // A context must be current, here and whenever an asset that was drawn dies before the device.
    explicit GraphicsDevice(Loader loader);
    ~GraphicsDevice();
    // The context is gone, with all that lay in it, and a new one is current: hands everything over again at
    // once, so that no later frame waits for it.
    void Restore();

    // Draws in the given order. Neighbours that differ in nothing but their place are drawn at one go.
    void Draw(const CameraPass& pass, std::span<const DrawItem> items);

    // What was drawn last: the screen's is lost once it is shown.
    Image ReadPixels(const PixelRect& part, const RenderTexture* source = nullptr);

    void Flush(); // the chip begins with what was drawn so far

    std::string Name() const;
    int32_t DrawCalls() const; // of all passes so far

private:
    struct State;
    std::unique_ptr<State> m_State;
};

} // namespace client
