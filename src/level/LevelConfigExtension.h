#pragma once

#include "level/LevelsOrderingManager.h"
#include "match3/rules/GoalType.h"
#include "player/Location.h"

namespace Zelk {

// What the row of a level says. Whatever it leaves out it has from the nearest earlier level of its location.
class LevelConfigExtension {
public:
    using Row = ProgressionLevelConfig;

    static void SetOrdering(LevelsOrderingManager& ordering) { _ordering = &ordering; }

    static Stage DifficultyToStage(int difficulty);
    static Stage GetPaletteStage(const Row& row) { return DifficultyToStage(row.Difficulty); }
    static std::vector<std::string> TrueStartupBoosts(const Row& row);
    static std::vector<std::string> TrueEligibleBoosts(const Row& row);
    static std::string GetTrueReward(const Row& row, bool replay);
    static int TrueTargetWinRate(const Row& row, Stage stage);

    // By stage: "main_1/level_07_01.M3L".
    static std::string GetLevelFullName(const Row& row, int stage);
    static int GetTurns(const Row& row, Stage stage);
    static int GetScore(const Row& row, Stage stage);
    static base::OrderedMap<GoalType, int> GetTileKindGoals(const Row& row, Stage stage);
    static GoalType GetOptionalGoals(const Row& row, Stage stage);

private:
    static inline base::Ref<LevelsOrderingManager> _ordering;
};

}  // namespace Zelk
