#pragma once

#include "engine/render/camera_effect.h"

namespace client {

CLIENT_ENUM(BlurType, StandardGauss = 0, SgxGauss = 1);

// Softens and darkens what the camera beside it sees, so that a panel stands out before it.
class BlurOptimizedBox : public CameraEffect {
    CLIENT_COMPONENT(BlurOptimizedBox, CameraEffect)
public:
    int32_t downsample = 1; // halvings of the picture before it is blurred
    float blurSize = 3;
    int32_t blurIterations = 2;
    BlurType blurType = BlurType::StandardGauss;
    std::shared_ptr<Shader> blurShader; // none: the client's own
    bool enableColorCorrection = false;
    Color correctionColor{1, 1, 1, 1};

    void SetNoHide(); // comes
    void SetHide();   // goes, and switches itself off then

    RenderTexturePtr Apply(ScreenPasses& passes, RenderTexturePtr picture) override;
    void OnDisable() override { m_BlurMaterial = nullptr; }

private:
    void SetHideTrue();
    void SetBlurSize(float size) { blurSize = size; }
    void SetCorrectionColor(Color color) { correctionColor = color; }
    void Lead(float size, Color color, const MyAction<>& finished);

    MaterialPtr m_BlurMaterial;
    bool m_HideState = false;
};

class GreyScreen : public CameraEffect {
    CLIENT_COMPONENT(GreyScreen, CameraEffect)
public:
    std::shared_ptr<Shader> m_GreyShader; // none: the client's own
    float m_GreyFactor = 1;

    RenderTexturePtr Apply(ScreenPasses& passes, RenderTexturePtr picture) override;
    void OnDisable() override { m_GreyMaterial = nullptr; }

private:
    MaterialPtr m_GreyMaterial;
};

// Lets shaders read how far away the camera beside it sees things.
class EnableCameraDepth : public Component {
    CLIENT_COMPONENT(EnableCameraDepth, Component)
public:
    void Set();
    void Start() override { Set(); }
};

} // namespace client
