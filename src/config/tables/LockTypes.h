#pragma once

#include "base/Enum.h"

namespace Zelk {

ENUM(LockItemType, None = 0, Decoration = 1, Building = 2, Wonder = 4, Landmark = 8, VIP = 16, POI = 32, Booster = 64,
     Expansion = 128, MysteryBox = 256, LevelMarker = 512, Location = 1024, Ads = 2048, DailyTour = 4096, Social = 8192,
     Quests = 16384, Other = 32768, Collection = 65536);

// Of several that still lock an item, the first in this order is given as the reason.
ENUM(LockConditionType, Predicate, Match3Level, Location, Building, POI, Placeable);

ENUM(LockReasonTextType, Short, Long, Action);

}  // namespace Zelk
