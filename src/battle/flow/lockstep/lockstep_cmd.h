#pragma once

#include "core/define/lockstep_cmd_type.h"

#include <array>
#include <span>

namespace client {

class Obj_Tribe;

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
    std::array<int32_t, MOST_LOCKSTEP_PARAMS> params{};

    // Of the local player. Parameters that are too many don't count.
    static LockstepCmd Local(LockstepCmdType type, std::span<const int32_t> params = {});

    void Process() const;
    void PreShow() const; // what the local player's own client shows at once
    Obj_Tribe* GetCmdObjTribe() const;
    bool IsCmdObjMainPlayer() const;
};

} // namespace client
