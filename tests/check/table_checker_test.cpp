#include "check/table_checker.h"

#include "support/table_named.h"
#include "support/temp_roots.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

namespace client {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(TableCheckerTest, NamesEveryMistakeWithItsPlace) {
    TempRoots roots;
    std::string folder = roots.Folder() + "/data";
    std::filesystem::create_directories(folder + "/Tables");
    auto write = [&](std::string_view file, const std::string& text) {
        std::ofstream(folder + "/" + std::string(file), std::ios::binary) << text;
    };
    auto writeRows = [&](const TableInfo& info, const std::string& rows) {
        std::string names, types;
        for (const TableColumn& column : info.columns) {
            // The order must follow the values of the column type, which serve as index here.
            constexpr const char* WORDS[] = {"string", "int", "float", "short", "bool", "string"};
            names += (names.empty() ? "" : "\t") + std::string(column.name);
            types += (types.empty() ? "" : "\t") + std::string(WORDS[static_cast<size_t>(column.type)]);
        }
        write(info.file, names + "\n" + types + "\n\n" + rows);
    };
    for (const Table& table : TableManager::Tables())
        writeRows(table.Info(), "");
    EXPECT_THAT(TableChecker().Check(folder), IsEmpty());

    const TableInfo& box = TableNamed("MessageBox").Info();
    // A row for each kind of mistake. The row with key 2 gets as many tabs as there are columns,
    // hence one cell too many, while the last row has 5 of 6. Message 7 exists below; 8 doesn't.
    writeRows(box, "1\t\t7\tlong\t0\tnever\nx\n2" + std::string(box.columns.size(), '\t') +
                       "\n3\t\xff\t-1\t0\t0\t0\n4\t\t8\t0\t0\t0\n5\t\t-1\t1,5\t0\t0\n6\t-1\t0\t0\t0\n");
    // Only the second 7 is a mistake: the line without a key passes, and 6 may follow 7.
    writeRows(TableNamed("StrDictionary").Info(), "7\t\t\t\n\t\ta\t\n6\t\t\t\n7\t\t\t\n");
    write("Tables/Rank.txt", "Id\nint\n\n1\n");
    write("Tables/Ranks.txt", "");
    std::filesystem::remove(folder + "/Tables/Activity.txt");
    EXPECT_THAT(
        TableChecker().Check(folder),
        ElementsAre(HasSubstr("Tables/Activity.txt: the file is missing"),
                    HasSubstr("Tables/MessageBox.txt:4: column MaxDuration: \"long\""),
                    HasSubstr("Tables/MessageBox.txt:4: column IgnoreTime: \"never\""),
                    HasSubstr("Tables/MessageBox.txt:5: \"x\""),
                    HasSubstr("Tables/MessageBox.txt:6: the line has more cells"),
                    HasSubstr("Tables/MessageBox.txt:7: column Remark: the text is not in UTF-8"),
                    HasSubstr("Tables/MessageBox.txt:9: column MaxDuration: fractions have a point"),
                    HasSubstr("Tables/MessageBox.txt:10: column IgnoreTime: the line has 5 of 6 cells"),
                    HasSubstr("Tables/Rank.txt:1: the headings"),
                    HasSubstr("Tables/StrDictionary.txt:7: column Id: the key stands twice"),
                    HasSubstr("Tables/Ranks.txt: no table"),
                    HasSubstr("Tables/MessageBox.txt:8: column Message: StrDictionary has no row 8")));
}

} // namespace
} // namespace client
