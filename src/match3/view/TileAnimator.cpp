#include "match3/view/TileAnimator.h"

#include "engine/motion/Ease.h"

#include <cmath>

namespace Zelk {

using engine::Vec2;

void Spring::Step(float seconds, float swingsPerSecond, float damping) {
    const float pull = 2 * engine::Pi * swingsPerSecond;
    speed += ((goal - value) * pull * pull - speed * 2 * damping * pull) * seconds;
    value += speed * seconds;
}

bool Spring::IsAtRest() const { return std::abs(value - goal) < 0.001f && std::abs(speed) < 0.01f; }

void TileAnimator::Fall() {
    _squash.goal = 0.05f;
    _isResting = false;
}

void TileAnimator::Settle(float speed) {
    _squash.goal = 0;
    _squash.speed = -engine::Clamp01(speed / 12) * 4.8f - 0.8f;
    _isResting = false;
}

void TileAnimator::Push(Vec2 speed) {
    _x.speed += speed.x;
    _y.speed += speed.y;
    _isResting = false;
}

void TileAnimator::GlideFrom(Vec2 offset) {
    _glide += offset;
    _isResting = false;
}

void TileAnimator::Swell(float by, float seconds) {
    _swell = by;
    _swellTime = seconds;
    _swellAge = 0;
    _isResting = false;
}

void TileAnimator::Appear() {
    _size.value = -0.9f;
    _size.speed = 6;
    _isResting = false;
}

void TileAnimator::Press(bool isPressed) {
    _size.goal = isPressed ? 0.1f : 0;
    _isResting = false;
}

void TileAnimator::Hint(Vec2 towards) {
    _lean = towards * 0.14f;
    _leanAge = 0;
    _isResting = false;
}

void TileAnimator::Destroy(float seconds, float charge) {
    _destroyTime = seconds;
    _age = -charge;
    _isResting = false;
}

void TileAnimator::Merge(Vec2 way, float seconds) {
    Destroy(seconds);
    _merge = way;
    _isMerging = true;
}

void TileAnimator::Update(float seconds) {
    if (_isResting) return;
    _squash.Step(seconds, 4.6f, 0.36f);
    _x.Step(seconds, 4, 0.4f);
    _y.Step(seconds, 4, 0.4f);
    _size.Step(seconds, 5, 0.45f);
    _glide = _glide * std::exp(-18 * seconds);
    if (_glide.LengthSquared() < 1e-5f) _glide = {};

    float size = 1 + _size.value;
    if (_swellTime > 0) {
        _swellAge += seconds;
        const float share = _swellAge / _swellTime;
        if (share < 1)
            size += _swell * std::sin(share * engine::Pi);
        else
            _swellTime = 0;
    }
    _pose.flash = _pose.angle = 0;
    if (_destroyTime > 0) {
        _age += seconds;
        const float share = engine::Clamp01(_age / _destroyTime);
        if (_isMerging) {
            _pose.flash = 0.6f * share;
            size *= 1 + 0.12f * std::sin(share * engine::Pi);
        } else if (_age < 0) {
            _pose.flash = 0.35f + 0.25f * std::sin(_age * 40);
            _pose.angle = 7 * std::sin(_age * 55);
            size *= 1.06f;
        } else if (share < DestroyTurn) {
            _pose.flash = 0.55f * share / DestroyTurn;
            size *= 1 + 0.16f * engine::Eased(engine::Ease::OutQuad, share / DestroyTurn);
        } else {
            _pose.flash = 0.55f;
            size *= 1.16f * (1 - engine::Eased(engine::Ease::InQuad, (share - DestroyTurn) / (1 - DestroyTurn)));
        }
    }
    Vec2 lean;
    if (_lean != Vec2()) {
        _leanAge += seconds;
        constexpr float once = 0.5f;
        if (_leanAge < 2 * once)
            lean = _lean * std::abs(std::sin(_leanAge / once * engine::Pi));
        else
            _lean = {};
    }
    // What gets lower gets wider, and stays on its ground.
    const float high = 1 + _squash.value, wide = 1 - _squash.value * 0.8f;
    _pose.scale = Vec2{wide, high} * std::max(size, 0.0f);
    _pose.offset = Vec2{_x.value, _y.value + (high - 1) * 0.44f} + _glide + lean;
    if (_isMerging)
        _pose.offset += _merge * engine::Eased(engine::Ease::InBack, engine::Clamp01(_age / _destroyTime), 1);
    _isResting = _squash.IsAtRest() && _x.IsAtRest() && _y.IsAtRest() && _size.IsAtRest() && _glide == Vec2() &&
                 _lean == Vec2() && _swellTime == 0 && _destroyTime == 0;
    if (_isResting) _pose = {{}, Vec2{1, 1} * (1 + _size.goal)};
}

}  // namespace Zelk
