// What skills of several kinds can do: applying impacts, showing their sender, and using its summoned
// objects.
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/scratch.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/skill/skill_action.h"
#include "battle/skills/skill/skill_logic_summoned.h"
#include "battle/skills/skill/skill_tool.h"
#include "battle/world/obj_helper.h"
#include "battle/world/path_finding_helper.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_sum_base_attr.h"
#include "core/math/seed_random.h"
#include "core/singleton.h"
#include "event/event_define.h"

namespace client {

// For the statistics.
void SkillAction::CountHits(int32_t count) {
    // The sum is kept even when the sender has no owner tribe, as only the event needs one.
    // SkillAction_Summoned::ScriptRecordGameblerPointHitCount() reads it later.
    m_nHitCount += count;
    if (const Obj_Tribe* tribe = m_SenderObj->GetOwnerTribeObj())
        CCEventDefine::CombatAddHitNumOfTalentCard.Dispatch(
            {.Guid = tribe->Guid(), .Id = m_nTalentCardId, .Number = count});
}

// The action may no longer be valid once the target has received the impact, so its members are
// touched only after IsValid(), and callers must ask again too. Each target is recorded once,
// however often it is hit: two impacts on object 7 leave a single 7 in the list that
// SkillAction_Summoned::StopImpactById() goes through.
void SkillAction::ApplyImpact(Obj_Character& target, const ImpactInfo& info) {
    target.ReceiveImpact(info, true);
    if (IsValid() && std::find(m_AddImpactTargets.begin(), m_AddImpactTargets.end(), target.ObjID()) ==
                         m_AddImpactTargets.end())
        m_AddImpactTargets.push_back(target.ObjID());
}

// Hits one object that the caller names by id. A mercenary passes the impact on to its owner's
// tribe, while other characters take it themselves. Only a tribe gets as far as the mercenary list
// and the hit count.
void SkillAction::AddImpactWithoutCalculateTarget(int32_t nImpactId, int32_t nObjID, bool bIsAll,
                                                  int32_t /*stage*/) {
    ImpactInfo info = ImpactInfo::Create(nImpactId, m_SenderObj, m_SkillId, m_nTalentCardId, 0, true);
    Obj_Character* target = ObjManager::Instance().Find<Obj_Character>(nObjID);
    if (!target)
        return;
    if (ObjCast<Obj_Npc>(target))
        info.NpcIdList().push_back(nObjID);
    // From here on target may be the tribe, but nObjID still holds the mercenary's id, which the
    // list further down needs to name the one that was struck.
    if (auto* mercenary = ObjCast<Obj_Mercenary>(target)) {
        target = mercenary->OwnerPlayer();
        if (!target) {
            // Without an owner there is nobody to carry the impact, so none is applied and no hit
            // is counted.
            SkillTool::TryKillMerOutTeam(*mercenary, *m_SenderObj);
            return;
        }
    }
    ApplyImpact(*target, info);
    // The impact may have ended this action or killed the tribe, so both are asked about before
    // either is used again.
    auto* tribe = ObjCast<Obj_Tribe>(target);
    if (!IsValid() || !tribe || !tribe->IsValid() || tribe->IsDie())
        return;

    // The impact that runs by now sees them too.
    if (bIsAll)
        tribe->GetValidCalTargetMercenaryIdList(info.MercenryIdList());
    else
        info.MercenryIdList().push_back(nObjID);
    // As long as the flag stays set, hits on further objects are not counted here: when three
    // mercenaries are struck one after another, only the first adds 1. The impacts of the other
    // two have already been applied by then.
    if (m_bIsRecordHitCount)
        return;
    m_bIsRecordHitCount = true;
    CountHits(1);
    const Obj_Tribe* owner = m_SenderObj->GetOwnerTribeObj();
    if (!owner || !owner->ObjImpactLogic() || !tribe->ObjImpactLogic())
        return;
    tribe->ObjImpactLogic()->OnImpactHitedByEnemy(1);
    if (ImpactLogic* impacts = owner->ObjImpactLogic())
        impacts->OnImpactHitEnemy(1);
    // The logic is fetched again before each call, so that a pointer from before the previous
    // notification is not relied on.
    if (ImpactLogic* impacts = owner->ObjImpactLogic())
        impacts->OnImpactHitEachEnemy(tribe->ObjID());
}

// Finds the targets itself, then gives each an impact that carries the mercenaries and NPCs found
// with it. It reads m_bIsRecordHitCount but does not set it, so while the flag is down each call
// counts its own hits.
void SkillAction::AddImapctWithCalculateTarget(int32_t nImapactId, bool /*bIsCalBigRange*/, int32_t /*stage*/,
                                               int32_t targetObjType) {
    CalculateTargets(targetObjType);
    // The loop walks a copy, because an impact can set off work that fills m_SkillCalTargetDic
    // anew while the loop is still running.
    const Scratch<SkillTargetDic> targets(m_SkillCalTargetDic);
    for (const SkillTargetData& hit : targets) {
        // If the action ends midway, the remaining targets get nothing and the count after the
        // loop is dropped as well.
        if (!IsValid())
            return;
        Obj_Character* target = ObjManager::Instance().Find<Obj_Character>(hit.CharacterId);
        const Obj_Tribe* owner = m_SenderObj->GetOwnerTribeObj();
        // Both sides hear of the hit before the impact arrives. What they do in response may
        // change the target or this action, which is why the checks come after this block and not
        // before it.
        if (!m_bIsRecordHitCount && ObjCast<Obj_Tribe>(target) && target->ObjImpactLogic()) {
            target->ObjImpactLogic()->OnImpactHitedByEnemy(1);
            if (ImpactLogic* impacts = owner ? owner->ObjImpactLogic() : nullptr)
                impacts->OnImpactHitEachEnemy(hit.CharacterId);
        }
        // The continue also serves when the action itself has ended: the next round then returns
        // at its top, and after the last round the check below the loop does.
        if (!IsValid() || !target || !target->IsValid() || target->IsDie())
            continue;
        ImpactInfo info = ImpactInfo::Create(nImapactId, m_SenderObj, m_SkillId, m_nTalentCardId, 0, true);
        info.MercenryIdList() = hit.MerObjIDList;
        info.NpcIdList() = hit.NpcObjIDList;
        ApplyImpact(*target, info);
    }
    // targetObjType is a set of bits, so this test passes whenever TARGET_TRIBE is among the kinds
    // asked for, even together with others.
    if (!IsValid() || m_bIsRecordHitCount || !(targetObjType & SkillTool::TARGET_TRIBE) || targets->IsEmpty())
        return;
    // This is the number of entries found, not of impacts applied: 3 entries with a dead target
    // among them still count as 3.
    const auto count = static_cast<int32_t>(targets->Size());
    CountHits(count);
    const Obj_Tribe* owner = m_SenderObj->GetOwnerTribeObj();
    if (ImpactLogic* impacts = owner ? owner->ObjImpactLogic() : nullptr)
        impacts->OnImpactHitEnemy(count);
}

// Leaves its result in m_SkillCalTargetDic, where LaunchSummonedObjs() picks it up without
// computing it again. The force type and the two maximum counts must be set before;
// SkillAction_Summoned::Init() takes them from its table row.
void SkillAction::CalculateTargets(int32_t targetObjType) {
    SkillTool::CalculateTarget(targetObjType, m_OperateSkillData, *m_SenderObj, m_TargetForceType,
                               m_MaxCalcTribeCount, m_MaxCalcMerCount, m_SkillCalTargetDic);
}

// Goes past ApplyImpact(), so this alone does not put the sender into m_AddImpactTargets, and
// StopImpactById() of a summoned skill will not find it there.
void SkillAction::AddImpactToSelf(int32_t nImpactId) {
    m_SenderObj->ReceiveImpact(
        ImpactInfo::Create(nImpactId, m_SenderObj, m_SkillId, m_nTalentCardId, 0, true), true);
}

void SkillAction::SetBaseAnimIdGroup(int32_t nStandAnimId, int32_t nRunAnimId) {
    m_SenderObj->SetBaseAnimIDGroup(nStandAnimId, nRunAnimId);
}

void SkillAction::SkillControlAnim(bool isControl) {
    m_SenderObj->SetAnimSkillCtrl(isControl);
}

void SkillAction::PlayAnim(int32_t nAnimId) {
    m_SenderObj->PlayAnimation(nAnimId);
}

void SkillAction::StopAnim() {
    m_SenderObj->ResetMoveAnim();
}

void SkillAction::PlayEffect(int32_t nEffectId) {
    m_SenderObj->PlayEffect(nEffectId);
}

void SkillAction::StopEffect(int32_t nEffectId) {
    m_SenderObj->StopEffect(nEffectId, true);
}

void SkillAction::PlaySound(int32_t nSoundId) {
    m_SenderObj->PlaySound(nSoundId, true);
}

void SkillAction::StopSound(int32_t nSoundId) {
    m_SenderObj->StopSound(nSoundId);
}

void SkillAction::ChangeModel(int32_t nObjModelID) {
    m_SenderObj->ReloadObjModel(nObjModelID);
}

void SkillAction::FaceToSkillDir() {
    m_SenderObj->FaceToDir(m_OperateSkillData.SkillDir, false);
}

// The new spot is brought back to the ground, whose height can differ from that under the old one.
void SkillAction::SetOffsetPosByForward(MyFactor fDistance) {
    m_SenderObj->SetPosition(
        PathFindingHelper::GetGroundPosition(m_SenderObj->Position() + m_SenderObj->Forward() * fDistance));
}

// Unlike SetOffsetPosByForward(), this does not go back to the ground, and it starts from the
// current position. Calls therefore add up: two calls with a height of 1 raise the sender by 2.
void SkillAction::SetOffsetHeight(MyFactor fHeight) {
    m_SenderObj->SetPosition(m_SenderObj->Position() + MyInt3::up * fHeight);
}

void SkillAction::StopMoveTrail() {
    m_SenderObj->StopMoveTrail();
}

// Pairs with DisableSkillMove(). Both name TYPE_SKILL, so the hold that a skill puts on movement
// is lifted under the same type.
void SkillAction::EnableSkillMove() {
    m_SenderObj->EnableMove(MoveCtrlType::TYPE_SKILL);
}

void SkillAction::DisableSkillMove() {
    m_SenderObj->DisableMove(MoveCtrlType::TYPE_SKILL);
}

// Reaches only the units in the slot m_nSumSlotType. The list is walked without a copy here,
// unlike in PrepareSummonedObjs(), so the call on each unit must not add or remove summoned units.
void SkillAction::SkillControlSumObjAnim(bool isControl) {
    for (Obj_Summoned* summoned : m_SenderObj->GetSummonedObjList(m_nSumSlotType))
        summoned->SetAnimSkillCtrl(isControl);
}

void SkillAction::PlaySumObjAnimation(int32_t animId) {
    for (Obj_Summoned* summoned : m_SenderObj->GetSummonedObjList(m_nSumSlotType))
        summoned->PlayAnimation(animId);
}

// Hands this action's current stage on to its units. The copy keeps the loop sound if a unit's own
// skill changes the sender's list while it prepares.
void SkillAction::PrepareSummonedObjs() {
    const Scratch<std::vector<Obj_Summoned*>> list(m_SenderObj->GetSummonedObjList(m_nSumSlotType));
    for (Obj_Summoned* summoned : list)
        if (SkillLogic_Summoned* skills = summoned->ObjSkillLogic())
            skills->PrepareSkill(m_CurSkillStage);
}

// Works in passes over one list: all units are set out in the skill's direction, spent ones may
// then leave their owner, and at last each unit uses its own skill with data derived from this
// action's.
void SkillAction::LaunchSummonedObjs(bool isUseCounted, bool bCalculateRandomPosInCircle,
                                     bool bCalculateTargetId, bool bChangeSkillDir) {
    // Copied before RemoveSummonedObj() runs, which is what keeps a unit in the loop below after
    // it has left its owner's list.
    const Scratch<std::vector<Obj_Summoned*>> list(m_SenderObj->GetSummonedObjList(m_nSumSlotType));
    for (Obj_Summoned* summoned : list)
        summoned->SetOut(m_OperateSkillData.SkillDir);
    // One that has no uses left leaves its owner, but is launched all the same.
    if (isUseCounted)
        m_SenderObj->RemoveSummonedObj(false, UnsummonType::UT_SKILL_ACTIVATE, m_nSumSlotType, false);
    // Copied as well, since a unit's skill can lead back to this action and have the targets
    // computed again.
    const Scratch<SkillTargetDic> targets(m_SkillCalTargetDic);
    for (size_t i = 0; i < list->size() && IsValid(); ++i) {
        Obj_Summoned& summoned = *(*list)[i];
        // A unit launched earlier in the loop may have ended this one, and without a table row
        // there is no SkillID to use.
        if (!summoned.IsValid() || !summoned.Row())
            continue;
        OperateSkillData data = SkillTool::CreateOperateSkillData(
            summoned, m_OperateSkillData, m_SenderObj->Position(), summoned.Row()->SkillID,
            summoned.Position(), bCalculateRandomPosInCircle, bChangeSkillDir);
        if (data.SkillDir == MyInt3::zero) // its owner stands right on whom he aims at
            data.SkillDir = summoned.Forward();
        // Units and targets are matched by position. With 3 units and 2 targets, units 0 and 1 get
        // the ids of the targets, and unit 2 keeps the TargetId that its data was created with. A
        // skipped unit still uses up its index, so its target does not pass to the next one.
        if (bCalculateTargetId && i < targets->Size())
            data.TargetId = targets->Entries()[i].CharacterId;
        summoned.UseSkill(data);
    }
}

void SkillAction::CreateMixCoin(int32_t nCount, int32_t nSmallId, int32_t nMiddleId, int32_t nBigId,
                                int32_t nSmallValue, int32_t nMiddleValue, int32_t nBigValue) {
    CombatUtil::CreateMixCoin(*m_SenderObj, nCount,
                              {nSmallId, nMiddleId, nBigId, nSmallValue, nMiddleValue, nBigValue},
                              m_nSumSlotType);
}

// Scatters the units in a ring around the sender, each with its own distance and angle. The
// distance is drawn, not the area, so even draws crowd the inner part: between 2 and 4, about half
// the units land within 3, though that part has only 5/12 of the ring's area.
void SkillAction::CreateSummonedObjsInRange(int32_t nSummonBaseAttrId, int32_t nCount, MyFactor fMinRange,
                                            MyFactor fMaxRange, int32_t ownerObjId) {
    // The generator is shared, so another number or order of draws here shifts what later users of
    // it get.
    SeedRandom& random = *Singleton<SeedRandom>::GetInstance();
    for (int32_t i = 0; i < nCount && IsValid(); ++i) {
        const MyFactor distance = random.Range(fMinRange, fMaxRange);
        const MyFactor angle = random.Range(MyFactor::zero, MyFactor::one * 360);
        // The angle counts from where the sender faces: at 180 degrees and distance 3, the spot
        // lies 3 behind it.
        const MyInt3 position =
            m_SenderObj->Position() + m_SenderObj->Forward().RotateY(angle, true) * distance;
        // The unit belongs to ownerObjId, which need not be the sender, although the place is
        // reckoned from the sender.
        CombatUtil::CreateSummonedOnPosition(nSummonBaseAttrId, {.ObjId = ownerObjId},
                                             ObjPlace::OnGround(position), m_nSumSlotType);
    }
}

// Compares the sender's team, force and owner with those of the main player. Without a main player
// the answer is false for any type.
bool SkillAction::IsMainPlayerOfType(TargetType type) const {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    return player && ObjHelper::IsTargetType(m_SenderObj->GetTeamType(), m_SenderObj->GetForceType(),
                                             m_SenderObj->OwnerTribeGuid(), player->GetTeamType(),
                                             player->GetForceType(), player->Guid(), type);
}

bool SkillAction::ScriptCheckIsFriendWithMainPlayer() const {
    return IsMainPlayerOfType(TargetType::FRIEND);
}

bool SkillAction::ScriptCheckIsOwn() const {
    return IsMainPlayerOfType(TargetType::OWN);
}

int32_t SkillAction::ScriptGetOwnTribeId() const {
    const Obj_Tribe* tribe = m_SenderObj->GetOwnerTribeObj();
    // 0 tells the script that the sender has no owner tribe.
    return tribe ? tribe->GetBaseAttr().m_nBaseAttrID : 0;
}

int32_t SkillAction::ScriptGetTribeAttr(int32_t id) const {
    return AttrOf(m_SenderObj->GetOwnerTribeObj(), id).Value();
}

float SkillAction::ScriptGetFloatTribeAttr(int32_t id) const {
    return AttrOf(m_SenderObj->GetOwnerTribeObj(), id).FactorValue().single();
}

bool SkillAction::ScriptIsTribePercenteAttr(int32_t id) const {
    return AttrOf(m_SenderObj->GetOwnerTribeObj(), id).IsPercent();
}

// A missing tribe gives a default AttrValue, so the script getters here and in
// SkillAction_Summoned need no null check of their own. The id must be the number of an AttrType,
// as it is cast without conversion.
AttrValue SkillAction::AttrOf(const Obj_Tribe* tribe, int32_t id) {
    return tribe ? tribe->GetAttrValue(static_cast<AttrType>(id), AttrDataType::TOTAL) : AttrValue();
}

} // namespace client
