/*
 * Checks the table files against the descriptions that the client reads them by: headings, keys,
 * cells, and the numbers that refer to rows of other tables. Check goes from file to file, and
 * CheckRow tries the client's own conversion on each cell but only notes the references.
 * CheckReferences looks them up at the end, when the keys of all tables have been gathered. The
 * keys stay in the object after that, so that HasRow can answer for the settings, too.
 */
#include "check/table_checker.h"

#include "config/tables/cell_converter.h"
#include "config/tables/table_reader.h"
#include "core/text.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>

namespace client {

namespace fs = std::filesystem;

namespace {

std::string_view TypeWord(CellType type) {
    // In the order of CellType, whose value is the index; two of its types share the word
    // "string".
    constexpr std::string_view WORDS[] = {"string", "int", "float", "short", "bool", "string"};
    return WORDS[static_cast<size_t>(type)];
}

} // namespace

std::vector<std::string> TableChecker::Check(const std::string& folder) {
    std::set<std::string> known;
    for (const Table& table : TableManager::Tables()) {
        const TableInfo& info = table.Info();
        known.insert(std::string(info.file));
        std::ifstream file(folder + "/" + std::string(info.file), std::ios::binary);
        if (file)
            CheckFile(info, std::string(std::istreambuf_iterator<char>(file), {}));
        else
            m_Mistakes.push_back(std::string(info.file) + ": the file is missing");
    }
    for (const fs::directory_entry& entry : fs::directory_iterator(folder + "/Tables")) {
        std::string name = "Tables/" + entry.path().filename().string();
        if (!known.contains(name))
            m_Mistakes.push_back(name + ": no table reads this file");
    }
    CheckReferences();
    return std::move(m_Mistakes);
}

void TableChecker::CheckFile(const TableInfo& info, const std::string& text) {
    // Entered before the headings are checked: a table that is given up there has no keys, so each
    // positive reference to it is reported as well.
    Keys& keys = m_Keys.emplace_back(info.name, Keys()).second;
    if (!CheckHeadings(info, text))
        return;
    const char* lastKey = nullptr; // a row that continues a key keeps the key's cell
    for (TableReader reader(text);;) {
        try {
            if (!reader.Next())
                return;
            const char* key = reader.Cells()[0].data();
            // The cell's address tells a continued key from a repeated one. After a row with 5, a
            // row with an empty cell still points to that same 5 and passes; a second 5 lies
            // elsewhere in the text and is a mistake.
            if (!keys.insert(reader.Key()).second && key != lastKey) {
                Report(info, reader.LineNumber(), info.columns[0].name,
                       "the key stands twice; further rows of one key leave this cell empty");
            }
            lastKey = key;
            if (const size_t count = reader.CellsInLine(); count < info.columns.size()) {
                Report(info, reader.LineNumber(), info.columns.back().name,
                       Text::Format("the line has {0} of {1} cells, so all after the missing one have moved",
                                    static_cast<int32_t>(count), static_cast<int32_t>(info.columns.size())));
            }
            CheckRow(info, reader.LineNumber(), reader.Cells());
        } catch (const std::runtime_error& error) {
            // Caught inside the loop, so one bad row doesn't end the check of the file.
            Report(info, reader.LineNumber(), "", error.what());
        }
    }
}

bool TableChecker::CheckHeadings(const TableInfo& info, std::string_view text) {
    std::vector<std::string_view> lines = Text::Split(text, '\n');
    // A file with fewer than two lines is filled up with empty ones, so that lines[0] and lines[1]
    // exist.
    lines.resize(std::max<size_t>(lines.size(), 2));
    std::vector<std::string_view> names = Text::Split(lines[0], '\t');
    std::vector<std::string_view> types = Text::Split(lines[1], '\t');
    size_t count = info.columns.size();
    bool isRight = names.size() == count && types.size() == count;
    for (size_t i = 0; isRight && i < count; ++i)
        isRight = names[i] == info.columns[i].name && types[i] == TypeWord(info.columns[i].type);
    if (!isRight) {
        Report(info, 1, "",
               "the headings are not those of the table's columns; dev/generate_tables.py writes them");
    }
    // Wrong words are reported, but the rows are still checked. Only a wrong number of types stops
    // CheckFile, since CheckRow pairs cells and columns by their index.
    return types.size() == count;
}

void TableChecker::CheckRow(const TableInfo& info, int32_t line, const std::vector<std::string_view>& cells) {
    // The row's type is known only through info: its size, how to construct and destroy it, and
    // the offsets of its columns.
    std::vector<char> memory(info.rowSize);
    void* row = memory.data();
    info.construct(row);
    for (size_t i = 0; i < cells.size(); ++i) {
        const TableColumn& column = info.columns[i];
        try {
            ConvertCell(column, cells[i], row);
        } catch (const std::runtime_error& error) {
            Report(info, line, column.name, error.what());
        }
        // The comma would be left out: 15 for 1,5.
        if (column.type == CellType::FLOAT && cells[i].find(',') != std::string_view::npos)
            Report(info, line, column.name, "fractions have a point: " + std::string(cells[i]));
        // Bytes that are not UTF-8 don't come back unchanged from the way to UTF-16 and back.
        if (Text::FromUtf16(Text::ToUtf16(cells[i])) != cells[i])
            Report(info, line, column.name, "the text is not in UTF-8");
        if (column.refersTo.empty())
            continue;
        // Takes the number from where ConvertCell has put it, so a column with refersTo must hold
        // an int32_t.
        int32_t key = *reinterpret_cast<const int32_t*>(memory.data() + column.offset);
        m_References.push_back({&info, &column, line, key});
    }
    // The vector frees only the bytes; whatever the row's fields own is released here.
    info.destroy(row);
}

bool TableChecker::HasRow(std::string_view table, int32_t key) const {
    auto found = std::find_if(m_Keys.begin(), m_Keys.end(), [&](auto& keys) { return keys.first == table; });
    // A key of 0 or below refers to no row and passes, even for a table that doesn't exist.
    return key <= 0 || (found != m_Keys.end() && found->second.contains(key));
}

void TableChecker::CheckReferences() {
    for (const Reference& reference : m_References) {
        std::string_view name = reference.column->refersTo;
        if (!HasRow(name, reference.key)) {
            Report(*reference.table, reference.line, reference.column->name,
                   Text::Format("{0} has no row {1}", name, reference.key));
        }
    }
}

void TableChecker::Report(const TableInfo& info, int32_t line, std::string_view column,
                          const std::string& mistake) {
    std::string place = std::string(info.file) + ":" + std::to_string(line) + ": ";
    if (!column.empty())
        place += "column " + std::string(column) + ": ";
    m_Mistakes.push_back(place + mistake);
}

} // namespace client
