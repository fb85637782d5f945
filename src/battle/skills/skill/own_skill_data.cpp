/*
 * Keeps the state of one skill slot: it loads a skill's times from the tables, clears or copies
 * them, and works out the stage while the skill is filled. Stage times are stored as sums from the
 * start, and the stage and progress calculations rely on that. Cooldowns don't run down here;
 * callers set them.
 */
#include "battle/skills/skill/own_skill_data.h"

#include "config/tables/tab_skill_tribe_base.h"
#include "config/tables/tab_skill_tribe_stage.h"
#include "config/tables/table_manager.h"

#include <algorithm>

namespace client {

bool OwnSkillData::InitWithSkillId(int32_t skillId, int32_t talentCardId, bool bResetTimeInfo) {
    const Tab_SkillTribeBase* row = TableManager::GetSkillTribeBaseByID(skillId, 0);
    if (!row)
        return false;
    // Comes after the row check, so a failed call leaves the slot alone, and before the
    // assignments, which it would wipe out.
    CleanUp(bResetTimeInfo);
    m_nSkillId = skillId;
    m_nTalentCardId = talentCardId;
    m_nTabRelaseCDTime = row->CDTime;
    m_nTabCommonCDTime = row->CommonCDTime;
    m_nTabChargeCDTime = m_nCurTotalChargeCDTime = m_nChargeCDTime = row->ChargeCDTime;
    m_nMaxChargeCount = row->MaxChargeCount;
    m_nCurChargeCount = 1;
    FillStages(*row);
    return true;
}

void OwnSkillData::FillStages(const Tab_SkillTribeBase& row) {
    // Needed here because a CleanUp without the time reset keeps the old sum.
    m_nMaxFillingTime = 0;
    for (int32_t stage = 0; stage < row.GetSkillExStageCount(); ++stage) {
        const Tab_SkillTribeStage* stageRow =
            TableManager::GetSkillTribeStageByID(row.GetSkillExStagebyIndex(stage), 0);
        if (!stageRow || stageRow->FillingTime < 0)
            continue;
        // Stages of 300 and 500 are stored as 300 and 800. A skipped stage keeps NO_STAGE and adds
        // nothing.
        m_nMaxFillingTime += stageRow->FillingTime;
        m_TabFillingCDTimes[static_cast<size_t>(stage)] = m_nMaxFillingTime;
    }
}

void OwnSkillData::CleanUp(bool bResetTimeInfo) {
    m_nSkillId = m_nTalentCardId = m_nCommunicationCardId = -1;
    m_bIsGlobalCd = false;
    m_nMaxChargeCount = 0;
    m_TabFillingCDTimes = NO_STAGES;
    if (!bResetTimeInfo)
        return;
    m_nCDTime = m_nCurTotalCDTime = m_nCurCommonCDTime = 0;
    m_nCurChargeCount = m_nExtraMaxChargeCount = 0;
    m_nCurTotalChargeCDTime = m_nChargeCDTime = m_nTabChargeCDTime = 0;
    m_nMaxFillingTime = 0;
    CleanUpFillingInfo();
}

void OwnSkillData::CleanUpFillingInfo() {
    m_nCurFillingTime = 0;
    m_CurSkillStage = SkillStage::STAGE_ZERO;
    m_IsSkillStageDirty = false;
}

void OwnSkillData::CopyFrom(const OwnSkillData* skillData, bool isCopyCurTime) {
    if (!skillData)
        return;
    OwnSkillData copy = *skillData;
    if (!isCopyCurTime) {
        copy.m_nCDTime = m_nCDTime;
        copy.m_nCurTotalCDTime = m_nCurTotalCDTime;
        copy.m_nCurChargeCount = m_nCurChargeCount;
        copy.m_nCurTotalChargeCDTime = m_nCurTotalChargeCDTime;
        copy.m_nCurCommonCDTime = m_nCurCommonCDTime;
        copy.m_nCurFillingTime = m_nCurFillingTime;
        copy.m_CurSkillStage = m_CurSkillStage;
    }
    // Compared before the assignment below, after which both stages would be equal.
    copy.m_IsSkillStageDirty =
        isCopyCurTime ? m_CurSkillStage != skillData->m_CurSkillStage : m_IsSkillStageDirty;
    *this = copy;
}

float OwnSkillData::GetCurCDPercent() const {
    return m_nCurTotalCDTime < 1 ? 0 : static_cast<float>(m_nCDTime) / static_cast<float>(m_nCurTotalCDTime);
}

// A negative extra can lower the maximum, but not below 0.
int32_t OwnSkillData::MaxChargeCount() const {
    return std::max(m_nMaxChargeCount + m_nExtraMaxChargeCount, 0);
}

bool OwnSkillData::HasStage(int32_t stage) const {
    return stage >= 0 && stage < static_cast<int32_t>(STAGE_COUNT) &&
           m_TabFillingCDTimes[static_cast<size_t>(stage)] != NO_STAGE;
}

int32_t OwnSkillData::GetTabFillingCDTimeByStage(int32_t stage) const {
    return HasStage(stage) ? m_TabFillingCDTimes[static_cast<size_t>(stage)] : 0;
}

int32_t OwnSkillData::GetCanFillingMaxStage() const {
    // Two timed stages give 1, the index of the last one, provided that the gaps come after them.
    const auto gaps = std::count(m_TabFillingCDTimes.begin(), m_TabFillingCDTimes.end(), NO_STAGE);
    return static_cast<int32_t>(STAGE_COUNT) - static_cast<int32_t>(gaps) - 1;
}

SkillStage OwnSkillData::NextSkillStage() const {
    const int32_t next = static_cast<int32_t>(m_CurSkillStage) + 1;
    return HasStage(next) ? static_cast<SkillStage>(next) : m_CurSkillStage;
}

void OwnSkillData::SetCurFillingTime(int32_t time) {
    time = std::min(time, m_nMaxFillingTime);
    if (time == m_nCurFillingTime)
        return;
    m_nCurFillingTime = time;
    const int32_t stage = static_cast<int32_t>(m_CurSkillStage);
    // One call raises the stage by one at most: with ends at 300 and 800, a jump from stage 0 to
    // 800 gives stage 1. The last stage stays as it is.
    if (!HasStage(stage) || time < GetTabFillingCDTimeByStage(stage) || NextSkillStage() == m_CurSkillStage)
        return;
    m_CurSkillStage = NextSkillStage();
    m_IsSkillStageDirty = true;
}

MyFactor OwnSkillData::GetCurSkillFillingProgress() const {
    const int32_t stage = static_cast<int32_t>(m_CurSkillStage);
    // For stage 0 the start is 0, as there is no stage -1. With ends at 300 and 800, a time of 550
    // in stage 1 gives 250 / 500, one half.
    const int32_t start = GetTabFillingCDTimeByStage(stage - 1);
    const int32_t length = GetTabFillingCDTimeByStage(stage) - start;
    return length > 0 ? MyFactor(m_nCurFillingTime - start, length) : MyFactor::zero;
}

} // namespace client
