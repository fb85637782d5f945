/*
 * Follows a tribe's skills through aiming, use, breaking and recharging, with time passing in
 * turns of 66 ms. The scripts write a line for each handler that is called, so the tests can check
 * the order of the calls as well as the state. Rows are changed first, then MakeSkills creates a
 * tribe that reads them, and only then does a test prepare or use a skill. Most expected turn
 * counts are a time from the rows divided by 66 and rounded up.
 */
#include "battle/skills/skill/skill_action.h"
#include "battle/skills/skill_fixture.h"

namespace client {
namespace {

using enum SkillIndex;

class SkillLogicTest : public SkillTest {
protected:
    // Whose scripts write what they hear, and the skill's stage.
    SkillLogic_Tribe& MakeSkills() {
        // The loop makes a new variable for each word, so each handler keeps its own. The dodge's
        // lines have a prefix, which tells them from the weapon's.
        LoadScripts(R"(
Weapon, Dodge = {}, {}
for _, what in ipairs({"Prepare", "PrepareBreak", "Activate", "ActivateBreak", "Unactivate"}) do
    Weapon["OnSkill" .. what] = function(skill) Write(what .. " " .. skill:GetSkillStage()) end
    Dodge["OnSkill" .. what] = function() Write("dodge: " .. what) end
end
)");
        Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
        // The rows are read here, so changes by SetSkills or SetTableRows must come before
        // MakeSkills.
        tribe.UpdateSkillDataBySkillId(SI_MAIN_WEAPON, WEAPON, -1);
        tribe.UpdateSkillDataBySkillId(SI_DODGE, DODGE, -1);
        return *tribe.ObjSkillLogic();
    }
};

TEST_F(SkillLogicTest, AWeaponIsAimedUsedAndReadyAgain) {
    SkillLogic_Tribe& skills = MakeSkills();
    EXPECT_FALSE(skills.CheckCanUseSkill(WEAPON, true)); // it must be aimed first
    ASSERT_TRUE(skills.PrepareSkill(SI_MAIN_WEAPON, MyInt3::forward));
    ASSERT_TRUE(skills.CheckCanUseSkill(WEAPON, true));
    ASSERT_TRUE(skills.UseSkill(SI_MAIN_WEAPON, MyInt3::forward));
    // The weapon's common cooldown falls on the dodge, which was not used itself.
    EXPECT_EQ(skills.GetSkillDataByIndex(SI_DODGE)->CDTime(), 300);
    // The use lasts 500 ms: 7 turns make 462 and 8 make 528.
    EXPECT_EQ(TurnsUntil([&] { return !skills.GetActivateSkillAction(); }), 8);
    EXPECT_EQ(TakeLines(), "Prepare 0\nActivate 0\nUnactivate 0\n");
    // The cooldown of 1000 ms runs from the use and not from its end: with the 8 turns above these
    // make 16, or 1056 ms, while 15 would make 990.
    EXPECT_EQ(TurnsUntil([&] { return skills.CheckCanUseSkill(WEAPON, false); }), 8);
}

TEST_F(SkillLogicTest, TheLongerItIsAimedTheHigherItsStage) {
    SetSkills({{"SkillExStage_2", "2"}, {"SkillExStage_3", "3"}}, {});
    SetTableRows("SkillTribeStage", {{{"Id", "1"}, {"SkillContinueTime", "500"}, {"FillingTime", "150"}},
                                     {{"Id", "2"}, {"SkillContinueTime", "500"}, {"FillingTime", "150"}},
                                     {{"Id", "3"}, {"SkillContinueTime", "500"}, {"FillingTime", "0"}}});
    SkillLogic_Tribe& skills = MakeSkills();
    skills.PrepareSkill(SI_MAIN_WEAPON, MyInt3::forward);
    // Two turns make 132 ms, short of 150, and the third makes 198. Stage 2 needs 150 + 150 and
    // comes with the fifth turn at 330. Each step breaks the old aim and prepares a new one, hence
    // the pairs of lines.
    Turns(2);
    EXPECT_EQ(TakeLines(), "Prepare 0\n");
    Turns(1);
    EXPECT_EQ(TakeLines(), "PrepareBreak 0\nPrepare 1\n");
    Turns(20);
    EXPECT_EQ(TakeLines(), "PrepareBreak 1\nPrepare 2\n");
    ExpectSame(skills.GetSkillTotalFillingProgressByIndex(SI_MAIN_WEAPON), 2, 2);
    skills.CancelSkill(SI_DODGE); // another aim than this one
    EXPECT_TRUE(skills.IsAlreadyPrepareSkill());
    skills.CancelSkill(SI_MAIN_WEAPON);
    EXPECT_EQ(TakeLines(), "PrepareBreak 2\n");
    EXPECT_FALSE(skills.IsAlreadyPrepareSkill());
    // Cancelling empties the progress, while the highest stage remains 2.
    ExpectSame(skills.GetSkillTotalFillingProgressByIndex(SI_MAIN_WEAPON), 0, 2);
}

TEST_F(SkillLogicTest, ItsRowSaysWhatEndsASkill) {
    const struct {
        TableCells weapon, dodge;
        SkillBreakType by;
        int turns; // until then
        bool isEnded;
    } cases[] = {
        {{}, {}, SkillBreakType::TYPE_MOVE, 4, false},
        {{{"IsCanBreakByMove", "1"}, {"MinMoveBreakTime", "200"}}, {}, SkillBreakType::TYPE_MOVE, 3, false},
        {{{"IsCanBreakByMove", "1"}, {"MinMoveBreakTime", "200"}}, {}, SkillBreakType::TYPE_MOVE, 4, true},
        {{}, {}, SkillBreakType::TYPE_SKILL, 4, false},
        {{{"IsCanBreakBySkill", "1"}, {"MinSkillBreakTime", "200"}},
         {},
         SkillBreakType::TYPE_SKILL,
         3,
         false},
        {{{"IsCanBreakBySkill", "1"}, {"MinSkillBreakTime", "200"}}, {}, SkillBreakType::TYPE_SKILL, 4, true},
        {{}, {{"IsCanBreakOtherSkill", "1"}}, SkillBreakType::TYPE_SKILL, 0, true},
        {{}, {}, SkillBreakType::TYPE_IMPACT, 0, false},
        {{{"IsCanBreakByAttack", "1"}}, {}, SkillBreakType::TYPE_IMPACT, 0, true},
    };
    // The limit of 200 ms lies between 3 turns, which make 198, and 4, which make 264. A dodge
    // that may break other skills needs neither the weapon's leave nor any time, and an impact has
    // no minimum to wait for either.
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        SetSkills(each.weapon, each.dodge);
        SkillLogic_Tribe& skills = MakeSkills();
        // UseSkill does not ask for an aim, so these cases go straight to the use.
        skills.UseSkill(SI_MAIN_WEAPON, MyInt3::forward);
        Turns(each.turns);
        // Drops the line of the activation, so that the check below sees the break alone.
        TakeLines();
        // The skill that cuts in is named, as its own row can allow the break. Other causes have
        // no skill to name.
        const int32_t next = each.by == SkillBreakType::TYPE_SKILL ? DODGE : -1;
        EXPECT_EQ(skills.TryBreakActivateSkill(each.by, next), each.isEnded);
        EXPECT_EQ(TakeLines(), each.isEnded ? "ActivateBreak 0\n" : "");
    }
}

TEST_F(SkillLogicTest, ADodgeHasChargesThatComeBackOneByOne) {
    SetSkills({}, {{"MaxChargeCount", "2"}, {"ChargeCDTime", "1000"}});
    SkillLogic_Tribe& skills = MakeSkills();
    const OwnSkillData& dodge = *skills.GetSkillDataByIndex(SI_DODGE);
    const auto turnsUntil = [&](int32_t count) {
        return TurnsUntil([&] { return dodge.CurChargeCount() == count; });
    };
    // The dodge starts with one charge, and the second takes 1000 ms, which is 16 turns.
    EXPECT_EQ(turnsUntil(2), 16);
    EXPECT_TRUE(skills.UseSkill(SI_DODGE, MyInt3::forward));
    Turns(8);
    EXPECT_TRUE(skills.UseSkill(SI_DODGE, MyInt3::forward));
    EXPECT_EQ(dodge.CurChargeCount(), 0);
    // The second use does not restart the recharge. 8 + 7 turns since the first use make 990 ms,
    // still too few, and one more brings the charge. The next charge then takes its full 16 turns,
    // as they fill one after the other.
    Turns(7);
    EXPECT_FALSE(skills.CheckCanUseSkill(DODGE, false));
    EXPECT_EQ(turnsUntil(1), 1);
    EXPECT_EQ(turnsUntil(2), 16);
}

} // namespace
} // namespace client
