/*
 * Follows summoned units from the hands of a band through their flight to what they touch. The
 * first tests prepare a weapon, whose script makes the unit, then use it, whose script lets the
 * unit go, and run turns to watch it move or hit. SkillTouchTest leaves out the weapon: it puts a
 * unit into the world, reports touches to it directly and compares what its script hears. Both
 * build on the same table rows, of which SetUnitSkill replaces the unit's skill.
 */
#include "battle/objects/obj_summoned.h"
#include "battle/skills/skill_fixture.h"

namespace client {
namespace {

using enum CollisionTriggerType;
constexpr SkillIndex SI_MAIN_WEAPON = SkillIndex::SI_MAIN_WEAPON;

class SkillSummonedTest : public SkillTest {
protected:
    void SetUp() override {
        SkillTest::SetUp();
        SetTableRows("ObjSumBaseAttr", {{{"Id", "1"},
                                         {"CharModelID", "1"},
                                         {"SkillID", "1"},
                                         {"MaxUseCount", "1"},
                                         {"AIID", "-1"},
                                         {"IsNeedSumPoint", "1"},
                                         {"ActivateDelete", "1"}}});
        // 10 units a second, straight ahead.
        SetTableRows("MoveTrail",
                     {{{"Id", "1"}, {"StageID_1", "1"}, {"StageID_2", "-1"}, {"TrailType", "2"}}});
        SetTableRows("MoveTrailStage", {{{"Id", "1"}, {"BeginSpeedZ", "10"}, {"MoveTime", "1000"}}});
        SetUnitSkill({});
    }
    static void SetUnitSkill(TableCells row) {
        // Insert leaves cells that are already there, so what the caller gives wins over these
        // defaults: a row with MaxTriggerMerCount 2 keeps its 2. In the counts -1 means no limit.
        row.insert({{"Id", "1"},
                    {"FileName", "Unit"},
                    {"SkillFreqTime", "-1"},
                    {"SkillContinueTime", "800"},
                    {"TargetType", "2"},
                    {"MaxTriggerTribeCount", "-1"},
                    {"MaxTriggerMerCount", "-1"},
                    {"MaxCalculateTribeCount", "-1"},
                    {"MaxCalculateMerCount", "-1"}});
        SetTableRows("SkillSum", {row});
    }
};

TEST_F(SkillSummonedTest, AThrownUnitFliesAndHitsTheFirstBandInItsWay) {
    LoadScripts(R"(
Weapon, Unit = {}, {}
function Weapon.OnSkillPrepare(skill) skill:ScriptCreateSummonObj(0, 1, 1, false) end
function Weapon.OnSkillActivate(skill)
    skill:ScriptFaceToSkillDir(0, true)
    skill:ScriptActivateSummonObjSkill(100, false, false)
end
function Unit.OnSkillPrepare() Write("in hands") end
function Unit.OnSkillActivate(unit) Write("thrown") unit:ScriptStartMoveTrail(0, 1, false, false, -1) end
function Unit.OnSkillByTriggerObjMer(unit, mercenary)
    Write("hits " .. (unit:ScriptIsMerInOwnerTribe(mercenary) and "a friend" or "an enemy"))
    unit:ScriptDisappear(0)
end
)");
    Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
    tribe.UpdateSkillDataBySkillId(SI_MAIN_WEAPON, WEAPON, -1);
    MakeTribeAt(5, 0, TeamType::TWO);
    MakeTribeAt(8, 0, TeamType::TWO);
    Turns(1);
    SkillLogic_Tribe& skills = *tribe.ObjSkillLogic();
    skills.PrepareSkill(SI_MAIN_WEAPON, MyInt3::right * 5);
    EXPECT_EQ(TakeLines(), "in hands\n");
    skills.UseSkill(SI_MAIN_WEAPON, MyInt3::right * 5);
    // The script puts the throw off by 100 ms, so it comes in the second turn of 66 ms.
    Turns(3);
    EXPECT_EQ(TakeLines(), "thrown\n");
    // Long enough to get as far as the band at 8 too. That there is a single line shows that the
    // unit was gone after the first hit.
    Turns(12);
    EXPECT_EQ(TakeLines(), "hits an enemy\n");
}

// What it holds turns with the band, and leaves its hands the way it was aimed.
TEST_F(SkillSummonedTest, ABandThatLooksElsewhereThrowsWhereItAims) {
    SetTableRows("ObjSumBaseAttr", {{{"Id", "1"},
                                     {"CharModelID", "1"},
                                     {"SkillID", "1"},
                                     {"MaxUseCount", "1"},
                                     {"AIID", "-1"},
                                     {"ForwardOffset", "2"},
                                     {"IsNeedSumPoint", "1"},
                                     {"ActivateDelete", "1"}}});
    LoadScripts(R"(
Weapon, Unit = {}, {}
function Weapon.OnSkillPrepare(skill) skill:ScriptCreateSummonObj(0, 1, 1, false) end
function Weapon.OnSkillActivate(skill) skill:ScriptActivateSummonObjSkill(100, false, false) end
function Unit.OnSkillActivate(unit) unit:ScriptStartMoveTrail(0, 1, false, false, -1) end
)");
    Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
    tribe.UpdateSkillDataBySkillId(SI_MAIN_WEAPON, WEAPON, -1);
    SkillLogic_Tribe& skills = *tribe.ObjSkillLogic();
    skills.PrepareSkill(SI_MAIN_WEAPON, MyInt3::right);
    const Obj_Summoned& unit = *tribe.GetSummonedObjList(SummonSlotType::SKILL_MAIN_WEAPON).front();
    // The unit is held in front of the band's edge: the radius in thousandths of a unit, plus the
    // ForwardOffset of 2 units.
    const int32_t ahead = (tribe.Radius() * 1000).floorInt() + 2000;
    tribe.SetForward(-MyInt3::forward);
    EXPECT_EQ(unit.Position(), MyInt3(0, 0, -ahead));

    skills.UseSkill(SI_MAIN_WEAPON, MyInt3::right);
    // Turned away again between the use and the throw, so the band's look and the aim differ when
    // the unit leaves.
    tribe.SetForward(-MyInt3::forward);
    // The delay of 100 ms ends in the second turn. In that turn the trail is started but the unit
    // not yet moved; the next one brings the first 660, which is 66 ms at 10 units a second.
    EXPECT_EQ(TurnsUntil([&] { return unit.IsOnMoveTrail(); }), 2);
    EXPECT_EQ(unit.Position(), MyInt3(ahead, 0, 0)); // first it strikes who is right there
    EXPECT_EQ(unit.Forward(), MyInt3::right);
    Turns(1);
    EXPECT_EQ(unit.Position(), MyInt3(ahead + 660, 0, 0));
}

TEST_F(SkillSummonedTest, AChargedWeaponKeepsItsStageThroughWhatIsInHands) {
    SetSkills({{"SkillExStage_2", "2"}}, {});
    SetTableRows("SkillTribeStage", {{{"Id", "1"}, {"SkillContinueTime", "500"}, {"FillingTime", "150"}},
                                     {{"Id", "2"}, {"SkillContinueTime", "500"}, {"FillingTime", "0"}}});
    LoadScripts(R"(
Weapon = {}
function Weapon.OnSkillPrepare(skill) skill:ScriptCreateSummonObj(0, 1, 1, false) end
function Weapon.OnSkillActivate(skill) Write("stage " .. skill:GetSkillStage()) end
)");
    Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
    tribe.UpdateSkillDataBySkillId(SI_MAIN_WEAPON, WEAPON, -1);
    SkillLogic_Tribe& skills = *tribe.ObjSkillLogic();
    skills.PrepareSkill(SI_MAIN_WEAPON, MyInt3::forward);
    // 264 ms, more than the 150 of the first row's FillingTime, so the charge moves on while the
    // unit is already in hands.
    Turns(4);
    // Going on to the next stage neither makes a second unit nor takes the first away.
    EXPECT_EQ(tribe.GetSummonedObjList(SummonSlotType::SKILL_MAIN_WEAPON).size(), 1u);
    skills.UseSkill(SI_MAIN_WEAPON, MyInt3::forward);
    EXPECT_EQ(TakeLines(), "stage 1\n");
}

// What a unit touches, turn by turn, and what its skill hears of it. "a1" is the first mercenary of the tribe
// "a", "f1" one of a friend, "n" a beast, "w" a wall, "g" the ground. "a" has all its hit points.
class SkillTouchTest : public SkillSummonedTest {
protected:
    void SetUp() override {
        SkillSummonedTest::SetUp();
        // Ids are written between # signs so that Hear can put names in their place without taking
        // 1 for a part of 11. The mercenaries come one by one or as a list, depending on the row;
        // both ways end in the same lines.
        LoadScripts(R"(
Unit = {}
local function Hear(unit, what) Write("#" .. what .. "#") end
Unit.OnSkillByTriggerObjMer, Unit.OnSkillByTriggerObjNpc = Hear, Hear
function Unit.OnSkillByTriggerObjMerList(unit, list)
    for i = 0, list.Count - 1 do Hear(unit, list[i]) end
end
function Unit.OnSkillByTriggerWall() Write("w") end
function Unit.OnSkillByTriggerTerrain() Write("g") end
)");
        const auto add = [&](const std::string& name, Obj_Tribe& tribe) {
            for (size_t i = 0; i < tribe.MercenaryIDList().size(); ++i)
                m_Ids[name + std::to_string(i + 1)] = tribe.MercenaryIDList()[i];
        };
        // Only "a" is near the origin, where the units are made. The others are 30 units off or
        // more, so their touches come from the calls in Hear alone.
        add("a", MakeTribeAt(0, 3, TeamType::ONE, 3));
        add("b", MakeTribeAt(0, 30, TeamType::TWO, 3, 1));
        add("f", MakeTribeAt(0, 40, TeamType::THREE));
        m_Ids["n"] = MakeNpcAt(30, 30);
        Turns(1);
    }

