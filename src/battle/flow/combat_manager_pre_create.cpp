// Makes the objects that a map will need ahead, so that the first turns don't have to.
#include "battle/ai/ai_logic_mercenary.h"
#include "battle/ai/ai_logic_npc_001.h"
#include "battle/ai/ai_logic_npc_003.h"
#include "battle/ai/ai_logic_tribe.h"
#include "battle/flow/scene_points.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/campsite_logic.h"
#include "battle/objects/tribe/obj_other_player.h"
#include "battle/objects/tribe/pick_item_logic.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/impact/impact_action.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/skill/skill_action_npc.h"
#include "battle/skills/skill/skill_action_summoned.h"
#include "battle/skills/skill/skill_action_tribe.h"
#include "battle/skills/skill/skill_logic_npc.h"
#include "battle/skills/skill/skill_logic_summoned.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/collision_logic.h"
#include "battle/world/move_trail_logic.h"
#include "battle/world/movement_logic.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_resource_building.h"
#include "battle/world/scene_objects/obj_resource_heap.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "core/collision/my_collision_box.h"
#include "core/collision/my_collision_sphere.h"
#include "core/pooled_tool.h"

namespace client {

namespace {

// Besides the mercenaries themselves, this scales the movement, trail, collision and sphere counts
// further down, so changing it moves all of those.
constexpr int32_t MERCENARIES = 10; // of a tribe, at first
constexpr int32_t SUMMONED = 3;

// The fold calls PreCreate once for each listed type, from left to right, and each type gets the
// full count, not a share of it.
template <typename... T>
void Make(int32_t count) {
    (PooledTool::PreCreate<T>(count), ...);
}

// Those of later waves are made when they come.
int32_t CountPoints(PointType type) {
    int32_t count = 0;
    // The comparison adds 1 or 0: a point with a WaveCount of 0 or less counts, one with 1 or more
    // doesn't.
    for (const Tab_CopyScenePoint* point : ScenePoints(type))
        count += point->WaveCount <= 0;
    return count;
}

} // namespace

// Derives all pool sizes from the first-wave points of the map: first the objects with their own
// logic, then the parts that several kinds of object share.
void CombatManager::PreCreate() {
    const int32_t tribes = CountPoints(PointType::POINT_BORN);
    Make<Obj_OtherPlayer, Obj_Grave, SkillLogic_Tribe, SkillAction_Tribe, AILogic_Tribe, PickItemLogic,
         TalentLogic, CampsiteLogic>(tribes);
    Make<Obj_Mercenary, AILogic_Mercenary>(tribes * MERCENARIES);
    Make<Obj_Summoned, SkillLogic_Summoned, SkillAction_Summoned>(tribes * SUMMONED);

    const int32_t items = CountPoints(PointType::POINT_RESOURCE);
    Make<Obj_SceneItem>(items);

    const int32_t buildings = CountPoints(PointType::POINT_RES_BUILDING); // each with an NPC
    Make<Obj_ResourceBuilding, Obj_Npc, SkillLogic_Npc, SkillAction_Npc, AILogic_Npc_001, AILogic_Npc_003>(
        buildings);
    Make<Obj_ResourceHeap>(CountPoints(PointType::POINT_RES_HEAP));

    // Mercenaries and summoned ones are left out of this count: 2 tribes and 3 buildings give 5 of
    // each type.
    Make<ImpactLogic, ImpactAction>(tribes + buildings);
    // A tribe counts as 1 + 10 + 3 = 14 units, so 2 tribes and 3 buildings make 31. Heaps and
    // graves aren't units.
    const int32_t units = tribes * (1 + MERCENARIES + SUMMONED) + buildings;
    Make<MovementLogic>(units);
    Make<MoveTrailLogic, CollisionLogic>(units + items);
    // The spheres don't follow `units`: 2 tribes, 5 items and 3 buildings need 2 * 13 + 5 + 3 =
    // 34.
    Make<MyCollisionSphere>(tribes * (1 + MERCENARIES + 2) + items + buildings);
    Make<MyCollisionBox>(tribes * 2);
}

} // namespace client
