/*
 * Packs typed show actions into the records that AsyncShowCenter takes, and unpacks them for the
 * code that shows them. Each action struct names its kind, says whether it travels as numbers or
 * as values, and lists its members through Members(); QueueShow, ShowNow and ReadShow are
 * templates that work from these alone. The queueing side walks the members from left to right
 * into slots or a list, and ReadShow walks them in the same order to fill a fresh action. The
 * order of the members is therefore the format of the record, and whoever fills a record by hand
 * has to keep to it.
 */
#pragma once

#include "core/define/obj_type.h"
#include "core/math/my_int3.h"
#include "core/tie_members.h"
#include "event/async_show_center.h"

// What each kind of show action carries, written once for those who queue it and those who show it:
//
//     QueueShow(m_ObjID, m_ObjType, Show::PlayEffect{effectId});      // of a battle object
//     QueueShow(Show::CameraSetFocusPos{position});                   // of the scene
//
//     const auto effect = ReadShow<Show::PlayEffect>(data);           // in its handler
//
// NUMBERS travel as up to ten integers in the order of the members and cost no memory; VALUES travel as they
// are.
namespace client {

// A member left out of the list doesn't travel and has its default on the reading side. Counted in
// slots the list may come to ten at most: a MyInt3 or a Vector3 takes three, a Color four.
#define SHOW_NUMBERS(Kind, ...)                                                                              \
    static constexpr ShowActionType KIND = ShowActionType::Kind;                                             \
    static constexpr bool IS_NUMBERS = true;                                                                 \
    TIE_MEMBERS(, __VA_ARGS__)
// Here a member is one value whatever its size, so a Vector3 counts once and isn't cut to
// thousandths. Values are found by their place, so with LEAST only members at the end of the list
// can be optional.
#define SHOW_VALUES(Kind, ...)                                                                               \
    static constexpr ShowActionType KIND = ShowActionType::Kind;                                             \
    static constexpr bool IS_NUMBERS = false;                                                                \
    TIE_MEMBERS(, __VA_ARGS__)

namespace detail {

// Real numbers as thousandths, cut toward zero; truth as 1.
class ShowNumbers {
public:
    // m_Next isn't checked against the ten slots: the action's list has to fit. For each Put there
    // is a Take that uses as many slots in the same order.
    void Put(bool value) { m_Numbers[m_Next++] = value; }
    void Put(int32_t value) { m_Numbers[m_Next++] = value; }
    void Put(ObjType value) { Put(static_cast<int32_t>(value)); }
    // 1.2345f is sent as 1234 and read back as 1.234; what is closer to zero than 0.001 becomes 0.
    // From about 2.1 million on, the thousandths no longer fit into 32 bits.
    void Put(float value) { Put(PortableMath::TruncateToInt(static_cast<double>(value * 1000.0f))); }
    void Put(MyInt3 value) { (Put(value.x), Put(value.y), Put(value.z)); }
    void Put(Vector3 value) { (Put(value.x), Put(value.y), Put(value.z)); }
    void Put(Color value) { (Put(value.r), Put(value.g), Put(value.b), Put(value.a)); }

    // Only 1 is true, so a slot that was left at -1 reads as false, also where the member's
    // default is true.
    void Take(bool& value) { value = m_Numbers[m_Next++] == 1; }
    void Take(int32_t& value) { value = m_Numbers[m_Next++]; }
    void Take(ObjType& value) { value = static_cast<ObjType>(m_Numbers[m_Next++]); }
    // A slot that was left at -1 reads as -0.001 here, not as the member's default.
    void Take(float& value) { value = static_cast<float>(m_Numbers[m_Next++]) * 0.001f; }
    void Take(MyInt3& value) { (Take(value.x), Take(value.y), Take(value.z)); }
    void Take(Vector3& value) { (Take(value.x), Take(value.y), Take(value.z)); }
    void Take(Color& value) { (Take(value.r), Take(value.g), Take(value.b), Take(value.a)); }

