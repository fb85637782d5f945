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
    static void SetNames(std::vector<std::string> names); // from layer 0 on; layer 0 is "Default" until then
    static int32_t Find(std::string_view name);           // -1 when there is none
};

} // namespace client
