#pragma once

#include <cstdint>

// The battle's classes by name. A class's header includes this, its base and what it holds by value; sources
// include the headers of what they call. That way no two headers ever need each other.
//
// Objects are named by their id (-1 for none) and players by their guid, and found through
// ObjManager each time; a plain pointer to an object lasts for the call only.
namespace client {

// objects
class Obj;
class Obj_Character;
class Obj_MainPlayer;
class Obj_Mercenary;
class Obj_Npc;
class Obj_OtherPlayer;
class Obj_Summoned;
class Obj_Tribe;
class ObjManager;
class SceneLogicManager;
class AttrLogic;
class CampsiteLogic;
class MemoryLogic;
class PickItemLogic;
class TickTimeAccumulator;
struct Obj_Init_Data;

// world
class Obj_Altar;
class Obj_EnergyPoint;
class Obj_Grass;
class Obj_Grave;
class Obj_Pedestal;
class Obj_Refuge;
class Obj_ResourceBuilding;
class Obj_ResourceHeap;
class Obj_SceneBlock;
class Obj_SceneItem;
class Obj_SceneModel;
class Obj_TalentCardItem;
class Obj_Trigger;
class CollisionLogic;
class CollisionManager;
class MovementLogic;
class MoveTrailLogic;
class ObstacleManager;

// flow
class CombatEvent;
class CombatEventPool;
class CombatLogic_Base;
class CombatManager;
class DropManager;
class LockstepManager;

// skills
class ImpactAction;
class ImpactLogic;
class SkillAction;
class SkillLogic_Base;
class SkillLogic_MainPlayer;
class SkillLogic_Npc;
class SkillLogic_Summoned;
class SkillLogic_Tribe;
struct ImpactInfo;
struct OperateSkillData;

// ai
class AILogic_Base;
class AILogic_Mercenary;
class AILogic_Tribe;

// combat
class CombatDataContainer;
class PlayerCombatData;
class TalentLogic;
class TribeChooseDataContainer;

} // namespace client
