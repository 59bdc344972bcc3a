#pragma once

#include "base/Log.h"
#include "match3/rules/levels/LevelFile.h"

// Looks at a level as its designer would. FindFaults refuses what nobody could play; this tells of what is probably not
// meant: goals that the game will change, things to bring down with no way straight to an exit, targets without tiles.
namespace Zelk {

// One stage with all that is known about it.
struct ExaminedLevel {
    std::string Uid;
    int Stage = 0;                                  // 0 is the first
    LevelFile File;                                 // its board must know its large objects (RefreshMultiSizeMarks)
    GoalState Goals;                                // as play begins
    base::OrderedMap<GoalType, int> TileKindGoals;  // as the table has them
    GoalType OptionalGoals = GoalType::None;
    std::span<const SpawnerSettings> Spawners;
};

struct LevelIssue {
    base::LogLevel Severity;  // an Info is a note: it may well be meant
    std::string Text;
};
using LevelIssues = std::vector<LevelIssue>;

namespace LevelIssuesDoctor {

// Each stands alone.
LevelIssues CheckInvalidTilesStates(const ExaminedLevel& level);
LevelIssues CheckTeleportsInLevel(const ExaminedLevel& level);
LevelIssues CheckGoalsInLevel(const ExaminedLevel& level);
// Straight down, as if nobody ever moved them aside. The file is only named in what this tells.
LevelIssues CheckDropItemsHaveExit(const ExaminedLevel& level, std::string_view file);
LevelIssues CheckTntTargets(const ExaminedLevel& level);
LevelIssues CheckForColoredTargets(const ExaminedLevel& level);

}  // namespace LevelIssuesDoctor

}  // namespace Zelk
