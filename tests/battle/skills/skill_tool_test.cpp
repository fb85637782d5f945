/*
 * Checks whom CalculateTarget picks around a band, in which order and within which limits. One
 * scene holds bands, a beast and traps at known distances, some beyond the radius of 5. Each case
 * asks for other kinds, another side or other limits, and the targets found are turned into a line
 * of names to compare.
 */
#include "battle/skills/skill/skill_tool.h"

#include "battle/skills/skill_fixture.h"

namespace client {
namespace {

class SkillToolTest : public SkillTest {};

TEST_F(SkillToolTest, ASkillHitsWhoIsClosest) {
    std::map<int32_t, std::string> names;
    const auto add = [&](const std::string& name, const Obj_Tribe& tribe) {
        names[tribe.ObjID()] = name;
        for (size_t i = 0; i < tribe.MercenaryIDList().size(); ++i)
            names[tribe.MercenaryIDList()[i]] = std::to_string(i + 1);
    };
    Obj_Tribe& self = MakeTribeAt(0, 0, TeamType::ONE, 1);
    add("self", self);
    add("far", MakeTribeAt(0, 4, TeamType::TWO));
    // Made after the farther band, so the expected order cannot come from the order of making.
    add("near", MakeTribeAt(3, 0, TeamType::TWO));
    add("out", MakeTribeAt(9, 0, TeamType::TWO));
    names[MakeNpcAt(1, 0)] = "beast";
    SetTableRows("SkillSum", {{{"Id", "1"}, {"SkillFreqTime", "-1"}}});
    SetTableRows("ObjSumBaseAttr", {{{"Id", "1"}, {"CharModelID", "1"}, {"SkillID", "1"}, {"AIID", "-1"}}});
    const auto addUnit = [&](const char* name, TeamType team, int32_t x) {
        const ObjOwner owner{.ForceType = ForceType::ENEMY, .TeamType = team};
        names[CombatUtil::CreateSummonedOnPosition(1, owner, ObjPlace::At({x, 0, 0}),
                                                   SummonSlotType::DEFAULT)] = name;
    };
    // These places are in thousandths of a unit, unlike those of MakeTribeAt: the trap lies 2
    // units away. The own one is closer, but of the same team, and the last is outside the radius.
    addUnit("trap", TeamType::TWO, -2000);
    addUnit("own trap", TeamType::ONE, -1000);
    addUnit("far trap", TeamType::TWO, -9000);
    Turns(1);

    // A limit of -1 is none. The limit of tribes keeps the nearest, and that of mercenaries holds
    // within each tribe: with 1, "far" still gives its closest, number 2. On the side of friends
    // the band finds itself first, at no distance, and the beast is found there as well.
    const struct {
        int32_t kinds;
        TargetType side;
        int32_t tribes, mercenaries; // at most
        const char* hit;
    } cases[] = {
        {SkillTool::TARGET_TRIBE, TargetType::ENEMY, -1, -1, "near 1 2, far 2 1, "},
        {SkillTool::TARGET_TRIBE, TargetType::ENEMY, 1, -1, "near 1 2, "},
        {SkillTool::TARGET_TRIBE, TargetType::ENEMY, -1, 1, "near 1, far 2, "},
        {SkillTool::TARGET_TRIBE | SkillTool::TARGET_NPC, TargetType::FRIEND, -1, 1, "self 1, beast, "},
        {SkillTool::TARGET_SUMMONED, TargetType::ENEMY, -1, -1, "trap, "},
    };
    OperateSkillData data;
    data.SkillDamageRadius = MyFactor(5, 1);
    for (const auto& each : cases) {
        SkillTargetDic targets;
        SkillTool::CalculateTarget(each.kinds, data, self, each.side, each.tribes, each.mercenaries, targets);
        std::string hit;
        for (const SkillTargetData& target : targets) {
            hit += names[target.CharacterId];
            // A beast or a trap has no mercenaries listed, so its name stands alone.
            for (const int32_t id : target.MerObjIDList)
                hit += " " + names[id];
            hit += ", ";
        }
        EXPECT_EQ(hit, each.hit) << "case " << &each - cases;
    }
}

} // namespace
} // namespace client
