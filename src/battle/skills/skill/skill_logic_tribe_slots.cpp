// A tribe's skill slots: which skills they hold, cooldowns, charges and filling.
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/skill/skill_action_tribe.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "core/log_util.h"

#include <algorithm>

namespace client {

// Logs an error on each call while the list is empty, so every lookup made too early leaves its
// own line in the log.
bool SkillLogic_Tribe::HasSlots() const {
    if (m_SkillDataArr.empty())
        LogUtil::ErrorLog("tribe {0} skill data list is null or empty!", Tribe().ObjID());
    return !m_SkillDataArr.empty();
}

// The const_cast lets const callers receive a slot they can write to. An index outside the list is
// logged and gives null, so callers test the pointer and not the index.
OwnSkillData* SkillLogic_Tribe::GetSkillDataByIndex(SkillIndex skillIndex) const {
    const auto index = static_cast<int32_t>(skillIndex);
    if (!HasSlots())
        return nullptr;
    if (index < 0)
        LogUtil::ErrorLog("tribe {0} get own skill data index {1} is less than 0", Tribe().ObjID(), index);
    else if (index >= GetSkillDataLength())
        LogUtil::ErrorLog("tribe {0} get own skill data index {1} is out of length {2}", Tribe().ObjID(),
                          index, GetSkillDataLength());
    else
        return const_cast<OwnSkillData*>(&m_SkillDataArr[static_cast<size_t>(index)]);
    return nullptr;
}

// Gives the first slot with this skill if several hold it. An id that no slot holds gives null
// without a log line, unlike a bad index.
OwnSkillData* SkillLogic_Tribe::GetSkillDataById(int32_t nSkillId) const {
    if (!HasSlots())
        return nullptr;
    const auto found = std::find_if(m_SkillDataArr.begin(), m_SkillDataArr.end(),
                                    [=](const OwnSkillData& data) { return data.SkillId() == nSkillId; });
    return found == m_SkillDataArr.end() ? nullptr : const_cast<OwnSkillData*>(&*found);
}

int32_t SkillLogic_Tribe::GetSkillIdByIndex(SkillIndex skillIndex) const {
    const OwnSkillData* data = GetSkillDataByIndex(skillIndex);
    return data ? data->SkillId() : -1;
}

SkillStage SkillLogic_Tribe::GetSkillStageById(int32_t nSkillId) const {
    const OwnSkillData* data = GetSkillDataById(nSkillId);
    return data ? data->CurSkillStage() : SkillStage::STAGE_ZERO;
}

// One without stages to fill is as full as it gets.
MyFactor SkillLogic_Tribe::GetSkillTotalFillingProgressByIndex(SkillIndex skillIndex) const {
    const OwnSkillData* data = GetSkillDataByIndex(skillIndex);
    if (!data)
        return MyFactor::zero;
    // The test for a maximum above 0 also keeps the division from having a zero divisor. Stage
    // number 1 with a maximum of 3 gives 1/3.
    const int32_t last = data->GetCanFillingMaxStage();
    return last > 0 ? MyFactor(static_cast<int32_t>(data->CurSkillStage()), last) : MyFactor::one;
}

int32_t SkillLogic_Tribe::GetMaxFillingStageByIndex(SkillIndex skillIndex) const {
    const OwnSkillData* data = GetSkillDataByIndex(skillIndex);
    return data ? data->GetCanFillingMaxStage() : 0;
}

MyFactor SkillLogic_Tribe::GetSkillCurStageFillingProgressByIndex(SkillIndex skillIndex) const {
    const OwnSkillData* data = GetSkillDataByIndex(skillIndex);
    return data ? data->GetCurSkillFillingProgress() : MyFactor::one;
}

// Works out the slot's index from its address, so skillData must be an element of m_SkillDataArr
// and never a copy. The third element, for instance, gives index 2.
void SkillLogic_Tribe::UpdateSlot(OwnSkillData& skillData) {
    UpdateSkillShowData(static_cast<SkillIndex>(&skillData - m_SkillDataArr.data()), skillData);
}

void SkillLogic_Tribe::UpdateAllSkillShowData() {
    for (OwnSkillData& data : m_SkillDataArr)
        UpdateSlot(data);
}

// What runs in a slot goes on for a new dodge, social or taunt skill; a new weapon starts afresh.
void SkillLogic_Tribe::InitSkillDataBySkillId(SkillIndex skillIndex, int32_t skillId, int32_t talentCardId) {
    // A skill id of -1 leaves the slot as it is; it doesn't empty it.
    OwnSkillData* data = skillId == -1 ? nullptr : GetSkillDataByIndex(skillIndex);
    if (!data)
        return;
    // Must be read before InitWithSkillId gives the slot its new id, since the old action can only
    // be found by the old id.
    const int32_t lastSkillId = data->SkillId();
    const bool isWeapon = skillIndex == SkillIndex::SI_MAIN_WEAPON || skillIndex == SkillIndex::SI_SUB_WEAPON;
    if (!data->InitWithSkillId(skillId, talentCardId, isWeapon))
        return;
    UpdateSkillActionByIndex(skillIndex, skillId, lastSkillId);
    UpdateSlot(*data);
}

void SkillLogic_Tribe::InitSkillDataByCommunicationSkillId(SkillIndex skillIndex, int32_t skillId,
                                                           int32_t communicationCardId) {
    // Passes -1 as the talent card. The communication card below is set even when the skill id is
    // -1 or the slot refuses the skill, because the slot is looked up afresh.
    InitSkillDataBySkillId(skillIndex, skillId, -1);
    if (OwnSkillData* data = GetSkillDataByIndex(skillIndex))
        data->SetCommunicationCardId(communicationCardId);
}

void SkillLogic_Tribe::UpdateSkillActionByIndex(SkillIndex skillIndex, int32_t newSkillId,
                                                int32_t lastSkillId) {
    // The same skill keeps its existing action, so setting a slot up again doesn't throw away an
    // action that may be running. If the action is missing, it is added even though the id hasn't
    // changed.
    if (newSkillId == lastSkillId && GetSkillActionById(lastSkillId))
        return;
    RemoveSkillActionById(lastSkillId);
    AddSkillAction<SkillAction_Tribe>(skillIndex, newSkillId);
}

MyFactor SkillLogic_Tribe::GetTribeFactor(AttrType attr) const {
    return Tribe().GetAttrValue(attr, AttrDataType::TOTAL).FactorValue();
}

// Counts in plain milliseconds, with no speed attribute applied, and doesn't call UpdateSlot as
// the time runs down.
void SkillLogic_Tribe::TickSkillCDTime(uint32_t uDeltaTimeMS) {
    for (OwnSkillData& data : m_SkillDataArr)
        if (data.CDTime() > 0)
            data.SetCDTime(data.CDTime() - static_cast<int32_t>(uDeltaTimeMS));
}

// Starts the used skill's own cooldown, then goes through all slots to give the others the common
// one. Every slot is reported at the end, including those whose longer cooldown stayed as it was.
void SkillLogic_Tribe::StartSkillCD(int32_t nSkillId) {
    OwnSkillData* used = GetSkillDataById(nSkillId);
    if (!used)
        return;
    // The flag may still be set from a common cooldown that another skill started; from here on
    // the slot runs its own.
    used->SetIsGlobalCd(false);
    // The tribe may be quicker than the skill's row says; what runs longer already keeps its length.
    const MyFactor share = MyFactor::one - GetTribeFactor(AttrType::DODGETIMECORRECT);
    // With a correction of 0.25 and 1000 ms in the row, the share is 0.75 and the total 750 ms.
    const int32_t total = (share * used->TabRelaseCDTime()).floorInt();
    // The test for less than 1 matters when the new total is 0: an idle slot would fail the second
    // test and keep an old total, which the next step would then start. A slot with 1200 ms left
    // of 1500 and a new total of 750 keeps its 1500 and starts again from there.
    if (used->CDTime() < 1 || used->CDTime() < total)
        used->SetCurTotalCDTime(total);
    used->SetCDTime(used->CurTotalCDTime());
    for (OwnSkillData& data : m_SkillDataArr) {
        // Compared by skill id and not by slot, so a second slot with the same skill gets no
        // common cooldown either.
        if (data.SkillId() != nSkillId) {
            // The length comes from the row of the skill that was used, not from the row of the
            // skill that has to wait.
            data.SetCurCommonCDTime(used->TabCommonCDTime());
            SetCommonCD(data);
        }
        UpdateSlot(data);
    }
}

// A common cooldown never shortens a wait. Against 300 ms, a slot with 500 left stays untouched,
// while one with 100 left gets a total and a remainder of 300 and is marked as global.
void SkillLogic_Tribe::SetCommonCD(OwnSkillData& skillData) {
    if (skillData.CDTime() > 0 && skillData.CDTime() >= skillData.CurCommonCDTime())
        return;
    skillData.SetCurTotalCDTime(skillData.CurCommonCDTime());
    skillData.SetCDTime(skillData.CurCommonCDTime());
    skillData.SetIsGlobalCd(true);
}

void SkillLogic_Tribe::StopSkillCD(int32_t nSkillId) {
    if (OwnSkillData* data = GetSkillDataById(nSkillId))
        data->SetCDTime(0);
}

// Reports the slot at once, which StopSkillCD leaves to its caller.
void SkillLogic_Tribe::ClearCDTime(int32_t index) {
    if (OwnSkillData* data = GetSkillDataByIndex(static_cast<SkillIndex>(index))) {
        data->SetCDTime(0);
        UpdateSlot(*data);
    }
}

// Grants at most one charge per slot and call, however long the delta is.
void SkillLogic_Tribe::TickSkillChargeCDTime(uint32_t uDeltaTimeMS) {
    for (OwnSkillData& data : m_SkillDataArr) {
        if (data.TabMaxChargeCount() <= 0)
            continue;
        if (data.ChargeCDTime() > 0) {
            // Only the main weapon and the dodge have an attribute that quickens recharging. A
            // speed of 0.5 takes 150 ms off the timer for a delta of 100.
            MyFactor speed = MyFactor::zero;
            if (&data == &m_SkillDataArr[static_cast<size_t>(SkillIndex::SI_MAIN_WEAPON)])
                speed = GetTribeFactor(AttrType::ATTACKCHARGESPEEDUP);
            else if (&data == &m_SkillDataArr[static_cast<size_t>(SkillIndex::SI_DODGE)])
                speed = GetTribeFactor(AttrType::DODGECHARGESPEEDUP);
            data.SetChargeCDTime(data.ChargeCDTime() - uDeltaTimeMS * (MyFactor::one + speed));
        }
        // Below the maximum, a timer that isn't running counts as finished and yields a charge
        // right away. Whatever makes room for a charge must therefore start the timer as well.
        if (data.CurChargeCount() >= data.MaxChargeCount() || data.ChargeCDTime() > 0)
            continue;
        data.SetCurChargeCount(data.CurChargeCount() + 1);
        // The timer restarts only while there is still room: with a maximum of 3, going from 1 to
        // 2 restarts it and going from 2 to 3 doesn't. It restarts at full length, so time beyond
        // zero isn't carried over.
        if (data.CurChargeCount() < data.MaxChargeCount())
            data.SetChargeCDTime(data.CurTotalChargeCDTime());
        UpdateSlot(data);
    }
}

void SkillLogic_Tribe::UseSkillChargeCount(int32_t nSkillId) {
    OwnSkillData* data = GetSkillDataById(nSkillId);
    if (!data || data->TabMaxChargeCount() <= 0)
        return;
    data->SetCurChargeCount(data->CurChargeCount() - 1);
    // Without this start, the next tick would hand the spent charge straight back. A timer that is
    // already running goes on, so using a second charge doesn't lose the progress made on the
    // first.
    if (data->ChargeCDTime() <= 0)
        data->SetChargeCDTime(data->CurTotalChargeCDTime());
    UpdateSlot(*data);
}

bool SkillLogic_Tribe::ChangeMaxChargeCount(int32_t index, int32_t changeValue) {
    OwnSkillData* data = GetSkillDataByIndex(static_cast<SkillIndex>(index));
    if (!data || data->TabMaxChargeCount() < 1)
        return false;
    // The extra part can't go below 0, so the row's own maximum stays the floor: an extra of 1
    // changed by -3 becomes 0.
    data->SetExtraMaxChargeCount(std::max(data->ExtraMaxChargeCount() + changeValue, 0));
    // A higher maximum leaves a full slot with room, and an idle timer would fill that room on the
    // next tick for nothing.
    if (data->ChargeCDTime() <= 0) {
        data->SetChargeCDTime(data->CurTotalChargeCDTime());
        UpdateSlot(*data);
    }
    return true;
}

bool SkillLogic_Tribe::ChangeChargeCount(int32_t index, int32_t changeValue) {
    OwnSkillData* data = GetSkillDataByIndex(static_cast<SkillIndex>(index));
    if (!data || data->TabMaxChargeCount() < 1 || data->CurChargeCount() >= data->MaxChargeCount())
        return false;
    // Keeps the result between 0 and the maximum: from 2 of 3, a change of 5 gives 3 and a change
    // of -4 gives 0. The timer is left alone.
    const int32_t count = std::min(data->CurChargeCount() + changeValue, data->MaxChargeCount());
    data->SetCurChargeCount(std::max(count, 0));
    UpdateSlot(*data);
    return true;
}

void SkillLogic_Tribe::TickSkillFillingTime(uint32_t uDeltaTimeMS) {
    if (m_CurFillingSkill == SkillIndex::INVALID)
        return;
    OwnSkillData& data = m_SkillDataArr[static_cast<size_t>(m_CurFillingSkill)];
    const MyFactor speed = MyFactor::one + GetTribeFactor(AttrType::CHARGECORRECT);
    // Rounded down on each tick, so fractions are dropped and not saved up: a speed of 1.25 over
    // 33 ms adds 41, not 41.25.
    data.SetCurFillingTime(data.CurFillingTime() + (speed * uDeltaTimeMS).floorInt());
    if (!data.IsSkillStageDirty())
        return;
    // Cleared so that one change of stage prepares the skill once; left set, it would do so again
    // on every tick.
    data.SetIsSkillStageDirty(false);
    ReFillingSkillToPrepare(data);
}

// The script sees the preparation end and begin anew at the next stage.
void SkillLogic_Tribe::ReFillingSkillToPrepare(const OwnSkillData& ownSkillData) {
    SkillAction* action = GetSkillActionById(ownSkillData.SkillId());
    if (!action)
        return;
    // Copied before the break, so that the new preparation gets the same target and direction
    // whatever the break does to the action's own data.
    const OperateSkillData operateData = action->GetOperateSkillData();
    if (ownSkillData.CurSkillStage() >= SkillStage::STAGE_ONE)
        action->OnSkillPrepareBreak(false);
    // The break may have ended the action, so it is checked again before it is prepared.
    if (!action->IsValid())
        return;
    m_IsOnActivate = true;
    action->OnSkillPrepare(operateData, ownSkillData.CurSkillStage());
}

// Can be called when nothing is filling. The slot has to be cleaned up before the index is reset,
// since the index is the only record of which slot was filling.
void SkillLogic_Tribe::EndFilling() {
    if (m_CurFillingSkill != SkillIndex::INVALID)
        m_SkillDataArr[static_cast<size_t>(m_CurFillingSkill)].CleanUpFillingInfo();
    m_CurFillingSkill = SkillIndex::INVALID;
}

} // namespace client
