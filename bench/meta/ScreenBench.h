#pragma once

#include "support/RunningGame.h"
#include "ui/screens/IScreensBuilder.h"

#include <benchmark/benchmark.h>

#include <algorithm>

namespace Zelk {

// The frames of a screen without the graphics card's share, and the memory before, on and after it.
struct ScreenBench {
    ScreenType screen;
    std::function<void(IContext&)> prepare;  // at home
    std::function<void(int frame)> play;     // before each frame that is measured

    void Run(benchmark::State& state) const {
        RunningGame game(5);
        const auto show = [&](ScreenType type) {
            game.Service<IScreensBuilder>()->ShowScreen(type);
            while (game.Service<IScreensManager>()->IsTransitionInProgress()) game.Step();
            game.Rest(20);  // until what the change has let go of is deleted
        };
        state.counters["home_MB"] = MegabytesResident();
        prepare(game.Services());
        show(screen);

        int frame = 0;
        double longest = 0;
        for (auto _ : state) {
            const double seconds = game.Step([&] { play(frame++); }).main;
            longest = std::max(longest, seconds);
            state.SetIterationTime(seconds);
        }
        state.counters["longest_ms"] = longest * 1000;
        state.counters["screen_MB"] = MegabytesResident();
        show(ScreenType::EpisodeScreen);
        state.counters["home_again_MB"] = MegabytesResident();
        state.SetLabel("goals: 2 ms a frame, none above 8; 300 MB, and home's figure again afterwards");
    }
};

}  // namespace Zelk
