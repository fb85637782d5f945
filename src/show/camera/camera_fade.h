#pragma once

#include "engine/render/camera_effect.h"
#include "show/camera/camera_types.h"

namespace client {

// A change of the camera's mode that waits for the screen to be dark.
struct CameraModeChange {
    CameraModeChange() = default;
    explicit CameraModeChange(CameraModeType nextMode) : NextMode(nextMode) {}

    CameraModeType NextMode = CameraModeType::TYPE_NULL;
    float ModeChangeMoveTime = 0; // seconds, as all below
    float FadeinDelayTime = 0;
    float FadeinTime = 0;
    int32_t AnimId = -1;
    Ref<Node> FollowedGameObj; // what the camera's root stands on; shown when the picture comes back
};
using OnCameraFadeOutFinishDelegate = MyAction<const CameraModeChange&>;

// Darkens the camera's picture and lights it again. Goes once the picture is whole.
class CameraFade : public CameraEffect {
    CLIENT_COMPONENT(CameraFade, CameraEffect)
public:
    // Takes the place of a running fade, and of what waits for its end.
    void BeginFadeAnim(bool isFadein, float delayTime, float fadeTime, Node* followedGameObj = nullptr,
                       OnCameraFadeOutFinishDelegate onFadeoutFinish = {}, const CameraModeChange& next = {});

    bool IsOver() const { return m_IsOver; } // and goes with the frame
    bool IsOnPlainFading() const { return m_IsOnFading && !m_FadeoutFinishDelegate; }

    void Update() override;
    RenderTexturePtr Apply(ScreenPasses& passes, RenderTexturePtr picture) override;

private:
    void Finish();
    void Show(float value);

    MaterialPtr m_Material;
    bool m_IsFadein = true;
    bool m_IsOnFading = false, m_IsOver = false;
    float m_FadeDelayTime = 0, m_FadeTime = 1, m_CurFadeTime = 0;
    float m_CurFadeParam = 0; // 1: the picture as it is, 0: dark
    Ref<Node> m_CurFollowedGameObj;
    OnCameraFadeOutFinishDelegate m_FadeoutFinishDelegate;
    CameraModeChange m_Next;
};

} // namespace client
