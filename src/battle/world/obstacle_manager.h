#pragma once

#include "core/ordered_map.h"
#include "core/singleton.h"
#include "navigation/battle_map.h"

namespace client {

class MyCollisionShape;

// The map of the running battle, and what stands in the way on it for a time: obstacles take ground from its
// navigation mesh, and those that have a height stop what flies.
class ObstacleManager final {
public:
    static ObstacleManager& Instance() { return *Singleton<ObstacleManager>::GetInstance(); }

    void Init(); // with the map that the chosen battle names; throws FormatError when it can't be read
    void Init(BattleMap map);
    void ForceUpdate(); // lets the changes since the last call take effect
    void Release();

    // `obstacleId` is the row. Returns the obstacle's own id, or -1 without a row. The direction is in
    // degrees.
    int32_t AddObstacle(int32_t obstacleId, MyInt3 pos, MyFactor dir);
    void RemoveObstacle(int32_t nObjId); // an unknown one is ignored
    void ReloadObstacleTiles();

    const BattleMap& Map() const { return m_Map; } // empty outside of battles
    NavMesh& Mesh() { return m_Map.mesh; }

private:
    BattleMap m_Map;
    OrderedMap<int32_t, MyCollisionShape*> m_Walls; // of obstacles
};

} // namespace client
