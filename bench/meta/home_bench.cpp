#include "../engine/Allocations.cpp"  // this program counts them too
#include "app/Launcher.h"
#include "base/Clock.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw/Window.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Scene.h"
#include "hud/dialogs/LevelNarrativeController.h"
#include "level/LevelHand.h"
#include "level/LevelStarter.h"
#include "player/Journey.h"
#include "player/PlayerProfileLocal.h"
#include "ui/audio/AudioProxy.h"
#include "ui/screens/IScreensManager.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

namespace Zelk {

namespace {

// The way home from a level, and a frame at home: all that the main thread does, but for the graphics card's share.
void FrameAtHome(benchmark::State& state) {
    const auto folder = std::filesystem::temp_directory_path() / ("bench-home-" + std::to_string(getpid()));
    engine::Folders::SetWritable(folder);
    base::Clock::Simulate(base::Moment(std::chrono::sys_days(std::chrono::year(2026) / 5 / 1)));
    base::SetLogToConsole(false);
    engine::Assets::Open(engine::Folders::Data());
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    engine::Window window({.width = 270, .height = 480});
    engine::Renderer renderer;
    engine::Scene scene;
    long allocations = 0, allocatingFrames = 0;
    const auto step = [&] {
        const long before = engine::Allocations();
        const auto begun = std::chrono::steady_clock::now();
        scene.Step(1 / 60.0);
        engine::Drawing::Draw(renderer);
        const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count();
        const long taken = engine::Allocations() - before;
        allocations += taken;
        allocatingFrames += taken > 0;
        renderer.Render(window.PixelSize());
        return seconds;
    };
    {
        Journey::GoOnFrom(9);  // the airfield lacks only its photograph
        LevelNarrativeController::IsMuted = true;
        PlayerProfileLocal::IsTutorialOnByDefault = false;
        Launcher launcher;
        while (!launcher.Game().HasStarted()) step();
        const auto screens = LevelHand::Services().Resolve<IScreensManager>();
        while (screens->IsTransitionInProgress()) step();
        AudioProxy::SetInstances(nullptr, nullptr, nullptr);  // without speakers it decodes within the frame
        LevelHand::Services().Resolve<LevelStarter>()->StartLevel("level9");
        while (screens->IsTransitionInProgress()) step();

        double waited = 0, loading = 0;
        LevelHand::Services().Resolve<IScreensBuilder>()->ShowScreen(ScreenType::EpisodeScreen);
        while (screens->IsTransitionInProgress()) {
            const double seconds = step();
            waited += std::max(seconds, 1 / 60.0);
            loading += seconds;
        }
        state.counters["to_home_s"] = waited;
        state.counters["loading_s"] = loading;

        for (int frame = 0; frame < 1200; frame++) step();  // until all that lives there has moved once
        allocations = allocatingFrames = 0;
        for (auto _ : state) state.SetIterationTime(step());
        // Home itself takes none. These ten seconds hold two probes of the connection, of about twenty each.
        state.counters["allocations"] = double(allocations);
        state.counters["allocating_frames"] = double(allocatingFrames);
    }
    std::filesystem::remove_all(folder);
    state.SetLabel("goals: 1 ms a frame, no allocations but the probes; home in 1.5 s, of it loading 0.25 s");
}
BENCHMARK(FrameAtHome)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(600);

}  // namespace

}  // namespace Zelk
