/*
 * Measures the main thread's work for opening the album in a running game, then looks whether the
 * card pictures are in memory while it is open and after it has closed. The time is added up by
 * hand from the cost of single frames, so closing the windows and resting between two rounds do
 * not count.
 */
#include "collection/CollectionResourceManager.h"
#include "collection/CollectionWindows.h"
#include "engine/assets/Bundles.h"
#include "support/RunningGame.h"
#include "ui/modals/IModalsManager.h"

#include <benchmark/benchmark.h>

#include <algorithm>

namespace Zelk {

// From the tap on the tab to the first picture of the album, with all four sets open.
static void OpenAlbum(benchmark::State& state) {
    RunningGame game(60);
    engine::Bundles::ReadInPlace();
    const auto modals = game.Service<IModalsManager>();
    const auto isOpen = [&] { return modals->IsShowingModal(ModalsType::CollectionMainModal); };
    double slowest = 0;
    for (auto _ : state) {
        modals->HideAllModals();
        game.Rest(60);
        // The request runs as part of this step, so its own cost is included.
        double seconds = game.Step([&] { game.Service<CollectionWindows>()->ShowCollectionsModal(); }).main;
        for (int frame = 0; frame < 600 && !isOpen(); frame++) seconds += game.Step().main;
        // One more frame, in which the window that now counts as open can be drawn.
        seconds += game.Step().main;
        if (!isOpen()) state.SkipWithError("the album did not open");
        state.SetIterationTime(seconds);
        // The reported time is a mean over ten rounds, in which a slow first opening would be hard
        // to see.
        slowest = std::max(slowest, seconds);
    }
    state.counters["slowest_ms"] = slowest * 1000;

    const auto pictures = game.Service<CollectionResourceManager>()->LoadCardsAtlases({"collection_set_1"});
    while (!pictures.IsDone()) game.Step();
    const auto areInMemory = [] { return engine::Bundles::IsInMemory(CollectionResourceManager::CardsBundle); };
    state.counters["pictures_while_open"] = areInMemory();
    modals->HideAllModals();
    game.Rest(60);
    state.counters["pictures_after_closing"] = areInMemory();
    state.SetLabel("goal: 50 ms, also the first time; pictures: 1 while open, 0 after closing");
}
BENCHMARK(OpenAlbum)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(10);

}  // namespace Zelk
