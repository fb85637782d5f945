#pragma once

#include "core/enum_members.h"

// What the interface shows and stores. The numbers are stored in tables, settings and messages.
namespace client {

CLIENT_ENUM(MessageBoxType, TYPE_INVALID = -1, TYPE_OK = 0, TYPE_OKCANCEL = 1, TYPE_WAIT = 2, TYPE_MAX = 3);

CLIENT_ENUM(TipIconType, TIT_BATTLE = 0, TIT_SKILL = 1);

// The tip that the local player sees beside a building or a weapon.
CLIENT_ENUM(BattleTipType, BTT_NONE = 0, BTT_ALTAR = 1, BTT_REFUGE = 2, BIT_WEAPON = 3);

// What a tribe died of.
CLIENT_ENUM(BattleKillTipType, None = 0, TribeKill = 1, NpcKill = 2, Poison = 3, Hunger = 4);

// How the announcement of a battle's stage shows: with a bar, a time, or a time that moves.
CLIENT_ENUM(BattleStageTipType, WORD = 0, SLIDERWORD = 1, TIMER = 2, EFFECT = 3);

// Whose screen shows a tip over a tribe that was hit. Stored in the settings.
CLIENT_ENUM(BodyTipType, Both = 0, Owner = 1, Exert = 2);

// The colour of the campsite's progress.
CLIENT_ENUM(CampPercentShowType, CPST_NONE = 0, CPST_RED = 1, CPST_YELLOW = 2, CPST_GREEN = 3);

// A column of the campsite-consumption table.
CLIENT_ENUM(CampsiteResBtnType, ADD_HP = 1, ADD_HPMAX = 2, ADD_MEATMAX = 3);

// A column of the communication-card table, as is the next.
CLIENT_ENUM(CommunicationCardType, CCT_TEAM = 1, CCT_EMOTION = 2, CCT_GROUND_EFFECT = 3);

CLIENT_ENUM(CommunicationCardShowType, CCST_ICON = 1, CCST_TEXT = 2);

// A column of the special-showcase table.
CLIENT_ENUM(ItemShowSpecialType, Dodge = 1, Campsite = 2, Taunt = 3);

// Sent by the lobby.
CLIENT_ENUM(PlayerIconType, None = 0, Local = 1, Social = 2);

// The position of a use's value in the rows of the word-filter table.
CLIENT_ENUM(StrfilterType, STRFILTER_CHAT = 0, STRFILTER_NAME = 1);

CLIENT_ENUM(XZTType, LAUNCHPANEL = 1, LOADING = 2, REPLAY = 3);

} // namespace client
