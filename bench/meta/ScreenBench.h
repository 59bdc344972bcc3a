#pragma once

#include "app/Launcher.h"
#include "base/Clock.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw/Window.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Scene.h"
#include "level/LevelHand.h"
#include "player/Journey.h"
#include "support/BenchScene.h"
#include "ui/audio/AudioProxy.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

#include <ctime>
#include <fstream>

namespace Zelk {

// The frames of a screen without the graphics card's share, and the memory before, on and after it.
struct ScreenBench {
    ScreenType screen;
    std::function<void(IContext&)> prepare;  // at home
    std::function<void(int frame)> play;     // before each frame that is measured

    static double MegabytesResident() {
        double pages = 0, resident = 0;
        std::ifstream("/proc/self/statm") >> pages >> resident;
        return resident * double(sysconf(_SC_PAGESIZE)) / 1e6;
    }

    void Run(benchmark::State& state) const {
        const auto folder = std::filesystem::temp_directory_path() / ("bench-screen-" + std::to_string(getpid()));
        engine::Folders::SetWritable(folder);
        base::Clock::Simulate(base::Moment(std::chrono::sys_days(std::chrono::year(2026) / 5 / 1)));
        base::SetLogToConsole(false);
        engine::Assets::Open(engine::Folders::Data());
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        engine::Window window({.width = 270, .height = 480});
        engine::Renderer renderer;
        engine::Scene scene;
        double longest = 0;
        const auto step = [&] {
            const double begun = ThreadSeconds();
            scene.Step(1 / 60.0);
            engine::Drawing::Draw(renderer);
            const double seconds = ThreadSeconds() - begun;
            longest = std::max(longest, seconds);
            renderer.Render(window.PixelSize());
            window.Show();  // or a driver without a card would pile up work and memory
            return seconds;
        };
        {
            Journey::GoOnFrom(5);
            Launcher launcher;
            while (!launcher.Game().HasStarted()) step();
            IContext& services = LevelHand::Services();
            const auto show = [&](ScreenType screen) {
                const auto screens = services.Resolve<IScreensManager>();
                while (screens->IsTransitionInProgress()) step();
                services.Resolve<IScreensBuilder>()->ShowScreen(screen);
                while (screens->IsTransitionInProgress()) step();
                for (int frame = 0; frame < 20; frame++) step();  // until what the change has let go of is deleted
            };
            AudioProxy::SetInstances(nullptr, nullptr, nullptr);  // without speakers it decodes within the frame
            show(ScreenType::EpisodeScreen);
            for (int frame = 0; frame < 120; frame++) step();  // until the HUD has come in
            state.counters["home_MB"] = MegabytesResident();
            prepare(services);
            show(screen);

            int frame = 0;
            longest = 0;
            for (auto _ : state) {
                play(frame++);
                state.SetIterationTime(step());
            }
            state.counters["longest_ms"] = longest * 1000;
            state.counters["screen_MB"] = MegabytesResident();
            show(ScreenType::EpisodeScreen);
            state.counters["home_again_MB"] = MegabytesResident();
        }
        std::filesystem::remove_all(folder);
        state.SetLabel("goals: 2 ms a frame, none above 8; 300 MB, and home's figure again afterwards");
    }
};

}  // namespace Zelk
