#pragma once

#include "config/tables/Records.h"

#include <optional>
#include <string>
#include <vector>

// What the player brings into a level.
namespace Zelk {

struct BoosterConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Name;
    std::string Thumbnail;
    std::string Description;
    std::string EnumName;  // a BoosterItem
};

struct BoosterOfferConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string BoosterUid;
    std::string Thumbnail;
    int Order = 0;
    std::optional<PBConfig::Price> Price;
    int Amount = 0;
    bool AutoBooster = false;
    int Discount = 0;
};

struct SuperBoostConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    float RainPercent = 0;
    float FillSpeed = 0;
};

// What combining two power-ups adds to the meter of the super boost.
struct SuperBoostProgressConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    float ProgressAmount = 0;     // share of the full meter
    std::string FirstSpeciality;  // a TileSpeciality; either may come first
    std::string SecondSpeciality;
};

// The first row counts, whatever its name.
struct LivesConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    int MaxLives = 0;
    int LifeRefillDurationInSeconds = 0;
    int LifeLifterPackExtraLives = 0;
};

}  // namespace Zelk
