#pragma once

#include "base/Enum.h"

namespace Zelk {

// The Category of a quest. WL: a location's chain of wonders. WC: a location's achievements. LP: those of no place.
ENUM(QuestCategory, WL = 2, WC = 4, LP = 8);

ENUM(ObjectiveConfigCategory, Building, Upgrade, Expansion, Blueprint, Level, Vip, Special);

}  // namespace Zelk
