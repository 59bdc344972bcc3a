#include "../engine/Allocations.cpp"  // this program counts them too
#include "level/LevelStarter.h"
#include "support/RunningGame.h"
#include "ui/screens/IScreensBuilder.h"

#include <benchmark/benchmark.h>

#include <algorithm>

namespace Zelk {

namespace {

// The way home from a level, and a frame at home: all that the main thread does, but for the graphics card's share.
void FrameAtHome(benchmark::State& state) {
    RunningGame game(9);  // the airfield lacks only its photograph
    const auto screens = game.Service<IScreensManager>();
    game.Service<LevelStarter>()->StartLevel("level9");
    while (screens->IsTransitionInProgress()) game.Step();

    double waited = 0, loading = 0;
    game.Service<IScreensBuilder>()->ShowScreen(ScreenType::EpisodeScreen);
    while (screens->IsTransitionInProgress()) {
        const double seconds = game.Step().wall;
        waited += std::max(seconds, 1 / 60.0);
        loading += seconds;
    }
    state.counters["to_home_s"] = waited;
    state.counters["loading_s"] = loading;

    game.Rest(1200);  // until all that lives there has moved once
    long allocations = 0, allocatingFrames = 0;
    for (auto _ : state) {
        const long before = engine::Allocations();
        state.SetIterationTime(game.Step().main);
        const long taken = engine::Allocations() - before;
        allocations += taken;
        allocatingFrames += taken > 0;
    }
    // Home itself takes none. These ten seconds hold two probes of the connection, of about twenty each.
    state.counters["allocations"] = double(allocations);
    state.counters["allocating_frames"] = double(allocatingFrames);
    state.SetLabel("goals: 1 ms a frame, no allocations but the probes; home in 1.5 s, of it loading 0.25 s");
}
BENCHMARK(FrameAtHome)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(600);

}  // namespace

}  // namespace Zelk
