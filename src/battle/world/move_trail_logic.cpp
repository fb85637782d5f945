/*
 * Flies an object through a list of stages by adding up speed and acceleration turn by turn. A
 * start call clears the running trail, notes distance, target or callback, has InitMoveTrailData
 * build the stage list and lets CreateNextMoveTrail put the first stage into m_TrailStage. Tick
 * then advances that stage and calls CreateNextMoveTrail when it ends, until the list is spent and
 * the callback gets the trail's id. The distance must be set before the list is built, because the
 * zoom is worked out there.
 */
#include "battle/world/move_trail_logic.h"

#include "battle/objects/obj_character.h"
#include "battle/objects/obj_manager.h"
#include "battle/skills/skill/operate_skill_data.h"
#include "battle/world/movement_logic.h"
#include "battle/world/path_finding_helper.h"
#include "config/tables/tab_move_trail.h"
#include "config/tables/tab_move_trail_stage.h"
#include "config/tables/table_manager.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"
#include "core/singleton.h"

namespace client {

namespace {

// Height is left out, so a stretched flight rises just as high and lasts just as long.
MyInt3 Zoomed(MyInt3 value, MyFactor zoom) {
    return {value.x * zoom, value.y, value.z * zoom};
}

} // namespace

void MoveTrailLogic::Init(Obj* obj) {
    m_Obj = obj;
    m_bIsNeedColliderAlongTerrain = false;
}

void MoveTrailLogic::OnRelease() {
    // The callback is no member of MoveTrailState and StopMoveTrail leaves it alone, so it is
    // dropped here.
    m_MoveTrailOverDelegate = nullptr;
    Pooled::OnRelease();
}

void MoveTrailLogic::ReadState(StateReader& reader) const {
    reader.Read<MoveTrailState>(*this);
}

void MoveTrailLogic::StartMoveTrail(int32_t nMoveTrailId, const OperateSkillData& nSkillData,
                                    bool bIsNeedColliderAlongTerrain,
                                    const MoveTrailOverDelegate& nMoveTrailOverDelegate) {
    // Tested before the stop, so a skill without a direction leaves a running trail as it is.
    if (!m_Obj || nSkillData.SkillDir.magnitude() == 0)
        return;
    // Has to precede InitMoveTrailData, which appends to the stage list and would otherwise leave
    // the old stages in front.
    StopMoveTrail();
    m_StartThrowPos = m_Obj->Position();
    m_fCurDisatance = nSkillData.SkillDistanceParam;
    m_bIsNeedColliderAlongTerrain = bIsNeedColliderAlongTerrain;
    m_MoveTrailOverDelegate = nMoveTrailOverDelegate;
    m_TargetObjId = nSkillData.TargetId;
    InitMoveTrailData(nMoveTrailId, nSkillData.SkillDir);
    CreateNextMoveTrail(0);
}

void MoveTrailLogic::StartMoveTrail(int32_t nMoveTrailId, MyInt3 moveDir,
                                    const MoveTrailOverDelegate& nMoveTrailOverDelegate) {
    StopMoveTrail();
    // With the row's own distance GetZoom comes to 1, so the flight keeps the table's speeds.
    if (const Tab_MoveTrail* row = TableManager::GetMoveTrailByID(nMoveTrailId, 0))
        m_fCurDisatance = MyFactor(row->StandDistance);
    m_bIsNeedColliderAlongTerrain = false;
    m_MoveTrailOverDelegate = nMoveTrailOverDelegate;
    InitMoveTrailData(nMoveTrailId, moveDir);
    CreateNextMoveTrail(0);
}

void MoveTrailLogic::StartMoveTrailAlongRandomDir(int32_t nMoveTrailId, MyFactor fMinMoveRange,
                                                  MyFactor fMaxMoveRange) {
    StopMoveTrail();
    m_fCurDisatance = Singleton<SeedRandom>::GetInstance()->Range(fMinMoveRange, fMaxMoveRange);
    // Just the heading of this vector counts, as InitMoveTrailData turns it into an angle; the
    // distance was drawn above.
    const MyInt3 direction = Utils::GetRandomMyInt3PosExpectOrigin();
    m_bIsNeedColliderAlongTerrain = false;
    m_MoveTrailOverDelegate = nullptr;
    InitMoveTrailData(nMoveTrailId, direction);
    CreateNextMoveTrail(0);
}

void MoveTrailLogic::StartMoveTrailToTarget(int32_t nMoveTrailId, int32_t targetObjId,
                                            const MoveTrailOverDelegate& nMoveTrailOverDelegate) {
    // A call with the running id changes nothing, not even the target. Once the trail has ended
    // the id is -1 again, so it can be started anew.
    if (nMoveTrailId == m_MoveTrailId)
        return;
    StopMoveTrail();
    if (const Tab_MoveTrail* row = TableManager::GetMoveTrailByID(nMoveTrailId, 0))
        m_fCurDisatance = MyFactor(row->StandDistance);
    m_TargetObjId = targetObjId;
    m_bIsNeedColliderAlongTerrain = false;
    m_MoveTrailOverDelegate = nMoveTrailOverDelegate;
    // No turning is needed: FlyToTarget takes the heading from the target and uses just the size
    // of the speeds.
    InitMoveTrailData(nMoveTrailId, MyFactor::zero);
    CreateNextMoveTrail(0);
}

// Ends the trail where the object is, without calling the callback. The emptied stage has
// m_bIsCanTick false, which makes Tick return at once.
void MoveTrailLogic::StopMoveTrail() {
    m_TrailStage = {};
    m_MoveTrailId = -1;
    m_StageDataList.clear();
    m_nCurStageIndex = 0;
}

void MoveTrailLogic::InitMoveTrailData(int32_t nMoveTrailId, MyInt3 direction) {
    InitMoveTrailData(nMoveTrailId, Utils::CalculateHorizontalDegAngle(MyInt3::forward, direction));
}

void MoveTrailLogic::InitMoveTrailData(int32_t nMoveTrailId, MyFactor angle) {
    m_MoveTrailId = nMoveTrailId;
    const Tab_MoveTrail* trail = TableManager::GetMoveTrailByID(nMoveTrailId, 0);
    // An unknown trail yields no stages, so the CreateNextMoveTrail that follows reports the end
    // right away. Negative stage ids and missing rows are skipped, and later stages move up.
    for (int32_t i = 0; trail && i < trail->GetStageIDCount(); ++i) {
        const int32_t stageId = trail->GetStageIDbyIndex(i);
        const Tab_MoveTrailStage* row =
            stageId < 0 ? nullptr : TableManager::GetMoveTrailStageByID(stageId, 0);
        if (!row)
            continue;
        const MyFactor zoom = row->IsAutoZoom ? GetZoom(*trail) : MyFactor::one;
        const MyInt3 speed(row->BeginSpeedX, row->BeginSpeedY, row->BeginSpeedZ);
        MyInt3 acceleration(row->AccelerationSpeedX, row->AccelerationSpeedY, row->AccelerationSpeedZ);
        acceleration = Zoomed(acceleration, zoom);
        // A turn about the upright axis does not alter a purely vertical acceleration.
        if (acceleration.x != 0 || acceleration.z != 0)
            acceleration = acceleration.RotateY(angle, true);
        // The type comes from the trail, so its stages share it: a tracking trail goes on by
        // arrival, not by MoveTime.
        m_StageDataList.push_back({stageId, trail->TrailType, Zoomed(speed, zoom).RotateY(angle, true),
                                   acceleration, static_cast<uint32_t>(row->MoveTime),
                                   trail->IsNeedCheckPathFinding});
    }
}

// A flight that the table describes for one distance is stretched to the one that it shall cover.
MyFactor MoveTrailLogic::GetZoom(const Tab_MoveTrail& trail) const {
    // Speed and acceleration both take this factor, as the distance grows with each of them. With
    // a StandDistance of 10 and 15 to cover it is 1.5, and a horizontal speed of 4000 becomes
    // 6000.
    const MyFactor standDistance(trail.StandDistance);
    if (trail.TrailType != static_cast<int32_t>(MoveTrailType::TYPE_NORMAL) || standDistance <= 0)
        return MyFactor::one;
    return m_fCurDisatance / standDistance;
}

void MoveTrailLogic::CreateNextMoveTrail(uint32_t remainTime) {
    if (static_cast<size_t>(m_nCurStageIndex) < m_StageDataList.size()) {
        const MoveTrailStageData& data = m_StageDataList[m_nCurStageIndex++];
        // The remainder counts as time already spent in the new stage, and is flown just below.
        m_TrailStage = {data, remainTime, data.BeginSpeed, true};
        if (remainTime > 0)
            Accelerate(remainTime);
        return;
    }
    // Cleared before the callback runs, since clearing afterwards would wipe a trail that the
    // callback has started. The id is kept aside because StopMoveTrail resets it.
    const int32_t trailId = m_MoveTrailId;
    StopMoveTrail();
    const MoveTrailOverDelegate onOver = m_MoveTrailOverDelegate; // which may start the next trail
    onOver(trailId);
}

void MoveTrailLogic::Tick(uint32_t uDeltaTimeMS) {
    if (!m_TrailStage.m_bIsCanTick || !m_Obj)
        return;
    switch (static_cast<MoveTrailType>(m_TrailStage.m_StageData.TrailType)) {
    case MoveTrailType::TYPE_NORMAL:
    case MoveTrailType::TYPE_ALONG_TERRAIN:
        TickTimedStage(uDeltaTimeMS);
        break;
    case MoveTrailType::TYPE_TRACK:
        // Height does not count. If the target is gone, the remaining stages end one a turn.
        if (const Obj* target = ObjManager::Instance().FindObjInScene(m_TargetObjId);
            target && Utils::GetHorizontalDistance(target->Position(), m_Obj->Position()) > 0)
            Accelerate(uDeltaTimeMS);
        else
            CreateNextMoveTrail(0);
        break;
    default:
        break;
    }
}

// What is left of the turn when the stage ends goes to the next one.
void MoveTrailLogic::TickTimedStage(uint32_t uDeltaTimeMS) {
    const uint32_t total = m_TrailStage.m_StageData.AccelerationTime;
    const uint32_t former = m_TrailStage.m_uCurAccumulatorTickTime;
    m_TrailStage.m_uCurAccumulatorTickTime = former + uDeltaTimeMS;
    // For a stage of 100 ms with 90 spent, a turn of 33 flies 10 ms here and hands 23 to the next
    // stage.
    if (former + uDeltaTimeMS < total) {
        Accelerate(uDeltaTimeMS);
    } else if (former >= total) {
        // Reached when the remainder that the stage began with covered its whole time, or when
        // that time is 0.
        CreateNextMoveTrail(0);
    } else {
        Accelerate(total - former);
        CreateNextMoveTrail(former + uDeltaTimeMS - total);
    }
}

void MoveTrailLogic::Accelerate(uint32_t milliseconds) {
    if (m_TrailStage.m_StageData.TrailType == static_cast<int32_t>(MoveTrailType::TYPE_TRACK))
        FlyToTarget(milliseconds);
    else
        FlyOn(milliseconds);
}

void MoveTrailLogic::FlyOn(uint32_t milliseconds) {
    const MyFactor seconds(milliseconds, 1000);
    const MyInt3 speed = m_TrailStage.m_CurSpeed;
    const MyInt3 newSpeed = speed + m_TrailStage.m_StageData.AccelerationSpeed * seconds;
    m_TrailStage.m_CurSpeed = newSpeed;
    // The mean of old and new speed is exact for a constant acceleration, so the length of a turn
    // matters just by rounding. From 2000 with an acceleration of 1000, 500 ms give a speed of
    // 2500 and a way of 1125.
    const MyInt3 position = m_Obj->Position() + (speed + newSpeed) * seconds / 2.0f;
    if (m_TrailStage.m_StageData.TrailType == static_cast<int32_t>(MoveTrailType::TYPE_ALONG_TERRAIN))
        m_Obj->SetPosition(PathFindingHelper::GetGroundPosition(position));
    else
        MoveOwner((speed + newSpeed).Normalize(), position);
}

void MoveTrailLogic::FlyToTarget(uint32_t milliseconds) {
    const Obj* target = ObjManager::Instance().FindObjInScene(m_TargetObjId);
    if (!target)
        return;
    const MyFactor seconds(milliseconds, 1000);
    const MyInt3 speed = m_TrailStage.m_CurSpeed;
    const MyInt3 newSpeed = speed + m_TrailStage.m_StageData.AccelerationSpeed * seconds;
    m_TrailStage.m_CurSpeed = newSpeed;

    const MyInt3 position = m_Obj->Position(), goal = target->Position();
    const MyInt3 way(goal.x - position.x, 0, goal.z - position.z);
    const MyInt3 direction = MyInt3(way).Normalize();
    // The heading is taken anew in each call, so the object follows a moving target. Speeds of 3
    // and 5 units a second over 100 ms make a step of 0.4 units.
    const MyInt3 step = direction * ((speed.factorMagnitude() + newSpeed.factorMagnitude()) * seconds / 2);
    // A step that would reach or pass the target ends on its x and z, at the object's own height;
    // otherwise the object would overshoot and turn back.
    const bool isArrived = step.magnitude() >= way.magnitude();
    MoveOwner(direction, isArrived ? MyInt3(goal.x, position.y, goal.z) : position + step);
    // Stays the last step, because the callback may have put another trail in place.
    if (isArrived)
        CreateNextMoveTrail(0);
}

// Walls stop characters on a trail that minds them.
void MoveTrailLogic::MoveOwner(MyInt3 direction, MyInt3 position) {
    // The type test also guards the cast to Obj_Character below.
    if (!m_TrailStage.m_StageData.IsNeedCheckPathFinding ||
        !ObjManager::IsCharacterObjType(static_cast<int32_t>(m_Obj->GetObjType()))) {
        m_Obj->SetPosition(position);
        return;
    }
    // Just heading and horizontal distance are passed on, not the height of the position. A
    // character without movement logic stays where it is.
    if (MovementLogic* movement = static_cast<Obj_Character&>(*m_Obj).ObjMovementLogic())
        movement->DirectionMoveWithRayCast(direction,
                                           Utils::GetHorizontalDistance(position, m_Obj->Position()), false);
}

} // namespace client
