#pragma once

#include "base/Enum.h"

namespace Zelk {

// How a level ended. The numbers are saved.
ENUM(LevelOutcome, Lose, Win, Exit, ExitWithoutPlaying, OutOfMoves, TickingBombExpired, ShuffleFailed)

}  // namespace Zelk
