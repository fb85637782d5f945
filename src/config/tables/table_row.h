#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

namespace client {

// A slot of a row's array, or the none value of its type.
template <typename T, size_t N>
std::conditional_t<std::is_same_v<T, std::string>, const T&, T> SlotOf(const T (&slots)[N], int32_t idx) {
    if (static_cast<uint32_t>(idx) < N)
        return slots[idx];
    if constexpr (std::is_same_v<T, std::string>) {
        static const std::string s_None;
        return s_None;
    } else {
        return std::is_same_v<T, int32_t> ? static_cast<T>(-1) : T();
    }
}

} // namespace client
