#include "battle/local_battle.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_range.h"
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
                recovered += turns > 0 && !tribe->IsDie() && !isLeft;
                turns = 0;
            } else {
                ASSERT_LT(++turns, 20 * 15);
            }
        }
    }
    EXPECT_GT(recovered, 0);
}

} // namespace
} // namespace client
