#pragma once

#include "base/Describe.h"

#include <optional>
#include <string>
#include <vector>

// What several rows hold.
namespace Zelk::PBConfig {

// A row travels inside this base, whose field number names its table.
struct Row {
    DESCRIBED;

protected:
    Row() = default;
};

struct Point {
    DESCRIBED;
    float X = 0;
    float Y = 0;
};

struct Price {
    DESCRIBED;
    base::OrderedMap<std::string, int64_t> Currencies;
};

struct DayMonthYear {
    DESCRIBED;
    int Day = 0;
    int Month = 0;
    int Year = 0;
};

struct AnimationData {
    DESCRIBED;
    std::string Skin;
    std::string StartAnimation;
    bool StartingLoop = false;
};

struct IntRange {
    DESCRIBED;
    int Min = 0;
    int Max = 0;
};

// A pointer to one reads as the kind of reward that the message names.
struct Reward {
    DESCRIBED;
    virtual ~Reward() = default;
    int Type = 0;
    std::string Name;
};

}  // namespace Zelk::PBConfig
