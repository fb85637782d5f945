#pragma once

#include "engine/render/camera.h"
#include "event/listening.h"
#include "show/camera/camera_fade.h"
#include "show/camera/camera_mode.h"

#include <vector>

namespace client {

class ColorCorrection;
class EffectComponent;
struct Tab_CopySceneCamera;

// The battle's camera: whom or what it follows, how far away, and what is done to its picture. It stands on
// the root that the camera hangs below.
class CameraController : public Component {
    CLIENT_COMPONENT(CameraController, Component)
public:
    void Init(Camera* mainCamera);

    void ChangeCameraModeType(const CameraModeChange& change, float fadeoutTime = 0);
    CameraModeType CurCameraModeType() const { return m_CurCameraModeType; }
    void DoCameraZoom(const Vector3& originTargetOffset, float moveTime, CameraZoomCtrlType zoomCtrlType,
                      bool isOnlyControlledByCurType, float lookAtZ);
    // Keeps what each asks for, and answers the farthest.
    Vector3 GetMaxInputCameraOffset(CameraZoomCtrlType zoomCtrlType, const Vector3& offset);

    // Plain ones, nothing waits for their end. In seconds.
    void BeginFadein(float delayTime, float fadeTime) { Fade()->BeginFadeAnim(true, delayTime, fadeTime); }
    void BeginFadeout(float delayTime, float fadeTime) { Fade()->BeginFadeAnim(false, delayTime, fadeTime); }

    void SetFocusPlayer(Obj_Tribe* tribe);
    Obj_Tribe* FocusPlayer() const;
    void ResetFocusMainPlayer();

    // A point that the player drags about: of the world, or a distance from his tribe, as the mode has it.
    Vector3 FakeFocusPosition() const { return m_FakeFocus; }
    void SetFakeFocusPos(const Vector3& position) { m_FakeFocus = position; }
    void MoveFakeFocus(const Vector3& delta); // as the camera sees it; stays on the map

    bool IsFocused() const { return m_CurCameraMode && m_CurCameraMode->IsFocused(); }
    Vector3 CurFocusPos() const { return m_CurCameraMode ? m_CurCameraMode->CurFocusPos() : Vector3(); }
    Vector3 GetCameraPos() const;
    Node* MainCameraTransform() const { return m_MainCameraTransform; }
    Quaternion CameraQuaternion() const; // of the root, about the vertical axis alone

    void OpenCameraShake(int32_t shakeId);
    void CloseCameraShake();
    float Aside() const { return m_Aside; }
    void SetAside(float aside) { m_Aside = aside; } // the camera glides there; Camera::m_Aside tells more
    void SetGrayValue(float saturation);
    void CloseGrayEffect();

    // Effects that hang on the camera, or stand somewhere in the scene. Those asked for before the controller
    // is ready begin with it.
    void PlaySceneEffect(int32_t effectId);
    void PlaySceneEffect(int32_t effectId, const Vector3& position, const Vector3& rotation);
    void StopSceneEffect(int32_t effectId);

    void LateUpdate() override;
    void Awake() override;
    void OnDestroy() override;

    // For the modes.
    std::string PlayCameraClip(int32_t animId); // answers the clip's name, empty without one
    void StopCameraClip(const std::string& name);
    static Node* ShownNode(const Obj_Tribe* tribe);
    static const Tab_CopySceneCamera* CopySceneCamera(); // of the present battle

private:
    CameraFade* Fade();
    void OnCameraFadeOutFinish(const CameraModeChange& change);
    void InitCameraZoomInfo();
    float SeenRadius() const;

    Ref<Camera> m_MainCamera;
    Ref<Node> m_MainCameraTransform;
    CameraModeType m_CurCameraModeType = CameraModeType::TYPE_NULL;
    CameraMode_Base* m_CurCameraMode = nullptr;
    AnyRef m_FocusPlayer;
    Vector3 m_FakeFocus;
    float m_MapRange = 0; // half the map's width
    std::vector<std::pair<CameraZoomCtrlType, Vector3>>
        m_ZoomOffsets; // the last one of each, in order of arrival
    Ref<ColorCorrection> m_ColorCorrection;
    float m_DefaultSaturation = 1;
    float m_Aside = 0;
    Ref<AnimationPlayer> m_CurCameraAnim;
    int32_t m_InitEffectId = -1;
    EffectComponent* m_SceneEffectLogic = nullptr;
    Listening m_Listening;
};

// At the end of the frame, as all that a battle has shown.
void ChangeCameraMode(CameraModeType type, float seconds = 0);

} // namespace client
