/*
 * Draws a ribbon through the places where an object has been. Step ages the points, drops old ones
 * and lets the last point travel with the object until it is far enough for a new one. Draw then
 * makes two corners of each point and joins neighbours with two triangles. Both rely on the points
 * running from the oldest to the object.
 */
#include "engine/motion/Trail.h"

#include "engine/motion/MotionKind.h"

namespace engine {

DESCRIBE(TrailStyle, FIELD(time), FIELD(width), FIELD(widths), FIELD(color), FIELD(sprite), FIELD(additive),
         FIELD(step));
DESCRIBE(Trail, BASE(Effect), FIELD(motion), FIELD(width), METHOD(Clear));

// Makes at most 400 corners, which 16-bit indices can number.
constexpr size_t MostPoints = 200;

void Trail::Join() {
    Effect::Join();
    CheckMotion(motion, Owner().Path());
    // Otherwise the ribbon could start from points of an earlier stay.
    Clear();
}

void Trail::Step(float seconds) {
    const TrailStyle* style = motion.Get();
    if (!style) return Clear();
    const Vec3 place = Owner().Position();
    for (auto& point : _points) point.age += seconds;
    const auto isOld = [style](const Point& point) { return point.age >= style->time; };
    // One that is too old still holds the end, which shortens smoothly towards the next.
    size_t old = 0;
    while (old + 1 < _points.size() && isOld(_points[old + 1])) old++;
    // With a time of 0.4, ages 0.6, 0.5, 0.3 and 0 lose only the first; 0.5 stays as the end.
    _points.erase(_points.begin(), _points.begin() + ptrdiff_t(old));
    if (_points.size() == MostPoints) _points.erase(_points.begin());

    const float far = style->step * Owner().WorldScale().y;
    // Measures from the last but one, since the last moves along. With a step of 8 at scale 1, an
    // object 5 away only shifts the last point; at 9 that point stays behind and a new one begins.
    const bool isNew = _points.size() < 2 || (_points[_points.size() - 2].place - place).LengthSquared() > far * far;
    if (isNew) _points.push_back({});
    _points.back() = {place, 0};
    // Two points on one place make no ribbon; with one left, IsAlive is false while the object
    // rests.
    if (_points.size() == 2 && _points.front().place == place) _points.pop_back();
}

void Trail::Draw(Renderer& renderer, DrawStyle style) {
    const int count = int(_points.size());
    if (count < 2 || !motion.Get()) return;
    const TrailStyle& look = *motion;
    style.blend = look.additive ? Blend::Additive : Blend::Normal;
    const Sprite* picture = look.sprite.Get();
    if (picture && !picture->texture) return;  // it is on its way
    const Rect uv = picture ? picture->Uv() : Rect();

    _indices.clear();
    for (int i = 0; i + 1 < count; i++) {
        const auto at = std::uint16_t(i * 2);
        // Corners 2i and 2i + 1 are the two edges at point i. For i = 1 the triangles are 2, 3, 5
        // and 2, 5, 4.
        for (int corner : {0, 1, 3, 0, 3, 2}) _indices.push_back(std::uint16_t(at + corner));
    }
    auto corners = renderer.DrawMesh(count * 2, _indices, picture ? picture->texture.get() : nullptr, style);
    const float half = look.width * width * Owner().WorldScale().y / 2;
    for (int i = 0; i < count; i++) {
        // A copy, as the end is shifted for drawing only.
        Point point = _points[size_t(i)];
        const Point &before = _points[size_t(std::max(i - 1, 0))], &after = _points[size_t(std::min(i + 1, count - 1))];
        // The end lies where the ribbon is just too old.
        if (i == 0 && point.age > look.time) {
            // With a time of 0.4 and ages 0.6 and 0.3 the end lies a third of the way from the
            // younger point to the older. Step leaves the second point younger than the time, so
            // the divisor is above 0.
            point.place = Lerp(after.place, point.place, Clamp01((look.time - after.age) / (point.age - after.age)));
            point.age = look.time;
        }
        const float share = Clamp01(point.age / look.time);
        const Vec2 ahead = (after.place - before.place).Xy().Normalized();
        const Vec3 side = Vec2{-ahead.y, ahead.x} * (half * look.widths.At(share));
        const std::uint32_t packed = (look.color.At(share) * color).Packed();
        for (int edge = 0; edge < 2; edge++) {
            Vertex& corner = corners[size_t(i * 2 + edge)];
            corner.position = edge ? point.place + side : point.place - side;
            // Share is 0 at the object, so the picture's right side lies there.
            corner.uv = uv.At({1 - share, float(edge)});
            corner.color = packed;
        }
    }
}

}  // namespace engine

DEFINE_ASSET_KIND(engine::TrailStyle, engine::MotionKind<engine::TrailStyle>({"width", "widths"}))
