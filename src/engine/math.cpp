/*
 * Composes an affine matrix from position, angles and scale, and takes it apart again.
 * RotationDegrees relies on the order of turns used in Matrix::Of, so the two must be changed
 * together.
 */
#include "engine/math.h"

namespace Engine {

static constexpr float RadiansPerDegree = 3.14159265358979f / 180;

static Vec3 Cross(Vec3 a, Vec3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
static float Dot(Vec3 a, Vec3 b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

Matrix Matrix::Of(Vec3 position, Vec3 degrees, Vec3 scale) {
    Matrix m;
    if (degrees != Vec3()) {
        const float sx = std::sin(degrees.x * RadiansPerDegree);
        const float cx = std::cos(degrees.x * RadiansPerDegree);
        const float sy = std::sin(degrees.y * RadiansPerDegree);
        const float cy = std::cos(degrees.y * RadiansPerDegree);
        const float sz = std::sin(degrees.z * RadiansPerDegree);
        const float cz = std::cos(degrees.z * RadiansPerDegree);
        m.right = {cy * cz + sy * sx * sz, cx * sz, -sy * cz + cy * sx * sz};
        m.up = {-cy * sz + sy * sx * cz, cx * cz, sy * sz + cy * sx * cz};
        m.ahead = {sy * cx, -sx, cy * cx};
    }
    m.right = m.right * scale.x;
    m.up = m.up * scale.y;
    m.ahead = m.ahead * scale.z;
    m.offset = position;
    return m;
}

Matrix Matrix::Inverse() const {
    Vec3 a = Cross(up, ahead);
    Vec3 b = Cross(ahead, right);
    Vec3 c = Cross(right, up);
    float volume = Dot(right, a);
    // The three axes lie almost in one plane, so dividing would give huge or infinite values.
    if (std::abs(volume) < 1e-20f) return {};
    a = a / volume;
    b = b / volume;
    c = c / volume;
    // The divided cross products are the rows of the inverse, so they are spread over its columns.
    Matrix m{{a.x, b.x, c.x}, {a.y, b.y, c.y}, {a.z, b.z, c.z}, {}};
    // Undoing p -> M p + offset means subtracting the offset after it has gone through the
    // inverse, too.
    m.offset = -m.TransformDirection(offset);
    return m;
}

Vec3 Matrix::RotationDegrees() const {
    Vec3 s = Scale();
    if (s.x == 0 || s.y == 0 || s.z == 0) return {};
    const Vec3 r = right / s.x;
    const Vec3 u = up / s.y;
    const Vec3 a = ahead / s.z;
    // Of sets ahead.y to -sin(x). The clamp keeps rounding errors from making asin return NaN.
    const float x = std::asin(std::clamp(-a.y, -1.f, 1.f));
    // Here y and z turn about the same axis, so one angle is enough for both.
    if (std::abs(a.y) > 0.9999f) return {x / RadiansPerDegree, 0, std::atan2(-u.x, r.x) / RadiansPerDegree};
    return {x / RadiansPerDegree, std::atan2(a.x, a.z) / RadiansPerDegree,
        std::atan2(r.y, u.y) / RadiansPerDegree};
}

}