    // Returns what a new unit with this row writes when it is touched as "turns" says: a word is
    // one touch, "|" ends the turn. Each call makes its own unit, so counts and times start
    // afresh.
    std::string Hear(TableCells row, const std::string& turns) {
        row.insert({"IsAutoActivate", "1"});
        SetUnitSkill(row);
        Obj_Summoned& unit = *ObjManager::Instance().Find<Obj_Summoned>(CombatUtil::CreateSummonedOnPosition(
            1, {.ForceType = ForceType::ENEMY, .TeamType = TeamType::THREE}, {}, SummonSlotType::DEFAULT));
        // The unit activates itself in this turn; touches are reported from here on.
        Turns(1);
        std::istringstream words(turns);
        for (std::string word; words >> word;) {
            if (word == "|")
                Turns(1);
            else
                unit.SkillCollisionEnter(m_Ids[word], BitOf(KindOf(word)));
        }
        // Touches are gathered and told in the unit's next turn, so the last ones need one more.
        Turns(1);
        unit.Release();

        std::string heard = TakeLines();
        std::replace(heard.begin(), heard.end(), '\n', ' ');
        for (const auto& [name, id] : m_Ids)
            for (const std::string text = "#" + std::to_string(id) + "#"; heard.find(text) != heard.npos;)
                heard.replace(heard.find(text), text.size(), name);
        return heard;
    }

private:
    static CollisionTriggerType KindOf(const std::string& name) {
        return name == "w" ? WALL : name == "g" ? PATH : name == "n" ? NPC : MER;
    }

