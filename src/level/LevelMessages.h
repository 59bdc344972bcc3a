#pragma once

#include "player/LevelOutcome.h"

#include <string>

// What a level tells the whole game.
namespace Zelk {

struct LevelStarted {
    std::string levelUid;
    int stage;
};
// Once in each attempt, when it begins to count.
struct FirstLevelMoveEvent {};
struct RemainingMovesChanged {
    int moves;
};
// The result is booked, though the board may still play.
struct LevelFinishedEvent {
    std::string levelUid;
    LevelOutcome outcome;
    bool isWin() const { return outcome == LevelOutcome::Win; }
};
// The player has left before it was won or lost.
struct LevelEndedUnfinishedEvent {
    std::string levelUid;
    LevelOutcome outcome;
};
struct BoosterSpentEvent {
    std::string booster;  // ends in "_inf" if it cost nothing
    std::string levelUid;
    std::string place;  // "prelevel" or "level"
};

}  // namespace Zelk
