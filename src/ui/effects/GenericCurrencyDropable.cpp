/*
 * Throws a coin up, lets it bounce and removes it in the end. StartDrop sets off two things side
 * by side: the motion, computed frame by frame, and a timer that leads to Finish. A tap or a
 * disabling leads there too, and _isDropping lets only the first of them through.
 */
#include "ui/effects/GenericCurrencyDropable.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "engine/motion/Tween.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(GenericCurrencyDropable, BASE(engine::Component), FIELD(_image), FIELD(_imageButton), FIELD(_durationSeconds),
         FIELD(_maxStartYSpeed), FIELD(_maxStartXSpeed), FIELD(_grav), FIELD(_baseGroundOffset),
         FIELD(_maxRandomGroundOffset), FIELD(_bounceRatio), FIELD(_numOfBounces), FIELD(_startFlySoundId),
         FIELD(_endFlySoundId));

void GenericCurrencyDropable::StartDrop(Finished onFinish, float xSpeedMultiplier, bool onlyOneCurrency) {
    auto& random = base::Random::Shared();
    _onFinish = std::move(onFinish);
    _isDropping = true;
    // The sign is shared by all coins, so single ones alternate even when each is a new object.
    const float aside = onlyOneCurrency ? random.Range(0.6f, 1.0f) * sign : xSpeedMultiplier * random.Range(0.8f, 1.2f);
    if (onlyOneCurrency) sign = -sign;
    AudioProxy::PlaySound(_startFlySoundId);
    Start(DropAnimation({_maxStartXSpeed * aside, _maxStartYSpeed * random.Range(0.6f, 1.0f)}));
    engine::Tween::Wait(_durationSeconds).OnComplete(this, &GenericCurrencyDropable::Finish);
}

base::Async<> GenericCurrencyDropable::DropAnimation(engine::Vec2 speed) {
    auto& random = base::Random::Shared();
    engine::Vec2 place = Owner().LocalPosition().Xy();
    const float ground = place.y + _baseGroundOffset + _maxRandomGroundOffset * random.Range(-1.0f, 1.0f);
    for (int bounces = _numOfBounces + random.Range(-1, 2); bounces > 0;) {
        co_await base::NextFrame();
        // Drift and gravity weaken where the coin is slow, so that it hangs at the top of its arc.
        constexpr float slowing = 0.5f;
        // Gravity is negative, so the pace grows with the speed: with -3600 it is 0.5 at rest and
        // about 0.65 at 1100.
        const float seconds = base::Clock::Delta(), pace = 1 - slowing - slowing * std::abs(speed.y) / _grav;
        place += engine::Vec2{speed.x * pace, speed.y} * seconds;
        speed.y += _grav * pace * seconds;
        // Only a falling coin counts as landing. The bounce turns the speed upwards, from -1000 to
        // 400 at a ratio of 0.4, so one landing is not counted twice.
        if (place.y <= ground && speed.y < 0) {
            place.y = ground;
            speed.y *= -_bounceRatio;
            bounces--;
        }
        Owner().SetLocalPosition(place);
    }
}

void GenericCurrencyDropable::Finish() {
    // The flag is cleared before the owner is destroyed, since OnDisable calls this method again.
    if (!std::exchange(_isDropping, false)) return;
    StopAll();
    Owner().Destroy();
    AudioProxy::PlaySound(_endFlySoundId);
    std::exchange(_onFinish, nullptr)(_image ? &_image->Owner() : nullptr);
}

}  // namespace Zelk
