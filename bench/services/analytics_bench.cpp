#include "base/Frame.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/context/IncrementalContext.h"
#include "core/device/GameFacts.h"
#include "services/analytics/AmplitudeWrapper.h"
#include "services/analytics/LumenportAnalyticsWrapper.h"
#include "services/liveops/client/LeanplumLiveOpsManager.h"
#include "services/liveops/local/LocalLiveOpsService.h"
#include "services/reporting/VantorGameReporting.h"

#include <benchmark/benchmark.h>
#include <fmt/core.h>
#include <unistd.h>

namespace {

using namespace Zelk;

// As large as the game's, and made as often; reading the player's record is not in it.
struct MadeUpPlayer : base::Service, IPlayerSnapshot {
    std::vector<std::string> keys;

    MadeUpPlayer() {
        for (int i = 0; i < 45; i++) keys.push_back(fmt::format("{}_wallet_{}", i, std::string(i % 16, 'x')));
    }
    AnalyticsParameters TakeSnapshot() override {
        AnalyticsParameters snapshot;
        for (const std::string& key : keys) snapshot.Set(key, 100);
        return snapshot;
    }
};

struct ScratchFolder {
    std::filesystem::path path = std::filesystem::temp_directory_path() / fmt::format("mossgate-sinks-{}", getpid());
    ~ScratchFolder() { std::filesystem::remove_all(path); }
};

// The main thread's time for so many events in one frame, up to their hand-over to the writer. The first of a frame
// also pays for the player's snapshot and for waking the writer.
void LogEvents(benchmark::State& state) {
    const ScratchFolder folder;
    IncrementalContext game;
    const auto facts = std::make_shared<GameFacts>();
    const auto performance = std::make_shared<PerformanceMetricsManager>();
    facts->writableFolder = folder.path;
    game.AddServiceToRegister<GameFacts>(facts);
    game.AddServiceToRegister<FPSTracker>(std::make_shared<FPSTracker>());
    game.AddServiceToRegister<PerformanceMetricsManager>(performance);
    game.AddServiceToRegister<VantorGameReporting>(std::make_shared<VantorGameReporting>());
    game.AddServiceToRegister<IPlayerSnapshot>(std::make_shared<MadeUpPlayer>());
    game.RegisterContext();
    Analytics::AddService(std::make_shared<AmplitudeWrapper>(folder.path, "key", *performance));
    Analytics::AddService(std::make_shared<LumenportAnalyticsWrapper>(game));
    Analytics::InitializeAsync();
    Analytics::InitializeWithContext(game);
    Analytics::SetUserId("user");
    for (int frame = 0; frame < 5; frame++) base::Frame::Step(0.016);

    for (auto _ : state) {
        for (int i = 0; i < state.range(0); i++) LogInteraction("tap_on_hud", "menu", "Settings", 1);
        base::Frame::Step(0.016);
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
    state.SetLabel("goal: 20 us of CPU an event");
    Analytics::Reset();
}
BENCHMARK(LogEvents)->Arg(1)->Arg(10)->Unit(benchmark::kMicrosecond)->Iterations(2000);

// What the start does not leave to other frames: the key, and reading the cache.
void BeginLiveOps(benchmark::State& state) {
    const ScratchFolder folder;
    LeanplumLiveOpsSetupSettings setup;
    setup.sdk = {"app", "key"};
    setup.writableFolder = folder.path;
    setup.UserIdGetter = [] { return "user"; };
    for (auto _ : state) {
        LocalLiveOpsService service(folder.path / "dashboard.json", folder.path);
        LeanplumLiveOpsManager client(service, setup);
        client.Initialize();
    }
    base::Frame::Reset();
    state.SetLabel("goal: all of the device's services add 50 ms to the start");
}
BENCHMARK(BeginLiveOps)->Unit(benchmark::kMillisecond)->Iterations(20);

}  // namespace
