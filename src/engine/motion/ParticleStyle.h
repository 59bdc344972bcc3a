#pragma once

#include "base/Enum.h"
#include "engine/assets/Kinds.h"
#include "engine/motion/Curve.h"

#include <array>

namespace engine {

// Somewhere between two numbers: in data [from, to], or [both].
struct Range {
    DESCRIBED;
    float from = 0, to = NAN;

    float At(float share) const { return std::isnan(to) ? from : Lerp(from, to, share); }
    float Largest() const { return std::isnan(to) ? from : std::max(from, to); }
};

// Where particles begin: within the area's ellipse, on its edge, or within the area itself.
ENUM(ParticleShape, Disc, Ring, Box);

// How particles come, fly and go. Lengths are points, times are seconds, angles are degrees from the right upwards.
class ParticleStyle {
public:
    DESCRIBED;

    std::vector<Asset<Sprite>> sprite;  // one of them each

    // --- Coming ---
    int burst = 0;                    // at once
    std::vector<std::string> bursts;  // later ones: "0.2:12"
    float rate = 0;                   // a second
    float duration = 1;               // how long they keep coming
    bool loop = false;
    bool prewarm = false;  // begins as if it had run for a while
    int limit = 1000;      // more than that there never are
    ParticleShape shape = ParticleShape::Disc;
    Vec2 area;  // width and height of the shape

    // --- Flying ---
    Range life{1};
    Range speed;
    Range direction{0, 360};
    bool outwards = false;       // away from the middle of the shape instead
    Vec2 gravity;                // a second, every second
    float drag = 0;              // the share of its speed that it loses in a second, about
    Range sway{0}, swayTime{1};  // swings from side to side, so far and so long
    // Particles stay behind when their object moves; local ones go along.
    bool local = false;

    // --- Looks ---
    Range scale{1}, angle{0}, spin{0};
    Range tumble{0};            // turns in depth a second, as paper does
    bool pointsAhead = false;   // turned to where it flies, and stretched by its speed
    float stretch = 0;          // at 1000 points a second it is longer by so many times its length
    std::vector<Color> colors;  // one of them each
    Curve size{Ease::Linear};   // over its life, times scale
    Gradient color;             // over its life, times its own
    bool additive = false;

    void Prepare(const std::string& name);

    // Over the whole life, in steps fine enough not to be seen.
    static constexpr int Steps = 32;
    std::array<float, Steps + 1> sizes{};
    std::array<Color, Steps + 1> tints{};
    std::vector<std::pair<float, int>> laterBursts;
};

}  // namespace engine

ASSET_KIND(engine::ParticleStyle);
