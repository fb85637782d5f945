/*
 * Runs a unit through its life: Init builds its attributes and components, Tick and LateTick do
 * the turn's work, and OnCorpse, OnDie and OnRevive handle its end and return. A step may release
 * the unit in the middle of a turn, so IsValid is asked before the next one. Impacts and skills
 * each have their own lock on its movement.
 */
#include "battle/objects/obj_character.h"

#include "battle/ai/ai_logic_base.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_logic.h"
#include "event/event_define.h"
#include "event/game_event_dispatch.h"

namespace client {

void Obj_Character::Alloc() {
    Pooled::Alloc();
    m_SummonObjIdSlotDic[SummonSlotType::SKILL_MAIN_WEAPON]; // this slot is always there, and comes first
    m_ObjSummonedList.clear();
}

void Obj_Character::OnRelease() {
    m_nGrassId = -1;
    m_bIsHideInGrass = false;
    ReleaseMovementLogic();
    ReleaseMoveTrailLogic();
    ReleaseCollisionLogic();
    ReleasePickItemLogic();
    Pooled::OnRelease();
}

bool Obj_Character::Init(const Obj_Init_Data& initData) {
    // Goes first because InitAttr reads the m_ObjType that it sets.
    Obj::Init(initData);
    m_IsDizziness = false;
    InitAttr(initData);
    InitMovementLogic();
    InitMoveTrailLogic();
    InitCollisionLogic();
    return true;
}

void Obj_Character::InitAttr(const Obj_Init_Data& initData) {
    m_Guid = initData.Guid;
    // A tribe with object id 7 gets 7 as its owner's id too; other units take their owner from the
    // data.
    const bool isTribe = ObjManager::GetConvertObjType(m_ObjType) == ObjType::OBJ_TRIBE;
    m_OwnerTribeGuid = isTribe ? initData.Guid : initData.OwnerTribeGuid;
    m_OwnerTribeObjID = isTribe ? initData.ObjID : initData.OwnerTribeObjID;
    m_BaseAttr = {initData.BaseAttrID, initData.MoveSpeed, initData.StrName, initData.IsDie};
    m_ForceType = initData.ForceType;
    InitAttrLogic();
    SetAttrMoveSpeed(m_BaseAttr.m_fMoveSpeed);
}

void Obj_Character::ReadState(StateReader& reader) const {
    Obj::ReadState(reader);
    reader.Read<CharacterState>(*this);
    // This part is read only if the component exists, so clients must agree on that as well.
    if (m_objImpactLogic)
        m_objImpactLogic->ReadState(reader);
}

void Obj_Character::ClearCacheData() {
    m_bIsSkillEnableMove = true;
    m_bIsImpactEnableMove = true;
}

// Doesn't call Obj::Tick but stores the turn's length itself, so anything added there must be
// added here too. Impacts come first, so a move lock they set already holds for this turn's
// movement.
void Obj_Character::Tick(uint32_t uDeltaTimeMS) {
    m_CurTickDeltaTime = uDeltaTimeMS;
    TickImpactLogic(uDeltaTimeMS);
    if (IsValid())
        TickSkillLogic(uDeltaTimeMS);
    if (IsValid())
        TickMovementLogic(uDeltaTimeMS);
    if (IsValid())
        TickMoveTrailLogic(uDeltaTimeMS);
}

void Obj_Character::LateTick(uint32_t uDeltaTimeMS) {
    if (!IsDie() && m_ObjType != ObjType::OBJ_MERCENARY)
        TickSafeArea(uDeltaTimeMS);
    if (IsValid())
        LateTickSkillLogic(uDeltaTimeMS);
}

void Obj_Character::TickAILogic(uint32_t uDeltaTimeMS) {
    // The accumulator is asked first, so its time runs on even while there is no AI logic.
    if (m_AI_TTA.CheckCanTickAfterAccu(uDeltaTimeMS) && m_objAILogic)
        m_objAILogic->Tick(m_AI_TTA.InternalTickDelta());
}

Obj_Tribe* Obj_Character::GetOwnerTribeObj() const {
    return ObjManager::Instance().Find<Obj_Tribe>(m_OwnerTribeObjID);
}

// Types other than TYPE_IMAPCT share the skill lock. The locks are flags, not counters: after two
// calls with one type, a single EnableMove opens the lock again.
void Obj_Character::DisableMove(MoveCtrlType type) {
    (type == MoveCtrlType::TYPE_IMAPCT ? m_bIsImpactEnableMove : m_bIsSkillEnableMove) = false;
    StopMove();
}

void Obj_Character::EnableMove(MoveCtrlType type) {
    (type == MoveCtrlType::TYPE_IMAPCT ? m_bIsImpactEnableMove : m_bIsSkillEnableMove) = true;
}

void Obj_Character::SetIsImmune(bool isImmune) {
    if (std::exchange(m_bIsImmune, isImmune) != isImmune)
        UpdateMaterial();
}

void Obj_Character::SetIsOnSummoned(bool isOnSummoned) {
    if (std::exchange(m_IsOnSummoned, isOnSummoned) != isOnSummoned)
        ResetMoveAnim();
}

void Obj_Character::SetIsOnBind(bool isOnBind) {
    m_IsOnBind = isOnBind;
    if (!isOnBind)
        UnBindTrans();
}

// Immunity wins over grass: a hidden unit that the main player can see gets the invincible
// material while immune, and the grass material otherwise. One that the player can't see keeps its
// material and is just made invisible.
void Obj_Character::UpdateMaterial() {
    const bool isVisible = !m_bIsCurHide || m_bMainPlayerCurCanSee;
    if (isVisible && m_bIsImmune)
        SetInvincibleMaterial();
    else if (isVisible && m_bIsCurHide)
        SetInGrassMaterial();
    else if (isVisible)
        SetNormalMaterial();
    SetVisible(isVisible);
}

void Obj_Character::OnBeHit() {
    if (m_GuideHitCount < 1)
        return;
    ++m_CurGuideHitCount;
    if (m_GuideHitFinishEventName.empty() || m_CurGuideHitCount != m_GuideHitCount)
        return;
    // With a count of 3, the third hit gets here. Counters and name are cleared before the event
    // goes out, so a listener can set up the next count at once without losing it.
    m_GuideHitCount = m_CurGuideHitCount = 0;
    GameEventDispatch::DispatchEventToCGuide(std::exchange(m_GuideHitFinishEventName, {}), nullptr);
}

void Obj_Character::OnCorpse() {
    m_BaseAttr.m_bDie = true;
    DisableCollision();
}

bool Obj_Character::OnDie() {
    if (!IsDie())
        return false;
    StopMove();
    if (m_objImpactLogic)
        m_objImpactLogic->StopAllImpact();
    if (!m_GuideDieFinishEventName.empty())
        GameEventDispatch::DispatchEventToCGuide(std::exchange(m_GuideDieFinishEventName, {}), nullptr);
    RemoveAllSummonedObj();
    return true;
}

bool Obj_Character::OnRevive() {
    m_BaseAttr.m_bDie = false;
    return true;
}

void Obj_Character::SetGuideDieFinishEvent(std::string_view eventName) {
    m_GuideDieFinishEventName = eventName;
}

// A hitCount below 1 switches the counting off, as OnBeHit then returns at once.
void Obj_Character::SetGuideHitFinishEvent(std::string_view eventName, int32_t hitCount) {
    m_GuideHitFinishEventName = eventName;
    m_GuideHitCount = hitCount;
    m_CurGuideHitCount = 0;
}

} // namespace client
