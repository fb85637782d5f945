#pragma once

#include "core/text.h"

#include <algorithm>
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

    // Hands each cell of the next row to onCell(column, cell) as soon as it is found, which is faster than
    // walking them afterwards. False after the last row. Throws FormatError or OverflowError for a line that
    // can't be read; calling on goes on with the next line.
    template <typename OnCell>
    bool Next(OnCell onCell) {
        if (!FindRow())
            return false;
        const char* at = m_Row.data();
        const char* end = at + m_Row.size();
        bool isKeyRow = true;
        for (size_t column = 0; column < m_Cells.size(); ++column) {
            if (at > end) { // the line ended in an earlier column
                if (isKeyRow)
                    m_Cells[column] = {};
            } else {
                const char* start = at;
                at = std::find(at, end, '\t');
                const std::string_view cell(start, static_cast<size_t>(at++ - start));
                const bool isBlank = cell.empty() || cell == "--";
                if (column == 0)
                    isKeyRow = !isBlank;
                if (!isBlank)
                    m_Cells[column] = cell;
                else if (isKeyRow)
                    m_Cells[column] = cell.empty() && m_IsText[column] ? cell : "0";
            }
            if (column == 0)
                m_Key = Text::ToInt32(m_Cells[0]);
            onCell(column, m_Cells[column]);
        }
        if (at <= end)
            throw FormatError("the line has more cells than its table has columns");
        return true;
    }
    bool Next() {
        return Next([](size_t, std::string_view) {});
    }

    // As many as the types line has columns; those that the row's line lacks have nullptr as their data.
    const std::vector<std::string_view>& Cells() const { return m_Cells; }
    size_t CellsInLine() const { return static_cast<size_t>(std::ranges::count(m_Row, '\t')) + 1; }
    int32_t Key() const { return m_Key; }
    int32_t LineNumber() const { return m_LineNumber; } // from 1, as editors count

private:
    std::string_view NextLine();
    bool FindRow();

    std::string_view m_Rest;
    std::string_view m_Row; // the line without its end
    bool m_IsAtEnd = false;
    int32_t m_LineNumber = 0;
    int32_t m_Key = 0;
    std::vector<bool> m_IsText;
    std::vector<std::string_view> m_Cells; // of the last row, from which the next may take its empty ones
};

} // namespace client
