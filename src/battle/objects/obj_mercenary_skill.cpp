// The skill that a mercenary may be given.
#include "battle/objects/obj_mercenary.h"
#include "battle/skills/skill/skill_logic_mercenary.h"
#include "core/pooled_tool.h"

namespace client {

// The first call creates the logic and binds it to this mercenary, which has to happen before
// UpdateSkillAction; later calls only update the action.
void Obj_Mercenary::UpdateSkillById(int32_t skillId) {
    if (!m_objSkillLogic) {
        m_objSkillLogic = PooledTool::Create<SkillLogic_Mercenary>();
        m_objSkillLogic->Init(this);
    }
    m_objSkillLogic->UpdateSkillAction(skillId);
}

void Obj_Mercenary::TickSkillLogic(uint32_t uDeltaTimeMS) {
    // Null until a first skill is given, so most ticks may pass without work.
    if (m_objSkillLogic)
        m_objSkillLogic->Tick(uDeltaTimeMS);
}

void Obj_Mercenary::LateTickSkillLogic(uint32_t uDeltaTimeMS) {
    if (m_objSkillLogic)
        m_objSkillLogic->LateTick(uDeltaTimeMS);
}

} // namespace client
