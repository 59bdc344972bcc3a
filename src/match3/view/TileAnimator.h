#pragma once

#include "engine/Math.h"

namespace Zelk {

// A value on a spring: it swings about its goal and comes to rest there.
struct Spring {
    float value = 0, speed = 0, goal = 0;
    void Step(float seconds, float swingsPerSecond, float damping);
    bool IsAtRest() const;
};

// How one tile moves about the place that it has on the board: it gives way, swings, swells and goes. Lengths are
// cells.
class TileAnimator {
public:
    static constexpr float DestroyTurn = 0.32f;  // the share of its destruction at which a tile is largest

    // What it comes to now.
    struct Pose {
        engine::Vec2 offset, scale{1, 1};
        float angle = 0;  // degrees
        float flash = 0;  // how much light is added
        bool operator==(const Pose&) const = default;
    };

    void Fall();
    void Settle(float speed);                       // squashed by its landing, and back
    void Push(engine::Vec2 speed);                  // a shove by something near
    void GlideFrom(engine::Vec2 offset);            // it stands elsewhere already, and hurries there
    void Swell(float by, float seconds);            // for a moment
    void Appear();                                  // out of nothing
    void Press(bool isPressed);                     // under the finger
    void Hint(engine::Vec2 towards);                // leans there, twice
    void Destroy(float seconds, float charge = 0);  // trembles with light for a while, swells a little and is gone
    void Merge(engine::Vec2 way, float seconds);    // goes there and is gone

    void Update(float seconds);
    const Pose& Now() const { return _pose; }
    bool IsDestroying() const { return _destroyTime > 0; }
    bool IsGone() const { return _destroyTime > 0 && _age >= _destroyTime; }

private:
    Spring _squash, _x, _y, _size;
    engine::Vec2 _glide, _lean, _merge;
    float _leanAge = 0;
    float _swell = 0, _swellTime = 0, _swellAge = 0;
    float _destroyTime = 0, _age = 0;
    bool _isMerging = false, _isResting = true;
    Pose _pose;
};

}  // namespace Zelk
