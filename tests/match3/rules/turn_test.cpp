#include "match3/rules/BoardText.h"
#include "match3/rules/LoggedLines.h"
#include "match3/rules/RandomLevel.h"
#include "match3/rules/turn/M3DebugInfoSystem.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ranges>
#include <set>
#include <typeindex>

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

uint64_t DigestOf(const std::string& text) {
    uint64_t digest = 0xcbf29ce484222325;
    for (const unsigned char letter : text) digest = (digest ^ letter) * 0x100000001b3;
    return digest;
}

// New tiles help, now more and now less.
const AssistParamsProvider Help = [](int moves, const AssistState&, const AssistState&) {
    static const AimingValues aim{.WinLossModifier = 1, .AutomatchHelpThreshold = -0.2f};
    static const AssistRules rules{.AimingToWin = aim,
                                   .AimingToLose = aim,
                                   .HelpLevels = {{.Threshold = -0.5f}, {.GridIndex = 1}},
                                   .MaxAutomatches = 2,
                                   .SimulationsToRun = 4};
    return AssistParams{.Config = &rules, .LossValue = 0.2f * static_cast<float>(moves % 5)};
};

class Turns : public testing::Test {
protected:
    // Plays some turns of a level. After each the record, applied to the old board, must give the new one.
    void PlayLevel(uint32_t seed, bool isPlain) {
        RandomLevel level(seed, isPlain);
        RandomSystem choices(seed);
        for (int turn = 0; turn < 8; ++turn) {
            const Grid before = level.state.grid;
            const PlayerInput input = turn == 0 ? PlayerInputNone() : level.AnyInput(choices);
            SCOPED_TRACE("seed " + std::to_string(seed) + " turn " + std::to_string(turn) + " " + input.ToString() +
                         "\n" + WriteBoard(before));
            const auto* assist = seed % 3 == 0 ? &Help : nullptr;
            ASSERT_NO_THROW(_gravity.CreateSimulation(level.state, input, level.params, _record, assist));
            const Grid& after = level.state.grid;
            Grid applied = before, interrupted = before;
            _record.Apply(applied);
            ASSERT_EQ(applied.FirstDifference(after), "");
            PlayInterrupted(_record, interrupted, choices, choices.Next(2 * _record.Actions.Count() + 1));
            ASSERT_EQ(interrupted.FirstDifference(after), "") << "when interrupted";
            _record.DebugValidate();
            ASSERT_TRUE(std::ranges::is_sorted(std::views::iota(0, after.CellCount()), {},
                                               [&](int place) { return IndexOf(after.CellAt(place).Coords()); }));
            ASSERT_EQ(_logged.Take(), "");
            if (_record.Result == SimulationResult::Fail) continue;
            NoteWhatWasPlayed(before);
            // A booster that takes the place of a fixed tile falls with the next move.
            if (_record.Actions.CountIf<ActionPlaceBooster>([](const auto&) { return true; }) == 0) {
                ASSERT_EQ(M3DebugInfoSystem::FindStuckColumns(after), "") << WriteBoard(after);
            }
            ASSERT_EQ(M3DebugInfoSystem::FindUndefinedTiles(after), "");
            if (_record.Result != SimulationResult::Success) break;
        }
    }

    void NoteWhatWasPlayed(const Grid& before) {
        _seen.insert(base::ToText(_record.Input.Type) + " " + base::ToText(_record.Input.Item));
        _seen.insert(base::ToText(_record.Result));
        for (const Cell& cell : before.Cells()) _assets.insert(cell.Tile.Asset);
        _record.Actions.ForEach([&]<class Action>(const Action&) { _actions.insert(typeid(Action)); });
    }

    // The random levels have to keep up with the rules. No rule asks for a plain pause, and TNT is no tile.
    template <class... Actions>
    void ExpectThatAllWasPlayed(ActionList<Actions...>) const {
        for (const std::type_info* action : {&typeid(Actions)...})
            EXPECT_TRUE(_actions.contains(*action) || *action == typeid(ActionRealtimePause))
                << base::TypeName(*action);
        for (const TileAsset asset : base::ValuesOf<TileAsset>())
            EXPECT_TRUE(_assets.contains(asset) || asset == TileAsset::Tnt) << base::ToText(asset);
        std::vector<std::string> wanted = {
            "Swap None", "Tap None", "DTap None", "SuccessWin", "SuccessTickingBombLose", "SuccessShuffleLose"};
        for (const BoosterItem item : base::ValuesOf<BoosterItem>())
            if (item != BoosterItem::None && item != BoosterItem::ExtraMove && item != BoosterItem::All)
                wanted.push_back("Item " + base::ToText(item));
        for (const std::string& name : wanted) EXPECT_TRUE(_seen.contains(name)) << name;
    }

