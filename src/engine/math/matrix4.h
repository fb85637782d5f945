#pragma once

#include "engine/math/quaternion.h"

namespace client {

// Column by column, as the graphics library takes it; the last column holds the position.
struct alignas(16) Matrix4 {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
    bool operator==(const Matrix4&) const = default;

    // Scales first, then turns, then moves.
    static Matrix4 From(const Vector3& position, const Quaternion& rotation, const Vector3& scale = ONES);

    Vector3 Column(int32_t i) const { return {m[i * 4], m[i * 4 + 1], m[i * 4 + 2]}; }
    Vector3 Position() const { return Column(3); }

    Vector3 Point(Vector3 p) const { return Direction(p) + Position(); }
    // Without the position.
    Vector3 Direction(Vector3 d) const { return Column(0) * d.x + Column(1) * d.y + Column(2) * d.z; }
    Vector4 operator*(Vector4 v) const;
};

namespace detail {

using Float4 = float __attribute__((vector_size(16), may_alias));
inline Float4& ColumnOf(Matrix4& matrix, int32_t i) {
    return reinterpret_cast<Float4&>(matrix.m[i * 4]);
}
inline const Float4& ColumnOf(const Matrix4& matrix, int32_t i) {
    return reinterpret_cast<const Float4&>(matrix.m[i * 4]);
}

} // namespace detail

inline Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
    using detail::ColumnOf;
    auto column = [&](const float* by) {
        return ColumnOf(a, 0) * by[0] + ColumnOf(a, 1) * by[1] + ColumnOf(a, 2) * by[2] +
               ColumnOf(a, 3) * by[3];
    };
    Matrix4 product;
    ColumnOf(product, 0) = column(b.m);
    ColumnOf(product, 1) = column(b.m + 4);
    ColumnOf(product, 2) = column(b.m + 8);
    ColumnOf(product, 3) = column(b.m + 12);
    return product;
}

// For two that only scale, turn and move.
inline Matrix4 AffineProduct(const Matrix4& a, const Matrix4& b) {
    using detail::ColumnOf;
    auto column = [&](const float* by) {
        return ColumnOf(a, 0) * by[0] + ColumnOf(a, 1) * by[1] + ColumnOf(a, 2) * by[2];
    };
    Matrix4 product;
    ColumnOf(product, 0) = column(b.m);
    ColumnOf(product, 1) = column(b.m + 4);
    ColumnOf(product, 2) = column(b.m + 8);
    ColumnOf(product, 3) = column(b.m + 12) + ColumnOf(a, 3);
    return product;
}

Matrix4 Inverse(const Matrix4& matrix); // all zero when there is none

} // namespace client
