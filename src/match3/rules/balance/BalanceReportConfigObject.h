#pragma once

#include "base/Enum.h"

#include <functional>
#include <string>
#include <vector>

namespace Zelk {

// A game ends with its last move, or goes on until the goals are reached.
ENUM(LimitType, Turns = 0, Goal = 2)
// How the player that nobody is chooses his moves.
ENUM(PickLogic, Random, Human, Heuristic, HeuristicMax, Optimal, UsefulMovesWin, UsefulMovesLose)

// What one report on the balance of levels is to play.
struct BalanceReportConfigObject {
    int Runs = 200;
    LimitType Limit = LimitType::Goal;
    int Stage = 0;  // from 0 to 2; 3 is all of them
    Zelk::PickLogic PickLogic = PickLogic::Heuristic;
    // Parted by commas: a level ("harbour3"), all of a place ("harbour"), or a range ("harbour1-harbour4").
    std::string LevelsToUse;
    // Shares of the runs, for which the report tells how many moves were enough.
    float EasyThreshold = 0.25f;
    float MediumThreshold = 0.5f;
    float HardThreshold = 0.75f;

    // What cannot be read is logged and left out.
    std::vector<std::string> GetLevelsToUse(const std::function<bool(const std::string& uid)>& hasLevel) const;
};

}  // namespace Zelk
