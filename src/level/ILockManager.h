#pragma once

#include "base/Enum.h"

#include <string>

namespace Zelk {

ENUM(LockItemType, None = 0, Decoration = 1, Building = 2, Wonder = 4, Landmark = 8, VIP = 16, POI = 32, Booster = 64,
     Expansion = 128, MysteryBox = 256, LevelMarker = 512, Location = 1024, Ads = 2048, DailyTour = 4096, Social = 8192,
     Quests = 16384, Other = 32768, Collection = 65536);

// What the player has not reached yet.
class ILockManager {
public:
    virtual ~ILockManager() = default;
    virtual bool IsLocked(std::string_view uid, LockItemType type) const = 0;
    // The level that must be passed for it; empty if there is none.
    virtual std::string GetLockingLevel(std::string_view uid, LockItemType type) const = 0;
};

}  // namespace Zelk
