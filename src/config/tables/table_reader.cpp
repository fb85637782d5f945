/*
 * Cuts a table's text into lines without copying it. NextLine moves m_Rest past one line at a
 * time; the constructor spends three lines on headings and types, and FindRow leaves the next data
 * line in m_Row for Next to cut into cells.
 */
#include "config/tables/table_reader.h"

namespace client {

namespace {

std::string_view WithoutReturns(std::string_view line) {
    while (line.ends_with('\r'))
        line.remove_suffix(1);
    return line;
}

} // namespace

TableReader::TableReader(std::string_view text) : m_Rest(text) {
    NextLine();
    std::string_view types = WithoutReturns(NextLine());
    size_t end;
    do {
        end = types.find('\t');
        m_IsText.push_back(Text::IsSameIgnoringCase(types.substr(0, end), "string"));
        types.remove_prefix(end == types.npos ? types.size() : end + 1);
    } while (end != types.npos);
    m_Cells.resize(m_IsText.size());
    NextLine();
}

std::string_view TableReader::NextLine() {
    size_t end = m_Rest.find('\n');
    std::string_view line = m_Rest.substr(0, end);
    // A text that ends in a line feed yields one more line, an empty one, which FindRow leaves
    // out.
    m_IsAtEnd = end == m_Rest.npos;
    m_Rest.remove_prefix(m_IsAtEnd ? m_Rest.size() : end + 1);
    ++m_LineNumber;
    return line;
}

bool TableReader::FindRow() {
    while (!m_IsAtEnd) {
        m_Row = NextLine();
        if (m_Row.starts_with('#'))
            continue;
        m_Row = WithoutReturns(m_Row);
        if (!m_Row.empty())
            return true;
    }
    return false;
}

} // namespace client
