/*
 * Computes easing curves from one In form per family. Eased pins the ends, splits the ease's
 * number into family and direction, and mirrors or halves In for the other two directions. This
 * arithmetic needs Ease to list In, Out and InOut of each family together, in the order of Family.
 */
#include "engine/motion/Ease.h"

#include "engine/Math.h"

namespace engine {

namespace {

enum class Family { Linear, Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Elastic, Back, Bounce };

float Bounce(float t) {
    // Four parabolas, each reaching 1 at its ends.
    constexpr float height = 7.5625f, width = 2.75f;
    if (t < 1 / width) return height * t * t;
    const auto arc = [t](float centre, float top) { return height * (t - centre) * (t - centre) + top; };
    if (t < 2 / width) return arc(1.5f / width, 0.75f);
    if (t < 2.5f / width) return arc(2.25f / width, 0.9375f);
    return arc(2.625f / width, 0.984375f);
}

float In(Family family, float t, float overshoot) {
    switch (family) {
    case Family::Linear:
        return t;
    case Family::Sine:
        return 1 - std::cos(t * Pi / 2);
    case Family::Quad:
        return t * t;
    case Family::Cubic:
        return t * t * t;
    case Family::Quart:
        return t * t * t * t;
    case Family::Quint:
        return t * t * t * t * t;
    case Family::Expo:
        // At t = 0 this would be 2^-10, not 0; Eased answers both ends itself, so they are exact.
        return std::exp2(10 * (t - 1));
    case Family::Circ:
        return 1 - std::sqrt(std::max(0.0f, 1 - t * t));
    case Family::Elastic:
        return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - 0.075f) * 2 * Pi / 0.3f);
    case Family::Back:
        return t * t * ((overshoot + 1) * t - overshoot);
    case Family::Bounce:
        return 1 - Bounce(1 - t);
    }
    return t;
}

}  // namespace

float Eased(Ease ease, float t, float overshoot) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    if (ease == Ease::Default) ease = Ease::OutQuad;
    if (ease < Ease::InSine || ease > Ease::InOutBounce) return t;
    const int place = int(ease) - int(Ease::InSine);
    // OutQuad lies 4 places after InSine: 4 / 3 + 1 = 2 is Quad, the 1 passing over Linear, and 4
    // % 3 = 1 is Out.
    const Family family = Family(place / 3 + 1);
    switch (place % 3) {
    case 0:
        return In(family, t, overshoot);
    case 1:
        return 1 - In(family, 1 - t, overshoot);
    default:
        if (family == Family::Back) overshoot *= 1.525f;  // half the time, the same swing
        // The second half is the first turned about the middle, so both meet at 0.5.
        return t < 0.5f ? In(family, t * 2, overshoot) / 2 : 1 - In(family, 2 - t * 2, overshoot) / 2;
    }
}

}  // namespace engine
