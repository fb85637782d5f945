/*
 * Passes the camera's picture through screen shaders and lets the blur come and go smoothly. Apply
 * makes its material at first use and hands the picture on unchanged when no shader is found;
 * disabling drops the material, so the shader is chosen anew afterwards. SetNoHide and SetHide
 * start tweens that change the blur's fields, and Apply reads those fields at each draw.
 */
#include "ui/widgets/screen_effects.h"

#include "engine/animation/value_tween.h"
#include "engine/render/camera.h"

#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(BlurOptimizedBox, downsample, blurSize, blurIterations, blurType, blurShader,
                        enableColorCorrection, correctionColor)
CLIENT_COMPONENT_FIELDS(GreyScreen, m_GreyShader, m_GreyFactor)
CLIENT_COMPONENT_FIELDS(EnableCameraDepth)

namespace {

constexpr float BLUR_TIME = 1, COLOR_TIME = 1.5f; // seconds
constexpr int32_t TINT_PASS = 5;

MaterialPtr MaterialOf(const std::shared_ptr<Shader>& shader, const char* name) {
    const std::shared_ptr<Shader> used = shader ? shader : Shader::Find(name);
    return used ? std::make_shared<Material>(used) : nullptr;
}

} // namespace

RenderTexturePtr BlurOptimizedBox::Apply(ScreenPasses& passes, RenderTexturePtr picture) {
    if (!m_BlurMaterial)
        m_BlurMaterial = MaterialOf(blurShader, "Screen/Blur");
    if (!m_BlurMaterial)
        return picture;
    // Each halving is a shift by one bit; the floor of 1 keeps a tiny picture from losing a side
    // altogether.
    const int32_t width = std::max(picture->Width() >> downsample, 1),
                  height = std::max(picture->Height() >> downsample, 1);
    // The spread shrinks with the picture, so the blur looks about as wide at any downsampling: 3
    // at one halving becomes 1.5.
    const float size = blurSize / float(1 << downsample);
    const auto draw = [&](int32_t pass, float spread) {
        m_BlurMaterial->SetVector("_Parameter", {spread, -spread, 0, 0});
        picture = passes.Draw(picture, *m_BlurMaterial, pass, width, height);
    };
    draw(0, size);
    const int32_t first = blurType == BlurType::StandardGauss ? 1 : 3;
    // Each round draws a pair of passes, 1 and 2 or 3 and 4, over the result of the last,
    // spreading wider by 1: 1.5, then 2.5.
    for (int32_t i = 0; i < blurIterations; ++i) {
        draw(first, size + float(i));
        draw(first + 1, size + float(i));
    }
    if (enableColorCorrection) {
        m_BlurMaterial->SetColor("_ColorCorrection", correctionColor);
        draw(TINT_PASS, size);
    }
    return picture;
}

void BlurOptimizedBox::Lead(float size, Color color, const MyAction<>& finished) {
    // Both tweens set out from the present values, so a change of direction midway doesn't jump.
    // The end of the blur calls `finished`; the colour runs half a second longer.
    ValueTween::Start<float>(blurSize, size, BLUR_TIME,
                             MyAction<float>::Of<&BlurOptimizedBox::SetBlurSize>(this), finished);
    ValueTween::Start<Color>(correctionColor, color, COLOR_TIME,
                             MyAction<Color>::Of<&BlurOptimizedBox::SetCorrectionColor>(this));
}

void BlurOptimizedBox::SetNoHide() {
    constexpr float DARK = 148 / 255.0f;
    // The blur grows from nothing, while the colour goes on from where it stands. The component
    // isn't switched on here; that is left to the caller.
    blurSize = 0;
    enableColorCorrection = true;
    m_HideState = false;
    Lead(2, {DARK, DARK, DARK, 1}, {});
}

void BlurOptimizedBox::SetHide() {
    m_HideState = true;
    Lead(0, {1, 1, 1, 1}, MyAction<>::Of<&BlurOptimizedBox::SetHideTrue>(this));
}

void BlurOptimizedBox::SetHideTrue() {
    // A SetNoHide during the fade clears the flag, and the late call from the old tween then
    // leaves the effect on.
    if (m_HideState) // nobody asked for it meanwhile
        SetEnabled(false);
}

void EnableCameraDepth::Set() {
    if (auto camera = GetComponent<Camera>())
        camera->m_HasDepthTexture = true;
}

RenderTexturePtr GreyScreen::Apply(ScreenPasses& passes, RenderTexturePtr picture) {
    if (!m_GreyMaterial)
        m_GreyMaterial = MaterialOf(m_GreyShader, "Screen/Grey");
    if (!m_GreyMaterial)
        return picture;
    // Set at each draw, so a new factor shows with the next picture.
    m_GreyMaterial->SetFloat("_Grey", m_GreyFactor);
    return passes.Draw(picture, *m_GreyMaterial, 0, picture->Width(), picture->Height());
}

} // namespace client