    ShowNumbers() = default;
    // m_Next stays 0, so the first Take reads IntParam1.
    explicit ShowNumbers(const ShowActionData& data)
        : m_Numbers{data.IntParam1, data.IntParam2, data.IntParam3, data.IntParam4, data.IntParam5,
                    data.IntParam6, data.IntParam7, data.IntParam8, data.IntParam9, data.IntParam10} {}
    // Reads by place and leaves m_Next alone; a slot that no Put has reached gives -1.
    int32_t operator[](size_t i) const { return m_Numbers[i]; }

private:
    int32_t m_Numbers[10] = {-1, -1, -1, -1, -1, -1, -1, -1, -1, -1};
    // Put and Take share it, so one object is either filled or read: a Take after some Puts would
    // go on behind the last number written.
    size_t m_Next = 0;
};

} // namespace detail

// For actions of a battle object, of either sort. The action is taken by value, and Members()
// refers into that copy, which lives until the call is over.
template <typename Action>
void QueueShow(int32_t objId, ObjType objType, Action action) {
    AsyncShowCenter* center = Singleton<AsyncShowCenter>::GetInstance();
    // Only the branch that applies is compiled, so an action with strings or callbacks needs no
    // matching Put.
    if constexpr (Action::IS_NUMBERS) {
        detail::ShowNumbers n;
        // The comma fold runs from left to right, which gives each member its slots. For a Plain
        // action it is empty and all ten stay -1.
        std::apply([&](const auto&... member) { (n.Put(member), ...); }, action.Members());
        // PlayEffect{7} goes out as 7 and nine times -1: four from the members' defaults, five
        // from slots that weren't filled.
        center->EnqueueActionWithValues(Action::KIND, objId, objType, n[0], n[1], n[2], n[3], n[4], n[5],
                                        n[6], n[7], n[8], n[9]);
    } else {
        std::apply(
            [&](const auto&... member) {
                // Braces evaluate their elements in order, so the place in the list is the place
                // of the member.
                center->EnqueueActionByObj(Action::KIND, objId, objType, {Value(member)...});
            },
            action.Members());
    }
}

// For actions without an object. One that travels as values may be queued either way; which is
// right depends on whether its handler needs the object.
template <typename Action>
void QueueShow(Action action) {
    // Numbers are packed only in the overload with an object, so a kind such as ObjCreate is
    // refused here when compiling.
    static_assert(!Action::IS_NUMBERS, "this one belongs to an object");
    std::apply(
        [](const auto&... member) {
            Singleton<AsyncShowCenter>::GetInstance()->EnqueueAction(Action::KIND, {Value(member)...});
        },
        action.Members());
}

// Shows it within the call, also while a battle is being caught up with and all else waits.
template <typename Action>
void ShowNow(Action action) {
    // As in the queued form, there is no object id to pass on, so only actions that travel as
    // values can be shown at once.
    static_assert(!Action::IS_NUMBERS, "this one belongs to an object");
    std::apply(
        [](const auto&... member) {
            Singleton<AsyncShowCenter>::GetInstance()->EnqueueImmediateAction(Action::KIND,
                                                                              {Value(member)...});
        },
        action.Members());
}

namespace detail {

// How many values must be there: LEAST if the action has one, else as many as it has members. That
// is 3 of 5 for CameraDoZoom and 0 for a PlainOfScene.
template <typename Action>
constexpr size_t LeastValues() {
    if constexpr (requires { Action::LEAST; })
        return Action::LEAST;
    else
        return std::tuple_size_v<decltype(std::declval<Action&>().Members())>;
}

// Fills one member from the value at its place, or leaves it as it is. The member must already
// hold its default when this is called.
template <typename Action, typename Member>
void TakeValue(Member& member, Args values, size_t place) {
    // Places count from 0, so with LEAST = 1 only the first value is required.
    const bool isOptional = place >= LeastValues<Action>();
    if (isOptional && place >= values.size())
        return;
    const Value& value = values[place]; // throws where there is none
    // The cases go in this order. A member that is itself a Value takes anything. With
    // TAKES_ANY_NUMBER a number after the first place goes through To, while the first still has
    // to match. Other numbers, bool among them, and all required members go through Get, which
    // throws on another type. What remains is optional and no number, and is read only if its type
    // fits: a UiShow whose second value isn't a delegate keeps its empty OnOpen and still gets its
    // Param.
    if constexpr (std::is_same_v<Member, Value>)
        member = value;
    else if constexpr (std::is_arithmetic_v<Member> && requires { Action::TAKES_ANY_NUMBER; })
        member = place > 0 ? value.template To<Member>() : value.template Get<Member>();
    else if (std::is_arithmetic_v<Member> || !isOptional || value.template Is<Member>())
        member = value.template Get<Member>();
}

} // namespace detail

// Each value must be there and of its member's very type, else it throws. Of an action that names how many it
// has at LEAST the others may be missing, and objects and callbacks among them of another type: they keep
// their defaults.
template <typename Action>
Action ReadShow(const ShowActionData& data) {
    // Starts with the defaults, which is what optional values that are missing fall back on. An
    // action therefore needs a default constructor.
    Action action;
    // Numbers have no such fallback: each member is overwritten from its slots, whatever they
    // hold.
    if constexpr (Action::IS_NUMBERS) {
        detail::ShowNumbers numbers(data);
        std::apply([&](auto&... member) { (numbers.Take(member), ...); }, action.Members());
    } else {
        // Raised once for each member, in their order, also where a value is missing. Values
        // beyond the last member are not looked at.
        size_t next = 0;
        std::apply(
            [&](auto&... member) { (detail::TakeValue<Action>(member, data.ObjectParamArr, next++), ...); },
            action.Members());
    }
    return action;
}

namespace Show {

// Those that carry nothing.
template <ShowActionType Kind>
struct Plain {
    // The handlers are registered under this same KIND, so queueing and showing meet through it.
    static constexpr ShowActionType KIND = Kind;
    static constexpr bool IS_NUMBERS = true;
    std::tuple<> Members() { return {}; }
};
// Has no numbers either, but counts as values: that lets it pass the static_assert of QueueShow
// and ShowNow without an object, with an empty list.
template <ShowActionType Kind>
struct PlainOfScene : Plain<Kind> {
    static constexpr bool IS_NUMBERS = false;
};

// Music, in seconds.
using BgMusicPlay = PlainOfScene<ShowActionType::BG_MUSIC_PLAY>; // the scene's own
struct BgMusicPlayWithId {
    int32_t ClipId = -1;
    float FadeOutTime = 0, FadeInTime = 0;
    SHOW_VALUES(BG_MUSIC_PLAY_WITH_ID, ClipId, FadeOutTime, FadeInTime)
};

// The camera, in seconds and world units.
struct CameraChangeMode {
    // The one value that must be there. A record with the mode alone gives times of 0, no
    // animation and no followed node.
    int32_t Mode = 0; // a CameraModeType
    float ModeChangeMoveTime = 0, FadeoutTime = 0, FadeinDelayTime = 0, FadeinTime = 0;
    int32_t AnimId = -1;
    AnyRef FollowedGameObj; // a node
    static constexpr size_t LEAST = 1;
    // That the name exists is what counts, not its value. It lets a whole number 1 be given for
    // ModeChangeMoveTime, which would otherwise throw.
    static constexpr bool TAKES_ANY_NUMBER = true; // after the mode
    SHOW_VALUES(CAMERA_CHANGE_MODE, Mode, ModeChangeMoveTime, FadeoutTime, FadeinDelayTime, FadeinTime,
                AnimId, FollowedGameObj)
};
struct CameraDoZoom {
    Vector3 OriginTargetOffset;
    float MoveTime = 0;
    int32_t ZoomCtrlType = 0;
    bool IsOnlyControlledByCurType = false;
    float LookAtZ = -1;
    // The last two may be missing, but if given they must be a real bool and a real float: a whole
    // number for LookAtZ throws.
    static constexpr size_t LEAST = 3;
    SHOW_VALUES(CAMERA_DO_ZOOM, OriginTargetOffset, MoveTime, ZoomCtrlType, IsOnlyControlledByCurType,
                LookAtZ)
};
struct CameraBeginFadein {
    float DelayTime = 0, FadeTime = 0;
    SHOW_VALUES(CAMERA_BEGIN_FADEIN, DelayTime, FadeTime)
};
struct CameraBeginFadeout {
    float DelayTime = 0, FadeTime = 0;
    SHOW_VALUES(CAMERA_BEGIN_FADEOUT, DelayTime, FadeTime)
};
struct CameraSetFocusPos {
    Vector3 Position;
    SHOW_VALUES(CAMERA_SET_FOCUS_POS, Position)
};
struct CameraMoveFaceFocusPos {
    Vector3 Offset;
    SHOW_VALUES(CAMERA_MOVE_FACE_FOCUS_POS, Offset)
};
struct CameraPlaySceneEffect {
    int32_t EffectId = -1;
    SHOW_VALUES(CAMERA_PLAY_SCENE_EFFECT, EffectId)
};
struct CameraStopSceneEffect {
    int32_t EffectId = -1;
    SHOW_VALUES(CAMERA_STOP_SCENE_EFFECT, EffectId)
};
struct CameraSetGrayValue {
    float Value = 0;
    SHOW_VALUES(CAMERA_SET_GRAY_VALUE, Value)
};
using CameraCloseGrayEffect = PlainOfScene<ShowActionType::CAMERA_CLOSE_GRAY_EFFECT>;
struct OpenCameraShake {
    int32_t ShakeId = -1;
    SHOW_VALUES(OPEN_CAMERA_SHAKE, ShakeId)
};
using CloseCameraShake = PlainOfScene<ShowActionType::CLOSE_CAMERA_SHAKE>;

// The scene, in world units.
struct SceneRefreshUnsafeAreaMinRadius {
    float MinRadius = 0;
    SHOW_VALUES(SCENE_REFRESH_UNSAFE_AREA_MIN_RADIUS, MinRadius)
};
struct SceneRefreshUnsafeArea {
    Vector3 CenterPos;
    float MinRadius = 0;
    SHOW_VALUES(SCENE_REFRESH_UNSAFE_AREA, CenterPos, MinRadius)
};
struct SceneRefreshSunshineArea {
    Vector3 CenterPos;
    float MaxRadius = 0;
    SHOW_VALUES(SCENE_REFRESH_SUNSHINE_AREA, CenterPos, MaxRadius)
};
struct SceneRefreshCoinModel {
    Vector3 Position;
    SHOW_VALUES(SCENE_REFRESH_COIN_MODEL, Position)
};
// Three values, not seven: each vector is one of them.
struct PlaySceneEffect {
    int32_t EffectId = -1;
    Vector3 Position, Rotation;
    SHOW_VALUES(PLAY_SCENE_EFFECT, EffectId, Position, Rotation)
};
struct StopSceneEffect {
    int32_t EffectId = -1;
    SHOW_VALUES(STOP_SCENE_EFFECT, EffectId)
};
struct SceneEnableShowTribeModel {
    bool IsEnableShow = true;
    SHOW_VALUES(SCENE_ENABLE_SHOW_TRIBEMODEL, IsEnableShow)
};

// The player's own aim.
using CreateSkillIndicator = PlainOfScene<ShowActionType::MAIN_PLAYER_CREATE_SKILL_INDICATOR>;
struct ShowSkillIndicator {
    int32_t SkillIndex = -1;
    MyInt3 OffsetPos;
    bool IsOnTouchPos = false, IsRefreshIndicatorPos = false;
    SHOW_VALUES(MAIN_PLAYER_SHOW_SKILL_INDICATOR, SkillIndex, OffsetPos, IsOnTouchPos, IsRefreshIndicatorPos)
};
using HideSkillIndicator = PlainOfScene<ShowActionType::MAIN_PLAYER_HIDE_SKILL_INDICATOR>;
using CleanUpSkillIndicator = PlainOfScene<ShowActionType::MAIN_PLAYER_CLEANUP_SKILL_INDICATOR>;
using CleanSkillIndicatorIndexCache =
    PlainOfScene<ShowActionType::MAIN_PLAYER_CLEAN_SKILL_INDICATOR_INDEX_CACHE>;

// Panels, by the name of their path entry.
struct UiShow {
    using OnOpenUIDelegate = MyAction<bool /*bSuccess*/, const Value& /*param*/>;
    std::string Panel;
    OnOpenUIDelegate OnOpen{}; // told when it shows, and what is meant for the panel
    Value Param{};
    // LEAST is used by ReadShow, MOST by IsShowAction before it: with a fourth value the handler
    // returns without reading or showing anything.
    static constexpr size_t LEAST = 1, MOST = 3; // with more it isn't one
    SHOW_VALUES(UI_SHOW, Panel, OnOpen, Param)
};
struct UiClose {
    std::string Panel;
    SHOW_VALUES(UI_CLOSE, Panel)
};
struct UiSubPathShow {
    bool IsShow = true;
    std::string Panel, SubObjPath;
    SHOW_VALUES(UI_SUBPATH_SHOW, IsShow, Panel, SubObjPath)
};
struct VoiceMuteMember {
    int32_t MemberId = -1;
    bool IsMuted = false;
    SHOW_VALUES(VOICE_MUTE_MEMBER, MemberId, IsMuted)
};

// Battle objects come and go.
struct ObjCreate {
    // Whole numbers, so they arrive exactly; they fill the first six slots.
    MyInt3 Position, Forward;
    SHOW_NUMBERS(OBJ_CREATE, Position, Forward)
};
using ObjDestroy = Plain<ShowActionType::OBJ_DESTROY>;
struct ObjPreCreate {
    int32_t OwnerObjId = -1, BaseAttrId = -1, ModelId = -1;
    SHOW_NUMBERS(OBJ_PRE_CREATE, OwnerObjId, BaseAttrId, ModelId)
};
using ObjPreDestroy = Plain<ShowActionType::OBJ_PRE_DESTORY>;
struct ModelReload {
    int32_t ModelId = -1;
    SHOW_NUMBERS(OBJ_MODEL_RELOAD, ModelId)
};
// The object is named by a value of its own, so this can be queued without one.
struct CloseResAreaModel {
    int32_t ObjId = -1;
    SHOW_VALUES(OBJ_CLOSE_RES_AREA_MODEL, ObjId)
};

// Rings below tribes.
struct UpdateRingMeshScale {
    float MinRadius = 0, MaxRadius = 0;
    SHOW_NUMBERS(OBJ_UPDATE_RING_MESH_SCALE, MinRadius, MaxRadius)
};
using PlayRingMesh = Plain<ShowActionType::OBJ_PLAY_RING_MESH>;
using ShowRingMesh = Plain<ShowActionType::OBJ_SHOW_RING_MESH>;
using CloseRingMesh = Plain<ShowActionType::OBJ_CLOSE_RING_MESH>;
using ShockRingMesh = Plain<ShowActionType::OBJ_SHOCK_RING_MESH>;
using UnShockRingMesh = Plain<ShowActionType::OBJ_UNSHOCK_RING_MESH>;
using InitEffectRingMesh = Plain<ShowActionType::OBJ_INIT_EFFECT_RINGMESH>;
using SetArrowFadeIn = Plain<ShowActionType::OBJ_SET_ARROW_FADE_IN>;
using SetArrowFadeOut = Plain<ShowActionType::OBJ_SET_ARROW_FADE_OUT>;

// One object carried by another.
struct BindTransToTargetObj {
    int32_t TargetObjId = -1, TargetObjType = -1, PointId = -1;
    Vector3 Position, Rotation;
    float Scale = 1;
    SHOW_NUMBERS(OBJ_BIND_TRANS_TO_TARGET_OBJ, TargetObjId, TargetObjType, PointId, Position, Rotation, Scale)
};
using UnbindTrans = Plain<ShowActionType::OBJ_UNBIND_TRANS>;
struct BindTargetToLiftTrans {
    int32_t TargetObjId = -1, TargetObjType = -1;
    Vector3 Position, Rotation;
    float Scale = 1;
    SHOW_NUMBERS(OBJ_BIND_TARGET_TO_LIFT_TRANS, TargetObjId, TargetObjType, Position, Rotation, Scale)
};
using RecycleLiftSubTrans = Plain<ShowActionType::OBJ_RECYCLE_LIFT_SUB_TRANS>;

// Animations.
struct PlayAnim {
    int32_t AnimationId = -1;
    SHOW_NUMBERS(OBJ_PLAY_ANIM, AnimationId)
};
// Written out because the macros need the bare name of an enumerator, and here the kind is a
// template parameter. Members() hides the empty one of Plain, while KIND and IS_NUMBERS are
// inherited.
template <ShowActionType Kind>
struct AnimCtrl : Plain<Kind> {
    bool IsOn = false;
    auto Members() { return std::tie(IsOn); }
    // The constructor from bool allows SetAnimAICtrl(true), but it takes away the implicit default
    // one, which ReadShow needs.
    AnimCtrl() = default;
    explicit AnimCtrl(bool isOn) : IsOn(isOn) {}
};
using SetPreAnimSkillCtrl = AnimCtrl<ShowActionType::OBJ_SET_PRE_ANIM_SKILL_CTRL>;
using SetAnimSkillCtrl = AnimCtrl<ShowActionType::OBJ_SET_ANIM_SKILL_CTRL>;
using SetAnimImpactCtrl = AnimCtrl<ShowActionType::OBJ_SET_ANIM_IMPACT_CTRL>;
using SetAnimAICtrl = AnimCtrl<ShowActionType::OBJ_SET_ANIM_AI_CTRL>;
using ResetAnimBaseIdGroup = Plain<ShowActionType::OBJ_RESET_ANIM_BASE_ID_GROUP>;
struct SetAnimBaseIdGroup {
    int32_t StandAnimId = -1, RunAnimId = -1;
    SHOW_NUMBERS(OBJ_SET_ANIM_BASE_ID_GROUP, StandAnimId, RunAnimId)
};
struct SetAnimSpeed {
    float SpeedParam = 1;
    SHOW_NUMBERS(OBJ_SET_ANIM_SPEED, SpeedParam)
};
using CalAndSetAnimSpeed = Plain<ShowActionType::OBJ_CAL_AND_SET_ANIM_SPEED>;
using PauseAnim = Plain<ShowActionType::OBJ_PAUSE_ANIM>;
using PlayAnimByResetSpeed = Plain<ShowActionType::OBJ_PLAY_ANIM_BY_RESET_SPEED>;

struct PlaySound {
    int32_t SoundId = -1;
    bool IsDecay = false;
    SHOW_NUMBERS(OBJ_PLAY_SOUND, SoundId, IsDecay)
};
struct StopSound {
    int32_t SoundId = -1;
    SHOW_NUMBERS(OBJ_STOP_SOUND, SoundId)
};
struct PlayCommunicationSound {
    int32_t SoundId = -1;
    SHOW_NUMBERS(OBJ_PLAY_COMMUNICATION_SOUND, SoundId)
};

// Effects.
struct PlayEffectWithParam {
    int32_t EffectId = -1;
    // Taken over without a look at their type. There is no LEAST, so all four must be in the list,
    // if only as empty values.
    client::Value CallBack, Param1, Param2, Param3;
    SHOW_VALUES(OBJ_PLAY_EFFECT_WITH_PARAM, EffectId, CallBack, Param1, Param2, Param3)
};
struct PlayEffect {
    int32_t EffectId = -1, SourceObjId = -1, SourceObjType = -1, TargetObjId = -1, TargetObjType = -1;
    SHOW_NUMBERS(OBJ_PLAY_EFFECT, EffectId, SourceObjId, SourceObjType, TargetObjId, TargetObjType)
};
struct StopEffect {
    int32_t EffectId = -1;
    // The default counts for those who queue it. A record with -1 in this slot reads as false.
    bool IsAll = true;
    SHOW_NUMBERS(OBJ_STOP_EFFECT, EffectId, IsAll)
};
using StopAllEffect = Plain<ShowActionType::OBJ_STOP_ALL_EFFECT>;
struct AddBuffEffect {
    int32_t EffectId = -1;
    float Scale = 1;
    SHOW_NUMBERS(OBJ_ADD_BUFF_EFFECT, EffectId, Scale)
};
struct RemoveBuffEffect {
    int32_t EffectId = -1;
    SHOW_NUMBERS(OBJ_REMOVE_BUFF_EFFECT, EffectId)
};
struct PushDelayEffect {
    int32_t EffectId = -1, Duration = 0;
    SHOW_NUMBERS(OBJ_PUSH_DELAY_EFFECT, EffectId, Duration)
};

// Buildings.
struct StartPlayPedestalPercent {
    int32_t Duration = 0;
    SHOW_NUMBERS(OBJ_START_PLAY_PEDESTAL_PERCENT, Duration)
};
struct SetPedestalStatus {
    bool CanPick = false;
    SHOW_NUMBERS(OBJ_SET_PEDESTAL_STATUS, CanPick)
};
struct InitLightProgress {
    int32_t BaseEffectId = -1, LoopEffectId = -1, OnEffectId = -1, Count = 0;
    float Radius = 0, Percent = 0;
    SHOW_NUMBERS(OBJ_INIT_LIGHT_PROGRESS, BaseEffectId, LoopEffectId, OnEffectId, Count, Radius, Percent)
};
struct UpdateLightProgress {
    float Percent = 0;
    SHOW_NUMBERS(OBJ_UPDATE_LIGHT_PROGRESS, Percent)
};
struct InitRangeScale {
    int32_t EffectId = -1;
    float Scale = 1;
    // Takes four slots, after one for the id and one for the scale: six in all.
    Color RangeColor;
    SHOW_NUMBERS(OBJ_INIT_RANGE_SCALE, EffectId, Scale, RangeColor)
};
struct SetRangeColor {
    Color RangeColor;
    SHOW_NUMBERS(OBJ_SET_RANGE_COLOR, RangeColor)
};

// Looks.
struct MaterialWhite {
    float ContinueTime = 0; // seconds
    SHOW_NUMBERS(OBJ_MATERIAL_WHITE, ContinueTime)
};
struct SetBehaviourVisible {
    bool IsVisible = true;
    SHOW_NUMBERS(OBJ_SET_BEHAVIOUR_VISIBLE, IsVisible)
};
struct PlayTransparentChange {
    // A whole number, so it isn't scaled, unlike the seconds of MaterialWhite, where 0.25 travels
    // as 250.
    int32_t ChangeTime = 0; // milliseconds
    bool IsFadeIn = false;
    SHOW_NUMBERS(OBJ_PLAY_TRANSPRENT_CHANGE, ChangeTime, IsFadeIn)
};
struct SetTransparentAlpha {
    float Alpha = 1;
    SHOW_NUMBERS(OBJ_SET_TRANSPRENT_ALPHA, Alpha)
};
using SetInGrassMaterial = Plain<ShowActionType::OBJ_SET_IN_GRASS_MATERIAL>;
struct SetInGrassOutlineMaterial {
    Color Outline;
    SHOW_NUMBERS(OBJ_SET_IN_GRASS_OUTLINE_MATERIAL, Outline)
};
using SetInvincibleMaterial = Plain<ShowActionType::OBJ_SET_INVINCIBLE_MATERIAL>;
using SetNormalMaterial = Plain<ShowActionType::OBJ_SET_NORMAL_MATERIAL>;
struct SetOutlineMaterial {
    Color Outline;
    SHOW_NUMBERS(OBJ_SET_OUTLINE_MATERIAL, Outline)
};
using SetMaterialInitColor = Plain<ShowActionType::OBJ_SET_MATERIAL_INIT_COLOR>;
struct SetMaterialTeamColor {
    // Three slots without an alpha. A third travels as 333 and comes back as 0.333.
    float Red = 0, Green = 0, Blue = 0;
    SHOW_NUMBERS(OBJ_SET_MATERIAL_TEAM_COLOR, Red, Green, Blue)
};
struct SetMaterialColor {
    float Red = 0, Green = 0, Blue = 0;
    SHOW_NUMBERS(OBJ_SET_MATERIAL_COLOR, Red, Green, Blue)
};
using EnableShow = Plain<ShowActionType::OBJ_ENABLESHOW>;

// Movement shown ahead of the turns. The skill's record is one of the battle's.
template <typename SkillData>
struct StartMovePreShowWithSkill {
    int32_t MoveTrailId = -1;
    SkillData Skill;
    bool IsNeedColliderAlongTerrain = false;
    SHOW_VALUES(OBJ_START_MOVEPRESHOW_WITHSKILL, MoveTrailId, Skill, IsNeedColliderAlongTerrain)
};
struct StartMovePreShowWithDir {
    int32_t MoveTrailId = -1;
    // Sent as a value, so the direction keeps the digits that thousandths would cut off.
    Vector3 Direction;
    SHOW_VALUES(OBJ_START_MOVEPRESHOW_WITHDIR, MoveTrailId, Direction)
};
struct StartMovePreShow {
    int32_t ObjectKind = -1;
    Vector3 Direction;
    SHOW_VALUES(OBJ_START_MOVEPRESHOW, ObjectKind, Direction)
};
using StopMovePreShow = Plain<ShowActionType::OBJ_STOP_MOVEPRESHOW>;
struct EnableMovePreShow {
    // Travels as 1 or 0 in the first slot, and only 1 enables.
    bool IsEnabled = true;
    SHOW_NUMBERS(OBJ_ENABLE_MOVEPRESHOW, IsEnabled)
};
using ForceUpdatePos = PlainOfScene<ShowActionType::OBJ_FORCE_UPDATE_POS>;

} // namespace Show

#undef SHOW_NUMBERS
#undef SHOW_VALUES

} // namespace client
