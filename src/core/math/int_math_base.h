#pragma once

#include "core/errors.h"
#include "core/math/portable_math.h"

#include <concepts>
#include <cstdint>
#include <type_traits>

// The part of IntMath that works on plain integers; the battle's number types stand on it. Overflow wraps.
namespace client::IntMath {

// Toward zero. Guards against what a processor traps on: a zero divisor, and the one quotient that overflows.
template <std::signed_integral T>
constexpr T Quotient(T a, T b) {
    if (b == 0)
        throw DivideByZeroError();
    return b == -1 ? -a : a / b;
}

// To the nearest integer, halves away from zero. Computes in 32 bits when both operands have no more.
template <std::signed_integral A, std::signed_integral B>
constexpr auto Divide(A numerator, B divisor) {
    using T = std::conditional_t<(sizeof(A) > 4 || sizeof(B) > 4), int64_t, int32_t>;
    T a = numerator, b = divisor, half = b / 2;
    return Quotient<T>((a < 0) != (b < 0) ? a - half : a + half, b);
}

// Exact, since 32 bits fit into a double with room to spare.
constexpr uint32_t Sqrt32(uint32_t a) {
    return static_cast<uint32_t>(PortableMath::Sqrt(a));
}

constexpr uint64_t Sqrt64(uint64_t a) {
    uint64_t root = static_cast<uint64_t>(PortableMath::Sqrt(static_cast<double>(a)));
    // The double may have been rounded across a square.
    if (root > UINT32_MAX || root * root > a)
        --root;
    else if (root < UINT32_MAX && (root + 1) * (root + 1) <= a)
        ++root;
    return root;
}

// The root of 2^62 and more does not fit and is cut to 32 bits.
constexpr int32_t Sqrt(int64_t a) {
    return a <= 0 ? 0 : static_cast<int32_t>(Sqrt64(static_cast<uint64_t>(a)));
}

constexpr int64_t Clamp(int64_t a, int64_t min, int64_t max) {
    return a < min ? min : a > max ? max : a;
}
constexpr int64_t Max(int64_t a, int64_t b) {
    return a > b ? a : b;
}
constexpr int64_t Min(int64_t a, int64_t b) {
    return a <= b ? a : b;
}

} // namespace client::IntMath
