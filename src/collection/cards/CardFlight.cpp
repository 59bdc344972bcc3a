/*
 * Moves a card along a bent path, as one tween that sets its position, scale and tilt together.
 */
#include "collection/cards/CardFlight.h"

#include "engine/scene/SceneObject.h"

namespace Zelk {

DESCRIBE(CardFlight, FIELD(seconds), FIELD(bend), FIELD(speed), FIELD(scale), FIELD(tilt));

engine::Tween CardFlight::Fly(engine::SceneObject& card, engine::Vec3 to, float size) const {
    const engine::Vec3 from = card.Position(), way = to - from;
    // A quarter turn left of the way: for way (10, 0) and bend 0.2 this is (0, 2), so the card
    // passes (5, 2) half way.
    const engine::Vec3 aside(-way.y * bend, way.x * bend, 0);
    const auto place = [&card, from, way, aside, size, flight = *this](float time) {
        const float share = flight.speed.AtShare(time), arc = 4 * share * (1 - share);
        const float scale = size * flight.scale.AtShare(time);
        card.SetPosition(from + way * share + aside * arc);
        card.SetLocalScale({scale, scale, 1});
        card.SetLocalAngle(flight.tilt * arc);
    };
    // Linear, because the speed curve already shapes the time.
    return engine::Tween::Value(&card, 0.0f, 1.0f, seconds, place).SetEase(engine::Ease::Linear);
}

}  // namespace Zelk
