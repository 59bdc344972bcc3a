#include "app/Launcher.h"
#include "base/Clock.h"
#include "base/Random.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/assets/Kinds.h"
#include "engine/draw/Window.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Scene.h"
#include "hud/dialogs/LevelNarrativeController.h"
#include "level/LevelHand.h"
#include "level/modals/StartLevelController.h"
#include "player/PlayerProfileLocal.h"
#include "support/BenchScene.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <fstream>

namespace Zelk {

namespace {

double ResidentMegabytes() {
    size_t all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return double(resident) * double(getpagesize()) / 1e6;
}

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

// The way from the tap on Play to the first touch that a level takes, and all that the main thread does in its frames,
// but for what the graphics card does. The level is the first of this run, so only what its start window shows is
// loaded yet.
void FramesOfALevel(benchmark::State& state) {
    const auto folder = std::filesystem::temp_directory_path() / ("bench-level-" + std::to_string(getpid()));
    engine::Folders::SetWritable(folder);
    base::Clock::Simulate(base::Moment(std::chrono::sys_days(std::chrono::year(2026) / 5 / 1)));
    base::SetLogToConsole(false);
    base::Random::Shared() = base::Random(1);
    engine::Assets::Open(engine::Folders::Data());
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    engine::Window window({.width = 1080, .height = 1920});
    engine::Renderer renderer;
    engine::Scene scene;
    std::vector<double> frames;  // what the main thread computed in each
    double lastFrame = 0;        // with its waits for other threads
    const auto step = [&] {
        using Time = std::chrono::steady_clock;  // the game's own clocks stand still within a frame
        const auto begun = Time::now();
        const double computed = ThreadSeconds();
        scene.Step(1 / 60.0);
        engine::Drawing::Draw(renderer);
        frames.push_back(ThreadSeconds() - computed);
        lastFrame = std::chrono::duration<double>(Time::now() - begun).count();
        renderer.Render(window.PixelSize());
        glFinish();  // or a driver without a card would pile up work and memory
    };
    step();
    const double withoutGame = ResidentMegabytes();
    {
        LevelNarrativeController::IsMuted = true;
        PlayerProfileLocal::IsTutorialOnByDefault = false;
        Launcher launcher;
        while (!launcher.Game().HasStarted()) step();
        for (int i = 0; i < 60; i++) step();
        AudioProxy::SetInstances(nullptr, nullptr, nullptr);  // without speakers it decodes within the frame
        auto& start = LevelHand::Services().Resolve<IModalsBuilder>()->CreateModalView<StartLevelController>(
            ModalsType::LevelStart);
        start.SetupAsStartLevel("level1");
        start.ShowModal();
        for (int i = 0; i < 40; i++) step();
        static_cast<StartLevelViewPresenter*>(start.GetView())->PlayButtonClicked();

        // In simulated time a frame waits for what other threads load. What it takes beyond its sixtieth of a second
        // is time that a player would have waited too.
        double loading = 0, waited = 0;
        while (!LevelHand::Game() || LevelHand::Game()->IsInputLocked()) {
            const bool isLoading = !LevelHand::Game();
            step();
            if (isLoading) loading += lastFrame;
            waited += std::max(lastFrame, 1 / 60.0);
        }
        state.counters["to_first_input_s"] = waited;  // with the curtain and the reveal
        state.counters["loading_s"] = loading;
        frames.clear();

        LevelHand hand(step);
        for (auto _ : state) {
            LevelHand::Game()->DebugSetMovesLeft(20);
            if (!hand.Move(LevelHand::Aim::Waste)) state.SkipWithError("there is no move");
        }
        state.counters["resident_MB"] = ResidentMegabytes();
        state.counters["of_it_driver_MB"] = withoutGame;  // an empty window
        state.counters["of_it_pictures_MB"] = PictureMegabytes();
    }
    scene.Unload();
    std::filesystem::remove_all(folder);
    std::sort(frames.begin(), frames.end());
    state.counters["middle_ms"] = frames[frames.size() / 2] * 1000;
    state.counters["worst_of_100_ms"] = frames[frames.size() * 99 / 100] * 1000;
    state.counters["worst_ms"] = frames.back() * 1000;
}
BENCHMARK(FramesOfALevel)->Iterations(4)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace Zelk
