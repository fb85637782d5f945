#pragma once

#include "core/math/float_types.h"
#include "core/math/my_factor.h"
#include "core/ordered_map.h"

#include <cstdint>
#include <string>
#include <type_traits>
#include <vector>

namespace client {

// What a setting of each type is kept as.
struct SettingType {
    using Bool = bool;
    using Int = int32_t;
    using HexInt = int32_t;
    using Float = float;
    using Str = std::string;
    using ColorStr = std::string; // one colour code, or several between commas; converted where it is used
    using MyFactor = client::MyFactor;
    using Color = client::Color;
    using IntArr = std::vector<int32_t>;
    using FloatArr = std::vector<float>;
    using IntList = std::vector<int32_t>;
    using StrList = std::vector<std::string>;
    using IntDic = OrderedMap<int32_t, int32_t>;
    using StrDic = OrderedMap<int32_t, std::string>;
    using ListIntDic = OrderedMap<int32_t, std::vector<int32_t>>;

    template <typename T>
    using Read = std::conditional_t<std::is_scalar_v<T>, T, const T&>;
};

} // namespace client
