#pragma once

#include <optional>

namespace client {

// A record that the server left out reads as an empty one.
template <typename T>
const T& OrEmpty(const std::optional<T>& record) {
    static const T s_Empty{};
    return record ? *record : s_Empty;
}

} // namespace client
