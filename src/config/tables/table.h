#pragma once

#include "config/tables/table_rows.h"

#include <atomic>
#include <iterator>

namespace client {

// One table of the registry: its rows by key, read from its file when they are first asked for.
//
// Loads share nothing, and a load shows its rows only when it has all of them, so any thread may look up and
// load at any time. Rows that were handed out stay as they are when the table is loaded again; for their sake
// no rows are ever freed.
class Table {
public:
    explicit constexpr Table(const TableInfo& info) : m_Info(info) {}
    Table(const Table&) = delete;
    Table& operator=(const Table&) = delete;

    const TableInfo& Info() const { return m_Info; }

    // Reads the file anew; one that is missing has no rows. Throws for a row that doesn't fit, and leaves the
    // table to be loaded by its next lookup: TableException for a wrong number of columns, FormatError or
    // OverflowError for a cell.
    void Load();
    void Load(std::string_view text); // the file's content

    // None for a negative index, and where there is no such row.
    const void* Row(int32_t key, int32_t index) {
        RowList<void> rows = Rows().Find<void>(key);
        return static_cast<uint32_t>(index) < rows.Size() ? rows[index] : nullptr;
    }
    const TableRows& Rows() {
        const TableRows* rows = m_Rows.load(std::memory_order_acquire);
        return rows && rows->IsFinished() ? *rows : LoadFirst();
    }
    std::vector<int32_t> KeysList();

private:
    const TableRows& LoadFirst();
    void Show(std::unique_ptr<TableRows> rows);

    const TableInfo& m_Info;
    std::atomic<const TableRows*> m_Rows = nullptr;
};

// A whole table to look up and walk; after a load it shows the new rows. A step of the walk gives a key and
// its rows, in the order in which the keys first stand in the file.
template <typename Row>
class TableView {
public:
    class Iterator {
    public:
        explicit Iterator(const TableRows& rows) : m_Rows(&rows), m_At(rows.begin()) {}
        std::pair<int32_t, RowList<Row>> operator*() const {
            return {m_At->first, m_Rows->ListOf<Row>(m_At->second)};
        }
        Iterator& operator++() {
            ++m_At;
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return m_At == m_Rows->end(); }

    private:
        const TableRows* m_Rows;
        TableRows::KeyIterator m_At;
    };

    explicit TableView(Table& table) : m_Table(&table) {}

    size_t Size() const { return m_Table->Rows().KeyCount(); }
    RowList<Row> Find(int32_t key) const { return m_Table->Rows().template Find<Row>(key); }
    Iterator begin() const { return Iterator(m_Table->Rows()); }
    std::default_sentinel_t end() const { return {}; }

private:
    Table* m_Table;
};

} // namespace client
