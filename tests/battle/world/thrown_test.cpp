#include "battle/local_battle.h"
#include "battle/objects/obj_summoned.h"
#include "battle/world/collision_manager.h"
#include "battle/world/obj_range.h"
#include "core/collision/my_collision_shape.h"
#include "support/game_data.h"

#include <gtest/gtest.h>

#include <map>

namespace client {
namespace {

constexpr int32_t CLUB = 121; // a charge, which is no flight
constexpr int32_t STEPS = 10;

bool IsInWall(MyInt3 place) {
    const auto& walls = *CollisionManager::Instance().GetCollisionListByType(CollisionTriggerType::WALL);
    return std::any_of(walls.begin(), walls.end(), [&](const auto* wall) { return wall->Intersects(place); });
}

// Also where a way only cuts a corner, between two turns.
TEST(ThrownTest, NothingFliesThroughWalls) {
    const GameData data;
    LocalBattle battle({.CopySceneId = 11, .PlayerCount = 24, .Seed = 5});
    std::map<int32_t, MyInt3> places; // of what flies, ahead of who threw it
    int32_t flights = 0;
    for (int32_t turn = 0; turn < 3000; ++turn) {
        battle.RunTurn();
        std::map<int32_t, MyInt3> now;
        for (const Obj_Summoned* unit : ObjRange<Obj_Summoned>()) {
            const Obj_Character* owner = unit->GetOwnerObj();
            if (!unit->IsOnMoveTrail() || unit->BaseAttrID() == CLUB || !owner ||
                MyInt3::Dot(unit->Position() - owner->Position(), unit->Forward()) < 0)
                continue;
            const MyInt3 place = now[unit->ObjID()] = unit->Position();
            const auto last = places.find(unit->ObjID());
            flights += last == places.end();
            for (int32_t i = 0; last != places.end() && i <= STEPS; ++i)
                ASSERT_FALSE(IsInWall(MyInt3::Lerp(last->second, place, i, STEPS)))
                    << "unit " << unit->BaseAttrID() << " in turn " << turn;
        }
        places = std::move(now);
    }
    EXPECT_GT(flights, 200);
}

} // namespace
} // namespace client
