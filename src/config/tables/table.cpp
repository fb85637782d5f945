/*
 * Loads a table's file into a fresh set of rows and puts it in place of the shown one with a
 * single atomic exchange. ReadRows converts the cells and marks the rows finished at the end; Rows
 * takes only finished ones and otherwise goes through LoadFirst.
 */
#include "config/tables/table.h"

#include "config/tables/cell_converter.h"
#include "config/tables/table_exception.h"
#include "config/tables/table_manager.h"
#include "config/tables/table_reader.h"

namespace client {

namespace {

void ReadRows(const TableInfo& info, std::string_view text, TableRows& rows) {
    TableReader reader(text);
    size_t column = 0;
    auto place = [&](const std::exception& error) {
        return Text::Format("{0}, line {1}, column {2}: {3}", info.file, reader.LineNumber(),
                            info.columns[column].name, error.what());
    };
    void* row = nullptr;
    auto convert = [&](size_t index, std::string_view cell) {
        column = index;
        if (index == 0) {
            // Checked at each row's first cell, before a row is added and before later indexes
            // reach into info.columns.
            size_t width = reader.Cells().size();
            if (width != info.columns.size()) {
                throw TableException::ErrorReader("Load {0} error as CodeSize:{1} not Equal DataSize:{2}",
                                                  info.file, "MAX_RECORD", width);
            }
            row = rows.Add(reader.Key());
        }
        ConvertCell(info.columns[index], cell, row);
    };
    try {
        while (reader.Next(convert))
            column = 0; // the next row's key may fail before its cells
    } catch (const FormatError& error) {
        throw FormatError(place(error));
    } catch (const OverflowError& error) {
        throw OverflowError(place(error));
    }
    rows.Finish();
}

} // namespace

void Table::Load() {
    Load(TableManager::ReadFile(m_Info.file));
}

void Table::Load(std::string_view text) {
    auto rows = std::make_unique<TableRows>(m_Info);
    try {
        ReadRows(m_Info, text, *rows);
    } catch (...) {
        // These rows are empty and never finished, which is what makes the next lookup load again.
        Show(std::make_unique<TableRows>(m_Info));
        throw;
    }
    Show(std::move(rows));
}

void Table::Show(std::unique_ptr<TableRows> rows) {
    const TableRows* shown = m_Rows.load(std::memory_order_acquire);
    // Replaced rows are never freed, so swapping one empty set for an equal one would only pile
    // them up.
    if (shown && shown->IsEmpty() && rows->IsEmpty() && shown->IsFinished() == rows->IsFinished())
        return;
    TableRows* next = rows.release();
    next->replaced = m_Rows.exchange(next, std::memory_order_acq_rel);
}

const TableRows& Table::LoadFirst() {
    Load();
    return *m_Rows.load(std::memory_order_acquire);
}

std::vector<int32_t> Table::KeysList() {
    // Held once, so the count and the walk see the same load even if another thread shows new rows
    // meanwhile.
    const TableRows& rows = Rows();
    std::vector<int32_t> keys;
    keys.reserve(rows.KeyCount());
    for (const auto& [key, list] : rows)
        keys.push_back(key);
    return keys;
}

} // namespace client
