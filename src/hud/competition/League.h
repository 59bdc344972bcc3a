#pragma once

#include "base/Enum.h"

namespace Zelk {

ENUM(League, Silver, Golden, Fire);

// Of a figure that dresses by the league.
inline const char* ToSkinName(League league) {
    return league == League::Fire ? "Fire" : league == League::Golden ? "Gold" : "Silver";
}

}  // namespace Zelk
