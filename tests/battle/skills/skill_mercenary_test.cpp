/*
 * Plays a tribe's weapon whose script passes its own prepare and activate on to the mercenaries'
 * skill 7, and follows that skill's status in three of them. The tribe is first run until its
 * first mercenary is ready; prepare, use and a single turn then follow, with the statuses read
 * after each step.
 */
#include "battle/skills/skill/skill_action.h"
#include "battle/skills/skill/skill_logic_mercenary.h"
#include "battle/skills/skill_fixture.h"

namespace client {
namespace {

class SkillMercenaryTest : public SkillTest {};

TEST_F(SkillMercenaryTest, ATribesSkillMakesItsMercenariesUseTheirs) {
    LoadScripts(R"(
Weapon = {}
function Weapon.OnSkillPrepare(skill) skill:ScriptPrepareMercenarySkill(0, 0, 2) end
function Weapon.OnSkillActivate(skill) skill:ScriptActivateAllMercenarySkill(0) end
)");
    Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE, 3);
    tribe.UpdateSkillDataBySkillId(SkillIndex::SI_MAIN_WEAPON, WEAPON, -1);
    for (size_t i = 0; i < 3; ++i)
        Mer(tribe, i).UpdateSkillById(7);
    ASSERT_LT(TurnsUntil([&] { return Mer(tribe, 0).IsOnValidTribeCtrledState(); }), 100);
    const auto statuses = [&] {
        std::vector<SkillStatus> list;
        for (size_t i = 0; i < 3; ++i)
            list.push_back(Mer(tribe, i).ObjSkillLogic()->GetSkillActionById(7)->CurSkillStatus());
        return list;
    };
    using enum SkillStatus;
    tribe.ObjSkillLogic()->PrepareSkill(SkillIndex::SI_MAIN_WEAPON, MyInt3::forward);
    // The script asked for two mercenaries, so the third is left alone. It stays so below, though
    // the activate order names all: what was not prepared is not activated.
    EXPECT_EQ(statuses(), (std::vector{STATUS_PREPARE, STATUS_PREPARE, STATUS_UNACTIVATE}));
    tribe.ObjSkillLogic()->UseSkill(SkillIndex::SI_MAIN_WEAPON, MyInt3::forward);
    EXPECT_EQ(statuses(), (std::vector{STATUS_ACTIVATE, STATUS_ACTIVATE, STATUS_UNACTIVATE}));
    Turns(1);
    EXPECT_EQ(statuses(), (std::vector{STATUS_UNACTIVATE, STATUS_UNACTIVATE, STATUS_UNACTIVATE}));
}

} // namespace
} // namespace client
