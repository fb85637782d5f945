/*
 * A tribe with three mercenaries is formed up, then one of them or the whole band is pushed out of
 * the absorbed state, and the tests count turns until the next state is due. The durations come
 * from the constructor, which writes them before any battle begins. Most checks sit just before or
 * just after such a duration ends, so changing a time there means changing turn counts below.
 */
#include "battle/ai/ai_logic_mercenary.h"

#include "battle/objects/obj_mercenary.h"
#include "support/tribe_battle_fixture.h"

namespace client {
namespace {

using State = AIMercenaryState;

// A tribe of three that has formed up.
class MercenaryTest : public TribeBattleFixture {
protected:
    MercenaryTest() {
        SetTableRows("CampsiteConfig", {{{"Id", "1"},
                                         {"BuildingTime", "660"},
                                         {"DestroyTime", "330"},
                                         {"ImpactId", "-1"},
                                         {"StunImpactId", "-1"}}});
        SetTableRows("ObjMerBaseAttr", {{{"Id", "11"}, {"DeathShowId", "1"}}});
        SetTableRows("DeathShow", {{{"Id", "1"}, {"DisappearTime", "500"}}});
        GlobalSettings settings = GlobalConfig::Values();
        settings.MerSpeedOfAdd = MyFactor(0.5f);
        settings.LeaveMerCanReturnTime = 1000;
        settings.MerStayPutImmuneDuration = 2000;
        settings.MerStayPutDuration = 3000;
        GlobalConfig::Use(settings);
        m_Player.CampsiteConfigId = 1;
    }

    void FormUp() {
        Begin(BattleType::CASUAL, {0});
        RunSeconds(3);
    }

    // The place is an index into the tribe's present list, which shrinks when one dies. Tests that
    // kill or leave one behind therefore take the reference first and keep it.
    static Obj_Mercenary& Mer(size_t place) {
        return *ObjManager::Instance().Find<Obj_Mercenary>(Tribe(1).MercenaryIDList().at(place));
    }
    static State StateOf(size_t place) { return Mer(place).GetAIMercenary()->CurAIState(); }
    static void Turns(int32_t count) {
        for (int32_t i = 0; i < count; ++i)
            SceneLogicManager::Instance().Tick(TURN);
    }
};

TEST_F(MercenaryTest, TheBandFormsUpAfterItsBirthAndStaysInPlace) {
    // FormUp is not used here because it would run past the idle state after birth.
    Begin(BattleType::CASUAL, {0});
    EXPECT_EQ(StateOf(0), State::State_TribeBrithIdle);
    RunSeconds(3);
    Tribe(1).SetPosition({7000, 0, 3000});
    Turns(1);
    for (size_t place = 0; place < 3; ++place) {
        EXPECT_EQ(StateOf(place), State::State_Absorbed);
        // The match is exact after a single turn: an absorbed mercenary is carried along with its
        // tribe and does not run after it.
        EXPECT_EQ(Mer(place).Position(), Tribe(1).Position() + Mer(place).PosOffSetToOwner());
    }
}

TEST_F(MercenaryTest, AStragglerRunsToItsPlace) {
    FormUp();
    Obj_Mercenary& straggler = Mer(1);
    straggler.SetPosition({10000, 0, 0});
    // Without this the straggler would still be absorbed and would not have to run.
    straggler.GetAIMercenary()->TriggerReadyAbsorbedAI();
    Turns(10); // half as fast again as the tribe: 7.5 units a second
    EXPECT_EQ(StateOf(1), State::State_ReadyAbsorbed);
    EXPECT_NEAR(straggler.Position().x, 5900, 300);
    // The run has to end exactly on its place, not merely near it.
    Turns(15);
    EXPECT_EQ(StateOf(1), State::State_Absorbed);
    EXPECT_EQ(straggler.Position(), straggler.GetAbsorbedTargetPos());
}

TEST_F(MercenaryTest, OneLeftBehindMayReturnThenIsInDangerThenDies) {
    FormUp();
    Obj_Mercenary& left = Mer(0);
    left.StayPut();
    const struct {
        bool canReturn, isImmune, isDead;
    } seconds[] = {{false, true, false}, {true, true, false}, {true, false, false}, {true, false, true}};
    // Sixteen turns are about a second, so the checks fall on turns 1, 17, 33 and 49, just after
    // 0, 1, 2 and 3 seconds. Those are the ends of the 1000, 2000 and 3000 set above.
    for (const auto& [canReturn, isImmune, isDead] : seconds) {
        Turns(1);
        EXPECT_EQ(left.CanReturnToTribe(), canReturn);
        EXPECT_EQ(left.IsImmune(), isImmune);
        EXPECT_EQ(left.IsDie(), isDead);
        Turns(15);
    }
}

TEST_F(MercenaryTest, TheDeadFlyOffForAMomentAndDrawOnlyWhatThereIs) {
    FormUp();
    Obj_Mercenary& dead = Mer(0);
    SeedRandom& random = *Singleton<SeedRandom>::GetInstance();
    random.SetSeed(5);
    dead.OnBeHit();
    // The same seed gives the same first number. If OnBeHit had drawn from the shared generator,
    // this number would be a later one and the comparison would fail.
    const int32_t next = random.Range(0, 1000000);
    random.SetSeed(5);
    EXPECT_EQ(random.Range(0, 1000000), next);
    EXPECT_EQ(Tribe(1).MercenaryIDList().size(), 2u);
    EXPECT_TRUE(dead.GetAIMercenary()->IsOnFlyState());
    dead.GetAIMercenary()->TriggerAbsorbedAI(); // nobody comes back
    EXPECT_TRUE(dead.GetAIMercenary()->IsOnFlyState());
    // DisappearTime of 500 runs out between the seventh and the eighth turn.
    Turns(7);
    EXPECT_TRUE(dead.IsValid());
    Turns(1);
    EXPECT_FALSE(dead.IsValid());
}

TEST_F(MercenaryTest, TheySitDownWhenTheCampIsBuiltAndRiseWithIt) {
    FormUp();
    Tribe(1).EnableCampsite();
    Tribe(1).BeginCampsite(false);
    // BuildingTime is 660, so after 5 turns the camp is still going up and they are on their way.
    // After 15 turns it stands and they must have settled, within half a unit of their places.
    Turns(5);
    EXPECT_EQ(StateOf(0), State::State_Campsite);
    EXPECT_TRUE(Mer(0).IsMoving());
    Turns(10);
    for (size_t place = 0; place < 3; ++place) {
        EXPECT_FALSE(Mer(place).IsMoving());
        EXPECT_LE((Mer(place).Position() - Mer(place).GetAbsorbedTargetPos()).factorMagnitude(),
                  MyFactor::half);
    }
    Tribe(1).EndCampsite(false, false);
    Turns(20);
    EXPECT_EQ(StateOf(0), State::State_Absorbed);
}

} // namespace
} // namespace client
