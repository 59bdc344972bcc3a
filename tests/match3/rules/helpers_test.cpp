/*
 * Checks rule helpers that read a grid without playing a turn: the walk along one direction, the
 * score of a match for automatic play, and the report on columns that do not fall. Boards are
 * written as text with the upper row first, so {0, 0} is the start of the last line. The last test
 * also writes a file to the temporary directory and removes it.
 */
#include "base/File.h"
#include "match3/rules/BoardText.h"
#include "match3/rules/GridLines.h"
#include "match3/rules/assist/AutomatchConsequences.h"
#include "match3/rules/assist/Pattern.h"
#include "match3/rules/turn/M3DebugInfoSystem.h"

#include <gmock/gmock.h>
#include <unistd.h>

using namespace Zelk;
using testing::HasSubstr;

static_assert(PatternExtensions::IsVer(Pattern::Bolt) && !PatternExtensions::IsVer(Pattern::BoltHor));

TEST(GridLines, CrossHolesAndNeedOneDirection) {
    using CardinalDirectionsHelper::GetCoordsInDirection;
    using enum CardinalDirections;
    const Grid grid = ReadBoard("r - g b");
    // Four columns give a count of 4, so the start and the hole at x 1 both count.
    EXPECT_EQ(GetCoordsInDirection({0, 0}, E, grid).Count(), 4);
    EXPECT_TRUE(GetCoordsInDirection({4, 0}, W, grid).IsEmpty());
    for (const auto direction : {None, E_W}) EXPECT_THROW(GetCoordsInDirection({0, 0}, direction, grid), base::BadCall);
}

TEST(AutomatchConsequences, TheDearestGoalThatIsServedCounts) {
    using enum GoalType;
    const AutomatchConsequences::GoalValueWeights weights{{Blue, 9}, {Red, 1},       {Backgrounds, 2},
                                                          {Ivy, 5},  {DropItems, 6}, {Animal, 7}};
    const Match three{{0, 0}, CardinalDirections::E, 3, TileKinds::Red};
    const Match four{{0, 0}, CardinalDirections::E, 4, TileKinds::Red};
    const Match square{{0, 0}, CardinalDirections::None, 4, TileKinds::Red, MatchType::Square};
    const std::tuple<const char*, Match, float> cases[] = {
        {"r r r", three, 1},
        {"r r' r", three, 2},
        {"r r' r r", four, 4},
        {"r r r/Ivy1 r", four, 5},
        {"DropItem g b\nr r r", three, 6},
        {"r r\nr r", square, 7},
    };
    // On the second board red is worth 1 and the background 2, and the score is 2 rather than
    // their sum, 3.
    for (const auto& [board, match, score] : cases) {
        EXPECT_EQ(AutomatchConsequences::Score(ReadBoard(board), {&match, 1}, &weights), score) << board;
        EXPECT_EQ(AutomatchConsequences::Score(ReadBoard(board), {&match, 1}, nullptr), match.Length);
    }
}

TEST(M3DebugInfo, AStuckColumnIsExplainedAndSaved) {
    const Grid stuck = ReadBoard("r^ g^\n. b");
    FallStopReasons reasons;
    EXPECT_THAT(M3DebugInfoSystem::FindStuckColumns(stuck, reasons), HasSubstr("Reason not found"));
    reasons.AddFallStopReason({0, 1}, StopReason::PathBlocked);
    EXPECT_THAT(M3DebugInfoSystem::FindStuckColumns(stuck, reasons), HasSubstr(" PathBlocked Busy: 0"));
    EXPECT_THROW(reasons.AddFallStopReason({0, 1}, StopReason::CellIsLocked), base::BadCall);

    // The process id keeps two test runs at the same time from writing to one file.
    const auto file = std::filesystem::temp_directory_path() / ("stuck-" + std::to_string(getpid()));
    M3DebugInfoSystem::Save(ReadLevelText("colors r b g\n?^ ?^ ?^", "x.txt")[0], stuck, file);
    // What comes back is the stuck grid, not the one the level text gave.
    EXPECT_EQ(WriteBoard(LevelBinarySerializer::Deserialize(base::ReadFile(file).value()).Grid), WriteBoard(stuck));
    std::filesystem::remove(file);
}
