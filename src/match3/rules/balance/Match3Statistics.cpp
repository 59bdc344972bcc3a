/*
 * Gathers the results, replays and assist values of many games under names and works out sums,
 * averages, thresholds and comparisons from them. Results are appended in the order of the calls,
 * and their place in the list stands for the run. So a type has to be added once in each run if
 * the places of different types are to belong to the same game. The evaluating methods change
 * nothing and can be called between runs.
 */
#include "match3/rules/balance/Match3Statistics.h"

#include "base/Error.h"
#include "base/Log.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace Zelk {

template <class Table>
static Match3Statistics::Names KeysOf(const Table& table) {
    Match3Statistics::Names names;
    for (const auto& [name, value] : table) names.push_back(name);
    return names;
}

void Match3Statistics::Add(const std::string& resultType, int number, bool isGoal) {
    // The latest call decides whether the type is a goal, also for the numbers that came before.
    _results[resultType].push_back(number);
    _isGoal[resultType] = isGoal;
}

void Match3Statistics::Add(const std::string& resultType, std::string replayData) {
    _replays[resultType].push_back(std::move(replayData));
}

void Match3Statistics::Add(const std::string& resultType, int simulationRunIndex, float assistValue) {
    _assistValues[resultType][simulationRunIndex].push_back(assistValue);
}

void Match3Statistics::AddCeiling(const std::string& resultType, int number) {
    if (_ceilings.Find(resultType)) throw base::BadCall(resultType + " has a ceiling already");
    _ceilings[resultType] = number;
}

void Match3Statistics::Merge(const Match3Statistics& stats) {
    // The count is read before anything is added, and the results are reached by index, so merging
    // an object into itself doubles its lists instead of running on forever or using iterators
    // that push_back has made invalid. Goal flags stay behind: a type that is new here is no goal
    // until Add says so.
    for (const auto& [type, results] : stats._results)
        for (size_t run = 0, count = results.size(); run < count; ++run) _results[type].push_back(results[run]);
}

const std::vector<int>& Match3Statistics::ResultsOf(const std::string& resultType) const {
    // Static, because the caller gets a reference that has to outlive this call.
    static const std::vector<int> none;
    const std::vector<int>* results = GetResults(resultType);
    return results ? *results : none;
}

bool Match3Statistics::IsGoal(const std::string& resultType) const {
    const bool* isGoal = _isGoal.Find(resultType);
    return isGoal && *isGoal;
}

Match3Statistics::Names Match3Statistics::ResultTypes() const { return KeysOf(_results); }

Match3Statistics::Names Match3Statistics::AssistSystemResultTypes() const { return KeysOf(_assistValues); }

Match3Statistics::Names Match3Statistics::ReplaySystemResultTypes() const { return KeysOf(_replays); }

Match3Statistics::Names Match3Statistics::GoalResultTypes() const {
    Names names = ResultTypes();
    std::erase_if(names, [&](const std::string& name) { return !IsGoal(name); });
    return names;
}

int Match3Statistics::MaxCount() const {
    size_t most = 0;
    for (const auto& [type, results] : _results) most = std::max(most, results.size());
    return static_cast<int>(most);
}

int64_t Match3Statistics::ResultsSum(const std::string& resultType) const {
    const std::vector<int>& results = ResultsOf(resultType);
    // accumulate adds in the type of its start value, so the 64-bit zero keeps large sums from
    // overflowing an int.
    return std::accumulate(results.begin(), results.end(), int64_t{0});
}

float Match3Statistics::Average(const std::string& resultType) const {
    const int count = Count(resultType);
    return count == 0 ? 0 : static_cast<float>(ResultsSum(resultType)) / static_cast<float>(count);
}

int Match3Statistics::CountEqualOrGreaterThenCeiling(const std::string& resultType) const {
    const int* ceiling = _ceilings.Find(resultType);
    if (!ceiling) return 0;
    return static_cast<int>(
        std::ranges::count_if(ResultsOf(resultType), [&](int result) { return result >= *ceiling; }));
}

