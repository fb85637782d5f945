#pragma once

#include "core/math/my_int3.h"

#include <array>

namespace client {

// A full turn in 4096 steps; the entries are ten thousandths.
struct SinCosLookupTable {
    static constexpr int32_t BITS = 12;
    static constexpr int32_t MASK = ~(-1 << BITS);
    static constexpr int32_t COUNT = MASK + 1;
    static constexpr int32_t FACTOR = 10000;
    static constexpr int32_t NOM_MUL = COUNT * FACTOR;
    static const std::array<int32_t, COUNT> sin_table, cos_table;

    // The entry of the angle nom/den radians. Angles between -1/652 and 1/652 share entry 0.
    static constexpr int32_t getIndex(int64_t nom, int64_t den) {
        return static_cast<int32_t>(IntMath::Quotient(nom * NOM_MUL, den * 62832)) & MASK;
    }
};

// Radians in ten thousandths, for cosines from -1 to 1.
struct AcosLookupTable {
    static constexpr int32_t COUNT = 1024;
    static constexpr int32_t HALF_COUNT = COUNT >> 1;
    static const std::array<int32_t, COUNT + 1> table;
};

// The battle's arithmetic. int_math_base.h has the operations on plain integers.
namespace IntMath {

inline constexpr MyFactor Deg2Rad{31416, 1800000};
inline constexpr MyFactor Rad2Deg{1800000, 31416};

constexpr MyInt3 Divide(MyInt3 a, int64_t m, int64_t b) {
    return {Scale(a.x, m, b), Scale(a.y, m, b), Scale(a.z, m, b)};
}
constexpr MyInt2 Divide(MyInt2 a, int64_t m, int64_t b) {
    return {Scale(a.x, m, b), Scale(a.y, m, b)};
}

// Of equal values Max gives the second and Min the first, each with its own numerator and denominator.
constexpr MyFactor Max(MyFactor a, MyFactor b) {
    return a > b ? a : b;
}
constexpr MyFactor Min(MyFactor a, MyFactor b) {
    return a <= b ? a : b;
}
constexpr MyFactor abs(MyFactor a) {
    return a.IsNegative() ? -a : a;
}

// From a frame with the given axes, each 1000 long, and origin `trans` to the frame around it.
MyInt3 Transform(MyInt3 point, MyInt3 axis_x, MyInt3 axis_y, MyInt3 axis_z, MyInt3 trans);

// As precise as the denominators of `src` and `dest`; the result is not reduced.
MyFactor Lerp(MyFactor src, MyFactor dest, MyFactor f);

// Of nom/den radians.
inline MyFactor Sin(int64_t nom, int64_t den) {
    int32_t index = SinCosLookupTable::getIndex(nom, den);
    return {SinCosLookupTable::sin_table[index], SinCosLookupTable::FACTOR};
}
inline void Sincos(MyFactor& s, MyFactor& c, int64_t nom, int64_t den) {
    int32_t index = SinCosLookupTable::getIndex(nom, den);
    s = {SinCosLookupTable::sin_table[index], SinCosLookupTable::FACTOR};
    c = {SinCosLookupTable::cos_table[index], SinCosLookupTable::FACTOR};
}

// Radians. A cosine out of range counts as the nearer end, a zero denominator gives zero.
MyFactor Acos(int64_t nom, int64_t den);

} // namespace IntMath

} // namespace client
