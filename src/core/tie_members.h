#pragma once

#include <tuple>

namespace client {

// `auto Members() { return std::tie(a, b); }` for records that name their members. The tuple is made where
// the list is read; written plainly, each file that only includes the record would compile it, which took a
// tenth of all building.
#define TIE_MEMBERS(qualifier, ...)                                                                          \
    template <typename Read = void>                                                                          \
    auto Members() qualifier {                                                                               \
        return ::client::TieFor<Read>(__VA_ARGS__);                                                          \
    }

template <typename Read, typename... T>
std::tuple<T&...> TieFor(T&... members) {
    return {members...};
}

} // namespace client
