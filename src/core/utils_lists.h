/*
 * Searches vectors from front to back, and appends a value if no equal one is there yet.
 */
#pragma once

#include <algorithm>
#include <type_traits>
#include <vector>

namespace client::Utils {

// type_identity_t keeps the value out of deduction: T comes from the list, and the value converts
// to it.
template <typename T>
bool Contains(const std::vector<T>& list, const std::type_identity_t<T>& value) {
    return std::find(list.begin(), list.end(), value) != list.end();
}

template <typename T>
void AddOnce(std::vector<T>& list, const std::type_identity_t<T>& value) {
    if (!Contains(list, value))
        list.push_back(value);
}

} // namespace client::Utils
