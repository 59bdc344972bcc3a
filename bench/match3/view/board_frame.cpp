/*
 * Measures boards together with their view and playback. Each pass shows a board, simulates one
 * player move in full, then plays back the result while frames are timed one by one. The library's
 * own figure covers the whole pass, so the cost of a frame is found in the counters: the mean, the
 * longest, and the first frame with the board.
 */
#include "match3/playback/Match3SimulationPlayer.h"
#include "match3/rules/TileFactory.h"
#include "match3/view/GridController.h"
#include "support/BenchScene.h"

#include <benchmark/benchmark.h>

#include <cstdlib>

namespace Zelk {

namespace {

// Eleven by eleven cells, three colours, and everything goes off.
LevelState Heavy(SimulationInputParams& params) {
    LevelState level;
    level.grid = Grid(Grid::MaxDimensionX, Grid::MaxDimensionY);
    level.random.Reset(5);
    params.Settings = std::make_shared<SimulationSettings>();
    for (const TileKinds kind : {TileKinds::Green, TileKinds::Red, TileKinds::Blue}) params.UsedKinds.Add(kind);
    // Bombs fill each third diagonal, where (x + y) % 3 is 0; the other cells take the colour at
    // index (x + 2 * y) % 3. So (1, 2) is a bomb, and (1, 0) a simple tile of colour 1.
    for (int y = 0; y < level.grid.Height; y++)
        for (int x = 0; x < level.grid.Width; x++) {
            Cell& cell = level.grid.CreateCell({x, y});
            if (y + 1 == level.grid.Height) cell.Add(CellState::Spawner);
            const bool isBomb = (x + y) % 3 == 0;
            cell.AddTile(TileFactory::CreateTileByAsset(level.grid.TilesSpawnedCount++,
                                                        isBomb ? TileAsset::Bomb : TileAsset::Simple, {Creator::Loaded},
                                                        isBomb ? TileKinds::None : params.UsedKinds[(x + 2 * y) % 3]));
        }
    GoalState goals;
    goals.AddNewGoal(GoalType::Score, 1000000);
    level.goals.RefreshForLevel(goals);
    level.remainingMoves = 100;
    return level;
}

}  // namespace

// What the main thread computes for a frame: play, layout and the list of what to draw; not what the graphics card does
// with it.
void HeaviestCascade(benchmark::State& state) {
    BenchScene scene;
    auto& player = *scene.Show("board/Board").GetComponent<Match3SimulationPlayer>();
    SimulationInputParams params;
    const LevelState level = Heavy(params);
    double longest = 0, whole = 0, setUp = 0;
    int frames = 0;
    for (auto _ : state) {
        // The board is seen before it is played.
        setUp = std::max(setUp, scene.Frame([&] { player.RunInitializeBoardProcess(level, params); }));
        // Cell (6, 6) holds a bomb, since 12 % 3 is 0, so the double tap has something to set off.
        const auto turn = player.SimulateSync(PlayerInputDoubleTap({6, 6}));
        player.Play(turn);
        // At most 240 frames are timed; a shorter turn ends as soon as the player stops.
        for (int frame = 0; frame < 240 && player.IsPlaying(); frame++) {
            const double spent = scene.Frame();
            longest = std::max(longest, spent);
            whole += spent;
            frames++;
        }
    }
    state.counters["frame_ms"] = whole / frames * 1000;
    state.counters["longest_ms"] = longest * 1000;
    state.counters["set_up_ms"] = setUp * 1000;
    // Summed over all passes, as the mean above needs it, so it is not the length of one turn.
    state.counters["frames"] = frames;
}
BENCHMARK(HeaviestCascade)->Unit(benchmark::kMillisecond)->Iterations(5);

// Every kind on one board: first all idle, then two colour bombs hit them all.
void EveryKind(benchmark::State& state) {
    BenchScene scene;
    double setUp = 0, idle = 0, playing = 0, longest = 0;
    int idleFrames = 0, playingFrames = 0;
    for (auto _ : state) {
        engine::SceneObject& view = scene.Show("Menagerie");
        auto& player = *view.GetComponentInChildren<Match3SimulationPlayer>();
        setUp = std::max(setUp, scene.Frame());
        // The idle frames are timed before the swap, so the animation of play does not enter their
        // mean.
        for (int i = 0; i < 120; i++, idleFrames++) idle += scene.Frame();
        player.Play(player.SimulateSync(PlayerInputSwap({9, 10}, {10, 10})));
        for (int i = 0; i < 360 && player.IsPlaying(); i++, playingFrames++) {
            const double spent = scene.Frame();
            playing += spent;
            longest = std::max(longest, spent);
        }
        // Each pass shows a view of its own, so this one is removed before the next comes.
        view.Destroy();
    }
    state.counters["set_up_ms"] = setUp * 1000;
    state.counters["idle_ms"] = idle / idleFrames * 1000;
    // Keeps the division valid when no frame was played: 0 / 1 gives 0.
    state.counters["frame_ms"] = playing / std::max(playingFrames, 1) * 1000;
    state.counters["longest_ms"] = longest * 1000;
    state.counters["frames"] = playingFrames;
}
BENCHMARK(EveryKind)->Unit(benchmark::kMillisecond)->Iterations(2);

}  // namespace Zelk
