/*
 * The tests give bot 1 two skills, make one wish far stronger than standing still, and watch what
 * the bot then does with the skill. The battle begins inside StartArmed, so tables and temper have
 * to be written before that call, and enemies or beasts are placed after it. DirectionOfUse ticks
 * one turn at a time and returns on the turn the skill is active, so the positions and the
 * activity checked next are those of the moment of use.
 */
#include "battle/ai/bot_fixture.h"

#include "battle/objects/creation/creation.h"
#include "battle/skills/skill/skill_action.h"
#include "battle/skills/skill/skill_logic_tribe.h"

namespace client {
namespace {

using enum AIPlayerSubStateType;

// Bot 1 has a weapon that reaches 6 units and can be used once, and can dodge once.
class BotFightsTest : public BotTest {
protected:
    BotFightsTest() {
        // The long CDTime keeps a used skill from coming back during a test. Once it is spent the
        // bot has to turn to something else, which the SecondsBusy checks rely on.
        const TableCells usual{{"SkillExStage_2", "-1"}, {"SkillExStage_3", "-1"},
                               {"SkillExStage_4", "-1"}, {"TargetType", "2"},
                               {"CDTime", "60000"},      {"MinSkillBreakTime", "-1"}};
        SetRows("SkillTribeBase", {{{"SkillExStage_1", "1"}}, {{"SkillExStage_1", "1"}, {"SkillType", "2"}}},
                usual);
        SetTableRows(
            "SkillTribeStage",
            {{{"Id", "1"}, {"SkillContinueTime", "500"}, {"FillingTime", "-1"}, {"MaxDamageRange", "6"}}});
    }

    void StartArmed(std::initializer_list<int32_t> teams, std::map<std::string, TableCells> temper) {
        Start(BattleType::CASUAL, teams, std::move(temper));
        // The skills can only be handed over after Start, since bot 1 does not exist before the
        // battle begins.
        Tribe(1).UpdateSkillDataBySkillId(SkillIndex::SI_MAIN_WEAPON, 1, -1);
        Tribe(1).UpdateSkillDataBySkillId(SkillIndex::SI_DODGE, 2, -1);
    }

