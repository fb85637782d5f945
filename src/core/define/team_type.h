#pragma once

#include "core/enum_members.h"

// Sides and teams. The numbers are stored in tables, settings and messages.
namespace client {

// The side of an object as the local player sees it.
CLIENT_ENUM(ForceType, OWN = 0, FRIEND = 1, ENEMY = 2, NEUTRAL = 3);

// Whom a skill or a search accepts, as the acting object sees it. A column of the skill tables.
CLIENT_ENUM(TargetType, OWN = 0, FRIEND = 1, ENEMY = 2, ANY = 3, NOTOWN = 4);

// A column of the map-point table.
CLIENT_ENUM(TeamType, INVALID = -1, ONE = 0, TWO = 1, THREE = 2, FOUR = 3, FIVE = 4, SIX = 5, MAX = 6);

// Numbered as the teams; every other team has MAX.
CLIENT_ENUM(TeamColor, ONE = 0, TWO = 1, THREE = 2, FOUR = 3, FIVE = 4, SIX = 5, MAX = 6);

CLIENT_ENUM(RelationType, OFFLINE = 0, ONLINE = 1);

} // namespace client
