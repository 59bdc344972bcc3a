/*
 * Measures the rules of the board without any view: playing out single moves, with and without
 * assist, and searching for moves and matches. Level builds a settled board; PlayEveryMove lists
 * its moves and lets the gravity system play each on a copy, so the original stays as it was. The
 * replaced global new and delete count allocations for the program, which shows whether a turn
 * gets by with the memory it already has.
 */
#include "match3/rules/TileFactory.h"
#include "match3/rules/search/SearchMatchesSystem.h"
#include "match3/rules/turn/GravitySystem.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

using namespace Zelk;

static long allocations = 0;

// The default array and nothrow forms call this one, so they are counted too. The memory comes
// from malloc, which is why both deletes below use free.
[[gnu::noinline]] void* operator new(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace {

// A board of the usual size with the usual sorts of goals, at rest.
struct Level {
    LevelState state;
    SimulationInputParams params;

    Level() {
        const auto settings = std::make_shared<SimulationSettings>();
        for (const DamageSource source : {DamageSource::Propeller, DamageSource::PropellerCombo}) {
            settings->MechanicTargeting[source].WeightTable.fill(1);
            settings->MechanicTargeting[source].GoalWeightTable.fill(10);
        }
        settings->Spawners = {{.TilesSettings = {{.Kind = TileKinds::Undefined}}}};
        params.Settings = settings;
        params.UsedKinds = {TileKinds::Green, TileKinds::Yellow, TileKinds::Blue, TileKinds::Red, TileKinds::Purple};
        // A fixed seed, so that each run plays the same board.
        state.random.Reset(7);
        state.grid = Grid(9, 9);
        for (int y = 0; y < 9; ++y)
            for (int x = 0; x < 9; ++x) {
                Cell& cell = state.grid.CreateCell({x, y});
                if (y == 8) cell.Add(CellState::Spawner);
                // Three rows of nine cells give 27 backgrounds, the number that the goal below
                // asks for.
                if (y < 3) {
                    cell.Add(CellState::BackOne);
                    cell.BackgroundCount = 1;
                }
                cell.Tile =
                    TileFactory::CreateTileByAsset(state.grid.TilesSpawnedCount++, TileAsset::Simple, {},
                                                   params.UsedKinds[state.random.Next(params.UsedKinds.Count())]);
            }
        GoalState goals;
        goals.AddNewGoal(GoalType::Score, 1000000);
        goals.AddNewGoal(GoalType::Red, 500);
        goals.AddNewGoal(GoalType::Backgrounds, 27);
        state.goals.RefreshForLevel(goals);
        GameSimulation record;
        // The tiles were drawn at random and may already match. This turn without a move lets them
        // resolve, so the measured moves start from rest; its record is not kept.
        GravitySystem().CreateSimulation(state, PlayerInputNone(), params, record);
    }
};

// Every move of a board in turn, each on its own copy. Nothing is allocated once the memory has grown.
void PlayEveryMove(benchmark::State& state, const Level& level, const AssistParamsProvider* assist) {
    SearchMatchesSystem::Moves moves;
    SearchMatchesSystem::SearchForAllPossibleMoves(level.state.grid, moves);
    GravitySystem gravity;
    GameSimulation record;
    // Declared outside the lambda, so that assigning the level to it can reuse its memory from
    // turn to turn.
    LevelState trial;
    const auto play = [&](size_t move) {
        trial = level.state;
        gravity.CreateSimulation(trial, SearchMatchesSystem::ToPlayerInput(moves[move]), level.params, record, assist);
    };
    // Each move is played once uncounted, so that buffers have grown to what the moves need before
    // the count is read.
    for (size_t move = 0; move < moves.size(); ++move) play(move);
    const long before = allocations;
    size_t next = 0;
    // With 20 moves, turn 20 starts again at move 0. The board must offer at least one move, as
    // the remainder is taken by their number.
    for (auto _ : state) play(next++ % moves.size());
    const long made = allocations - before;
    // This is the sum over the whole run, not a mean per turn, so even a single allocation shows.
    state.counters["allocations"] = static_cast<double>(made);
    state.counters["moves"] = static_cast<double>(moves.size());
}

}  // namespace

static void TrialTurn(benchmark::State& state) {
    PlayEveryMove(state, Level(), nullptr);
    state.SetLabel("goal: 60 us, no allocations");
}
BENCHMARK(TrialTurn)->Unit(benchmark::kMicrosecond);

// The same with the assist, which weighs 40 choices of colours whenever new tiles have come to rest.
static void AssistedTurn(benchmark::State& state) {
    Level level;
    level.params.LevelStart = AssistState(level.state.goals.OriginalGoals(), level.state.grid);
    const AimingValues aim{.WinLossModifier = 1, .AutomatchHelpThreshold = 1};
    const AssistRules rules{.AimingToWin = aim,
                            .AimingToLose = aim,
                            .HelpLevels = {{.Threshold = -1, .GridIndex = 0.5f}},
                            .MaxAutomatches = 1,
                            .SimulationsToRun = 40};
    // The arguments are ignored, so each call gives the same values. The result points to the
    // local rules, which must outlive the call of PlayEveryMove.
    const AssistParamsProvider provider = [&](int, const AssistState&, const AssistState&) {
        return AssistParams{.Config = &rules, .WinValue = 0.5f, .LossValue = 0.6f};
    };
    PlayEveryMove(state, level, &provider);
    state.SetLabel("goal: 400 us");
}
BENCHMARK(AssistedTurn)->Unit(benchmark::kMicrosecond);

static void FindAllMoves(benchmark::State& state) {
    const Level level;
    SearchMatchesSystem::Moves moves;
    for (auto _ : state) {
        moves.clear();
        SearchMatchesSystem::SearchForAllPossibleMoves(level.state.grid, moves);
    }
}
BENCHMARK(FindAllMoves)->Unit(benchmark::kMicrosecond);

static void FindMatches(benchmark::State& state) {
    const Level level;
    SearchMatchesSystem::Matches matches;
    for (auto _ : state) {
        matches.clear();
        SearchMatchesSystem::FindAllMatches(level.state.grid, matches);
    }
}
BENCHMARK(FindMatches);
