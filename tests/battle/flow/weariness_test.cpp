/*
 * Checks the harm that grows while a battle lasts, and how it treats those who return, hide or
 * stay idle. The expected times and amounts are mostly read from the impact that a scene names in
 * BornImpactId, so the tests follow the tables when those change. Scene 14 is played out with AI,
 * scene 11 by two tribes whose AI is switched off after the first turn. The last test runs no
 * battle and only compares tables.
 */
#include "battle/flow/combat_manager.h"
#include "battle/local_battle.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_range.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_copy_scene_event.h"
#include "config/tables/tab_impact.h"
#include "config/tables/table_manager.h"
#include "core/math/utils_geometry.h"
#include "support/game_data.h"

#include <gtest/gtest.h>

namespace client {
namespace {

TEST(WearinessTest, WhoComesBackIsAsWornAsAllOthers) {
    const GameData data;
    LocalBattle battle({.CopySceneId = 14, .PlayerCount = 24, .Seed = 3});
    const Tab_Impact& row =
        *TableManager::GetImpactByID(TableManager::GetCopySceneByID(14, 0)->BornImpactId, 0);
    // The parameters are the second of the first step, the seconds between steps and the harm of
    // each. Eight intervals after the first step make nine steps: with a begin of 60 and an
    // interval of 10 they would fall at 60, 70 and so on up to 140.
    const auto begin = static_cast<uint32_t>(row.GetParamValuebyIndex(0)),
               interval = static_cast<uint32_t>(row.GetParamValuebyIndex(1)), end = begin + 8 * interval;
    // The battle's clock counts milliseconds, the parameters seconds.
    const auto second = [] { return CombatManager::Instance().GetOpenAccmulatorTickTime() / 1000; };
    const auto harm = [](const Obj_Tribe& tribe) {
        return tribe.GetAttrValue(AttrType::SELFHURTDEEP).Value();
    };
    std::set<int32_t> fallen, returned; // since it began
    while (second() < end) {
        battle.RunTurn();
        for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
            // Nobody may carry any harm before the first step. Deaths are noted only from then on,
            // as a return before it would prove nothing.
            if (second() < begin)
                EXPECT_EQ(harm(*tribe), 0);
            else if (tribe->IsDie())
                fallen.insert(tribe->ObjID());
        }
    }
    for (int32_t turn = 0; turn < 16; ++turn) // each tribe looks once a second
        battle.RunTurn();
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        if (tribe->IsDie())
            continue;
        // All nine steps are due even to a tribe that came back in between. Counted from its
        // return, its harm would be smaller.
        EXPECT_EQ(harm(*tribe), static_cast<int32_t>(row.GetParamValuebyIndex(2)) * 9);
        if (fallen.contains(tribe->ObjID()))
            returned.insert(tribe->ObjID());
    }
    // At least one of the fallen must live again, or the comparison above says nothing about those
    // who return.
    EXPECT_FALSE(returned.empty());
}

// Two who keep out of each other's way, in a battle that time alone would end after 20 minutes.
TEST(WearinessTest, NobodyCanAvoidTheEnd) {
    const GameData data;
    LocalBattle battle({.CopySceneId = 11, .PlayerCount = 2, .Seed = 1});
    battle.RunTurn();
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        tribe->EnableAILogic(false);
    // The limit is 9000 turns, 10 minutes at 15 turns a second, so an end by time alone would come
    // too late to pass.
    while (!battle.IsOver() && battle.TurnCount() < 15 * 600)
        battle.RunTurn();
    EXPECT_TRUE(battle.IsOver());
}

TEST(WearinessTest, TheLastSenseEachOtherAndOnlyTheIdleStarve) {
    const GameData data;
    LocalBattle battle({.CopySceneId = 11, .PlayerCount = 2, .Seed = 1});
    battle.RunTurn();
    std::vector<Obj_Tribe*> tribes;
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        tribe->EnableAILogic(false);
        tribe->SetIsImpactEnableVisible(false); // as in tall grass
        tribes.push_back(tribe);
    }
    ASSERT_EQ(tribes.size(), 2);
    constexpr uint32_t HUNGER_HAS_BEGUN = 430000; // milliseconds
    while (CombatManager::Instance().GetOpenAccmulatorTickTime() < HUNGER_HAS_BEGUN) {
        // Renewed before each turn, this keeps the first tribe from counting as idle, while the
        // second gets no such call and loses hit points.
        tribes[0]->KeepHarmTime();
        battle.RunTurn();
    }
    EXPECT_FALSE(tribes[1]->ObjAttrLogic()->IsFullBlood());
    EXPECT_TRUE(tribes[0]->ObjAttrLogic()->IsFullBlood());
    // They are still far apart, so that nearness does not explain why they sense each other.
    EXPECT_GT(Utils::GetHorizontalDistance(tribes[0]->Position(), tribes[1]->Position()), 25);
    EXPECT_TRUE(tribes[0]->CanApperceiveTribe(tribes[1], false));
    EXPECT_TRUE(tribes[1]->CanApperceiveTribe(tribes[0], false));
}

// The battle's notices are timed by its events, and its weariness by an impact.
TEST(WearinessTest, ItIsToldWhenItBeginsAndWhenItTakesHitPoints) {
    const GameData data;
    // Gives the start of the first event in the scene that shows this notice, or -1 if there is
    // none.
    const auto timeOf = [](int32_t scene, int32_t notice) {
        for (const auto& [id, rows] : TableManager::GetCopySceneEvent())
            if (rows[0]->CopySceneId == scene && rows[0]->NotifyAdvanceTipId == notice)
                return rows[0]->ActivateMinTime;
        return -1;
    };
    for (const int32_t scene : {11, 14}) {
        const Tab_Impact& weariness =
            *TableManager::GetImpactByID(TableManager::GetCopySceneByID(scene, 0)->BornImpactId, 0);
        // Events are timed in milliseconds and the impact in seconds, hence the factor.
        EXPECT_EQ(timeOf(scene, 6), weariness.GetParamValuebyIndex(0) * 1000) << scene;
        EXPECT_EQ(timeOf(scene, 13), weariness.GetParamValuebyIndex(3) * 1000) << scene;
    }
}

} // namespace
} // namespace client
