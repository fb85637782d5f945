/*
 * Draws the camera's picture through a material whose value runs from 1, whole, to 0, dark.
 * BeginFadeAnim sets up a fade, Update moves the value, Finish ends it and Apply draws with it.
 * After a fade-in the component destroys itself; after a fade-out it stays and keeps the picture
 * dark until another fade begins on it.
 */
#include "show/camera/camera_fade.h"

#include "core/clock.h"
#include "engine/assets/resource_manager.h"
#include "engine/render/material.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(CameraFade)

void CameraFade::BeginFadeAnim(bool isFadein, float delayTime, float fadeTime, Node* followedGameObj,
                               OnCameraFadeOutFinishDelegate onFadeoutFinish, const CameraModeChange& next) {
    if (m_Material == nullptr)
        m_Material = std::make_shared<Material>(ResourceManager::GetCacheShader("Unlit/ColorChange"));
    m_IsFadein = isFadein;
    m_FadeDelayTime = delayTime;
    m_FadeTime = fadeTime;
    m_CurFadeTime = 0;
    m_CurFollowedGameObj = followedGameObj;
    m_FadeoutFinishDelegate = std::move(onFadeoutFinish);
    m_Next = next;
    m_IsOnFading = fadeTime > 0;
    if (m_IsFadein && m_CurFollowedGameObj)
        m_CurFollowedGameObj->SetActive(true);
    // The first value holds through the delay. Without a fade time the delay is skipped too, and
    // Finish runs within this call.
    if (m_IsOnFading)
        Show(isFadein ? 0 : 1);
    else
        Finish();
}

void CameraFade::Update() {
    if (!m_IsOnFading)
        return;
    m_CurFadeTime += Clock::DeltaTime();
    // With a delay of 1 and a time of 2, at 2 seconds 1 has passed, and the value is 0.5 either
    // way.
    const float passed = m_CurFadeTime - m_FadeDelayTime;
    if (passed > m_FadeTime) {
        Finish();
    } else if (passed > 0) {
        Show(m_IsFadein ? passed / m_FadeTime : 1 - passed / m_FadeTime);
    }
}

void CameraFade::Finish() {
    m_IsOnFading = false;
    Show(m_IsFadein ? 1 : 0);
    if (m_IsFadein) {
        m_IsOver = true;
        Destroy();
    } else if (const auto finished = std::exchange(m_FadeoutFinishDelegate, {})) {
        // The receiver gets m_Next itself, which BeginFadeAnim overwrites, so it has to read what
        // it needs before that.
        finished(m_Next); // which may begin the next fade
    }
}

void CameraFade::Show(float value) {
    m_CurFadeParam = value;
    m_Material->SetFloat("_ColorParam", value);
}

RenderTexturePtr CameraFade::Apply(ScreenPasses& passes, RenderTexturePtr picture) {
    if (m_CurFadeParam >= 1 || m_Material == nullptr)
        return picture;
    return passes.Draw(picture, *m_Material, 0, picture->Width(), picture->Height());
}

} // namespace client
