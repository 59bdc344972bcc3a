#pragma once

#include <algorithm>
#include <array>
#include <string_view>

namespace Zelk {

// The pictures that a player can choose from; a new player gets one by chance.
inline constexpr std::array<std::string_view, 12> DefaultAvatars{
    "avatar_ruvedu", "avatar_captain", "avatar_coach", "avatar_vizo",   "avatar_elie",  "avatar_fauna",
    "avatar_haute",  "avatar_henry",   "avatar_lils",  "avatar_pepper", "avatar_pepsi", "avatar_toad"};

inline bool IsDefaultAvatar(std::string_view avatar) { return std::ranges::count(DefaultAvatars, avatar) > 0; }

}  // namespace Zelk