    std::map<std::string, int32_t> m_Ids;
};

TEST_F(SkillTouchTest, ItsRowSaysWhatAUnitFeels) {
    // Within a turn mercenaries are told first, then beasts, walls and the ground, whatever the
    // order of touches: "a3 w n g" is heard as "a3 n w g". Without SkillFreqTime a target is heard
    // once; with 60 ms, less than a turn, it is heard again in the next. MaxTriggerMerCount holds
    // for each tribe: after b1 and b2, b3 is refused but a1 is not. In the case with a time limit
    // the four touches are told at 66, 132, 198 and 264 ms, and two of these lie between 100 and
    // 200.
    const struct {
        TableCells row;
        const char *turns, *heard;
    } cases[] = {
        {{}, "a1 a2 a1 f1 b1 | a1 a3 w n g | w n g", "a1 a2 b1 a3 n w g "},
        {{{"IsTriggerContinuous", "1"}}, "w g g | w g", "w g g g "},
        {{{"TargetType", "1"}}, "a1 f1 b1", "f1 "},
        {{{"IgnoreFullTeam", "1"}}, "a1 b1", "b1 "},
        {{{"MaxTriggerTribeCount", "1"}}, "b1 a1 | a2 b2", "b1 b2 "},
        {{{"MaxTriggerMerCount", "2"}}, "b1 b2 b3 a1", "b1 b2 a1 "},
        {{{"MaxTriggerTribeCount", "1"}}, "n | a1", "n "}, // beasts count too
        {{{"SkillFreqTime", "60"}}, "a1 | a1 a2 | a1", "a1 a1 a2 a1 "},
        {{{"IsOpenTriggerTimeLimit", "1"}, {"TriggerValidStartTime", "100"}, {"TriggerValidEndTime", "200"}},
         "a1 | a2 | a3 | b1",
         "a2 a3 "},
        {{{"MerTriggerType", "1"}}, "a2 b1 | b2", "a2 a1 "}, // who stands ahead too
        {{{"MerTriggerType", "1"}, {"MaxTriggerMerCount", "1"}}, "a2 | b1", "a2 "},
    };
    // The loop variable refers into the array, so the difference of addresses is the number of the
    // case.
    for (const auto& each : cases)
        EXPECT_EQ(Hear(each.row, each.turns), each.heard) << "case " << &each - cases;
}

} // namespace
} // namespace client
