// What a tribe does with its skills and weapons. The rules of the skills themselves lie in SkillLogic_Tribe.
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/memory_logic.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/skill/skill_action.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/skills/skill/skill_tool.h"
#include "config/tables/tab_communication_card.h"
#include "config/tables/tab_skill_tribe_base.h"
#include "config/tables/tab_skill_tribe_stage.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "event/event_define.h"

namespace client {

namespace {

// Carries a tribe's wishes to aim, use and break off skills to m_objSkillLogic, and answers
// questions about its slots, cooldowns, ranges, weapons and social cards. AimSkillTargetStart and
// UseSkill take much the same path: check the skill, end camping where needed, try the action, and
// store a memory command if it does not go through; a later success removes that command. Changes
// of weapon are handed on to m_objTalentLogic. The skill logic may be absent, and queries then
// give a fallback such as nullptr, -1 or zero.
bool IsWeapon(SkillIndex index) {
    return index == SkillIndex::SI_MAIN_WEAPON || index == SkillIndex::SI_SUB_WEAPON;
}

// Share of the cooldown still to run: 1500 of 6000 gives 0.25. A missing slot or a total of 0
// gives 0, which also keeps a zero out of the division.
float CDPercent(const OwnSkillData* data) {
    if (!data || data->CurTotalCDTime() <= 0)
        return 0.0f;
    return static_cast<float>(data->CDTime()) / static_cast<float>(data->CurTotalCDTime());
}

} // namespace

// Lifts both bars at once, the general one and the one that holds back the dodge.
void Obj_Tribe::EnableUseSkill() {
    m_bIsEnableUseSkill = true;
    m_bIsDisableUseSkillExceptAtk = false;
}

// The flag stops new skills through IsUsable, but a skill already running has to be broken off
// separately.
void Obj_Tribe::DisableUseSkill() {
    m_bIsEnableUseSkill = false;
    ForceBreakCurSkill(true, true);
}

void Obj_Tribe::ForceBreakCurSkill(bool isDrop, bool needBreakUI) {
    if (m_objSkillLogic)
        m_objSkillLogic->ForceBreakCurSkill(isDrop, needBreakUI, true);
}

void Obj_Tribe::ResetAllSkill() {
    if (m_objSkillLogic)
        m_objSkillLogic->CleanUpAllSkillAction();
}

void Obj_Tribe::SwitchSkillDir(bool needChange, MyInt3 position) {
    if (m_objSkillLogic)
        m_objSkillLogic->SwitchSkillDir(needChange, position);
}

// Without skill logic there is nothing to break, so the caller is told that it may go on.
bool Obj_Tribe::TryBreakCurPrepareSkill(SkillBreakType nSkillBreakType, int32_t nNextSkillId) {
    return !m_objSkillLogic || m_objSkillLogic->TryBreakPrepareSkill(nSkillBreakType, nNextSkillId);
}

bool Obj_Tribe::TryBreakCurActivateSkill(SkillBreakType nSkillBreakType, int32_t nNextSkillId) {
    return !m_objSkillLogic || m_objSkillLogic->TryBreakActivateSkill(nSkillBreakType, nNextSkillId);
}

OwnSkillData* Obj_Tribe::SkillDataOf(SkillIndex skillIndex) const {
    return m_objSkillLogic ? m_objSkillLogic->GetSkillDataByIndex(skillIndex) : nullptr;
}

// The -1 stands for "no skill" and is what CheckCanActivateSkill tests for.
int32_t Obj_Tribe::SkillIdOf(SkillIndex skillIndex) const {
    return m_objSkillLogic ? m_objSkillLogic->GetSkillIdByIndex(skillIndex) : -1;
}

bool Obj_Tribe::CheckCanActivateSkill(SkillIndex nSkillIndex, bool isNeedCheckPrepare) const {
    const int32_t skillId = SkillIdOf(nSkillIndex);
    // The test for -1 comes first because it also covers a missing skill logic, which SkillIdOf
    // reports in the same way. The pointer is used right after it.
    return skillId != -1 && m_objSkillLogic->CheckCanUseSkill(skillId, isNeedCheckPrepare);
}

// Returns true just when the skill has gone into its prepare phase. A refusal by the first check
// is final, while a later one may be remembered and tried again.
bool Obj_Tribe::AimSkillTargetStart(SkillIndex skillIndex, MyInt3 skillDir) {
    if (!CombatUtil::IsCanOperate() || !CheckCanActivateSkill(skillIndex, false))
        return false;
    // Aiming a dodge leaves the campsite alone, so the tribe may still be camping at the next
    // test. The aim is then remembered instead of started.
    if (skillIndex != SkillIndex::SI_DODGE)
        EndCampsite(true, false);
    if (!IsOnCampsite()) {
        // While skills are disabled the aim is cancelled, yet control still runs on to the memory
        // command below.
        if (!m_bIsEnableUseSkill) {
            m_objSkillLogic->CancelSkill(skillIndex);
        } else if (m_objSkillLogic->PrepareSkill(skillIndex, skillDir)) {
            RemoveMemoryCmd(MemoryCmdType::MCT_SKILL_AIM);
            return true;
        }
    }
    // A skill that is already prepared or active is not remembered, or the same aim would be
    // queued behind itself.
    if (!IsUnderWay(SkillIdOf(skillIndex)))
        AddMemoryCmd(MemoryCmdType::MCT_SKILL_AIM, skillDir, skillIndex);
    return false;
}

// Reads m_objSkillLogic without a check. AimSkillTargetStart calls it after CheckCanActivateSkill
// has passed, which needs the logic to be there.
bool Obj_Tribe::IsUnderWay(int32_t skillId) const {
    const SkillAction* prepared = m_objSkillLogic->GetPrepareSkillAction();
    const SkillAction* active = m_objSkillLogic->GetActivateSkillAction();
    return (prepared && prepared->SkillId() == skillId) || (active && active->SkillId() == skillId);
}

void Obj_Tribe::AimSkillTargetCancel(SkillIndex skillIndex, MyInt3 /*skillDir*/) {
    // MAX is no real slot, so it is turned away before the skill logic sees it.
    if (CombatUtil::IsCanOperate() && skillIndex != SkillIndex::MAX && m_objSkillLogic)
        m_objSkillLogic->CancelSkill(skillIndex);
}

bool Obj_Tribe::UseSkill(SkillIndex skillIndex, MyInt3 skillDir) {
    // The second argument asks for the prepare check too, and it is set for the two weapon slots
    // alone.
    if (!CombatUtil::IsCanOperate() || !CheckCanActivateSkill(skillIndex, IsWeapon(skillIndex)))
        return false;
    // A social skill can be used in the camp without ending it. Other skills ask to end it before
    // IsUsable looks at the campsite.
    if (skillIndex != SkillIndex::SI_SOCIAL)
        EndCampsite(true, false);
    // IsUsable stands first so that the skill logic is not asked to start a barred skill. Either
    // refusal leaves a memory command behind.
    if (!IsUsable(skillIndex) || !m_objSkillLogic->UseSkill(skillIndex, skillDir)) {
        AddMemoryCmd(MemoryCmdType::MCT_SKILL_USE, skillDir, skillIndex);
        return false;
    }
    RemoveMemoryCmd(MemoryCmdType::MCT_SKILL_USE);
    ReportSkillUse(skillIndex);
    return true;
}

bool Obj_Tribe::IsUsable(SkillIndex skillIndex) const {
    if (!m_bIsEnableUseSkill)
        return false;
    const bool isDodge = skillIndex == SkillIndex::SI_DODGE;
    // If the tribe is still camping, just the dodge and the weapons are refused; taunt and social
    // skills pass.
    const bool isBusyCamping = IsOnCampsite() && (isDodge || IsWeapon(skillIndex));
    // m_bIsDisableUseSkillExceptAtk is tested for the dodge alone, so a taunt or social skill is
    // not held back by it.
    return !isBusyCamping && !(isDodge && m_bIsDisableUseSkillExceptAtk);
}

// Runs after a use has succeeded. Social and weapon reports need the slot's data for a card id,
// and a weapon also needs a skill id above 0; otherwise nothing is sent.
void Obj_Tribe::ReportSkillUse(SkillIndex skillIndex) {
    const OwnSkillData* data = SkillDataOf(skillIndex);
    if (skillIndex == SkillIndex::SI_DODGE)
        CCEventDefine::CombatAddDodgeCount.Dispatch(m_Guid);
    else if (skillIndex == SkillIndex::SI_TAUNT)
        CCEventDefine::CombatAddTauntSkillCount.Dispatch(m_Guid);
    else if (skillIndex == SkillIndex::SI_SOCIAL && data)
        CCEventDefine::CombatAddSocialSkillCount.Dispatch(
            {.Guid = m_Guid, .Id = data->CommunicationCardId(), .Number = 1});
    else if (IsWeapon(skillIndex) && data && data->SkillId() > 0)
        CCEventDefine::CombatAddUsedWeaponData.Dispatch(m_Guid, data->TalentCardId());
}

void Obj_Tribe::UseSocialSkill(int32_t nSkillId, int32_t communicationCardId) {
    if (!CanUseSocialSkill()) // too soon, it would only break off what he says or aims
        return;
    // The slot must be filled first, because UseSkill looks the skill up by its index and not by
    // nSkillId.
    m_objSkillLogic->InitSkillDataByCommunicationSkillId(SkillIndex::SI_SOCIAL, nSkillId,
                                                         communicationCardId);
    UseSkill(SkillIndex::SI_SOCIAL, m_Position);
}

void Obj_Tribe::UseTauntSkill() {
    if (m_objSkillLogic)
        UseSkill(SkillIndex::SI_TAUNT, m_Position);
}

// An empty social slot counts as ready, since UseSocialSkill fills it just before use. The taunt
// has no such step, so CanUseTauntSkill demands data and a skill id.
bool Obj_Tribe::CanUseSocialSkill() const {
    const OwnSkillData* data = SkillDataOf(SkillIndex::SI_SOCIAL);
    return m_objSkillLogic && (!data || data->CDTime() < 1);
}

bool Obj_Tribe::CanUseTauntSkill() const {
    const OwnSkillData* data = SkillDataOf(SkillIndex::SI_TAUNT);
    return data && data->SkillId() != -1 && data->CDTime() < 1;
}

float Obj_Tribe::GetSocialCDPercent() const {
    return CDPercent(SkillDataOf(SkillIndex::SI_SOCIAL));
}

float Obj_Tribe::GetTauntCDPercent() const {
    return CDPercent(SkillDataOf(SkillIndex::SI_TAUNT));
}

// A slot without data is not on cooldown, which does not mean that it holds a usable skill.
bool Obj_Tribe::CheckIsOnSkillCD(SkillIndex skillIndex) const {
    const OwnSkillData* data = SkillDataOf(skillIndex);
    return data && data->CDTime() > 0;
}

bool Obj_Tribe::IsOnTauntSkill() const {
    return m_objSkillLogic && m_objSkillLogic->IsOnTauntIndex();
}

bool Obj_Tribe::IsOnWeaponIndex() const {
    // Goes by the type of the action now in use, not by the slot it came from.
    const SkillAction* action = m_objSkillLogic ? m_objSkillLogic->GetCurUseSkillAction() : nullptr;
    return action && action->IsSkillAttackType();
}

// Translates the slot types that stand for skills. The other types give nullptr, the same answer
// as a skill slot without data.
OwnSkillData* Obj_Tribe::GetSkillDataBySlotType(SummonSlotType slotType) const {
    switch (slotType) {
    case SummonSlotType::SKILL_MAIN_WEAPON:
        return SkillDataOf(SkillIndex::SI_MAIN_WEAPON);
    case SummonSlotType::SKILL_SUB_WEAPON:
        return SkillDataOf(SkillIndex::SI_SUB_WEAPON);
    case SummonSlotType::SKILL_DODGE:
        return SkillDataOf(SkillIndex::SI_DODGE);
    case SummonSlotType::SKILL_SOCIAL:
        return SkillDataOf(SkillIndex::SI_SOCIAL);
    case SummonSlotType::SKILL_TAUNT:
        return SkillDataOf(SkillIndex::SI_TAUNT);
    default:
        return nullptr;
    }
}

// Without skill logic the filling counts as complete.
MyFactor Obj_Tribe::GetSkillTotalFillingProgressByIndex(SkillIndex skillIndex) const {
    return m_objSkillLogic ? m_objSkillLogic->GetSkillTotalFillingProgressByIndex(skillIndex) : MyFactor::one;
}

// The row depends on the stage the skill is in now, so ranges taken from it can change while the
// skill runs. Without skill logic stage zero is used.
const Tab_SkillTribeStage* Obj_Tribe::GetCurSkillStageById(int32_t skillId) const {
    const SkillStage stage =
        m_objSkillLogic ? m_objSkillLogic->GetSkillStageById(skillId) : SkillStage::STAGE_ZERO;
    return SkillTool::GetStage(skillId, static_cast<int32_t>(stage));
}

int32_t Obj_Tribe::GetSkillAutoSelectTargetObjId(SkillIndex skillIndex) const {
    return m_objSkillLogic ? SkillTool::GetSkillAutoSelectTargetObjId(*this, SkillIdOf(skillIndex)) : -1;
}

MyFactor Obj_Tribe::GetSkillAutoNormalAimRange(SkillIndex skillIndex) const {
    return m_objSkillLogic
               ? SkillTool::GetNormalAutoLockTargetAimDistance(GetCurSkillStageById(SkillIdOf(skillIndex)))
               : MyFactor::zero;
}

// Row 0 of the skill's base table decides. Without skill logic the answer is true.
bool Obj_Tribe::IsSkillAimForward(SkillIndex skillIndex) const {
    return !m_objSkillLogic ||
           SkillTool::IsSkillAimForward(TableManager::GetSkillTribeBaseByID(SkillIdOf(skillIndex), 0));
}

// Without skill logic the three reference parameters keep the caller's values, so read them after
// true.
bool Obj_Tribe::CheckCanSkillCoverPos(SkillIndex skillIndex, MyInt3 targetPos, MyFactor& minDistance,
                                      MyFactor& maxDistance, MyFactor& distance) const {
    return m_objSkillLogic &&
           SkillTool::CheckCanSkillCoverPos(GetCurSkillStageById(SkillIdOf(skillIndex)), m_Position,
                                            targetPos, minDistance, maxDistance, distance);
}

// Takes the skill from the running action instead of a slot: the prepared one while aiming, else
// the active one. No action, or one that is not an attack, gives false.
bool Obj_Tribe::CheckCanSkillCoverPos(bool isAimStatus, MyInt3 targetPos, MyFactor& minDistance,
                                      MyFactor& maxDistance, MyFactor& distance) const {
    if (!m_objSkillLogic)
        return false;
    const SkillAction* action =
        isAimStatus ? m_objSkillLogic->GetPrepareSkillAction() : m_objSkillLogic->GetActivateSkillAction();
    return action && action->IsSkillAttackType() &&
           SkillTool::CheckCanSkillCoverPos(SkillTool::GetStage(action->SkillId(), action->GetSkillStage()),
                                            m_Position, targetPos, minDistance, maxDistance, distance);
}

// TalentCard passes the skill of the card's level when it becomes active, and -1 when it is taken
// off.
void Obj_Tribe::UpdateSkillDataBySkillId(SkillIndex skillIndex, int32_t skillId, int32_t talentCardId) {
    if (m_objSkillLogic)
        m_objSkillLogic->InitSkillDataBySkillId(skillIndex, skillId, talentCardId);
}

void Obj_Tribe::UpdateTalentInfo(const OrderedMap<int32_t, int32_t>& talentInfo) {
    if (m_objTalentLogic)
        m_objTalentLogic->InitUserTalentData(talentInfo);
}

// Takes the id of an item row, from which the talent logic reads card and level.
void Obj_Tribe::PickWeapon(int32_t weaponBaseAttrId) {
    if (m_objTalentLogic)
        m_objTalentLogic->EquipTalentCardDataByWeapon(weaponBaseAttrId);
}

// Gives the item id of a drawn weapon, or -1 for none. The card itself stays in its slot.
int32_t Obj_Tribe::DropRandomWeapon() {
    return m_objTalentLogic ? m_objTalentLogic->UnEquipRandomTalentCardData() : -1;
}

Obj_Summoned* Obj_Tribe::GetLiftSummoned(SummonSlotType slotType) {
    for (Obj_Summoned* summoned : GetSummonedObjList(slotType))
        if (summoned->IsSceneThrowObj())
            return summoned;
    return nullptr;
}

int32_t Obj_Tribe::GetWeaponRemainCount(SummonSlotType slotType) {
    const std::vector<Obj_Summoned*>& summoned = GetSummonedObjList(slotType);
    // The first object in the list speaks for the whole slot.
    return summoned.empty() ? 0 : summoned.front()->GetWeaponRemainCount();
}

void Obj_Tribe::UpdateSocialInfo(const OrderedMap<int32_t, int32_t>& cards) {
    for (const auto& [index, cardId] : cards) {
        const Tab_CommunicationCard* card = TableManager::GetCommunicationCardByID(cardId, 0);
        // An unknown card is skipped, so its index keeps whatever it held before.
        if (!card)
            continue;
        if (m_CommunicationCardDict.Contains(index))
            LogUtil::WarningLog("communication index {0} already has item", index);
        // With an index already taken the later card wins, after the warning. Indexes that `cards`
        // does not name are kept, as nothing is cleared here.
        m_CommunicationCardDict[index] = card;
    }
}

const Tab_CommunicationCard* Obj_Tribe::GetCommunicationCardByIndex(int32_t nIndex) const {
    // Find gives a pointer to the stored pointer, hence the second star; null means that the index
    // is absent.
    const Tab_CommunicationCard* const* card = m_CommunicationCardDict.Find(nIndex);
    return card ? *card : nullptr;
}

int32_t Obj_Tribe::GetSocialSkillIdByIndex(int32_t nIndex) const {
    const Tab_CommunicationCard* card = GetCommunicationCardByIndex(nIndex);
    return card ? card->SkillID : -1;
}

} // namespace client
