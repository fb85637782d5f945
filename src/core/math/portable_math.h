#pragma once

#include <cstdint>
#include <type_traits>

// The few floating-point steps on which the battle rests, the same to the last bit on every machine: only
// IEEE additions, multiplications, divisions and square roots, which every processor rounds alike. Never use
// libm's functions there; they differ between platforms.
namespace client::PortableMath {

inline constexpr double PI = 3.14159265358979323846;

constexpr double Sqrt(double value) {
    if (!std::is_constant_evaluated())
        return __builtin_sqrt(value);
    // Not every compiler can take a root while it compiles. Good to the last bit or two.
    double root = value > 1 ? value : 1, next = value > 0 ? (root + value / root) / 2 : 0;
    while (next < root) {
        root = next;
        next = root > 0 ? (root + value / root) / 2 : 0;
    }
    return root;
}

// Toward zero. Out of range saturates; not a number gives 0.
constexpr int32_t TruncateToInt(double value) {
    if (!(value == value))
        return 0;
    if (value >= INT32_MAX)
        return INT32_MAX;
    if (value <= INT32_MIN)
        return INT32_MIN;
    return static_cast<int32_t>(value);
}

// To the nearest integer, ties to even; otherwise as above.
constexpr int32_t RoundToInt(double value) {
    constexpr double MAGIC = 0x1.8p52; // a sum this large has no bits left for a fraction
    return TruncateToInt((value + MAGIC) - MAGIC);
}

// The product is rounded to single precision before it is rounded to an integer.
constexpr int32_t Thousandths(float value) {
    return RoundToInt(value * 1000.0f);
}

namespace detail {

// For |x| up to a quarter of pi.
constexpr double SinNear(double x) {
    double sum = 0;
    for (int n = 18; n > 0; n -= 2)
        sum = (1 + sum) * (-x * x / (n * (n + 1)));
    return x + x * sum;
}
constexpr double CosNear(double x) {
    double sum = 0;
    for (int n = 18; n > 0; n -= 2)
        sum = (1 + sum) * (-x * x / (n * (n - 1)));
    return 1 + sum;
}

// For |x| up to one half.
constexpr double AsinNear(double x) {
    double sum = 0;
    for (int n = 51; n > 0; n -= 2)
        sum = (1 + sum) * (x * x * n * n / ((n + 1) * (n + 2)));
    return x + x * sum;
}

constexpr double SinOfQuarter(double x, int64_t quarter) {
    double value = quarter & 1 ? CosNear(x) : SinNear(x);
    return quarter & 2 ? -value : value;
}

// The sine of `radians` plus `quarters` quarter turns.
constexpr double SinShifted(double radians, int64_t quarters) {
    // An angle too large to have a direction counts as none.
    if (!(radians > -0x1p20 && radians < 0x1p20))
        radians = 0;
    constexpr double HALF_PI_HIGH = 0x1.921fb544p0; // short enough for exact products
    constexpr double HALF_PI_LOW = 0x1.0b4611a626331p-34;
    int64_t quarter = RoundToInt(radians * (2 / PI));
    double rest = (radians - quarter * HALF_PI_HIGH) - quarter * HALF_PI_LOW;
    return SinOfQuarter(rest, quarter + quarters);
}

} // namespace detail

constexpr double Sin(double radians) {
    return detail::SinShifted(radians, 0);
}
constexpr double Cos(double radians) {
    return detail::SinShifted(radians, 1);
}

// For a cosine from -1 to 1.
constexpr double Acos(double cosine) {
    if (cosine > 0.5)
        return 2 * detail::AsinNear(Sqrt((1 - cosine) / 2));
    if (cosine < -0.5)
        return PI - 2 * detail::AsinNear(Sqrt((1 + cosine) / 2));
    return PI / 2 - detail::AsinNear(cosine);
}

} // namespace client::PortableMath
