/*
 * Reads and writes colours as text, and builds the rotations and matrices that place things and
 * project them. Color::Parse serves callers in code as well as data, which comes through ValueText
 * at the end, and it also knows the names that AddName has put into a shared map, so these must be
 * added before a text uses them. Rotations take degrees and store the sine and cosine of half the
 * angle. Each matrix is written out column after column, so every four numbers in a list are one
 * column.
 */
#include "engine/Math.h"

#include <fmt/format.h>

#include <array>
#include <map>
#include <string>
#include <utility>

namespace engine {

namespace {

// As 0xrrggbb, matched exactly and in lower case. The count must fit the list: a larger one would
// leave empty names at the end, and an empty text would then be read as black.
constexpr std::array<std::pair<std::string_view, std::uint32_t>, 18> NamedColors{{
    {"white", 0xffffff},
    {"black", 0x000000},
    {"red", 0xff0000},
    {"green", 0x008000},
    {"blue", 0x0000ff},
    {"yellow", 0xffff00},
    {"orange", 0xffa500},
    {"purple", 0x800080},
    {"grey", 0x808080},
    {"gray", 0x808080},
    {"cyan", 0x00ffff},
    {"magenta", 0xff00ff},
    {"lightblue", 0xadd8e6},
    {"brown", 0xa52a2a},
    {"lime", 0x00ff00},
    {"pink", 0xffc0cb},
    {"silver", 0xc0c0c0},
    {"teal", 0x008080},
}};

// Made at the first call, so names can be added even while other static objects are being set up.
// std::less<> lets find take a string_view without building a string.
std::map<std::string, Color, std::less<>>& AddedColors() {
    static std::map<std::string, Color, std::less<>> colors;
    return colors;
}

int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

// fmod keeps the sign, so -90 stays -90 and becomes 270 here, while 450 gives 90.
float Wrap360(float degrees) {
    const float wrapped = std::fmod(degrees, 360.0f);
    return wrapped < 0 ? wrapped + 360.0f : wrapped;
}

}  // namespace

// Built-in names win over added ones, and both win over hex digits; an added name therefore cannot
// change "red".
std::optional<Color> Color::Parse(std::string_view text) {
    for (const auto& [name, rgb] : NamedColors) {
        if (text == name) return Color{float(rgb >> 16) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, 1};
    }
    if (auto added = AddedColors().find(text); added != AddedColors().end()) return added->second;
    if (text.starts_with('#')) text.remove_prefix(1);
    const bool shortForm = text.size() == 3 || text.size() == 4;
    if (!shortForm && text.size() != 6 && text.size() != 8) return std::nullopt;
    // Opacity stays 1 when the text has only three parts.
    float parts[4] = {1, 1, 1, 1};
    const std::size_t step = shortForm ? 1 : 2;
    for (std::size_t i = 0; i * step < text.size(); ++i) {
        // In the short form step is 1 and both reads hit the same digit, which doubles it: the 8
        // in "f80" gives 8 * 16 + 8 = 136, as "88" does.
        const int high = HexDigit(text[i * step]), low = HexDigit(text[i * step + step - 1]);
        if (high < 0 || low < 0) return std::nullopt;
        parts[i] = float(high * 16 + low) / 255.0f;
    }
    return Color{parts[0], parts[1], parts[2], parts[3]};
}

// Adding a name again replaces its colour.
void Color::AddName(std::string name, const Color& color) { AddedColors().insert_or_assign(std::move(name), color); }

// Each channel starts at value and is lowered by up to value * saturation, depending on where the
// hue lies in its six sectors. For hue 0, k is 5, 3 and 1, the clamped amounts are 0, 1 and 1, and
// only red stays full; hue 1/3 gives 1, 5 and 3, which is green.
Color Color::FromHsv(float hue, float saturation, float value, float alpha) {
    const auto part = [&](float shift) {
        const float k = std::fmod(shift + hue * 6, 6.0f);
        return value - value * saturation * Clamp01(std::min(k, 4 - k));
    };
    return {part(5), part(3), part(1), alpha};
}

// The axis may have any length but zero, which would leave no unit quaternion. 90 degrees about y
// gives about (0, 0.707, 0, 0.707).
Quaternion Quaternion::AxisAngle(Vec3 axis, float degrees) {
    const float half = Radians(degrees) / 2;
    const Vec3 v = axis.Normalized() * std::sin(half);
    return {v.x, v.y, v.z, std::cos(half)};
}

Quaternion Quaternion::Euler(Vec3 degrees) {
    // The rightmost factor is applied first, hence z, x, y.
    return AxisAngle({0, 1, 0}, degrees.y) * AxisAngle({1, 0, 0}, degrees.x) * AxisAngle({0, 0, 1}, degrees.z);
}

Vec3 Quaternion::ToEuler() const {
    // The sine of the x angle. Rounding can push it just past 1, where asin would give NaN.
    const float sinX = std::clamp(2 * (w * x - y * z), -1.0f, 1.0f);
    // Straight up or down, y and z turn about the same axis: z is then taken as 0.
    if (std::abs(sinX) > 0.99999f) {
        // Taken within about 0.26 degrees of the pole, where the arguments of the atan2 calls
        // below approach zero. With z as 0, y and w are the sine and cosine of half the y angle
        // times one common factor.
        return {Wrap360(Degrees(std::asin(sinX))), Wrap360(Degrees(2 * std::atan2(y, w))), 0};
    }
    // x comes out of asin within 90 degrees of level, so other angles may return for the same
    // rotation: (100, 0, 0) comes back as (80, 180, 180).
    return {Wrap360(Degrees(std::asin(sinX))),
            Wrap360(Degrees(std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)))),
            Wrap360(Degrees(std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z))))};
}

