/*
 * Feeds short tab-separated texts to TableReader and compares the rows as plain strings. The first
 * three lines of a text are its head, and the second of them names the column types. RowsOf calls
 * Next before it asks for Key and Cells; after an error it notes the line number and goes on, so
 * one text can show good and bad lines together.
 */
#include "config/tables/table_reader.h"

#include "core/errors.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Each row as "key: cell|cell", an absent cell as "?"; lines that can't be read as "line N".
std::vector<std::string> RowsOf(std::string_view text) {
    std::vector<std::string> rows;
    TableReader reader(text);
    for (;;) {
        try {
            if (!reader.Next())
                return rows;
            std::string row = std::to_string(reader.Key()) + ": ";
            for (std::string_view cell : reader.Cells())
                row += (cell.data() ? std::string(cell) : "?") + "|";
            row.pop_back();
            rows.push_back(row);
        } catch (const FormatError&) {
            rows.push_back("line " + std::to_string(reader.LineNumber()));
        } catch (const OverflowError&) {
            rows.push_back("overflow in line " + std::to_string(reader.LineNumber()));
        }
    }
}

const std::string HEAD = "Id\ta\tb\tc\nint\tstring\tSTRING\tint\n\n";

TEST(TableReaderTest, ReadsCellsByTheirColumnsTypes) {
    EXPECT_THAT(RowsOf(HEAD + "5\t\t\t\n"), ElementsAre("5: 5|||0"));
    // "--" reads as 0 even in a string column, whereas an empty cell gives 0 only in an integer
    // column.
    EXPECT_THAT(RowsOf(HEAD + "5\t--\tx y\t--"), ElementsAre("5: 5|0|x y|0"));
    EXPECT_THAT(RowsOf(HEAD + "5\ta"), ElementsAre("5: 5|a|?|?"));
    EXPECT_THAT(RowsOf(HEAD + " +5 \t\n-6\t"), ElementsAre("5:  +5 ||?|?", "-6: -6||?|?"));
}

TEST(TableReaderTest, LeavesOutWhatHoldsNoRow) {
    for (const char* text : {"", "\n", "5", "\n\n", "5\n5\n5", "5\n5\n5\n"})
        EXPECT_THAT(RowsOf(text), IsEmpty()) << text;
    EXPECT_THAT(RowsOf("#\n#\n#\n7\n\n#8\n\r\n\r\r\n9"), ElementsAre("7: 7", "9: 9"));
    // The blank before the # means that the line isn't skipped as a comment, and its first cell is
    // no valid key.
    EXPECT_THAT(RowsOf(HEAD + " #8\t\n"), ElementsAre("line 4"));
}

TEST(TableReaderTest, TakesBothKindsOfLineEnds) {
    EXPECT_THAT(RowsOf("\r\nint\tstring\r\n\r\n7\ta\r\n8\t\r\n9\t\r\r\n"),
                ElementsAre("7: 7|a", "8: 8|", "9: 9|"));
}

TEST(TableReaderTest, ContinuationRowsTakeEmptyCellsFromTheRowAbove) {
    EXPECT_THAT(RowsOf(HEAD + "7\ta\tx\t1\n--\tb\t\t2\n\t\ty\t\n\t\t\t\n--"),
                ElementsAre("7: 7|a|x|1", "7: 7|b|x|2", "7: 7|b|y|2", "7: 7|b|y|2", "7: 7|b|y|2"));
    // A short row above leaves cells that the next one can't take either.
    EXPECT_THAT(RowsOf(HEAD + "7\ta\n\t\tx\n8\t\t\t1\n"),
                ElementsAre("7: 7|a|?|?", "7: 7|a|x|?", "8: 8|||1"));
}

TEST(TableReaderTest, NamesTheLineThatItCantRead) {
    EXPECT_THAT(RowsOf(HEAD + "\ta\n7\ta\tb\t1\t\nx\n1.5\n2147483648\n2147483647\n"),
                ElementsAre("line 4", "line 5", "line 6", "line 7", "overflow in line 8",
                            "2147483647: 2147483647|?|?|?"));
}

} // namespace
} // namespace client
