#include "base/Clock.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw/Window.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "match3/playback/Match3SimulationPlayer.h"
#include "match3/rules/TileFactory.h"
#include "match3/view/GridController.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <ctime>

namespace Zelk {

namespace {

// Eleven by eleven cells, three colours, and everything goes off.
LevelState Heavy(SimulationInputParams& params) {
    LevelState level;
    level.grid = Grid(Grid::MaxDimensionX, Grid::MaxDimensionY);
    level.random.Reset(5);
    params.Settings = std::make_shared<SimulationSettings>();
    for (const TileKinds kind : {TileKinds::Green, TileKinds::Red, TileKinds::Blue}) params.UsedKinds.Add(kind);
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

// Other programs do not count.
double ThreadSeconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

}  // namespace

// What the main thread computes for a frame: play, layout and the list of what to draw; not what the graphics card does
// with it.
void HeaviestCascade(benchmark::State& state) {
    using namespace engine;
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    base::Clock::Simulate({});
    Assets::Open(Folders::Data());
    Window window({.width = 1080, .height = 1920});
    Renderer renderer;
    Scene scene;
    SceneObject& canvas = SceneObject::Create("Canvas").AddComponent<Canvas>().Owner();
    SceneObject& view = Asset<Template>("board/Board")->Instantiate(&canvas);
    auto& player = *view.GetComponent<Match3SimulationPlayer>();
    SimulationInputParams params;
    const LevelState level = Heavy(params);
    double longest = 0, whole = 0, setUp = 0;
    int frames = 0;
    for (auto _ : state) {
        const double begin = ThreadSeconds();
        player.RunInitializeBoardProcess(level, params);
        // The board is seen before it is played.
        scene.Step(1.0 / 60);
        Drawing::Draw(renderer);
        setUp = std::max(setUp, ThreadSeconds() - begin);
        renderer.Render(window.PixelSize());
        const auto turn = player.SimulateSync(PlayerInputDoubleTap({6, 6}));
        player.Play(turn);
        for (int frame = 0; frame < 240 && player.IsPlaying(); frame++) {
            const double start = ThreadSeconds();
            scene.Step(1.0 / 60);
            Drawing::Draw(renderer);
            const double spent = ThreadSeconds() - start;
            renderer.Render(window.PixelSize());
            longest = std::max(longest, spent);
            whole += spent;
            frames++;
        }
    }
    state.counters["frame_ms"] = whole / frames * 1000;
    state.counters["longest_ms"] = longest * 1000;
    state.counters["set_up_ms"] = setUp * 1000;
    state.counters["frames"] = frames;
}
BENCHMARK(HeaviestCascade)->Unit(benchmark::kMillisecond)->Iterations(5);

// Every kind on one board: first all idle, then two colour bombs hit them all.
void EveryKind(benchmark::State& state) {
    using namespace engine;
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    base::Clock::Simulate({});
    Assets::Open(Folders::Data());
    Window window({.width = 1080, .height = 1920});
    Renderer renderer;
    Scene scene;
    SceneObject& canvas = SceneObject::Create("Canvas").AddComponent<Canvas>().Owner();
    const auto frame = [&] {
        const double start = ThreadSeconds();
        scene.Step(1.0 / 60);
        Drawing::Draw(renderer);
        const double spent = ThreadSeconds() - start;
        renderer.Render(window.PixelSize());
        return spent;
    };
    double setUp = 0, idle = 0, playing = 0, longest = 0;
    int idleFrames = 0, playingFrames = 0;
    for (auto _ : state) {
        SceneObject& view = Asset<Template>("Menagerie")->Instantiate(&canvas);
        auto& player = *view.GetComponentInChildren<Match3SimulationPlayer>();
        setUp = std::max(setUp, frame());
        for (int i = 0; i < 120; i++, idleFrames++) idle += frame();
        player.Play(player.SimulateSync(PlayerInputSwap({9, 10}, {10, 10})));
        for (int i = 0; i < 360 && player.IsPlaying(); i++, playingFrames++) {
            const double spent = frame();
            playing += spent;
            longest = std::max(longest, spent);
        }
        view.Destroy();
    }
    state.counters["set_up_ms"] = setUp * 1000;
    state.counters["idle_ms"] = idle / idleFrames * 1000;
    state.counters["frame_ms"] = playing / std::max(playingFrames, 1) * 1000;
    state.counters["longest_ms"] = longest * 1000;
    state.counters["frames"] = playingFrames;
}
BENCHMARK(EveryKind)->Unit(benchmark::kMillisecond)->Iterations(2);

}  // namespace Zelk
