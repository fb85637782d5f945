#include "engine/scene/layers.h"

#include <algorithm>

namespace client {

static std::vector<std::string> s_Names{"Default"};

void Layers::SetNames(std::vector<std::string> names) {
    s_Names = std::move(names);
}

int32_t Layers::Find(std::string_view name) {
    auto found = std::find(s_Names.begin(), s_Names.end(), name);
    return found == s_Names.end() ? -1 : static_cast<int32_t>(found - s_Names.begin());
}

} // namespace client
