#include "engine/scene/text_tree.h"

#include "core/errors.h"

namespace client {

// More than anybody writes, and few enough for those who walk the tree by recursion.
constexpr size_t MAX_LEVELS = 200;

TextTree TextTree::Parse(std::string_view text, std::string_view file) {
    struct Level {
        size_t indent;
        TextTree* tree;
    };
    TextTree root;
    std::vector<Level> levels; // open lines, outermost first
    auto fail = [&](int32_t line, const char* what) {
        throw FormatError(std::string(file) + ":" + std::to_string(line) + ": " + what);
    };
    for (int32_t number = 1; !text.empty(); ++number) {
        std::string_view line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        line = line.substr(0, line.find_last_not_of(" \r") + 1);
        size_t indent = line.find_first_not_of(' ');
        if (indent == std::string_view::npos || line[indent] == '#')
            continue;
        if (line[indent] == '\t')
            fail(number, "indent with blanks, not with tabs");
        bool isBelow = !levels.empty() && indent > levels.back().indent;
        while (!levels.empty() && levels.back().indent > indent)
            levels.pop_back();
        if (!isBelow && indent != (levels.empty() ? 0 : levels.back().indent))
            fail(number, "this line stands between two levels");
        if (!isBelow && !levels.empty())
            levels.pop_back();
        TextTree& parent = levels.empty() ? root : *levels.back().tree;
        // The parent's other children are closed, so moving them leaves no open line behind.
        parent.children.push_back({number, std::string(line.substr(indent)), {}});
        if (levels.size() == MAX_LEVELS)
            fail(number, "too many levels");
        levels.push_back({indent, &parent.children.back()});
    }
    return root;
}

} // namespace client
