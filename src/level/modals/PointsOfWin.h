#pragma once

#include "base/Registry.h"
#include "core/context/IContext.h"

namespace Zelk {

// What the next win is worth on the map of an event that counts wins, and those in a row more than once:
//
//     REGISTER(PointsOfWin, "side maps", {PointsOfNextRound});
struct PointsOfWin {
    int (*next)(const IContext& context);
};

}  // namespace Zelk
