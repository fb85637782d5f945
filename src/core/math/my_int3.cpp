/*
 * Measures, scales, normalises and turns vectors held in thousandths. Normalising enlarges the
 * components before the integer square root and divides the enlargement out again, so short
 * vectors keep their direction. Both RotateY overloads make a fraction in radians, and Rotated
 * does the turn and restores the length through NormalizeTo.
 */
#include "core/math/my_int3.h"

#include "core/math/int_math.h"
#include "core/text.h"

namespace client {

namespace {

// Taking a float forces the product to single precision first: 16777217 times 1.0f gives 16777216,
// while the double overload of operator* keeps 16777217.
int32_t Rounded(float value) {
    return PortableMath::RoundToInt(value);
}

} // namespace

void MyInt2::Normalize() {
    // The factor of 100 gives the root two more digits: (1, 1) has d = 141 and becomes (709, 709),
    // where an unscaled root of 1 would give (1000, 1000).
    int32_t a = x * 100, b = y * 100;
    int64_t s = DotLong({a, b}, {a, b});
    if (s == 0)
        return;
    int32_t d = IntMath::Sqrt(s);
    x = IntMath::Scale(a, 1000, d);
    y = IntMath::Scale(b, 1000, d);
}

MyInt2 MyInt2::normalized() const {
    MyInt2 copy = *this;
    copy.Normalize();
    return copy;
}

bool MyInt2::Equals(const Value& o) const {
    return !o.IsNone() && o.Get<MyInt2>() == *this;
}

std::string MyInt2::ToString() const {
    return "(" + std::to_string(x) + ", " + std::to_string(y) + ")";
}

bool MyInt::Equals(const Value& o) const {
    return !o.IsNone() && o.Get<MyInt>().i == i;
}

std::string MyInt::ToString() const {
    return Text::FromFloat(scalar());
}

double MyInt3::sqrMagnitude() const {
    double a = x, b = y, c = z;
    return (a * a + b * b) + c * c;
}

float MyInt3::safeMagnitude() const {
    return static_cast<float>(PortableMath::Sqrt(sqrMagnitude()));
}

float MyInt3::worldMagnitude() const {
    return safeMagnitude() * PrecisionFactor;
}

MyFactor MyInt3::factorMagnitude() const {
    return MyFactor(worldMagnitude());
}

float MyInt3::safeSqrMagnitude() const {
    Vector3 v = vec3();
    return (v.x * v.x + v.y * v.y) + v.z * v.z;
}

MyInt3 operator*(MyInt3 a, double k) {
    return {PortableMath::RoundToInt(a.x * k), PortableMath::RoundToInt(a.y * k),
            PortableMath::RoundToInt(a.z * k)};
}

MyInt3 operator*(MyInt3 a, Vector3 v) {
    return {Rounded(static_cast<float>(a.x) * v.x), Rounded(static_cast<float>(a.y) * v.y),
            Rounded(static_cast<float>(a.z) * v.z)};
}

MyInt3 operator/(MyInt3 a, float k) {
    return {Rounded(static_cast<float>(a.x) / k), Rounded(static_cast<float>(a.y) / k),
            Rounded(static_cast<float>(a.z) / k)};
}

float MyInt3::Angle(MyInt3 lhs, MyInt3 rhs) {
    // Lengths are whole numbers, so the quotient can leave a cosine's range: (1, 1, 0) with itself
    // gives 2 / (1 * 1), clamped to 1.
    double t = Dot(lhs, rhs) / (static_cast<double>(lhs.magnitude()) * static_cast<double>(rhs.magnitude()));
    if (!(t >= -1)) // also when it is not a number
        t = -1;
    else if (t > 1)
        t = 1;
    return static_cast<float>(PortableMath::Acos(t));
}

MyFactor MyInt3::AngleInt(MyInt3 lhs, MyInt3 rhs) {
    return IntMath::Acos(Dot(lhs, rhs), static_cast<int64_t>(lhs.magnitude()) * rhs.magnitude());
}

MyInt3 MyInt3::Lerp(MyInt3 a, MyInt3 b, int64_t nom, int64_t den) {
    return a + IntMath::Divide(b - a, nom, den);
}

MyInt3 MyInt3::DivBy2() {
    // The shift rounds down, not toward zero: -3 becomes -2, but 3 becomes 1.
    return *this = {x >> 1, y >> 1, z >> 1};
}

MyInt3 MyInt3::Normalize() {
    // Components grow 128 times, hence 128 * 1000 below: (3, 0, 4) has d = 640 and becomes (600,
    // 0, 800).
    int64_t a = static_cast<int64_t>(x) << 7, b = static_cast<int64_t>(y) << 7,
            c = static_cast<int64_t>(z) << 7;
    int32_t d = IntMath::Sqrt(a * a + b * b + c * c);
    if (d == 0)
        return zero;
    return *this = IntMath::Divide(*this, 128000, d);
}

MyInt3 MyInt3::NormalizeTo(int32_t newMagn) {
    MyInt3 scaled = *this * 100;
    int64_t s = scaled.sqrMagnitudeLong();
    if (s == 0)
        return *this;
    int32_t d = IntMath::Sqrt(s);
    if (d == 0)
        return zero;
    return *this = IntMath::Divide(scaled, newMagn, d);
}

MyInt3 MyInt3::RotateY(MyFactor degree, bool bDegree) const {
    // The fraction stands for pi / 180: 90 degrees become 2827440 / 1800000, about 1.5708.
    return Rotated(bDegree ? MyFactor(31416 * degree, 1800000) : degree);
}

MyInt3 MyInt3::RotateY(int32_t degree, bool bDegree) const {
    return Rotated(bDegree ? MyFactor(degree * 31416, 1800000) : MyFactor(degree, 1));
}

MyInt3 MyInt3::Rotated(MyFactor radians) const {
    MyFactor s, c;
    IntMath::Sincos(s, c, radians.nom, radians.den);
    // One common denominator lets each sum be divided, and so rounded, only once.
    int64_t d = c.den * s.den, sn = s.nom * c.den, cn = c.nom * s.den;
    MyInt3 v(static_cast<int32_t>(IntMath::Divide(x * cn + z * sn, d)), 0,
             static_cast<int32_t>(IntMath::Divide(z * cn - x * sn, d)));
    // Rounding may have changed the ground length, so it is set back; v.y stays 0 to keep the
    // height out of it.
    v.NormalizeTo(magnitude2D());
    return {v.x, y, v.z};
}

bool MyInt3::Equals(const Value& o) const {
    return !o.IsNone() && o.Get<MyInt3>() == *this;
}

std::string MyInt3::ToString() const {
    return "( " + std::to_string(x) + ", " + std::to_string(y) + ", " + std::to_string(z) + ")";
}

} // namespace client
