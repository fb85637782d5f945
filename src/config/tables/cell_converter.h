#pragma once

#include "config/tables/table_info.h"
#include "core/text.h"

namespace client {

// Puts the cell into the row's member. An absent cell leaves it zero, false or empty.
inline void ConvertCell(const TableColumn& column, std::string_view cell, void* row) {
    if (!cell.data())
        return;
    void* member = static_cast<char*>(row) + column.offset;
    switch (column.type) {
    case CellType::INT:
        *static_cast<int32_t*>(member) = Text::ToInt32(cell);
        break;
    case CellType::FLOAT:
        *static_cast<float*>(member) = Text::ToFloat(cell);
        break;
    case CellType::SHORT:
        *static_cast<int16_t*>(member) = Text::ToInt16(cell);
        break;
    case CellType::BOOL:
        *static_cast<bool*>(member) = Text::ToInt16(cell) != 0;
        break;
    case CellType::STRING:
        *static_cast<std::string*>(member) = cell;
        break;
    case CellType::NONE:
        break;
    }
}

} // namespace client