int Match3Statistics::CountAllEqualOrGreaterThenCeiling() const {
    if (_ceilings.empty()) return -1;
    if (_results.empty()) return 0;
    int count = 0;
    // The type that stands first sets the number of runs. A type without a ceiling lets a run
    // pass, while one with a ceiling fails it when its result is too low or absent. With ceilings
    // of 5 and 3, the results 5, 6 and 3, 2 give one run.
    for (size_t run = 0; run < _results.begin()->second.size(); ++run)
        count += std::all_of(_results.begin(), _results.end(), [&](const auto& entry) {
            const auto& [type, results] = entry;
            const int* ceiling = _ceilings.Find(type);
            return !ceiling || (run < results.size() && results[run] >= *ceiling);
        });
    return count;
}

int Match3Statistics::GetThresholdForRatio(const std::string& resultType, float ratio) const {
    std::vector<int> results = ResultsOf(resultType);
    if (results.empty()) return 0;
    const auto count = static_cast<float>(results.size());
    // The place counts from 1 in the sorted results: 200 of them with a ratio of 0.25 give the
    // 50th smallest. Under the default rounding mode halves go to the even number, so 10 results
    // give 2.5 and then place 2. fmax lifts small ratios to the first place.
    const float place = std::fmax(std::nearbyint(count * ratio), 1.0f);
    // Reached with a ratio above 1, which would read past the end.
    if (place > count) {
        base::LogError("Not enough results to find threshold");
        return -1;
    }
    std::sort(results.begin(), results.end());
    return results[static_cast<size_t>(place) - 1];
}

float Match3Statistics::GetStandardDeviation(const std::string& resultType) const {
    if (Count(resultType) == 0) return 0;
    const float mean = Average(resultType);
    float sum = 0;
    for (const int result : ResultsOf(resultType)) {
        const float apart = static_cast<float>(result) - mean;
        sum += apart * apart;
    }
    // The results 2, 4 and 6 have the mean 4 and the squares 4, 0 and 4, so 8 / 2 gives a
    // deviation of 2.
    return std::sqrt(sum / static_cast<float>(Count(resultType) - 1));
}

std::string Match3Statistics::GetLossReasonString() const {
    float all = 0;
    for (const auto& [reason, count] : _lossReasons) all += count;
    std::string text;
    // Each share is rounded by itself, so they need not add up to 100: three equal reasons give
    // 33% each. Without reasons the loop does not run and nothing is divided by zero.
    for (const auto& [reason, count] : _lossReasons)
        text += (text.empty() ? "" : " ") + reason + "=" + std::to_string(std::lrint(count / all * 100)) + "%";
    return text;
}

std::vector<float> Match3Statistics::CompareByAverage(const Names& resultTypes, const Match3Statistics& firstInstance,
                                                      const Match3Statistics& secondInstance) {
    std::vector<float> differences;
    for (const std::string& type : resultTypes) {
        // A skipped type leaves no gap, so places in the result may not match those in
        // resultTypes.
        if (!firstInstance.GetResults(type) || !secondInstance.GetResults(type)) continue;
        const float first = firstInstance.Average(type), second = secondInstance.Average(type);
        // Averages of 8 and 10 give 0.2, whichever comes first.
        differences.push_back(std::abs((first - second) / std::max(first, second)));
    }
    return differences;
}

std::optional<std::pair<int, int>> Match3Statistics::GetFirstOccurrenceOfInitialMatches() const {
    if (_initialMatches.empty()) return {};
    // Pairs compare by their first part, so the lowest run index wins, whatever the order in which
    // the runs were added.
    return *std::min_element(_initialMatches.begin(), _initialMatches.end());
}

std::string Match3Statistics::ToString() const {
    std::string text;
    for (const auto& [type, results] : _results) {
        text += type + (IsGoal(type) ? "(Goal)" : "") + " : [ ";
        for (const int result : results) text += std::to_string(result) + " ";
        text += "]\n";
    }
    return text;
}

}  // namespace Zelk
