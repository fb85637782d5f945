/*
 * Reckons how far a move trail carries its owner in each update. Start turns the table rows of a
 * trail into a list of stages, already rotated and scaled, and CreateNextMoveTrail loads them one
 * after another into the single running stage. Update steps that stage; one that is through resets
 * itself, which clears the flag that IsOnMoveTrail reads, and so the next is loaded. When the list
 * is used up the component idles until another start. No node is moved here: callers read the
 * distance of the last step.
 */
#include "show/objects/pre_move_trail_component.h"

#include "battle/skills/skill/operate_skill_data.h"
#include "config/tables/tab_move_trail.h"
#include "config/tables/tab_move_trail_stage.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/math/utils_geometry.h"
#include "show/objects/obj_behaviour_manager.h"

namespace client {

// ---- one part

void PreMoveTrailStage::Init(const PreMoveTrailStageData& data) {
    *this = {};
    m_StageData = data;
    m_CurSpeed = data.BeginSpeed;
    m_bIsCanUpdate = true;
}

void PreMoveTrailStage::OnTrailUpdate(uint32_t deltaTime, const Node* owner, const Node* target) {
    if (!m_bIsCanUpdate)
        return;
    if (m_StageData.TrailType == MoveTrailType::TYPE_TRACK) {
        if (owner && target)
            Track(deltaTime, owner->Position(), target->Position());
        return;
    }
    // This can't wrap below zero: a stage ends in the very update that uses up its time, so m_Time
    // never passes AccelerationTime while it runs. A stage of 0 ms ends in its first update.
    const uint32_t left = m_StageData.AccelerationTime - m_Time;
    Accelerate(std::min(deltaTime, left));
    m_Time += deltaTime;
    if (deltaTime >= left)
        *this = {};
}

void PreMoveTrailStage::Accelerate(uint32_t deltaTime) {
    const float seconds = static_cast<float>(deltaTime) * 0.001f;
    const Vector3 speed = m_CurSpeed + m_StageData.AccelerationSpeed * seconds;
    // The mean of old and new speed is exact under steady acceleration: from 2 units a second with
    // 4 gained a second, 500 ms give a speed of 4 and a way of 1.5.
    m_CurMoveDistance = (m_CurSpeed + speed) * (seconds / 2);
    m_CurSpeed = speed;
}

void PreMoveTrailStage::Track(uint32_t deltaTime, Vector3 from, Vector3 to) {
    const Vector3 way{to.x - from.x, 0, to.z - from.z};
    const float left = Length(way), step = Length(m_CurSpeed) * static_cast<float>(deltaTime) * 0.001f;
    if (left <= 0)
        return;
    const bool isThere = step >= left;
    // The speed gives only the pace, the target gives the direction: at 10 units a second, 100 ms
    // cover 1 of 4 units, a quarter of the way.
    const Vector3 moved = isThere ? way : way * (step / left);
    if (isThere)
        *this = {};
    m_CurMoveDistance = moved;
}

// ---- the trail

void PreMoveTrailComponent::StartMoveTrail(int32_t moveTrailId, const OperateSkillData& skill) {
    if (skill.SkillDir == MyInt3::zero)
        return;
    if (const ObjBehaviour* target = ObjBehaviourManager::Instance().GetLogicObjBehaviour(skill.TargetId))
        m_Target = target->GetNode();
    Start(moveTrailId, skill.SkillDir.vec3(), skill.SkillDistanceParam.single());
}

void PreMoveTrailComponent::StartMoveTrail(int32_t moveTrailId, Vector3 moveDir) {
    if (moveDir != Vector3())
        Start(moveTrailId, moveDir, 0);
}

void PreMoveTrailComponent::Start(int32_t moveTrailId, Vector3 direction, float distance) {
    StopMoveTrail();
    m_StageDataList.clear();
    m_StartThrowPos = m_OwnerObjBehaviour->GetNode()->Position();
    const Quaternion turn =
        Quaternion::FromEuler({0, Utils::CalculateHorizontalDegAngle(AXIS_Z, direction), 0});
    const Tab_MoveTrail* trail = TableManager::GetMoveTrailByID(moveTrailId, 0);
    for (int32_t i = 0; trail && i < trail->GetStageIDCount(); ++i) {
        const int32_t id = trail->GetStageIDbyIndex(i);
        const Tab_MoveTrailStage* stage = id < 0 ? nullptr : TableManager::GetMoveTrailStageByID(id, 0);
        if (!stage)
            continue;
        const auto type = static_cast<MoveTrailType>(trail->TrailType);
        const bool isZoomed =
            type == MoveTrailType::TYPE_NORMAL && trail->StandDistance > 0 && stage->IsAutoZoom;
        // With a StandDistance of 5, a skill aimed 10 away doubles level speed and acceleration,
        // so the stage covers twice the ground in the same time.
        const float scale = isZoomed ? distance / trail->StandDistance : 1; // of what is level
        // A negative MoveTime is raised to 0 before the cast, which would turn it into a huge
        // time.
        m_StageDataList.push_back(
            {type, turn * Vector3{scale * stage->BeginSpeedX, stage->BeginSpeedY, scale * stage->BeginSpeedZ},
             turn * Vector3{scale * stage->AccelerationSpeedX, stage->AccelerationSpeedY,
                            scale * stage->AccelerationSpeedZ},
             static_cast<uint32_t>(std::max(stage->MoveTime, 0))});
    }
    CreateNextMoveTrail();
}

void PreMoveTrailComponent::CreateNextMoveTrail() {
    if (m_nCurStageIndex < m_StageDataList.size())
        m_TrailStage.Init(m_StageDataList[m_nCurStageIndex++]);
    else
        StopMoveTrail();
}

void PreMoveTrailComponent::StopMoveTrail() {
    m_TrailStage = {};
    m_nCurStageIndex = 0;
}

void PreMoveTrailComponent::Update() {
    if (!IsOnMoveTrail())
        return;
    m_TrailStage.OnTrailUpdate(static_cast<uint32_t>(Clock::DeltaTime() * 1000),
                               m_OwnerObjBehaviour->GetNode(), m_Target);
    if (!IsOnMoveTrail())
        CreateNextMoveTrail();
}

} // namespace client
