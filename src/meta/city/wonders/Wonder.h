#pragma once

#include "base/OrderedMap.h"

#include <memory>
#include <string>

namespace Zelk {

struct MapPlaceableConfig;

// A landmark of a city as it is at this moment. It is a copy: keep the uid, and ask the WondersManager again.
struct Wonder {
    std::shared_ptr<const MapPlaceableConfig> Config;
    std::string Uid, LocationUid, POIEntityUid;
    std::string LevelUid;        // passing it makes the wonder restorable
    std::string UnlockLevelUid;  // passing it lets the wonder collect stars
    base::OrderedMap<std::string, int> Reward;
    std::string FallbackName, FallbackIcon;  // for one that is no sight

    int SortOrder = 0, TargetStars = 0;  // both are its level's number
    int StarsPrice = 0;                  // the levels since the wonder before it
    bool IsFake = false;                 // it has no price and no reward, and only follows its level

    bool UnlockLevelReached = false, TargetLevelReached = false, Restored = false;
    bool JustRevealed = false;  // restored, and the passport has not shown that yet

    bool IsDue() const { return !IsFake && !Restored; }
    bool CanCollectStars() const { return UnlockLevelReached && !TargetLevelReached && !Restored; }
    bool CanBeRestored() const { return TargetLevelReached && !Restored; }
};

}  // namespace Zelk
