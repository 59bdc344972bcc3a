#pragma once

#include "base/Describe.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <optional>
#include <string_view>

// Small value types for places, colours and transforms. X points right, y up, z away from the viewer (left-handed);
// angles are in degrees unless a name says otherwise.
namespace engine {

inline constexpr float Pi = 3.14159265358979f;

constexpr float Radians(float degrees) { return degrees * (Pi / 180.0f); }
constexpr float Degrees(float radians) { return radians * (180.0f / Pi); }

constexpr float Clamp01(float value) { return value < 0 ? 0.0f : value > 1 ? 1.0f : value; }

// Not clamped: t beyond 0..1 goes on past the ends.
template <class T>
constexpr T Lerp(const T& from, const T& to, float t) {
    return from + (to - from) * t;
}

// Where a value lies between two others, 0..1; 0 when they are equal.
constexpr float InverseLerp(float from, float to, float value) {
    return from == to ? 0.0f : Clamp01((value - from) / (to - from));
}

// The way from one angle to another by the shorter side, in -180..180.
inline float DeltaAngle(float from, float to) { return std::remainder(to - from, 360.0f); }

struct Vec2 {
    DESCRIBED;
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 v) const { return {x + v.x, y + v.y}; }
    constexpr Vec2 operator-(Vec2 v) const { return {x - v.x, y - v.y}; }
    constexpr Vec2 operator*(Vec2 v) const { return {x * v.x, y * v.y}; }
    constexpr Vec2 operator/(Vec2 v) const { return {x / v.x, y / v.y}; }
    constexpr Vec2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vec2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2& operator+=(Vec2 v) { return *this = *this + v; }
    constexpr Vec2& operator-=(Vec2 v) { return *this = *this - v; }
    constexpr Vec2& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vec2&) const = default;

    constexpr float Dot(Vec2 v) const { return x * v.x + y * v.y; }
    constexpr float LengthSquared() const { return Dot(*this); }
    float Length() const { return std::sqrt(LengthSquared()); }
    // Zero stays zero.
    Vec2 Normalized() const { return LengthSquared() > 0 ? *this / Length() : Vec2{}; }
    // Turned counter-clockwise.
    Vec2 Rotated(float degrees) const {
        const float c = std::cos(Radians(degrees)), s = std::sin(Radians(degrees));
        return {x * c - y * s, x * s + y * c};
    }
};

struct Vec3 {
    DESCRIBED;
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}

    constexpr Vec2 Xy() const { return {x, y}; }
    constexpr Vec3 operator+(Vec3 v) const { return {x + v.x, y + v.y, z + v.z}; }
    constexpr Vec3 operator-(Vec3 v) const { return {x - v.x, y - v.y, z - v.z}; }
    constexpr Vec3 operator*(Vec3 v) const { return {x * v.x, y * v.y, z * v.z}; }
    constexpr Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vec3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3& operator+=(Vec3 v) { return *this = *this + v; }
    constexpr Vec3& operator-=(Vec3 v) { return *this = *this - v; }
    constexpr Vec3& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vec3&) const = default;

    constexpr float Dot(Vec3 v) const { return x * v.x + y * v.y + z * v.z; }
    constexpr Vec3 Cross(Vec3 v) const { return {y * v.z - z * v.y, z * v.x - x * v.z, x * v.y - y * v.x}; }
    constexpr float LengthSquared() const { return Dot(*this); }
    float Length() const { return std::sqrt(LengthSquared()); }
    // Zero stays zero.
    Vec3 Normalized() const { return LengthSquared() > 0 ? *this / Length() : Vec3{}; }
};

struct Vec4 {
    DESCRIBED;
    float x = 0, y = 0, z = 0, w = 0;

    constexpr Vec4 operator+(Vec4 v) const { return {x + v.x, y + v.y, z + v.z, w + v.w}; }
    constexpr Vec4 operator-(Vec4 v) const { return {x - v.x, y - v.y, z - v.z, w - v.w}; }
    constexpr Vec4 operator*(float s) const { return {x * s, y * s, z * s, w * s}; }
    constexpr bool operator==(const Vec4&) const = default;
};

// A rectangle by its lower left corner and its size.
struct Rect {
    DESCRIBED;
    float x = 0, y = 0, width = 0, height = 0;

    static constexpr Rect FromCorners(Vec2 min, Vec2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }
    static constexpr Rect Centred(Vec2 centre, Vec2 size) {
        return {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y};
    }

    constexpr Vec2 Min() const { return {x, y}; }
    constexpr Vec2 Max() const { return {x + width, y + height}; }
    constexpr Vec2 Size() const { return {width, height}; }
    constexpr Vec2 Centre() const { return {x + width / 2, y + height / 2}; }
    constexpr bool Empty() const { return width <= 0 || height <= 0; }
    constexpr bool operator==(const Rect&) const = default;

    // The point at a fraction of width and height: (0, 0) is the lower left corner, (1, 1) the upper right one.
    constexpr Vec2 At(Vec2 fraction) const { return {x + width * fraction.x, y + height * fraction.y}; }
    // The lower and left edges belong to the rectangle, the upper and right ones do not.
    constexpr bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
    // Rectangles that only touch do not overlap.
    constexpr bool Overlaps(const Rect& r) const {
        return x < r.x + r.width && r.x < x + width && y < r.y + r.height && r.y < y + height;
    }
    // The common part, with no size when there is none.
    constexpr Rect Intersection(const Rect& r) const {
        const Vec2 min{std::max(x, r.x), std::max(y, r.y)};
        const Vec2 max{std::min(x + width, r.x + r.width), std::min(y + height, r.y + r.height)};
        return {min.x, min.y, std::max(0.0f, max.x - min.x), std::max(0.0f, max.y - min.y)};
    }
    constexpr Rect Union(const Rect& r) const {
        return FromCorners({std::min(x, r.x), std::min(y, r.y)},
                           {std::max(x + width, r.x + r.width), std::max(y + height, r.y + r.height)});
    }
    constexpr Rect Expanded(float by) const { return {x - by, y - by, width + by * 2, height + by * 2}; }
};

