#pragma once

#include "base/OrderedMap.h"
#include "match3/rules/balance/BalanceReportConfigObject.h"

#include <optional>

namespace Zelk {

// What came out of many games of one level. Results are numbers filed under a name, usually one for each run; names
// keep the order in which they came.
class Match3Statistics {
public:
    static constexpr const char* IsWin = "IsWin";
    static constexpr const char* Replay = "Replay";
    using Names = std::vector<std::string>;
    using AssistValues = base::OrderedMap<int, std::vector<float>>;  // by run

    explicit Match3Statistics(Zelk::PickLogic pickLogic) : PickLogic(pickLogic) {}

    void Add(const std::string& resultType, int number, bool isGoal);
    void Add(const std::string& resultType, std::string replayData);
    void Add(const std::string& resultType, int simulationRunIndex, float assistValue);
    void AddLossReason(const std::string& lossReasonGoalType) { _lossReasons[lossReasonGoalType] += 1; }
    // Throws BadCall for a second one.
    void AddCeiling(const std::string& resultType, int number);
    void AddInitialMatchesForRun(int runIndex, int matchesCount) { _initialMatches[runIndex] = matchesCount; }
    // Only the results.
    void Merge(const Match3Statistics& stats);

    Names ResultTypes() const;
    Names GoalResultTypes() const;
    Names AssistSystemResultTypes() const;
    Names ReplaySystemResultTypes() const;
    const std::vector<int>* GetResults(const std::string& resultType) const { return _results.Find(resultType); }
    const Names* GetReplaySystemResults(const std::string& resultType) const { return _replays.Find(resultType); }
    const AssistValues* GetAssistSystemResults(const std::string& resultType) const {
        return _assistValues.Find(resultType);
    }

    int Count(const std::string& resultType) const { return static_cast<int>(ResultsOf(resultType).size()); }
    int MaxCount() const;
    int64_t ResultsSum(const std::string& resultType) const;
    // 0 without results.
    float Average(const std::string& resultType) const;
    int GetWinsCount() const { return static_cast<int>(ResultsSum(IsWin)); }
    int CountEqualOrGreaterThenCeiling(const std::string& resultType) const;
    // Runs that reach every ceiling; -1 when there is no ceiling.
    int CountAllEqualOrGreaterThenCeiling() const;
    // The result that this share of the runs does not exceed.
    int GetThresholdForRatio(const std::string& resultType, float ratio) const;
    // Of a sample: not a number for one result.
    float GetStandardDeviation(const std::string& resultType) const;
    // "Red=67% Blue=33%"
    std::string GetLossReasonString() const;
    // How far the averages are apart, as a share of the larger one; for the types that both have.
    static std::vector<float> CompareByAverage(const Names& resultTypes, const Match3Statistics& firstInstance,
                                               const Match3Statistics& secondInstance);
    // The earliest run that has told its matches, and their number.
    std::optional<std::pair<int, int>> GetFirstOccurrenceOfInitialMatches() const;
    std::string ToString() const;

    Zelk::PickLogic PickLogic;
    // Kept by whoever plays.
    int NonGoalTargetMoves = 0, ShuffleCount = 0, ShuffleFailedCount = 0, NoPossibleMovesAfterShuffleCount = 0;
    Names GoalDeSyncStrList;

private:
    const std::vector<int>& ResultsOf(const std::string& resultType) const;
    bool IsGoal(const std::string& resultType) const;

    base::OrderedMap<std::string, std::vector<int>> _results;
    base::OrderedMap<std::string, Names> _replays;
    base::OrderedMap<std::string, AssistValues> _assistValues;
    base::OrderedMap<std::string, bool> _isGoal;
    base::OrderedMap<std::string, int> _ceilings;
    base::OrderedMap<std::string, float> _lossReasons;
    base::OrderedMap<int, int> _initialMatches;
};

}  // namespace Zelk
