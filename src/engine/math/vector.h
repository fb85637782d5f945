/*
 * Gives the vector and colour structs their arithmetic, plus lengths, angles and steps towards a
 * target, all as small functions without state. Length, Distance, Normalized and AngleBetween rest
 * on Dot, so they take a type only if Dot has an overload for it. The compound assignments and the
 * blending Lerp are held to VectorType, which leaves Vector4 out.
 */
#pragma once

#include "core/math/float_types.h"

#include <algorithm>
#include <cmath>

namespace client {

// The mathematics of what is shown: x to the right, y up, z ahead; angles in degrees. Never for battle logic.

inline constexpr float PI = 3.14159265f;
inline constexpr float DEGREES = 180 / PI; // in one radian

inline constexpr Vector3 AXIS_X{1, 0, 0}, AXIS_Y{0, 1, 0}, AXIS_Z{0, 0, 1}, ONES{1, 1, 1};

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;
    bool operator==(const Vector4&) const = default;
};

// clang-format off
constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vector2 operator-(Vector2 a) { return {-a.x, -a.y}; }
constexpr Vector2 operator*(Vector2 a, float b) { return {a.x * b, a.y * b}; }
constexpr Vector2 operator*(float a, Vector2 b) { return b * a; }
constexpr Vector2 operator/(Vector2 a, float b) { return {a.x / b, a.y / b}; }

constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vector3 operator-(Vector3 a) { return {-a.x, -a.y, -a.z}; }
constexpr Vector3 operator*(Vector3 a, float b) { return {a.x * b, a.y * b, a.z * b}; }
constexpr Vector3 operator*(float a, Vector3 b) { return b * a; }
// The divisor isn't checked: a caller has to rule out 0 first, as Normalized does.
constexpr Vector3 operator/(Vector3 a, float b) { return {a.x / b, a.y / b, a.z / b}; }

constexpr Vector4 operator+(Vector4 a, Vector4 b) { return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; }
constexpr Vector4 operator-(Vector4 a, Vector4 b) { return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w}; }
constexpr Vector4 operator*(Vector4 a, float b) { return {a.x * b, a.y * b, a.z * b, a.w * b}; }

constexpr Color operator+(Color a, Color b) { return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a}; }
// Alpha is multiplied like the rest, so two half-transparent colours give an alpha of 0.25.
constexpr Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
constexpr Color operator*(Color a, float b) { return {a.r * b, a.g * b, a.b * b, a.a * b}; }
// clang-format on

template <typename V>
concept VectorType = std::is_same_v<V, Vector2> || std::is_same_v<V, Vector3> || std::is_same_v<V, Color>;

template <VectorType V>
constexpr V& operator+=(V& a, const V& b) {
    return a = a + b;
}
template <VectorType V>
constexpr V& operator-=(V& a, const V& b) {
    return a = a - b;
}
template <VectorType V>
constexpr V& operator*=(V& a, float b) {
    return a = a * b;
}

constexpr float Dot(Vector2 a, Vector2 b) {
    return a.x * b.x + a.y * b.y;
}
constexpr float Dot(Vector3 a, Vector3 b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
// The order matters: X with Y gives Z, Y with X gives -Z. Parallel vectors give zero, by which
// Quaternion::Looking notices an up that is no help.
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
// Component by component, as scales combine.
constexpr Vector3 Scaled(Vector3 a, Vector3 b) {
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}

template <typename V>
float Length(V a) {
    return std::sqrt(Dot(a, a));
}
template <typename V>
float Distance(V a, V b) {
    return Length(a - b);
}
// Zero for a vector too short to have a direction.
template <typename V>
V Normalized(V a) {
    float length = Length(a);
    return length > 1e-5f ? a / length : V();
}

// From 0 to 180; 0 when one of them has no direction.
template <typename V>
float AngleBetween(V a, V b) {
    // One root of both squared lengths gives their product: (0, 2, 0) and (0, 0, 3) give 6, and
    // with a dot product of 0 an angle of 90.
    float lengths = std::sqrt(Dot(a, a) * Dot(b, b));
    // Rounding can carry the quotient just past 1, where acos would return NaN.
    return lengths > 1e-15f ? std::acos(std::clamp(Dot(a, b) / lengths, -1.0f, 1.0f)) * DEGREES : 0;
}

// t is held between 0 and 1.
constexpr float Lerp(float a, float b, float t) {
    // From 10 to 20, a t of 0.25 gives 12.5 and a t of 1.5 stays at 20.
    return a + (b - a) * std::clamp(t, 0.0f, 1.0f);
}
template <VectorType V>
constexpr V Lerp(const V& a, const V& b, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    return a * (1 - t) + b * t;
}

// A step of at most `distance` that never passes the target.
inline float MoveTowards(float from, float to, float distance) {
    return std::abs(to - from) <= distance ? to : from + std::copysign(distance, to - from);
}
template <typename V>
V MoveTowards(V from, V to, float distance) {
    float left = Distance(from, to);
    // From (0, 0) to (3, 4) with distance 1, left is 5 and the step a fifth of the way, to (0.6,
    // 0.8). A negative distance moves away from the target, and the test for 0 then prevents a
    // division by zero.
    return left <= distance || left == 0 ? to : from + (to - from) * (distance / left);
}

} // namespace client