Quaternion Quaternion::Normalized() const {
    const float length = std::sqrt(x * x + y * y + z * z + w * w);
    // Without a length there is no direction to keep, so the result is the identity instead of a
    // division by zero.
    return length > 0 ? Quaternion{x / length, y / length, z / length, w / length} : Quaternion{};
}

// Translation, rotation and scale already multiplied out: the first three columns are the turned
// axes times their scale, the last is the position. It needs a unit quaternion, or the axes come
// out skewed or stretched.
Matrix Matrix::Transform(Vec3 position, const Quaternion& q, Vec3 scale) {
    const float xx = q.x * q.x, yy = q.y * q.y, zz = q.z * q.z, xy = q.x * q.y, xz = q.x * q.z, yz = q.y * q.z;
    const float wx = q.w * q.x, wy = q.w * q.y, wz = q.w * q.z;
    return {{(1 - 2 * (yy + zz)) * scale.x, 2 * (xy + wz) * scale.x, 2 * (xz - wy) * scale.x, 0,
             2 * (xy - wz) * scale.y, (1 - 2 * (xx + zz)) * scale.y, 2 * (yz + wx) * scale.y, 0,
             2 * (xz + wy) * scale.z, 2 * (yz - wx) * scale.z, (1 - 2 * (xx + yy)) * scale.z, 0, position.x, position.y,
             position.z, 1}};
}

// Maps the box and the depth range to -1..1 on each axis. With x 0 and width 10, the right edge
// gives 0.2 * 10 - 1 = 1. Width, height and depth range must not be zero.
Matrix Matrix::Orthographic(const Rect& seen, float near, float far) {
    return {{2 / seen.width, 0, 0, 0, 0, 2 / seen.height, 0, 0, 0, 0, 2 / (far - near), 0,
             -(2 * seen.x + seen.width) / seen.width, -(2 * seen.y + seen.height) / seen.height,
             -(far + near) / (far - near), 1}};
}

// The lone 1 copies z into w, so that Project divides by the distance. With near 1 and far 3 the
// depth is (2z - 3) / z, which is -1 at near and 1 at far.
Matrix Matrix::Perspective(float fieldOfView, float aspect, float near, float far) {
    const float f = 1 / std::tan(Radians(fieldOfView) / 2);
    return {{f / aspect, 0, 0, 0, 0, f, 0, 0, 0, 0, (far + near) / (far - near), 1, 0, 0,
             -2 * far * near / (far - near), 0}};
}

