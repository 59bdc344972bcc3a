#pragma once

#include "player/LevelOutcome.h"

#include <string>

namespace Zelk {

// The result of a level is booked, though the board may still play.
struct LevelFinishedEvent {
    std::string levelUid;
    LevelOutcome outcome;
    bool isWin() const { return outcome == LevelOutcome::Win; }
};

}  // namespace Zelk
