#pragma once

#include "base/Enum.h"

namespace engine {

// How something gets from 0 to 1. Data stores these by their numbers, so they stay as they are.
ENUM(Ease, Default, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
     InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc,
     InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce);

inline constexpr float DefaultOvershoot = 1.70158f;

// `overshoot`: how far the Back ones swing past their ends. Default is OutQuad.
float Eased(Ease ease, float t, float overshoot = DefaultOvershoot);

}  // namespace engine
