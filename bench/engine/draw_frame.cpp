/*
 * Times what the main thread spends on recording sprites and text, on laying text out and on
 * taking over a picture loaded elsewhere. The benchmarks share one stage with a window, renderer,
 * camera and three sprites, built on first use and kept until the program ends. The two recording
 * benchmarks put their draws between Begin and End and then call Render with the clock paused, so
 * pixels do not enter the time. The others touch the stage just so that it exists before their
 * loops start.
 */
#include "Allocations.h"
#include "engine/draw/Graphics.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Uploads.h"
#include "engine/draw/Window.h"
#include "engine/text/TextBlock.h"
#include "support/BenchScene.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <thread>

namespace engine {

namespace {

struct Stage {
    // The comma expression sets the variable before the window is constructed; the last argument 0
    // leaves a driver chosen from outside in force.
    Stage() : window((setenv("SDL_VIDEODRIVER", "offscreen", 0), Window::Options{.width = 1080, .height = 1920})) {
        camera.projection = Matrix::Orthographic({0, 0, 1080, 1920});
        camera.clear = Black;
        for (int i = 0; i < 3; ++i) {
            const auto atlas = std::make_shared<Texture>(Bitmap(256, 256, {1, 1, 1, 0.5f}));
            sprites.push_back(Sprite::Of(atlas, {float(i) * 64, 0, 64, 64}));
            sprites.back().border = {16, 16, 16, 16};
        }
    }

    // Members are built in this order, so the window exists before the renderer and before the
    // textures made in the constructor's body.
    Window window;
    Renderer renderer;
    CameraView camera;
    std::vector<Sprite> sprites;
};

Stage& TheStage() {
    static auto* stage = new Stage;
    return *stage;
}

// What the main thread does before pixels are drawn: 1,500 sprites on three layers, 300 pictures of the UI.
void RecordFrame(benchmark::State& state) {
    Stage& stage = TheStage();
    Renderer& renderer = stage.renderer;
    long frames = 0, before = 0;
    for (auto _ : state) {
        // The first frames find out how much room is needed.
        if (frames++ == 2) before = Allocations();
        for (int layer = 0; layer < 3; ++layer) {
            renderer.Begin(stage.camera);
            for (int i = 0; i < 500; ++i) {
                // There are 25 sprites to a row: number 499 lands at x = 24 * 40 = 960 and y = 19
                // * 80 = 1520, still inside the camera's 1080 by 1920.
                const Vec3 place{float(i % 25) * 40, float(i / 25) * 80, 0};
                renderer.Draw(stage.sprites[std::size_t(layer)], Matrix::Transform(place, {}, {0.5f, 0.5f, 1}));
            }
            renderer.End();
        }
        renderer.Begin(stage.camera);
        for (int i = 0; i < 300; ++i) {
            renderer.Draw(stage.sprites[std::size_t(i / 100)], {0, 0, 30, 30},
                          Matrix::Translation({float(i % 20) * 50, float(i / 20) * 100}), {.grey = float(i & 1)});
        }
        renderer.End();
        // Pausing stops the clock but not the count of allocations, so what Render takes is part
        // of the counter below.
        state.PauseTiming();
        renderer.Render({64, 64});
        state.ResumeTiming();
    }
    // The count was read as the third frame began, so of 10 frames 8 are counted and the divisor
    // is 10 - 2. Runs of three frames or fewer report nothing.
    if (frames > 3) state.counters["allocations"] = double(Allocations() - before) / double(frames - 2);
}
BENCHMARK(RecordFrame)->Unit(benchmark::kMicrosecond);

void RecordText(benchmark::State& state) {
    Stage& stage = TheStage();
    Material look("", "Text");
    look.Set("_OutlineWidth", 0.08f);
    TextStyle style;
    style.font = Font::Load("/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf");
    TextBlock text;
    text.SetStyle(style);
    text.SetArea({600, 100});
    text.SetText("Thirty signs with an outline.");
    for (auto _ : state) {
        stage.renderer.Begin(stage.camera);
        for (int i = 0; i < 100; ++i) text.Draw(stage.renderer, Matrix(), {.material = &look});
        stage.renderer.End();
        state.PauseTiming();
        stage.renderer.Render({64, 64});
        state.ResumeTiming();
    }
}
BENCHMARK(RecordText)->Unit(benchmark::kMicrosecond);

void LayOutText(benchmark::State& state) {
    TheStage();
    TextStyle style;
    style.font = Font::Load("/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf");
    TextBlock text;
    text.SetStyle(style);
    text.SetArea({300, 100});
    int number = 0;
    for (auto _ : state) {
        // Numbers run from 1001 to 9999, then on from 1000, so each text has four digits and
        // differs from the one before it.
        text.SetText("Score: <b>" + std::to_string(1000 + ++number % 9000) + "</b>");
        benchmark::DoNotOptimize(text.Glyphs().data());
    }
}
BENCHMARK(LayOutText)->Unit(benchmark::kMicrosecond);

// What a sign costs when it is seen for the first time.
void FirstSigns(benchmark::State& state) {
    TheStage();
    for (auto _ : state) {
        state.PauseTiming();
        TextStyle style;
        style.font = Font::Load("/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf");
        TextBlock text;
        text.SetStyle(style);
        text.SetText("ABCDEFGHIJabcdefghij");
        state.ResumeTiming();
        benchmark::DoNotOptimize(text.Glyphs().data());
    }
}
BENCHMARK(FirstSigns)->Unit(benchmark::kMicrosecond)->Iterations(30);

// What a frame pays for a picture as large as the screen that another thread has loaded.
void PictureComes(benchmark::State& state) {
    TheStage();
    for (auto _ : state) {
        std::function<std::shared_ptr<Texture>()> upload;
        // Joined at once, so upload is set before this thread reads it, and the captured reference
        // stays valid.
        std::jthread([&] { upload = Uploads::Begin(Bitmap(1080, 1920, Black)); }).join();
        const double begun = Zelk::ThreadSeconds();
        upload();
        state.SetIterationTime(Zelk::ThreadSeconds() - begun);
        DeleteLetGo();
    }
    state.SetLabel("goal: 1 ms");
}
BENCHMARK(PictureComes)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(50);

}  // namespace

}  // namespace engine
