/*
 * Turns the raw row of a level into the values that the game plays with, and fills in what the row
 * leaves out. There are two ways back: ByStage falls from the wanted stage to the one before it
 * within the same row, and FindTrue goes to earlier rows through the ordering given to
 * SetOrdering. TrueTargetWinRate uses both, the row's own stages first. Without an ordering,
 * FindTrue can ask only the row itself, and its callers then fall back on an empty value or on
 * 100.
 */
#include "level/LevelConfigExtension.h"

#include "base/Numbers.h"
#include "core/formats/RewardsUtility.h"
#include "core/log/BDebug.h"

#include <fmt/format.h>

#include <strings.h>

#include <algorithm>

namespace Zelk {

namespace {

using Row = ProgressionLevelConfig;

// The value of one stage. A stage that says nothing has that of the stage before.
template <class T, class IsSet>
const T& ByStage(Stage stage, const T& good, const T& better, const T& best, IsSet isSet) {
    // With good 30, better 0 and best 25, Better gets 30 and Best gets 25. Good is returned
    // untested, so it may itself be zero or empty. The result refers to one of the arguments and
    // must not outlive them.
    if (stage >= Stage::Best && isSet(best)) return best;
    if (stage >= Stage::Better && isSet(better)) return better;
    return good;
}

bool IsPositive(int number) { return number > 0; }
constexpr auto isFilled = [](const auto& list) { return !list.empty(); };

// People write goals in any case.
GoalType ReadGoal(const std::string& name) {
    // A name that fits no item is logged and comes back as None.
    for (const auto& item : EnumerationOf(GoalType()).Items()) {
        if (strcasecmp(std::string(item.name).c_str(), name.c_str()) == 0) return GoalType(item.value);
    }
    BDebug::LogError(LogCat::Config, "Failed to parse {} as goal enum", name);
    return GoalType::None;
}

// What is left of its uid without its location.
std::string NumberInLocation(const Row& row) {
    // Every occurrence of the location is cut out, so "park12" in "park" leaves "12". The test for
    // an empty location must stay: an empty string is found at 0 each time, and the loop would
    // never end.
    std::string number = row.Uid;
    for (size_t at; !row.LocationUid.empty() && (at = number.find(row.LocationUid)) != number.npos;) {
        number.erase(at, row.LocationUid.size());
    }
    return number;
}

}  // namespace

// Levels beside the road are counted from 1 on each map.
std::string LevelConfigExtension::GetLevelName(const Row& row) {
    // From this sort order on, the number within the uid comes first. Failing that, the last two
    // digits of a numeric name are used, so 102007 reads as 7, and a name that is no number is
    // shown as it is.
    constexpr float firstSideMapLevel = 102000;
    if (row.SortOrder < firstSideMapLevel) return row.Name;
    if (const auto number = base::ToNumber(NumberInLocation(row))) return std::to_string(*number);
    const auto named = base::ToNumber(row.Name);
    return named ? std::to_string(*named % 100) : row.Name;
}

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

const Row* LevelConfigExtension::FindTrue(const Row& row, const std::function<bool(const Row&)>& has) {
    // The row is asked before the ordering, so one that the ordering doesn't know can still answer
    // for itself. The pointer may then be to the caller's own row, which has to outlive it.
    if (has(row)) return &row;
    if (!_ordering || !_ordering->HasLevel(row.Uid)) return nullptr;
    // The search stops where its test is false, hence the negation: it ends at the first row that
    // has the thing.
    return _ordering->GetFirstWhereFalse(row.Uid, std::not_fn(has)).get();  // the table holds it
}

std::vector<std::string> LevelConfigExtension::TrueStartupBoosts(const Row& row) {
    const Row* found = FindTrue(row, [](const Row& level) { return !level.StartupBoosts.empty(); });
    return found ? found->StartupBoosts : std::vector<std::string>();
}

std::vector<std::string> LevelConfigExtension::TrueEligibleBoosts(const Row& row) {
    const Row* found = FindTrue(row, [](const Row& level) { return !level.EligibleBoosts.empty(); });
    return found ? found->EligibleBoosts : std::vector<std::string>();
}

std::string LevelConfigExtension::GetTrueReward(const Row& row, bool replay) {
    static constexpr std::string Row::* rewards[] = {&Row::GoodReward, &Row::BetterReward, &Row::BestReward};
    // The range test also guards the index into the array. Replays and any other difficulty are
    // paid from CompleteReward.
    const bool isOrdinary = !replay && row.Difficulty >= 0 && row.Difficulty <= 2;
    const auto reward = isOrdinary ? rewards[row.Difficulty] : &Row::CompleteReward;
    // A reward of nothing but spaces counts as left out. The earlier rows are searched for the
    // same kind of reward, whatever their own difficulty.
    const Row* found =
        FindTrue(row, [=](const Row& level) { return (level.*reward).find_first_not_of(' ') != std::string::npos; });
    return found ? found->*reward : "";
}

int LevelConfigExtension::GetRewardMultiplier(const Row& row, bool replay) {
    if (replay || row.Difficulty == 0) return 0;
    // A copy with difficulty 0 makes GetTrueReward pick GoodReward, the measure for the real one.
    Row plainRow = row;
    plainRow.Difficulty = 0;
    const auto plain = RewardsUtility::RewardStringToDict(GetTrueReward(plainRow, false));
    const auto paid = RewardsUtility::RewardStringToDict(GetTrueReward(row, false));
    if (!plain || !paid || plain->empty()) return 0;
    const auto& [uid, amount] = *plain->begin();
    const auto* more = paid->Find(uid);
    // Only the first item of the plain reward is compared: 50 against 75 gives 75 * 100 / 50 - 100
    // = 50. Multiplying first keeps the fraction from being lost, and a smaller reward gives 0,
    // not a negative percentage.
    return more && amount > 0 ? int(std::max<int64_t>(*more * 100 / amount - 100, 0)) : 0;
}

int LevelConfigExtension::TrueTargetWinRate(const Row& row, Stage stage) {
    const int rate = ByStage(stage, row.TargetWinRate, row.TargetWinRateT2, row.TargetWinRateT3, IsPositive);
    if (rate > 0) return rate;
    // Earlier rows are asked only for their base rate, not for those of the later stages.
    const Row* found = FindTrue(row, [](const Row& level) { return level.TargetWinRate != 0; });
    return found ? found->TargetWinRate : 100;
}

// --- By stage ---

// level_07_01.M3L of the main road; of a location, the number that follows its name.
std::vector<std::string> LevelConfigExtension::TrueFileNames(const Row& row) {
    // Names that are written in the row win. A row without names or uid gives an empty list, which
    // callers must expect.
    if (!row.FileNames.empty() || row.Uid.empty()) return row.FileNames;
    const std::string number = row.LocationUid.empty() ? fmt::format("{}", row.SortOrder) : NumberInLocation(row);
    std::vector<std::string> names;
    for (const int stage : {1, 2, 3}) names.push_back(fmt::format("level_{:0>2}_0{}.M3L", number, stage));
    return names;
}

std::string LevelConfigExtension::GetLevelFilePath(const Row& row) {
    constexpr int inFolder = 50;
    if (!row.LocationUid.empty()) return row.LocationUid;
    // Fifty levels share a folder named after its first: 50 gives main_1, 51 gives main_51. The
    // cast has to come before the multiplication, to drop the fraction.
    return fmt::format("main_{}", int64_t((row.SortOrder - 1) / inFolder) * inFolder + 1);
}

std::string LevelConfigExtension::GetLevelFullName(const Row& row, int stage) {
    const auto names = TrueFileNames(row);
    // A stage beyond the list gets the last file, so a row with one file uses it for each stage.
    // The empty case is taken out first, as the clamp would otherwise have an upper bound of -1.
    return names.empty() ? ""
                         : GetLevelFilePath(row) + "/" + names[size_t(std::clamp(stage, 0, int(names.size()) - 1))];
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
        // Two spellings of one goal share a key, so the later count replaces the earlier.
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
