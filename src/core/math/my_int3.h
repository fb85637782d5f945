#pragma once

#include "core/math/float_types.h"
#include "core/math/my_factor.h"

#include <string>

namespace client {

namespace IntMath {

// One component times m / b.
constexpr int32_t Scale(int32_t component, int64_t m, int64_t b) {
    return static_cast<int32_t>(Divide(component * m, b));
}

} // namespace IntMath

// Two integers in thousandths of a world unit: the ground plane's part of a MyInt3, or a path's point.
struct MyInt2 {
    int32_t x = 0, y = 0;

    static const MyInt2 zero;
    // Four quarter turns, a 2x2 matrix each.
    static constexpr int32_t Rotations[16] = {1, 0, 0, 1, 0, 1, -1, 0, -1, 0, 0, -1, 0, -1, 1, 0};

    constexpr MyInt2() = default;
    constexpr MyInt2(int32_t x, int32_t y) : x(x), y(y) {}

    constexpr int32_t sqrMagnitude() const { return x * x + y * y; }
    constexpr int64_t sqrMagnitudeLong() const { return DotLong(*this, *this); }
    constexpr int32_t magnitude() const { return IntMath::Sqrt(sqrMagnitudeLong()); }
    void Normalize();
    MyInt2 normalized() const;

    static constexpr int64_t DotLong(MyInt2 a, MyInt2 b) {
        return static_cast<int64_t>(a.x) * b.x + static_cast<int64_t>(a.y) * b.y;
    }
    friend constexpr MyInt2 operator-(MyInt2 a, MyInt2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr MyInt2 operator*(MyInt2 a, MyFactor f) {
        return {IntMath::Scale(a.x, f.nom, f.den), IntMath::Scale(a.y, f.nom, f.den)};
    }
    bool operator==(const MyInt2&) const = default;

    bool Equals(const Value& o) const; // throws InvalidCastError for a value of another type
    int32_t GetHashCode() const { return x * 49157 + y * 98317; }
    std::string ToString() const;
};

inline constexpr MyInt2 MyInt2::zero{};

// A scalar in thousandths.
struct MyInt {
    int32_t i = 0;

    constexpr MyInt() = default;
    constexpr MyInt(int32_t i) : i(i) {}
    constexpr explicit MyInt(float f) : i(PortableMath::Thousandths(f)) {}

    float scalar() const { return static_cast<float>(i) * 0.001f; }
    bool Equals(const Value& o) const; // throws InvalidCastError for a value of another type
    int32_t GetHashCode() const { return i; }
    std::string ToString() const;
};

// A position or direction of the battle in thousandths of a world unit. y is height and the ground plane is
// x and z, which the operations named 2D or XZ use. A unit direction is 1000 long.
//
// Widths, scales and roundings are part of the game on every client.
struct MyInt3 {
    int32_t x = 0, y = 0, z = 0;

    static constexpr int32_t Precision = 1000;
    static constexpr float FloatPrecision = 1000.0f;
    static constexpr float PrecisionFactor = 0.001f;
    static const MyInt3 zero, one, half, forward, up, right;

    constexpr MyInt3() = default;
    constexpr MyInt3(int32_t _x, int32_t _y, int32_t _z) : x(_x), y(_y), z(_z) {}
    constexpr MyInt3(float _x, float _y, float _z)
        : x(PortableMath::Thousandths(_x)), y(PortableMath::Thousandths(_y)),
          z(PortableMath::Thousandths(_z)) {}
    constexpr explicit MyInt3(Vector3 position) : MyInt3(position.x, position.y, position.z) {}
    constexpr MyInt3(MyFactor _x, MyFactor _y, MyFactor _z)
        : x(IntMath::Scale(1000, _x.nom, _x.den)), y(IntMath::Scale(1000, _y.nom, _y.den)),
          z(IntMath::Scale(1000, _z.nom, _z.den)) {}

    constexpr explicit operator Vector3() const { return vec3(); }
    constexpr Vector3 vec3() const {
        return {static_cast<float>(x) * PrecisionFactor, static_cast<float>(y) * PrecisionFactor,
                static_cast<float>(z) * PrecisionFactor};
    }
    constexpr MyInt2 xz() const { return {x, z}; }
    constexpr int32_t& operator[](int32_t i) { return i == 0 ? x : i == 1 ? y : z; }
    constexpr int32_t operator[](int32_t i) const { return i == 0 ? x : i == 1 ? y : z; }

    constexpr int32_t magnitude() const { return IntMath::Sqrt(sqrMagnitudeLong()); }
    constexpr int32_t costMagnitude() const { return magnitude(); }
    constexpr int32_t magnitude2D() const { return IntMath::Sqrt(sqrMagnitudeLong2D()); }
    constexpr int64_t sqrMagnitudeLong() const { return DotLong(*this, *this); }
    constexpr int64_t sqrMagnitudeLong2D() const { return DotXZLong(*this, *this); }
    constexpr int32_t unsafeSqrMagnitude() const { return Dot(*this, *this); }
    double sqrMagnitude() const;
    float safeMagnitude() const;      // in thousandths
    float worldMagnitude() const;     // in world units
    MyFactor factorMagnitude() const; // in world units
    float safeSqrMagnitude() const;   // in square world units
    constexpr MyInt3 abs() const { return {x < 0 ? -x : x, y < 0 ? -y : y, z < 0 ? -z : z}; }

