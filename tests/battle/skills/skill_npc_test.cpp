/*
 * Lets beasts use scripted skills and checks whom they reach, when they end and where they throw.
 * A test sets the table rows and the script, makes its beasts, calls UseSkill and runs turns;
 * results are read from impacts, written lines, logged errors or the place of a thrown unit.
 */
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/skills/skill/skill_tool.h"
#include "battle/skills/skill_fixture.h"
#include "battle/world/obj_range.h"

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
    // At 3 units it is within the sector's reach of 4 and on the side the skill aims at. The next
    // band is as near but at the back, so only the angle spares it; the last one is out by
    // distance.
    const Obj_Tribe& ahead = MakeTribeAt(3, 0, TeamType::ONE);
    const Obj_Tribe& behind = MakeTribeAt(-3, 0, TeamType::ONE);
    const Obj_Tribe& far = MakeTribeAt(8, 0, TeamType::ONE);
    Turns(1);
    beast.UseSkill(1, MyInt3::right);
    EXPECT_TRUE(ahead.HasImpact(1, false));
    EXPECT_FALSE(behind.HasImpact(1, false));
    EXPECT_FALSE(far.HasImpact(1, false));
    EXPECT_EQ(TakeLines(), "");
    // The skill lasts 300 ms, but its end is noticed when the beast acts: 16 turns of 66 ms make
    // 1056.
    Turns(16); // a beast acts once a second
    EXPECT_EQ(TakeLines(), "over\n");
}

// Numbers that make no sense are a designer's slip.
TEST_F(SkillNpcTest, AnOrderThatFailsEndsNobodyElsesTurn) {
    SetTableRows("SkillNpc", {{{"Id", "1"}, {"FileName", "Claws"}, {"SkillContinueTime", "3000"}}});
    SetTableRows("ObjSumBaseAttr", {{{"Id", "1"}, {"SkillID", "-1"}, {"AIID", "-1"}}});
    LoadScripts(R"(
Claws = {}
function Claws.OnSkillActivate(skill) skill:ScriptCreateSummonObjInRange(500, 1, 1, 5, 3) end
function Claws.OnSkillUnactivate() Write("over") end
)");
    for (int32_t i = 0; i < 2; ++i)
        ObjManager::Instance().Find<Obj_Npc>(MakeNpcAt(i * 5, 0))->UseSkill(1, MyInt3::right);
    // About 2.1 seconds, which is short of the 3 the skills last, so the errors are read while
    // both still run.
    Turns(2 * 16);
    const std::string errors = m_Errors.Take();
    EXPECT_NE(errors.find("Claws"), std::string::npos) << errors;
    Turns(4 * 16);
    // One line from each beast: neither failure kept its own skill or the other's from ending.
    EXPECT_EQ(TakeLines(), "over\nover\n");
}

// It throws the way it looks, since what didn't fly would stay and hit it.
TEST_F(SkillNpcTest, ABeastThrowsAlsoAtWhoStandsInIt) {
    SetTableRows("SkillNpc", {{{"Id", "1"}, {"FileName", "Claws"}, {"SkillContinueTime", "300"}}});
    SetStone();
    SetTableRows("MoveTrail", {{{"Id", "1"}, {"StageID_1", "1"}, {"StageID_2", "-1"}, {"TrailType", "2"}}});
    SetTableRows("MoveTrailStage", {{{"Id", "1"}, {"BeginSpeedZ", "10"}, {"MoveTime", "900"}}});
    LoadScripts(R"(
Claws, Stone = {}, {}
function Claws.OnSkillActivate(skill)
    skill:ScriptCreateSummonObj(0, 1, 1)
    skill:ScriptActivateSummonObjSkill(0, false, false)
end
function Stone.OnSkillActivate(unit) unit:ScriptStartMoveTrail(0, 1, false, false, -1) end
)");
    Obj_Npc& beast = *ObjManager::Instance().Find<Obj_Npc>(MakeNpcAt(0, 0));
    // On the very spot of the beast, so the way from it to its target is zero and gives no
    // direction.
    const Obj_Tribe& band = MakeTribeAt(0, 0, TeamType::ONE);
    Turns(1);
    beast.UseSkill(
        SkillTool::CreateOperateSkillData(beast, 1, band.ObjID(), band.Position(), beast.Position()));
    Turns(3);
    const Obj_Summoned& stone = **ObjRange<Obj_Summoned>().begin();
    // The beast stands at the origin, so the product is the distance flown along its look, times
    // the 1000 of a unit vector. It must exceed one world unit; two turns of flight at 10 units a
    // second give 1320.
    EXPECT_GT(MyInt3::Dot(stone.Position(), beast.Forward()), 1000 * 1000);
}

} // namespace
} // namespace client
