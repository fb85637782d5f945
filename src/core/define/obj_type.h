#pragma once

#include "core/enum_members.h"

// Kinds of battle objects and of what belongs to them. The numbers are stored in tables, settings and
// messages.
namespace client {

CLIENT_ENUM(ObjType, INVALID = -1, OBJ = 0, OBJ_CHARACTER = 1, OBJ_TRIBE = 2, OBJ_MAIN_PLAYER = 3,
            OBJ_OTHER_PLAYER = 4, OBJ_MERCENARY = 5, OBJ_SUMMONED = 6, OBJ_NPC = 7, OBJ_PEDESTAL = 8,
            OBJ_SCENE_ITEM = 9, OBJ_RES_BUILDING = 10, OBJ_RES_HEAP = 11, OBJ_SCENE_BLOCK = 12,
            OBJ_SCENE_MODEL = 13, OBJ_GRAVE = 14, OBJ_GRASS = 15, OBJ_ALTAR = 16, OBJ_REFUGE = 17,
            OBJ_TALENT_CARD_ITEM = 18, OBJ_ENERGY_POINT = 19, MAX = 20);

// A column of the scene-item table, as is the next.
CLIENT_ENUM(SceneItemType, SIT_RESOURCE = 0, SIT_TECH_CARD = 1);

CLIENT_ENUM(SceneItemResType, TYPE_MAINWEAPON = 1, TYPE_SUBWEAPON = 2, TYPE_COIN = 5, TYPE_MEAT = 6);

// A column of the summoned-object table.
CLIENT_ENUM(SumType, OBJ_SUMED = 0, SCENE_THROW = 1, COIN = 2, BLOOD_PACK = 3);

// Through what a tribe owns a summoned object.
CLIENT_ENUM(SummonSlotType, SKILL_MAIN_WEAPON = 0, SKILL_SUB_WEAPON = 1, SKILL_DODGE = 2, SKILL_CAMPSITE = 3,
            SKILL_SOCIAL = 4, SKILL_TAUNT = 5, IMPACT = 6, DEFAULT = 7);

// Why a summoned object leaves its owner.
CLIENT_ENUM(UnsummonType, UT_NONE = 0, UT_LUA = 1, UT_SKILL_ACTIVATE = 2, UT_SKILL_OVER = 3,
            UT_BREAK_SKILL_ACTIVATE = 4, UT_BREAK_SKILL_PREPARE = 5, UT_EVENT_BREAK_SKILL = 6,
            UT_BE_CONTROL = 7, UT_DEAD = 8);

// A column of the NPC table.
CLIENT_ENUM(NpcType, INVALID = -1, AUDIENCE = 0, OBSTACLES = 1, MONSTER = 2, GRASS = 3, BOX = 4);

// The sets of animation, sound and effect in the NPC table; it has none for NAT_ATTACK.
CLIENT_ENUM(NpcAnimationType, NAT_APPEAR = 0, NAT_BE_HIT = 1, NAT_SCARE = 2, NAT_DISAPPEAR = 3, NAT_DEAD = 4,
            NAT_ATTACK = 5);

// How the mercenaries stand around their tribe.
CLIENT_ENUM(TribeShapeType, NORMAL = 0, LINE = 1, ROW = 2, CAMPSITE = 3);

// What has switched a character's movement off.
CLIENT_ENUM(MoveCtrlType, TYPE_IMAPCT = 0, TYPE_SKILL = 1);

// A column of the model-collider table.
CLIENT_ENUM(ColliderType, CT_SPHERE = 0, CT_BOX = 1);

// Where an effect attaches. A column of the effect table.
CLIENT_ENUM(ModelPointID, COMMON_LIFT_POINT = 0, COMMON_EFFECT_POINT = 1, SCENE_EFFECT_POINT = 2, MAX = 3);

// What a tribe's AI looks for.
CLIENT_ENUM(FindType, OBJ_RES = 0, OBJ_HEAP = 1, OBJ_ALTAR = 2, OBJ_WEAPON = 3);

// Why the items that a player carries changed.
CLIENT_ENUM(ChangeSceneItemSource, Init = 0, Eat = 1, Skill = 2, Impact = 3, Sunshine = 4, ResHeap = 5,
            Altar = 6, Poison = 7, Campsite = 8, GMCommand = 9);

// What a battle makes in advance.
CLIENT_ENUM(PreCreateObjectType, PCOT_OBJ_TRIBE = 0, PCOT_OBJ_MER = 1, PCOT_OBJ_SUM = 2, PCOT_OBJ_NPC = 3,
            PCOT_OBJ_RESBUILDING = 4, PCOT_OBJ_RESHEAP = 5, PCOT_OBJ_GRAVE = 6, PCOT_OBJ_ALTAR = 7,
            PCOT_OBJ_SCENEITEM = 8, PCOT_SKILL_LOBIC_TRIBE = 9, PCOT_SKILL_LOBIC_SUM = 10,
            PCOT_SKILL_LOBIC_NPC = 11, PCOT_SKILL_ACTION_TRIBE = 12, PCOT_SKILL_ACTION_SUM = 13,
            PCOT_SKILL_ACTION_NPC = 14, PCOT_IMPACT_LOGIC = 15, PCOT_IMPACT_ACTION = 16,
            PCOT_MOVETRAIL_LOGIC = 17, PCOT_MOVETRAIL_STAGE = 18, PCOT_MOVEMENT_LOGIC = 19,
            PCOT_AILOGIC_TRIBE = 20, PCOT_AILOGIC_MER = 21, PCOT_AILOGIC_NPC_001 = 22,
            PCOT_AILOGIC_NPC_003 = 23, PCOT_COLLISION_LOGIC = 24, PCOT_COLLISION_SPHERE = 25,
            PCOT_COLLISION_BOX = 26, PCOT_ATTR_LOGIC = 27, PCOT_PICKITEM_LOGIC = 28, PCOT_TALENT_LOGIC = 29,
            PCOT_CAMPSITE_LOGIC = 30, PCOT_TRANS_COMPONENT = 31, PCOT_MODEL_COMPONENT = 32,
            PCOT_ANI_COMPONENT = 33, PCOT_EFFECT_COMPONENT = 34);

CLIENT_ENUM(MaxDataType, EnergyFillTime = 0, EnergyDeltaTime = 1);

CLIENT_ENUM(TribeMerNum, NUM_ONE = 1, NUM_SEVEN = 7);

// Where a tribe carries its weapons. A column of the talent-card table.
CLIENT_ENUM(TalentSlot, INVALID = 0, TS_SUBWEAPON_BLUE = 1, TS_SUBWEAPON_WHTITE = 2, TS_SUBWEAPON_RED = 3,
            TS_SUBWEAPON_YELLOW = 4, TS_MAINWEAPON = 5, MAX = 6);

CLIENT_ENUM(MerType, Red = 0, Yellow = 1);

CLIENT_ENUM(BloodPackStatus, STATUS_AVAILABLE = 0, STATUS_AFFECTING = 1, STATUS_CD = 2);

CLIENT_ENUM(AIRuleType, AIRT_USE_SKILL = 0, AIRT_ATTACK_NPC = 1, AIRT_ESCAPE = 2, AIRT_OPEN_ALTAR = 3,
            AIRT_SUNSHINE = 4);

} // namespace client
