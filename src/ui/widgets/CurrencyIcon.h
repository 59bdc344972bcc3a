#pragma once

#include "engine/assets/Kinds.h"

#include <string_view>

namespace Zelk {

// The picture of something that one can own, by the id that rewards and prices name it by. Empty if there is none.
engine::Asset<engine::Sprite> CurrencyIcon(std::string_view uid);

}  // namespace Zelk
