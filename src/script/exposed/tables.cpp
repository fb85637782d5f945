/*
 * Shows the game's tables to scripts: a class for the rows of each table, and functions on
 * Game.Table.TableManager that give the whole table, one row or the list of keys. A whole table is
 * a collection by key whose elements are again collections, by position, so a script's two lookups
 * run through PushRows and then PushRow. Tables and rows go out as permanent read-only handles
 * without a guard, so they must stay where they are. One C++ function serves all tables, since
 * each member carries its table or description with it.
 */
#include "config/tables/table_manager.h"
#include "script/expose.h"
#include "script/exposed/exposed.h"

#include <deque>

namespace client {

namespace {

// The rows of one key. They are never freed.
struct RowsOfKey {
    RowList<void> rows;
    // Kept beside the rows so that PushRow can type a row without knowing its table.
    const ScriptClass* type;
};

size_t RowCount(const void* list) {
    return static_cast<const RowsOfKey*>(list)->rows.Size();
}

// With 3 rows, positions 0 to 2 push a row, while 3 and -1 push nothing and answer false.
bool PushRow(lua_State* L, const void* list, int key) {
    const auto& [rows, type] = *static_cast<const RowsOfKey*>(list);
    const int64_t position = Script::ToInteger(L, key);
    if (position < 0 || static_cast<size_t>(position) >= rows.Size())
        return false;
    Script::PushPermanent(L, rows[static_cast<size_t>(position)], *type, true);
    return true;
}

// Only size and get are filled in. Having no keys makes it a list, and having no writers makes it
// read-only.
constexpr ScriptCollection ROWS_OF_KEY{&RowCount, &PushRow, nullptr, nullptr, nullptr, nullptr, nullptr};
// Needs `copying`, unlike s_WholeTable, because PushRows hands out a copy of a local and not a
// pointer to something lasting.
const ScriptClass s_RowsOfKey{
    .name = "rows", .copying = detail::CopyingFor<RowsOfKey>(), .collection = &ROWS_OF_KEY};

// A whole table: a map from keys to lists of rows.

Table& TableOf(const void* table) {
    // Callbacks get a const pointer, but it comes from the non-const Table in a member's `record`,
    // so the const may be dropped. The cast checks nothing: pass only pointers to a Table.
    return *static_cast<Table*>(const_cast<void*>(table));
}

size_t KeyCount(const void* table) {
    return TableOf(table).Rows().KeyCount();
}

bool PushRows(lua_State* L, const void* table, int key) {
    const RowsOfKey rows{TableOf(table).Rows().Find<void>(static_cast<int32_t>(Script::ToInteger(L, key))),
                         &ScriptClasses::OfTable(TableOf(table).Info().file)};
    // An unknown key gives an empty list pointer. Then nothing is pushed and false tells the
    // caller so.
    if (rows.rows)
        Script::PushCopy(L, &rows, s_RowsOfKey);
    return static_cast<bool>(rows.rows);
}

void PushKeys(lua_State* L, const void* table) {
    Script::PushTable(L, KeyCount(table));
    size_t position = 0;
    for (const auto& [key, rows] : TableOf(table).Rows()) {
        Script::PushNumber(L, key);
        Script::SetElement(L, position++);
    }
}

constexpr ScriptCollection WHOLE_TABLE{&KeyCount, &PushRows, &PushKeys, nullptr, nullptr, nullptr, nullptr};
const ScriptClass s_WholeTable{.name = "table", .collection = &WHOLE_TABLE};

int GetTable(lua_State* L, const ScriptMember& member) {
    Script::PushPermanent(L, member.record, s_WholeTable, true);
    return 1;
}

// Being a plain function it has no receiver, so the key is argument 1 and the index among that
// key's rows is argument 2. `owner` is here the class of the resulting row, not the class that
// holds the function.
int GetRowByID(lua_State* L, const ScriptMember& member) {
    const auto key = static_cast<int32_t>(Script::ToInteger(L, 1));
    const auto index = static_cast<int32_t>(Script::ToInteger(L, 2));
    Script::PushPermanent(L, TableOf(member.record).Row(key, index), *member.owner, true);
    return 1;
}

int GetKeysList(lua_State* L, const ScriptMember& member) {
    PushScript(L, TableOf(member.record).KeysList());
    return 1;
}

// The count belongs to the table's description and is the same for each row, so the receiver isn't
// read.
int GetArrayCount(lua_State* L, const ScriptMember& member) {
    Script::PushNumber(L, static_cast<const TableArray*>(member.description)->count);
    return 1;
}

// As a method it finds the row at stack place 1, which moves the index to 2.
int GetArraySlot(lua_State* L, const ScriptMember& member) {
    const void* row = Script::ToReceiver(L, 1, *member.owner);
    const auto index = static_cast<int32_t>(Script::ToInteger(L, 2));
    Script::PushValue(L, static_cast<const TableArray*>(member.description)->Read(row, index));
    return 1;
}

int GetInstanceFile(lua_State* L, const ScriptMember& member) {
    Script::PushText(L, static_cast<const TableInfo*>(member.description)->file);
    return 1;
}

// Members and classes only point to their names, so these are kept for good.
std::string_view KeepName(const std::string& name) {
    // A deque doesn't move its strings when it grows at the end. In a vector they would move, and
    // views of short strings would dangle.
    static std::deque<std::string> s_Names;
    return s_Names.emplace_back(name);
}

// Members take a span of the first one or two entries. A receiver isn't counted: GetArraySlot
// declares 1 although its index lies at stack place 2.
constexpr auto TWO_NUMBERS = detail::PARAMS<int32_t, int32_t>;

void ExposeRows(const TableInfo& info) {
    ScriptClass& type = ScriptClasses::OfTable(info.file);
    // The class keeps a span of this vector, so nothing may be pushed to it after Add below.
    static std::deque<std::vector<ScriptMember>> s_Members;
    std::vector<ScriptMember>& members = s_Members.emplace_back();
    members.push_back({.name = "GetInstanceFile",
                       .kind = ScriptMemberKind::FUNCTION,
                       .call = &GetInstanceFile,
                       .description = &info});
    // An array named "Drop" gives GetDropCount and GetDropbyIndex, with a small b.
    const std::string get = "Get";
    for (const TableArray& array : info.arrays) {
        members.push_back({.name = KeepName(get + std::string(array.name) + "Count"),
                           .kind = ScriptMemberKind::METHOD,
                           .call = &GetArrayCount,
                           .description = &array});
        members.push_back({.name = KeepName(get + std::string(array.name) + "byIndex"),
                           .kind = ScriptMemberKind::METHOD,
                           .call = &GetArraySlot,
                           .params = {TWO_NUMBERS, 1},
                           .description = &array,
                           .owner = &type});
    }
    // Add replaces all members of the class and AddFields appends to them, so the fields must come
    // second.
    ScriptClasses::Add(type, KeepName("Game.Table.Tab_" + std::string(info.name)), members);
    ScriptClasses::AddFields(type, {info.fields.begin(), info.fields.end()}, false, nullptr);
}

using RowReceiver = std::function<void(const std::vector<std::string>& valuesList, int32_t skey)>;

// The reader hands out views of the cells, while the receiver takes strings of its own, so each
// row is copied. The lambda holds `receive` by reference and is valid only during this call.
bool ReaderPList(std::string_view xmlFile, const RowReceiver& receive) {
    return TableManager::ReaderPList(xmlFile, [&](std::span<const std::string_view> cells, int32_t key) {
        receive(std::vector<std::string>(cells.begin(), cells.end()), key);
    });
}

} // namespace

void ExposeTables() {
    using C = TableManager;
    static std::vector<ScriptMember> s_Members{SCRIPT_METHOD(C, InitTable),
                                               SCRIPT_CALL(C, "ReaderPList", &ReaderPList)};
    for (Table& table : TableManager::Tables()) {
        ExposeRows(table.Info());
        // A table named "Item" gives GetItem, GetItemByID and GetItemKeysList.
        const std::string get = "Get" + std::string(table.Info().name);
        constexpr auto FUNCTION = ScriptMemberKind::FUNCTION;
        s_Members.push_back({.name = KeepName(get), .kind = FUNCTION, .call = &GetTable, .record = &table});
        s_Members.push_back({.name = KeepName(get + "ByID"),
                             .kind = FUNCTION,
                             .call = &GetRowByID,
                             .params = {TWO_NUMBERS, 2},
                             .record = &table,
                             .owner = &ScriptClasses::OfTable(table.Info().file)});
        s_Members.push_back(
            {.name = KeepName(get + "KeysList"), .kind = FUNCTION, .call = &GetKeysList, .record = &table});
    }
    // Comes after the loop, since a growing vector would move the members away from under the
    // class's span.
    Expose<TableManager>("Game.Table.TableManager", s_Members);
}

} // namespace client
