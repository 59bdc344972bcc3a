/*
 * Times how long it takes to register the platform stage of services in a fresh context, together
 * with the GameFacts, Preferences and MultiDevice objects added before it. All iterations share
 * one folder below the temporary directory, and the benchmark's argument decides whether it is
 * emptied before each start.
 */
#include "app/ServiceSlots.h"
#include "base/Frame.h"
#include "core/context/IncrementalContext.h"
#include "core/device/GameFacts.h"
#include "core/device/MultiDevice.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"

#include <benchmark/benchmark.h>

// What the device's services add to the start: 1 is the very first start, 0 any later one. At most 50 ms.
static void StartThePlatform(benchmark::State& state) {
    using namespace Zelk;
    const auto facts = std::make_shared<GameFacts>();
    facts->writableFolder = std::filesystem::temp_directory_path() / "mossgate-platform-bench";
    engine::Assets::Open(engine::Folders::Data());
    for (auto _ : state) {
        // The deletion is timed too. With 0 the first iteration also finds no folder, since each
        // run removes it at its end; only the later ones meet what was left there.
        if (state.range(0)) std::filesystem::remove_all(facts->writableFolder);
        const auto preferences = std::make_shared<Preferences>(facts->writableFolder / "preferences.json");
        IncrementalContext game;
        game.AddServiceToRegister<GameFacts>(facts);
        game.AddServiceToRegister<Preferences>(preferences);
        game.AddServiceToRegister<MultiDevice>(std::make_shared<MultiDevice>(preferences));
        AddServices(ServiceStage::Platform, game, game);
        game.RegisterContext();
        base::Frame::DropWaits();
    }
    std::filesystem::remove_all(facts->writableFolder);
}
BENCHMARK(StartThePlatform)->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond)->UseRealTime();
