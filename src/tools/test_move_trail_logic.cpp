/*
 * Looks up a move trail in the tables and copies its stages, in the row's order, into a queue that
 * others read. Start loads the tables first, because StartMoveTrail searches them, and notes where
 * the node stood.
 */
#include "tools/test_move_trail_logic.h"

#include "config/tables/tab_move_trail.h"
#include "config/tables/tab_move_trail_stage.h"
#include "config/tables/table_manager.h"
#include "engine/scene/node.h"

namespace client {

CLIENT_COMPONENT_FIELDS(TestMoveTrailLogic, m_MoveTrailID, m_IsLoop, m_TargetTrans)

void TestMoveTrailLogic::Start() {
    TableManager::InitTable();
    m_StartThrowPos = GetNode()->Position();
    StartMoveTrail(m_MoveTrailID);
}

void TestMoveTrailLogic::StartMoveTrail(int32_t nMoveTrailId) {
    // Cleared before the lookup, so an unknown id leaves an empty queue, while m_TrailType keeps
    // its former value.
    m_StageDataQueue.clear();
    const Tab_MoveTrail* trail = TableManager::GetMoveTrailByID(nMoveTrailId, 0);
    if (!trail)
        return;
    m_TrailType = trail->TrailType;
    for (int32_t i = 0; i < trail->GetStageIDCount(); ++i) {
        // Negative or unknown ids are skipped: 7, -1, 9 gives at most two entries, so queue places
        // may differ from the row's.
        const int32_t id = trail->GetStageIDbyIndex(i);
        const Tab_MoveTrailStage* stage = id < 0 ? nullptr : TableManager::GetMoveTrailStageByID(id, 0);
        if (!stage)
            continue;
        MoveTrailStageData data;
        data.StageId = data.TrailType = 0;
        data.BeginSpeed = MyInt3(stage->BeginSpeedX, stage->BeginSpeedY, stage->BeginSpeedZ);
        data.AccelerationSpeed =
            MyInt3(stage->AccelerationSpeedX, stage->AccelerationSpeedY, stage->AccelerationSpeedZ);
        data.AccelerationTime = static_cast<uint32_t>(stage->MoveTime);
        m_StageDataQueue.push_back(data);
    }
}

void TestMoveTrailLogic::StopMoveTrail() {
    Destroy();
}

} // namespace client
