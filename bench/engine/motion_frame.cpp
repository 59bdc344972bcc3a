/*
 * Measures particle systems in two parts: stepping them frame by frame, and turning them into draw
 * data for a renderer. Both get their style from JSON text through Read. Stepping goes through
 * base::Frame and opens no window, while drawing makes sure of a window, a camera and a renderer
 * and leaves the simulation still.
 */
#include "Allocations.h"
#include "base/Clock.h"
#include "base/Json.h"
#include "engine/draw/Graphics.h"
#include "engine/draw/Window.h"
#include "engine/motion/Particles.h"
#include "engine/motion/Skeleton.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Scene.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

namespace engine {

namespace {

template <class T>
Asset<T> Read(const char* text) {
    auto value = std::make_shared<T>();
    base::FromJson(base::ParseJson(text), *value);
    value->Prepare("bench");
    return value;
}

// Steps frames and tells what one allocates once all is running.
void StepFrames(benchmark::State& state) {
    // 100 steps of 1/60 s are about 1.7 s, longer than the particles' life of 1, so births and
    // deaths are in balance before counting starts.
    for (int i = 0; i < 100; i++) base::Frame::Step(1.0 / 60);
    long frames = 0, before = Allocations();
    for (auto _ : state) {
        base::Frame::Step(1.0 / 60);
        frames++;
    }
    state.counters["allocations"] = double(Allocations() - before) / double(frames);
    Tween::Reset();
}

void FiveThousandParticles(benchmark::State& state) {
    Scene scene;
    // Each of the five emits 1100 a second that live for one second, so about 5,500 are alive at
    // once.
    const auto style = Read<ParticleStyle>(R"({"rate": 1100, "loop": true, "life": [1], "speed": [100, 300],
        "gravity": [0, -900], "drag": 1, "spin": [90]})");
    for (int i = 0; i < 5; i++) {
        auto& particles = SceneObject::Create("particles").AddComponent<Particles>();
        particles.motion = style;
        particles.Play();
    }
    StepFrames(state);
}
BENCHMARK(FiveThousandParticles)->Unit(benchmark::kMicrosecond);

// Their corners, ready for the graphics card.
void DrawFiveThousandParticles(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    // Another measurement may have opened it.
    const auto window =
        CurrentWindow() == 0 ? std::make_unique<Window>(Window::Options{.width = 64, .height = 64}) : nullptr;
    Renderer renderer;
    Scene scene;
    SceneObject::Create("camera").AddComponent<Camera>();
    auto& particles = SceneObject::Create("particles").AddComponent<Particles>();
    auto sprite = Sprite::Of(std::make_shared<Texture>(Bitmap(8, 8, White)));
    particles.sprite = std::make_shared<Sprite>(sprite);
    // With a life of 1000 and a single step of 0.1 the burst of 5000 stays alive, and as no step
    // is made in the loop, each pass draws the same state.
    particles.motion = Read<ParticleStyle>(R"({"burst": 5000, "limit": 5000, "life": [1000], "spin": [90],
        "size": "0:0 0.5:1 1:0", "color": "0:#ffffff 1:#ff0000"})");
    particles.Play();
    base::Frame::Step(0.1);
    for (auto _ : state) {
        Drawing::Draw(renderer);
        state.PauseTiming();
        renderer.Render({64, 64});
        state.ResumeTiming();
    }
}
BENCHMARK(DrawFiveThousandParticles)->Unit(benchmark::kMicrosecond)->Iterations(200);

}  // namespace

}  // namespace engine
