#include "battle/objects/obj_npc.h"
#include "battle/skills/skill_fixture.h"

namespace client {
namespace {

class SkillNpcTest : public SkillTest {};

TEST_F(SkillNpcTest, ABeastStrikesEveryTribeAhead) {
    SetTableRows("SkillNpc", {{{"Id", "1"}, {"FileName", "Claws"}, {"SkillContinueTime", "300"}}});
    SetTableRows("Impact", {{{"ImpactID", "1"}, {"IsForever", "1"}, {"SuccessPercent", "1000"}}});
    LoadScripts(R"(
Claws = {}
function Claws.OnSkillActivate(skill)
    skill:ScriptFaceToSkillDir(0)
    skill:ScriptNpcAttackSector(0, 4, 90, 1)
end
function Claws.OnSkillUnactivate() Write("over") end
)");
    Obj_Npc& beast = *ObjManager::Instance().Find<Obj_Npc>(MakeNpcAt(0, 0));
    const Obj_Tribe& ahead = MakeTribeAt(3, 0, TeamType::ONE);
    const Obj_Tribe& behind = MakeTribeAt(-3, 0, TeamType::ONE);
    const Obj_Tribe& far = MakeTribeAt(8, 0, TeamType::ONE);
    Turns(1);
    beast.UseSkill(1, MyInt3::right);
    EXPECT_TRUE(ahead.HasImpact(1, false));
    EXPECT_FALSE(behind.HasImpact(1, false));
    EXPECT_FALSE(far.HasImpact(1, false));
    EXPECT_EQ(TakeLines(), "");
    Turns(16); // a beast acts once a second
    EXPECT_EQ(TakeLines(), "over\n");
}

} // namespace
} // namespace client
