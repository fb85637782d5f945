#pragma once

#include "core/enum_members.h"

#include <array>
#include <span>

namespace client {

class Obj_Tribe;

// What players can ask of their tribes. The numbers travel between clients and servers.
CLIENT_ENUM(LockstepCmdType, MOVE_START = 0, MOVE_STOP = 1, EMPTY = 2, SKILL_AIM_START = 3,
            SKILL_AIM_CANCEL = 4, SKILL_ACTIVATE = 5, REVIVE = 6, CAMPSITE_BEGIN = 7, CAMPSITE_END = 8,
            CAMPSITE_RESCONSUME = 9, PICK_PEDESTAL = 10, TALENT_CARD_SELECTED = 11, JOIN_VOICE_ROOM = 12,
            SET_VOICE_PUBLIC_CHANNEL = 13, USE_SOCIAL_SKILL = 14, USE_TAUNT_SKILL = 15, SET_AUTO_REVIVE = 16);

// One command of one tribe in one turn. Parameters that a type doesn't use are 0:
//
//   MOVE_START           the direction: its angle in thousandths of a radian, from 0 to 6283; 3142 is along x
//   SKILL_...            the skill's slot, and where it is aimed: an angle in ten-thousandths of a radian
//   CAMPSITE_RESCONSUME  the offer (CampsiteResBtnType) and its row
//   TALENT_CARD_SELECTED the weapon's slot
//   JOIN_VOICE_ROOM      the member's id
//   SET_VOICE_PUBLIC_... and SET_AUTO_REVIVE: 1 for on
//   USE_SOCIAL_SKILL     the skill and the card that has it
struct LockstepCmd {
    LockstepCmdType type = LockstepCmdType::EMPTY;
    uint32_t turnId = 0;
    int32_t objId = -1;
    std::array<int32_t, 5> params{};

    // Of the local player. The first five parameters count.
    static LockstepCmd Local(LockstepCmdType type, std::span<const int32_t> params = {});
    static bool IsKnown(int32_t type);

    void Process() const;
    void PreShow() const; // what the local player's own client shows at once
    Obj_Tribe* GetCmdObjTribe() const;
    bool IsCmdObjMainPlayer() const;
};

} // namespace client
