#pragma once

#include "config/tables/table_info.h"
#include "core/ordered_map.h"

#include <memory>
#include <utility>
#include <vector>

namespace client {

// The rows under one key, in file order. Row is void where the class of the rows isn't known.
template <typename Row>
class RowList {
public:
    class Iterator {
    public:
        explicit Iterator(const void* const* at) : m_At(at) {}
        const Row* operator*() const { return static_cast<const Row*>(*m_At); }
        Iterator& operator++() {
            ++m_At;
            return *this;
        }
        bool operator==(const Iterator&) const = default;

    private:
        const void* const* m_At;
    };

    RowList() = default;
    RowList(const void* const* rows, size_t count) : m_Rows(rows), m_Count(count) {}

    // False for a key that the table lacks; a key that it has holds at least one row.
    explicit operator bool() const { return m_Count > 0; }
    size_t Size() const { return m_Count; }
    const Row* operator[](size_t index) const { return static_cast<const Row*>(m_Rows[index]); }
    Iterator begin() const { return Iterator(m_Rows); }
    Iterator end() const { return Iterator(m_Rows + m_Count); }

private:
    const void* const* m_Rows = nullptr;
    size_t m_Count = 0;
};

// All rows that one load of a table made. They never change afterwards.
class TableRows {
    struct Key {
        uint32_t first; // in m_Rows
        uint32_t last;
        uint32_t count;
    };

public:
    using KeyIterator = OrderedMap<int32_t, Key>::ConstIterator;

    explicit TableRows(const TableInfo& info) : m_Info(info) {}
    ~TableRows();
    TableRows(const TableRows&) = delete;
    TableRows& operator=(const TableRows&) = delete;

    // A new row under the key, for the caller to fill.
    void* Add(int32_t key);
    // Puts the rows of each key together. To be called once, after the last row.
    void Finish();
    bool IsFinished() const { return m_IsFinished; }

    bool IsEmpty() const { return m_Keys.IsEmpty(); }
    size_t KeyCount() const { return m_Keys.Size(); }

    template <typename Row>
    RowList<Row> Find(int32_t key) const {
        const Key* found = m_Keys.Find(key);
        return found ? ListOf<Row>(*found) : RowList<Row>();
    }
    template <typename Row>
    RowList<Row> ListOf(const Key& key) const {
        return {m_Rows.data() + key.first, key.count};
    }

    // The rows that these took the place of, kept for those who still hold them.
    const TableRows* replaced = nullptr;

    // In the order in which the keys first stand in the file.
    KeyIterator begin() const { return m_Keys.begin(); }
    KeyIterator end() const { return m_Keys.end(); }

private:
    const TableInfo& m_Info;
    std::vector<std::unique_ptr<char[]>> m_Chunks;
    size_t m_FreeInChunk = 0;
    std::vector<const void*> m_Rows; // in file order, and key by key once finished
    std::vector<uint32_t> m_Next;    // the next row under the same key, until finished
    OrderedMap<int32_t, Key> m_Keys;
    bool m_IsFinished = false;
};

} // namespace client
