#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace client {

// Reads a table's text row by row. Lines are cut at line feeds and cells at tabs; lines 0 and 2 are headings,
// line 1 names the columns' types, and empty lines and those that begin with "#" are left out.
//
// A row whose first cell is empty or "--" continues the key above it and takes the cells that it leaves empty
// from the row above. Elsewhere "--", and an empty cell of a column that is no "string", reads as "0".
class TableReader {
public:
    // The text must outlive the reader and the cells that it gives.
    explicit TableReader(std::string_view text);

    // False after the last row. Throws FormatError or OverflowError for a line that can't be read; calling on
    // goes on with the next line.
    bool Next();

    // As many cells as the types line has columns, and nullptr as the data of those that the line lacks.
    const std::vector<std::string_view>& Cells() const { return m_Cells; }
    int32_t Key() const { return m_Key; }
    int32_t LineNumber() const { return m_LineNumber; } // from 1, as editors count

private:
    std::string_view NextLine();
    void ReadCells(std::string_view line);

    std::string_view m_Rest;
    bool m_IsAtEnd = false;
    int32_t m_LineNumber = 0;
    int32_t m_Key = 0;
    std::vector<bool> m_IsText;
    std::vector<std::string_view> m_Cells; // of the last row, from which the next may take its empty ones
};

} // namespace client
