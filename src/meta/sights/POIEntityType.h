#pragma once

#include "base/Enum.h"

#include <string>

namespace Zelk {

// clang-format off
ENUM(POIEntityType, None = 0, Wonder = 1, People = 2, LandMark = 3, LandScape = 4, Gourmet = 5, Adventure = 6, Pop = 7,
     Silly = 8, Flavor = 9, Decoration = 10, DailyEvent = 11, WeeklyStory = 12);
// clang-format on
ENUM(POIEntityLockState, Locked, Unlockable, Unlocked);

// In any letter case; None for what names no type.
POIEntityType ParsePOIEntityType(std::string_view category);
// Ids of texts. For a type without one they are a complaint that names it.
std::string ToLocalizationKey(POIEntityType type);
std::string ToExplanationLocalizationKey(POIEntityType type);
std::string ToNoImageIconName(POIEntityType type);

}  // namespace Zelk
