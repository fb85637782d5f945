#pragma once

#include "core/math/int_math_base.h"

#include <compare>
#include <string>

namespace client {

class Value;

template <typename T>
concept SmallInteger = std::integral<T> && sizeof(T) <= 4;

// The battle's scalar, `nom` over `den`. It is lossy on purpose, and both numbers are part of the game on
// every client: never simplify a formula, reorder its steps or make it exact. Denominators stay at or below
// 1024, so values made from thousandths behave as decimals with three places.
struct MyFactor {
    int64_t nom = 0;
    int64_t den = 0;

    static constexpr int64_t mask_ = 0x7FFFFFFFFFFFFFFF;
    static constexpr int64_t denUpper_ = 1024;
    static const MyFactor zero, one, pi, twoPi, half;

    constexpr MyFactor() = default;
    constexpr MyFactor(int64_t n, int64_t d) : nom(n), den(d) {}
    constexpr explicit MyFactor(float f) : nom(PortableMath::Thousandths(f)), den(1000) {}

    constexpr int32_t roundInt() const { return static_cast<int32_t>(IntMath::Divide(nom, den)); }
    // Cuts toward zero before it adds one, so -3/2 gives 0.
    constexpr int32_t ceilInt() const {
        int64_t whole = IntMath::Quotient(nom, den);
        return static_cast<int32_t>(nom != whole * den ? whole + 1 : whole);
    }
    // Toward zero, so -3/2 gives -1.
    constexpr int32_t floorInt() const { return static_cast<int32_t>(IntMath::Quotient(nom, den)); }
    float single() const { return static_cast<float>(static_cast<double>(nom) / static_cast<double>(den)); }

    constexpr bool IsZero() const { return nom == 0; }
    constexpr bool IsPositive() const { return nom != 0 && (nom > 0) == (den > 0); }
    constexpr bool IsNegative() const { return nom != 0 && (nom > 0) != (den > 0); }
    constexpr MyFactor Inverse() const { return {den, nom}; }

    // Brings the denominator down to 1024 or less. A negative one always counts as above that.
    constexpr void gcdTrip() {
        while ((den & mask_) > denUpper_) {
            if (den % 1000 == 0) {
                nom /= 1000;
                den /= 1000;
            } else if (den % 100 == 0) {
                nom /= 100;
                den /= 100;
            } else if (den % 10 == 0) {
                nom /= 10;
                den /= 10;
            } else {
                nom = roundInt() * 1000; // in 32 bits
                den = 1000;
            }
        }
    }

    friend constexpr MyFactor operator+(MyFactor a, MyFactor b) { return Sum(a, b, 1); }
    friend constexpr MyFactor operator-(MyFactor a, MyFactor b) { return Sum(a, b, -1); }
    friend constexpr MyFactor operator*(MyFactor a, MyFactor b) {
        return Reduced({a.nom * b.nom, a.den * b.den});
    }
    // Dividing by zero gives a zero denominator and no error; taking an integer from that does.
    friend constexpr MyFactor operator/(MyFactor a, MyFactor b) {
        return Reduced({a.nom * b.den, a.den * b.nom});
    }
    constexpr MyFactor operator-() const { return {-nom, den}; }

    // With an integer only the division reduces.
    friend constexpr MyFactor operator+(MyFactor a, std::integral auto k) {
        return {a.nom + a.den * static_cast<int64_t>(k), a.den};
    }
    friend constexpr MyFactor operator-(MyFactor a, std::integral auto k) {
        return {a.nom - a.den * static_cast<int64_t>(k), a.den};
    }
    friend constexpr MyFactor operator*(MyFactor a, std::integral auto k) {
        return {a.nom * static_cast<int64_t>(k), a.den};
    }
    friend constexpr MyFactor operator/(MyFactor a, std::integral auto k) {
        return Reduced({a.nom, a.den * static_cast<int64_t>(k)});
    }

    // Scales an integer, which stays one: halves away from zero.
    friend constexpr int32_t operator*(SmallInteger auto i, MyFactor f) {
        return static_cast<int32_t>(IntMath::Divide(static_cast<int64_t>(i) * f.nom, f.den));
    }

    template <typename T>
    constexpr MyFactor& operator+=(T b) {
        return *this = *this + b;
    }
    template <typename T>
    constexpr MyFactor& operator-=(T b) {
        return *this = *this - b;
    }
    template <typename T>
    constexpr MyFactor& operator*=(T b) {
        return *this = *this * b;
    }
    template <typename T>
    constexpr MyFactor& operator/=(T b) {
        return *this = *this / b;
    }

    friend constexpr bool operator==(MyFactor a, MyFactor b) { return a.nom * b.den == b.nom * a.den; }
    friend constexpr bool operator==(MyFactor a, std::integral auto k) {
        return a.nom == a.den * static_cast<int64_t>(k);
    }
    // By cross products. When exactly one denominator isn't positive, the order is reversed.
    friend constexpr std::weak_ordering operator<=>(MyFactor a, MyFactor b) {
        int64_t p = a.nom * b.den, q = b.nom * a.den;
        return (a.den <= 0) != (b.den <= 0) ? q <=> p : p <=> q;
    }
    friend constexpr std::weak_ordering operator<=>(MyFactor a, std::integral auto k) {
        int64_t p = a.nom, q = a.den * static_cast<int64_t>(k);
        return a.den <= 0 ? q <=> p : p <=> q;
    }

    bool Equals(const Value& obj) const; // false for a value of another type
    int32_t GetHashCode() const;         // of the fields as they are: equal values may differ
    std::string ToString() const;

private:
    static constexpr MyFactor Reduced(MyFactor f) {
        f.gcdTrip();
        return f;
    }
    static constexpr MyFactor Sum(MyFactor a, MyFactor b, int64_t sign) {
        a.gcdTrip();
        b.gcdTrip();
        if (a.den == b.den)
            return Reduced({a.nom + sign * b.nom, a.den});
        return Reduced({a.nom * b.den + sign * (b.nom * a.den), a.den * b.den});
    }
};

inline constexpr MyFactor MyFactor::zero{0, 1};
inline constexpr MyFactor MyFactor::one{1, 1};
inline constexpr MyFactor MyFactor::pi{31416, 10000};
inline constexpr MyFactor MyFactor::twoPi{62832, 10000};
inline constexpr MyFactor MyFactor::half{1, 2};

} // namespace client
