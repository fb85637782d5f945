/*
 * Loads the registered tables in turn and maps a table's file name to the text behind it.
 * Table::Load and ReaderPList both get their text through ReadFile.
 */
#include "config/tables/table_manager.h"

#include "config/tables/table_exception.h"
#include "config/tables/table_reader.h"
#include "files/file_helper.h"

namespace client {

bool TableManager::InitTable() {
    try {
        for (Table& table : Tables())
            table.Load();
    } catch (const TableException&) {
        return false; // it was logged when it was made
    }
    return true;
}

std::string TableManager::GetLoadPath(const std::string& localName) {
    return FileHelper::GetFileLoadPath("/Tables/" + localName + ".txt", false, true);
}

std::string TableManager::ReadFile(std::string_view xmlFile) {
    std::string_view name = xmlFile.substr(0, xmlFile.find('.'));
    // The folder is cut by its length of 7 without being compared: "Tables/Rank.txt" becomes
    // "Tables/Rank", then "Rank", and GetLoadPath builds "/Tables/Rank.txt" from it.
    name.remove_prefix(std::min(std::string_view("Tables/").size(), name.size()));
    return FileHelper::GetFileText(GetLoadPath(std::string(name)), true);
}

bool TableManager::ReaderPList(std::string_view xmlFile, const SerializableTable& _fun) {
    std::string text = ReadFile(xmlFile);
    for (TableReader reader(text); reader.Next();)
        _fun(reader.Cells(), reader.Key());
    return true;
}

} // namespace client
