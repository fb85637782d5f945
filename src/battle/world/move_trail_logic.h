#pragma once

#include "battle/battle_types.h"
#include "battle/state.h"
#include "core/enum_members.h"
#include "core/my_action.h"
#include "core/pooled_obj.h"

namespace client {

struct Tab_MoveTrail;

// A column of the move-trail table: flying, which walls may stop; after a target; along the ground.
CLIENT_ENUM(MoveTrailType, TYPE_INVALID = -1, TYPE_NORMAL = 0, TYPE_TRACK = 1, TYPE_ALONG_TERRAIN = 2);

struct MoveTrailStageData {
    int32_t StageId = -1;
    int32_t TrailType = -1;
    MyInt3 BeginSpeed;        // thousandths of a world unit a second
    MyInt3 AccelerationSpeed; // the same, a second
    uint32_t AccelerationTime = 0;
    bool IsNeedCheckPathFinding = false;

    STATE_MEMBERS(StageId, TrailType, BeginSpeed, AccelerationSpeed, AccelerationTime, IsNeedCheckPathFinding)
};

// The part of a trail that runs.
struct MoveTrailStage {
    MoveTrailStageData m_StageData;
    uint32_t m_uCurAccumulatorTickTime = 0; // milliseconds since it began
    MyInt3 m_CurSpeed;
    bool m_bIsCanTick = false;

    STATE_MEMBERS(m_StageData, m_uCurAccumulatorTickTime, m_CurSpeed, m_bIsCanTick)
};

struct MoveTrailState {
    Ref<Obj> m_Obj;
    int32_t m_TargetObjId = -1;
    int32_t m_MoveTrailId = -1;
    MoveTrailStage m_TrailStage;
    std::vector<MoveTrailStageData> m_StageDataList;
    int32_t m_nCurStageIndex = 0;              // of the next stage
    MyFactor m_fCurDisatance = MyFactor::zero; // that the trail shall cover, in world units
    MyInt3 m_StartThrowPos;                    // of the last skill's flight
    bool m_bIsNeedColliderAlongTerrain = false;

    STATE_MEMBERS(m_Obj, m_TargetObjId, m_MoveTrailId, m_TrailStage, m_StageDataList, m_nCurStageIndex,
                  m_fCurDisatance, m_StartThrowPos, m_bIsNeedColliderAlongTerrain)
};

// Moves one object along a trail of the move-trail tables, stage after stage: throws, knock-backs, dashes,
// falling items. A new trail replaces the running one, whose callback is then never called.
class MoveTrailLogic final : public Pooled<MoveTrailState> {
public:
    using MoveTrailOverDelegate = MyAction<int32_t>; // gets the trail's id when its last stage ends

    void Init(Obj* obj);
    void Tick(uint32_t uDeltaTimeMS);
    void ReadState(StateReader& reader) const;

    // Where the skill is aimed and as far; ignored without a direction.
    void StartMoveTrail(int32_t nMoveTrailId, const OperateSkillData& nSkillData,
                        bool bIsNeedColliderAlongTerrain,
                        const MoveTrailOverDelegate& nMoveTrailOverDelegate);
    void StartMoveTrail(int32_t nMoveTrailId, MyInt3 moveDir,
                        const MoveTrailOverDelegate& nMoveTrailOverDelegate);
    void StartMoveTrailAlongRandomDir(int32_t nMoveTrailId, MyFactor fMinMoveRange, MyFactor fMaxMoveRange);
    // Ignored while that trail runs.
    void StartMoveTrailToTarget(int32_t nMoveTrailId, int32_t targetObjId,
                                const MoveTrailOverDelegate& nMoveTrailOverDelegate);
    void StopMoveTrail();

    bool IsOnMoveTrail() const { return m_TrailStage.m_bIsCanTick; }
    MyInt3 GetStartThrowPos() const { return m_StartThrowPos; }

protected:
    void OnRelease() override;

private:
    void InitMoveTrailData(int32_t nMoveTrailId, MyFactor angle);
    void InitMoveTrailData(int32_t nMoveTrailId, MyInt3 direction);
    MyFactor GetZoom(const Tab_MoveTrail& trail) const;
    void CreateNextMoveTrail(uint32_t remainTime);
    void TickTimedStage(uint32_t uDeltaTimeMS);
    void Accelerate(uint32_t milliseconds);
    void FlyOn(uint32_t milliseconds);
    void FlyToTarget(uint32_t milliseconds);
    void MoveOwner(MyInt3 direction, MyInt3 position);

    MoveTrailOverDelegate m_MoveTrailOverDelegate;
};

} // namespace client
