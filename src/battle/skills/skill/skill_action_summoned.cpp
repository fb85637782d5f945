/*
 * Runs the skill of a summoned unit and answers its script. Init() takes the script name, time,
 * side and target limits from the table row. Contacts reported to OnSkillCollisionTrigger() go to
 * m_TriggerControl, which gets its turn to process them in the late tick, and a periodic tick lets
 * the script act again. Queries and orders reach the unit through Unit() and its tribe through
 * OwnerTribe(). Other objects are looked up by id at each use, as they may be gone; a query then
 * answers false, 0 or -1, and an order does nothing.
 */
#include "battle/skills/skill/skill_action_summoned.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/scratch.h"
#include "battle/skills/mercenary_walk.h"
#include "battle/skills/skill/skill_logic_summoned.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/obj_helper.h"
#include "config/tables/tab_skill_sum.h"
#include "config/tables/table_manager.h"
#include "core/math/utils_geometry.h"
#include "event/event_define.h"

namespace client {

// The order matters: the base comes first because Unit() relies on the sender, and OnSkillStart()
// comes last so that it finds the script name, the side and the slot in place.
void SkillAction_Summoned::Init(Obj_Character* obj, SkillIndex nSkillIndex, int32_t nSkillId) {
    SkillAction::Init(obj, nSkillIndex, nSkillId);
    m_TabSkillSum = TableManager::GetSkillSumByID(nSkillId, 0);
    // Without a row these fields keep what they had after the base's Init(), and later methods
    // check m_TabSkillSum for null themselves.
    if (m_TabSkillSum) {
        m_nSkillContinueTime = m_TabSkillSum->SkillContinueTime;
        m_strLuaScriptName = m_TabSkillSum->FileName;
        m_TargetForceType = static_cast<TargetType>(m_TabSkillSum->TargetType);
        m_MaxCalcTribeCount = m_TabSkillSum->MaxCalculateTribeCount;
        m_MaxCalcMerCount = m_TabSkillSum->MaxCalculateMerCount;
    }
    m_TriggerControl.Init(m_TabSkillSum);
    TakeSideOfSender();
    m_nSumSlotType = Unit().SumSlotType(); // what the unit summons takes the slot that the unit has
    OnSkillStart();
}

// Hands over three parts: the base's state, the members added by this class and the state of the
// trigger control. A new member that has to be carried along belongs in SummonedSkillState, or it
// is left out here.
void SkillAction_Summoned::ReadState(StateReader& reader) const {
    SkillAction::ReadState(reader);
    reader.Read<SummonedSkillState>(*this);
    reader.Read(m_TriggerControl.State());
}

// The cast is not checked at run time, and the sender must not be null when this is called.
Obj_Summoned& SkillAction_Summoned::Unit() const {
    return *static_cast<Obj_Summoned*>(m_SenderObj); // only summoned units have such skills
}

Obj_Tribe* SkillAction_Summoned::OwnerTribe() const {
    return Unit().GetOwnerTribeObj();
}

void SkillAction_Summoned::OnSkillPrepare(const OperateSkillData& nSkillData, SkillStage skillStage) {
    // PrepareSummonedObjs() passes on m_CurSkillStage, which belongs to the base, so the base has
    // to go first.
    SkillAction::OnSkillPrepare(nSkillData, skillStage);
    PrepareSummonedObjs();
}

void SkillAction_Summoned::OnSkillActivate(const OperateSkillData& nSkillData) {
    // The side may have changed since Init(), so it is taken again before the base starts the
    // activation.
    TakeSideOfSender();
    SkillAction::OnSkillActivate(nSkillData);
}

// Once the time has passed, the script may act, and hit again whom it hit before.
void SkillAction_Summoned::OnSkillFreqTick(uint32_t uDeltaTimeMS) {
    m_uSkillFreqTickTime += uDeltaTimeMS;
    const int32_t period = m_TabSkillSum ? m_TabSkillSum->SkillFreqTime : -1;
    // A period of -1, which a missing row also gives, turns the periodic tick off. Otherwise the
    // sum must exceed the period: with 100 and ticks of 40 it goes 40, 80, 120, and the third tick
    // acts. std::cmp_less_equal compares the true values, where a plain comparison of unsigned
    // with signed would turn a negative period into a huge one.
    if (period == -1 || std::cmp_less_equal(m_uSkillFreqTickTime, period))
        return;
    // Done before the script is called, so that mercenaries it hit earlier are open to it again in
    // this very tick.
    m_TriggerControl.ForgetMercenaries();
    SendToScript(CLEventDefine::Skill_OnSkillTick);
    // The surplus is not carried over: after acting at 120 with a period of 100, the count starts
    // from 0 and not from 20.
    m_uSkillFreqTickTime = 0;
}

void SkillAction_Summoned::OnSkillLateTick(uint32_t /*uDeltaTimeMS*/) {
    m_TriggerControl.ProcessSkillCollisionTrigger(*this, Unit());
}

void SkillAction_Summoned::OnSkillCollisionTrigger(int32_t nCollisionObjId, int32_t nCollisionTriggerType) {
    m_TriggerControl.TriggerSkillCollision(nCollisionObjId, nCollisionTriggerType, m_uAccumulatorTickTime,
                                           Unit());
}

bool SkillAction_Summoned::IsResetSkillStage() const {
    return Unit().IsMaxUseCount();
}

bool SkillAction_Summoned::IsAutoActivate() const {
    return m_TabSkillSum && m_TabSkillSum->IsAutoActivate;
}

namespace {

// Null both for an id that finds no mercenary and for a mercenary without an owner player, so
// callers need a single check.
const Obj_Tribe* TribeOf(int32_t mercenaryId) {
    const Obj_Mercenary* mercenary = ObjManager::Instance().Find<Obj_Mercenary>(mercenaryId);
    return mercenary ? mercenary->OwnerPlayer() : nullptr;
}

} // namespace

bool SkillAction_Summoned::ScriptIsNpcCanAddHp(int32_t npcObjID) const {
    const Obj_Npc* npc = ObjManager::Instance().Find<Obj_Npc>(npcObjID);
    // An NPC with a maximum below 1 never qualifies. One at 50 of 100 does, one at 100 of 100 does
    // not.
    return npc && npc->MaxHp() >= 1 && npc->CurHp() < npc->MaxHp();
}

bool SkillAction_Summoned::ScriptIsTribeMerFull(int32_t mercenaryObjID) const {
    const Obj_Tribe* tribe = TribeOf(mercenaryObjID);
    return tribe && tribe->IsMercenaryFull();
}

bool SkillAction_Summoned::ScriptIsMerInTargetTribe(int32_t mercenaryObjID) const {
    const Obj_Tribe* tribe = TribeOf(mercenaryObjID);
    // The tribe is checked for null first, because a missing tribe and a missing target would
    // otherwise compare as equal and give true.
    return tribe && tribe == ObjManager::Instance().Find<Obj_Tribe>(m_OperateSkillData.TargetId);
}

bool SkillAction_Summoned::ScriptIsMerInOwnerTribe(int32_t mercenaryObjID) const {
    const Obj_Tribe* tribe = TribeOf(mercenaryObjID);
    return tribe && tribe->ObjID() == Unit().OwnerTribeObjID();
}

bool SkillAction_Summoned::ScriptIsMerImmune(int32_t mercenaryObjID) const {
    const Obj_Tribe* tribe = TribeOf(mercenaryObjID);
    return tribe && tribe->IsImmune();
}

bool SkillAction_Summoned::ScriptIsFlying() const {
    return Unit().IsOnMoveTrail();
}

bool SkillAction_Summoned::ScriptIsOwnSummond(int32_t summondObjId) const {
    const Obj_Summoned* other = ObjManager::Instance().Find<Obj_Summoned>(summondObjId);
    return other && other->OwnerTribeObjID() == Unit().OwnerTribeObjID();
}

int32_t SkillAction_Summoned::ScriptGetOwnerTribeObjId() const {
    return Unit().OwnerTribeObjID();
}

int32_t SkillAction_Summoned::ScriptGetKillerTribeObjId() const {
    const Obj_Tribe* killer = ObjManager::Instance().Find<Obj_Tribe>(Unit().KillerObjId());
    return killer && !killer->IsDie() ? killer->ObjID() : -1;
}

int32_t SkillAction_Summoned::ScriptGetSummonedObjId() const {
    // m_nSumSlotType is the slot that Init() took from the unit, so units summoned into another
    // slot are not seen.
    const auto& list = Unit().GetSummonedObjList(m_nSumSlotType);
    return list.empty() ? -1 : list.front()->ObjID();
}

bool SkillAction_Summoned::ScriptIsMaxUseCount() const {
    return Unit().IsMaxUseCount();
}

int32_t SkillAction_Summoned::ScriptGetTargetTribeAttr(int32_t merId, int32_t id) const {
    return AttrOf(TribeOf(merId), id).Value();
}

float SkillAction_Summoned::ScriptGetTargetFloatTribeAttr(int32_t merId, int32_t id) const {
    return AttrOf(TribeOf(merId), id).FactorValue().single();
}

float SkillAction_Summoned::ScriptGetSkillAimDistance() const {
    return m_OperateSkillData.SkillDistanceParam.single();
}

// In degrees, as that mercenary's tribe sees it.
float SkillAction_Summoned::ScriptGetAngelOfAimToSelf(int32_t merId) const {
    const Obj_Mercenary* mercenary = ObjManager::Instance().Find<Obj_Mercenary>(merId);
    const Obj_Tribe* tribe = mercenary ? mercenary->GetOwnerTribeObj() : nullptr;
    // The script cannot tell this 0 from a unit that stands straight ahead.
    if (!tribe)
        return 0;
    MyInt3 toUnit = Unit().Position() - tribe->Position();
    // Height is dropped so that only the direction on the ground counts. A unit exactly to the
    // side gives 90, whether it flies high or lies on the floor, and left and right give the same
    // value.
    toUnit.y = 0;
    return Utils::CalculateHorizontalAbsDegAngle(tribe->Forward(), toUnit).single();
}

// Takes over the aim of the skill that the owner has active, if the owner is itself a summoned
// unit; in other cases the unit's own data stays. Afterwards ScriptIsMerInTargetTribe(),
// ScriptGetSkillAimDistance() and whatever else reads m_OperateSkillData work with the owner's
// target and distance.
void SkillAction_Summoned::ScriptGetOwenrActiveSkillOp() {
    const auto* owner = ObjCast<Obj_Summoned>(Unit().GetOwnerObj());
    const SkillLogic_Summoned* skills = owner ? owner->ObjSkillLogic() : nullptr;
    if (const SkillAction* active = skills ? skills->GetActivateSkillAction() : nullptr)
        m_OperateSkillData = active->GetOperateSkillData();
}

void SkillAction_Summoned::ScriptDisableCollisionWithWall() {
    Unit().DisableCollisionWithWall();
}

void SkillAction_Summoned::ScriptSetRedOutLineMaterial() {
    Unit().SetOutlineMaterial({1, 0, 0, 1});
}

void SkillAction_Summoned::ScriptRecordGameblerPointHitCount(int32_t point) {
    // Number is the sum that CountHits() has built up, and it is not reset here, so a second call
    // sends the same hits again. With no hits nothing is sent.
    if (CombatUtil::IsStatusOpen() && m_nHitCount > 0)
        CCEventDefine::CombatAddGameblerPointHitCount.Dispatch(
            {.Guid = Unit().OwnerTribeGuid(), .Id = point, .Number = m_nHitCount});
}

void SkillAction_Summoned::ActivateObstacle() {
    Unit().EnableCollision();
}

void SkillAction_Summoned::Disappear() {
    Unit().Release();
}

// This is the direct owner, which can be another summoned unit, and not necessarily the tribe that
// OwnerTribe() gives.
void SkillAction_Summoned::OwnerObjDisappear() {
    if (Obj_Character* owner = Unit().GetOwnerObj())
        owner->Release();
}

void SkillAction_Summoned::AddImpactToLiftOwner(int32_t nImpactId) {
    Unit().AddImpactToOwner(nImpactId);
}

void SkillAction_Summoned::StopImpactOnLiftOwner(int32_t nImpactId) {
    Unit().StopImpactOnOwner(nImpactId);
}

void SkillAction_Summoned::OwnerPlayAnim(int32_t nAnimId) {
    Obj_Tribe* tribe = OwnerTribe();
    if (!tribe)
        return;
    tribe->PlayAnimation(nAnimId);
    for (Obj_Mercenary* mercenary : FollowingMercenaries(*tribe))
        mercenary->PlayAnimation(nAnimId);
}

void SkillAction_Summoned::CreateLineEffect(int32_t effectId) {
    if (const Obj_Tribe* tribe = OwnerTribe())
        Unit().PlayEffect(effectId, Unit().ObjID(), static_cast<int32_t>(Unit().GetObjType()), tribe->ObjID(),
                          static_cast<int32_t>(tribe->GetObjType()));
}

void SkillAction_Summoned::OwnerOverCDById(int32_t nskillId) {
    const Obj_Tribe* tribe = OwnerTribe();
    if (SkillLogic_Tribe* skills = tribe ? tribe->ObjSkillLogic() : nullptr)
        skills->StopSkillCD(nskillId);
}

void SkillAction_Summoned::SetObjTickEnable(bool enable) {
    Unit().SetEnableTick(enable);
}

// Percentages come in thousandths: 150 becomes 0.15 with bIsPercent and stays 150 without it. The
// value is added to the tribe's BUFF part, so repeated orders add up, and nothing in this method
// takes it back.
void SkillAction_Summoned::ChangeAttrForOwner(int32_t nAttrId, int32_t nValue, bool bIsPercent) {
    const auto value = static_cast<float>(nValue);
    if (Obj_Tribe* tribe = OwnerTribe())
        tribe->AddAttrValue(static_cast<AttrType>(nAttrId), MyFactor(bIsPercent ? value * 0.001f : value),
                            AttrDataType::BUFF, true);
}

// Goes through all whom ApplyImpact() recorded, whichever impact they got, as the list holds no
// impact ids. For a struck mercenary it holds the owner's tribe, so the impact is stopped there.
void SkillAction_Summoned::StopImpactById(int32_t nImpactId) {
    // A copy, so that the loop is unaffected if stopping an impact leads to changes in the
    // recorded list.
    const Scratch<std::vector<int32_t>> targets(m_AddImpactTargets);
    for (int32_t id : targets)
        if (Obj_Character* target = ObjManager::Instance().Find<Obj_Character>(id))
            target->StopImpactById(nImpactId);
}

void SkillAction_Summoned::OpenOwnCameraShake(int32_t shakeId) {
    if (Obj_Tribe* tribe = OwnerTribe())
        tribe->TryOpenCameraShake(shakeId);
}

void SkillAction_Summoned::OpenCameraShakeByMerId(int32_t shakeId, int32_t merId) {
    const Obj_Mercenary* mercenary = ObjManager::Instance().Find<Obj_Mercenary>(merId);
    if (Obj_Tribe* tribe = mercenary ? mercenary->OwnerPlayer() : nullptr)
        tribe->TryOpenCameraShake(shakeId);
}

void SkillAction_Summoned::OpenCameraShakeWithRange(int32_t shakeId, int32_t range) {
    Scratch<std::vector<Obj_Mercenary*>> mercenaries;
    ObjHelper::GetTargetMerInCircle(Unit().Position(), MyFactor(static_cast<float>(range)), *mercenaries);
    // A tribe is asked once for each of its mercenaries in the circle, so one with four inside
    // gets four calls.
    for (const Obj_Mercenary* mercenary : mercenaries)
        if (Obj_Tribe* tribe = mercenary->OwnerPlayer())
            tribe->TryOpenCameraShake(shakeId);
}

void SkillAction_Summoned::AddApperceRange(int32_t range) {
    Obj_Tribe* tribe = OwnerTribe();
    if (!tribe)
        return;
    // The range is set before the tribe learns the unit's id, so whoever reaches the unit through
    // the tribe finds it in place. A unit without an owner tribe is left as it was.
    Unit().SetApperceiveRange(range);
    tribe->AddApperceiveSummond(Unit().ObjID());
}

void SkillAction_Summoned::SetInGrassMaterial() {
    Unit().SetInGrassMaterial();
}

void SkillAction_Summoned::SetNormalMaterial() {
    Unit().SetNormalMaterial();
}

} // namespace client
