/*
 * Builds, reads back, blends and measures rotations held as quaternions of length 1; degrees come
 * in and go out, radians are used in between. FromEuler multiplies three FromAxis turns and
 * ToEuler takes them apart. Looking makes three perpendicular axes for FromAxes, or falls back on
 * FromTo where up gives no sideways axis.
 */
#include "engine/math/quaternion.h"

namespace client {

namespace {

float WrapDegrees(float radians) {
    float degrees = radians * DEGREES;
    if (degrees < 0)
        degrees += 360;
    // A tiny negative angle such as -0.000001 rounds to exactly 360 once 360 is added, and has to
    // read as 0.
    return degrees >= 360 ? 0 : degrees;
}

// From the axes that x, y and z are turned into.
Quaternion FromAxes(Vector3 x, Vector3 y, Vector3 z) {
    float trace = x.x + y.y + z.z;
    if (trace > 0) {
        // trace + 1 is 4w², so s is 4w, and a positive trace keeps that divisor above 2. Otherwise
        // the largest of x, y and z is found first: a half turn about y has s = 4, y = 1 and w =
        // 0.
        float s = std::sqrt(trace + 1) * 2;
        return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    }
    if (x.x > y.y && x.x > z.z) {
        float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
        return {s / 4, (x.y + y.x) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    }
    if (y.y > z.z) {
        float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
        return {(x.y + y.x) / s, s / 4, (y.z + z.y) / s, (z.x - x.z) / s};
    }
    float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
    return {(z.x + x.z) / s, (y.z + z.y) / s, s / 4, (x.y - y.x) / s};
}

} // namespace

Quaternion Quaternion::FromAxis(Vector3 axis, float degrees) {
    float half = degrees / DEGREES / 2;
    Vector3 v = axis * std::sin(half);
    return {v.x, v.y, v.z, std::cos(half)};
}

Quaternion Quaternion::FromEuler(Vector3 degrees) {
    return FromAxis(AXIS_Y, degrees.y) * FromAxis(AXIS_X, degrees.x) * FromAxis(AXIS_Z, degrees.z);
}

Vector3 Quaternion::ToEuler() const {
    float sinPitch = 2 * (w * x - y * z);
    if (std::abs(sinPitch) > 0.999999f) {
        // Straight up or down, where yaw and roll are one turn: all of it is told as yaw.
        float yaw = 2 * std::atan2(y, w);
        return {WrapDegrees(std::copysign(PI / 2, sinPitch)), WrapDegrees(std::remainder(yaw, 2 * PI)), 0};
    }
    return {WrapDegrees(std::asin(sinPitch)),
            WrapDegrees(std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y))),
            WrapDegrees(std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)))};
}

Quaternion Quaternion::Looking(Vector3 direction, Vector3 up) {
    Vector3 z = Normalized(direction);
    if (z == Vector3())
        return {};
    Vector3 x = Normalized(Cross(up, z));
    if (x == Vector3())
        return FromTo(AXIS_Z, z);
    return FromAxes(x, Cross(z, x), z);
}

Quaternion Quaternion::FromTo(Vector3 from, Vector3 to) {
    from = Normalized(from);
    to = Normalized(to);
    float cosine = Dot(from, to);
    if (cosine < -0.999999f) {
        // Opposite directions have no cross product to turn about, so any perpendicular axis
        // serves; the test on from.x avoids a nearly parallel helper.
        Vector3 axis = Normalized(Cross(std::abs(from.x) < 0.9f ? AXIS_X : AXIS_Y, from));
        return {axis.x, axis.y, axis.z, 0};
    }
    Vector3 axis = Cross(from, to);
    // The lengths sin and 1 + cos stand to each other as sine and cosine of the half angle. For 90
    // degrees both are 1, which normalises to 0.707 each.
    return Normalized({axis.x, axis.y, axis.z, 1 + cosine});
}

Quaternion Normalized(Quaternion q) {
    float length = std::sqrt(Dot(q, q));
    if (length < 1e-15f)
        return {};
    return {q.x / length, q.y / length, q.z / length, q.w / length};
}

Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    float cosine = Dot(a, b);
    float sign = cosine < 0 ? -1.0f : 1.0f; // the shorter way round
    float fromPart = 1 - t, toPart = t * sign;
    // For nearly equal rotations sin(angle) comes close to 0 as a divisor, so they keep the linear
    // weights.
    if (cosine * sign < 0.9995f) {
        float angle = std::acos(cosine * sign);
        fromPart = std::sin((1 - t) * angle) / std::sin(angle);
        toPart = std::sin(t * angle) / std::sin(angle) * sign;
    }
    return Normalized({a.x * fromPart + b.x * toPart, a.y * fromPart + b.y * toPart,
                       a.z * fromPart + b.z * toPart, a.w * fromPart + b.w * toPart});
}

float AngleBetween(const Quaternion& a, const Quaternion& b) {
    // Rounding can push the dot product past 1, where acos gives NaN. abs makes q and -q, which
    // are the same rotation, 0 apart.
    return 2 * std::acos(std::min(std::abs(Dot(a, b)), 1.0f)) * DEGREES;
}

} // namespace client
