#pragma once

#include "config/tables/table.h"
#include "config/tables/table_list.h"

#include <functional>
#include <string>

namespace client {

// Gets a row's cells and key. An absent cell has no data.
using SerializableTable = std::function<void(std::span<const std::string_view> valuesList, int32_t skey)>;

// The registry of all tables. For each it has the same four lookups, here for Rank:
//
//   const Tab_Rank* GetRankByID(int32_t nKey, int32_t nIndex);   the row, or nullptr
//   RowList<Tab_Rank> GetRankByID(int32_t nKey);                 all rows of the key
//   TableView<Tab_Rank> GetRank();                               the whole table
//   std::vector<int32_t> GetRankKeysList();                      its keys in file order
//
// They load a table on its first use and throw what Table::Load throws. The row classes have a header each,
// as in "config/tables/tab_rank.h".
class TableManager {
    enum class Index : uint8_t {
#define CLIENT_TABLE_INDEX(Name) Name,
        CLIENT_TABLES(CLIENT_TABLE_INDEX)
#undef CLIENT_TABLE_INDEX
            COUNT
    };
    static constexpr size_t TABLE_COUNT = static_cast<size_t>(Index::COUNT);

public:
#define CLIENT_TABLE_LOOKUPS(Name)                                                                           \
    static const Tab_##Name* Get##Name##ByID(int32_t nKey, int32_t nIndex) {                                 \
        return static_cast<const Tab_##Name*>(Of(Index::Name).Row(nKey, nIndex));                            \
    }                                                                                                        \
    static RowList<Tab_##Name> Get##Name##ByID(int32_t nKey) {                                               \
        return Of(Index::Name).Rows().Find<Tab_##Name>(nKey);                                                \
    }                                                                                                        \
    static TableView<Tab_##Name> Get##Name() { return TableView<Tab_##Name>(Of(Index::Name)); }              \
    static std::vector<int32_t> Get##Name##KeysList() { return Of(Index::Name).KeysList(); }

    CLIENT_TABLES(CLIENT_TABLE_LOOKUPS)
#undef CLIENT_TABLE_LOOKUPS

    // Loads every table, also those that are loaded. False when a table doesn't have the client's columns,
    // and a thrown error for a cell that doesn't fit; either ends the load there.
    static bool InitTable();

    // Every table, in the order in which they are loaded.
    static std::span<Table> Tables() { return s_Tables; }

    // Where a table's file lies; its local name is that of the file without the folder and the extension.
    static std::string GetLoadPath(const std::string& localName);

    // Hands the rows of a table's file, named as in "Tables/Rank.txt", to `_fun` one by one.
    static bool ReaderPList(std::string_view xmlFile, const SerializableTable& _fun);

    // The text of a table's file, named as for ReaderPList; empty when there is none.
    static std::string ReadFile(std::string_view xmlFile);

private:
    static Table& Of(Index index) { return s_Tables[static_cast<size_t>(index)]; }

    static Table s_Tables[TABLE_COUNT];
};

} // namespace client
