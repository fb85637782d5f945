/*
 * Gives a battle object its start state, moves and turns it, and tells subclasses through hooks
 * when it enters, leaves or stays in the safe and sunshine areas. Tick notes the turn's length,
 * and LateTickOver uses it to make a speed of the way from m_LastPosition before it closes the
 * turn. Each area check compares its result with that of the look before to find a crossing.
 */
#include "battle/objects/obj.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/obj_manager.h"
#include "battle/world/path_finding_helper.h"
#include "core/define/turn_time.h"

namespace client {

namespace {

constexpr uint32_t AREA_PERIOD = 1000;
constexpr int32_t AREA_PHASES = 15; // turns over which the objects' looks at the areas are spread

MyInt3 StartPosition(const Obj_Init_Data& initData) {
    if (initData.ObjType == ObjType::OBJ_RES_BUILDING)
        return {initData.PosX, MyFactor::zero, initData.PosZ};
    return PathFindingHelper::GetGroundPosition({initData.PosX.single(), 0.0f, initData.PosZ.single()});
}

} // namespace

bool Obj::Init(const Obj_Init_Data& initData) {
    m_ObjType = initData.ObjType;
    m_BaseAttrID = initData.BaseAttrID;
    m_SceneEventId = initData.SceneEventId;
    m_ObjID = initData.ObjID;
    m_LogicModelID = initData.ObjModelID;
    m_OwnerObjID = initData.OwnerObjID;
    m_DeadCallBack = initData.DeadCallback;

    SetPosition(StartPosition(initData));
    m_BornPosition = m_Position;
    m_Forward = MyInt3(MyInt3::forward).RotateY(initData.Dir, true);
    m_fBornAngle = initData.Dir;
    // Set by hand, as m_Forward is written directly above and SetPosition leaves the flag alone
    // when the position is the one already held.
    m_bIsPosForwardDirty = true;
    m_TeamType = initData.TeamType;
    m_TeamColor = initData.TeamColor;
    m_ForceType = initData.ForceType;

    // The remainder is taken before the multiplication: ids 17 and 32 both leave 2 and get a phase
    // of two turns, while id 18 gets three.
    const uint32_t phase = static_cast<uint32_t>(m_ObjID % AREA_PHASES * TURN_TIME);
    m_SafeAreaTTA.Init(phase, AREA_PERIOD);
    m_SunshineAreaTTA.Init(phase, AREA_PERIOD);
    return true;
}

void Obj::LateInit() {
    CreateShowObj();
}

void Obj::Tick(uint32_t uDeltaTimeMS) {
    m_CurTickDeltaTime = uDeltaTimeMS;
}

// Distance times 1000 over milliseconds gives units a second: 0.5 units in a turn of 50 ms make
// 0.5 * 1000 / 50 = 10. A turn of zero length gets a fixed speed, as it can't be divided by.
void Obj::LateTickOver() {
    if (m_CurTickDeltaTime == 0)
        m_ObjMoveSpeed = MyFactor(1000, 1);
    else if (m_Position == m_LastPosition)
        m_ObjMoveSpeed = MyFactor::zero;
    else
        m_ObjMoveSpeed = (m_Position - m_LastPosition).factorMagnitude() * 1000 / m_CurTickDeltaTime;
    m_LastPosition = m_Position;
    m_bIsPosForwardDirty = false;
}

void Obj::OnRelease() {
    ReleasePreShowObjDic();
    // The callback is emptied before it runs, so a release that comes back here from inside it
    // can't call it twice.
    std::exchange(m_DeadCallBack, {})(m_ObjID);
    ObjManager::Instance().RemoveObj(this, m_ObjID, m_ObjType);
    DestoryShowObj();
    Pooled::OnRelease();
}

void Obj::ReadState(StateReader& reader) const {
    reader.Read<ObjState>(*this);
}

Obj_Character* Obj::GetOwnerObj() const {
    return ObjManager::Instance().Find<Obj_Character>(m_OwnerObjID);
}

void Obj::SetPosition(MyInt3 position) {
    if (position == m_Position)
        return;
    m_bIsPosForwardDirty = true;
    m_Position = position;
    m_ShowPos = position.vec3();
    UpdateSumListPosition();
}

void Obj::SetForward(MyInt3 forward) {
    if (forward == m_Forward)
        return;
    m_bIsPosForwardDirty = true;
    m_Forward = forward;
    UpdateSumListPosition();
}

// Turns on the level. A point straight above or below leaves a zero direction, which can't be
// normalized, so the old facing stays. The rotation switch counts here but not in FaceToDir or
// SetForward.
void Obj::FaceTo(MyInt3 facePos) {
    if (!m_bIsEnableMovingRotation)
        return;
    MyInt3 direction = facePos - m_Position;
    direction.y = 0;
    if (direction != MyInt3::zero)
        SetForward(direction.Normalize());
}

void Obj::FaceToDir(MyInt3 faceDir, bool isNormalize) {
    if (faceDir == MyInt3::zero)
        return;
    SetForward(isNormalize ? faceDir : faceDir.Normalize());
}

void Obj::SetVisible(bool isVisible) {
    m_bVisible = isVisible;
    SetBehaviourVisible(isVisible);
}

// m_bLastInPoisonArea starts false, so an object born in the poison gets OnExitSafeArea at its
// first look, while one born in safety gets just OnStayInSafeArea.
void Obj::TickSafeArea(uint32_t uDeltaTimeMS) {
    if (!m_SafeAreaTTA.CheckCanTickAfterAccu(uDeltaTimeMS))
        return;
    m_bIsInPoisonArea = !CombatUtil::CheckInCurSafeArea(m_Position, m_fRadius);
    m_bIsInPoisonAreaSoon = !CombatUtil::CheckInEndCollapseSafeArea(m_Position, m_fRadius);
    if (m_bLastInPoisonArea && !m_bIsInPoisonArea)
        OnEnterSafeArea();
    else if (!m_bLastInPoisonArea && m_bIsInPoisonArea)
        OnExitSafeArea();
    // A crossing hook may have released the object, and then no stay hook should run on it.
    if (!IsValid())
        return;
    if (m_bIsInPoisonArea)
        OnStayInPoisonArea(m_SafeAreaTTA.InternalTickDelta());
    else
        OnStayInSafeArea(m_SafeAreaTTA.InternalTickDelta());
    m_bLastInPoisonArea = m_bIsInPoisonArea;
}

void Obj::TickSunshineArea(uint32_t uDeltaTimeMS) {
    if (!CombatUtil::IsHaveSunshineArea())
        return;
    // Asked after the check above, so no time is added up while there is no sunshine area.
    if (!m_SunshineAreaTTA.CheckCanTickAfterAccu(uDeltaTimeMS))
        return;
    m_bIsInSunshineArea = CombatUtil::CheckInSunshineArea(m_Position, m_fRadius);
    if (m_bLastInSunshineArea && !m_bIsInSunshineArea)
        OnExitSunshineArea();
    else if (!m_bLastInSunshineArea && m_bIsInSunshineArea)
        OnEnterSunshineArea();
    if (!IsValid())
        return;
    if (m_bIsInSunshineArea)
        OnStayInSunshineArea(m_SunshineAreaTTA.InternalTickDelta());
    else
        OnStayOutSunshineArea(m_SunshineAreaTTA.InternalTickDelta());
    m_bLastInSunshineArea = m_bIsInSunshineArea;
}

} // namespace client
