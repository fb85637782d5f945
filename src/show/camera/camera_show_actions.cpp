/*
 * Leads show actions to the camera controller of the scene. ChangeCameraMode queues a change of
 * mode, and HandleCameraActions sets up the handlers that carry it and the other actions out. The
 * handlers look the controller up when an action arrives and not when they are set up, so they
 * hold no pointer to a camera that may have gone.
 */
#include "event/show_handlers.h"
#include "show/camera/camera_controller.h"
#include "show/scene/scene_show_manager.h"
#include "show/show_layer.h"

namespace client {

namespace {

// Nothing happens in a scene without a camera of its own.
template <typename Action, auto Method>
void OnCamera() {
    HandleShow<Action>([](const Action& action) {
        // The members are spread over the method's parameters, so they must match them in number,
        // order and type. The copy gives Members() an object that isn't const.
        if (CameraController* camera = SceneShowManager::Instance().GetCameraController())
            std::apply([&](const auto&... value) { (camera->*Method)(value...); }, Action(action).Members());
    });
}
// For actions that don't fit a method's parameters one to one: the function gets the whole action
// and unpacks it itself.
template <typename Action, typename F>
void OnCamera(F function) {
    HandleShow<Action>([function](const Action& action) {
        if (CameraController* camera = SceneShowManager::Instance().GetCameraController())
            function(*camera, action);
    });
}

} // namespace

// Sets the mode and the move time and leaves the other members at the action's defaults.
void ChangeCameraMode(CameraModeType type, float seconds) {
    Show::CameraChangeMode change;
    change.Mode = static_cast<int32_t>(type);
    change.ModeChangeMoveTime = seconds;
    QueueShow(change);
}

void ShowLayer::HandleCameraActions() {
    OnCamera<Show::CameraChangeMode>([](CameraController& camera, const Show::CameraChangeMode& change) {
        // The action carries the mode as a plain number, so it is cast back here.
        CameraModeChange next(static_cast<CameraModeType>(change.Mode));
        next.ModeChangeMoveTime = change.ModeChangeMoveTime;
        next.FadeinDelayTime = change.FadeinDelayTime;
        next.FadeinTime = change.FadeinTime;
        next.AnimId = change.AnimId;
        next.FollowedGameObj = Ref<Node>::From(change.FollowedGameObj);
        camera.ChangeCameraModeType(next, change.FadeoutTime);
    });
    OnCamera<Show::CameraDoZoom>([](CameraController& camera, const Show::CameraDoZoom& zoom) {
        camera.DoCameraZoom(zoom.OriginTargetOffset, zoom.MoveTime,
                            static_cast<CameraZoomCtrlType>(zoom.ZoomCtrlType),
                            zoom.IsOnlyControlledByCurType, zoom.LookAtZ);
    });
    OnCamera<Show::CameraBeginFadein, &CameraController::BeginFadein>();
    OnCamera<Show::CameraBeginFadeout, &CameraController::BeginFadeout>();
    OnCamera<Show::CameraSetFocusPos, &CameraController::SetFakeFocusPos>();
    OnCamera<Show::CameraMoveFaceFocusPos, &CameraController::MoveFakeFocus>();
    OnCamera<Show::CameraSetGrayValue, &CameraController::SetGrayValue>();
    OnCamera<Show::CameraCloseGrayEffect, &CameraController::CloseGrayEffect>();
    OnCamera<Show::OpenCameraShake, &CameraController::OpenCameraShake>();
    OnCamera<Show::CloseCameraShake, &CameraController::CloseCameraShake>();

    // A lambda passes one argument here and three in the next handler; a method pointer would
    // carry no default arguments and couldn't choose between overloads.
    OnCamera<Show::CameraPlaySceneEffect>(
        [](CameraController& camera, const Show::CameraPlaySceneEffect& play) {
            camera.PlaySceneEffect(play.EffectId);
        });
    OnCamera<Show::PlaySceneEffect>([](CameraController& camera, const Show::PlaySceneEffect& play) {
        camera.PlaySceneEffect(play.EffectId, play.Position, play.Rotation);
    });
    OnCamera<Show::CameraStopSceneEffect, &CameraController::StopSceneEffect>();
    OnCamera<Show::StopSceneEffect, &CameraController::StopSceneEffect>();
}

} // namespace client
