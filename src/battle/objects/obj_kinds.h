#pragma once

#include "battle/battle_types.h"
#include "core/define/obj_type.h"

// Every kind of object that a battle makes, in the order of ObjType, with its class and how often it ticks.
// Making, finding and casting rest on this list.
#define BATTLE_OBJ_KINDS(KIND)                                                                               \
    KIND(OBJ_MAIN_PLAYER, Obj_MainPlayer, EACH_TURN)                                                         \
    KIND(OBJ_OTHER_PLAYER, Obj_OtherPlayer, EACH_TURN)                                                       \
    KIND(OBJ_MERCENARY, Obj_Mercenary, EACH_TURN)                                                            \
    KIND(OBJ_SUMMONED, Obj_Summoned, EACH_TURN)                                                              \
    KIND(OBJ_NPC, Obj_Npc, EACH_TURN)                                                                        \
    KIND(OBJ_PEDESTAL, Obj_Pedestal, EACH_SECOND)                                                            \
    KIND(OBJ_SCENE_ITEM, Obj_SceneItem, EACH_TURN)                                                           \
    KIND(OBJ_RES_BUILDING, Obj_ResourceBuilding, EACH_SECOND)                                                \
    KIND(OBJ_RES_HEAP, Obj_ResourceHeap, EACH_TURN)                                                          \
    KIND(OBJ_SCENE_BLOCK, Obj_SceneBlock, EACH_SECOND)                                                       \
    KIND(OBJ_SCENE_MODEL, Obj_SceneModel, EACH_SECOND)                                                       \
    KIND(OBJ_GRAVE, Obj_Grave, EACH_TURN)                                                                    \
    KIND(OBJ_GRASS, Obj_Grass, EACH_SECOND)                                                                  \
    KIND(OBJ_ALTAR, Obj_Altar, EACH_TURN)                                                                    \
    KIND(OBJ_REFUGE, Obj_Refuge, EACH_TURN)                                                                  \
    KIND(OBJ_TALENT_CARD_ITEM, Obj_TalentCardItem, EACH_TURN)                                                \
    KIND(OBJ_ENERGY_POINT, Obj_EnergyPoint, EACH_TURN)

namespace client {

enum class ObjTickRate { EACH_TURN, EACH_SECOND };

// The kinds that belong to a class: neighbours in ObjType, and filed in the table of the first, unless they
// are tribes, which share one.
struct ObjKinds {
    ObjType First = ObjType::INVALID, Last = First;
    constexpr bool Has(ObjType type) const { return type >= First && type <= Last; }
};
template <typename T>
inline constexpr ObjKinds KINDS_OF;
#define KIND(Type, Class, Rate)                                                                              \
    template <>                                                                                              \
    inline constexpr ObjKinds KINDS_OF<Class> = {ObjType::Type, ObjType::Type};
BATTLE_OBJ_KINDS(KIND)
#undef KIND
template <>
inline constexpr ObjKinds KINDS_OF<Obj_Tribe> = {ObjType::OBJ_TRIBE, ObjType::OBJ_OTHER_PLAYER};
template <>
inline constexpr ObjKinds KINDS_OF<Obj_Character> = {ObjType::OBJ_TRIBE, ObjType::OBJ_NPC};

} // namespace client
