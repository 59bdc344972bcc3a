#include "support/RunningGame.h"

#include "engine/ui/Touches.h"
#include "hud/frame/HudDoors.h"
#include "hud/top/TopBarCounters.h"
#include "store/shop/StoreGrid.h"
#include "ui/modals/IModalsManager.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace Zelk {

namespace {

// Opening the long store, and a frame while it scrolls.
void FrameInStore(benchmark::State& state) {
    RunningGame game(9);
    const auto modals = game.Service<IModalsManager>();
    const auto visit = [&] { VisitStore(game.Services(), {.mode = ShowMode::Immediate, .itemUid = "pack_day_trip"}); };
    // By the clock, as a player waits, from the end of a quick tap. In simulated time a frame would wait for all that
    // other threads load.
    constexpr double tap = 0.08;
    const auto now = [] { return SecondsOf(CLOCK_MONOTONIC); };
    engine::SceneObject& coins = *engine::Scene::Current().FindComponent<WalletTopBarWidget>()->Owner().Find("Body");
    base::Clock::Reset();
    game.IsDrawn = false;
    for (const char* opening : {"first_opening_ms", "later_opening_ms"}) {
        modals->HideAllModals();
        game.Rest();
        const double pressed = now();
        for (const auto& part : coins.Components()) {
            if (auto* finger = dynamic_cast<engine::PointerDownHandler*>(&*part)) finger->OnPointerDown({});
        }
        while (now() < pressed + tap) game.Step();
        const double begun = now();
        game.Step(visit);
        while (!modals->IsShowingModal(ModalsType::Store)) game.Step();
        state.counters[opening] = (now() - begun) * 1000;
        game.Rest();
    }
    game.IsDrawn = true;

    engine::RectTransform& list = *engine::Scene::Current().FindComponent<StoreGrid>()->Owner().Rect();
    float phase = 0;
    const auto scroll = [&] { list.SetAnchoredPosition({0, 400 - 400 * std::cos(phase += 0.05f)}); };
    for (auto _ : state) state.SetIterationTime(game.Step(scroll).main);
    state.SetLabel("goals: 1 ms a frame; it opens in 50 ms the first time, and later within a frame");
}
BENCHMARK(FrameInStore)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(600);

}  // namespace

}  // namespace Zelk
