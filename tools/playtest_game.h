#pragma once

#include "level/AttemptAssist.h"
#include "match3/rules/assist/MovePickers.h"
#include "match3/rules/balance/BalanceReportConfigObject.h"
#include "match3/rules/levels/LevelFile.h"

#include <string>

namespace playtest {

using namespace Zelk;

// One stage of a level, with all that it takes to play it.
struct Stage {
    std::string name;  // its number, or "1-3" when later ones are the same
    LevelFile file;
    GoalState goals;
    int moves = 0;
    SimulationInputParams params;
    AttemptAssist assist;  // that of a new player at his first try
};

struct Outcome {
    bool isWon = false;     // with the moves of the level
    bool isStuck = false;   // no move was left on the board
    bool isTimeUp = false;  // of a ticking tile
    int movesLeft = 0;
    int movesNeeded = 0;  // when it is played until it is won
    int shuffles = 0;
    GoalState missing;  // when the moves were over
};

// Plays games one after the other. Each thread has its own.
class Game {
public:
    // A game that is played until it is won ends after so many times the moves of its level all the same.
    static constexpr int Patience = 4;

    // The same seed plays the same game.
    Outcome Play(const Stage& stage, const BalanceReportConfigObject& config, bool isAssisted, uint32_t seed);

private:
    std::optional<PossibleMove> Pick(PickLogic logic, const LevelState& level, const SimulationInputParams& params);

    GravitySystem _turns, _trials;
    GameSimulation _record;
};

}  // namespace playtest
