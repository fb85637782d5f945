#pragma once

#include "battle/world/move_trail_logic.h"
#include "engine/scene/node.h"
#include "show/objects/obj_show_component.h"

namespace client {

struct OperateSkillData;

// A part of a trail. World units and seconds, turned the way the trail leads.
struct PreMoveTrailStageData {
    MoveTrailType TrailType = MoveTrailType::TYPE_INVALID;
    Vector3 BeginSpeed, AccelerationSpeed;
    uint32_t AccelerationTime = 0; // ms
};

// Runs through one part of a trail.
class PreMoveTrailStage {
public:
    void Init(const PreMoveTrailStageData& data);
    // A trail that tracks needs both places.
    void OnTrailUpdate(uint32_t deltaTime, const Node* owner, const Node* target);
    bool IsCanUpdate() const { return m_bIsCanUpdate; } // it runs
    Vector3 GetSpeed() const { return m_CurSpeed; }
    Vector3 GetCurMoveDistance() const { return m_CurMoveDistance; } // of the last step

private:
    void Accelerate(uint32_t deltaTime);
    void Track(uint32_t deltaTime, Vector3 from, Vector3 to);

    PreMoveTrailStageData m_StageData;
    uint32_t m_Time = 0; // ms since its beginning
    Vector3 m_CurSpeed, m_CurMoveDistance;
    bool m_bIsCanUpdate = false;
};

struct PreMoveTrailState {
    std::vector<PreMoveTrailStageData> m_StageDataList;
    size_t m_nCurStageIndex = 0; // of the next one
    PreMoveTrailStage m_TrailStage;
    Ref<Node> m_Target;
    Vector3 m_StartThrowPos;
};

// The way on which a skill is about to carry the player's own tribe, reckoned ahead of the battle's turns.
class PreMoveTrailComponent final : public Pooled<PreMoveTrailState, IObjShowComponent> {
public:
    static constexpr ShowPart PART = ShowPart::MOVE;

    void Init(ObjBehaviour* objBehaviour) override { m_OwnerObjBehaviour = objBehaviour; }
    void Update() override;

    void StartMoveTrail(int32_t moveTrailId, const OperateSkillData& skill);
    void StartMoveTrail(int32_t moveTrailId, Vector3 moveDir);
    void StopMoveTrail();
    bool IsOnMoveTrail() const { return m_TrailStage.IsCanUpdate(); }
    Vector3 GetCurMoveDistance() const { return m_TrailStage.GetCurMoveDistance(); }
    Vector3 GetStartThrowPos() const { return m_StartThrowPos; }

private:
    void Start(int32_t moveTrailId, Vector3 direction, float distance);
    void CreateNextMoveTrail();

    ObjBehaviour* m_OwnerObjBehaviour = nullptr;
};

} // namespace client
