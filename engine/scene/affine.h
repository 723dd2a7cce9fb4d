// Matrices that move, turn and scale, four numbers at a time: posing a crowd takes tens of thousands a frame.
#pragma once

#include <cstring>

#include "engine/core/geometry.h"

using Lanes = float __attribute__((vector_size(16)));

inline Lanes load_lanes(const Vec4& from) {
    Lanes lanes;
    std::memcpy(&lanes, &from, sizeof lanes);
    return lanes;
}
inline void store_lanes(Vec4& to, Lanes lanes) { std::memcpy(&to.x, &lanes, sizeof lanes); }

// a * b, where the last row of both is 0 0 0 1.
inline Mat4 affine_product(const Mat4& a, const Mat4& b) {
    const Lanes x = load_lanes(a[0]), y = load_lanes(a[1]), z = load_lanes(a[2]), origin = load_lanes(a[3]);
    Mat4 product;
    for (int column = 0; column < 3; ++column)
        store_lanes(product[column], x * b[column].x + y * b[column].y + z * b[column].z);
    store_lanes(product[3], x * b[3].x + y * b[3].y + z * b[3].z + origin);
    return product;
}

inline Mat4 placement(Vec3 position, Quat q, Vec3 scale) {
    const float xx = q.x * q.x, yy = q.y * q.y, zz = q.z * q.z;
    const float xy = q.x * q.y, xz = q.x * q.z, yz = q.y * q.z;
    const float wx = q.w * q.x, wy = q.w * q.y, wz = q.w * q.z;
    return {
        Vec4(1 - 2 * (yy + zz), 2 * (xy + wz), 2 * (xz - wy), 0) * scale.x,
        Vec4(2 * (xy - wz), 1 - 2 * (xx + zz), 2 * (yz + wx), 0) * scale.y,
        Vec4(2 * (xz + wy), 2 * (yz - wx), 1 - 2 * (xx + yy), 0) * scale.z,
        Vec4(position, 1),
    };
}
