#pragma once

#include "engine/math/vector.h"

namespace client {

// A rotation. Of a product the right one turns first.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;
    bool operator==(const Quaternion&) const = default;

    // Turns about z, then x, then y. Yaw (y) of +90 turns +z into +x.
    static Quaternion FromEuler(Vector3 degrees);
    static Quaternion FromAxis(Vector3 axis, float degrees); // the axis has length 1
    // Turns +z into the direction, with +y as near to `up` as that allows.
    static Quaternion Looking(Vector3 direction, Vector3 up = AXIS_Y);
    static Quaternion FromTo(Vector3 from, Vector3 to); // the shortest turn

    Vector3 ToEuler() const; // each from 0 up to 360
};

constexpr Quaternion Inverse(Quaternion q) { // of length 1
    return {-q.x, -q.y, -q.z, q.w};
}

constexpr Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

constexpr Vector3 operator*(Quaternion q, Vector3 v) {
    Vector3 axis{q.x, q.y, q.z};
    Vector3 across = Cross(axis, v) * 2;
    return v + across * q.w + Cross(axis, across);
}

constexpr float Dot(Quaternion a, Quaternion b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}
Quaternion Normalized(Quaternion q);                                 // no turn when it has no length
Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t); // t is held between 0 and 1
float AngleBetween(const Quaternion& a, const Quaternion& b);

} // namespace client
