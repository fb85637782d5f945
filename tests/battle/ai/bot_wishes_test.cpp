/*
 * Each test writes the temper tables, begins a battle and compares what the bot wishes, or whom it
 * targets, after a small change to the scene. Wishes ends the current activity and thinks again
 * with no time passing, so the answers differ only by what the test changed and by what the bot
 * remembers. Its target does outlast a thought, and several tests depend on that. Tables, settings
 * and player data have to be in place before Begin.
 */
#include "battle/ai/bot_fixture.h"

#include "battle/objects/creation/creation.h"
#include "battle/objects/tribe/campsite_logic.h"
#include "battle/objects/tribe/pick_item_logic.h"

namespace client {
namespace {

class BotWishesTest : public BotTest {};

TEST_F(BotWishesTest, AnEnemyIsWantedByDistanceAndBand) {
    // The 0.5 at the end of TrackMerCountModifyList halves each rate in this battle. An enemy at
    // 4.9 gives 0.008 * 0.5 = 0.004, and one at 10 gives 0.002 * 0.5 = 0.001.
    SetTemper({{"Track",
                {{"TrackTargetMinDistance", "5"},
                 {"TrackRateTargetMinDistance", "0.008"},
                 {"TrackTargetMiddleDistance", "10"},
                 {"TrackRateTargetMiddleDistance", "0.004"},
                 {"TrackTargetMaxDistance", "20"},
                 {"TrackRateTargetMaxDistance", "0.002"},
                 {"TrackMerCountModifyList", "4,1,0.5"}}}});
    Begin(BattleType::CASUAL, {0, 1});
    const struct {
        float distance;
        const char* wishes;
    } cases[] = {
        {4.9f, "TRACK_TARGET_TRIBE 0.004"},
        {5, "TRACK_TARGET_TRIBE 0.002"}, // a limit belongs to what lies beyond
        {10, "TRACK_TARGET_TRIBE 0.001"},
        {20, ""},
    };
    Place(1, 0, 0);
    // This answer is dropped on purpose: the bot has one thought behind it before the first case
    // is compared.
    Wishes(1);
    for (const auto& [distance, wishes] : cases) {
        Place(2, distance, 0);
        EXPECT_EQ(Wishes(1), wishes) << distance;
    }
}

// Else it would stay for ever, or until it is slain there.
TEST_F(BotWishesTest, TheHurtLeaveTheirCampWithoutFoodOrWithAnEnemyNear) {
    constexpr int32_t FOOD = 3;
    SetTableRows("CampsiteConfig", {{{"Id", "1"}, {"ImpactId", "-1"}, {"StunImpactId", "-1"}}});
    SetTableRows("ObjSceneItemBaseAttr", {{{"Id", "3"}, {"ResType", "6"}, {"ResValue", "1"}}});
    SetTemper({{"Campsite",
                {{"CampsiteHpPercent", "0.5"},
                 {"CampsiteRateHp", "0.003"},
                 {"CampsiteCheckEnemyDistance", "14"},
                 {"CancleCampRate", "0.004"}}}});
    // The current settings are taken whole and put back with two fields changed, so what the
    // fixture set stays in force. One piece of FOOD is enough to recover.
    GlobalSettings settings = GlobalConfig::Values();
    settings.CampsiteRecoverResId = FOOD;
    settings.CampsiteRecoverResNum = 1;
    GlobalConfig::Use(settings);
    m_Player.CampsiteConfigId = 1;
    Begin(BattleType::CASUAL, {0, 1});
    Place(2, 50, 0);
    Obj_Tribe& bot = Tribe(1);
    bot.EnableCampsite();
    bot.ObjPickItemLogic()->AddSceneItem(FOOD, 5, ChangeSceneItemSource::Eat);
    // It has food and no enemy near, but it is not hurt yet, so there is no reason to camp.
    EXPECT_EQ(Wishes(1), "");
    bot.ObjAttrLogic()->UpdateHp(100);
    EXPECT_EQ(Wishes(1), "CAMPSITE 0.003");
    bot.BeginCampsite(false);
    EXPECT_EQ(Wishes(1), "");
    // At 10 units the enemy is inside CampsiteCheckEnemyDistance of 14. It is sent back to 50
    // afterwards, so that the next cancel can come from the lack of food alone.
    Place(2, 10, 0);
    EXPECT_EQ(Wishes(1), "CANCLE_CAMPSITE 0.004");
    Place(2, 50, 0);
    EXPECT_EQ(Wishes(1), "");
    bot.ObjPickItemLogic()->AddSceneItem(FOOD, -5, ChangeSceneItemSource::Eat);
    EXPECT_EQ(Wishes(1), "CANCLE_CAMPSITE 0.004");
    bot.ObjPickItemLogic()->AddSceneItem(FOOD, 5, ChangeSceneItemSource::Eat);
    // Food is back and the enemy is far, so only the restored health is left as a reason to leave.
    bot.ObjAttrLogic()->UpdateHp(200);
    EXPECT_EQ(Wishes(1), "CANCLE_CAMPSITE 0.004");
}

TEST_F(BotWishesTest, AltarsAreForThoseWhoCanPay) {
    SetTableRows("ObjAltarBaseAttr", {{{"Id", "1"}, {"OpenRadius", "3"}}});
    SetTableRows("ObjSceneItemBaseAttr", {{{"Id", "3"}}, {{"Id", "4"}}});
    SetTableRows("DropData", {{{"Id", "1"}, {"Candidates001", "1:5,1,1,1"}}});
    // One entry of OpenAltarBaseRequire is enough: 9 of item 3 or 2 of item 4. The bot has none of
    // item 3, so one of item 4 gives no wish and the second one does.
    SetTemper({{"OpenAltar",
                {{"OpenAltarBaseRequire", "3:9,4:2"},
                 {"MoveToAltarMinDistance", "10"},
                 {"MoveToAltarMinDisRate", "0.003"},
                 {"MoveToAltarMaxDistance", "20"},
                 {"MoveToAltarMaxDisRate", "0.002"},
                 {"OutOfMaxDisRate", "0.001"}}}});
    Begin(BattleType::CASUAL, {0});
    SetPoints({{{"DataID", "1"}}, {{"DataID", "1"}, {"PosX", "50"}}});
    for (int32_t point : {1, 2})
        CombatUtil::CreateAltar(-1, point);
    RunSeconds(1);
    Obj_Tribe& bot = Tribe(1);
    bot.ObjPickItemLogic()->AddSceneItem(4, 1, ChangeSceneItemSource::Eat);
    Place(1, 12, 0);
    EXPECT_EQ(Wishes(1), "");
    bot.ObjPickItemLogic()->AddSceneItem(4, 1, ChangeSceneItemSource::Eat);
    // The altars stand at x 0 and x 50. From x 12 the first is 12 units off, between the limits of
    // 10 and 20, hence 0.002; from x 9 it is under 10, hence 0.003.
    EXPECT_EQ(Wishes(1), "MOVE_TO_ALTAR 0.002");
    const int32_t near = Brain(1).CurTargetAltarObjId();
    Place(1, 9, 0);
    EXPECT_EQ(Wishes(1), "MOVE_TO_ALTAR 0.003");
    Place(1, 29, 0); // the other one is closer now, but this one is as good as it was
    // The kept altar is 29 units off and the other 21. Both lie beyond 20 and earn the same
    // OutOfMaxDisRate, and a tie does not replace the target.
    EXPECT_EQ(Wishes(1), "MOVE_TO_ALTAR 0.001");
    EXPECT_EQ(Brain(1).CurTargetAltarObjId(), near);
}

TEST_F(BotWishesTest, WhatItDoesIsDrawnByTheShares) {
    SetTemper(
        {{"RandomMove", {{"StandRate", "1"}, {"RandomMoveRate", "3"}, {"RandomMoveMaxDistance", "5"}}}});
    Begin(BattleType::CASUAL, {0});
    int32_t walks = 0;
    for (int32_t i = 0; i < 400; ++i) {
        // Wishes ends the last activity first, so each round is a fresh draw.
        Wishes(1);
        walks += Brain(1).CurAIType() == AIPlayerSubStateType::APSST_RANDOM_MOVE;
    }
    // The shares are 3 to 1, so 3/4 of 400 draws should be walks. The standard deviation is about
    // 9, which puts the slack of 30 well past ordinary chance.
    EXPECT_NEAR(walks, 300, 30);
}

TEST_F(BotWishesTest, WhoHuntsPlayersTakesAnyBandWhenNoneIsLeft) {
    SetTemper({{"Track", {{"IsOnlySelectRealPlayer", "1"}}}});
    Begin(BattleType::CASUAL, {0, 1, 2, 3});
    for (int32_t id : {1, 2, 3, 4})
        Place(id, static_cast<float>(id), 0);
    // Tribe 3 has to stop being a bot before the first thought. It is then chosen although tribe 2
    // stands closer, and an attack by tribe 4, a bot, does not draw bot 1 away from it.
    Tribe(3).SetIsAI(false);
    Wishes(1);
    Brain(1).OnExternalEvent(AIExternalEventType::AIEET_BE_ATTACK, 4);
    EXPECT_EQ(Brain(1).TargetTribeObjId(), 3);
    Tribe(3).KillSelf();
    // With no real player alive the rule gives way: the closest band, 2, is taken, and from then
    // on an attacker may replace it.
    Wishes(1);
    EXPECT_EQ(Brain(1).TargetTribeObjId(), 2);
    Brain(1).OnExternalEvent(AIExternalEventType::AIEET_BE_ATTACK, 4);
    EXPECT_EQ(Brain(1).TargetTribeObjId(), 4);
}

TEST_F(BotWishesTest, AnAttackerBecomesTheTarget) {
    Begin(BattleType::CASUAL, {0, 1, 1});
    for (int32_t id : {1, 2, 3})
        Place(id, static_cast<float>(id), 0);
    Wishes(1);
    Wishes(1);
    EXPECT_EQ(Brain(1).TargetTribeObjId(), 2); // the closest
    Brain(1).OnExternalEvent(AIExternalEventType::AIEET_BE_ATTACK, 3);
    EXPECT_EQ(Brain(1).TargetTribeObjId(), 3);
    // No tribe has the id 99, and such an attacker must not clear or change the target.
    Brain(1).OnExternalEvent(AIExternalEventType::AIEET_BE_ATTACK, 99); // gone
    EXPECT_EQ(Brain(1).TargetTribeObjId(), 3);
}

} // namespace
} // namespace client
