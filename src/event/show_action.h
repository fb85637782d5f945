/*
 * Describes a piece of visual work as plain data, so that whoever asks for it needn't know who
 * carries it out. ShowActionProcesser looks at ActionType first: the two UI_EVENT kinds are raised
 * as events from EventName and ObjectParamArr, while other kinds go to the handler registered for
 * them, which gets the whole record. What the integers mean depends on the kind alone, so sender
 * and handler have to agree on it.
 */
#pragma once

#include "core/define/obj_type.h"
#include "core/value.h"

#include <cstdint>
#include <string_view>

namespace client {

// Kinds of visual work. From OBJ_CREATE to OBJ_FORCE_UPDATE_POS each acts on one battle object.
enum class ShowActionType : int32_t {
    // The kind of a fresh or cleaned record.
    INVALID = -1,
    // The values are written out and run without a gap from 0 to 98, so a line put in between
    // doesn't shift the others.
    BG_MUSIC_PLAY = 0,
    BG_MUSIC_PLAY_WITH_ID = 1,
    CAMERA_CHANGE_MODE = 2,
    CAMERA_DO_ZOOM = 3,
    CAMERA_BEGIN_FADEIN = 4,
    CAMERA_BEGIN_FADEOUT = 5,
    CAMERA_SET_FOCUS_POS = 6,
    CAMERA_MOVE_FACE_FOCUS_POS = 7,
    CAMERA_PLAY_SCENE_EFFECT = 8,
    CAMERA_STOP_SCENE_EFFECT = 9,
    CAMERA_SET_GRAY_VALUE = 10,
    CAMERA_CLOSE_GRAY_EFFECT = 11,
    SCENE_REFRESH_UNSAFE_AREA_MIN_RADIUS = 12,
    SCENE_REFRESH_UNSAFE_AREA = 13,
    SCENE_REFRESH_SUNSHINE_AREA = 14,
    SCENE_REFRESH_COIN_MODEL = 15,
    PLAY_SCENE_EFFECT = 16,
    STOP_SCENE_EFFECT = 17,
    OPEN_CAMERA_SHAKE = 18,
    CLOSE_CAMERA_SHAKE = 19,
    SCENE_ENABLE_SHOW_TRIBEMODEL = 20,
    MAIN_PLAYER_CREATE_SKILL_INDICATOR = 21,
    MAIN_PLAYER_SHOW_SKILL_INDICATOR = 22,
    MAIN_PLAYER_HIDE_SKILL_INDICATOR = 23,
    MAIN_PLAYER_CLEANUP_SKILL_INDICATOR = 24,
    MAIN_PLAYER_CLEAN_SKILL_INDICATOR_INDEX_CACHE = 25,
    UI_SHOW = 26,
    UI_CLOSE = 27,
    UI_SUBPATH_SHOW = 28,
    // Raised through GameEventDispatch::DispatchEventToC, with ObjectParamArr as the handlers'
    // array. It needs an EventName; the integers aren't passed on.
    UI_EVENT_C2C = 29,
    // The same for scripts, by DispatchEventToL, which limits the array to seven values.
    UI_EVENT_C2L = 30,
    // Lies just outside the object kinds, which run from 32 to 97. A new kind that acts on one
    // object belongs inside that range, or the rule above no longer holds.
    OBJ_SHOW_BEGIN = 31,
    OBJ_CREATE = 32,
    OBJ_DESTROY = 33,
    OBJ_PRE_CREATE = 34,
    OBJ_PRE_DESTORY = 35,
    OBJ_MODEL_RELOAD = 36,
    OBJ_UPDATE_RING_MESH_SCALE = 37,
    OBJ_PLAY_RING_MESH = 38,
    OBJ_SHOW_RING_MESH = 39,
    OBJ_CLOSE_RING_MESH = 40,
    OBJ_SHOCK_RING_MESH = 41,
    OBJ_UNSHOCK_RING_MESH = 42,
    OBJ_SET_ARROW_FADE_IN = 43,
    OBJ_SET_ARROW_FADE_OUT = 44,
    OBJ_CLOSE_RES_AREA_MODEL = 45,
    OBJ_BIND_TRANS_TO_TARGET_OBJ = 46,
    OBJ_UNBIND_TRANS = 47,
    OBJ_BIND_TARGET_TO_LIFT_TRANS = 48,
    OBJ_RECYCLE_LIFT_SUB_TRANS = 49,
    OBJ_PLAY_ANIM = 50,
    OBJ_SET_PRE_ANIM_SKILL_CTRL = 51,
    OBJ_SET_ANIM_SKILL_CTRL = 52,
    OBJ_SET_ANIM_IMPACT_CTRL = 53,
    OBJ_SET_ANIM_AI_CTRL = 54,
    OBJ_RESET_ANIM_BASE_ID_GROUP = 55,
    OBJ_SET_ANIM_BASE_ID_GROUP = 56,
    OBJ_SET_ANIM_SPEED = 57,
    OBJ_CAL_AND_SET_ANIM_SPEED = 58,
    OBJ_PAUSE_ANIM = 59,
    OBJ_PLAY_ANIM_BY_RESET_SPEED = 60,
    OBJ_PLAY_SOUND = 61,
    OBJ_STOP_SOUND = 62,
    OBJ_PLAY_COMMUNICATION_SOUND = 63,
    OBJ_INIT_EFFECT_RINGMESH = 64,
    OBJ_PLAY_EFFECT_WITH_PARAM = 65,
    OBJ_PLAY_EFFECT = 66,
    OBJ_STOP_EFFECT = 67,
    OBJ_STOP_ALL_EFFECT = 68,
    OBJ_ADD_BUFF_EFFECT = 69,
    OBJ_REMOVE_BUFF_EFFECT = 70,
    OBJ_START_PLAY_PEDESTAL_PERCENT = 71,
    OBJ_SET_PEDESTAL_STATUS = 72,
    OBJ_INIT_LIGHT_PROGRESS = 73,
    OBJ_UPDATE_LIGHT_PROGRESS = 74,
    OBJ_SET_EFFECTVISIBLE = 75,
    OBJ_INIT_RANGE_SCALE = 76,
    OBJ_SET_RANGE_COLOR = 77,
    OBJ_PUSH_DELAY_EFFECT = 78,
    OBJ_MATERIAL_WHITE = 79,
    OBJ_SET_BEHAVIOUR_VISIBLE = 80,
    OBJ_PLAY_TRANSPRENT_CHANGE = 81,
    OBJ_SET_TRANSPRENT_ALPHA = 82,
    OBJ_SET_IN_GRASS_MATERIAL = 83,
    OBJ_SET_IN_GRASS_OUTLINE_MATERIAL = 84,
    OBJ_SET_INVINCIBLE_MATERIAL = 85,
    OBJ_SET_NORMAL_MATERIAL = 86,
    OBJ_SET_OUTLINE_MATERIAL = 87,
    OBJ_SET_MATERIAL_INIT_COLOR = 88,
    OBJ_SET_MATERIAL_TEAM_COLOR = 89,
    OBJ_SET_MATERIAL_COLOR = 90,
    OBJ_ENABLESHOW = 91,
    OBJ_START_MOVEPRESHOW_WITHSKILL = 92,
    OBJ_START_MOVEPRESHOW_WITHDIR = 93,
    OBJ_START_MOVEPRESHOW = 94,
    OBJ_STOP_MOVEPRESHOW = 95,
    OBJ_ENABLE_MOVEPRESHOW = 96,
    OBJ_FORCE_UPDATE_POS = 97,
    VOICE_MUTE_MEMBER = 98,
};

// One piece of visual work as its handler receives it; name and array last for the call only. Integer
// arguments: real numbers and lengths travel as thousandths, true as 1, and -1 stands where none is needed.
struct ShowActionData {
    ShowActionType ActionType = ShowActionType::INVALID;
    // A view that owns no characters: a handler that needs the name later has to copy it.
    std::string_view EventName;
    uint32_t LogicTurnId = 0; // the turn a held-back record was made in; 0 for all others
    Args ObjectParamArr;
    bool IsImmediateShow = false;
    int32_t ObjId = -1;
    // Written with its namespace because the field has the name of its type and hides it within
    // the struct.
    client::ObjType ObjType = client::ObjType::INVALID;
    // A length of 1.5 arrives as 1500 and a real -1 as -1000, which keeps it apart from the -1 for
    // none. As true is 1 but the real number 1 is 1000, a handler must know which of them its kind
    // sends.
    int32_t IntParam1 = -1;
    int32_t IntParam2 = -1;
    int32_t IntParam3 = -1;
    int32_t IntParam4 = -1;
    int32_t IntParam5 = -1;
    int32_t IntParam6 = -1;
    int32_t IntParam7 = -1;
    int32_t IntParam8 = -1;
    int32_t IntParam9 = -1;
    int32_t IntParam10 = -1;

    // Assigns a fresh record, so a field added later is reset too, to the default it is declared
    // with. The name and array are let go, not freed.
    void CleanUp() { *this = ShowActionData(); }
};

} // namespace client
