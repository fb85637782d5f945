/*
 * Hands the skill classes and then the impact class to the scripts.
 */
#include "battle/script_access.h"

#include "battle/skills/impact/impact_action.h"
#include "battle/skills/skill/skill_scripts.h"

namespace client {

void ExposeBattle() {
    ExposeSkills();
    ImpactAction::Expose();
}

} // namespace client
