#pragma once

#include "core/enum_members.h"

// The numbers are stored in tables and commands.
namespace client {

CLIENT_ENUM(SkillStatus, STATUS_UNACTIVATE = 0, STATUS_PREPARE = 1, STATUS_ACTIVATE = 2);

// A tribe's skill slots.
CLIENT_ENUM(SkillIndex, INVALID = -1, SI_MAIN_WEAPON = 0, SI_SUB_WEAPON = 1, SI_DODGE = 2, SI_SOCIAL = 3,
            SI_TAUNT = 4, MAX = 5);

// How far a skill was charged before its use.
CLIENT_ENUM(SkillStage, STAGE_ZERO = 0, STAGE_ONE = 1, STAGE_TWO = 2, STAGE_THREE = 3, STAGE_MAX = 4);

// What tries to end a skill.
CLIENT_ENUM(SkillBreakType, NONE = 0, TYPE_MOVE = 1, TYPE_SKILL = 2, TYPE_IMPACT = 3);

// How a stage's ranges are meant. A column of the stage table.
CLIENT_ENUM(SkillRangeType, TYPE_NONE = 0, TYPE_CIRCLE_IN_CIRCLE = 1, TYPE_SECTOR_IN_CIRCLE = 2,
            TYPE_SINGLE_CIRCLE = 3, TYPE_RECTANGLE_IN_CIRCLE = 4);

// Whom a summoned unit hits when it touches a mercenary: that one, or the band around it with it. A column of
// the table of their skills.
CLIENT_ENUM(MerTriggerType, TYPE_NORMAL = 0, TYPE_ALL = 1);

} // namespace client
