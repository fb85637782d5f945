#pragma once

#include "support/table_named.h"

#include <map>

namespace client {

// The cells of a row by their columns, as the file's heading names them. The others are 0 or empty.
using TableCells = std::map<std::string_view, std::string>;

// Replaces the table's rows. TableCells{{"Id", "7"}, {"CDTime", "1000"}} is one.
inline void SetTableRows(std::string_view table, const std::vector<TableCells>& rows) {
    const std::span<const TableColumn> columns = TableNamed(table).Info().columns;
    const auto line = [&](const auto& cellOf) {
        std::string text;
        for (const TableColumn& column : columns)
            text += cellOf(column) + "\t";
        text.back() = '\n';
        return text;
    };
    const auto typeOf = [](const TableColumn& column) -> std::string {
        return column.type == CellType::STRING ? "string" : "int";
    };
    std::string text = "\n" + line(typeOf) + "\n"; // the heading and the references aren't read
    for (const TableCells& cells : rows) {
        size_t found = 0;
        text += line([&](const TableColumn& column) -> std::string {
            const auto cell = cells.find(column.name);
            found += cell != cells.end();
            return cell != cells.end() ? cell->second : column.type == CellType::STRING ? "" : "0";
        });
        if (found != cells.size())
            throw std::out_of_range("a row names a column that is not in " + std::string(table));
    }
    TableNamed(table).Load(text);
}

} // namespace client
