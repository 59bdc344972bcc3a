// Pictures that are cut, repeated or stretched in parts.

#include "engine/draw/RendererState.h"

#include <array>

namespace engine {

namespace {

// One direction of a nine-slice: four lines across the picture, and where they end up.
struct Slices {
    float target[4], uv[4];
};

// Works along one axis in the picture's points. A picture of 100 with edges of 20, stretched to
// 300 at scale 1, gets its lines at 0, 20, 280 and 300.
Slices Slice(float size, float low, float high, float trimFrom, float trimSize, float from, float length, float uvFrom,
             float uvSize, float scale) {
    const float source[4] = {0, low, size - high, size};
    // Edges that do not fit shrink together. They also close over a sliver of a middle: squeezed that much it would be
    // drawn from a coarse level of the texture, and smear.
    const float edges = (low + high) * scale, middle = length - edges;
    // With edges of 20 and 20 in a picture of 100 and a length of 44, the middle would be 4: less
    // than 40 / 8 and than half of its own 60. So the scale becomes 1.1 and the edges meet at 22.
    // The second test keeps a middle that is narrow in the picture itself. A negative middle,
    // where the edges overlap, passes both tests.
    const bool sliver = middle < edges / 8 && middle < (size - low - high) * scale / 2;
    if (edges > 0 && sliver) scale *= length / edges;
    const float target[4] = {0, low * scale, length - high * scale, length};
    Slices result;
    for (int i = 0; i < 4; ++i) {
        // Clear edges were cut off the picture, so the lines move in to what is left.
        const float line = std::clamp(source[i], trimFrom, trimFrom + trimSize);
        // Finds the part that holds the line, to move it in proportion. If 5 points were trimmed
        // from an edge of 20, the outer line is a quarter into it and lands at a quarter of the
        // edge's new width.
        int part = 0;
        while (part < 2 && line > source[part + 1]) ++part;
        const float span = source[part + 1] - source[part];
        const float t = span > 0 ? (line - source[part]) / span : 0;
        result.target[i] = from + Lerp(target[part], target[part + 1], t);
        result.uv[i] = uvFrom + (trimSize > 0 ? (line - trimFrom) / trimSize : 0) * uvSize;
    }
    return result;
}

// Corners go in the order that the quad indices expect, clockwise from the lower left. Only
// position and uv are written; AddQuad() has filled in the rest.
void PlaceQuad(Vertex* v, const Matrix& toWorld, const Rect& where, const Rect& uv) {
    constexpr Vec2 corners[4] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (int i = 0; i < 4; ++i) {
        v[i].position = toWorld.Point(where.At(corners[i]));
        v[i].uv = uv.At(corners[i]);
    }
}

// A sweep about a point of the unit square.
struct Sweep {
    Vec2 centre;
    float start, span;  // degrees; a negative span turns clockwise
};

Sweep SweepOf(const Fill& fill) {
    // Wraps any number into 0..3, negative ones too: -1 becomes 3.
    const int origin = ((fill.origin % 4) + 4) % 4;
    constexpr Vec2 sides[4] = {{0.5f, 0}, {0, 0.5f}, {0.5f, 1}, {1, 0.5f}};
    constexpr Vec2 corners[4] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    Sweep sweep;
    if (fill.method == Fill::Method::Radial360) {
        sweep = {{0.5f, 0.5f}, -90.0f + 90.0f * float(origin), -360};
    } else if (fill.method == Fill::Method::Radial180) {
        // From the bottom (origin 0) it starts at 180, pointing left, and turns over the top to
        // the right. Each further origin turns this by a quarter clockwise.
        sweep = {sides[origin], 180.0f - 90.0f * float(origin), -180};
    } else {
        sweep = {corners[origin], 90.0f - 90.0f * float(origin), -90};
    }
    if (!fill.clockwise) {
        // The other way round begins at the other end: 90 down to 0 becomes 0 up to 90. A full
        // circle ends where it starts, so its start stays.
        if (fill.method != Fill::Method::Radial360) sweep.start += sweep.span;
        sweep.span = -sweep.span;
    }
    return sweep;
}

// Where a ray from inside the unit square or its edge leaves it.
Vec2 Edge(Vec2 from, float degrees) {
    const Vec2 d{std::cos(Radians(degrees)), std::sin(Radians(degrees))};
    // Longer than any way through the unit square, so the first side that is hit replaces it.
    float t = 4;
    // The small limits matter for upright and level rays. The cosine of 90 degrees does not come
    // out as exactly 0, and from a centre at x = 0 the ray would seem to leave at once.
    if (d.x > 1e-5f) t = std::min(t, (1 - from.x) / d.x);
    if (d.x < -1e-5f) t = std::min(t, -from.x / d.x);
    if (d.y > 1e-5f) t = std::min(t, (1 - from.y) / d.y);
    if (d.y < -1e-5f) t = std::min(t, -from.y / d.y);
    return from + d * t;
}

// The outline of the sweep's first part, after its centre: two ends and the square's corners between them.
int Outline(const Sweep& sweep, float amount, std::array<Vec2, 6>& points) {
    const float span = sweep.span * amount, side = span < 0 ? -1.0f : 1.0f;
    float turns[4];
    int count = 0;
    for (const Vec2 corner : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 1}, Vec2{1, 0}}) {
        // A quarter sweep has its centre in a corner, which has no direction from itself.
        if (corner == sweep.centre) continue;
        const Vec2 d = corner - sweep.centre;
        // Degrees from the start in the direction of the sweep, 0..360; the 720 keeps fmod's input
        // positive. Corners that fall onto one of the ends are left out below, as the ends are
        // added anyway.
        const float turn = std::fmod((Degrees(std::atan2(d.y, d.x)) - sweep.start) * side + 720, 360.0f);
        if (turn < 0.01f || turn > span * side - 0.01f) continue;
        // Sorts the corner in by its turn. Points sit one place further than turns, because the
        // first is the sweep's start.
        int place = count++;
        for (; place > 0 && turns[place - 1] > turn; --place) {
            turns[place] = turns[place - 1];
            points[std::size_t(place) + 1] = points[std::size_t(place)];
        }
        turns[place] = turn;
        points[std::size_t(place) + 1] = corner;
    }
    points[0] = Edge(sweep.centre, sweep.start);
    points[std::size_t(count) + 1] = Edge(sweep.centre, sweep.start + span);
    return count + 2;
}

}  // namespace

