#pragma once

#include "core/enum_members.h"

// Map points, what stands on them and what it drops. The numbers are stored in tables, settings and messages.
namespace client {

// A column of the map-point table.
CLIENT_ENUM(PointType, POINT_ADD_BUFF = 0, POINT_BORN = 1, POINT_OCCUPY = 2, POINT_CREATESUM = 3,
            POINT_ENRICHBLOOD = 4, POINT_TOTEM = 5, POINT_NPC = 6, POINT_SMALL_COIN = 7,
            POINT_MIDDLE_COIN = 8, POINT_BIG_COIN = 9, POINT_SAFE_AREA = 10, POINT_SAFE_REBORN = 11,
            POINT_PEDESTAL = 12, POINT_RESOURCE = 13, POINT_RES_BUILDING = 14, POINT_RES_HEAP = 15,
            POINT_BLOCK = 16, POINT_SAFE_WAY_POS = 17, POINT_ALTAR = 18, POINT_REFUGE = 19,
            POINT_SUNSHINE_INIT = 20, POINT_SUNSHINE_MOVE = 21, POINT_SUNSHINE_ENERGY = 22);

CLIENT_ENUM(PointRangeType, PRT_CIRCLE = 0, PRT_SQUARE = 1);

// The first number of each item in the drop tables.
CLIENT_ENUM(DropItemType, INVALID = -1, DIT_RESOURCE = 0, DIT_TECH_CARD = 1, DIT_RES_BUILDING = 2,
            SIT_IMPACT = 3, DIT_RES_HEAP = 4, DIT_ALTAR_BUILDING = 5, DIT_NPC = 6, DIT_WEAPON = 7, MAX = 8);

// What opening an altar costs. A column of the altar-drop table, as is the next.
CLIENT_ENUM(AltarRequireType, ART_NONE = 0, ART_RED_HEART = 1, ART_GOLD_HEART = 2, ART_RES = 3);

// What of the opening tribe raises that cost.
CLIENT_ENUM(AltarRequreAddType, ARAT_NONE = 0, ARAT_MER_MAX_COUNT = 1, ARAT_MEAT_MAX_COUNT = 2);

// Who is opening an altar, a heap or a card.
CLIENT_ENUM(InteractiveType, AT_NONE = 0, AT_SELF = 1, AT_FRIEND = 2, AT_ENEMY = 3);

} // namespace client