    // Runs turns until the skill is used, and tells its direction.
    MyInt3 DirectionOfUse(SkillIndex skill) {
        // The limit of 300 turns ends the wait if the skill does not come. The test is then marked
        // as failed and goes on with a zero direction.
        for (int32_t turn = 0; turn < 300; ++turn) {
            SceneLogicManager::Instance().Tick(TURN);
            const SkillAction* action = Tribe(1).ObjSkillLogic()->GetActivateSkillAction();
            if (action && action->GetSkillIndex() == skill)
                return action->GetOperateSkillData().SkillDir;
        }
        ADD_FAILURE() << "it was never used";
        return MyInt3::zero;
    }
};

TEST_F(BotFightsTest, AWeaponIsWantedMostWhereItReaches) {
    // StandRate is given here because Start inserts its own 0.001 only where the key is absent. At
    // 1000 the bot keeps standing while its wishes are read.
    StartArmed({0, 1}, {{"UseSkill",
                         {{"UseSkillRateTargetMinDistance", "0.009"},
                          {"UseSkillTargetMiddleDistance", "10"},
                          {"UseSkillRateTargetMiddleDistance", "0.004"},
                          {"UseSkillTargetMaxDistance", "20"},
                          {"UseSkillRateTargetMaxDistance", "0.002"}}},
                        {"RandomMove", {{"StandRate", "1000"}}}});
    Wishes(1);
    const struct {
        float distance;
        const char* wishes;
    } cases[] = {{6, "0.009"}, {6.1f, "0.004"}, {10, "0.002"}, {20, nullptr}};
    // No least distance is in the table, so the weapon's reach of 6 takes that part. At 6 the rate
    // is 0.009, at 6.1 it is 0.004, 10 already falls to the outer band with 0.002, and at 20
    // nothing is left.
    for (const auto& [distance, rate] : cases) {
        Place(2, 0, distance);
        // The empty hand has nothing to offer.
        EXPECT_EQ(Wishes(1), rate ? std::string("USE_MAINWEAPON_SKILL ") + rate : "") << distance;
    }
}

TEST_F(BotFightsTest, ItMovesUpUntilItsWeaponReachesTheEnemy) {
    // Striking at 9000 outweighs tracking at 10 as soon as the weapon reaches. Before that,
    // tracking still outweighs the 0.001 for standing, so the bot closes in first.
    StartArmed({0, 1}, {{"Track",
                         {{"TrackTargetMaxDistance", "30"},
                          {"TrackRateTargetMaxDistance", "10"},
                          {"RoundMoveMinTime", "500"},
                          {"RoundMoveMaxTime", "600"},
                          {"FillingWeight_1", "1"}}},
                        {"UseSkill", {{"UseSkillRateTargetMinDistance", "9000"}}}});
    Place(2, 15, 0);
    const MyInt3 direction = DirectionOfUse(SkillIndex::SI_MAIN_WEAPON);
    EXPECT_LT(DistanceFrom(1, Tribe(2).Position()), 7);
    EXPECT_LT(MyInt3::Angle(direction, Tribe(2).Position() - Tribe(1).Position()), 0.2f);
}

TEST_F(BotFightsTest, ItDrawsItsWeaponOnlyWithTheEnemyNear) {
    StartArmed({0, 1}, {{"Track",
                         {{"TrackTargetMaxDistance", "30"},
                          {"TrackRateTargetMaxDistance", "9000"},
                          {"RoundMoveMinTime", "500"},
                          {"RoundMoveMaxTime", "600"},
                          {"FillingProgress_1", "2"}, // never drawn far enough to strike
                          {"FillingWeight_1", "1"}}}});
    // The bot is put back at the origin each round because tracking moves it. At 28 it still
    // tracks, the limit being 30, but must lower the weapon; the second 15 shows that it draws
    // again.
    for (const float distance : {15.0f, 28.0f, 15.0f}) {
        Place(1, 0, 0);
        Place(2, distance, 0);
        RunSeconds(1);
        EXPECT_EQ(Tribe(1).ObjSkillLogic()->IsAlreadyPrepareSkill(), distance < 20) << distance;
    }
}

TEST_F(BotFightsTest, ItStrikesABeastAndMovesOn) {
    SetTableRows(
        "ObjNpcBaseAttr",
        {{{"Id", "1"}, {"CharModelID", "1"}, {"MaxHp", "100"}, {"CanAimByAI", "1"}, {"BornImpactId", "-1"}}});
    StartArmed({0}, {{"AttackNpc",
                      {{"FindNpcRange", "20"},
                       {"AttackNpcMaxDistance", "20"},
                       {"AttackNpcRateMaxDistance", "9000"},
                       {"AttackNpcStandWaitTime", "1000"},
                       {"AttackNpcStandRetryCount", "5"},
                       {"AttackNpcFinishRandomMoveTime", "1000"}}},
                     {"OpenAltar", {{"BaseRequireFailAttackNPCRate", "1"}}}});
    CombatUtil::CreateNpcById(1, MyFactor::zero, MyFactor(14, 1), MyFactor::zero, -1, nullptr);
    const MyInt3 direction = DirectionOfUse(SkillIndex::SI_MAIN_WEAPON);
    EXPECT_EQ(Brain(1).CurAIType(), APSST_ATTACK_NPC);
    // Positions count thousandths of a unit, so the beast 14 units ahead is at z 14000. The bot
    // has to walk about 9 units and strike from 3.5 to 6.5 away.
    EXPECT_NEAR(DistanceFrom(1, {0, 0, 14000}), 5, 1.5);
    EXPECT_LT(MyInt3::Angle(direction, MyInt3::forward), 0.1f);
    EXPECT_LE(SecondsBusy(1, APSST_ATTACK_NPC), 3);
}

TEST_F(BotFightsTest, ItDodgesAwayFromTheEnemy) {
    StartArmed({0, 1},
               {{"Dodge", {{"DodgeTargetMaxDistance", "5"}, {"DodgeRateTargetMaxDistance", "9000"}}}});
    Place(2, 0, 4);
    // The enemy stands at z 4, inside the dodge limit of 5, so straight away from it is along
    // negative z. Only the angle counts, not the length of the vector.
    EXPECT_LT(MyInt3::Angle(DirectionOfUse(SkillIndex::SI_DODGE), {0, 0, -1000}), 0.1f);
    EXPECT_LE(SecondsBusy(1, APSST_USE_DODGE_SKILL), 1);
}

} // namespace
} // namespace client
