#include "base/Clock.h"
#include "core/IncrementalContext.h"
#include "engine/app/App.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "ui/Interface.h"
#include "ui/modals/ModalsManager.h"

#include <benchmark/benchmark.h>

using namespace Zelk;

// Opening a modal whose view is there: the call, and the frame in which it first shows. Two milliseconds at most.
static void OpenCachedModal(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    base::Clock::Simulate(base::Moment{});
    engine::Assets::Open(engine::Folders::Data());
    {
        engine::App app({1080, 1920, true});
        IncrementalContext context;
        Interface::AddTo(context);
        context.RegisterContext();
        auto& modal = context.Resolve<IModalsBuilder>()->CreateModalView(ModalsType::DebugModal);
        for (int i = 0; i < 60; i++) app.Step(1 / 60.0);
        for (auto _ : state) {
            modal.ShowModal();
            app.Step(1 / 60.0);
            state.PauseTiming();
            if (!modal.IsVisible()) state.SkipWithError("it did not open");
            modal.Hide();
            for (int i = 0; i < 30; i++) app.Step(1 / 60.0);
            state.ResumeTiming();
        }
    }
    base::Clock::Reset();
}
// Each round also draws the frames in which it leaves, which takes far longer than what is measured.
BENCHMARK(OpenCachedModal)->Unit(benchmark::kMicrosecond)->Iterations(20);
