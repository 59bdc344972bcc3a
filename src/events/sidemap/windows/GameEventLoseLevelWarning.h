#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"

namespace Zelk {

struct LoseLevelWarning {
    int scoreWillBeLost = 0;
    bool competitionProgressLost = false, isOutOfMoves = false;
};

// Tells what leaving a level would cost the foremost event. True if the player leaves all the same.
base::Async<bool> WarnOfLostEventScore(IContext& context, LoseLevelWarning warning);

}  // namespace Zelk
