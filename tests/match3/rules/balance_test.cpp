/*
 * Checks the expansion of a report's level list, the distance and filling of consequence states,
 * and the merging and measuring of run statistics. Small literal inputs go in and exact results
 * are compared, order included. Errors that are logged rather than thrown are read through
 * LoggedLines, whose Take also empties it for the next case.
 */
#include "base/Error.h"
#include "match3/rules/LoggedLines.h"
#include "match3/rules/balance/ConsequenceState.h"
#include "match3/rules/balance/Match3Statistics.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

#include <cmath>

using namespace Zelk;
using testing::ElementsAre;

static Match3Statistics With(const std::string& type, std::initializer_list<int> results) {
    Match3Statistics statistics(PickLogic::Heuristic);
    for (const int result : results) statistics.Add(type, result, true);
    return statistics;
}

TEST(BalanceReport, ReadsItsListOfLevels) {
    support::ExpectError("Format error");
    const struct {
        const char* list;
        std::vector<std::string> uids;
        std::string error = "";
    } cases[] = {
        {"", {}},
        {"bay3,hill, bay9", {"bay3", "hill1", "hill2", " bay9"}},
        {"bay01-bay03,b1ay-b2ay,bay4-bay1", {"bay1", "bay2", "bay3", "bay1", "bay2"}},
        {"bay2147483647-bay2147483647", {"bay2147483647"}},
        {"bay1-hill3,bay5", {"bay5"}, "Format error: dash split locations bay hill are not the same\n"},
        {"bay-bay3", {}, "Format error: one of dash split locations bay bay does not have numbers specified\n"},
        {"bay1-bay2-bay3", {}, "Format error: more then one dash in a row\n"},
    };
    LoggedLines logged;
    // A name without a number is tried as hill1, hill2 and so on up to the first gap, so hill4 is
    // not reached. Numbered names are kept even though this function denies them.
    const auto hasLevel = [](const std::string& uid) { return uid == "hill1" || uid == "hill2" || uid == "hill4"; };
    for (const auto& [list, uids, error] : cases) {
        // Digits count wherever they stand, so b1ay-b2ay gives bay1 and bay2, while the falling
        // bay4-bay1 gives nothing. A bad entry is dropped alone, and bay5 after it survives.
        EXPECT_EQ(BalanceReportConfigObject{.LevelsToUse = list}.GetLevelsToUse(hasLevel), uids) << list;
        EXPECT_EQ(logged.Take(), error);
    }
}

TEST(Consequences, KeepTheirOrderAndCountWhatIsMissingAsZero) {
    using enum ConsequenceType;
    AiConfigObject config{{{BombUsed, 2}}};
    ConsequenceState state = config.ToConsequenceState(), other;
    other.Add(ScoreGoal, 1);
    state.Replace(ScoreGoal, 3);
    // Replace did not add the absent ScoreGoal, so the two states share no type and each gap is
    // measured from 0: 2 * 2 + 1 * 1 = 5.
    EXPECT_EQ(ConsequenceState::SqrDistanceBetween(state, other), 5);
    EXPECT_EQ(state.ToString(), "BombUsed : 2\n");
    EXPECT_THROW(state.Add(BombUsed, 1), base::BadCall);
    state.FillMissingWith(0);
    config.Replace(state);
    ASSERT_EQ(config.DataList.size(), 74u);
    EXPECT_EQ(config.DataList[0].Type, BombUsed);
}

TEST(Statistics, ThresholdsRoundHalvesToEven) {
    support::ExpectError("Not enough results to find threshold");
    const Match3Statistics statistics = With("Moves", {4, 1, 3, 2});
    LoggedLines logged;
    // The ratio times four results is rounded to a rank in 1 2 3 4: 0.625 gives 2.5 and rank 2,
    // 0.875 gives 3.5 and rank 4. Rank 0 still takes the smallest, while 1.5 asks for a sixth.
    for (const auto& [ratio, threshold] : {std::pair(0.0f, 1), {0.5f, 2}, {0.625f, 2}, {0.875f, 4}, {1.5f, -1}})
        EXPECT_EQ(statistics.GetThresholdForRatio("Moves", ratio), threshold) << ratio;
    EXPECT_EQ(logged.Take(), "Not enough results to find threshold\n");
    EXPECT_EQ(statistics.GetThresholdForRatio("Unknown", 0.5f), 0);
}

TEST(Statistics, TellSpreadAndReasons) {
    Match3Statistics statistics = With("Left", {2, 4, 4, 4, 5, 5, 7, 9});
    // The mean is 5 and the squared gaps add up to 32, divided by one less than the eight results.
    EXPECT_FLOAT_EQ(statistics.GetStandardDeviation("Left"), std::sqrt(32.0f / 7));
    EXPECT_EQ(statistics.GetLossReasonString(), "");
    for (const char* reason : {"Red", "Blue", "Red"}) statistics.AddLossReason(reason);
    EXPECT_EQ(statistics.GetLossReasonString(), "Red=67% Blue=33%");
    // The averages are 8 and 10, and the gap of 2 over 10 is 0.2. A type that neither side has
    // gets no entry.
    EXPECT_THAT(Match3Statistics::CompareByAverage({"Unknown", "Left"}, With("Left", {8}), With("Left", {9, 11})),
                ElementsAre(0.2f));
    statistics.AddInitialMatchesForRun(7, 1);
    statistics.AddInitialMatchesForRun(3, 5);
    EXPECT_EQ(statistics.GetFirstOccurrenceOfInitialMatches(), std::pair(3, 5));
}

TEST(Statistics, MergeResultsAndCountRunsThatReachEveryCeiling) {
    Match3Statistics statistics = With("IsWin", {1, 0, 1, 1});
    statistics.Merge(With("Score", {12, 15, 8}));
    EXPECT_EQ(statistics.ToString(), "IsWin(Goal) : [ 1 0 1 1 ]\nScore : [ 12 15 8 ]\n");
    EXPECT_THAT(statistics.GoalResultTypes(), ElementsAre("IsWin"));
    EXPECT_EQ(statistics.GetWinsCount(), 3);
    EXPECT_EQ(statistics.CountAllEqualOrGreaterThenCeiling(), -1);
    statistics.AddCeiling("IsWin", 1);
    statistics.AddCeiling("Score", 10);
    EXPECT_THROW(statistics.AddCeiling("Score", 11), base::BadCall);
    EXPECT_EQ(statistics.CountEqualOrGreaterThenCeiling("Score"), 2);
    // Runs are matched by index: 1 with 12 passes, 0 with 15 and 1 with 8 fail.
    EXPECT_EQ(statistics.CountAllEqualOrGreaterThenCeiling(), 1) << "the last run has no score";
}
