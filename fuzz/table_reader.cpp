/*
 * Checks the table reader against a slow second one that follows the same rules, then fills a
 * table of the schema with the same text. CompareReaders wants both to give equal rows and keys
 * and to refuse the same lines. FillTable wants every added row to be found again under its key. A
 * broken expectation aborts, while format and overflow errors in filling are accepted.
 */
#include "config/tables/table_reader.h"
#include "config/tables/cell_converter.h"
#include "config/tables/table_manager.h"
#include "core/errors.h"

#include <cstdlib>
#include <map>
#include <optional>

using namespace client;

namespace {

using Cells = std::vector<std::optional<std::string>>;

// The rules of table files, one after the other and without any care for speed.
class SlowReader {
public:
    explicit SlowReader(std::string_view text) : m_Lines(Text::Split(text, '\n')) {
        // Three lines at least, so that the types in the second can be read and m_At, which begins
        // at 3, never starts beyond the end.
        m_Lines.resize(std::max<size_t>(m_Lines.size(), 3));
        for (std::string_view type : Text::Split(WithoutReturns(m_Lines[1]), '\t')) {
            std::string word(type);
            for (char& letter : word)
                letter = letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter;
            m_IsText.push_back(word == "string");
        }
        m_Above.resize(m_IsText.size());
    }

    // Throws for the same lines as TableReader.
    bool Next() {
        std::string_view line;
        do {
            if (m_At == m_Lines.size())
                return false;
            line = m_Lines[m_At++];
        } while (line.starts_with('#') || WithoutReturns(line).empty());

        std::vector<std::string_view> parts = Text::Split(WithoutReturns(line), '\t');
        // A row without a key of its own continues the one above. With two number columns and a
        // text, "7, --, x" gives 7, 0, x; a following row of two empty cells and y keeps 7 and 0
        // and changes only the text.
        bool isKeyRow = !parts[0].empty() && parts[0] != "--";
        for (size_t i = 0; i < m_Above.size(); ++i) {
            bool isAbsent = i >= parts.size();
            if (isKeyRow && isAbsent)
                m_Above[i].reset();
            else if (isKeyRow)
                m_Above[i] = parts[i] == "--" || (parts[i].empty() && !m_IsText[i]) ? "0" : parts[i];
            else if (!isAbsent && !parts[i].empty() && parts[i] != "--")
                m_Above[i] = parts[i];
            // Converted before the other cells are touched: a bad key throws here, and later rows
            // still inherit the old ones.
            if (i == 0)
                key = Text::ToInt32(m_Above[0].value_or(""));
        }
        // Thrown only after the cells were taken over, so a row that is too long still leaves its
        // values to those below.
        if (parts.size() > m_Above.size())
            throw FormatError("");
        return true;
    }

    const Cells& Row() const { return m_Above; }
    int32_t key = 0;

private:
    static std::string_view WithoutReturns(std::string_view line) {
        // A line of nothing but returns finds no position, and npos + 1 is 0, which leaves it
        // empty.
        return line.substr(0, line.find_last_not_of('\r') + 1);
    }

    // Views into the caller's text, which must outlive the reader.
    std::vector<std::string_view> m_Lines;
    size_t m_At = 3;
    std::vector<bool> m_IsText;
    Cells m_Above;
};

void Expect(bool isTrue) {
    if (!isTrue)
        std::abort();
}

void CompareReaders(std::string_view text) {
    TableReader reader(text);
    SlowReader slow(text);
    // An error doesn't end the comparison: isRow stays true when Next throws, and both go on with
    // the following line.
    for (bool isRow = true; isRow;) {
        bool isRead = true, isSlowlyRead = true;
        try {
            isRow = reader.Next();
        } catch (const std::runtime_error&) {
            isRead = false;
        }
        try {
            Expect(slow.Next() == isRow);
        } catch (const std::runtime_error&) {
            isSlowlyRead = false;
        }
        Expect(isRead == isSlowlyRead);
        if (!isRead || !isRow)
            continue;
        Cells cells;
        // A cell without data is absent, which is not the same as an empty one.
        for (std::string_view cell : reader.Cells())
            cells.push_back(cell.data() ? std::optional<std::string>(cell) : std::nullopt);
        Expect(cells == slow.Row() && reader.Key() == slow.key);
    }
}

void FillTable(const TableInfo& info, std::string_view text) {
    TableRows rows(info);
    // Rows of one key must come back as the same pointers, in the order in which they were added.
    std::map<int32_t, std::vector<const void*>> byKey;
    for (TableReader reader(text); reader.Next();) {
        void* row = rows.Add(reader.Key());
        byKey[reader.Key()].push_back(row);
        for (size_t i = 0; i < std::min(info.columns.size(), reader.Cells().size()); ++i)
            ConvertCell(info.columns[i], reader.Cells()[i], row);
    }
    rows.Finish();
    Expect(rows.KeyCount() == byKey.size());
    for (const auto& [key, wanted] : byKey) {
        RowList<void> list = rows.Find<void>(key);
        Expect(list.Size() == wanted.size());
        for (size_t i = 0; i < wanted.size(); ++i)
            Expect(list[i] == wanted[i]);
    }
}

} // namespace

// The first byte chooses the table.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    if (size == 0)
        return 0;
    std::string text(reinterpret_cast<const char*>(data) + 1, size - 1);
    CompareReaders(text);
    try {
        FillTable(TableManager::Tables()[*data % TableManager::Tables().size()].Info(), text);
    } catch (const FormatError&) {
    } catch (const OverflowError&) {
    }
    return 0;
}
