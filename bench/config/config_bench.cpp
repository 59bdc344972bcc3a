#include "config/ConfigsLoader.h"

#include "base/Frame.h"
#include "config/tables/Boosters.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

namespace Zelk {

namespace {

// The tables that the content compiler has made; run it first.
const ConfigFolders folders{"build/data/Configs", std::filesystem::temp_directory_path() / "config_bench"};

struct Game {
    Game() {
        auto loading = loader->InitAsync();
        while (!loading.IsDone()) base::Frame::Step(0.001);
    }
    std::shared_ptr<Config> config = std::make_shared<Config>();
    std::shared_ptr<Preferences> preferences = std::make_shared<Preferences>(folders.cache / "preferences.json");
    std::shared_ptr<ConfigsLoader> loader = std::make_shared<ConfigsLoader>(config, preferences, folders);
};

void LoadAllTables(benchmark::State& state) {
    for (auto _ : state) Game();
}
BENCHMARK(LoadAllTables)->Unit(benchmark::kMillisecond)->UseRealTime();

void FindOneRow(benchmark::State& state) {
    Game game;
    for (auto _ : state) benchmark::DoNotOptimize(game.config->Get<BoosterConfig>("bomb"));
}
BENCHMARK(FindOneRow);

}  // namespace

}  // namespace Zelk