Matrix Matrix::operator*(const Matrix& b) const {
    Matrix result;
    for (int column = 0; column < 4; ++column) {
        const float* c = b.m + column * 4;
        // Each column of the result is a sum of this matrix's columns, weighted by the four
        // numbers of b's column.
        for (int row = 0; row < 4; ++row) {
            result.m[column * 4 + row] = m[row] * c[0] + m[4 + row] * c[1] + m[8 + row] * c[2] + m[12 + row] * c[3];
        }
    }
    return result;
}

Matrix Matrix::Inverse() const {
    // By the 2×2 minors of the upper and lower halves.
    const float s0 = m[0] * m[5] - m[4] * m[1], s1 = m[0] * m[9] - m[8] * m[1], s2 = m[0] * m[13] - m[12] * m[1];
    const float s3 = m[4] * m[9] - m[8] * m[5], s4 = m[4] * m[13] - m[12] * m[5], s5 = m[8] * m[13] - m[12] * m[9];
    const float c5 = m[10] * m[15] - m[14] * m[11], c4 = m[6] * m[15] - m[14] * m[7];
    const float c3 = m[6] * m[11] - m[10] * m[7], c2 = m[2] * m[15] - m[14] * m[3];
    const float c1 = m[2] * m[11] - m[10] * m[3], c0 = m[2] * m[7] - m[6] * m[3];
    const float determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    // Also catches NaN and overflow, which would otherwise spread into every element.
    if (determinant == 0 || !std::isfinite(determinant)) return {};
    const float d = 1 / determinant;
    // The cofactors, transposed and divided by the determinant. For a uniform scale of 2, c5 is 2
    // and the determinant 8, so the first element is 2 * 2 / 8 = 0.5.
    return {{(m[5] * c5 - m[9] * c4 + m[13] * c3) * d, (-m[1] * c5 + m[9] * c2 - m[13] * c1) * d,
             (m[1] * c4 - m[5] * c2 + m[13] * c0) * d, (-m[1] * c3 + m[5] * c1 - m[9] * c0) * d,
             (-m[4] * c5 + m[8] * c4 - m[12] * c3) * d, (m[0] * c5 - m[8] * c2 + m[12] * c1) * d,
             (-m[0] * c4 + m[4] * c2 - m[12] * c0) * d, (m[0] * c3 - m[4] * c1 + m[8] * c0) * d,
             (m[7] * s5 - m[11] * s4 + m[15] * s3) * d, (-m[3] * s5 + m[11] * s2 - m[15] * s1) * d,
             (m[3] * s4 - m[7] * s2 + m[15] * s0) * d, (-m[3] * s3 + m[7] * s1 - m[11] * s0) * d,
             (-m[6] * s5 + m[10] * s4 - m[14] * s3) * d, (m[2] * s5 - m[10] * s2 + m[14] * s1) * d,
             (-m[2] * s4 + m[6] * s2 - m[14] * s0) * d, (m[2] * s3 - m[6] * s1 + m[10] * s0) * d}};
}

}  // namespace engine

// Color has no such description here, because data holds it as a single text.
DESCRIBE(engine::Vec2, FIELD(x), FIELD(y));
DESCRIBE(engine::Vec3, FIELD(x), FIELD(y), FIELD(z));
DESCRIBE(engine::Vec4, FIELD(x), FIELD(y), FIELD(z), FIELD(w));
DESCRIBE(engine::Rect, FIELD(x), FIELD(y), FIELD(width), FIELD(height));

// On failure the colour keeps the value it had.
bool base::ValueText<engine::Color>::Read(std::string_view text, engine::Color& color) {
    auto parsed = engine::Color::Parse(text);
    if (parsed) color = *parsed;
    return parsed.has_value();
}

std::string base::ValueText<engine::Color>::Write(const engine::Color& color) {
    // Red is in the lowest byte, so the bytes are written from the low end up. Opacity is always
    // included: "red" is written back as "#ff0000ff".
    uint32_t bytes = color.Packed();
    return fmt::format("#{:02x}{:02x}{:02x}{:02x}", bytes & 255, bytes >> 8 & 255, bytes >> 16 & 255, bytes >> 24);
}
