/*
 * Stores the rows in chunks that never move, so the pointers that Add gives stay good, and chains
 * rows of one key by index until Finish lays them side by side for RowList.
 */
#include "config/tables/table_rows.h"

#include <algorithm>

namespace client {

TableRows::~TableRows() {
    for (const void* row : m_Rows)
        m_Info.destroy(const_cast<void*>(row));
}

void* TableRows::Add(int32_t key) {
    if (m_FreeInChunk == 0) {
        m_FreeInChunk = std::clamp<size_t>(m_Rows.size(), 8, 1024);
        m_Chunks.emplace_back(new char[m_FreeInChunk * m_Info.rowSize]);
    }
    void* row = m_Chunks.back().get() + --m_FreeInChunk * m_Info.rowSize;
    m_Info.construct(row);

    uint32_t index = static_cast<uint32_t>(m_Rows.size());
    m_Rows.push_back(row);
    m_Next.push_back(index);
    Key& entry = m_Keys[key];
    // Keys 5, 7, 5 give m_Next[0] = 2, and Finish then orders the rows 0, 2, 1.
    if (entry.count++ == 0)
        entry.first = index;
    else
        m_Next[entry.last] = index;
    entry.last = index;
    return row;
}

void TableRows::Finish() {
    std::vector<const void*> rows;
    rows.reserve(m_Rows.size());
    for (auto& [key, entry] : m_Keys) {
        // Read before first is overwritten with the key's place in the new order.
        uint32_t row = entry.first;
        entry.first = static_cast<uint32_t>(rows.size());
        for (uint32_t i = 0; i < entry.count; ++i, row = m_Next[row])
            rows.push_back(m_Rows[row]);
    }
    m_Rows = std::move(rows);
    m_Next = {};
    m_IsFinished = true;
}

} // namespace client
