#include "app/Launcher.h"
#include "base/Clock.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw/Window.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Scene.h"
#include "hud/frame/HudDoors.h"
#include "level/LevelHand.h"
#include "player/Journey.h"
#include "store/shop/StoreGrid.h"
#include "ui/audio/AudioProxy.h"
#include "ui/screens/IScreensManager.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

#include <cmath>

namespace Zelk {

namespace {

// Opening the long store, and a frame while it scrolls: all that the main thread does, but for the graphics card's
// share.
void FrameInStore(benchmark::State& state) {
    const auto folder = std::filesystem::temp_directory_path() / ("bench-store-" + std::to_string(getpid()));
    engine::Folders::SetWritable(folder);
    base::Clock::Simulate(base::Moment(std::chrono::sys_days(std::chrono::year(2026) / 5 / 1)));
    base::SetLogToConsole(false);
    engine::Assets::Open(engine::Folders::Data());
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    engine::Window window({.width = 270, .height = 480});
    engine::Renderer renderer;
    engine::Scene scene;
    const auto step = [&](const std::function<void()>& before = [] {}) {
        const auto begun = std::chrono::steady_clock::now();
        before();
        scene.Step(1 / 60.0);
        engine::Drawing::Draw(renderer);
        const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count();
        renderer.Render(window.PixelSize());
        return seconds;
    };
    const auto rest = [&] {
        for (int frame = 0; frame < 120; frame++) step();
    };
    {
        Journey::GoOnFrom(9);
        Launcher launcher;
        while (!launcher.Game().HasStarted()) step();
        IContext& game = LevelHand::Services();
        while (game.Resolve<IScreensManager>()->IsTransitionInProgress()) step();
        AudioProxy::SetInstances(nullptr, nullptr, nullptr);  // without speakers it decodes within the frame
        const auto modals = game.Resolve<IModalsManager>();

        for (const char* opening : {"first_opening_ms", "later_opening_ms"}) {
            modals->HideAllModals();
            rest();
            double seconds = step([&] { VisitStore(game, {.mode = ShowMode::Immediate, .itemUid = "pack_day_trip"}); });
            while (!modals->IsShowingModal(ModalsType::Store)) seconds += std::max(step(), 1 / 60.0);
            state.counters[opening] = seconds * 1000;
            rest();
        }

        engine::RectTransform& list = *scene.FindComponent<StoreGrid>()->Owner().Rect();
        float phase = 0;
        const auto scroll = [&] { list.SetAnchoredPosition({0, 400 - 400 * std::cos(phase += 0.05f)}); };
        for (auto _ : state) state.SetIterationTime(step(scroll));
    }
    std::filesystem::remove_all(folder);
    state.SetLabel("goals: 1 ms a frame; it opens in 50 ms the first time, and later within a frame");
}
BENCHMARK(FrameInStore)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(600);

}  // namespace

}  // namespace Zelk
