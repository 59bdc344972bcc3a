#include "support/RunningGame.h"

#include "ui/modals/IModalsManager.h"

#include <benchmark/benchmark.h>

namespace Zelk {

// What a player waits for after a win, in the game's own time: from the last swap to the button in the success window,
// with so many moves left for bonus time.
static void LastSwapToNext(benchmark::State& state) {
    RunningGame game(int(state.range(0)));
    game.IsDrawn = false;
    for (auto _ : state) {
        game.Play("push Level/Play; push Content/Play; board; moves " + std::to_string(state.range(1)) +
                  "; done; play 1");
        const double begun = base::Clock::Time();
        game.Service<IModalsManager>()->ModalShown.Add(
            &game, [&](ModalsController&) { state.counters["to_window_s"] = base::Clock::Time() - begun; });
        game.Play("until Go/Next");
        constexpr double rest = 20 / 60.0;  // for which that step watches the button
        state.SetIterationTime(base::Clock::Time() - begun - rest);
    }
    state.SetLabel("goal: 6 s");
}
BENCHMARK(LastSwapToNext)
    ->ArgNames({"level", "moves"})
    ->ArgsProduct({{12, 30}, {3, 8, 14}})
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kSecond);

}  // namespace Zelk
