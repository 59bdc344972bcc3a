#include "level/LevelConfigExtension.h"

#include "core/BDebug.h"

#include <fmt/format.h>

#include <strings.h>

#include <algorithm>

namespace Zelk {

namespace {

using Row = ProgressionLevelConfig;

// The value of one stage. A stage that says nothing has that of the stage before.
template <class T, class IsSet>
const T& ByStage(Stage stage, const T& good, const T& better, const T& best, IsSet isSet) {
    if (stage >= Stage::Best && isSet(best)) return best;
    if (stage >= Stage::Better && isSet(better)) return better;
    return good;
}

bool IsPositive(int number) { return number > 0; }
constexpr auto isFilled = [](const auto& list) { return !list.empty(); };

// People write goals in any case.
GoalType ReadGoal(const std::string& name) {
    for (const auto& item : EnumerationOf(GoalType()).Items()) {
        if (strcasecmp(std::string(item.name).c_str(), name.c_str()) == 0) return GoalType(item.value);
    }
    BDebug::LogError(LogCat::Config, "Failed to parse {} as goal enum", name);
    return GoalType::None;
}

// level_07_01.M3L of the main road; of a location, the number that follows its name.
std::string FileName(const Row& row, int stage) {
    if (!row.FileNames.empty()) return row.FileNames[std::min(size_t(stage), row.FileNames.size() - 1)];
    const std::string number =
        row.LocationUid.empty() ? fmt::format("{}", row.SortOrder) : row.Uid.substr(row.LocationUid.size());
    return fmt::format("level_{}{}_0{}.M3L", number.size() == 1 ? "0" : "", number, std::min(stage, 2) + 1);
}

}  // namespace

Stage LevelConfigExtension::DifficultyToStage(int difficulty) {
    switch (difficulty) {
    case 1:
        return Stage::Best;
    case 2:
        return Stage::Better;
    case 3:
        return Stage::Complete;
    default:
        return Stage::Good;
    }
}

// --- From the level or an earlier one ---

std::vector<std::string> LevelConfigExtension::TrueStartupBoosts(const Row& row) {
    auto found = _ordering->GetFirstWhereFalse(row.Uid, [](const Row& level) { return level.StartupBoosts.empty(); });
    return found ? found->StartupBoosts : std::vector<std::string>();
}

std::vector<std::string> LevelConfigExtension::TrueEligibleBoosts(const Row& row) {
    auto found = _ordering->GetFirstWhereFalse(row.Uid, [](const Row& level) { return level.EligibleBoosts.empty(); });
    return found ? found->EligibleBoosts : std::vector<std::string>();
}

std::string LevelConfigExtension::GetTrueReward(const Row& row, bool replay) {
    static constexpr std::string Row::*rewards[] = {&Row::GoodReward, &Row::BetterReward, &Row::BestReward};
    const bool isOrdinary = !replay && row.Difficulty >= 0 && row.Difficulty <= 2;
    const auto reward = isOrdinary ? rewards[row.Difficulty] : &Row::CompleteReward;
    auto found = _ordering->GetFirstWhereFalse(row.Uid, [=](const Row& level) { return (level.*reward).empty(); });
    return found ? (*found).*reward : "";
}

int LevelConfigExtension::TrueTargetWinRate(const Row& row, Stage stage) {
    const int rate = ByStage(stage, row.TargetWinRate, row.TargetWinRateT2, row.TargetWinRateT3, IsPositive);
    if (rate > 0) return rate;
    auto found = _ordering->GetFirstWhereFalse(row.Uid, [](const Row& level) { return level.TargetWinRate == 0; });
    return found ? found->TargetWinRate : 100;
}

// --- By stage ---

std::string LevelConfigExtension::GetLevelFullName(const Row& row, int stage) {
    const int firstOfFolder = (int(row.SortOrder) - 1) / 50 * 50 + 1;
    const std::string folder = row.LocationUid.empty() ? fmt::format("main_{}", firstOfFolder) : row.LocationUid;
    return folder + "/" + FileName(row, stage);
}

int LevelConfigExtension::GetTurns(const Row& row, Stage stage) {
    return ByStage(stage, row.GoodTurns, row.BetterTurns, row.BestTurns, IsPositive);
}

// The one value that no stage has from another.
int LevelConfigExtension::GetScore(const Row& row, Stage stage) {
    return stage == Stage::Good ? row.GoodScore : stage == Stage::Better ? row.BetterScore : row.BestScore;
}

base::OrderedMap<GoalType, int> LevelConfigExtension::GetTileKindGoals(const Row& row, Stage stage) {
    base::OrderedMap<GoalType, int> goals;
    const auto& written =
        ByStage(stage, row.GoodTileKindGoalsFb, row.BetterTileKindGoalsFb, row.BestTileKindGoalsFb, isFilled);
    for (const auto& [name, count] : written) {
        if (const GoalType goal = ReadGoal(name); goal != GoalType::None) goals[goal] = count;
    }
    return goals;
}

GoalType LevelConfigExtension::GetOptionalGoals(const Row& row, Stage stage) {
    GoalType goals = GoalType::None;
    for (const auto& name : ByStage(stage, row.GoodExtraGoals, row.BetterExtraGoals, row.BestExtraGoals, isFilled)) {
        goals |= ReadGoal(name);
    }
    return goals;
}

}  // namespace Zelk
