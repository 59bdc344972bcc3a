#include "app/Launcher.h"
#include "base/Clock.h"
#include "base/Random.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/scene/Scene.h"
#include "level/LevelHand.h"
#include "level/LevelStarter.h"
#include "ui/audio/AudioProxy.h"
#include "ui/core/ContextedUiBehaviour.h"

#include <benchmark/benchmark.h>

#include <numeric>

namespace Zelk {

namespace {

struct Traveller : ContextedUiBehaviour {
    void InitWithContextInternal(IContext& context) override { context.Resolve<LevelStarter>()->StartLevel("level5"); }
};

// All that the main thread does in the frames of a level in play, drawing left out, and the way from the tap on a level
// to the first touch that it takes.
void FramesOfALevel(benchmark::State& state) {
    const auto folder = std::filesystem::temp_directory_path() / "bench-level";
    std::filesystem::remove_all(folder);
    engine::Folders::SetWritable(folder);
    base::Clock::Simulate(base::Moment(std::chrono::sys_days(std::chrono::year(2026) / 5 / 1)));
    base::SetLogToConsole(false);
    base::Random::Shared() = base::Random(1);
    engine::Assets::Open(engine::Folders::Data());
    engine::Scene scene;
    std::vector<double> frames;
    const auto step = [&] {
        using Time = std::chrono::steady_clock;  // the game's own clocks stand still within a frame
        const auto begun = Time::now();
        scene.Step(1 / 60.0);
        frames.push_back(std::chrono::duration<double>(Time::now() - begun).count());
    };
    {
        Launcher launcher;
        while (!launcher.Game().HasStarted()) step();
        for (int i = 0; i < 120; i++) step();
        AudioProxy::SetInstances(nullptr, nullptr, nullptr);  // without speakers it decodes within the frame
        engine::SceneObject::Create("Traveller").AddComponent<Traveller>();
        frames.clear();
        while (!LevelHand::Game() || LevelHand::Game()->IsInputLocked()) step();
        state.counters["start_s"] = double(frames.size()) / 60;  // of game time, with the curtain
        state.counters["loading_ms"] = std::accumulate(frames.begin(), frames.end(), 0.0) * 1000;
        frames.clear();

        LevelHand hand(step);
        for (auto _ : state) {
            if (!hand.Move(LevelHand::Aim::Waste)) state.SkipWithError("there is no move");
        }
    }
    scene.Unload();
    std::sort(frames.begin(), frames.end());
    state.counters["middle_ms"] = frames[frames.size() / 2] * 1000;
    state.counters["worst_of_100_ms"] = frames[frames.size() * 99 / 100] * 1000;
    state.counters["worst_ms"] = frames.back() * 1000;
}
BENCHMARK(FramesOfALevel)->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace Zelk
