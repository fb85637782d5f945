/*
 * The tests create one kind of creature at a time, hurt it, hold it or let it walk, and follow it
 * through its states turn by turn. SetKind writes the row it is created from, so that row, the AI
 * rule and the scripts have to be set before the creature is made. In the monster tests Lua
 * scripts write a word for each step of a blow, and TakeLines returns the words since it was last
 * called, so the tests can tell when a blow began and whether it was finished.
 */
#include "battle/ai/ai_logic_npc_base.h"
#include "battle/objects/obj_npc.h"
#include "battle/skills/impact/impact_info.h"
#include "battle/skills/skill_fixture.h"
#include "core/math/utils_geometry.h"
#include "navigation/map_source.h"
#include "support/battle_fixture.h"

namespace client {
namespace {

// It can do all that there is.
void SetKind(TableCells kind) {
    // insert fills in only what the caller left out, so a test can override any of these cells.
    kind.insert({{"Id", "1"},
                 {"MaxHp", "100"},
                 {"AIRuleID", "1"},
                 {"BornImpactId", "-1"},
                 {"DeadCreateModelId", "-1"},
                 {"AppearSkillId", "1"},
                 {"BeHitSkillId", "2"},
                 {"ScareSkillId", "3"},
                 {"DisappearSkillId", "4"},
                 {"DeadSkillId", "5"},
                 {"SkillID", "9"}});
    // These are assigned, not inserted: a value for one of these columns passed in by the caller
    // is overwritten.
    for (const char* column :
         {"AppearAnimId", "BeHitAnimId", "ScareAnimId", "DisappearAnimId", "DeadAnimId", "AppearSoundId",
          "BeHitSoundId", "ScareSoundId", "DisappearSoundId", "DeadSoundId", "AppearEffectId",
          "BeHitEffectId", "ScareEffectId", "DisappearEffectId", "DeadEffectId"})
        kind[column] = "-1";
    SetTableRows("ObjNpcBaseAttr", {kind});
}

AINpcState StateOf(const Obj_Npc& npc) {
    return npc.GetNpcAI()->CurAINpcState();
}

// They act once a second.
class NpcBrainsTest : public SkillTest {
protected:
    // This counts turns, not milliseconds; it is what Turns and TurnsUntil work in.
    static constexpr int32_t SECOND = 16;
};

TEST_F(NpcBrainsTest, AMonsterStrikesBackAndRecoversAlone) {
    SetTableRows("SkillNpc", {{{"Id", "9"}, {"FileName", "Claws"}, {"SkillContinueTime", "300"}}});
    SetTableRows("Impact", {{{"ImpactID", "4"}, {"IsForever", "1"}, {"SuccessPercent", "1000"}}});
    // Equal least and greatest intervals leave nothing to chance: blows come 3 seconds apart,
    // which the turn counts below need.
    SetTableRows("NpcAIRule", {{{"Id", "1"},
                                {"MinIntervalTime", "3000"},
                                {"MaxIntervalTime", "3000"},
                                {"AttackRange", "8"},
                                {"NoEnemyAddBuffRange", "10"},
                                {"NoEnemyAddBuffId", "4"},
                                {"SummonNpcId_1", "-1"}}});
    LoadScripts(R"(
Claws = {}
function Claws.OnSkillActivate(skill) Write("strike") end
)");
    SetKind({{"NpcType", "2"}});
    Obj_Npc& monster = *ObjManager::Instance().Find<Obj_Npc>(MakeNpcAt(0, 0));
    Obj_Tribe& hunter = MakeTribeAt(5, 0, TeamType::ONE);
    Turns(3 * SECOND);
    EXPECT_EQ(StateOf(monster), AINpcState::NS_IDLE);
    EXPECT_EQ(TakeLines(), ""); // it leaves others in peace

    // The answer comes inside CutHp, before any turn has passed.
    monster.CutHp(50, hunter.ObjID());
    EXPECT_EQ(TakeLines(), "strike\n");
    // Two seconds after the blow the interval of 3 is not over; two more seconds bring exactly one
    // further strike.
    Turns(2 * SECOND);
    EXPECT_EQ(TakeLines(), "");
    Turns(2 * SECOND);
    EXPECT_EQ(TakeLines(), "strike\n");
    EXPECT_FALSE(monster.HasImpact(4, false));

    // At 20 units the hunter is outside both the attack range of 8 and the range of 10 that holds
    // back impact 4. Four seconds are more than one interval, so the silence is not just waiting.
    hunter.SetPosition({20000, 0, 0});
    Turns(4 * SECOND);
    EXPECT_EQ(TakeLines(), "");
    EXPECT_TRUE(monster.HasImpact(4, false));
    EXPECT_EQ(StateOf(monster), AINpcState::NS_IDLE);
}

// It raises its stone, and throws it at its next look around.
TEST_F(NpcBrainsTest, WhatIsHeldOrSlainFinishesNoBlow) {
    SetTableRows("SkillNpc", {{{"Id", "9"}, {"FileName", "Claws"}, {"SkillContinueTime", "900"}}});
    SetStone();
    SetTableRows("Impact", {{{"ImpactID", "4"},
                             {"FileName", "Trap"},
                             {"ContinueTime", "5000"},
                             {"FadeOutRule", "-1"},
                             {"SuccessPercent", "1000"}}});
    SetTableRows("NpcAIRule", {{{"Id", "1"},
                                {"MinIntervalTime", "3000"},
                                {"MaxIntervalTime", "3000"},
                                {"AttackRange", "8"},
                                {"NoEnemyAddBuffId", "-1"},
                                {"SummonNpcId_1", "-1"}}});
    // "raise" is written when the monster's skill starts, "throw" only by the skill of the stone
    // it made. A missing "throw" thus means the blow was broken off. Trap turns skills off and has
    // to turn them on again when it fades, or the monster would stay disabled.
    LoadScripts(R"(
Claws, Stone, Trap = {}, {}, {}
function Claws.OnSkillActivate(skill)
    Write("raise")
    skill:ScriptCreateSummonObj(0, 1, 1)
    skill:ScriptActivateSummonObjSkill(200, false, false)
end
function Stone.OnSkillActivate(unit) Write("throw") end
function Trap.OnImpactActivate(impact) impact:ScriptIsDisableSkill(true) end
function Trap.OnImpactFadeOut(impact) impact:ScriptIsDisableSkill(false) end
)");
    SetKind({{"NpcType", "2"}, {"DeadAnimTime", "2000"}});
    MakeTribeAt(5, 0, TeamType::ONE);
    // The order matters: the check for HOLD or later below is meant to take in both ways of being
    // held.
    enum What { NOTHING, DEATH, HOLD, HOLD_BEFORE };
    const struct {
        What happens;
        const char* lines;
    } cases[] = {{NOTHING, "raise\nthrow\n"}, {DEATH, "raise\n"}, {HOLD, "raise\n"}, {HOLD_BEFORE, ""}};
    for (const auto& each : cases) {
        Obj_Npc& monster = *ObjManager::Instance().Find<Obj_Npc>(MakeNpcAt(0, 0));
        Turns(4 * SECOND);
        // Held before it is hurt, the monster cannot even raise the stone; held afterwards, it has
        // raised it but must not throw.
        if (each.happens == HOLD_BEFORE)
            monster.ReceiveImpact(ImpactInfo::Create(4, nullptr, -1, -1, 0, true), true);
        monster.CutHp(10, -1);
        if (each.happens == DEATH)
            monster.CutHp(90, -1);
        else if (each.happens == HOLD)
            monster.ReceiveImpact(ImpactInfo::Create(4, nullptr, -1, -1, 0, true), true);
        Turns(2 * SECOND);
        EXPECT_EQ(TakeLines(), each.lines) << each.happens;
        if (each.happens >= HOLD) { // once it is free, it strikes
            // The trap lasts 5 seconds and 2 have passed, so 6 more see it fade and leave time for
            // a blow. Further blows may follow, so only the first 12 characters, one full blow,
            // are compared.
            Turns(6 * SECOND);
            EXPECT_EQ(TakeLines().substr(0, 12), "raise\nthrow\n") << each.happens;
        }
        // A monster left over would act in the next case too. The slain one may already have gone,
        // as its DeadAnimTime is 2000, hence the test before the release.
        if (monster.IsValid())
            monster.Release();
    }
}

class BoxTest : public BattleFixture {};

TEST_F(BoxTest, ABoxTakesFrightOnceAndStaysSoUntilTheNextBlow) {
    SetTableRows("NpcAIRule", {{{"Id", "1"}, {"SummonNpcId_1", "-1"}}});
    SetKind({{"NpcType", "4"}, {"DeadAnimTime", "2000"}});
    Prepare(BattleType::CASUAL);
    const auto make = []() -> Obj_Npc& {
        const int32_t id =
            CombatUtil::CreateNpcById(1, MyFactor::zero, MyFactor::zero, MyFactor::zero, -1, nullptr);
        return *ObjManager::Instance().Find<Obj_Npc>(id);
    };
    Obj_Npc &hit = make(), &near = make();
    RunSeconds(2);
    EXPECT_EQ(StateOf(hit), AINpcState::NS_LIVE);
    hit.CutHp(50, -1);
    EXPECT_EQ(StateOf(hit), AINpcState::NS_SCARE);
    std::vector<int32_t> told;
    // The list is shared by the three calls. The box that was hit does not enter itself, and the
    // second call on the other box does not enter it again, so one id remains.
    for (Obj_Npc* npc : {&hit, &near, &near})
        npc->NotifyGroupBeHited(hit.ObjID(), told);
    EXPECT_EQ(StateOf(near), AINpcState::NS_SCARE);
    EXPECT_EQ(told, std::vector{near.ObjID()});
    // The second 50 uses up its 100 health. DeadAnimTime of 2000 then keeps the corpse for the
    // first second, and it is gone by the third.
    hit.CutHp(50, -1);
    EXPECT_EQ(StateOf(hit), AINpcState::NS_CORPSE);
    RunSeconds(1);
    EXPECT_TRUE(hit.IsValid());
    RunSeconds(2);
    EXPECT_FALSE(hit.IsValid());
}

// Two points, 10 units apart, and a walk of 4 units a second.
TEST_F(NpcBrainsTest, ABeastGoesItsWayWithoutAStopAndLeavesAtTheEnd) {
    // The map and the collision world come first, because the beast is created with a collision
    // shape that the walk below is checked against.
    ObstacleManager::Instance().Init(ReadMapSource("size 80 80", "test.map"));
    CollisionManager::Instance().Init();
    SetTableRows("NpcAIRule", {{{"Id", "1"}, {"SummonNpcId_1", "-1"}}});
    SetTableRows("ObjAIPath", {{{"Id", "1"}, {"PosX", "10"}, {"NextId", "2"}},
                               {{"Id", "2"}, {"PosX", "10"}, {"PosZ", "10"}, {"NextId", "-1"}}});
    SetKind({{"NpcType", "4"}, {"MoveSpeed", "4"}, {"CharModelID", "1"}});
    const int32_t id =
        CombatUtil::CreateNpcById(1, MyFactor::zero, MyFactor::zero, MyFactor::zero, 1, nullptr);
    Obj_Npc& beast = *ObjManager::Instance().Find<Obj_Npc>(id);
    // Waiting for the first step keeps the time before it out of the turns counted for the walk.
    EXPECT_LT(TurnsUntil([&] { return beast.IsMoving(); }), 3 * SECOND);
    int stops = 0;
    MyInt3 last = beast.Position();
    const int turns = TurnsUntil([&] {
        // The comparison has to come before last is updated, and validity before position, since
        // the beast vanishes during this loop. Its last place is kept for the check at the end.
        stops += beast.IsValid() && beast.Position() == last;
        EXPECT_TRUE(!beast.IsValid() || Utils::GetHorizontalDistance(beast.GetCollisionShape()->WorldPos(),
                                                                     beast.Position()) < MyFactor::half);
        last = beast.IsValid() ? beast.Position() : last;
        return !beast.IsValid();
    });
    // The full 20 units at 4 a second would take 5 seconds, or 80 turns; the range allowed is 40
    // to 88.
    EXPECT_NEAR(turns, 4 * SECOND, 1.5 * SECOND); // it turns a little before each point
    EXPECT_LT(stops, 3);
    // A z above 5 units shows that it left on the second leg and not at the first point.
    EXPECT_GT(last.z, 5000);
}

} // namespace
} // namespace client
