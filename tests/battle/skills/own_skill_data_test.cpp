/*
 * Checks what a tribe's skill keeps about itself: how far its aim has filled, the stage this
 * gives, its cooldown and its charges. The rows of skill 5 and of its stages are written first,
 * because InitWithSkillId reads them and fails without them. No battle runs here, so the tests
 * move the times by hand and read back what the setters made of them.
 */
#include "battle/skills/skill/own_skill_data.h"

#include "support/battle_numbers.h"
#include "support/table_rows.h"

namespace client {
namespace {

class OwnSkillDataTest : public testing::Test {
protected:
    // A skill whose stages take these times to fill; without a row for a negative id.
    static void SetStages(std::initializer_list<std::pair<int32_t, int32_t>> idsAndTimes) {
        TableCells skill{{"Id", "5"}, {"CDTime", "1000"}, {"ChargeCDTime", "700"}, {"MaxChargeCount", "3"}};
        std::vector<TableCells> stages;
        for (const auto& [id, time] : idsAndTimes) {
            // The column follows from the number of stages added so far. It must be picked before
            // the push below, and a call can take at most four pairs.
            static constexpr const char* COLUMNS[] = {"SkillExStage_1", "SkillExStage_2", "SkillExStage_3",
                                                      "SkillExStage_4"};
            skill[COLUMNS[stages.size()]] = std::to_string(id);
            stages.push_back(
                {{"Id", std::to_string(id < 0 ? 99 : id)}, {"FillingTime", std::to_string(time)}});
        }
        SetTableRows("SkillTribeBase", {skill});
        SetTableRows("SkillTribeStage", stages);
    }

    // The stage after each tick of 66 ms.
    static std::string Fill(OwnSkillData& data, int ticks) {
        std::string stages;
        for (int i = 0; i < ticks; ++i) {
            // Builds on the time that was kept, so a time that the setter has cut is also the
            // start of the next tick.
            data.SetCurFillingTime(data.CurFillingTime() + 66);
            stages += std::to_string(static_cast<int32_t>(data.CurSkillStage()));
        }
        return stages;
    }
};

TEST_F(OwnSkillDataTest, FillsOneStageAtATimeUpToTheLast) {
    const struct {
        std::initializer_list<std::pair<int32_t, int32_t>> stages;
        const char* reached;
        int32_t time, maxStage;
    } cases[] = {
        {{{1, 0}, {2, 800}, {3, 600}, {-1, 0}}, "1111111111112222222222222", 1400, 2},
        {{{1, 10}, {2, 10}, {3, 10}, {-1, 0}}, "1111", 30, 2},  // the cap leaves no second change
        {{{1, 0}, {2, -1}, {3, 100}, {-1, 0}}, "0000", 100, 1}, // a gap ends the chain
        {{{-1, 0}, {-1, 0}, {-1, 0}, {-1, 0}}, "00", 0, -1},
    };
    // In the first case the stage of 0 ms is over at the first tick. 12 ticks make 792, the 13th
    // makes 858 and passes 800, and the 1650 of 25 ticks are cut to 800 + 600 = 1400. In the
    // second, a tick of 66 is cut to 30, which is enough for two stages but moves on by one.
    for (const auto& each : cases) {
        SetStages(each.stages);
        OwnSkillData data;
        ASSERT_TRUE(data.InitWithSkillId(5, -1, true));
        EXPECT_EQ(Fill(data, static_cast<int>(std::strlen(each.reached))), each.reached);
        EXPECT_EQ(data.CurFillingTime(), each.time);
        EXPECT_EQ(data.GetCanFillingMaxStage(), each.maxStage);
    }
}

TEST_F(OwnSkillDataTest, ProgressIsThatOfTheStage) {
    SetStages({{1, 0}, {2, 800}, {3, 600}, {-1, 0}});
    OwnSkillData data;
    data.InitWithSkillId(5, -1, true);
    data.SetCurFillingTime(200);
    ExpectSame(data.GetCurSkillFillingProgress(), 200, 800);
    // The time of the stage before is taken off: 1000 - 800 = 200 of 600. The stop at 200 above is
    // needed, as one call moves on by one stage at most.
    data.SetCurFillingTime(1000);
    ExpectSame(data.GetCurSkillFillingProgress(), 200, 600);
}

TEST_F(OwnSkillDataTest, ANewSkillMayInheritWhatRunsButStartsWithOneCharge) {
    SetStages({{1, 0}, {2, 800}, {-1, 0}, {-1, 0}});
    for (bool isReset : {false, true}) {
        OwnSkillData data;
        data.InitWithSkillId(5, -1, true);
        data.SetCDTime(400);
        data.SetExtraMaxChargeCount(2);
        data.SetCurChargeCount(0);
        data.SetCurFillingTime(100);
        // Skill 6 has no row, so the call fails and the id stays 5.
        EXPECT_FALSE(data.InitWithSkillId(6, 8, isReset));
        EXPECT_EQ(data.SkillId(), 5);
        EXPECT_TRUE(data.InitWithSkillId(5, 8, isReset));
        EXPECT_EQ(data.TalentCardId(), 8);
        EXPECT_EQ(data.CDTime(), isReset ? 0 : 400);
        // Without a reset the 2 extra charges stay on top of the row's 3.
        EXPECT_EQ(data.MaxChargeCount(), isReset ? 3 : 5);
        EXPECT_EQ(data.CurFillingTime(), isReset ? 0 : 100);
        // It was 0 before, and becomes 1 with or without a reset.
        EXPECT_EQ(data.CurChargeCount(), 1);
        EXPECT_EQ(data.ChargeCDTime(), 700);
    }
}

} // namespace
} // namespace client
