/*
 * Plays whole local battles on scene 12 to check what the mist leaves behind. One test follows the
 * poison value of each tribe from turn to turn, the other puts objects into a corner that the safe
 * area has given up and counts the turns until the object manager finds them no more.
 */
#include "battle/flow/combat_util.h"
#include "battle/local_battle.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/obj_range.h"
#include "config/rows/unit_id.h"
#include "core/define/turn_time.h"
#include "support/game_data.h"

#include <gtest/gtest.h>

#include <map>

namespace client {
namespace {

TEST(MistTest, WearsOffInSafety) {
    const GameData data;
    LocalBattle battle({.CopySceneId = 12, .PlayerCount = 24, .Seed = 2});
    std::map<int32_t, int32_t> turnsInSafety; // with some mist left in them
    int32_t recovered = 0;
    while (!battle.IsOver()) {
        battle.RunTurn();
        for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
            int32_t& turns = turnsInSafety[tribe->ObjID()];
            const bool isLeft = tribe->CurPoisonValue() > 0;
            if (tribe->IsDie() || tribe->IsInPoison() || !isLeft) {
                // Only a living tribe whose leftover has just reached zero counts as recovered.
                // Death, or poison with some value left, ends the count without adding to it.
                recovered += turns > 0 && !tribe->IsDie() && !isLeft;
                turns = 0;
            } else {
                // The leftover must be gone before 300 turns in a row have passed.
                ASSERT_LT(++turns, 20 * 15);
            }
        }
    }
    // Without a single recovery the loop would have shown nothing.
    EXPECT_GT(recovered, 0);
}

TEST(MistTest, TakesWhatLiesThereButLetsFiresBurnOut) {
    const GameData data;
    LocalBattle battle({.CopySceneId = 12, .PlayerCount = 2, .Seed = 2, .HasPlayer = true});
    constexpr int32_t A_SHELL = 501;
    const MyInt3 corner(-60000, 0, -60000);
    // The corner starts inside the safe area or not, so turns run until it is surely outside.
    while (CombatUtil::CheckInCurSafeArea(corner, MyFactor::zero))
        battle.RunTurn();
    const Obj_Tribe& owner = *ObjManager::Instance().MainPlayer();
    const std::pair<int32_t, int32_t> cases[] = {{UnitId::BURNING_GROUND, 3800}, {A_SHELL, 1000}};
    for (const auto& [unit, milliseconds] : cases) {
        const int32_t id = CombatUtil::CreateSummonedOnPosition(
            unit, ObjOwner::Of(owner), ObjPlace::OnGround(corner), SummonSlotType::DEFAULT);
        int32_t life = 0;
        // The id is looked up anew for each turn, because the object goes away while the loop
        // runs.
        for (; ObjManager::Instance().Find<Obj_Summoned>(id); ++life)
            battle.RunTurn();
        EXPECT_NEAR(life, milliseconds / TURN_TIME, 3) << unit;
    }
}

} // namespace
} // namespace client
