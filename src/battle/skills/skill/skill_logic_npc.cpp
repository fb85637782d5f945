/*
 * Gives an NPC the skill its row names, starts it through the base class, and tells callers which
 * skill can attack and whether an impact forbids skills. UseSkill doesn't ask either question
 * itself.
 */
#include "battle/skills/skill/skill_logic_npc.h"

#include "battle/objects/obj_npc.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/skill/skill_action_npc.h"
#include "battle/skills/skill/skill_tool.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "config/tables/tab_skill_npc.h"
#include "config/tables/table_manager.h"

namespace client {

void SkillLogic_Npc::Init(Obj_Npc* obj) {
    SkillLogic_Base::Init(obj);
    // An NPC without a row gets -1. An id that the skill table doesn't know leaves the list empty.
    const int32_t skillId = obj->Row() ? obj->Row()->SkillID : -1;
    if (TableManager::GetSkillNpcByID(skillId, 0))
        AddSkillAction<SkillAction_Npc>(SkillIndex::SI_MAIN_WEAPON, skillId);
}

bool SkillLogic_Npc::UseSkill(int32_t skillId, MyInt3 skillDir) {
    return UseSkill(SkillTool::CreateOperateSkillData(*m_OwnerObj, skillId, skillDir));
}

bool SkillLogic_Npc::UseSkill(const OperateSkillData& operateSkillData) {
    return ActivateSkillAction(operateSkillData);
}

const Tab_SkillNpc* SkillLogic_Npc::GetCanActivateSkillTab() const {
    if (m_SkillActionList.empty())
        return nullptr;
    // Init adds an action only if this same lookup finds a row, so the result is used without a
    // test.
    const Tab_SkillNpc* row = TableManager::GetSkillNpcByID(m_SkillActionList.front()->SkillId(), 0);
    return row->IsDefenceType || row->IsPassiveSkill ? nullptr : row;
}

bool SkillLogic_Npc::IsHeld() const {
    // An NPC without impact logic counts as not held.
    const ImpactLogic* impacts = m_OwnerObj->ObjImpactLogic();
    return impacts && impacts->HasAny(ImpactFlag::DISABLE_USE_SKILL);
}

} // namespace client