    GravitySystem _gravity;
    GameSimulation _record;
    LoggedLines _logged;
    std::set<std::string> _seen;
    std::set<TileAsset> _assets;
    std::set<std::type_index> _actions;
};

}  // namespace

// MOSSGATE_FIRST_SEED goes straight to a level that has failed.
TEST_F(Turns, RecordGivesTheNewBoard) {
    const char* first = std::getenv("MOSSGATE_FIRST_SEED");
    for (int seed = first ? std::atoi(first) : 1; seed <= Levels(600) && !HasFatalFailure(); ++seed)
        PlayLevel(static_cast<uint32_t>(seed), seed % 10 == 0);
    if (!HasFatalFailure() && !first) ExpectThatAllWasPlayed(AllActions());
}

// Hints, and whoever looks for a way out of a board without moves, go by what is found.
TEST_F(Turns, EveryMoveThatIsFoundCanBePlayed) {
    int count = 0;
    for (uint32_t seed = 1; seed <= static_cast<uint32_t>(Levels(150)); ++seed) {
        const RandomLevel level(seed);
        SearchMatchesSystem::Moves moves;
        SearchMatchesSystem::SearchForAllPossibleMoves(level.state.grid, moves);
        for (const PossibleMove& move : moves) {
            LevelState state = level.state;
            const PlayerInput input = SearchMatchesSystem::ToPlayerInput(move);
            _gravity.CreateSimulation(state, input, level.params, _record);
            ASSERT_NE(_record.Result, SimulationResult::Fail) << "seed " << seed << " " << input.ToString() << "\n"
                                                              << WriteBoard(level.state.grid);
            ++count;
        }
    }
    EXPECT_GT(count, 500);
}

// The same board, input and generator give the same turn, on every machine and in every build. Whoever changes a rule
// on purpose puts in the digests that this prints.
TEST_F(Turns, StayAsTheyAre) {
    static constexpr struct {
        uint32_t seed;
        uint64_t digest;
    } expected[] = {{1, 582411839448134081u},  {2, 12274392291413966120u}, {3, 8096870048925789620u},
                    {4, 2754162678039745924u}, {5, 18344684111488348491u}, {6, 9867953282501447859u},
                    {7, 5502370626248484889u}, {8, 11790818237322369614u}};
    for (const auto& [seed, digest] : expected) {
        RandomLevel level(seed);
        RandomSystem choices(seed);
        std::string all;
        for (int turn = 0; turn < 4; ++turn) {
            const PlayerInput input = turn == 0 ? PlayerInputNone() : level.AnyInput(choices);
            _gravity.CreateSimulation(level.state, input, level.params, _record);
            all += _record.ToString() + WriteBoard(level.state.grid) + level.state.random.SeedToString();
        }
        const uint64_t now = DigestOf(all);
        EXPECT_EQ(now, digest) << "{" << seed << ", " << now << "u}";
    }
}

// The same for all that the assist measures and chooses.
TEST_F(Turns, StayAsTheyAreWithHelp) {
    std::string all;
    for (uint32_t seed = 1; seed <= 300; ++seed) {
        RandomLevel level(seed, seed % 3 == 0);
        level.params.KeepAssistLog = true;
        RandomSystem choices(seed);
        for (int turn = 0; turn < 4; ++turn) {
            const PlayerInput input = turn == 0 ? PlayerInputNone() : level.AnyInput(choices);
            _gravity.CreateSimulation(level.state, input, level.params, _record, &Help);
            for (const std::string& line : _record.AssistLog) all += line;
        }
        all += WriteBoard(level.state.grid) + level.state.random.SeedToString();
    }
    EXPECT_NE(all.find("[GRID: PPU="), std::string::npos);
    EXPECT_EQ(DigestOf(all), 12197414689980119976u);
}
