#include "config/tables/table_reader.h"

#include "core/text.h"

#include <algorithm>

namespace client {

namespace {

std::string_view WithoutReturns(std::string_view line) {
    while (line.ends_with('\r'))
        line.remove_suffix(1);
    return line;
}

bool IsString(std::string_view type) {
    auto isSame = [](char a, char b) { return (a | 0x20) == b; };
    constexpr std::string_view STRING = "string";
    return type.size() == STRING.size() && std::equal(type.begin(), type.end(), STRING.begin(), isSame);
}

} // namespace

TableReader::TableReader(std::string_view text) : m_Rest(text) {
    NextLine();
    std::string_view types = WithoutReturns(NextLine());
    for (size_t end = 0; end != types.npos; types.remove_prefix(std::min(end, types.size() - 1) + 1)) {
        end = types.find('\t');
        m_IsText.push_back(IsString(types.substr(0, end)));
        if (end == types.npos)
            break;
    }
    m_Cells.resize(m_IsText.size());
    NextLine();
}

std::string_view TableReader::NextLine() {
    size_t end = m_Rest.find('\n');
    std::string_view line = m_Rest.substr(0, end);
    m_IsAtEnd = end == m_Rest.npos;
    m_Rest.remove_prefix(m_IsAtEnd ? m_Rest.size() : end + 1);
    ++m_LineNumber;
    return line;
}

bool TableReader::Next() {
    while (!m_IsAtEnd) {
        std::string_view line = NextLine();
        if (line.starts_with('#'))
            continue;
        line = WithoutReturns(line);
        if (line.empty())
            continue;
        ReadCells(line);
        m_Key = Text::ToInt32(m_Cells[0]);
        return true;
    }
    return false;
}

void TableReader::ReadCells(std::string_view line) {
    const char* at = line.data();
    const char* end = at + line.size();
    bool isKeyRow = true;
    size_t column = 0;
    for (;; ++column, ++at) {
        const char* start = at;
        while (at != end && *at != '\t')
            ++at;
        if (column == m_Cells.size())
            throw FormatError("the line has more cells than its table has columns");
        std::string_view cell(start, at - start);
        bool isBlank = cell.empty() || cell == "--";
        if (column == 0)
            isKeyRow = !isBlank;
        if (!isBlank)
            m_Cells[column] = cell;
        else if (isKeyRow)
            m_Cells[column] = cell.empty() && m_IsText[column] ? cell : "0";
        if (at == end)
            break;
    }
    if (isKeyRow)
        std::fill(m_Cells.begin() + column + 1, m_Cells.end(), std::string_view());
}

} // namespace client
