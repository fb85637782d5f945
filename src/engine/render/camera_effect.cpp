/*
 * Runs a camera's picture through materials, each drawing a full square into a texture from a
 * shared pool. An effect's Apply takes a picture and hands back another, or the same one if there
 * is nothing to do. The pool knows by reference counts alone what is in use, so holding a pointer
 * reserves a texture and dropping it gives it back. That is why materials let go of their picture
 * right after drawing.
 */
#include "engine/render/camera_effect.h"

#include <algorithm>
#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(CameraEffect, m_Passes)
CLIENT_COMPONENT_FIELDS(ColorCorrection, m_Saturation, m_LightFactor)

// Those that nobody else holds are free.
static std::vector<RenderTexturePtr> s_Textures;

RenderTexturePtr ScreenPasses::Take(int32_t width, int32_t height, bool isFlat, PixelFormat format) {
    // Scaled sizes are cut to whole numbers: 3 pixels at a scale of 0.25 become 0, and 1 is taken
    // instead.
    width = std::max(width, 1);
    height = std::max(height, 1);
    for (const RenderTexturePtr& texture : s_Textures) {
        // A count of 1 means that the pool alone holds it. The picture that a pass reads is held
        // by its caller, so it can't be handed out as that pass's target.
        if (texture.use_count() == 1 && texture->Width() == width && texture->Height() == height &&
            texture->isFlat == isFlat && texture->Format() == format)
            return texture;
    }
    // A screen that changed its size leaves others behind.
    constexpr size_t MOST = 12;
    // Held textures stay, so the pool may grow beyond MOST. With 12 of which 5 are held, 7 go and
    // the new one is the sixth.
    if (s_Textures.size() >= MOST)
        std::erase_if(s_Textures, [](const RenderTexturePtr& texture) { return texture.use_count() == 1; });
    s_Textures.push_back(std::make_shared<RenderTexture>(width, height, format));
    s_Textures.back()->isFlat = isFlat;
    return s_Textures.back();
}

void ScreenPasses::Clear() {
    // Textures still held elsewhere live on until they are released, but don't come back to the
    // pool.
    s_Textures.clear();
}

void ScreenPasses::Draw(Material& material, int32_t pass, RenderTexture* target, const PixelRect& area,
                        bool isLast) {
    // Made once, at the first call. Its corners lie at -1 and 1, the edges of clip space, so it
    // fills whatever area the viewport names.
    static const Mesh s_Whole = [] {
        MeshData square;
        square.vertices = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
        square.uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
        square.subMeshes = {{0, 1, 2, 0, 2, 3}};
        return Mesh(square);
    }();
    CameraPass camera;
    camera.target = target;
    camera.viewport = area;
    camera.clearsColor = camera.clearsDepth = false;
    camera.isLast = isLast;
    camera.depth = m_Depth;
    Matrix4 place;
    DrawItem item{&s_Whole, 0, &material, &place, nullptr, pass};
    m_Device.Draw(camera, {&item, 1});
}

RenderTexturePtr ScreenPasses::Draw(const RenderTexturePtr& picture, Material& material, int32_t pass,
                                    int32_t width, int32_t height) {
    RenderTexturePtr made = Take(width, height);
    material.SetTexture("_MainTex", picture);
    Draw(material, pass, made.get(), {0, 0, made->Width(), made->Height()}, true);
    material.SetTexture("_MainTex", nullptr); // so that the picture is free again
    return made;
}

void ScreenPasses::Show(const RenderTexturePtr& picture, RenderTexture* target, const PixelRect& area) {
    static const auto s_Shader = std::make_shared<Shader>("Show", R"(
texture _MainTex black
depth off
fog off
fragment
vec4 Fragment() { return texture(_MainTex, uv); }
)");
    static Material s_Material(s_Shader);
    s_Material.SetTexture("_MainTex", picture);
    Draw(s_Material, 0, target, area, false);
    s_Material.SetTexture("_MainTex", nullptr); // so that the picture is free again
}

RenderTexturePtr CameraEffect::Apply(ScreenPasses& passes, RenderTexturePtr picture) {
    // Measured before the first pass, so each scale refers to the picture that came in: two passes
    // at 0.5 over 1920 x 1080 both make 960 x 540.
    auto width = float(picture->Width()), height = float(picture->Height());
    for (const ScreenPass& pass : m_Passes) {
        if (pass.m_Material)
            picture = passes.Draw(picture, *pass.m_Material, pass.m_Pass, int32_t(width * pass.m_Scale),
                                  int32_t(height * pass.m_Scale));
    }
    return picture;
}

RenderTexturePtr ColorCorrection::Apply(ScreenPasses& passes, RenderTexturePtr picture) {
    if (m_Saturation == 1 && m_LightFactor == 1)
        return picture;
    // Looked up until it is found, then the material is kept. Until then the picture goes through
    // unchanged.
    std::shared_ptr<Shader> shader = m_Material ? nullptr : Shader::Find("Screen/ColorCorrection");
    if (shader)
        m_Material = std::make_shared<Material>(shader);
    if (!m_Material)
        return picture;
    m_Material->SetFloat("_Saturation", m_Saturation);
    m_Material->SetFloat("_LightFactor", m_LightFactor);
    return passes.Draw(picture, *m_Material, 0, picture->Width(), picture->Height());
}

} // namespace client
