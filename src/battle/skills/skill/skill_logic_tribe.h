/*
 * Manages the skills a tribe holds in its slots, from preparing and using them to breaking them
 * off. A slot's OwnSkillData carries the skill id, cooldown, charges and filling time, while a
 * SkillAction_Tribe found by the same skill id carries out the skill, so a change of skill has to
 * replace both. The slots must exist before anything looks one up, by index or by id. Timers are
 * counted down in the private tick methods, and changes worth showing go out through
 * UpdateSkillShowData, which a subclass may override.
 */
#pragma once

#include "battle/skills/skill/own_skill_data.h"
#include "battle/skills/skill/skill_logic_base.h"
#include "core/define/attr_type.h"

namespace client {

class SkillAction_Tribe;
struct Tab_SkillTribeBase;

struct TribeSkillLogicState {
    std::vector<OwnSkillData> m_SkillDataArr; // by slot; empty before Init
    // Unless it is INVALID, this is used as an index into m_SkillDataArr without a range check, so
    // it must name an existing slot.
    SkillIndex m_CurFillingSkill = SkillIndex::INVALID;
    bool m_IsNeedChangeSkillDir = false; // an impact makes all skills face m_AimPosition
    MyInt3 m_AimPosition;

    STATE_MEMBERS(m_SkillDataArr, m_CurFillingSkill, m_IsNeedChangeSkillDir, m_AimPosition)
};

// The skills in a tribe's five slots, with their cooldowns, charges and filling.
class SkillLogic_Tribe : public Pooled<TribeSkillLogicState, SkillLogic_Base> {
public:
    void Init(Obj_Character* obj);
    void Tick(uint32_t uDeltaTimeMS);
    void ReadState(StateReader& reader) const override;

    // Using skills.
    bool CheckCanUseSkill(int32_t skillId, bool isNeedCheckPrepare) const;
    bool PrepareSkill(SkillIndex skillIndex, MyInt3 skillDir);
    bool UseSkill(SkillIndex skillIndex, MyInt3 skillDir);
    void CancelSkill(SkillIndex skillIndex); // while it is aimed
    void ForceBreakCurSkill(bool isDrop, bool needBreakUI, bool bIsEventBreak) override;
    void SwitchSkillDir(bool needChange, MyInt3 position);
    MyInt3 AimPostion() const { return m_AimPosition; }

    SkillAction* GetCurUseSkillAction() const;  // the prepared one, else the active one
    SkillIndex GetCurPrepareSkillIndex() const; // MAX for none
    bool IsAlreadyPrepareSkill() const { return GetPrepareSkillAction() != nullptr; }
    bool IsAlreadyPrepareSkill(SkillIndex skillIndex) const;
    bool IsOnDodgeIndex() const;
    bool IsOnTauntIndex() const;

    // The slots. Of a slot that isn't there, or holds no skill, the answers are none, -1 or 0.
    void InitSkillDataBySkillId(SkillIndex skillIndex, int32_t skillId, int32_t talentCardId);
    void InitSkillDataByCommunicationSkillId(SkillIndex skillIndex, int32_t skillId,
                                             int32_t communicationCardId);
    // Gives the slots themselves, not copies. Adding or removing elements can leave pointers
    // obtained from GetSkillDataByIndex or GetSkillDataById dangling.
    std::vector<OwnSkillData>& GetSkillDataArr() { return m_SkillDataArr; }
    int32_t GetSkillDataLength() const { return static_cast<int32_t>(m_SkillDataArr.size()); }
    OwnSkillData* GetSkillDataByIndex(SkillIndex skillIndex) const;
    OwnSkillData* GetSkillDataById(int32_t nSkillId) const;
    int32_t GetSkillIdByIndex(SkillIndex skillIndex) const;
    int32_t GetDodgeSkillId() const { return GetSkillIdByIndex(SkillIndex::SI_DODGE); }
    SkillStage GetSkillStageById(int32_t nSkillId) const;
    // Moves in whole stages: the stage reached divided by the highest one that can be filled. Time
    // spent within the current stage shows only in GetSkillCurStageFillingProgressByIndex.
    MyFactor GetSkillTotalFillingProgressByIndex(SkillIndex skillIndex) const;
    int32_t GetMaxFillingStageByIndex(SkillIndex skillIndex) const;
    MyFactor GetSkillCurStageFillingProgressByIndex(SkillIndex skillIndex) const;
    void UpdateAllSkillShowData();

    void StartSkillCD(int32_t nSkillId); // and the common cooldown of all other slots
    void StopSkillCD(int32_t nSkillId);
    void ClearCDTime(int32_t index);
    // Changes the extra charges on top of those in the skill's row, and gives false if the slot is
    // missing or its row grants no charges.
    bool ChangeMaxChargeCount(int32_t index, int32_t changeValue);
    // Gives false, and changes nothing, if the slot is missing, has no charges or is already full.
    bool ChangeChargeCount(int32_t index, int32_t changeValue);
    void UseSkillChargeCount(int32_t nSkillId);

protected:
    bool CheckCanBreakCurPrepareSkill(SkillBreakType nSkillBreakType, int32_t nNextSkillId) const override;
    bool CheckCanBreakCurActivateSkill(SkillBreakType nSkillBreakType, int32_t nNextSkillId) const override;
    void OnSkillBreaked(SkillBreakType nSkillBreakType, int32_t breakedSkillId) override;

    // The player's own interface listens.
    virtual void UpdateSkillShowData(SkillIndex /*skillIndex*/, OwnSkillData& /*skillData*/) {}
    virtual void BreakSkillUIAndIndicator(int32_t /*skillId*/) {}

    Obj_Tribe& Tribe() const;
    SkillAction_Tribe* GetTribeActionByIndex(SkillIndex skillIndex) const;

private:
    bool HasSlots() const;
    void UpdateSkillActionByIndex(SkillIndex skillIndex, int32_t newSkillId, int32_t lastSkillId);
    void TickSkillCDTime(uint32_t uDeltaTimeMS);
    void TickSkillChargeCDTime(uint32_t uDeltaTimeMS);
    void TickSkillFillingTime(uint32_t uDeltaTimeMS);
    void ReFillingSkillToPrepare(const OwnSkillData& ownSkillData);
    void EndFilling();
    MyFactor GetTribeFactor(AttrType attr) const;
    // Reads CurCommonCDTime from the slot, so the caller has to set that first.
    static void SetCommonCD(OwnSkillData& skillData);
    void UpdateSlot(OwnSkillData& skillData);
};

} // namespace client
