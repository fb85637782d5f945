#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace client {

// A text whose lines belong to the less indented line above them. Empty lines and those that start with "#"
// don't count.
struct TextTree {
    int32_t line = 0; // from 1 on
    std::string text; // without the blanks around it
    std::vector<TextTree> children;

    // Throws FormatError, with the file's name and the line, for tabs and for lines that stand between two
    // levels.
    static TextTree Parse(std::string_view text, std::string_view file);
};

} // namespace client
