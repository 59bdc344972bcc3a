#pragma once

#include "engine/motion/Curve.h"
#include "engine/motion/Effect.h"

namespace engine {

// How a ribbon looks. Curves run from its object to its end.
struct TrailStyle {
    DESCRIBED;
    float time = 0.4f;                             // how long each piece stays
    float width = 40;                              // in the object's own points
    Curve widths{{{0, 1}, {1, 0}}, Ease::Linear};  // times width
    Gradient color;
    Asset<Sprite> sprite;  // laid along it, its right side ahead; none: plain
    bool additive = false;
    float step = 8;  // a new piece after so many points

    void Prepare(const std::string&) {}
};

// A ribbon behind its object as that moves through the world: {"Trail": {"motion": "trail"}}
class Trail : public Effect {
public:
    DESCRIBED;
    Trail() { behind = true; }

    Asset<TrailStyle> motion;
    float width = 1;  // times the style's

    void Clear() { _points.clear(); }
    bool IsAlive() const { return _points.size() > 1; }

protected:
    void Step(float seconds) override;
    void Draw(Renderer& renderer, DrawStyle style) override;
    void Join() override;

private:
    struct Point {
        Vec3 place;
        float age;
    };
    std::vector<Point> _points;  // the oldest first; the last one is where the object is
    std::vector<std::uint16_t> _indices;
};

}  // namespace engine

ASSET_KIND(engine::TrailStyle);
