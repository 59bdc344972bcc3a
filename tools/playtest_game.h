#pragma once

#include "match3/rules/assist/LevelAssist.h"
#include "match3/rules/assist/MovePickers.h"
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
    int targetWinRate = 0;  // percent
    SimulationInputParams params;
    AssistRules assist;
};

// How the moves are chosen.
enum class Player {
    Useful,   // looks at the goals and at long matches, as many people do
    Optimal,  // also tries every move beforehand
};

struct Outcome {
    bool isWon = false;
    bool isStuck = false;  // no move was left
    int movesLeft = 0;
    int shuffles = 0;
    GoalState missing;
};

// Plays games one after the other. Each thread has its own.
class Game {
public:
    // The same seed plays the same game.
    Outcome Play(const Stage& stage, Player player, bool isAssisted, uint32_t seed);

private:
    GravitySystem _turns, _trials;
    GameSimulation _record;
};

}  // namespace playtest
