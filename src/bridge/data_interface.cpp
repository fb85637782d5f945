/*
 * Gives scripts helpers for the interface: input fields, labels, the radar chart, textures, the
 * model stage with its blur, and tips. The functions hold no state and work on the widget passed
 * in or on a shared object such as the scene manager or the tip panel. Where that object may be
 * missing, they test for it and do nothing or answer null. ExposeInterfaceData registers them,
 * along with two component types that scripts handle directly.
 */
#include "bridge/bridge.h"
#include "core/profiler_helper.h"
#include "engine/assets/resource_manager.h"
#include "engine/platform/screen.h"
#include "event/async_show_center.h"
#include "event/event_define.h"
#include "event/game_event_dispatch.h"
#include "lobby/user_game_data.h"
#include "lobby/user_preference_data.h"
#include "script/expose.h"
#include "show/objects/ani_action_tx.h"
#include "show/scene/scene_show_manager.h"
#include "ui/framework/ui_load_resource.h"
#include "ui/framework/ui_manager.h"
#include "ui/panels/common_tip.h"
#include "ui/toolkit/ui_input.h"
#include "ui/widgets/radar_mesh.h"
#include "ui/widgets/screen_effects.h"

namespace client {

namespace {

// ---- fields, labels and charts

void OnSubmit() {
    // The event carries a single default Value and not the text or the field, so its receiver
    // cannot tell from it which input was submitted.
    Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(CLEventDefine::UI_SubmitText, {Value()});
}
void RegistUiputCallBack(UIInput& uiinput) {
    uiinput.m_OnSubmit.Add(MyAction<>::Of<&OnSubmit>());
}
// Has to name the same function as RegistUiputCallBack does, or the listener added there would
// stay on the field.
void UnregistUiputCallBack(UIInput& uiinput) {
    uiinput.m_OnSubmit.Remove(MyAction<>::Of<&OnSubmit>());
}

int32_t GetLabelLineCount(UILabel* label) {
    return label ? label->LineCount() : 0;
}

void SetPlayerInfoRadarValue(const Node* radarObj, float value1, float value2, float value3, float value4,
                             float value5) {
    // Does nothing if the node is null or has no RadarMesh. The list has six entries with a fixed
    // 0 in front, so value1 lands at index 1 and value5 at index 5.
    if (auto radar = radarObj ? radarObj->GetComponent<RadarMesh>() : nullptr)
        radar->SetValueInfo({0, value1, value2, value3, value4, value5});
}

// ---- pictures

std::shared_ptr<Texture> LoadTexture(const std::string& path) {
    // Null has more than one cause: an empty path, a failed load, or a resource that is not a
    // Texture, which the dynamic cast turns into null.
    return path.empty()
               ? nullptr
               : std::dynamic_pointer_cast<Texture>(ResourceManager::LoadResource(path, AssetClass::TEXTURE));
}

// As large as the screen, in the picture's proportions.
void ResizeTexture(UITexture* textureComponent) {
    if (!textureComponent || !textureComponent->MainTexture())
        return;
    const auto width = static_cast<float>(textureComponent->MainTexture()->Width()),
               height = static_cast<float>(textureComponent->MainTexture()->Height());
    // The longer side of the picture is fitted to the screen, and a square one counts as wide. On
    // a 1920 by 1080 screen, a 1024 by 512 picture is scaled by 1.875 to 1920 by 960, and a 512 by
    // 1024 one to 540 by 1080. The other side just follows, so a 1024 by 1024 picture becomes 1920
    // by 1920, taller than the screen.
    const float scale = width < height ? static_cast<float>(Screen::Height()) / height
                                       : static_cast<float>(Screen::Width()) / width;
    // Both sides use the one scale, which keeps the proportions; the casts cut off fractions.
    textureComponent->SetWidth(static_cast<int32_t>(width * scale));
    textureComponent->SetHeight(static_cast<int32_t>(height * scale));
}

UILoadResource::Textures GetGuideTexListByGroupId(int32_t groupId) {
    return UILoadResource::GetListTex(groupId);
}

// ---- the stage for models

SceneShowManager& Stage() {
    return SceneShowManager::Instance();
}
Node* GetFakeObjTrans() {
    return Stage().FakeObjTrans();
}
void SetFakeObjRootPos(Node* topLeft, Node* bottomRight) {
    Stage().SetFakeObjRootPos(topLeft, bottomRight);
}
void ShowFakeObj(bool isShow) {
    isShow ? Stage().ShowFakeObj() : Stage().HideFakeObj();
}
void SetFakeCameraMode(int32_t cameraType) {
    Stage().SetFakeCamera(cameraType);
}

// Null if the stage has no camera at the moment or the camera carries no blur. Both callers below
// test for it.
BlurOptimizedBox* StageBlur() {
    const Node* camera = Stage().FakeCamera();
    return camera ? camera->GetComponent<BlurOptimizedBox>() : nullptr;
}
void SetHideBlurBox() {
    if (BlurOptimizedBox* blur = StageBlur())
        blur->SetHide();
}
void SetBlurBoxEnable(bool enable) {
    BlurOptimizedBox* blur = StageBlur();
    if (!blur)
        return;
    // The blur is switched on or off only at the highest quality setting tested here; otherwise
    // its enabled state stays as it was. SetNoHide runs in either case, even when enable is false.
    if (UserPreferenceData::IsOpenFantasticQuality())
        blur->SetEnabled(enable);
    blur->SetNoHide();
}

// Fades the blur out over several waits and then disables it. The Ref is taken by value, so the
// routine keeps its own handle across the waits.
Routine LowerBlur(Ref<BlurOptimizedBox> blur) {
    constexpr float STEP = 0.03f, INTERVAL = 0.01f; // seconds
    // The first step runs before any test, so blur must not be null at the start. From 0.07 the
    // size goes to 0.04, 0.01 and -0.02, which ends the loop.
    do {
        blur->blurSize -= STEP;
        co_await Seconds(INTERVAL);
    } while (blur && blur->blurSize > 0);
    // The component may be gone after a wait, hence the test here and in the loop. Setting 0
    // removes the overshoot, such as the -0.02 above.
    if (blur) {
        blur->blurSize = 0;
        blur->SetEnabled(false);
    }
}
// Not a coroutine itself: it hands the address to LowerBlur, which holds a Ref, so no plain
// reference has to survive the waits.
Routine SetDlurSize(BlurOptimizedBox& blur) {
    return LowerBlur(&blur);
}

// ---- tips

void ShowItemTip(Node* pressedObj, int32_t itemId) {
    // Without a tip panel instance the request is dropped and not kept for later. ShowCardTip and
    // CloseTip do the same.
    if (CommonTipLogic* tip = CommonTipLogic::Instance())
        tip->ShowItemTips(pressedObj, itemId);
}
void ShowCardTip(Node* pressedObj, int32_t cardId) {
    if (CommonTipLogic* tip = CommonTipLogic::Instance())
        tip->ShowCardTips(pressedObj, cardId);
}
void CloseTip() {
    if (CommonTipLogic* tip = CommonTipLogic::Instance())
        tip->CloseTip();
}

// Passes the guide an event without arguments; whatever follows is up to the guide's handler.
void StartLobbyGuide() {
    GameEventDispatch::DispatchEventToCGuide(CCEventDefine::GSE_LobbyGuideMatchGuid, {});
}

} // namespace

void ExposeInterfaceData() {
    struct C {};
    static constexpr ScriptMember members[] = {
        SCRIPT_CALL(C, "RegistUiputCallBack", &RegistUiputCallBack),
        SCRIPT_CALL(C, "UnregistUiputCallBack", &UnregistUiputCallBack),
        SCRIPT_CALL(C, "OnSubmit", &OnSubmit),
        SCRIPT_CALL(C, "GetLabelLineCount", &GetLabelLineCount),
        SCRIPT_CALL(C, "SetPlayerInfoRadarValue", &SetPlayerInfoRadarValue),
        SCRIPT_CALL(C, "LoadTexture", &LoadTexture),
        SCRIPT_CALL(C, "GetGuideTexListByGroupId", &GetGuideTexListByGroupId),
        SCRIPT_CALL(C, "ResizeTexture", &ResizeTexture),
        SCRIPT_CALL(C, "PlaySpine", &UIManager::ShowLoginSpine),
        SCRIPT_CALL(C, "IsElapsedTimeOverLimit", &ProfilerHelper::IsElapsedTimeOverLimit),
        SCRIPT_CALL(C, "GetFakeObjTrans", &GetFakeObjTrans),
        SCRIPT_CALL(C, "SetFakeObjRootPos", &SetFakeObjRootPos),
        SCRIPT_CALL(C, "ShowFakeObj", &ShowFakeObj),
        SCRIPT_CALL(C, "SetFakeCameraMode", &SetFakeCameraMode),
        SCRIPT_CALL(C, "SetHideBlurBox", &SetHideBlurBox),
        SCRIPT_CALL(C, "SetBlurBoxEnable", &SetBlurBoxEnable),
        SCRIPT_CALL(C, "SetDlurSize", &SetDlurSize),
        SCRIPT_CALL(C, "ShowItemTip", &ShowItemTip),
        SCRIPT_CALL(C, "ShowCardTip", &ShowCardTip),
        SCRIPT_CALL(C, "CloseTip", &CloseTip),
        SCRIPT_CALL(C, "StartLobbyGuide", &StartLobbyGuide),
    };
    // C is a mere holder for functions. The two types below have objects that scripts get hold of,
    // so they are exposed with their own methods and fields and with Component as a second type.
    Expose<C>("Game.Lua.LuaDataUtil", members);

    using A = AniActionTx;
    static constexpr ScriptMember action[] = {SCRIPT_METHOD(A, EventTx1),
                                              SCRIPT_METHOD(A, EventTx2),
                                              SCRIPT_METHOD(A, ChangeAniState),
                                              SCRIPT_METHOD(A, AniShowIdle),
                                              SCRIPT_METHOD(A, ChangeMatchAniState),
                                              SCRIPT_FIELD(A, AniObj),
                                              SCRIPT_FIELD(A, ObjAni),
                                              SCRIPT_FIELD(A, AniTime),
                                              SCRIPT_FIELD(A, MatchTime)};
    Expose<A, Component>("Game.Show.Anim.AniActionTx", action);
    using B = BlurOptimizedBox;
    // SetEnabled is not listed, so scripts switch the blur through SetBlurBoxEnable, which checks
    // the quality setting.
    static constexpr ScriptMember blur[] = {SCRIPT_METHOD(B, SetHide), SCRIPT_METHOD(B, SetNoHide),
                                            SCRIPT_FIELD(B, blurSize)};
    Expose<B, Component>("Game.UI.BlurOptimizedBox", blur);
}

} // namespace client
