/*
 * Checks how drop tables turn into results: candidate texts are parsed, a drop list rolls them by
 * rate and weight, and altars hand out their rows. Table rows are set from literals before the
 * code that reads them is initialised. Random results are gathered over many rolls and compared as
 * sets, while expected error texts are taken from the captured lines.
 */
#include "battle/flow/combat_drops.h"
#include "battle/flow/drop_manager.h"
#include "config/tables/tab_altar_drop_data.h"
#include "support/error_lines.h"
#include "support/table_rows.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using testing::ElementsAre;

class DropsTest : public testing::Test {
protected:
    // What turns up in many rolls, as "type:id*number".
    static std::set<std::string> Roll(int32_t listId) {
        // The set drops repeats and sorts the texts, so the order in ElementsAre is fixed however
        // the rolls fall.
        std::set<std::string> found;
        for (int i = 0; i < 500; ++i) {
            std::string all;
            for (const DropResult& each : DropManager::Instance().GetDropResultByDropListId(listId))
                all += std::to_string(each.resultType) + ":" + std::to_string(each.resultId) + "*" +
                       std::to_string(each.resultNum) + " ";
            found.insert(all);
        }
        return found;
    }

    ErrorLines errors;
};

TEST_F(DropsTest, RollsByWeightAndRate) {
    // The weight stands before the colon, then come type, id, least and greatest number. The
    // greatest is left out: 0,1001,2,5 gives 2 to 4. Equal bounds give just that number, and items
    // joined by a semicolon come together.
    SetTableRows("DropData", {{{"Id", "1"}, {"Candidates001", "\"5:0,1001,2,5;4,2001,1,1\""}},
                              {{"Id", "2"},
                               {"Candidates001", "1:0,1,1,1"},
                               {"Candidates002", "1:0,2,1,1"},
                               {"Candidates003", "1:0,3,1,1"}}});
    // The second entry of list 2 has a rate of 0 and must not show up. List 3 names a row 7 that
    // isn't there, so it yields nothing but an error.
    SetTableRows("DropList",
                 {{{"Id", "1"}, {"Data01", "1"}, {"Rate01", "100"}},
                  {{"Id", "2"}, {"Data01", "2"}, {"Rate01", "99"}, {"Data02", "1"}, {"Rate02", "0"}},
                  {{"Id", "3"}, {"Data01", "7"}, {"Rate01", "100"}}});
    DropManager::Instance().Init();
    EXPECT_EQ(errors.Take(), "");
    EXPECT_THAT(Roll(1), ElementsAre("0:1001*2 4:2001*1 ", "0:1001*3 4:2001*1 ", "0:1001*4 4:2001*1 "));
    // A draw equal to a weight still chooses it, so the last of equal ones never comes; 99 is certain.
    EXPECT_THAT(Roll(2), ElementsAre("0:1*1 ", "0:2*1 "));
    EXPECT_THAT(Roll(3), ElementsAre(""));
    EXPECT_THAT(errors.Take(),
                testing::StartsWith("can not find drop data nDropListId: 3 DropData Id : 7\n"));
}

TEST_F(DropsTest, LeavesOutWhatIsNoDrop) {
    DropData data;
    data.AddDropCandidates("\"10:0,1,1,1;\""); // one item is good
    EXPECT_EQ(errors.Take(), "");
    EXPECT_EQ(data.TotalWeight(), 10);
    // Broken in turn: no items, a weight that is no number, a missing field, a least number above
    // the greatest, a second colon. A refused text must leave the candidate from before alone.
    for (const char* bad : {"10", "x:0,1,1,1", "10:0,1,1", "10:0,1,5,2", "1:2:0,1,1,1"}) {
        data.AddDropCandidates(bad);
        EXPECT_THAT(errors.Take(),
                    testing::EndsWith("init drop candidate fail data is " + std::string(bad) + "\n"));
    }
    EXPECT_EQ(data.Candidates().size(), 1u);
}

class TestDrops : public CombatDrops {
public:
    using CombatDrops::CleanUpDrops;
    using CombatDrops::InitAltarDropData;
    using CombatDrops::LoadDefaultSceneItems;
};

TEST_F(DropsTest, AltarsGiveEverythingOnceBeforeAnythingComesAgain) {
    std::vector<TableCells> rows;
    for (int id = 1; id <= 4; ++id)
        rows.push_back({{"Id", std::to_string(id)},
                        {"AltarType", "1"},
                        {"Rate", std::to_string(id * 10)},
                        {"ScoreLimit", id == 4 ? "1000" : "0"}});
    SetTableRows("AltarDropData", rows);
    TestDrops drops;
    drops.InitAltarDropData(999);
    // Twenty rounds of three show that the pool fills again only when it is empty: an id that came
    // twice within a round would fail the insert.
    for (int round = 0; round < 20; ++round) {
        std::set<int32_t> ids;
        while (ids.size() < 3) {
            const Tab_AltarDropData* row = drops.GenerateDropData(1);
            ASSERT_TRUE(row);
            EXPECT_TRUE(ids.insert(row->Id).second);
        }
        EXPECT_THAT(ids, ElementsAre(1, 2, 3)); // the fourth is for better players
    }
    EXPECT_FALSE(drops.GenerateDropData(2));
    EXPECT_NE(errors.Take(), "");
}

TEST_F(DropsTest, ReadsItemsAndStepsFromTexts) {
    TestDrops drops;
    // 1001 stands there twice and keeps its first number. 1002 with 0 and abc are dropped without
    // a word; only 1003, which has no number, is reported.
    drops.LoadDefaultSceneItems("\"1001:2,1001:5,1002:0,abc:1,1003\"");
    EXPECT_EQ(errors.Take(), "load default scene item data faild 1003\n");
    EXPECT_EQ(drops.DefaultSceneItems().Size(), 1u);
    EXPECT_EQ(*drops.DefaultSceneItems().Find(1001), 2);

    // The greatest key not above the asked one counts: 59 still gives 30, and 90 gives 20. Below
    // the first key, as for -5, the fallback 7 comes back.
    const struct {
        int32_t key, value;
    } steps[] = {{-5, 7}, {0, 30}, {59, 30}, {90, 20}, {120, 10}, {999, 10}};
    for (const auto& [key, value] : steps)
        EXPECT_EQ(drops.GetMaxDataValue(MaxDataType::EnergyFillTime, "0:30,60:20,120:10", key, 7), value);
    EXPECT_EQ(drops.GetMaxDataValue(MaxDataType::EnergyFillTime, "", 5, 7), 7);
}

} // namespace
} // namespace client
