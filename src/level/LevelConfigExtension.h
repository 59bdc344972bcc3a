#pragma once

#include "core/text/TextUtility.h"
#include "level/LevelsOrderingManager.h"
#include "match3/rules/GoalType.h"
#include "player/Location.h"

namespace Zelk {

// What the row of a level says. Whatever it leaves out it has from the nearest earlier level of its location.
class LevelConfigExtension {
public:
    using Row = ProgressionLevelConfig;

    static void SetOrdering(LevelsOrderingManager& ordering) { _ordering = &ordering; }

    static int GetIndex(const Row& row) { return GetIntNumber(row.Uid); }
    // As the player reads it.
    static std::string GetLevelName(const Row& row);
    static Stage DifficultyToStage(int difficulty);
    static Stage GetPaletteStage(const Row& row) { return DifficultyToStage(row.Difficulty); }
    static std::vector<std::string> TrueStartupBoosts(const Row& row);
    static std::vector<std::string> TrueEligibleBoosts(const Row& row);
    static std::string GetTrueReward(const Row& row, bool replay);
    // What a win brings on top of a plain level's reward, in percent.
    static int GetRewardMultiplier(const Row& row, bool replay);
    static int TrueTargetWinRate(const Row& row, Stage stage);

    // One for each stage, and the folder that they lie in.
    static std::vector<std::string> TrueFileNames(const Row& row);
    static std::string GetLevelFilePath(const Row& row);
    // By stage: "main_1/level_07_01.M3L".
    static std::string GetLevelFullName(const Row& row, int stage);
    static int GetTurns(const Row& row, Stage stage);
    static int GetScore(const Row& row, Stage stage);
    static base::OrderedMap<GoalType, int> GetTileKindGoals(const Row& row, Stage stage);
    static GoalType GetOptionalGoals(const Row& row, Stage stage);

private:
    // The row itself, or else the nearest earlier one, of which the test says that it has something; null if none has.
    static const Row* FindTrue(const Row& row, const std::function<bool(const Row&)>& has);

    static inline base::Ref<LevelsOrderingManager> _ordering;
};

}  // namespace Zelk
