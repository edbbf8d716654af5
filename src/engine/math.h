// Points, rectangles, colours and affine transforms. y points upwards, and angles are in degrees.
#pragma once
#include "base/enum_names.h"

namespace Engine {

struct Vec2 {
    float x = 0, y = 0;
    friend constexpr bool operator==(const Vec2&, const Vec2&) = default;
    friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    // Multiplies component by component, which suits scaling: (2, 3) * (4, 5) is (8, 15). It is
    // not a dot product.
    friend constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
    friend constexpr Vec2 operator*(Vec2 a, float k) { return {a.x * k, a.y * k}; }
    friend constexpr Vec2 operator*(float k, Vec2 a) { return a * k; }
    friend constexpr Vec2 operator/(Vec2 a, float k) { return {a.x / k, a.y / k}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    float Length() const { return std::sqrt(x * x + y * y); }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;
    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    // Not explicit, so a Vec2 can be passed wherever a Vec3 is expected; it then lies at z = 0.
    constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    // Drops z without any projection.
    constexpr Vec2 Flat() const { return {x, y}; }
    friend constexpr bool operator==(const Vec3&, const Vec3&) = default;
    friend constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr Vec3 operator*(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
    friend constexpr Vec3 operator*(Vec3 a, float k) { return {a.x * k, a.y * k, a.z * k}; }
    friend constexpr Vec3 operator/(Vec3 a, float k) { return {a.x / k, a.y / k, a.z / k}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
};

// t is not limited to 0 to 1: from 0 to 10, t = 1.5 gives 15. Callers that must not overshoot have
// to clamp it.
constexpr float Lerp(float a, float b, float t) {
    return a + (b - a) * t;
}
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) {
    return a + (b - a) * t;
}
constexpr Vec3 Lerp(Vec3 a, Vec3 b, float t) {
    return a + (b - a) * t;
}

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;  // x, y: the lower left corner
    // Expects min to be the lower left corner. Swapped corners give a negative size, with which
    // Contains is false for every point.
    static constexpr Rect Between(Vec2 min, Vec2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }
    constexpr Vec2 Min() const { return {x, y}; }
    constexpr Vec2 Max() const { return {x + width, y + height}; }
    constexpr Vec2 Size() const { return {width, height}; }
    constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    // The left and lower sides belong to the rectangle, the right and upper ones don't. So a point
    // on the border between two adjoining rectangles, such as x = 10 between 0 to 10 and 10 to 20,
    // is in the second alone.
    constexpr bool Contains(Vec2 p) const {
        return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height;
    }
    // Strict comparisons: rectangles that merely touch along a side don't overlap.
    constexpr bool Overlaps(const Rect& o) const {
        return o.x < x + width && x < o.x + o.width && o.y < y + height && y < o.y + o.height;
    }
    friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

// Distances from the four sides of a rectangle.
struct Edges {
    // Mind the order in brace initialisation: {1, 2, 3, 4} sets the bottom to 2 and the top to 4.
    float left = 0, bottom = 0, right = 0, top = 0;
    friend constexpr bool operator==(const Edges&, const Edges&) = default;
};

// The order matters: Column and Row calculate with the values, which run through three rows of
// three from the upper left.
enum class Align : uint8_t {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};
ENUM_NAMES(Align, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft,
    LowerCenter, LowerRight)
// 0 left, 1 center, 2 right
constexpr int Column(Align a) {
    // MiddleRight is 5, and 5 % 3 = 2 is the right column.
    return int(a) % 3;
}
// 0 top, 1 middle, 2 bottom
constexpr int Row(Align a) {
    // MiddleRight is 5, and 5 / 3 = 1 is the middle row.
    return int(a) / 3;
}

struct Color32 {
    uint8_t r = 255, g = 255, b = 255, a = 255;
    friend constexpr bool operator==(const Color32&, const Color32&) = default;
};

// The default is opaque white, which leaves another colour unchanged when the two are multiplied.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr operator Color32() const {
        // Clamps first, since converting a float outside the range of uint8_t is undefined. Adding
        // 0.5 rounds to the nearest step: 0.5 becomes 128, and 1.2 becomes 255.
        auto byte = [](float c) { return uint8_t(std::clamp(c, 0.f, 1.f) * 255 + 0.5f); };
        return {byte(r), byte(g), byte(b), byte(a)};
    }
    friend constexpr bool operator==(const Color&, const Color&) = default;
    friend constexpr Color operator*(Color x, Color y) {
        return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a};
    }
};
constexpr Color Lerp(Color x, Color y, float t) {
    return {Lerp(x.r, y.r, t), Lerp(x.g, y.g, t), Lerp(x.b, y.b, t), Lerp(x.a, y.a, t)};
}

// An affine transform in space: three columns that rotate and scale, and an offset.
struct Matrix {
    // The defaults form the identity, which Inverse returns when it finds no inverse.
    Vec3 right{1, 0, 0}, up{0, 1, 0}, ahead{0, 0, 1}, offset;

    static Matrix Of(Vec3 position, Vec3 degrees, Vec3 scale);  // scales, turns about z, x and y, then moves
    // Leaves out the offset, as a direction has no position.
    constexpr Vec3 TransformDirection(Vec3 v) const { return right * v.x + up * v.y + ahead * v.z; }
    constexpr Vec3 TransformPoint(Vec3 p) const { return TransformDirection(p) + offset; }
    // The right operand is applied first: (a * b).TransformPoint(p) equals
    // a.TransformPoint(b.TransformPoint(p)), apart from rounding. For a node, the outer matrix
    // therefore stands on the left.
    constexpr Matrix operator*(const Matrix& inner) const {
        return {TransformDirection(inner.right), TransformDirection(inner.up),
            TransformDirection(inner.ahead), TransformPoint(inner.offset)};
    }
    Matrix Inverse() const;  // the identity if there is no inverse
    Vec3 RotationDegrees() const;  // the rotation alone
    // Lengths are never negative, so mirroring is lost: a scale of -2 comes back as 2.
    Vec3 Scale() const { return {right.Length(), up.Length(), ahead.Length()}; }
};

}
