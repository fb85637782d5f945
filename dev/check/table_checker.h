#pragma once

#include "config/tables/table_manager.h"

#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace client {

// Finds whatever doesn't fit in the plain files of the tables, so that a designer sees all mistakes at once.
class TableChecker {
public:
    // One line for each mistake, as in "Tables/Rank.txt:12: column LowSection: ...".
    std::vector<std::string> Check(const std::string& folder);

    // After the check; keys of 0 and below name no row and are always right.
    bool HasRow(std::string_view table, int32_t key) const;

private:
    struct Reference {
        const TableInfo* table;
        const TableColumn* column;
        int32_t line;
        int32_t key;
    };
    using Keys = std::set<int32_t>;

    void CheckFile(const TableInfo& info, const std::string& text);
    bool CheckHeadings(const TableInfo& info, std::string_view text);
    void CheckRow(const TableInfo& info, int32_t line, const std::vector<std::string_view>& cells);
    void CheckReferences();
    void Report(const TableInfo& info, int32_t line, std::string_view column, const std::string& mistake);

    std::vector<std::string> m_Mistakes;
    std::vector<Reference> m_References;
    std::vector<std::pair<std::string_view, Keys>> m_Keys; // by table
};

} // namespace client
