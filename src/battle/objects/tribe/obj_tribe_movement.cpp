// A tribe's speed, and the ways it is told to go.
#include "battle/ai/ai_logic_base.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/tribe/memory_logic.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/settings/global_config.h"
#include "config/settings/utils_settings.h"

namespace client {

// Works out how fast a tribe goes and decides whether an order to move is taken up. Speed starts
// from SPEEDBASE, goes through SPEED and UpdateMoveSpeed, and ends in m_fAttrMoveSpeed and the
// animations. Move orders must first get past the current skill and the camp; one that can't start
// is either remembered or answered at once through its action.
void Obj_Tribe::SetIsMoving(bool isMoving) {
    Obj_Character::SetIsMoving(isMoving);
    if (isMoving)
        ShockRingMesh();
    else
        UnShockRingMesh();
}

MyFactor Obj_Tribe::GetAttrMoveSpeed() const {
    return m_bIsGhost ? GlobalConfig::GhostMoveSpeed() : m_fAttrMoveSpeed;
}

void Obj_Tribe::SetAttrMoveSpeed(MyFactor fSpeed) {
    SetAttrValue(AttrType::SPEED, fSpeed, AttrDataType::TOTAL, true);
    UpdateMoveSpeed();
}

void Obj_Tribe::ResetSpeed() {
    SetAttrMoveSpeed(GetAttrValue(AttrType::SPEEDBASE).FactorValue());
}

void Obj_Tribe::ReSetMoveBase() {
    SetAttrValue(AttrType::SPEED, GetAttrValue(AttrType::SPEEDBASE).FactorValue(), AttrDataType::TOTAL, true);
}

// Makes the speed in force from the one that SPEED holds, and stores it there: so SPEED is set anew first.
void Obj_Tribe::UpdateMoveSpeed() {
    // SPEED 5, correction 0.2, buff 1 and corner rate 0.9 give (1.2 * 5 + 1) * 0.9 = 6.3. A second
    // run on that 6.3 would apply all of them again.
    const MyFactor correct = GetAttrValue(AttrType::SPEEDCORRECT).FactorValue() + 1;
    const MyFactor corrected = correct * GetAttrValue(AttrType::SPEED).FactorValue();
    MyFactor speed = corrected + GetAttrValue(AttrType::SPEEDBASE, AttrDataType::BUFF).FactorValue();
    // A slowing buff that would stop the tribe or turn it back is ignored: 6 with a buff of -8
    // stays 6.
    if (speed <= 0)
        speed = corrected;
    speed = speed * GetSpeedFromCorner();
    m_fAttrMoveSpeed = SetAttrValue(AttrType::SPEED, speed, AttrDataType::TOTAL, true).FactorValue();
    m_BaseAttr.m_fMoveSpeed = m_fAttrMoveSpeed;
    CalculateAndSetAnimSpeed();
}

void Obj_Tribe::UpdateSpeedWithMerCountCorner() {
    if (m_objAttrLogic.MerCount() == 0)
        return;
    ReSetMoveBase();
    UpdateMoveSpeed();
}

// Large bands are slower.
MyFactor Obj_Tribe::GetSpeedFromCorner() const {
    const int32_t offset = m_objAttrLogic.MerCount() - 1;
    return offset < 0 ? MyFactor::one : Utils::GetSpeedRate(offset);
}

// Asking has an effect: the current skill may be broken off, even if moving then turns out to be
// disabled.
bool Obj_Tribe::CanStartMove() {
    return (TryBreakCurActivateSkill(SkillBreakType::TYPE_MOVE, -1) || IsOnTauntSkill()) && IsEnableMove();
}

bool Obj_Tribe::TryLeaveForMove() {
    if (!CombatUtil::IsCanOperate() || !CanStartMove())
        return false;
    EndCampsite(true, false);
    return !IsOnCampsite();
}

// When the move is refused the action runs at once, so whoever waits for its end isn't left
// hanging.
void Obj_Tribe::MoveTo(MyInt3 targetPos, const MyAction<>& myAction) {
    if (TryLeaveForMove())
        Obj_Character::MoveTo(targetPos, myAction);
    else
        myAction();
}

void Obj_Tribe::MoveTo(int32_t targetObjId, ObjType objType, const MyAction<>& myAction) {
    if (TryLeaveForMove())
        Obj_Character::MoveTo(targetObjId, objType, myAction);
    else
        myAction();
}

void Obj_Tribe::MoveToDirection(MyInt3 direction) {
    if (!CombatUtil::IsCanOperate())
        return;
    // The camp comes first here, so a direction is remembered only if the tribe isn't held in it.
    EndCampsite(true, false);
    if (IsOnCampsite())
        return;
    if (CanStartMove()) {
        RemoveMemoryCmd(MemoryCmdType::MCT_MOVE_START);
        Obj_Character::MoveToDirection(direction);
    } else {
        AddMemoryCmd(MemoryCmdType::MCT_MOVE_START, direction);
    }
}

void Obj_Tribe::OnTweenMoveOver() {
    Obj_Character::OnTweenMoveOver();
    // Restored before the AI hears of the end, so its next move starts from the usual speed.
    ResetSpeed();
    if (m_objAILogic)
        m_objAILogic->OnExternalEvent(AIExternalEventType::AIEET_TWEEN_MOVE_OVER);
}

void Obj_Tribe::AddMemoryCmd(MemoryCmdType mcType, MyInt3 direction, SkillIndex index) {
    if (m_objMemoryLogic)
        m_objMemoryLogic->AddMemoryCmd(mcType, direction, index);
}

void Obj_Tribe::RemoveMemoryCmd(MemoryCmdType mcType) {
    if (m_objMemoryLogic)
        m_objMemoryLogic->RemoveMemoryCmd(mcType);
}

} // namespace client
