/*
 * Compares distances in the game's own tables, without running a battle. The first pass pairs each
 * starting point of a scene with each centre that its safe area may get, the second with each NPC
 * point. Both passes nest one search for points within another and count the pairs they compare.
 */
#include "battle/flow/battle_define.h"
#include "battle/flow/events/combat_event.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_copy_scene_event.h"
#include "config/tables/tab_copy_scene_point.h"
#include "config/tables/tab_npc_ai_rule.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/define/point_type.h"
#include "support/game_data.h"

#include <cmath>
#include <gmock/gmock.h>

namespace client {
namespace {

template <typename F>
void ForEachPoint(int32_t copySceneId, PointType type, F use) {
    // Each call goes through the points of all scenes, and a nested call does so again for each
    // match.
    for (const auto& [id, rows] : TableManager::GetCopyScenePoint())
        if (rows[0]->CopySceneId == copySceneId && rows[0]->PointType == static_cast<int32_t>(type))
            use(*rows[0]);
}

float DistanceOf(const Tab_CopyScenePoint& one, const Tab_CopyScenePoint& other) {
    // Height is left out, so only the distance on the ground counts.
    return std::hypot(one.PosX - other.PosX, one.PosZ - other.PosZ);
}

// In the game's own battles, wherever the safe area lies.
TEST(StartsTest, EverybodyStartsOutOfTheMistsAndTheBeastsReach) {
    const GameData game;
    int32_t mists = 0, beasts = 0;
    for (const auto& [id, rows] : TableManager::GetCopySceneEvent()) {
        const Tab_CopySceneEvent& event = *rows[0];
        if (event.EventType != static_cast<int32_t>(CombatEventType::EVENT_INIT_SAFE_AREA))
            continue;
        // The radius is stored as text, and std::stof throws if that does not begin with a number.
        const float radius = std::stof(event.StrParam);
        ForEachPoint(event.CopySceneId, PointType::POINT_BORN, [&](const Tab_CopyScenePoint& start) {
            ForEachPoint(event.CopySceneId, PointType::POINT_SAFE_AREA,
                         [&](const Tab_CopyScenePoint& centre) {
                             // A start exactly on the edge fails too.
                             EXPECT_LT(DistanceOf(start, centre), radius) << start.Id << ' ' << centre.Id;
                             ++mists;
                         });
        });
    }
    for (const auto& [id, rows] : TableManager::GetCopyScene()) {
        if (rows[0]->BattleType == static_cast<int32_t>(BattleType::GUIDE))
            continue; // where he is led to a boar
        ForEachPoint(id, PointType::POINT_NPC, [&](const Tab_CopyScenePoint& lair) {
            // The reach takes two steps: the point's DataID names the NPC's row, and the AIRuleID
            // there names the rule with the AttackRange. Both rows have to exist.
            const Tab_ObjNpcBaseAttr* beast = TableManager::GetObjNpcBaseAttrByID(lair.DataID, 0);
            const float reach = TableManager::GetNpcAIRuleByID(beast->AIRuleID, 0)->AttackRange;
            ForEachPoint(id, PointType::POINT_BORN, [&](const Tab_CopyScenePoint& start) {
                EXPECT_GT(DistanceOf(start, lair), reach) << start.Id << ' ' << lair.Id;
                ++beasts;
            });
        });
    }
    // Tables without matching rows would pass the loops unchecked, so both counts must have grown.
    EXPECT_GT(mists, 0);
    EXPECT_GT(beasts, 0);
}

} // namespace
} // namespace client
