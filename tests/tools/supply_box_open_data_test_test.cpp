/*
 * Runs the supply box simulation with chosen random numbers and compares its log with the tags and
 * cards that these must give. The fixture writes two tags into the tables and replaces the random
 * source, so each draw can be followed by hand. Run feeds the draws, starts the simulation and
 * returns its log. The last test uses the game's own tables and real chance instead, and checks
 * only a lower bound.
 */
#include "support/error_lines.h"
#include "support/game_data.h"
#include "support/table_rows.h"
#include "tools/supply_box_open_data_test.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using testing::HasSubstr;
using testing::Not;

class SupplyBoxTest : public testing::Test {
protected:
    SupplyBoxTest() {
        // The weights add up to 10000. Tag 2 has the higher priority and so takes draws up to
        // 3000, and tag 1 takes the rest. Tag 2 is the designated one and has a single card, tag 1
        // has three.
        SetTableRows("TreasureBox", {{{"Id", "2"},
                                      {"ItemList", "21"},
                                      {"Priority", "2"},
                                      {"BaseWeight", "3000"},
                                      {"BaseLine", "2000"},
                                      {"IsSelectGoHappy", "1"}},
                                     {{"Id", "1"},
                                      {"ItemList", "11:12:13"},
                                      {"Priority", "1"},
                                      {"BaseWeight", "7000"},
                                      {"NewCardProbabilityCoefficient", "0.1"},
                                      {"NewCardProbabilityMax", "0.8"}}});
        SetTableRows("HappyTime", {{{"Id", "0"}, {"BasicProbability", "0.5"}, {"MinDay", "1"}}});
        m_Box.打印开关_显示详细运行过程 = false;
        m_Box.设置一次开启标签个数 = 2;
    }
    // Tables outlive the fixture, so the made-up rows are emptied for whoever comes next.
    ~SupplyBoxTest() override {
        SetTableRows("TreasureBox", {});
        SetTableRows("HappyTime", {});
    }

    // Each opening's tags and cards, as "1>11 ", and how often each tag came, as "1:50% ".
    std::string Run(std::vector<int32_t> draws) {
        size_t next = 0;
        // Asking for more draws than given throws, and the check after Init catches asking for
        // fewer. The function refers to locals of Run, so the box may draw only while Run is at
        // work.
        m_Box.m_GetRandomNum = [&](int32_t, int32_t) { return draws.at(next++); };
        // Drops lines from before, so that the returned log belongs to this run alone.
        m_Errors.Take();
        m_Box.Init();
        EXPECT_EQ(next, draws.size());
        return m_Errors.Take();
    }
    // Must match the log to the letter, colours and spaces included.
    static std::string Result(int32_t tag, int32_t card) {
        return Text::Format("标签:<color=#00BD15>{0} </color>卡:<color=#00BD99> {1} </color>", tag, card);
    }

    ErrorLines m_Errors;
    SupplyBoxOpenDataTest m_Box;
};

TEST_F(SupplyBoxTest, AnOpeningWithoutADesignatedTagGetsOne) {
    // 3001 is just past tag 2's weight and gives tag 1. 9999 would give tag 1 again, but the
    // opening still lacks a designated tag and gets tag 2. 3333 is the last draw in the first
    // third, card 11. Each tag then makes up half of the two.
    const std::string log = Run({3001, 9999, 3333}); // the second tag's card needs no draw
    EXPECT_THAT(log, AllOf(HasSubstr(Result(1, 11)), HasSubstr(Result(2, 21)), HasSubstr("50%")));
}

TEST_F(SupplyBoxTest, LuckRepeatsADesignatedTagOnceItsDaysHavePassed) {
    // The highest priority wins the draws up to its weight, that one included.
    EXPECT_THAT(Run({3000, 3001, 6667}), AllOf(HasSubstr(Result(1, 13)), HasSubstr(Result(2, 21))));
    // Now MinDay is reached, and a draw for luck comes after the two for the tags. With a
    // probability of 0.5, 50 still wins and puts tag 2 in the place of tag 1; 51 loses, so tag 1
    // stays and 0 draws its first card.
    m_Box.多久未开启HappyTime_天 = 1;
    EXPECT_THAT(Run({3000, 3001, 50}), AllOf(HasSubstr(Result(2, 21)), Not(HasSubstr(Result(1, 11)))));
    EXPECT_THAT(Run({3000, 3001, 51, 0}), HasSubstr(Result(1, 11)));
}

TEST_F(SupplyBoxTest, NewCardsBecomeLikelierTheLongerNoneCame) {
    m_Box.已拥有卡数据 = {11, 12};
    EXPECT_THAT(Run({3000, 3001, 6000}), HasSubstr(Result(1, 12))); // a third for each
    m_Box.多久未开启新卡_次 = 20;                                   // four of five draws, and no more
    // Twenty times 0.1 is far above the limit of 0.8, so the new card 13 gets 0.8 and the two
    // owned ones share 0.2. Their part ends at 2000, and 2100 falls to card 13.
    EXPECT_THAT(Run({3000, 3001, 2100}), HasSubstr(Result(1, 13)));
}

TEST_F(SupplyBoxTest, ABadRowEndsTheRunAndIsNamed) {
    SetTableRows("TreasureBox",
                 {{{"Id", "7"}, {"ItemList", "11:x"}, {"BaseWeight", "10000"}, {"IsSelectGoHappy", "1"}}});
    try {
        // The exception leaves Run before its count of draws, so how many were used doesn't matter
        // here.
        Run({1, 1});
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "TreasureBox.txt, row 7, ItemList: \"x\" is no card");
    }
}

// With them an opening always has a rare weapon, and no lucky time comes.
TEST(SupplyBoxDataTest, TheGamesOwnBoxesCanBeOpened) {
    const GameData data;
    ErrorLines errors;
    SupplyBoxOpenDataTest boxes;
    // Without the details the log keeps the summary, which is searched for the count of tag 3.
    boxes.打印开关_显示详细运行过程 = boxes.打印开关_显示最终标签出卡结果 = false;
    boxes.本次执行次数 = 500;
    boxes.Init();
    const std::string log = errors.Take(), rare = "标签:<color=#00BD15>3</color>出现次数:<color=#00BD15>";
    const size_t place = log.find(rare);
    ASSERT_NE(place, log.npos) << log;
    // The number follows the label directly, and stoi stops at the markup after it. 500 openings
    // with at least one such tag each make 500 or more.
    EXPECT_GE(std::stoi(log.substr(place + rare.size())), 500);
}

} // namespace
} // namespace client
