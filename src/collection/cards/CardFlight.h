#pragma once

#include "base/Describe.h"
#include "engine/motion/Tween.h"

namespace Zelk {

// How a card travels, as a view tells it:  "_draw": {"seconds": 0.4, "bend": 0.2, "scale": "0:0.3 1:1"}
struct CardFlight {
    DESCRIBED;
    float seconds = 0.5f;
    float bend = 0;  // of its way to the left, as a share of the distance
    engine::Curve speed = engine::Ease::InOutQuad;
    engine::Curve scale{{{0, 1}, {1, 1}}};  // over its time, from 0 to 1
    float tilt = 0;                         // in degrees, half way

    // Each flight has a way of its own, so any number can fly at once. The scale is multiplied by `size`.
    engine::Tween Fly(engine::SceneObject& card, engine::Vec3 to, float size = 1) const;
};

}  // namespace Zelk
