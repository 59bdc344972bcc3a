#include "core/context/IncrementalContext.h"
#include "support/BenchScene.h"
#include "ui/Interface.h"
#include "ui/modals/ModalsManager.h"

#include <benchmark/benchmark.h>

using namespace Zelk;

// Opening a modal whose view is there: the call, and the frame in which it first shows with its list of what to draw,
// but not what the graphics card does with that. Two milliseconds at most.
static void OpenCachedModal(benchmark::State& state) {
    BenchScene scene;
    IncrementalContext context;
    Interface::AddTo(context);
    context.RegisterContext();
    auto& modal = context.Resolve<IModalsBuilder>()->CreateModalView(ModalsType::GenericModal);
    // Far enough for all of it to be seen.
    const auto open = [&] { return scene.Frame([&] { modal.ShowModal(); }, 0.1); };
    const auto close = [&] {
        modal.Hide();
        for (int i = 0; i < 30; i++) scene.Frame();
    };
    for (int i = 0; i < 60; i++) scene.Frame();
    open();  // its pictures and letters are loaded by that
    close();
    for (auto _ : state) {
        state.SetIterationTime(open());
        if (!modal.IsVisible()) state.SkipWithError("it did not open");
        close();
    }
}
BENCHMARK(OpenCachedModal)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(50);
