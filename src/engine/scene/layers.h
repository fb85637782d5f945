#pragma once

#include <cstdint>
#include <string_view>

namespace client {

// The layers that nodes lie on. Those without a name go by their numbers.
class Layers {
public:
    static constexpr int32_t COUNT = 32;
    // -1 when there is none of that name.
    static constexpr int32_t Find(std::string_view name) {
        return name == "Default" ? 0 : name == "UI" ? 5 : -1;
    }
};

} // namespace client
