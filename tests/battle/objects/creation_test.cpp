/*
 * Checks how objects come into a battle: from points of the scene, drop rolls, places on a ring,
 * delays and the goods of the dead. The tests fill the tables they need and then call CombatUtil,
 * mostly within a prepared or running battle. Besides the result they look at how many ids and
 * random numbers a call uses up, since all later ids and rolls depend on that. Expected errors are
 * taken from the fixture's log as text.
 */
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/drop_manager.h"
#include "battle/flow/modes/combat_logic_poison.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/pick_item_logic.h"
#include "core/id_generator.h"
#include "core/math/utils_geometry.h"
#include "support/tribe_battle_fixture.h"

namespace client {
namespace {

class CreationTest : public TribeBattleFixture {
protected:
    // The rows get no Id here. The tests refer to them as 1, 2 and so on, in the order given.
    static void SetDrops(const std::vector<std::string>& candidates) {
        std::vector<TableCells> rows;
        for (const std::string& candidate : candidates)
            rows.push_back({{"Candidates001", candidate}});
        SetRows("DropData", rows, {});
        // Comes after the change of the table, so that the manager works with the new rows.
        DropManager::Instance().Init();
    }
    // How many numbers the call takes from the battle's random source.
    template <typename Call>
    static int32_t CountDraws(const Call& call) {
        // Notes the number that follows the call, then starts again from the same seed and counts
        // the numbers before it. If the call took four, the fifth matches and the count is 4. The
        // count stops at 20, and the wide range makes a match by chance unlikely.
        SeedRandom& random = *Singleton<SeedRandom>::GetInstance();
        random.SetSeed(3);
        call();
        const int32_t next = random.Range(0, 1 << 30);
        random.SetSeed(3);
        int32_t draws = 0;
        while (random.Range(0, 1 << 30) != next && draws < 20)
            ++draws;
        return draws;
    }
};

TEST_F(CreationTest, FailuresOfPointsUseUpTheirId) {
    Prepare(BattleType::CASUAL);
    SetTableRows("ObjEnergyPointBaseAttr", {{{"Id", "3"}}});
    SetPoints({{{"DataID", "3"}}, {{"DataID", "4"}}});
    const int32_t first = CombatUtil::CreateEnergyPoint(-1, 1);
    // Point 2 names an energy point without a row. This gives -1 and takes no id, as the next call
    // gets first + 1.
    EXPECT_EQ(CombatUtil::CreateEnergyPoint(-1, 2), -1); // draws nothing
    EXPECT_EQ(CombatUtil::CreateEnergyPoint(-1, 1), first + 1);
    // Only two points are set, yet the call returns the next id for point 99. An id from it is
    // thus no proof that there is an object.
    EXPECT_EQ(CombatUtil::CreatePointNpc(-1, 99, nullptr), first + 2);
    EXPECT_EQ(CombatUtil::CreatePointSceneItem(-1, 2), first + 3);
    EXPECT_EQ(CombatUtil::CreateEnergyPoint(-1, 1), first + 4);
    EXPECT_EQ(CombatUtil::CreateResBuilding(-1, 1, 5), -1);
    EXPECT_EQ(errors.Take(), "create res area faild by base attr id 5\n");
}

TEST_F(CreationTest, AnAltarIsWhatItsPointRolls) {
    // After the colon come the results, split by semicolons, each with its type, its id and the
    // least and greatest count. Type 5 stands for an altar. The second row yields two results,
    // which brings a warning but still makes an altar.
    SetDrops({"1:5,30,1,1", "1:5,30,1,1;5,31,1,1", "1:0,30,1,1", "1:5,99,1,1"});
    SetTableRows("ObjAltarBaseAttr", {{{"Id", "30"}}});
    Prepare(BattleType::CASUAL);
    const struct {
        const char* dropData;
        bool isMade;
        const char* error;
    } cases[] = {
        {"1", true, ""},
        {"2", true, "create altar building warning random result count 2\n"},
        {"3", false, "error to create altar by drop result type 0\n"},
        {"4", false, "create altar faild by base attr id 99\n"},
    };
    for (const auto& [dropData, isMade, error] : cases) {
        SetPoints({{{"DataID", dropData}}});
        EXPECT_EQ(CombatUtil::CreateAltar(-1, 1) != -1, isMade) << dropData;
        EXPECT_EQ(errors.Take(), error);
    }
}

TEST_F(CreationTest, CoinsComeInThreeSizesThatAddUp) {
    const struct {
        int32_t total, small, middle, big;
    } cases[] = {{0, 0, 0, 0}, {15, 15, 0, 0}, {79, 49, 6, 0}, {100, 45, 7, 1}};
    for (const auto& [total, small, middle, big] : cases) {
        int32_t counts[3];
        // The last three numbers are what a small, middle and big coin are worth. So 79 is 49 + 6
        // * 5, and 100 is 45 + 7 * 5 + 20.
        CombatUtil::GetMixCoinNum(total, {1, 2, 3, 1, 5, 20}, counts[0], counts[1], counts[2]);
        EXPECT_EQ(counts[0], small) << total;
        EXPECT_EQ(counts[1], middle) << total;
        EXPECT_EQ(counts[2], big) << total;
    }
}

TEST_F(CreationTest, PlacesOnARing) {
    SetTableRows("ObjSumBaseAttr", {{{"Id", "8"}}});
    Begin(BattleType::CASUAL, {0});
    Tribe(1).SetPosition({4000, 0, 4000});
    MyInt3 place;
    // Radii are fractions and positions thousandths, so 3/1 means 3000. With equal radii the call
    // draws one number less than with different ones.
    EXPECT_EQ(CountDraws([&] { place = CombatUtil::RandomCirclePos({1000, 0, 0}, {3, 1}, {3, 1}); }), 4);
    EXPECT_NEAR((place - MyInt3(1000, 0, 0)).magnitude(), 3000, 5);
    EXPECT_EQ(CountDraws([] { CombatUtil::RandomCirclePos({1000, 0, 0}, {3, 1}, {4, 1}); }), 5);

    // Uses up an id, so that the summoned object must get the one after it.
    const int32_t last = IDGenerator::GenerateObjID();
    const auto summon = [] {
        CombatUtil::createSummonInRamge(Tribe(1), 8, {2, 1}, {5, 1}, SummonSlotType::IMPACT);
    };
    EXPECT_EQ(CountDraws(summon), 2);
    const auto* made =
        ObjCast<Obj_Summoned>(ObjManager::Instance().FindObjInScene(last + 1, ObjType::OBJ_SUMMONED));
    ASSERT_TRUE(made);
    const float distance = Utils::GetHorizontalDistance(made->Position(), Tribe(1).Position()).single();
    // The ring reaches from 2 to 5, with a little room for rounding.
    EXPECT_GE(distance, 1.9f);
    EXPECT_LT(distance, 5.1f);
    // Also when there is nothing to summon.
    EXPECT_EQ(CountDraws([] {
                  // Kind 9 has no row, but the draws are the same, so a missing row does not shift
                  // the rolls that follow.
                  CombatUtil::createSummonInRamge(Tribe(1), 9, {2, 1}, {5, 1}, SummonSlotType::IMPACT);
              }),
              2);
}

TEST_F(CreationTest, ItemsThatComeLaterDoSoOnlyInTheSafeArea) {
    SetTableRows("ObjSceneItemBaseAttr", {{{"Id", "1"}}});
    GlobalSettings settings = GlobalConfig::Values();
    settings.ScenePoisonMerSpeedMulti = {1};
    GlobalConfig::Use(settings);
    Begin(BattleType::POISON, {0, 1});
    CombatLogic_Poison& poison = *CombatUtil::GetPoisonCombatLogic();
    // The area has a radius of 20, so x = 30000 lies outside it and x = 10000 inside.
    for (int32_t i = 0; i < 2; ++i)
        poison.AddSafeAreaData(MyInt3::zero, MyFactor(20, 1));
    poison.CreateFirstSafeArea();
    const auto create = [](int32_t x, int32_t delay) {
        return CombatUtil::CreateDelayResource(1, -1, x, 0, MyFactor::zero, MyFactor::zero, delay);
    };
    // Without a delay the item is made at once, even outside. With one the call returns -1 in
    // either case, so here -1 does not mean that nothing will come. After a second only the item
    // inside has been added.
    EXPECT_NE(create(30000, 0), -1);
    EXPECT_EQ(create(30000, 500), -1);
    EXPECT_EQ(create(10000, 500), -1);
    EXPECT_EQ(ObjManager::Instance().GetSceneItemNum(1), 1);
    RunSeconds(1);
    EXPECT_EQ(ObjManager::Instance().GetSceneItemNum(1), 2);
}

TEST_F(CreationTest, TheDeadLeaveWhatTheyCarriedAndMore) {
    SetTableRows("ObjSceneItemBaseAttr", {{{"Id", "1"}}, {{"Id", "2"}, {"ItemType", "1"}}, {{"Id", "3"}}});
    // The one candidate gives 15 of item 1, the buff 70 and two of item 3.
    SetDrops({"1:0,1,15,15;3,70,1,1;0,3,2,2"});
    SetTableRows("DropList", {{{"Id", "1"}, {"Rate01", "100"}, {"Data01", "1"}, {"Data02", "-1"}}});
    Begin(BattleType::CASUAL, {0});
    PlayerCombatData& player =
        *CombatManager::Instance().PlayerCombatDataContainer().GetTribeCombatData(Tribe(1).Guid());
    for (int32_t item : {1, 2, 3})
        player.AddSceneItemNum(item, 30);
    OrderedMap<int32_t, int32_t> items;
    std::vector<int32_t> buffs;
    int32_t meatLimit = 5, weapon = 6;
    // Adds what the player carried, the roll of drop list 1 and two of item 40. That makes 30 + 15
    // of item 1 and 30 + 2 of item 3, in all 45 + 32 + 2 = 79. No object 99 is there to ask, so
    // the last two arguments keep their values.
    CombatUtil::CreateTribeItems(99, Tribe(1).Guid(), 1, 40, 2, items, buffs, meatLimit, weapon);
    EXPECT_EQ(items[1], 45);
    EXPECT_FALSE(items.Contains(2)); // not a resource
    EXPECT_EQ(items[3], 32);
    EXPECT_EQ(items[40], 2);
    EXPECT_EQ(CombatUtil::GetItemTotalCount(items), 79);
    EXPECT_EQ(buffs, std::vector{70});
    EXPECT_EQ(meatLimit, 5); // the tribe is gone
    EXPECT_EQ(weapon, 6);
}

} // namespace
} // namespace client
