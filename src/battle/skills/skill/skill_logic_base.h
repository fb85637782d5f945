#pragma once

#include "battle/battle_types.h"
#include "battle/skills/skill/skill_define.h"
#include "battle/state.h"
#include "core/pooled_tool.h"

namespace client {

struct SkillLogicState {
    Obj_Character* m_OwnerObj = nullptr; // which also owns this component
    bool m_IsOnActivate = false;         // some skill may be in use

    STATE_MEMBERS(m_OwnerObj, m_IsOnActivate)
};

// The skills of one character. It makes, ticks and releases them, and decides which may break which.
class SkillLogic_Base : public Pooled<SkillLogicState> {
public:
    void Init(Obj_Character* obj) { m_OwnerObj = obj; }
    void LateTick(uint32_t uDeltaTimeMS) { LateTickSkillAction(uDeltaTimeMS); }
    virtual void ReadState(StateReader& reader) const;
    virtual void OnSkillCollisionEnter(int32_t /*nCollisionObjId*/, int32_t /*nCollisionTriggerType*/) {}

    const std::vector<SkillAction*>& SkillActionList() const { return m_SkillActionList; }
    // The first one, or none.
    SkillAction* GetSkillActionById(int32_t nSkillId) const;
    SkillAction* GetPrepareSkillAction() const;
    SkillAction* GetActivateSkillAction() const;
    SkillAction* GetSkillActionByHaveBaseSummon() const; // that will be ready again when it ends
    bool IsHaveFillingSkill() const;                     // some skill is prepared or active

    void PrepareSkillAction(const OperateSkillData& operateSkillData);
    // Ends what is in its way first. False when that may not be broken, or for a skill that isn't there.
    bool ActivateSkillAction(const OperateSkillData& operateSkillData);
    void RemoveSkillActionById(int32_t skillId);
    void CleanUpAllSkillAction(); // drops what their scripts ordered for later

    // End what is prepared, or active, if the rules allow it. `nNextSkillId` is the skill that asks for it,
    // -1 for none. False when something stays active that is in the way; what is prepared never is.
    bool TryBreakPrepareSkill(SkillBreakType nSkillBreakType, int32_t nNextSkillId);
    bool TryBreakActivateSkill(SkillBreakType nSkillBreakType, int32_t nNextSkillId);
    // Ends both whatever the rules say.
    virtual void ForceBreakCurSkill(bool /*isDrop*/, bool /*needBreakUI*/, bool /*bIsEventBreak*/) {}

protected:
    void OnRelease() override;

    virtual void TickSkillAction(uint32_t uDeltaTimeMS);
    virtual void LateTickSkillAction(uint32_t uDeltaTimeMS);
    virtual bool CheckCanBreakCurPrepareSkill(SkillBreakType, int32_t /*nNextSkillId*/) const { return true; }
    virtual bool CheckCanBreakCurActivateSkill(SkillBreakType, int32_t /*nNextSkillId*/) const {
        return true;
    }
    virtual void OnSkillBreaked(SkillBreakType, int32_t /*breakedSkillId*/) {}

    template <typename Action>
    void AddSkillAction(SkillIndex skillIndex, int32_t skillId) {
        Action* action = PooledTool::Create<Action>();
        action->Init(m_OwnerObj, skillIndex, skillId);
        m_SkillActionList.push_back(action);
    }

    std::vector<SkillAction*> m_SkillActionList; // owned
};

} // namespace client
