/*
 * Copies textures with converted channels, notes down a material's values, and turns an offset
 * into a direction on the ground. What is passed in stays as it was, and a missing texture, node,
 * material or camera gives an empty or partly filled result instead of a failure.
 */
#include "engine/render/utils_render.h"

#include "engine/render/color_space.h"
#include "engine/render/scene_cameras.h"

namespace client::Utils {

namespace {

std::shared_ptr<Texture2D> Convert(const std::shared_ptr<Texture2D>& texture, float (*convert)(float)) {
    if (!texture)
        return nullptr;
    // A byte has only 256 values, so each is converted once and the pixels merely look theirs up.
    // Adding 0.5 rounds, since the cast cuts off: 127.6 becomes 128. `convert` must stay within 0
    // to 1.
    uint8_t converted[256];
    for (int32_t i = 0; i < 256; ++i)
        converted[i] = static_cast<uint8_t>(convert(float(i) / 255) * 255 + 0.5f);
    Image image = texture->Pixels();
    for (uint8_t& channel : image.pixels)
        channel = converted[channel];
    // The copy has no mipmaps, and its isRepeated and isSmooth start at their defaults, whatever
    // the source has.
    return std::make_shared<Texture2D>(std::move(image), false, texture->Format());
}

} // namespace

std::shared_ptr<Texture2D> ConvertTextureGammaToLinear(const std::shared_ptr<Texture2D>& texture) {
    return Convert(texture, &ToLinear);
}

std::shared_ptr<Texture2D> ConvertTextureLinearToGamma(const std::shared_ptr<Texture2D>& texture) {
    return Convert(texture, &ToSrgb);
}

MaterialData InitMaterialInfo(Node* trans, const std::shared_ptr<Material>& material) {
    MaterialData data;
    // Both are stored before the checks, so the result names them even when the rest stays at its
    // defaults. Without a node, the material's values aren't read either.
    data.Transform = trans;
    data.Material = material;
    if (!trans)
        return data;
    data.IsShow = trans->IsActiveSelf();
    if (!material)
        return data;
    data.Shader = material->GetShader();
    data.Texture = material->GetTexture("_MainTex");
    data.Color = material->GetColor("_Color");
    data.CampColor = material->GetColor("_CampColor");
    data.OutlineColor = material->GetColor("_OutlineColor");
    data.ShadowColor = material->GetColor("_ShadowColor");
    data.Brightness = material->GetFloat("_Brightness");
    data.Saturation = material->GetFloat("_Saturation");
    data.Contrast = material->GetFloat("_Contrast");
    return data;
}

Vector3 GetSceneOffsetPosByUI(float offsetX, float offsetY) {
    Node* camera = SceneCameras::Host() ? SceneCameras::Host()->MainCameraTransform() : nullptr;
    if (!camera)
        return {};
    // Without its height the direction is shorter, so it is brought back to length 1, or a steep
    // camera would shrink the offset. Looking along (0, -0.8, 0.6) gives forward (0, 0, 1) and
    // right (1, 0, 0), so the offsets 2 and 3 become (2, 0, 3).
    Vector3 forward = camera->Forward();
    forward.y = 0;
    forward = Normalized(forward);
    Vector3 right{forward.z, 0, -forward.x};
    return right * offsetX + forward * offsetY;
}

} // namespace client::Utils
