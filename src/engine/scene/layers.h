#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace client {

// The names of the 32 layers that nodes lie on.
class Layers {
public:
    static void SetNames(std::vector<std::string> names); // from layer 0 on; layer 0 is "Default" until then
    static int32_t Find(std::string_view name);           // -1 when there is none
};

} // namespace client
