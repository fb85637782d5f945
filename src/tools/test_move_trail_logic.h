#pragma once

#include "battle/world/move_trail_logic.h"
#include "engine/scene/component.h"

#include <deque>

namespace client {

// Reads the stages of a move trail as a scene starts, for whoever tries trails out.
class TestMoveTrailLogic : public Component {
    CLIENT_COMPONENT(TestMoveTrailLogic, Component)
public:
    int32_t m_MoveTrailID = -1;
    bool m_IsLoop = true;
    Ref<Node> m_TargetTrans;

    void StartMoveTrail(int32_t nMoveTrailId);
    void StopMoveTrail(); // and is gone
    const std::deque<MoveTrailStageData>& StageDataQueue() const { return m_StageDataQueue; }
    int32_t TrailType() const { return m_TrailType; }
    Vector3 GetStartThrowPos() const { return m_StartThrowPos; }

    void Start() override;

private:
    int32_t m_TrailType = 0;
    Vector3 m_StartThrowPos;
    std::deque<MoveTrailStageData> m_StageDataQueue;
};

} // namespace client
