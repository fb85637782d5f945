#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace client {

// The layers that nodes lie on, and their names.
class Layers {
public:
    static constexpr int32_t COUNT = 32;
    // From layer 0 on; layer 0 is "Default" and layer 5 "UI" until then.
    static void SetNames(std::vector<std::string> names);
    static int32_t Find(std::string_view name); // -1 when there is none
};

} // namespace client
