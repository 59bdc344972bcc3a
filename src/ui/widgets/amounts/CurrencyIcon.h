#pragma once

#include "engine/assets/Kinds.h"

#include <string_view>

namespace Zelk {

// The picture of something that one can own, by the id that rewards and prices name it by. Empty if there is none.
engine::Asset<engine::Sprite> CurrencyIcon(std::string_view uid);
// The frames of its moving picture, "icon_UID_animated_0" and so on; else that one picture, or none.
std::vector<engine::Asset<engine::Sprite>> CurrencyIcons(std::string_view uid);

}  // namespace Zelk
