#include "base/Clock.h"
#include "core/context/IncrementalContext.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Window.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Scene.h"
#include "ui/Interface.h"
#include "ui/modals/ModalsManager.h"

#include <benchmark/benchmark.h>

using namespace Zelk;

// Opening a modal whose view is there: the call, and the frame in which it first shows with its list of what to draw,
// but not what the graphics card does with that. Two milliseconds at most.
static void OpenCachedModal(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    base::Clock::Simulate(base::Moment{});
    engine::Assets::Open(engine::Folders::Data());
    {
        engine::Window window({.width = 1080, .height = 1920});
        engine::Renderer renderer;
        engine::Scene scene;
        IncrementalContext context;
        Interface::AddTo(context);
        context.RegisterContext();
        auto& modal = context.Resolve<IModalsBuilder>()->CreateModalView(ModalsType::DebugModal);
        const auto open = [&] {
            modal.ShowModal();
            scene.Step(0.1);  // far enough for all of it to be seen
            engine::Drawing::Draw(renderer);
        };
        const auto close = [&] {
            renderer.Render({108, 192});
            modal.Hide();
            for (int i = 0; i < 30; i++) scene.Step(1 / 60.0);
        };
        for (int i = 0; i < 60; i++) scene.Step(1 / 60.0);
        open();  // its pictures and letters are loaded by that
        close();
        for (auto _ : state) {
            open();
            state.PauseTiming();
            if (!modal.IsVisible()) state.SkipWithError("it did not open");
            close();
            state.ResumeTiming();
        }
        scene.Unload();
        engine::Assets::Close();
    }
    base::Clock::Reset();
}
// What lies between the rounds takes far longer than what is measured.
BENCHMARK(OpenCachedModal)->Unit(benchmark::kMicrosecond)->Iterations(50);