void Renderer::DrawSliced(const Sprite& sprite, const Rect& where, const Matrix& toWorld, const DrawStyle& style,
                          float borderScale, bool fillCentre) {
    if (!sprite.border.Any() || !sprite.texture) return Draw(sprite, where, toWorld, style);
    const Rect uv = sprite.Uv();
    const Sprite::Border& b = sprite.border;
    const Slices x = Slice(sprite.size.x, b.left, b.right, sprite.trim.x, sprite.trim.width, where.x, where.width, uv.x,
                           uv.width, borderScale);
    const Slices y = Slice(sprite.size.y, b.bottom, b.top, sprite.trim.y, sprite.trim.height, where.y, where.height,
                           uv.y, uv.height, borderScale);
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            if (row == 1 && column == 1 && !fillCentre) continue;
            const Rect part =
                Rect::FromCorners({x.target[column], y.target[row]}, {x.target[column + 1], y.target[row + 1]});
            // Closed middles and edges that were trimmed away have no size.
            if (part.Empty()) continue;
            // Every part passes the whole picture's `uv`, so that looks see one place across all
            // nine.
            PlaceQuad(_state->AddQuad(sprite.texture.get(), style, uv), toWorld, part,
                      Rect::FromCorners({x.uv[column], y.uv[row]}, {x.uv[column + 1], y.uv[row + 1]}));
        }
    }
}

