/*
 * Checks how ObjHelper tells sides apart and how it chooses among tribes, NPCs, items and heaps.
 * The tests place objects around the origin and compare what a search returns with the object that
 * should win by distance, angle, side or reachability. The order in which objects are made
 * matters, since it decides between equal ones. HasDrawn shows whether a search used the shared
 * random source.
 */
#include "battle/world/obj_helper.h"

#include "battle/objects/obj_npc.h"
#include "battle/world/scene_fixture.h"
#include "battle/world/scene_objects/obj_resource_heap.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "navigation/map_source.h"

namespace client {
namespace {

class ObjHelperTest : public SceneObjectTest {
protected:
    // Make chooses attribute row 1 and this chooses model 1, so a test fills these rows of
    // ObjNpcBaseAttr, Model and ModelCollider before it calls this.
    Obj_Npc& MakeNpc(int32_t x, int32_t z) {
        Obj_Init_Data data;
        data.ObjModelID = 1;
        data.PosX = MyFactor(x, 1);
        data.PosZ = MyFactor(z, 1);
        return Make<Obj_Npc>(ObjType::OBJ_NPC, data);
    }

    // Whether the search took numbers from the battle's random source.
    static bool HasDrawn(const std::function<void()>& search) {
        // The same seed gives the same numbers again. If the search took none, the draw after it
        // equals the first one. If it took one, that draw is the second of the sequence and, but
        // for a rare coincidence, differs. The source is shared and stays reseeded afterwards.
        SeedRandom& random = *Singleton<SeedRandom>::GetInstance();
        random.SetSeed(3);
        const int32_t first = random.Range(0, 1000000);
        random.SetSeed(3);
        search();
        return random.Range(0, 1000000) != first;
    }
};

// Each player's client sees other sides than the next, and all must agree who hits whom.
TEST_F(ObjHelperTest, RelationsAreTheSameOnEveryClient) {
    struct Party {
        TeamType team;
        uint64_t guid;
    };
    const Party parties[] = {
        {TeamType::ONE, 1}, {TeamType::ONE, 2}, {TeamType::TWO, 3}, {TeamType::INVALID, 0}};
    // The force depends on who looks: party 2 is a friend to 1 but an enemy to 3. The missing team
    // is asked about first, so such a party is neutral to each viewer.
    const auto seenBy = [](const Party& viewer, const Party& party) {
        return party.team == TeamType::INVALID ? ForceType::NEUTRAL
               : party.guid == viewer.guid     ? ForceType::OWN
               : party.team == viewer.team     ? ForceType::FRIEND
                                               : ForceType::ENEMY;
    };
    // From each to each: o own, f friend, e enemy.
    const char* expected[] = {"of f e .", "f of e .", "e e of .", ". . . o"};
    for (const Party& viewer : parties) {
        if (viewer.team == TeamType::INVALID)
            continue;
        for (size_t self = 0; self < 4; ++self) {
            std::string row;
            for (const Party& target : parties) {
                const auto is = [&](TargetType type) {
                    return ObjHelper::IsTargetType(parties[self].team, seenBy(viewer, parties[self]),
                                                   parties[self].guid, target.team, seenBy(viewer, target),
                                                   target.guid, type);
                };
                // The types don't exclude each other. A party with a team is its own and its own
                // friend, "of", while one without a team is just its own, "o".
                std::string relations;
                relations += is(TargetType::OWN) ? "o" : "";
                relations += is(TargetType::FRIEND) ? "f" : "";
                relations += is(TargetType::ENEMY) ? "e" : "";
                row += (row.empty() ? "" : " ") + (relations.empty() ? "." : relations);
            }
            EXPECT_EQ(row, expected[self]) << self << " on the client of " << viewer.guid;
        }
    }
}

TEST_F(ObjHelperTest, AimsAtTheTribeNearestToTheRightDistance) {
    Obj_Tribe& self = MakeTribeAt(0, 0, TeamType::ONE);
    Obj_Tribe& tooNear = MakeTribeAt(0, 3, TeamType::TWO);
    Obj_Tribe& aside = MakeTribeAt(5, 1, TeamType::TWO);
    Obj_Tribe& right = MakeTribeAt(1, 5, TeamType::TWO);
    // This one is exactly 5 units away and would win the first search below if friends counted.
    MakeTribeAt(0, 5, TeamType::ONE);
    Turns(1);
    self.SetForward(MyInt3::forward);
    const auto aim = [&](int32_t normal, int32_t max, int32_t angle) {
        return ObjHelper::GetClosetAimTribe(TargetType::ENEMY, &self, MyFactor(normal, 1), MyFactor(max, 1),
                                            MyFactor(angle, 1));
    };
    EXPECT_EQ(aim(5, 10, 360), &aside); // of two at the same distance the first
    // Both candidates are 5.1 units away, but one is 79 degrees off the forward direction and the
    // other 11. The angle is the whole width, so 90 reaches 45 to each side and leaves only the
    // second.
    EXPECT_EQ(aim(5, 10, 90), &right);
    // 3 units miss the wanted 2 by 1, while 5.1 miss them by 3.1.
    EXPECT_EQ(aim(2, 10, 90), &tooNear);
    EXPECT_EQ(aim(5, 2, 360), nullptr);
    aside.KillSelf();
    EXPECT_EQ(aim(5, 10, 360), &right);
}

TEST_F(ObjHelperTest, PlayersCanBeSoughtBeforeNearerBots) {
    const Obj_Tribe& self = MakeTribeAt(0, 0, TeamType::TWO);
    Obj_Tribe& bot = MakeTribeAt(0, 5, TeamType::ONE);
    Obj_Tribe& player = MakeTribeAt(0, 40, TeamType::ONE);
    bot.SetIsAI(true);
    player.SetIsAI(false);
    Turns(1);
    EXPECT_EQ(ObjHelper::GetLastRival(self, false), &bot);
    EXPECT_EQ(ObjHelper::GetLastRival(self, true), &player);
    // The wish for players is no condition: without any, the search falls back to the nearest bot,
    // at 5 units rather than 40.
    player.SetIsAI(true); // nobody but bots is left
    EXPECT_EQ(ObjHelper::GetLastRival(self, true), &bot);
}

TEST_F(ObjHelperTest, FindsNpcsByTheirPlace) {
    SetTableRows("ObjNpcBaseAttr", {{{"Id", "1"}, {"MaxHp", "10"}}});
    SetTableRows("ModelCollider", {{{"Id", "1"}, {"SizeParam_1", "0.5"}}});
    SetTableRows("Model", {{{"Id", "1"}, {"ModelColliderScale", "1"}, {"ModelColliderID_1", "1"}}});
    Obj_Npc& ahead = MakeNpc(1, 3);
    Obj_Npc& behind = MakeNpc(0, -1);
    std::vector<Obj_Npc*> found;
    ObjHelper::GetTargetNpcInCircle({}, MyFactor(5, 1), false, found);
    EXPECT_EQ(found, (std::vector{&ahead, &behind}));
    ObjHelper::GetTargetNpcInForwardSector({}, MyInt3::forward, MyFactor(5, 1), MyFactor(60, 1), false,
                                           found);
    EXPECT_EQ(found, (std::vector{&ahead}));
    // Seen from (0, -5), the NPC behind is 4 units straight ahead, while the other is more than 8
    // away. The same list is passed each time, so a search has to replace what it held.
    ObjHelper::GetTargetNpcInForwardSector({}, MyInt3::forward, MyFactor(5, 1), MyFactor(60, 1), true, found);
    EXPECT_EQ(found, (std::vector{&behind})); // it begins five units back
    ObjHelper::GetTargetNpcInForwardRecangle({}, MyInt3::forward, MyFactor(1, 1), MyFactor(5, 1), found);
    EXPECT_EQ(found, (std::vector{&ahead}));
    EXPECT_EQ(
        ObjHelper::GetClosetEnemyNpc({}, MyFactor(5, 1), MyInt3::forward, MyFactor(360, 1), false, false),
        &behind);
}

TEST_F(ObjHelperTest, LeavesBeastsBehindClosedGatesAlone) {
    SetTableRows("ObjNpcBaseAttr", {{{"Id", "1"}, {"MaxHp", "10"}}});
    SetTableRows("ModelCollider", {{{"Id", "1"}, {"SizeParam_1", "0.5"}}});
    SetTableRows("Model", {{{"Id", "1"}, {"ModelColliderScale", "1"}, {"ModelColliderID_1", "1"}}});
    Obj_Npc &near = MakeNpc(10, 0), &far = MakeNpc(-14, 0);
    const Obj_Tribe& hunter = MakeTribeAt(0, 0, TeamType::ONE);
    const auto prey = [&] {
        return ObjHelper::GetClosetDisatanceEnemyNpc(&hunter, MyFactor(20, 1), false, false);
    };
    EXPECT_EQ(prey(), &near);
    // The wall covers x from 4 to 6 and is longer than the map is wide, so no way leads round it
    // to the NPC at 10. The other one is farther, at 14, but can be reached and is within the 20
    // units.
    ObstacleManager::Instance().Init(
        ReadMapSource("size 80 80\nwall Long box 5 0 size 2 90 height 3", "test.map"));
    EXPECT_EQ(prey(), &far);
}

TEST_F(ObjHelperTest, ChoosesItemsByDistanceOrByChance) {
    auto& first = Make<Obj_SceneItem>(ObjType::OBJ_SCENE_ITEM);
    auto& second = Make<Obj_SceneItem>(ObjType::OBJ_SCENE_ITEM);
    EXPECT_EQ(ObjHelper::GetCloseRes({}), &second); // of equal ones the last, but within a radius the first
    EXPECT_EQ(ObjHelper::GetCloseRes({}, MyFactor(5, 1), false, false, false, nullptr), &first);
    const std::vector<int32_t> ignored{first.ObjID()};
    EXPECT_EQ(ObjHelper::GetCloseRes({}, MyFactor(5, 1), false, false, false, &ignored), &second);

    const auto pick = [] { return ObjHelper::GetRandomResHeap({}, MyFactor(5, 1), false, false); };
    const auto& heap = Make<Obj_ResourceHeap>(ObjType::OBJ_RES_HEAP);
    Turns(1);
    // A single heap leaves nothing to choose, so no number may be taken. An extra draw would
    // change what later users of the shared source get.
    EXPECT_FALSE(HasDrawn([&] { EXPECT_EQ(pick(), &heap); }));
    Make<Obj_ResourceHeap>(ObjType::OBJ_RES_HEAP);
    Turns(1);
    EXPECT_TRUE(HasDrawn([&] { EXPECT_TRUE(pick()); }));
}

} // namespace
} // namespace client
