/*
 * Writes small table files under the save root and reads them back through TableManager's lookups,
 * through TableNamed and through helpers in Utils. The tables outlive a single test, so SetUp
 * makes their loads fail, and the first lookup in a test then reads the file that the test wrote.
 * Once a table has been read it keeps its rows, so a later Write shows only after InitTable or the
 * table's own Load.
 */
#include "config/tables/table_manager.h"

#include "config/settings/global_config.h"
#include "config/tables/tab_icon_frame.h"
#include "config/tables/tab_item_show.h"
#include "config/tables/tab_player_name.h"
#include "config/tables/tab_rank.h"
#include "config/tables/tab_rank_winrate.h"
#include "config/tables/tab_sounds.h"
#include "config/tables/table_exception.h"
#include "config/tables/utils_tables.h"
#include "support/error_lines.h"
#include "support/table_named.h"
#include "support/temp_roots.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

namespace client {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class TableManagerTest : public testing::Test {
protected:
    // Rows of a table's file, with as many columns as the client knows unless told.
    void Write(std::string_view name, const std::string& rows, int extraColumns = 0) {
        const TableInfo& info = TableNamed(name).Info();
        std::string types;
        // Leaves the last type to the "int" in the file text below. With three columns the loop
        // writes two types; an extra column makes it one more. Whatever isn't a string goes in as
        // "int", floats too.
        for (size_t i = 0; i + 1 < info.columns.size() + extraColumns; ++i)
            types +=
                i < info.columns.size() && info.columns[i].type == CellType::STRING ? "string\t" : "int\t";
        std::string path = FileHelper::SavePathRoot() + "/" + std::string(info.file);
        ASSERT_TRUE(FileHelper::WriteFileBytes(path, "\n" + types + "int\n\n" + rows, true));
    }

    // A load that fails leaves the table to its next lookup.
    void SetUp() override {
        for (Table& table : TableManager::Tables())
            EXPECT_ANY_THROW(table.Load("\n\n\nno row"));
        m_Errors.Take();
    }

