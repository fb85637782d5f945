/*
 * Keeps the battle's map and takes ground from its navigation mesh where obstacles stand.
 * AddObstacle turns a table row into a cut in the mesh and, if the row has a height, a wall in
 * CollisionManager. One generated id names both, so RemoveObstacle can undo both.
 */
#include "battle/world/obstacle_manager.h"

#include "battle/flow/combat_manager.h"
#include "battle/world/collision_manager.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_obstacle.h"
#include "config/tables/tab_scene_class.h"
#include "config/tables/table_manager.h"
#include "core/id_generator.h"

namespace client {

void ObstacleManager::Init() {
    const int32_t copySceneId = CombatManager::Instance().CurBattleCopySceneId();
    const Tab_CopyScene* battle = TableManager::GetCopySceneByID(copySceneId, 0);
    const Tab_SceneClass* scene = battle ? TableManager::GetSceneClassByID(battle->SceneId, 0) : nullptr;
    // Without a row for the copy scene or its scene class the map stays empty.
    Init(scene ? BattleMap::Load(scene->ResName) : BattleMap());
}

void ObstacleManager::Init(BattleMap map) {
    m_Map = std::move(map);
    m_Walls.Clear();
}

void ObstacleManager::ForceUpdate() {
    Mesh().Update();
}

void ObstacleManager::Release() {
    m_Walls.Clear();
    m_Map = {};
}

int32_t ObstacleManager::AddObstacle(int32_t obstacleId, MyInt3 pos, MyFactor dir) {
    const Tab_Obstacle* row = TableManager::GetObstacleByID(obstacleId, 0);
    if (!row)
        return -1;
    const int32_t id = IDGenerator::GenerateObstacleID();
    NavCut cut;
    cut.shape = static_cast<NavCut::Shape>(row->Type);
    cut.position = pos;
    cut.direction = dir;
    const float first = row->GetParambyIndex(0), second = row->GetParambyIndex(1);
    if (cut.shape == NavCut::Shape::CIRCLE) {
        // A circle reads the two parameters as radius and number of corners, a rectangle as its
        // two sides.
        cut.radius = MyInt(first).i;
        cut.corners = PortableMath::TruncateToInt(second);
    } else if (cut.shape == NavCut::Shape::RECTANGLE) {
        cut.size = {MyInt(first).i, MyInt(second).i};
    } else {
        // The id is valid all the same; with neither cut nor wall behind it, removing it later
        // changes nothing.
        return id; // takes no ground
    }
    Mesh().AddCut(id, cut);
    if (row->Height > 0) {
        MapShape wall;
        wall.isRound = cut.shape == NavCut::Shape::CIRCLE;
        wall.position = pos;
        wall.forward = MyInt3(MyInt3::forward).RotateY(dir, true);
        // A round wall is as wide as its diameter: a radius of 1500 gives 3000.
        wall.size = {wall.isRound ? cut.radius * 2 : cut.size.x, MyInt(row->Height).i, cut.size.y};
        m_Walls.Add(id, CollisionManager::Instance().AddWall(wall));
    }
    return id;
}

void ObstacleManager::RemoveObstacle(int32_t nObjId) {
    Mesh().RemoveCut(nObjId);
    // Only obstacles with a height have an entry, and its pointer is needed here before the entry
    // goes.
    if (MyCollisionShape* const* wall = m_Walls.Find(nObjId))
        CollisionManager::Instance().RemoveWall(*wall);
    m_Walls.Remove(nObjId);
}

void ObstacleManager::ReloadObstacleTiles() {
    Mesh().Reload();
}

} // namespace client
