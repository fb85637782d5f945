/*
 * Has generate_tables.py write a table's headings from a schema, then changes the schema and
 * checks that existing cells move with their columns. The steps of the test build on one another,
 * since each run rewrites the same Toy.txt.
 */
#include "support/source_data.h"
#include "support/temp_roots.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace client {
namespace {

using testing::HasSubstr;

class TableHeadingsTest : public testing::Test {
protected:
    // Writes the headings of a table with these columns and answers what went wrong.
    std::string WriteHeadings(const std::string& columns) {
        std::ofstream(m_Roots.Folder() + "/schema") << "table Toy\n" << columns;
        const std::string script = SourceData().parent_path() / "dev/generate_tables.py";
        const std::string command = "python3 " + script + " --headings " + m_Roots.Folder() + " " +
                                    m_Roots.Folder() + "/schema 2> " + m_Roots.Folder() + "/errors";
        const int result = std::system(command.c_str());
        const std::string errors = ReadFile(m_Roots.Folder() + "/errors");
        // The script must fail exactly when it prints an error.
        EXPECT_EQ(result == 0, errors.empty());
        return errors;
    }
    std::string Toy() const { return ReadFile(m_Roots.Folder() + "/Toy.txt"); }

    TempRoots m_Roots;
};

TEST_F(TableHeadingsTest, CellsStayUnderTheirHeading) {
    EXPECT_EQ(WriteHeadings("    Id  int\n    Name  string\n    Price  int\n"), "");
    EXPECT_EQ(Toy(), "Id\tRemark\tName\tPrice\nint\tstring\tstring\tint\n\t\t\t\n");
    // These rows cover a full line, a remark, a line without an Id and a short last line without a
    // newline. After the move the remark is unchanged, and the 3 is padded to five cells and gets
    // its line end.
    std::ofstream(m_Roots.Folder() + "/Toy.txt", std::ios::app) << "1\tr\tball\t5\n# 2\tdoll\n\t\tcube\n3";
    EXPECT_EQ(WriteHeadings("    Id  int\n    Price  int\n    Age  int\n    Name  string\n"), "");
    const std::string moved = "Id\tRemark\tPrice\tAge\tName\nint\tstring\tint\tint\tstring\n\t\t\t\t\n"
                              "1\tr\t5\t\tball\n# 2\tdoll\n\t\t\t\tcube\n3\t\t\t\t\n";
    EXPECT_EQ(Toy(), moved);

    // Price still holds the 5 of the first row, so dropping it is refused and the file stays as it
    // was. Age has no cells and may go.
    EXPECT_THAT(WriteHeadings("    Id  int\n    Age  int\n    Name  string\n"),
                HasSubstr("Toy.txt:4: no column for the cell of Price"));
    EXPECT_EQ(Toy(), moved);
    EXPECT_EQ(WriteHeadings("    Id  int\n    Price  int\n    Name  string\n"), "") << "no cell is lost";
    EXPECT_THAT(Toy(), HasSubstr("\n1\tr\t5\tball\n"));
}

} // namespace
} // namespace client
