#pragma once

#include "base/Enum.h"

namespace Zelk {

// Which way tiles are laid out for a colour bomb.
ENUM_OF(uint8_t, Pattern, None = 0, BoltVer = 1, BoltHor = 2, Bolt = 3, Ver = BoltVer, Hor = BoltHor)
FLAGS(Pattern)

namespace PatternExtensions {

constexpr bool IsVer(Pattern pattern) { return HasAny(pattern, Pattern::Ver); }

}  // namespace PatternExtensions

}  // namespace Zelk
