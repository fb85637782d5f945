#pragma once

#include "engine/render/graphics_device.h"
#include "engine/scene/node.h"

namespace client {

using RenderTexturePtr = std::shared_ptr<RenderTexture>;

// Draws pictures over whole pictures.
class ScreenPasses {
public:
    explicit ScreenPasses(GraphicsDevice& device, const RenderTexture* depth = nullptr)
        : m_Device(device), m_Depth(depth) {}

    // A texture of that size for the time of a frame, or as long as somebody holds it.
    static RenderTexturePtr Take(int32_t width, int32_t height, bool isFlat = true,
                                 PixelFormat format = PixelFormat::TARGET);
    static void Clear(); // forgets those that wait to be used again

    // The picture as the material's shader shows it; it reads it as "_MainTex".
    RenderTexturePtr Draw(const RenderTexturePtr& picture, Material& material, int32_t pass, int32_t width,
                          int32_t height);
    void Show(const RenderTexturePtr& picture, RenderTexture* target,
              const PixelRect& area); // stretched to it

private:
    void Draw(Material& material, int32_t pass, RenderTexture* target, const PixelRect& area, bool isLast);
    GraphicsDevice& m_Device;
    const RenderTexture* m_Depth;
};

// One way over the picture, with a material of its own.
struct ScreenPass {
    std::shared_ptr<Material> m_Material;
    int32_t m_Pass = 0; // of its shader
    float m_Scale = 1;  // of the picture that it makes
};
CLIENT_RECORD(ScreenPass, m_Material, m_Pass, m_Scale)

// Works on the picture of the camera beside it before it is shown. Several follow each other as they stand on
// the node. Such a camera always begins with its background.
class CameraEffect : public Component {
    CLIENT_COMPONENT(CameraEffect, Component)
public:
    std::vector<ScreenPass> m_Passes;

    // Answers what becomes of the picture, in any size. By default it runs through the passes.
    virtual RenderTexturePtr Apply(ScreenPasses& passes, RenderTexturePtr picture);
};

// Greys the world or makes it glow.
class ColorCorrection : public CameraEffect {
    CLIENT_COMPONENT(ColorCorrection, CameraEffect)
public:
    float m_Saturation = 1; // 0: grey
    float m_LightFactor = 1;

    RenderTexturePtr Apply(ScreenPasses& passes, RenderTexturePtr picture) override;

private:
    MaterialPtr m_Material;
};

} // namespace client
