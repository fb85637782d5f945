/*
 * Checks when the hand that explains the wheel of second weapons appears, when it hides and when
 * it is done with for good. The finish flag is cleared before the battle starts, and FindWeapons
 * then gives the player something to choose from. From there the tests follow two facts: IsTold,
 * whether the hand can be seen now, and Knows, whether the flag is set. Seeing it through or using
 * the wheel sets the flag; an interruption does not.
 */
#include "battle_hud_fixture.h"

#include "app/touches/battle_thumbs.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/world/obj_range.h"
#include "engine/input/input.h"
#include "lobby/user_preference_data.h"
#include "show/objects/obj_behaviour_manager.h"
#include "show/objects/trans_component.h"

namespace client {
namespace {

// Somebody who has never held the wheel of second weapons, far from the only other tribe.
class WheelGuideTest : public BattleHudTest {
protected:
    WheelGuideTest() : BattleHudTest(MIST, 0, 2) {}

    void SetUp() override {
        // Cleared before the battle is set up, as a flag left by an earlier test would keep the
        // hand away.
        UserPreferenceData::SetNewPlayerGuideFinishFlag(FLAG, false);
        ASSERT_NO_FATAL_FAILURE(BattleHudTest::SetUp());
    }
    void TearDown() override {
        Input::Release();
        BattleHudTest::TearDown();
    }

    static void FindWeapons() {
        for (int32_t i = 0; i < 2; ++i)
            Player().ObjTalentLogic()->TryRandomUnlockSubWeaponTalent();
    }
    static bool IsTold() {
        // The panel may not exist yet, so it is asked for first; and the panel alone is not
        // enough, its hand must be active too.
        const Node* guide = Panel("GuidePanel");
        return guide && guide->IsActive() && guide->Find("Hand")->IsActive();
    }
    static bool Knows() { return UserPreferenceData::GetNewPlayerGuideFinishFlag(FLAG); }
    void ChooseWeapon() {
        // One finger presses the wheel, holds it for 20 frames, slides 60 along y and lets go
        // there. Frames pass between the phases, so that each is seen by itself.
        const Vector2 wheel = BattleThumbs::CentreOf("SkillBarRoot/Wheel");
        Input::OnTouch(3, TouchPhase::BEGAN, wheel);
        Frames(20);
        m_Screen.Keep("wheel_held");
        Input::OnTouch(3, TouchPhase::MOVED, wheel + Vector2{0, 60});
        Frames(3);
        Input::OnTouch(3, TouchPhase::ENDED, wheel + Vector2{0, 60});
        Frames(3);
    }

    static constexpr const char* FLAG = "GuideStartEvent_WheelGuide";
};

TEST_F(WheelGuideTest, TheHandShowsOnceHowTheWheelIsUsed) {
    Frames(60);
    EXPECT_FALSE(IsTold()) << "there is nothing to choose from";
    FindWeapons();
    ASSERT_TRUE(Until(&IsTold));
    Frames(50);
    m_Screen.Keep("wheel_told");
    EXPECT_LT(Panel("GuidePanel")->Find("Low/Words")->LocalPosition().x, 0) << "the words lie on the roll";
    // Nobody touches the wheel in this test: the flag comes from the hand having been shown to its
    // end.
    EXPECT_TRUE(Until(&Knows));
    Frames(60);
    EXPECT_FALSE(IsTold());
}

TEST_F(WheelGuideTest, TheHandWaitsForAQuietMomentAndGoesWithIt) {
    Obj_Tribe* foe = nullptr;
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (tribe != &Player())
            foe = tribe;
    // Without this the foe would walk away from where it is put.
    foe->EnableAILogic(false);
    const auto isToldBesideFoeAt = [&](int32_t metres) {
        foe->StopMove();
        foe->SetPosition(Player().Position() + MyInt3(metres * 1000, 0, 0));
        // SetPosition moves the foe in the battle's logic; this brings its shown object along at
        // once.
        ObjBehaviourManager::Instance()
            .GetLogicObjBehaviour(foe->ObjID())
            ->Get<TransComponent>()
            ->ForceUpdatePos();
        Frames(40);
        return IsTold();
    };
    FindWeapons();
    // The order matters, as the same 10 metres give both answers: too near for the hand to appear,
    // yet far enough for it to stay. It comes somewhere between 10 and 12 metres and goes between
    // 10 and 8, so a foe at the border can't make it flicker.
    EXPECT_FALSE(isToldBesideFoeAt(10));
    EXPECT_TRUE(isToldBesideFoeAt(12));
    EXPECT_TRUE(isToldBesideFoeAt(10)) << "it comes and goes";
    EXPECT_FALSE(isToldBesideFoeAt(8));
    EXPECT_FALSE(Knows());
}

TEST_F(WheelGuideTest, WhoFallsAtThatMomentIsToldAgain) {
    FindWeapons();
    ASSERT_TRUE(Until(&IsTold));
    Player().KillSelf();
    EXPECT_TRUE(Until([] { return !IsTold(); }));
    // The hand was cut short by his fall, so it has to come again another time.
    EXPECT_FALSE(Knows());
}

TEST_F(WheelGuideTest, WhoDoesItIsToldNoMore) {
    FindWeapons();
    ASSERT_TRUE(Until(&IsTold));
    ChooseWeapon();
    // The flag is set as soon as the finger has let go, while the hand may take some frames to
    // leave.
    EXPECT_TRUE(Knows());
    EXPECT_TRUE(Until([] { return !IsTold(); }));
}

} // namespace
} // namespace client
