// A character's movement, impacts and picking up: each asks the component, when there is one.
#include "battle/ai/ai_logic_base.h"
#include "battle/objects/obj_character.h"
#include "battle/objects/tribe/pick_item_logic.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/world/movement_logic.h"
#include "core/pooled_tool.h"

namespace client {

namespace {

// std::exchange clears the member before Release runs, so if the release calls back into the
// character, the null checks in the methods below already see no component. A null member is left
// alone, which makes a second release harmless to the pool.
template <typename Component>
void ReleaseAndForget(Component*& component) {
    if (component)
        std::exchange(component, nullptr)->Release();
}

// Takes a component from the pool only when the member is null, but runs Init every time. A
// repeated init therefore resets the instance already held instead of dropping it and drawing
// another.
template <typename Component>
void InitFor(Obj_Character* owner, Component*& component) {
    if (!component)
        component = PooledTool::Create<Component>();
    component->Init(owner);
}

} // namespace

void Obj_Character::InitMovementLogic() {
    InitFor(this, m_objMovementLogic);
}

// Before InitMovementLogic and after ReleaseMovementLogic this does nothing, so ticking needs no
// check by the caller.
void Obj_Character::TickMovementLogic(uint32_t uDeltaTimeMS) {
    if (m_objMovementLogic)
        m_objMovementLogic->Tick(uDeltaTimeMS);
}

void Obj_Character::ReleaseMovementLogic() {
    ReleaseAndForget(m_objMovementLogic);
}

void Obj_Character::ReleaseAILogic() {
    ReleaseAndForget(m_objAILogic);
}

void Obj_Character::InitImpactLogic() {
    InitFor(this, m_objImpactLogic);
}

void Obj_Character::TickImpactLogic(uint32_t uDeltaTimeMS) {
    if (m_objImpactLogic)
        m_objImpactLogic->Tick(uDeltaTimeMS);
}

void Obj_Character::ReleaseImpactLogic() {
    ReleaseAndForget(m_objImpactLogic);
}

void Obj_Character::InitPickItemLogic() {
    InitFor(this, m_objPickItemLogic);
}

void Obj_Character::ReleasePickItemLogic() {
    ReleaseAndForget(m_objPickItemLogic);
}

// Tells the impact component about changes only: false to true starts, true to false stops, and
// setting the same value twice reports nothing.
void Obj_Character::SetIsMoving(bool isMoving) {
    if (m_objImpactLogic && isMoving && !m_bIsMoving)
        m_objImpactLogic->OnImpactMoveStart();
    else if (m_objImpactLogic && !isMoving && m_bIsMoving)
        m_objImpactLogic->OnImpactMoveStop();
    // Written after the callbacks, so they still see the old state. It is also written when there
    // is no impact component, so one made later compares against the true state.
    m_bIsMoving = isMoving;
}

// Without a movement component the request is dropped and myAction is not run from here, so a
// caller must not wait for it unless the component exists.
void Obj_Character::MoveTo(MyInt3 targetPos, const MyAction<>& myAction) {
    if (m_objMovementLogic)
        m_objMovementLogic->MoveTo(targetPos, myAction);
}

void Obj_Character::MoveTo(int32_t targetObjId, ObjType objType, const MyAction<>& myAction) {
    if (m_objMovementLogic)
        m_objMovementLogic->MoveTo(targetObjId, objType, myAction);
}

// Turning comes first and does not depend on the component: a character that has no movement logic
// still faces the given direction.
void Obj_Character::MoveToDirection(MyInt3 direction) {
    FaceToDir(direction, false);
    if (m_objMovementLogic)
        m_objMovementLogic->MoveToDirection(direction);
}

void Obj_Character::StopMove() {
    if (m_objMovementLogic)
        m_objMovementLogic->StopMove();
}

// The type of speed picks the overload: a MyFactor comes here, an int32_t goes to the one below.
// Each passes its value on unconverted, so changing the type of an argument changes which
// component method runs.
void Obj_Character::TweenMove(MyInt3 targetPos, MyFactor speed, const MyAction<>& overCallBack,
                              bool isWithCast) {
    if (m_objMovementLogic)
        m_objMovementLogic->TweenMove(targetPos, speed, overCallBack, isWithCast);
}

void Obj_Character::TweenMove(MyInt3 targetPos, int32_t speed, const MyAction<>& overCallBack) {
    if (m_objMovementLogic)
        m_objMovementLogic->TweenMove(targetPos, speed, overCallBack);
}

void Obj_Character::OnTweenMoveOver() {
    if (m_objMovementLogic)
        m_objMovementLogic->OnTweenMoveOver();
}

// False also means that there is no movement component, so the answer does not tell an idle
// character from one that cannot move.
bool Obj_Character::IsOnTweenMove() const {
    return m_objMovementLogic && m_objMovementLogic->IsOnTweenMove();
}

// The event name travels as a view, so its text must stay alive at least until this call returns.
void Obj_Character::ShowMoveLineToTarget(MyInt3 targetPos, int32_t lineEffectId,
                                         std::string_view strFinishEvent,
                                         MyFactor guideMaxDistanceToTargetInRange) {
    if (m_objMovementLogic)
        m_objMovementLogic->ShowGuideLineToTarget(targetPos, lineEffectId, strFinishEvent,
                                                  guideMaxDistanceToTargetInRange);
}

void Obj_Character::ShowMoveLineToTarget(const Obj& targetObj, int32_t lineEffectId,
                                         std::string_view strFinishEvent,
                                         MyFactor guideMaxDistanceToTargetInRange) {
    if (m_objMovementLogic)
        m_objMovementLogic->ShowGuideLineToTarget(targetObj, lineEffectId, strFinishEvent,
                                                  guideMaxDistanceToTargetInRange);
}

void Obj_Character::CloseMoveLine(int32_t lineEffectId) {
    if (m_objMovementLogic)
        m_objMovementLogic->CloseGuideLine(lineEffectId);
}

// The last argument is fixed to true on this path; a caller that needs another value has to go to
// the component itself.
void Obj_Character::ReceiveImpact(const ImpactInfo& impactInfo, bool bShowEffect) {
    if (m_objImpactLogic)
        m_objImpactLogic->ReceiveImpact(impactInfo, bShowEffect, true);
}

void Obj_Character::StopImpactById(int32_t impactId) {
    if (m_objImpactLogic)
        m_objImpactLogic->StopImpactById(impactId);
}

bool Obj_Character::HasImpact(int32_t impactId, bool includeGotColor) const {
    return m_objImpactLogic && m_objImpactLogic->HasImpact(impactId, includeGotColor);
}

// The list is handed over by reference for the component to work on. Without a component it comes
// back just as it was passed in.
void Obj_Character::UpdateDeadImpact(std::vector<int32_t>& impactIds) {
    if (m_objImpactLogic)
        m_objImpactLogic->UpdateDeadImpact(impactIds);
}

void Obj_Character::UpdateRecoverImpact(std::vector<int32_t>& impactIds) {
    if (m_objImpactLogic)
        m_objImpactLogic->UpdateRecoverImpact(impactIds);
}

// Without a pick-up component the item is neither queued nor reported back.
void Obj_Character::PickSceneItem(int32_t sceneItemId, int32_t num, ChangeSceneItemSource source) {
    if (m_objPickItemLogic)
        m_objPickItemLogic->AddSceneItem(sceneItemId, num, source);
}

} // namespace client
