/*
 * Keeps a list of bolts and draws each as a jagged ribbon of quads. Update ages the bolts and
 * drops those whose time is up; Draw turns each one left into a broken line and lays two strips
 * along it, a wide coloured one and a thin white one. Shapes are not stored but worked out anew
 * from a bolt's target and age at each drawing.
 */
#include "match3/view/LightningBoltEffect.h"

#include "base/Random.h"
#include "match3/view/TileView.h"

namespace Zelk {

using namespace engine;

DESCRIBE(LightningBoltEffect, BASE(engine::Graphic));

void LightningBoltEffect::Update(float seconds) {
    // Age runs from the start of the reach, so lifetime has to cover reachTime as well as the
    // crackling.
    for (Bolt& bolt : _bolts) bolt.age += seconds;
    std::erase_if(_bolts, [](const Bolt& bolt) { return bolt.age >= bolt.lifetime; });
}

// It bends to the left and the right in turn, and anew many times a second.
static std::vector<Vec2> BrokenLine(const LightningBoltEffect::Bolt& bolt) {
    constexpr float piece = 0.55f, farthest = 0.2f, shapesPerSecond = 20;
    const float reached = bolt.reachTime > 0 ? Clamp01(bolt.age / bolt.reachTime) : 1;
    const Vec2 way = (bolt.to - bolt.from) * reached, aside = Vec2{-way.y, way.x}.Normalized();
    // Three cells make 3 / 0.55 = 5 pieces. The minimum of 2 leaves even a short bolt one bend.
    const int count = std::max(2, static_cast<int>(way.Length() / piece));
    // The seed changes with each twentieth of a second: ages 0.11 and 0.14 both give step 2 and so
    // the same shape. The 9000 keeps the sum above zero for places slightly below it, as a
    // negative float may not be cast to an unsigned integer.
    const float seed = bolt.to.x * 31 + bolt.to.y * 577 + 9000 + std::floor(bolt.age * shapesPerSecond) * 7919;
    base::Random random(static_cast<uint64_t>(seed));
    float side = random.Chance(0.5f) ? 1 : -1;
    std::vector<Vec2> points{bolt.from};
    for (int i = 1; i < count; i++, side = -side) {
        // A shift of at most 0.3 of a piece keeps the points in order along the way.
        const float share = (static_cast<float>(i) + random.Range(-0.3f, 0.3f)) / static_cast<float>(count);
        points.push_back(bolt.from + way * share + aside * (side * random.Range(0.02f, farthest)));
    }
    points.push_back(bolt.from + way);
    return points;
}

void LightningBoltEffect::DrawStrip(Renderer& renderer, std::span<const Vec2> points, float width,
                                    const DrawStyle& style) const {
    const Rect uv = _beam->Uv();
    const Matrix& world = Owner().ToWorld();
    const size_t last = points.size() - 1;
    const auto edge = [&](Vertex& corner, size_t at, float side) {
        // The direction runs from the point before to the point after, so both quads that meet at
        // a point work out the same corners and leave no gap.
        const Vec2 ahead = (points[std::min(at + 1, last)] - points[at > 0 ? at - 1 : 0]).Normalized();
        const float half = at == 0 || at == last ? width / 4 : width / 2;
        corner.position = world.Point({TileView::PlaceOf(points[at] + Vec2{-ahead.y, ahead.x} * (half * side))});
        corner.uv = uv.At({0.5f, 0.5f + side / 2});
    };
    const std::span<Vertex> corners = renderer.DrawQuads(static_cast<int>(last), _beam->texture.get(), style);
    for (size_t i = 0; i < last; i++) {
        edge(corners[i * 4], i, -1);
        edge(corners[i * 4 + 1], i, 1);
        edge(corners[i * 4 + 2], i + 1, 1);
        edge(corners[i * 4 + 3], i + 1, -1);
    }
}

void LightningBoltEffect::Draw(CanvasPass& pass, const DrawStyle& style) {
    if (_bolts.empty()) return;
    if (!_beam) _beam = Asset<Sprite>("fx_beam");
    if (!_beam.IsFound() || !_beam->texture) return;
    constexpr float fading = 0.1f, flaring = 0.15f, core = 0.3f;
    for (const Bolt& bolt : _bolts) {
        if (bolt.from == bolt.to) continue;
        const std::vector<Vec2> points = BrokenLine(bolt);
        // Strongest as it strikes.
        const float width = bolt.width * Lerp(1.5f, 0.8f, InverseLerp(0, flaring, bolt.age - bolt.reachTime));
        DrawStyle light = style;
        // Fades over the last 0.1 seconds: with a lifetime of 0.3, the opacity is halved at age
        // 0.25.
        light.opacity *= Clamp01((bolt.lifetime - bolt.age) / fading);
        light.color = bolt.colour;
        DrawStrip(*pass.renderer, points, width, light);
        light.color = White;
        DrawStrip(*pass.renderer, points, width * core, light);
    }
}

}  // namespace Zelk
