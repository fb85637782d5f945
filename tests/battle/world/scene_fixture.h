/*
 * Gives tests a scene whose time passes in whole turns of 66 ms. SetUp fills the tables for items
 * and drops before it starts the managers. Tests then add objects with MakeTribeAt and Make, let
 * time pass with Turns or TurnsUntil and look at the outcome.
 */
#pragma once

#include "battle/flow/drop_manager.h"
#include "battle/objects/tribe/pick_item_logic.h"
#include "battle/world/collision_manager.h"
#include "battle/world/obstacle_manager.h"
#include "support/tribe_fixture.h"

namespace client {

// Tribes among the things of a map without walls.
class SceneObjectTest : public TribeFixture {
protected:
    static constexpr uint32_t TURN = 66;
    static constexpr int32_t MEAT = 1; // an item

    void SetUp() override {
        TribeFixture::SetUp();
        SetTableRows("ObjSceneItemBaseAttr", {{{"Id", "1"},
                                               {"ResType", "6"},
                                               {"ResValue", "1"},
                                               {"StartAnimId", "-1"},
                                               {"TerrainAnimId", "-1"},
                                               {"NormalAnimId", "-1"},
                                               {"ByEatAnimId", "-1"},
                                               {"ByEatReleaseTime", "100"},
                                               {"OutTrailId", "-1"},
                                               {"FallTrailId", "-1"},
                                               {"GetImpactId", "-1"}}});
        SetTableRows("DropData", {{{"Id", "1"}, {"Candidates001", "1:0,1,3,3"}},
                                  {{"Id", "2"}, {"Candidates001", "1:6,5,1,1"}}});
        // Tests that open something with drop list 1 expect three of item 1 from it.
        SetTableRows("DropList", {{{"Id", "1"}, {"Rate01", "100"}, {"Data01", "1"}, {"Data02", "-1"}}});
        DropManager::Instance().Init();
        ObstacleManager::Instance().Init(BattleMap());
        CollisionManager::Instance().Init();
    }
    void TearDown() override {
        // The base goes first, so that whatever it still does finds both managers in place. They
        // then end in the reverse order of their start.
        TribeFixture::TearDown();
        CollisionManager::Instance().Release();
        ObstacleManager::Instance().Release();
    }

    // Places are in world units. The tribe has room for `freeCount` more mercenaries.
    Obj_Tribe& MakeTribeAt(int32_t x, int32_t z, TeamType team, int32_t merCount = 2, int32_t freeCount = 0) {
        Obj_Tribe& tribe = MakeTribe(0, 0, team);
        tribe.SetPosition({x * 1000, 0, z * 1000});
        tribe.UpdateTribeAttr(false, false, merCount + freeCount, merCount, false);
        return tribe;
    }

    template <typename T>
    T& Make(ObjType type, Obj_Init_Data data = {}) {
        // The ID and the attribute row are overwritten in this copy, so callers needn't set them.
        // The cast below is unchecked: type has to be the kind of object that T is.
        data.ObjID = IDGenerator::GenerateObjID();
        data.BaseAttrID = 1;
        ObjManager::Instance().CreateNewObj(type, data);
        return static_cast<T&>(*ObjManager::Instance().FindObjInScene(data.ObjID));
    }

    static void Turns(int count) {
        for (int i = 0; i < count; ++i) {
            // Objects act first, then collisions are worked out from their new places, and
            // LateTick comes after both.
            ObjManager::Instance().Tick(TURN);
            CollisionManager::Instance().Tick(TURN);
            ObjManager::Instance().LateTick(TURN);
        }
    }
    // The number of turns until it holds.
    template <typename Condition>
    static int TurnsUntil(const Condition& isDone) {
        // 0 means that it held already. The limit, 66 seconds of battle, turns something that
        // fails to happen into a wrong count instead of an endless loop.
        int turns = 0;
        for (; !isDone() && turns < 1000; ++turns)
            Turns(1);
        return turns;
    }

    // Hits its shield, which costs it nobody.
    static void Strike(Obj_Tribe& tribe) {
        AttrLogic& attributes = *tribe.ObjAttrLogic();
        attributes.UpdateHp(attributes.CurHp(), {.ShieldDamage = 1, .IsByOtherPlayer = true});
    }

    static int32_t MeatOf(const Obj_Tribe& tribe) {
        return tribe.ObjPickItemLogic()->GetSceneItemNumById(MEAT);
    }
};

} // namespace client