// Red, green, blue and opacity, 0..1 each, not premultiplied.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    // "#rgb", "#rgba", "#rrggbb", "#rrggbbaa" (the hash may be missing) or a common name such as "red"; nothing when
    // it is none of these.
    static std::optional<Color> Parse(std::string_view text);
    // Another name that Parse knows from now on: those of the game's palette.
    static void AddName(std::string name, const Color& color);

    // Hue, saturation and value, 0..1 each.
    static Color FromHsv(float hue, float saturation, float value, float alpha = 1);

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr Color operator+(const Color& c) const { return {r + c.r, g + c.g, b + c.b, a + c.a}; }
    constexpr Color operator-(const Color& c) const { return {r - c.r, g - c.g, b - c.b, a - c.a}; }
    constexpr Color operator*(const Color& c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
    constexpr Color operator*(float s) const { return {r * s, g * s, b * s, a * s}; }
    constexpr bool operator==(const Color&) const = default;

    // Bytes r, g, b, a in memory on little-endian machines, as vertices hold them.
    constexpr std::uint32_t Packed() const {
        const auto byte = [](float v) { return std::uint32_t(Clamp01(v) * 255.0f + 0.5f); };
        return byte(r) | byte(g) << 8 | byte(b) << 16 | byte(a) << 24;
    }
    static constexpr Color Unpacked(std::uint32_t c) {
        const auto part = [c](int shift) { return float(c >> shift & 255) / 255.0f; };
        return {part(0), part(8), part(16), part(24)};
    }
};

inline constexpr Color White{1, 1, 1, 1};
inline constexpr Color Black{0, 0, 0, 1};
inline constexpr Color Transparent{0, 0, 0, 0};

// A rotation.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    // Turns about z first, then x, then y.
    static Quaternion Euler(Vec3 degrees);
    static Quaternion AxisAngle(Vec3 axis, float degrees);

    // The angles that Euler() takes, each in 0..360.
    Vec3 ToEuler() const;
    constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
    Quaternion Normalized() const;

    // The rotation that applies `q` first and then this one.
    constexpr Quaternion operator*(const Quaternion& q) const {
        return {w * q.x + x * q.w + y * q.z - z * q.y, w * q.y + y * q.w + z * q.x - x * q.z,
                w * q.z + z * q.w + x * q.y - y * q.x, w * q.w - x * q.x - y * q.y - z * q.z};
    }
    constexpr Vec3 operator*(Vec3 v) const {
        const Vec3 axis{x, y, z}, t = axis.Cross(v) * 2;
        return v + t * w + axis.Cross(t);
    }
    constexpr bool operator==(const Quaternion&) const = default;
};

// A 4×4 matrix for column vectors: `a * b` applies b first. `m` holds column after column.
struct Matrix {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static constexpr Matrix Translation(Vec3 t) { return {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, t.x, t.y, t.z, 1}}; }
    static constexpr Matrix Scaling(Vec3 s) { return {{s.x, 0, 0, 0, 0, s.y, 0, 0, 0, 0, s.z, 0, 0, 0, 0, 1}}; }
    // Scales first, then rotates, then moves.
    static Matrix Transform(Vec3 position, const Quaternion& rotation, Vec3 scale);

    // Shows the box to the whole target; what lies between `near` and `far` along z is seen.
    static Matrix Orthographic(const Rect& seen, float near = -1000, float far = 1000);
    // `fieldOfView` is the vertical angle, `aspect` width by height.
    static Matrix Perspective(float fieldOfView, float aspect, float near, float far);

    Matrix operator*(const Matrix& b) const;
    constexpr bool operator==(const Matrix&) const = default;

    // For matrices without perspective.
    constexpr Vec3 Point(Vec3 p) const {
        return {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
                m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
    }
    // Moved by rotation and scale only.
    constexpr Vec3 Direction(Vec3 d) const {
        return {m[0] * d.x + m[4] * d.y + m[8] * d.z, m[1] * d.x + m[5] * d.y + m[9] * d.z,
                m[2] * d.x + m[6] * d.y + m[10] * d.z};
    }
    constexpr Vec4 operator*(const Vec4& v) const {
        return {m[0] * v.x + m[4] * v.y + m[8] * v.z + m[12] * v.w, m[1] * v.x + m[5] * v.y + m[9] * v.z + m[13] * v.w,
                m[2] * v.x + m[6] * v.y + m[10] * v.z + m[14] * v.w,
                m[3] * v.x + m[7] * v.y + m[11] * v.z + m[15] * v.w};
    }
    // Divides by w, for perspective.
    constexpr Vec3 Project(Vec3 p) const {
        const Vec4 v = *this * Vec4{p.x, p.y, p.z, 1};
        return v.w != 0 ? Vec3{v.x, v.y, v.z} / v.w : Vec3{v.x, v.y, v.z};
    }
    constexpr Vec3 Position() const { return {m[12], m[13], m[14]}; }

    // A matrix that cannot be inverted (something scaled to nothing) gives the identity.
    Matrix Inverse() const;
};

}  // namespace engine

// In data a colour is a text: "#ff8800".
template <>
struct base::ValueText<engine::Color> {
    static bool Read(std::string_view text, engine::Color& color);
    static std::string Write(const engine::Color& color);
};