void Renderer::DrawTiled(const Sprite& sprite, const Rect& where, const Matrix& toWorld, const DrawStyle& style,
                         float tileScale) {
    constexpr float MostTiles = 10000;
    const Vec2 tile = sprite.size * tileScale;
    // A tile without size would never get the loops below to their end, and the order of the tests
    // keeps it out of the division. Tiles of 4 x 4 on 1000 x 1000 would be 62500, so the sprite is
    // stretched instead.
    const bool isTooFine = tile.x <= 0 || tile.y <= 0 || where.width / tile.x * (where.height / tile.y) > MostTiles;
    if (isTooFine || !sprite.texture) {
        return Draw(sprite, where, toWorld, style);
    }
    const Rect uv = sprite.Uv();
    const Rect picture{sprite.trim.x * tileScale, sprite.trim.y * tileScale, sprite.trim.width * tileScale,
                       sprite.trim.height * tileScale};
    for (float y = 0; y < where.height; y += tile.y) {
        for (float x = 0; x < where.width; x += tile.x) {
            const Rect whole{where.x + x + picture.x, where.y + y + picture.y, picture.width, picture.height};
            // Trimming only moves a tile's picture up and right, so cuts happen at the far edges
            // alone. The lower left uv therefore stays and the size shrinks in proportion: 5 of 20
            // points show a quarter of the width.
            const Rect part = whole.Intersection(where);
            if (part.Empty()) continue;
            PlaceQuad(_state->AddQuad(sprite.texture.get(), style, uv), toWorld, part,
                      {uv.x, uv.y, uv.width * part.width / whole.width, uv.height * part.height / whole.height});
        }
    }
}

void Renderer::DrawFilled(const Sprite& sprite, const Rect& where, const Fill& fill, const Matrix& toWorld,
                          const DrawStyle& style) {
    const float amount = Clamp01(fill.amount);
    if (amount == 0) return;
    // A full picture needs no cutting, and the sweeps below can count on an amount between 0 and
    // 1.
    if (amount == 1 || !sprite.texture) return Draw(sprite, where, toWorld, style);
    const Rect uv = sprite.Uv();
    const Vec2 scale = where.Size() / sprite.size;
    // Where the trimmed picture lies in `where`. The amount counts along this part, not along the
    // clear edges.
    const Rect shown{where.x + sprite.trim.x * scale.x, where.y + sprite.trim.y * scale.y, sprite.trim.width * scale.x,
                     sprite.trim.height * scale.y};
    if (fill.method == Fill::Method::Horizontal || fill.method == Fill::Method::Vertical) {
        Rect part{0, 0, 1, 1};
        float& length = fill.method == Fill::Method::Horizontal ? part.width : part.height;
        float& start = fill.method == Fill::Method::Horizontal ? part.x : part.y;
        length = amount;
        // An amount of 0.25 then shows 0.75..1. Position and uv are cut alike, so the picture is
        // not squeezed.
        if (fill.origin == 1) start = 1 - amount;
        PlaceQuad(_state->AddQuad(sprite.texture.get(), style, uv), toWorld,
                  Rect::FromCorners(shown.At(part.Min()), shown.At(part.Max())),
                  Rect::FromCorners(uv.At(part.Min()), uv.At(part.Max())));
        return;
    }
    const Sweep sweep = SweepOf(fill);
    std::array<Vec2, 6> points;
    const int count = Outline(sweep, amount, points);
    // Triangles around the centre, corner 0. An outline of `count` points needs `count - 1` of
    // them, at most five.
    constexpr std::uint16_t fan[] = {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6};
    const auto corners =
        DrawMesh(count + 1, std::span(fan).first(std::size_t(count - 1) * 3), sprite.texture.get(), style);
    for (int i = 0; i <= count; ++i) {
        const Vec2 at = i == 0 ? sweep.centre : points[std::size_t(i) - 1];
        corners[std::size_t(i)].position = toWorld.Point(shown.At(at));
        corners[std::size_t(i)].uv = uv.At(at);
    }
}

}  // namespace engine
