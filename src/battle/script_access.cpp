#include "battle/script_access.h"

#include "battle/skills/skill/skill_scripts.h"

namespace client {

void ExposeBattle() {
    ExposeSkills();
}

} // namespace client
