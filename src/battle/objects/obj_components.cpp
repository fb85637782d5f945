// The collision and move-trail components of battle objects.
#include "battle/objects/obj.h"

#include "battle/skills/skill/operate_skill_data.h"
#include "battle/world/collision_logic.h"
#include "battle/world/move_trail_logic.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_model.h"
#include "config/tables/table_manager.h"
#include "core/pooled_tool.h"

namespace client {

// Releases the old component first, so a repeated init starts without the former shapes.
// InitMoveTrailLogic below does the opposite and keeps its instance.
void Obj::InitCollisionLogic() {
    ReleaseCollisionLogic();
    m_objCollisionLogic = PooledTool::Create<CollisionLogic>();
    m_objCollisionLogic->Init(this);

    const auto onEnter = client::OnMyCollisionEnter::Of<&Obj::OnMyCollisionEnter>(this);
    // Players take their collider from the global config at scale one and leave before the model
    // lookup, so they get a shape even when their model has no row.
    if (m_ObjType == ObjType::OBJ_MAIN_PLAYER || m_ObjType == ObjType::OBJ_OTHER_PLAYER) {
        m_objCollisionLogic->InitCollisionById(0, GlobalConfig::TribeModelColliderId(), MyFactor::one,
                                               onEnter, false);
        return;
    }
    // Without a row the component stays in place but has no shape from here, so later calls still
    // reach it.
    const Tab_Model* row = TableManager::GetModelByID(m_LogicModelID, 0);
    if (!row)
        return;
    const MyFactor scale(row->ModelColliderScale);
    if (m_ObjType == ObjType::OBJ_GRASS) {
        // As many shapes as the row names colliders, but taken from the front, whatever stands there.
        int32_t count = 0;
        // Only ids above zero are counted. Ids 5, 7 and 0 give a count of 2, so indexes 0 and 1
        // are used, each both as the shape's number and as the column in the row.
        for (int32_t i = 0; i < row->GetModelColliderIDCount(); ++i)
            count += row->GetModelColliderIDbyIndex(i) > 0;
        for (int32_t i = 0; i < count; ++i)
            m_objCollisionLogic->InitCollisionById(i, row->GetModelColliderIDbyIndex(i), scale, onEnter,
                                                   false);
        return;
    }
    // Kinds other than players and grass use only the first collider of the row, however many it
    // names.
    m_objCollisionLogic->InitCollisionById(0, row->GetModelColliderIDbyIndex(0), scale, onEnter, false);
    // A summoned object gets a second collider, meant for walls. It is passed with the same index
    // 0, and the final true is what sets it apart from the ordinary one.
    if (m_ObjType == ObjType::OBJ_SUMMONED)
        m_objCollisionLogic->InitCollisionById(0, row->ModelForWallColliderID, scale, onEnter, true);
}

// The member is null before Release runs, so a call that comes back during the release finds no
// component.
void Obj::ReleaseCollisionLogic() {
    if (m_objCollisionLogic)
        std::exchange(m_objCollisionLogic, nullptr)->Release();
}

void Obj::TickCollisionLogic(uint32_t uDeltaTimeMS) {
    if (m_objCollisionLogic)
        m_objCollisionLogic->Tick(uDeltaTimeMS);
}

void Obj::UpdateCollisionScale(MyFactor scale) {
    if (m_objCollisionLogic)
        m_objCollisionLogic->UpdateCollisionScale(scale);
}

void Obj::DisableCollisionWithWall() {
    if (m_objCollisionLogic)
        m_objCollisionLogic->DisableCollisionWithWall();
}

void Obj::DisableCollisionWithTerrain() {
    if (m_objCollisionLogic)
        m_objCollisionLogic->DisableCollisionWithTerrain();
}

void Obj::EnableCollision() {
    if (m_objCollisionLogic)
        m_objCollisionLogic->EnableCollision();
}

void Obj::DisableCollision() {
    if (m_objCollisionLogic)
        m_objCollisionLogic->DisableCollision();
}

// Null when there is no component, so callers have to check before they use the shape.
MyCollisionShape* Obj::GetCollisionShape() const {
    return m_objCollisionLogic ? m_objCollisionLogic->GetCollisionShape() : nullptr;
}

bool Obj::CheckIsGrassChanged() const {
    return m_objCollisionLogic && m_objCollisionLogic->CheckIsGrassChanged();
}

// Without a component the answer is -1, not 0, so test for -1 rather than for zero.
int32_t Obj::CheckInGrass() const {
    return m_objCollisionLogic ? m_objCollisionLogic->CheckInGrass() : -1;
}

// Keeps an existing component and runs Init on it again, so pointers to it stay good across a
// repeated init.
void Obj::InitMoveTrailLogic() {
    if (!m_objMoveTrailLogic)
        m_objMoveTrailLogic = PooledTool::Create<MoveTrailLogic>();
    m_objMoveTrailLogic->Init(this);
}

void Obj::TickMoveTrailLogic(uint32_t uDeltaTimeMS) {
    if (m_objMoveTrailLogic)
        m_objMoveTrailLogic->Tick(uDeltaTimeMS);
}

void Obj::ReleaseMoveTrailLogic() {
    if (m_objMoveTrailLogic)
        std::exchange(m_objMoveTrailLogic, nullptr)->Release();
}

// Without a component no trail starts and trailOverCallBack is not called from here. Code that
// waits for the end of a trail needs InitMoveTrailLogic to have run first.
void Obj::StartMoveTrail(int32_t trailId, const OperateSkillData& skillData, bool bIsNeedColliderAlongTerrain,
                         const MyAction<int32_t>& trailOverCallBack) {
    if (m_objMoveTrailLogic)
        m_objMoveTrailLogic->StartMoveTrail(trailId, skillData, bIsNeedColliderAlongTerrain,
                                            trailOverCallBack);
}

void Obj::StartMoveTrail(int32_t trailId, MyInt3 direction, const MyAction<int32_t>& trailOverCallBack) {
    if (m_objMoveTrailLogic)
        m_objMoveTrailLogic->StartMoveTrail(trailId, direction, trailOverCallBack);
}

// Takes no callback, unlike the other ways to start a trail; IsOnMoveTrail can be asked instead.
void Obj::StartMoveTrailAlongRandomDir(int32_t trailId, MyFactor minRange, MyFactor maxRange) {
    if (m_objMoveTrailLogic)
        m_objMoveTrailLogic->StartMoveTrailAlongRandomDir(trailId, minRange, maxRange);
}

void Obj::StartMoveTrailToTarget(int32_t trailId, int32_t targetObjId,
                                 const MyAction<int32_t>& trailOverCallBack) {
    if (m_objMoveTrailLogic)
        m_objMoveTrailLogic->StartMoveTrailToTarget(trailId, targetObjId, trailOverCallBack);
}

void Obj::StopMoveTrail() {
    if (m_objMoveTrailLogic)
        m_objMoveTrailLogic->StopMoveTrail();
}

// False both when no trail runs and when there is no component.
bool Obj::IsOnMoveTrail() const {
    return m_objMoveTrailLogic && m_objMoveTrailLogic->IsOnMoveTrail();
}

} // namespace client
