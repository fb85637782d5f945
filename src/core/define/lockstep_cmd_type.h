#pragma once

#include "core/enum_members.h"

namespace client {

// What players can ask of their tribes. The numbers travel between clients and servers, which pass on no
// others.
CLIENT_ENUM(LockstepCmdType, MOVE_START = 0, MOVE_STOP = 1, EMPTY = 2, SKILL_AIM_START = 3,
            SKILL_AIM_CANCEL = 4, SKILL_ACTIVATE = 5, REVIVE = 6, CAMPSITE_BEGIN = 7, CAMPSITE_END = 8,
            CAMPSITE_RESCONSUME = 9, PICK_PEDESTAL = 10, TALENT_CARD_SELECTED = 11, JOIN_VOICE_ROOM = 12,
            SET_VOICE_PUBLIC_CHANNEL = 13, USE_SOCIAL_SKILL = 14, USE_TAUNT_SKILL = 15, SET_AUTO_REVIVE = 16);

inline constexpr size_t MOST_LOCKSTEP_PARAMS = 5;

constexpr bool IsLockstepCmdType(int32_t number) {
    return !EnumName(static_cast<LockstepCmdType>(number)).empty();
}

} // namespace client
