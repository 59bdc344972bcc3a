#include "app/Launcher.h"
#include "base/Clock.h"
#include "collection/CollectionResourceManager.h"
#include "collection/CollectionWindows.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Bundles.h"
#include "engine/assets/Folders.h"
#include "engine/draw/Window.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Scene.h"
#include "hud/popups/AutoPopupManager.h"
#include "player/Journey.h"
#include "player/PlayerProfileLocal.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsManager.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

namespace Zelk {

// From the tap on the tab to the first picture of the album, with all four sets open.
static void OpenAlbum(benchmark::State& state) {
    const auto folder = std::filesystem::temp_directory_path() / ("bench-album-" + std::to_string(getpid()));
    engine::Folders::SetWritable(folder);
    base::Clock::Simulate(base::Moment(std::chrono::sys_days(std::chrono::year(2026) / 5 / 1)));
    base::SetLogToConsole(false);
    engine::Assets::Open(engine::Folders::Data());
    engine::Bundles::ReadInPlace();
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    engine::Window window({.width = 270, .height = 480});
    engine::Renderer renderer;
    engine::Scene scene;
    const auto step = [&](int frames) {
        for (; frames > 0; frames--) scene.Step(1 / 60.0);
    };
    {
        Journey::GoOnFrom(60);
        AutoPopupManager::IsMuted = true;
        PlayerProfileLocal::IsTutorialOnByDefault = false;
        Launcher launcher;
        while (!launcher.Game().HasStarted()) step(1);
        step(300);
        engine::Drawing::Draw(renderer);  // else the first opening pays for the pictures and letters of home
        renderer.Render(window.PixelSize());
        AudioProxy::SetInstances(nullptr, nullptr, nullptr);  // without speakers it decodes within the frame
        IContext& game = launcher.Game().WidestContext();
        const auto modals = game.Resolve<IModalsManager>();
        double slowest = 0;
        for (auto _ : state) {
            modals->HideAllModals();
            step(60);
            const auto begun = std::chrono::steady_clock::now();
            game.Resolve<CollectionWindows>()->ShowCollectionsModal();
            for (int frame = 0; frame < 600 && !modals->IsShowingModal(ModalsType::CollectionMainModal); frame++)
                step(1);
            step(1);
            engine::Drawing::Draw(renderer);
            const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count();
            renderer.Render(window.PixelSize());
            if (!modals->IsShowingModal(ModalsType::CollectionMainModal)) state.SkipWithError("the album did not open");
            state.SetIterationTime(seconds);
            slowest = std::max(slowest, seconds);
        }
        state.counters["slowest_ms"] = slowest * 1000;

        const auto pictures = game.Resolve<CollectionResourceManager>()->LoadCardsAtlases({"collection_set_1"});
        while (!pictures.IsDone()) step(1);
        const auto areInMemory = [] { return engine::Bundles::IsInMemory(CollectionResourceManager::CardsBundle); };
        state.counters["pictures_while_open"] = areInMemory();
        modals->HideAllModals();
        step(60);
        state.counters["pictures_after_closing"] = areInMemory();
    }
    std::filesystem::remove_all(folder);
    state.SetLabel("goal: 50 ms, also the first time; pictures: 1 while open, 0 after closing");
}
BENCHMARK(OpenAlbum)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(10);

}  // namespace Zelk
