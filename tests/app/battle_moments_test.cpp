/*
 * Ends battles in different ways and checks what is shown at that moment: where the band stands,
 * how much of it the panels leave in sight, and which words appear. The tests fell tribes or hand
 * out shells, wait for the battle's end status and then for the result's panels. Places are read
 * on two sides, from the battle's objects and from the nodes that are drawn, because the feast
 * moves the latter alone.
 */
#include "battle_hud_fixture.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/modes/combat_logic_coin.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/world/obj_range.h"
#include "engine/render/camera.h"
#include "show/objects/obj_behaviour_manager.h"
#include "ui/toolkit/ui_label.h"

namespace client {
namespace {

class BattleMomentsTest : public BattleHudTest {
protected:
    using BattleHudTest::BattleHudTest;

    // Where the object is drawn, which may differ from its Position in the battle.
    static Vector3 ShownPlaceOf(int32_t objId) {
        return ObjBehaviourManager::Instance().GetLogicObjBehaviour(objId)->GetNode()->Position();
    }
    static void FellAllOthers() {
        // Gathered first and felled afterwards, so that the range isn't walked while deaths may
        // change it.
        std::vector<Obj_Tribe*> others;
        for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
            if (tribe != &Player())
                others.push_back(tribe);
        for (Obj_Tribe* tribe : others)
            tribe->KillSelf();
    }
    static std::vector<MyInt3> PlacesInBattle() {
        std::vector<MyInt3> places;
        for (int32_t id : Player().MercenaryIDList())
            places.push_back(ObjManager::Instance().Find<Obj_Mercenary>(id)->Position());
        return places;
    }
};

TEST_F(BattleMomentsTest, VictorsGatherRoundAFireAndStayWhereTheyAreInTheBattle) {
    FellAllOthers();
    ASSERT_TRUE(Until([] { return CombatUtil::IsStatusEnd(); }));
    Frames(5);
    const std::vector<MyInt3> before = PlacesInBattle();
    Frames(60);
    // Sixty frames of feasting must not move anybody in the battle itself, though the drawn men go
    // to the fire.
    EXPECT_EQ(PlacesInBattle(), before);
    // The player's own drawn place is the middle of the ring; his men stand about 2.6 from it.
    const Vector3 fire = ShownPlaceOf(Player().ObjID());
    ASSERT_FALSE(Player().MercenaryIDList().empty());
    std::vector<Vector3> dancers;
    for (int32_t id : Player().MercenaryIDList()) {
        dancers.push_back(ShownPlaceOf(id));
        EXPECT_NEAR(Distance(dancers.back(), fire), 2.6f, 0.2f);
    }
    // Neighbours in the list have to stand apart, since men in one spot would pass the distance
    // check too.
    for (size_t i = 1; i < dancers.size(); ++i)
        EXPECT_GT(Distance(dancers[i - 1], dancers[i]), 1);
    EXPECT_FALSE(Panel("SkillBarRoot")->IsActive()); // nothing lies over it
    EXPECT_TRUE(Panel("BattleResultTipUI")->IsActive());
}

// From feet to heads, below what stands above them and left of what lies beside them.
TEST_F(BattleMomentsTest, WordsAndResultLeaveAGreatBandInSight) {
    Player().ChangeCurYellowMer(14, false);
    Player().AddPassiveMer(14, true);
    Frames(90);
    ASSERT_GT(Player().GetAliveMercenryCount(), 15);
    // Limits are fractions of the picture, counted from its lower left corner. Feet are checked
    // against the sides and the bottom, heads, 1.9 above them, against the top.
    const auto expectWithin = [](float right, float top) {
        for (int32_t id : Player().MercenaryIDList()) {
            const Vector3 feet = Camera::Main()->WorldToViewport(ShownPlaceOf(id)),
                          head = Camera::Main()->WorldToViewport(ShownPlaceOf(id) + AXIS_Y * 1.9f);
            EXPECT_TRUE(feet.x > 0.01f && feet.x < right && feet.y > 0.01f && head.y < top)
                << feet.x << ' ' << feet.y << ' ' << head.y;
        }
    };
    FellAllOthers();
    ASSERT_TRUE(Until([] { return CombatUtil::IsStatusEnd(); }));
    Frames(60);
    expectWithin(0.99f, 0.745f);
    ASSERT_TRUE(Until([] { return Panel("BattleResultPanel") && Panel("BattleResultPanel")->IsActive(); }));
    Frames(40);
    m_Screen.Keep("first_place");
    // With the panel open the band has to fit into the left half, and under a lower top than
    // before.
    expectWithin(0.5f, 0.69f);
}

TEST_F(BattleMomentsTest, WhoIsOutReadsHisPlace) {
    Player().KillSelf();
    ASSERT_TRUE(Until([] { return CombatUtil::IsStatusEnd(); }));
    ASSERT_TRUE(Until([] { return Panel("BattleResultTipUI") && Panel("BattleResultTipUI")->IsActive(); }));
    const Node* tip = Panel("BattleResultTipUI");
    EXPECT_FALSE(tip->Find("Words")->IsActive());
    ASSERT_TRUE(tip->Find("Fallen/Place")->IsActive());
    // The fixture's default is 12 players, so whoever falls first takes the twelfth place.
    EXPECT_THAT(tip->Find("Fallen/Place")->GetComponent<UILabel>()->GetText(), testing::HasSubstr("12"));
}

class ShellMomentsTest : public BattleMomentsTest {
protected:
    ShellMomentsTest() : BattleMomentsTest(SHELLS) {}
};

TEST_F(ShellMomentsTest, WhoHasTheShellsReadsThatHeHasWon) {
    const int32_t plenty = CombatUtil::GetCoinCombatLogic()->CombatEndCoinNum() * 2;
    ASSERT_TRUE(Until([&] {
        // Set again on each try until the end is noticed. Twice the number needed leaves no doubt
        // that it is reached.
        CombatManager::Instance().PlayerCombatDataContainer().GetMainPlayerData()->SetCoinNum(plenty);
        return CombatUtil::IsStatusEnd();
    }));
    ASSERT_TRUE(Until([] { return Panel("BattleResultTipUI") && Panel("BattleResultTipUI")->IsActive(); }));
    EXPECT_TRUE(Panel("BattleResultTipUI")->Find("Words")->IsActive());
    EXPECT_FALSE(Panel("CoinScoreBarRoot")->IsActive()); // nothing lies over the feast
}

} // namespace
} // namespace client