    friend constexpr MyInt3 operator+(MyInt3 a, MyInt3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr MyInt3 operator-(MyInt3 a, MyInt3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    constexpr MyInt3 operator-() const { return {-x, -y, -z}; }
    constexpr MyInt3& operator+=(MyInt3 b) { return *this = *this + b; }
    constexpr MyInt3& operator-=(MyInt3 b) { return *this = *this - b; }
    bool operator==(const MyInt3&) const = default;

    friend constexpr MyInt3 operator*(MyInt3 a, int32_t k) { return {a.x * k, a.y * k, a.z * k}; }
    friend constexpr MyInt3 operator*(MyInt3 a, MyFactor f) {
        return {IntMath::Scale(a.x, f.nom, f.den), IntMath::Scale(a.y, f.nom, f.den),
                IntMath::Scale(a.z, f.nom, f.den)};
    }
    // Results of these stay in thousandths, rounded with ties to even.
    friend MyInt3 operator*(MyInt3 a, float k) { return a * Vector3{k, k, k}; }
    friend MyInt3 operator*(MyInt3 a, double k);
    friend MyInt3 operator*(MyInt3 a, Vector3 v);
    friend MyInt3 operator/(MyInt3 a, float k);

    static constexpr int32_t Dot(const MyInt3& lhs, const MyInt3& rhs) {
        return lhs.x * rhs.x + lhs.y * rhs.y + lhs.z * rhs.z;
    }
    static constexpr int64_t DotLong(const MyInt3& lhs, const MyInt3& rhs) {
        return static_cast<int64_t>(lhs.x) * rhs.x + static_cast<int64_t>(lhs.y) * rhs.y +
               static_cast<int64_t>(lhs.z) * rhs.z;
    }
    static constexpr int64_t DotXZLong(const MyInt3& lhs, const MyInt3& rhs) {
        return static_cast<int64_t>(lhs.x) * rhs.x + static_cast<int64_t>(lhs.z) * rhs.z;
    }
    // In thousandths too: of two unit directions it has length 1000 at the most.
    static constexpr MyInt3 Cross(const MyInt3& lhs, const MyInt3& rhs) {
        return {IntMath::Divide(lhs.y * rhs.z - lhs.z * rhs.y, 1000),
                IntMath::Divide(lhs.z * rhs.x - lhs.x * rhs.z, 1000),
                IntMath::Divide(lhs.x * rhs.y - lhs.y * rhs.x, 1000)};
    }

    // Radians. With a zero vector the first gives pi, the second zero.
    static float Angle(MyInt3 lhs, MyInt3 rhs);
    static MyFactor AngleInt(MyInt3 lhs, MyInt3 rhs);

    static MyInt3 Lerp(MyInt3 a, MyInt3 b, MyFactor f) { return Lerp(a, b, f.nom, f.den); }
    static MyInt3 Lerp(MyInt3 a, MyInt3 b, int32_t factorNom, int32_t factorDen) {
        return Lerp(a, b, static_cast<int64_t>(factorNom), static_cast<int64_t>(factorDen));
    }

    constexpr MyInt3 Normal2D() const { return {z, y, -x}; } // a quarter turn, height kept

    // These change the vector and return it.
    MyInt3 DivBy2();
    MyInt3 Normalize();
    MyInt3 NormalizeTo(int32_t newMagn);

    // Turned about the vertical axis, +x toward -z; in degrees, or in radians when `bDegree` is false.
    MyInt3 RotateY(MyFactor degree, bool bDegree) const;
    MyInt3 RotateY(int32_t degree, bool bDegree) const;

    bool Equals(const Value& o) const; // throws InvalidCastError for a value of another type
    int32_t GetHashCode() const { return (x * 73856093) ^ (y * 19349663) ^ (z * 83492791); }
    std::string ToString() const;

private:
    static MyInt3 Lerp(MyInt3 a, MyInt3 b, int64_t nom, int64_t den);
    MyInt3 Rotated(MyFactor radians) const;
};

inline constexpr MyInt3 MyInt3::zero{0, 0, 0};
inline constexpr MyInt3 MyInt3::one{1000, 1000, 1000};
inline constexpr MyInt3 MyInt3::half{500, 500, 500};
inline constexpr MyInt3 MyInt3::forward{0, 0, 1000};
inline constexpr MyInt3 MyInt3::up{0, 1000, 0};
inline constexpr MyInt3 MyInt3::right{1000, 0, 0};

} // namespace client
