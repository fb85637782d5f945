#pragma once

#include "core/pooled_obj.h"
#include "engine/animation/animation_player.h"
#include "show/camera/camera_shake.h"
#include "show/camera/camera_types.h"
#include "show/camera/glide.h"

namespace client {

class CameraController;
class Obj_Tribe;
struct Tab_Animation;

// How the battle is seen from the scene's side: the camera's turn about the vertical axis, in degrees.
float SceneCameraAngle();
Quaternion SceneCameraTurn();

struct CameraModeState {
    CameraController* m_Controller = nullptr;
    Ref<Node> m_MainCameraTransform;
    Glide<Vector3> m_CameraOffset;     // from the followed point, turned by the scene's angle
    Glide<float> m_LookAtOffsetZ;      // how far ahead of the followed point it looks
    float m_LastLookAtZ = 0;           // what the last arbitrated zoom asked for
    float m_ModeChangeMoveTime = 0;    // seconds from the former mode's place to this one's
    float m_StartChangeMoveTime = 0;   // since the start of the application
    float m_LastFogCameraDistance = 0; // squared
    bool m_IsFocused = false;
    Vector3 m_CurFocusPos; // what it looks at
    Vector3 m_FollowedPos;
    CameraShake m_Shake;
};

// Places the battle's camera in each frame. The modes differ in what they follow.
class CameraMode_Base : public Pooled<CameraModeState> {
public:
    static constexpr float CENTER_OFFSET_Y = 1; // above the ground, it looks at people's hearts

    // Goes on from where the former mode stands, if there is one.
    void Init(CameraController* controller, Node* mainCameraTransform, const CameraMode_Base* lastCameraMode,
              float modeChangeMoveTime, int32_t animId);
    virtual void OnCameraUpdate() {}
    virtual void OnCameraStop() {}
    virtual void OnChangeFocusPlayer(const Obj_Tribe*) {}

    void OnCameraMove(const Vector3& originTargetOffset, float moveTime, CameraZoomCtrlType zoomCtrlType,
                      bool isOnlyControlledByCurType, float lookAtZ);
    void Step(float seconds); // shake and zoom

    CameraShake& Shake() { return m_Shake; }
    bool IsFocused() const { return m_IsFocused; }
    const Vector3& CurFocusPos() const { return m_CurFocusPos; }
    const Vector3& FollowedPos() const { return m_FollowedPos; } // on the ground

protected:
    virtual void OnCameraStart(int32_t /*animId*/) {}
    void UpdateCameraFollowPos(const Vector3& targetPos);

private:
    void UpdateFog();
};

// The tribe that the player watches.
struct CameraModeFollowPlayerState {
    Ref<Node> m_FocusPlayerTransform;
};
class CameraMode_FollowPlayer : public Pooled<CameraModeFollowPlayerState, CameraMode_Base> {
public:
    void OnCameraUpdate() override;
    void OnChangeFocusPlayer(const Obj_Tribe* newFocus) override;

protected:
    void OnCameraStart(int32_t animId) override;
};

// The point that the player drags about.
class CameraMode_FollowDrag : public CameraMode_Base {
public:
    void OnCameraUpdate() override;
};

// The watched tribe, with that point as a distance from it, to which the camera glides.
struct CameraModeFollowLimitDragState {
    Vector3 m_Ahead;
};
class CameraMode_FollowLimitDrag : public Pooled<CameraModeFollowLimitDragState, CameraMode_Base> {
public:
    void OnCameraUpdate() override;
};

// None: a clip moves the camera.
struct CameraModeFollowAnimState {
    std::string m_ClipName;
};
class CameraMode_FollowAnim : public Pooled<CameraModeFollowAnimState, CameraMode_Base> {
public:
    void OnCameraStop() override;

protected:
    void OnCameraStart(int32_t animId) override;
};

} // namespace client
