#pragma once

#include "battle/skills/skill/skill_define.h"
#include "battle/state.h"
#include "core/ref.h"

namespace client {

struct OwnSkillState {
    static constexpr size_t STAGE_COUNT = static_cast<size_t>(SkillStage::STAGE_MAX);
    static constexpr int32_t NO_STAGE = -1;
    using StageTimes = std::array<int32_t, STAGE_COUNT>;
    static constexpr StageTimes NO_STAGES{NO_STAGE, NO_STAGE, NO_STAGE, NO_STAGE};

    int32_t m_nSkillId = -1;
    int32_t m_nTalentCardId = -1;
    int32_t m_nCommunicationCardId = -1;
    int32_t m_nCDTime = 0;
    int32_t m_nCurTotalCDTime = 0;
    int32_t m_nTabRelaseCDTime = 0;
    bool m_bIsGlobalCd = false;
    int32_t m_nTabCommonCDTime = 0;
    int32_t m_nCurCommonCDTime = 0;
    int32_t m_nMaxChargeCount = 0;
    int32_t m_nCurChargeCount = 0;
    int32_t m_nCurTotalChargeCDTime = 0;
    int32_t m_nChargeCDTime = 0;
    int32_t m_nTabChargeCDTime = 0;
    int32_t m_nExtraMaxChargeCount = 0;
    StageTimes m_TabFillingCDTimes = NO_STAGES; // when each stage is full, from the start
    int32_t m_nCurFillingTime = 0;
    int32_t m_nMaxFillingTime = 0;
    SkillStage m_CurSkillStage = SkillStage::STAGE_ZERO;
    bool m_IsSkillStageDirty = false;

    STATE_MEMBERS(m_nSkillId, m_nTalentCardId, m_nCommunicationCardId, m_nCDTime, m_nCurTotalCDTime,
                  m_nTabRelaseCDTime, m_bIsGlobalCd, m_nTabCommonCDTime, m_nCurCommonCDTime,
                  m_nMaxChargeCount, m_nCurChargeCount, m_nCurTotalChargeCDTime, m_nChargeCDTime,
                  m_nTabChargeCDTime, m_nExtraMaxChargeCount, m_TabFillingCDTimes, m_nCurFillingTime,
                  m_nMaxFillingTime, m_CurSkillStage, m_IsSkillStageDirty)
};

// One of a tribe's skill slots: its skill, cooldown, charges, and how far the skill is charged up ("filled")
// while the tribe aims with it. All times are milliseconds.
class OwnSkillData : public Referable, private OwnSkillState {
public:
    int32_t SkillId() const { return m_nSkillId; } // -1 for an empty slot
    int32_t TalentCardId() const { return m_nTalentCardId; }
    int32_t CommunicationCardId() const { return m_nCommunicationCardId; } // of a social skill
    void SetCommunicationCardId(int32_t id) { m_nCommunicationCardId = id; }

    // False, and nothing changes, for a skill without a row. Without the reset the new skill inherits what
    // runs in the slot, but starts with one charge in any case.
    bool InitWithSkillId(int32_t skillId, int32_t talentCardId, bool bResetTimeInfo);
    void CleanUp(bool bResetTimeInfo);
    void CopyFrom(const OwnSkillData* skillData, bool isCopyCurTime);

    // Ready at 0 or below.
    int32_t CDTime() const { return m_nCDTime; }
    void SetCDTime(int32_t time) { m_nCDTime = time; }
    int32_t CurTotalCDTime() const { return m_nCurTotalCDTime; }
    void SetCurTotalCDTime(int32_t time) { m_nCurTotalCDTime = time; }
    int32_t TabRelaseCDTime() const { return m_nTabRelaseCDTime; }
    float GetCurCDPercent() const;

    // The shorter cooldown that the use of one skill puts on all others.
    bool IsGlobalCd() const { return m_bIsGlobalCd; }
    void SetIsGlobalCd(bool isGlobal) { m_bIsGlobalCd = isGlobal; }
    int32_t TabCommonCDTime() const { return m_nTabCommonCDTime; }
    void SetTabCommonCDTime(int32_t time) { m_nTabCommonCDTime = time; }
    int32_t CurCommonCDTime() const { return m_nCurCommonCDTime; }
    void SetCurCommonCDTime(int32_t time) { m_nCurCommonCDTime = time; }

    int32_t TabMaxChargeCount() const { return m_nMaxChargeCount; } // below 1 for a skill without charges
    int32_t MaxChargeCount() const;
    void SetMaxChargeCount(int32_t count) { m_nMaxChargeCount = count; }
    int32_t ExtraMaxChargeCount() const { return m_nExtraMaxChargeCount; }
    void SetExtraMaxChargeCount(int32_t count) { m_nExtraMaxChargeCount = count; }
    int32_t CurChargeCount() const { return m_nCurChargeCount; }
    void SetCurChargeCount(int32_t count) { m_nCurChargeCount = count; }
    int32_t TabChargeCDTime() const { return m_nTabChargeCDTime; }
    int32_t CurTotalChargeCDTime() const { return m_nCurTotalChargeCDTime; }
    void SetCurTotalChargeCDTime(int32_t time) { m_nCurTotalChargeCDTime = time; }
    int32_t ChargeCDTime() const { return m_nChargeCDTime; } // until the next charge
    void SetChargeCDTime(int32_t time) { m_nChargeCDTime = time; }

    int32_t CurFillingTime() const { return m_nCurFillingTime; }
    void SetCurFillingTime(int32_t time); // may raise the stage, by one
    void CleanUpFillingInfo();
    SkillStage CurSkillStage() const { return m_CurSkillStage; }
    SkillStage NextSkillStage() const;
    bool IsSkillStageDirty() const { return m_IsSkillStageDirty; } // the skill isn't prepared at it yet
    void SetIsSkillStageDirty(bool isDirty) { m_IsSkillStageDirty = isDirty; }
    int32_t GetTabFillingCDTimeByStage(int32_t stage) const; // from the start; 0 for no such stage
    int32_t GetCanFillingMaxStage() const;                   // -1 for a skill that can't be filled
    MyFactor GetCurSkillFillingProgress() const;             // within the stage, from 0 to 1

    const OwnSkillState& State() const { return *this; }
    STATE_MEMBERS_BUT_SOME(State()) // but who refers to it

private:
    bool HasStage(int32_t stage) const;
    void FillStages(const struct Tab_SkillTribeBase& row);
};

} // namespace client
