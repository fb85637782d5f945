/*
 * Builds a matrix from position, rotation and scale, applies one to a vector and inverts one. The
 * numbers lie column after column, row r of column c at m[r + 4 * c], and all three functions
 * count on that.
 */
#include "engine/math/matrix4.h"

namespace client {

// Each of the first three columns is a turned axis times its scale, so scale acts first, then
// rotation, then position. The quaternion must have length 1. A quarter turn about z has zz = wz =
// 1, which makes the x column (0, 1, 0).
Matrix4 Matrix4::From(const Vector3& position, const Quaternion& q, const Vector3& scale) {
    float xx = q.x * q.x * 2, yy = q.y * q.y * 2, zz = q.z * q.z * 2;
    float xy = q.x * q.y * 2, xz = q.x * q.z * 2, yz = q.y * q.z * 2;
    float wx = q.w * q.x * 2, wy = q.w * q.y * 2, wz = q.w * q.z * 2;
    Vector3 x = Vector3{1 - yy - zz, xy + wz, xz - wy} * scale.x;
    Vector3 y = Vector3{xy - wz, 1 - xx - zz, yz + wx} * scale.y;
    Vector3 z = Vector3{xz + wy, yz - wx, 1 - xx - yy} * scale.z;
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

Vector4 Matrix4::operator*(Vector4 v) const {
    auto row = [&](int32_t i) { return m[i] * v.x + m[i + 4] * v.y + m[i + 8] * v.z + m[i + 12] * v.w; };
    return {row(0), row(1), row(2), row(3)};
}

Matrix4 Inverse(const Matrix4& matrix) {
    // By the products of the 2x2 blocks in the upper and the lower two rows.
    const float* m = matrix.m;
    // The s come from rows 0 and 1, the c from rows 2 and 3, both for the column pairs 01, 02, 03,
    // 12, 13, 23. The determinant multiplies each s with the c of the other two columns.
    float s0 = m[0] * m[5] - m[1] * m[4], s1 = m[0] * m[9] - m[1] * m[8], s2 = m[0] * m[13] - m[1] * m[12];
    float s3 = m[4] * m[9] - m[5] * m[8], s4 = m[4] * m[13] - m[5] * m[12], s5 = m[8] * m[13] - m[9] * m[12];
    float c0 = m[2] * m[7] - m[3] * m[6], c1 = m[2] * m[11] - m[3] * m[10], c2 = m[2] * m[15] - m[3] * m[14];
    float c3 = m[6] * m[11] - m[7] * m[10], c4 = m[6] * m[15] - m[7] * m[14],
          c5 = m[10] * m[15] - m[11] * m[14];
    float determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    // A matrix that can't be inverted, as with a scale of 0, gives all zeros instead of a division
    // by 0.
    float d = determinant != 0 ? 1 / determinant : 0;
    return {{(m[5] * c5 - m[9] * c4 + m[13] * c3) * d, (-m[1] * c5 + m[9] * c2 - m[13] * c1) * d,
             (m[1] * c4 - m[5] * c2 + m[13] * c0) * d, (-m[1] * c3 + m[5] * c1 - m[9] * c0) * d,
             (-m[4] * c5 + m[8] * c4 - m[12] * c3) * d, (m[0] * c5 - m[8] * c2 + m[12] * c1) * d,
             (-m[0] * c4 + m[4] * c2 - m[12] * c0) * d, (m[0] * c3 - m[4] * c1 + m[8] * c0) * d,
             (m[7] * s5 - m[11] * s4 + m[15] * s3) * d, (-m[3] * s5 + m[11] * s2 - m[15] * s1) * d,
             (m[3] * s4 - m[7] * s2 + m[15] * s0) * d, (-m[3] * s3 + m[7] * s1 - m[11] * s0) * d,
             (-m[6] * s5 + m[10] * s4 - m[14] * s3) * d, (m[2] * s5 - m[10] * s2 + m[14] * s1) * d,
             (-m[2] * s4 + m[6] * s2 - m[14] * s0) * d, (m[2] * s3 - m[6] * s1 + m[10] * s0) * d}};
}

} // namespace client
