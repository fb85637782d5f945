#pragma once

#include "core/math/my_int3.h"

#include <gtest/gtest.h>

namespace client {

inline void PrintTo(MyFactor f, std::ostream* out) {
    *out << f.nom << "/" << f.den;
}
inline void PrintTo(MyInt3 v, std::ostream* out) {
    *out << v.ToString();
}
inline void PrintTo(MyInt2 v, std::ostream* out) {
    *out << v.ToString();
}

// Equal values are not enough: clients must agree on both numbers.
inline void ExpectSame(MyFactor actual, int64_t nom, int64_t den) {
    EXPECT_TRUE(actual.nom == nom && actual.den == den)
        << testing::PrintToString(actual) << " instead of " << nom << "/" << den;
}

} // namespace client
