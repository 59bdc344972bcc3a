#include "base/Log.h"
#include "match3/rules/BoardText.h"
#include "match3/rules/RandomLevel.h"
#include "match3/rules/turn/M3DebugInfoSystem.h"

#include <gtest/gtest.h>

#include <cstdlib>

using namespace Zelk;

namespace {

// ./check --long plays many more, most of them in release: under the sanitizers a turn takes ten times as long.
#ifdef __SANITIZE_ADDRESS__
constexpr int longCount = 20;
#else
constexpr int longCount = 200;
#endif
int Levels(int usually) { return std::getenv("MOSSGATE_LONG") ? longCount * usually : usually; }

// Plays a record as the screen does, where each cell has its own time: an action starts when its cells are free of
// earlier ones, and one without cells waits for all. After so many actions the player is impatient, and the rest is
// applied at once.
void PlayInterrupted(const GameSimulation& record, Grid& board, RandomSystem& random, int untilAction) {
    std::vector<int> waiting(record.Actions.Count());
    for (size_t place = 0; place < waiting.size(); ++place) waiting[place] = static_cast<int>(place);
    while (!waiting.empty() && untilAction > 0) {
        CellSet held;
        for (size_t i = 0; i < waiting.size(); ++i) {
            const CellSet cells = record.AffectedCoords(waiting[i]);
            const bool isFree = cells.IsEmpty() ? i == 0 : (cells & held).IsEmpty();
            if (isFree && (i == 0 || random.Next(3) == 0)) {
                record.ApplyAction(waiting[i], board);
                waiting.erase(waiting.begin() + static_cast<ptrdiff_t>(i--));
                --untilAction;
            } else if (cells.IsEmpty()) {
                break;
            } else {
                held = held | cells;
            }
        }
    }
    for (const int place : waiting) record.ApplyAction(place, board);
}

class Turns : public testing::Test {
protected:
    Turns() {
        _listener = base::ListenToLog([this](const base::LogLine& line) { _errors += std::string(line.text) + "\n"; });
    }
    ~Turns() override { base::StopListening(_listener); }

    // Plays some turns of a level. After each the record, applied to the old board, must give the new one.
    void PlayLevel(uint32_t seed, bool isPlain) {
        RandomLevel level(seed, isPlain);
        RandomSystem choices(seed);
        // In some levels new tiles help, now more and now less.
        const AimingValues aim{.WinLossModifier = 1, .AutomatchHelpThreshold = -0.2f};
        const AssistRules rules{.AimingToWin = aim,
                                .AimingToLose = aim,
                                .HelpLevels = {{.Threshold = -0.5f}, {.GridIndex = 1}},
                                .MaxAutomatches = 2,
                                .SimulationsToRun = 4};
        const AssistParamsProvider help = [&](int moves, const AssistState&, const AssistState&) {
            return AssistParams{.Config = &rules, .LossValue = 0.2f * static_cast<float>(moves % 5)};
        };
        for (int turn = 0; turn < 8; ++turn) {
            const Grid before = level.state.grid;
            const PlayerInput input = turn == 0 ? PlayerInputNone() : level.AnyInput(choices);
            SCOPED_TRACE("seed " + std::to_string(seed) + " turn " + std::to_string(turn) + " " + input.ToString() +
                         "\n" + WriteBoard(before));
            _errors.clear();
            const auto* assist = seed % 3 == 0 ? &help : nullptr;
            ASSERT_NO_THROW(_gravity.CreateSimulation(level.state, input, level.params, _record, assist));
            const Grid& after = level.state.grid;
            Grid applied = before, interrupted = before;
            _record.Apply(applied);
            ASSERT_EQ(applied.FirstDifference(after), "");
            PlayInterrupted(_record, interrupted, choices, choices.Next(2 * _record.Actions.Count() + 1));
            ASSERT_EQ(interrupted.FirstDifference(after), "") << "when interrupted";
            _record.DebugValidate();
            ASSERT_EQ(_errors, "");
            if (_record.Result == SimulationResult::Fail) continue;
            ASSERT_EQ(M3DebugInfoSystem::FindStuckColumns(after), "");
            ASSERT_EQ(M3DebugInfoSystem::FindUndefinedTiles(after), "");
            if (_record.Result != SimulationResult::Success) break;
        }
    }

    GravitySystem _gravity;
    GameSimulation _record;
    std::string _errors;
    int _listener;
};

}  // namespace

TEST_F(Turns, RecordGivesTheNewBoard) {
    for (int seed = 1; seed <= Levels(600) && !HasFatalFailure(); ++seed)
        PlayLevel(static_cast<uint32_t>(seed), seed % 10 == 0);
}

// The same board, input and generator give the same turn, on every machine and in every build. Whoever changes a rule
// on purpose puts in the digests that this prints.
TEST_F(Turns, StayAsTheyAre) {
    static constexpr struct {
        uint32_t seed;
        uint64_t digest;
    } expected[] = {{1, 13335696145958095648u}, {2, 4915314802694409206u}, {3, 14426172868752914846u},
                    {4, 17272761405959604588u}, {5, 8990867337713645310u}, {6, 6410625624426375316u},
                    {7, 5389635363601683362u},  {8, 14894431854343813202u}};
    for (const auto& [seed, digest] : expected) {
        RandomLevel level(seed);
        RandomSystem choices(seed);
        std::string all;
        for (int turn = 0; turn < 4; ++turn) {
            const PlayerInput input = turn == 0 ? PlayerInputNone() : level.AnyInput(choices);
            _gravity.CreateSimulation(level.state, input, level.params, _record);
            all += _record.ToString() + WriteBoard(level.state.grid) + level.state.random.SeedToString();
        }
        uint64_t now = 0xcbf29ce484222325;
        for (const unsigned char letter : all) now = (now ^ letter) * 0x100000001b3;
        EXPECT_EQ(now, digest) << "{" << seed << ", " << now << "u}";
    }
}
