#include "match3/rules/TileFactory.h"
#include "match3/rules/search/SearchMatchesSystem.h"
#include "match3/rules/turn/GravitySystem.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

using namespace Zelk;

static long allocations = 0;

[[gnu::noinline]] void* operator new(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace {

// A board of the usual size, at rest.
struct Level {
    LevelState state;
    SimulationInputParams params;

    Level() {
        params.Settings = std::make_shared<SimulationSettings>();
        params.UsedKinds = {TileKinds::Green, TileKinds::Yellow, TileKinds::Blue, TileKinds::Red, TileKinds::Purple};
        state.random.Reset(7);
        state.grid = Grid(9, 9);
        for (int y = 0; y < 9; ++y)
            for (int x = 0; x < 9; ++x) {
                Cell& cell = state.grid.CreateCell({x, y});
                if (y == 8) cell.Add(CellState::Spawner);
                cell.Tile =
                    TileFactory::CreateTileByAsset(state.grid.TilesSpawnedCount++, TileAsset::Simple, {},
                                                   params.UsedKinds[state.random.Next(params.UsedKinds.Count())]);
            }
        GoalState goals;
        goals.AddNewGoal(GoalType::Score, 1000000);
        state.goals.RefreshForLevel(goals);
        GameSimulation record;
        GravitySystem().CreateSimulation(state, PlayerInputNone(), params, record);
    }
};

}  // namespace

// Every move of a board in turn, each on its own copy. A turn may cost 60 µs, and nothing is allocated once the memory
// has grown.
static void TrialTurn(benchmark::State& state) {
    const Level level;
    SearchMatchesSystem::Moves moves;
    SearchMatchesSystem::SearchForAllPossibleMoves(level.state.grid, moves);
    GravitySystem gravity;
    GameSimulation record;
    LevelState trial;
    const auto play = [&](size_t move) {
        trial = level.state;
        gravity.CreateSimulation(trial, SearchMatchesSystem::ToPlayerInput(moves[move]), level.params, record);
    };
    for (size_t move = 0; move < moves.size(); ++move) play(move);
    const long before = allocations;
    size_t next = 0;
    for (auto _ : state) play(next++ % moves.size());
    state.counters["allocations"] = static_cast<double>(allocations - before);
    state.counters["moves"] = static_cast<double>(moves.size());
}
BENCHMARK(TrialTurn)->Unit(benchmark::kMicrosecond);

// The same with the assist, which weighs 40 choices of colours whenever new tiles have come to rest: at most 400 µs.
static void AssistedTurn(benchmark::State& state) {
    Level level;
    level.params.LevelStart = AssistState(level.state.goals.OriginalGoals(), level.state.grid);
    const AimingValues aim{.WinLossModifier = 1, .AutomatchHelpThreshold = 1};
    const AssistRules rules{.AimingToWin = aim,
                            .AimingToLose = aim,
                            .HelpLevels = {{.Threshold = -1, .GridIndex = 0.5f}},
                            .MaxAutomatches = 1,
                            .SimulationsToRun = 40};
    const AssistParamsProvider provider = [&](int, const AssistState&, const AssistState&) {
        return AssistParams{.Config = &rules, .WinValue = 0.5f, .LossValue = 0.6f};
    };
    SearchMatchesSystem::Moves moves;
    SearchMatchesSystem::SearchForAllPossibleMoves(level.state.grid, moves);
    GravitySystem gravity;
    GameSimulation record;
    LevelState trial;
    size_t next = 0;
    for (auto _ : state) {
        trial = level.state;
        const PlayerInput input = SearchMatchesSystem::ToPlayerInput(moves[next++ % moves.size()]);
        gravity.CreateSimulation(trial, input, level.params, record, &provider);
    }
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
