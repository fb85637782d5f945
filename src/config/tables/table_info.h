#pragma once

#include "core/field.h"

#include <span>
#include <string_view>

namespace client {

enum class CellType : uint8_t { NONE, INT, FLOAT, SHORT, BOOL, STRING };

// One column of a table's file and the row member that it fills. Column 1 holds the designers' remarks: its
// type is NONE.
struct TableColumn {
    std::string_view name; // as the file's heading shows it
    CellType type;
    uint32_t offset;
    std::string_view refersTo; // the table whose keys the column names, if any
};

// Like columns that fill the slots of one member. Scripts read them by two methods named after the array, as
// in GetRewardCount() and GetRewardbyIndex(idx).
struct TableArray {
    std::string_view name;
    const ValueType* type;
    uint32_t offset;
    uint32_t slotSize;
    int32_t count;

    // The none value of the type past the slots: -1, 0, false or an empty text.
    Value Read(const void* row, int32_t idx) const;
};

// What is known of a table besides its rows. Each column stands once, in src/config/schema/*.tables; this,
// the row classes and the files' headings are made from there.
struct TableInfo {
    std::string_view name; // "Rank"; the row class is Tab_Rank
    std::string_view file; // "Tables/Rank.txt"
    std::span<const TableColumn> columns;
    std::span<const Field> fields; // the single columns, named as scripts know them
    std::span<const TableArray> arrays;
    uint32_t rowSize;
    void (*construct)(void* row);
    void (*destroy)(void* row);
};

} // namespace client
