#pragma once

namespace client {

// Plain records of floats that cross from the battle's arithmetic to what is shown. Their mathematics belongs
// to the presentation's side.

struct Vector2 {
    float x = 0, y = 0;
    bool operator==(const Vector2&) const = default;
};

struct Vector3 {
    float x = 0, y = 0, z = 0;
    bool operator==(const Vector3&) const = default;
};

struct Color {
    float r = 0, g = 0, b = 0, a = 0;
    bool operator==(const Color&) const = default;
};

} // namespace client
