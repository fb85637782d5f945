#include "engine/scene/layers.h"

#include <algorithm>

namespace client {

// Layers without a name go by their numbers.
static std::vector<std::string> s_Names{"Default", "", "", "", "", "UI"};

void Layers::SetNames(std::vector<std::string> names) {
    s_Names = std::move(names);
}

int32_t Layers::Find(std::string_view name) {
    auto found = std::find(s_Names.begin(), s_Names.end(), name);
    return name.empty() || found == s_Names.end() ? -1 : static_cast<int32_t>(found - s_Names.begin());
}

} // namespace client
