#include "battle/flow/combat_manager.h"
#include "battle/local_battle.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_range.h"
#include "support/game_data.h"

#include <gtest/gtest.h>

namespace client {
namespace {

TEST(WearinessTest, WhoComesBackIsAsWornAsAllOthers) {
    constexpr uint32_t BEGIN = 120, INTERVAL = 7, END = 190; // seconds
    const GameData data;
    LocalBattle battle({.CopySceneId = 14, .PlayerCount = 24, .Seed = 3});
    const auto second = [] { return CombatManager::Instance().GetOpenAccmulatorTickTime() / 1000; };
    const auto harm = [](const Obj_Tribe& tribe) {
        return tribe.GetAttrValue(AttrType::SELFHURTDEEP).Value();
    };
    std::set<int32_t> fallen, returned; // since it began
    while (second() < END) {
        battle.RunTurn();
        for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
            if (second() < BEGIN)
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
        EXPECT_EQ(harm(*tribe), 280 * (1 + (END - BEGIN) / INTERVAL));
        if (fallen.contains(tribe->ObjID()))
            returned.insert(tribe->ObjID());
    }
    EXPECT_FALSE(returned.empty());
}

} // namespace
} // namespace client