    TempRoots m_Roots;
    ErrorLines m_Errors;
};

TEST_F(TableManagerTest, FindsRowsByKeyInFileOrder) {
    // The row without a key belongs to 5, the key above it. Key 7 appears three times with others
    // in between, and its rows are still numbered 0, 1 and 2 in file order.
    Write("RankWinrate", "7\t\t0.5\n3\t\t1\n7\t\t1.5\n5\t\t2\n\t\t2.5\n7\t\t3\n");
    EXPECT_EQ(TableManager::GetRankWinrateByID(7, -1), nullptr);
    EXPECT_EQ(TableManager::GetRankWinrateByID(7, 1)->Winrate, 1.5f);
    EXPECT_EQ(TableManager::GetRankWinrateByID(7, 2)->Winrate, 3.0f);
    EXPECT_EQ(TableManager::GetRankWinrateByID(7, 3), nullptr);
    EXPECT_EQ(TableManager::GetRankWinrateByID(5, 1)->Winrate, 2.5f);
    EXPECT_EQ(TableManager::GetRankWinrateByID(4, 0), nullptr);
    EXPECT_FALSE(TableManager::GetRankWinrateByID(4));
    EXPECT_THAT(TableManager::GetRankWinrateKeysList(), ElementsAre(7, 3, 5));

    std::string walk;
    for (auto [key, rows] : TableManager::GetRankWinrate()) {
        walk += std::to_string(key) + ":";
        for (const Tab_RankWinrate* row : rows)
            walk += " " + Text::FromFloat(row->Winrate);
        walk += "\n";
    }
    EXPECT_EQ(walk, "7: 0.5 1.5 3\n3: 1\n5: 2 2.5\n");
}

TEST_F(TableManagerTest, ConvertsEachColumnAsItsType) {
    // Integer cells take a sign and blanks around the number, and "--" gives 0, while a string
    // cell keeps its blanks. Rewards and their numbers alternate as 10/11, 20/21 and 30/31, so
    // reward 2 is 30 and number 0 is 11.
    Write("Rank", "1\tnote\t-5\t+6\t abc \t 7 \t--\t10\t11\t20\t21\t30\t31\t0\t1.25e2\n");
    const Tab_Rank* rank = TableManager::GetRankByID(1, 0);
    EXPECT_EQ(rank->NameDic, -5);
    EXPECT_EQ(rank->DescDic, 6);
    EXPECT_EQ(rank->Icon, " abc ");
    EXPECT_EQ(rank->LowSection, 7);
    EXPECT_EQ(rank->HighSection, 0);
    EXPECT_EQ(rank->SubtractionFactor, 125.0f);
    EXPECT_EQ(rank->GetRewardCount(), 3);
    EXPECT_EQ(rank->GetRewardbyIndex(2), 30);
    EXPECT_EQ(rank->GetRewardNumbyIndex(0), 11);
    EXPECT_EQ(rank->GetRewardbyIndex(3), -1);
    EXPECT_EQ(rank->GetRewardNumbyIndex(-1), -1);

    Write("PlayerName", "2\t\tFox\n\t\tOwl\n");
    EXPECT_EQ(TableManager::GetPlayerNameByID(2, 1)->Id, "2");

    // A flag needn't be 1 to be true: the only 1 in this row is its key, yet Default and
    // ForceOverdue are set. The second row ends after its key, which leaves Default false.
    Write("IconFrame", "1\t\t0\t0\t\t\t0\t0\t0\t2\t0\t0.5\t0\t-1\t0\n2\n");
    const Tab_IconFrame* frame = TableManager::GetIconFrameByID(1, 0);
    EXPECT_TRUE(frame->Default && !frame->CanShowInList && frame->ForceOverdue);
    EXPECT_FALSE(TableManager::GetIconFrameByID(2, 0)->Default);

    Write("Sounds", "1\t\tdrum\tSounds/drum\t0.5\t1\t0\t0\t1\t0\t0\t0\t-32768\t128\t0\n");
    EXPECT_EQ(TableManager::GetSoundsByID(1, 0)->CurMaxPlayingCount, -32768);
}

TEST_F(TableManagerTest, ScriptsReadTheSameRowsByName) {
    // Counted from 0, "icon" is cell 3, "head" sixteen tabs later is cell 19 and "icon2" is cell
    // 22. Slots and their icons alternate from 19 on, so these are SpineSlot 0 and SpineSlotIcon
    // 1.
    Write("ItemShow", "4\t\t9\ticon" + std::string(16, '\t') + "head\t\t\ticon2\n");
    Table& table = TableNamed("ItemShow");
    const void* row = table.Row(4, 0);
    std::map<std::string_view, std::string> fields;
    for (const Field& field : table.Info().fields)
        fields[field.name] = field.Read(row).ToText();
    EXPECT_EQ(fields["Id"] + fields["NameTxtId"] + fields["Icon"] + fields["ShowSpecial"], "49icon0");
    std::map<std::string_view, const TableArray*> arrays;
    for (const TableArray& array : table.Info().arrays)
        arrays[array.name] = &array;
    ASSERT_EQ(arrays.size(), 2u);
    EXPECT_EQ(arrays["SpineSlot"]->count, 9);
    EXPECT_EQ(arrays["SpineSlot"]->Read(row, 0).Get<std::string>(), "head");
    EXPECT_EQ(arrays["SpineSlotIcon"]->Read(row, 1).Get<std::string>(), "icon2");
    EXPECT_EQ(arrays["SpineSlot"]->Read(row, 9).Get<std::string>(), "");

    // The row is null, so the index -1 has to be turned down before the row is read. The answer
    // depends on the element type.
    auto none = [](std::string_view name) { return TableNamed(name).Info().arrays[0].Read(nullptr, -1); };
    EXPECT_EQ(none("Rank").Get<int32_t>(), -1);
    EXPECT_EQ(none("CopySceneExpRule").Get<float>(), 0.0f);
    EXPECT_EQ(none("StrFilter").Get<bool>(), false);
}

TEST_F(TableManagerTest, NewLoadsLeaveOldRowsAlone) {
    Write("RankWinrate", "1\t\t0.5\n");
    TableView<Tab_RankWinrate> table = TableManager::GetRankWinrate();
    RowList<Tab_RankWinrate> rows = table.Find(1);
    // Writing the file changes nothing yet: the view shows key 1 until InitTable and key 2
    // afterwards. The row list taken earlier keeps the old rows alive, so its row is still
    // readable at the end.
    Write("RankWinrate", "2\t\t0.25\n");
    EXPECT_EQ(table.Size(), 1u);
    EXPECT_TRUE(table.Find(1));
    EXPECT_TRUE(TableManager::InitTable());
    EXPECT_FALSE(table.Find(1));
    EXPECT_EQ(table.Find(2)[0]->Winrate, 0.25f);
    EXPECT_EQ(rows[0]->Winrate, 0.5f);
}

TEST_F(TableManagerTest, AnEmptyTableIsReadOnce) {
    Write("Rank", "");
    EXPECT_EQ(TableManager::GetRankByID(1, 0), nullptr);
    // A file without rows counts as a finished load, so the lookup below doesn't go back to the
    // new file.
    Write("Rank", "1\t\t1\n");
    EXPECT_EQ(TableManager::GetRankByID(1, 0), nullptr);
    EXPECT_TRUE(TableManager::InitTable());
    EXPECT_NE(TableManager::GetRankByID(1, 0), nullptr);
}

TEST_F(TableManagerTest, AWrongWidthEndsTheLoadOfAllTables) {
    Write("RankWinrate", "1\t\t0.5\n");
    Write("Rank", "1\t\t1\n", 1);
    Write("Activity", "1\t\tNow\n");
    EXPECT_FALSE(TableManager::InitTable());
    EXPECT_THAT(m_Errors.Take(),
                HasSubstr("Load Tables/Rank.txt error as CodeSize:MAX_RECORD not Equal DataSize:" +
                          std::to_string(TableNamed("Rank").Info().columns.size() + 1) + "\n"));
    EXPECT_EQ(TableNamed("Activity").Rows().KeyCount(), 1u);
    // A table that can't be loaded throws, where an unknown key would give null. The failure isn't
    // final: the next lookup reads the corrected file.
    EXPECT_THROW(TableManager::GetRankByID(1, 0), TableException);
    m_Errors.Take();
    Write("Rank", "1\t\t1\n");
    EXPECT_NE(TableManager::GetRankByID(1, 0), nullptr);
}

TEST_F(TableManagerTest, ACellThatDoesntFitNamesItsPlace) {
    auto errorOf = [&](const std::string& rows) -> std::string {
        Write("Rank", rows);
        try {
            TableManager::InitTable();
        } catch (const FormatError& error) {
            return error.what();
        } catch (const OverflowError& error) {
            return std::string("overflow: ") + error.what();
        }
        return "";
    };
    EXPECT_THAT(errorOf("1\n2\t\t1\tno\n"), HasSubstr("Tables/Rank.txt, line 5, column DescDic: \"no\""));
    EXPECT_THAT(errorOf("1\t\t1.5\n"), HasSubstr("column NameDic"));
    EXPECT_THAT(errorOf("x\n"), HasSubstr("line 4, column Id"));
    // 4294967296 is 2 to the power of 32: a well-formed number, but too large for the column,
    // hence the other error type.
    EXPECT_THAT(errorOf("1\t\t4294967296\n"), HasSubstr("overflow: Tables/Rank.txt, line 4, column NameDic"));
    EXPECT_THAT(errorOf("1\n"), IsEmpty());
}

TEST_F(TableManagerTest, LoadsFromManyThreadsDontMix) {
    std::string rows;
    for (int i = 0; i < 2000; ++i)
        rows += std::to_string(i) + "\t\t" + std::to_string(i) + "\n";
    Write("RankWinrate", rows);
    Write("UserExp", rows);
    std::vector<std::thread> threads;
    std::atomic<int> wrong = 0;
    for (int thread = 0; thread < 4; ++thread) {
        threads.emplace_back([&, thread] {
            for (int i = 0; i < 2000; ++i) {
                wrong += TableManager::GetRankWinrateByID(i, 0)->Winrate != static_cast<float>(i);
                wrong += TableNamed("UserExp").Rows().KeyCount() != 2000;
                // Each thread reloads the table four times, at its own number plus 0, 500, 1000
                // and 1500, so reloads fall among the other threads' lookups.
                if (i % 500 == thread)
                    TableNamed("RankWinrate").Load();
            }
        });
    }
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_EQ(wrong, 0);
}

TEST_F(TableManagerTest, TheFirstSectionThatHoldsTheScoreIsTheRank) {
    auto row = [](int id, int low, int high) {
        return std::to_string(id) + "\t\t0\t0\t\t" + std::to_string(low) + "\t" + std::to_string(high) + "\n";
    };
    // In file order, rank 2 starts at 101 and has no upper limit because its high end is 0, rank 1
    // covers 1 to 100 and rank 3 covers 50 to 200. Scores 100 and 101 fit rank 3 as well, but the
    // earlier row wins. Score 0 fits none and gives -1.
    Write("Rank", row(2, 101, 0) + row(1, 1, 100) + row(3, 50, 200));
    const std::pair<int32_t, int32_t> ranks[] = {{0, -1}, {1, 1}, {100, 1}, {101, 2}, {INT32_MAX, 2}};
    for (auto [score, rank] : ranks)
        EXPECT_EQ(Utils::GetRankByScore(score), rank) << score;
    Write("Rank", row(4, 0, 9));
    TableNamed("Rank").Load();
    EXPECT_EQ(Utils::GetRankByScore(-5), 4);
}

TEST_F(TableManagerTest, IconsComeFromTheTableOrFromAnAddress) {
    const int32_t standard = GlobalConfig::DefaultMaleIconId(), other = standard + 1;
    Write("PlayerIcon", std::to_string(standard) + "\t\tboy\tboy_round\n" + std::to_string(other) +
                            "\t\tgirl\tgirl_round\n");
    auto icon = [](int32_t type, int32_t id, bool squareMode, bool isLocal) {
        std::string url = "old";
        Utils::GetIconData(type, id, "http", squareMode, isLocal, url);
        return url + (isLocal ? " local" : "");
    };
    // Type 0 takes the standard icon whatever the id, type 1 the icon of the id. Square mode picks
    // the first name, otherwise the round one is used. An unknown id falls back to the given
    // address but still counts as local. Type 2 gives the address even if isLocal is passed as
    // true, while type 5 goes by that flag.
    EXPECT_EQ(icon(0, other, true, false), "boy local");
    EXPECT_EQ(icon(1, other, false, false), "girl_round local");
    EXPECT_EQ(icon(1, other + 1, false, false), "http local");
    EXPECT_EQ(icon(2, other, true, true), "http");
    EXPECT_EQ(icon(5, other, true, true), "girl local");
    EXPECT_EQ(icon(5, other, true, false), "http");
}

} // namespace
} // namespace client
