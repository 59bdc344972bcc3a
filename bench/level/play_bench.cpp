#include "engine/assets/Kinds.h"
#include "level/LevelHand.h"
#include "level/modals/StartLevelController.h"
#include "support/RunningGame.h"
#include "ui/modals/IModalsBuilder.h"

#include <benchmark/benchmark.h>

#include <algorithm>

namespace Zelk {

namespace {

// Without their reduced copies. A driver that draws in software keeps them in the process; a graphics card does not.
double PictureMegabytes() {
    double bytes = 0;
    for (const std::string& name : engine::Assets::Names<engine::Texture>()) {
        const auto slot = engine::FindAsset(engine::AssetKindOf<engine::Texture>(), name);
        if (const auto* page = static_cast<engine::Texture*>(slot->value.get()))
            bytes += 4.0 * page->Width() * page->Height();
    }
    return bytes / 1e6;
}

double MegabytesOfAnEmptyWindow() {
    BenchScene scene;
    scene.Frame();
    return MegabytesResident();
}

// The way from the tap on Play to the first touch that a level takes, and all that the main thread does in its frames,
// but for what the graphics card does. The level is the first of this run, so only what its start window shows is
// loaded yet.
void FramesOfALevel(benchmark::State& state) {
    state.counters["of_it_driver_MB"] = MegabytesOfAnEmptyWindow();
    RunningGame game(1, {}, {1080, 1920});
    auto& start = game.Service<IModalsBuilder>()->CreateModalView<StartLevelController>(ModalsType::LevelStart);
    start.SetupAsStartLevel("level1");
    start.ShowModal();
    game.Rest(40);
    static_cast<StartLevelViewPresenter*>(start.GetView())->PlayButtonClicked();

    // In simulated time a frame waits for what other threads load. What it takes beyond its sixtieth of a second is
    // time that a player would have waited too.
    double loading = 0, waited = 0;
    while (!LevelHand::Game() || LevelHand::Game()->IsInputLocked()) {
        const bool isLoading = !LevelHand::Game();
        const double seconds = game.Step().wall;
        if (isLoading) loading += seconds;
        waited += std::max(seconds, 1 / 60.0);
    }
    state.counters["to_first_input_s"] = waited;  // with the curtain and the reveal
    state.counters["loading_s"] = loading;

    std::vector<double> frames;  // what the main thread computed in each
    LevelHand hand([&] { frames.push_back(game.Step().main); });
    for (auto _ : state) {
        LevelHand::Game()->DebugSetMovesLeft(20);
        if (!hand.Move(LevelHand::Aim::Waste)) state.SkipWithError("there is no move");
    }
    state.counters["resident_MB"] = MegabytesResident();
    state.counters["of_it_pictures_MB"] = PictureMegabytes();
    std::sort(frames.begin(), frames.end());
    state.counters["middle_ms"] = frames[frames.size() / 2] * 1000;
    state.counters["worst_of_100_ms"] = frames[frames.size() * 99 / 100] * 1000;
    state.counters["worst_ms"] = frames.back() * 1000;
}
BENCHMARK(FramesOfALevel)->Iterations(4)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace Zelk
