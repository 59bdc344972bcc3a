#include "app/Launcher.h"
#include "base/Clock.h"
#include "base/Frame.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw/Graphics.h"
#include "engine/draw/Window.h"
#include "engine/scene/Scene.h"

#include <benchmark/benchmark.h>
#include <link.h>

// Of the camera's and the QR reader's. Each is opened when it is first needed, which is never at the start.
static int CameraLibrariesInMemory() {
    int count = 0;
    dl_iterate_phdr(
        [](dl_phdr_info* library, size_t, void* found) {
            const std::string_view file = library->dlpi_name;
            *static_cast<int*>(found) += file.find("libv4l") != file.npos || file.find("libZXing") != file.npos;
            return 0;
        },
        &count);
    return count;
}

// The whole way from nothing to the first screen, without drawing: what the start computes.
static void StartToFirstScreen(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    const auto saved = std::filesystem::temp_directory_path() / "mossgate-bench";
    engine::Folders::SetWritable(saved);
    engine::Window window({.width = 270, .height = 480});
    engine::Scene scene;
    base::SetLogToConsole(false);
    base::Clock::Simulate({});
    for (auto _ : state) {
        engine::Assets::Open(engine::Folders::Data());
        Zelk::Launcher launcher;
        while (!launcher.Game().HasStarted()) {
            scene.Step(1 / 60.0);
            engine::DeleteLetGo();
        }
    }
    std::filesystem::remove_all(saved);
    state.counters["frames"] = double(base::Clock::Frame()) / double(state.iterations());
    state.counters["camera_libraries"] = CameraLibrariesInMemory();
    state.SetLabel("goal: no camera library");
}
BENCHMARK(StartToFirstScreen)->Unit(benchmark::kMillisecond)->UseRealTime();
