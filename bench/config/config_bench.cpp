/*
 * Measures loading all configuration tables, reading and patching a table of 5,000 rows, and
 * looking up one text in three ways. Game runs the real loader on the built tables, with a cache
 * folder of its own for this process. LoadAllTables starts one Game repeatedly; the others make a
 * temporary Game and keep only the rows, table or configuration they need.
 */
#include "config/ConfigsLoader.h"

#include "base/Frame.h"
#include "config/tables/Boosters.h"
#include "config/tables/Match3.h"
#include "config/tables/System.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <unistd.h>

#include <unordered_map>

namespace Zelk {

namespace {

// Starts from the tables that the content compiler has made; run that first.
class Game {
public:
    Game() { Start(); }
    // Waits for the copies first, since one that is still being written could bring the folder
    // back after its deletion.
    ~Game() {
        Run(_loader->WhenCopied());
        ForgetCache();
    }

    // Makes a new configuration and a new loader but keeps the preferences and the cache folder,
    // much like a later start of the program. An empty booster table is taken as a sign that
    // nothing was built, and throws.
    void Start() {
        config = std::make_shared<Config>();
        _loader = std::make_shared<ConfigsLoader>(config, _preferences, ConfigFolders{"build/data/Configs", _cache});
        Run(_loader->InitAsync());
        if (config->Get<BoosterConfig>().empty()) throw base::NotFound("there are no tables in build/data");
    }
    void FinishCopies() { Run(_loader->WhenCopied()); }
    // The preferences file has its place in this folder too, so it goes as well.
    void ForgetCache() { std::filesystem::remove_all(_cache); }

    std::shared_ptr<Config> config;

private:
    static void Run(base::Async<> work) {
        while (!work.IsDone()) base::Frame::Step(0.001);
    }

    // Must stay above _preferences, whose initialiser uses it: members are initialised in the
    // order of their declaration.
    std::filesystem::path _cache = std::filesystem::temp_directory_path() / fmt::format("config_bench.{}", getpid());
    std::shared_ptr<Preferences> _preferences = std::make_shared<Preferences>(_cache / "preferences.json");
    std::shared_ptr<ConfigsLoader> _loader;
};

// Must stay below 60 ms, be it from the cache or, at the first start, from the shipped files.
void LoadAllTables(benchmark::State& state) {
    Game game;
    for (auto _ : state) {
        state.PauseTiming();
        // Finished outside the timing, so that a cached start does not meet half-written copies
        // and an uncached one does not have its deletion undone.
        game.FinishCopies();
        if (!state.range(0)) game.ForgetCache();
        state.ResumeTiming();
        game.Start();
    }
}
BENCHMARK(LoadAllTables)
    ->ArgName("cached")
    ->Arg(0)
    ->Arg(1)
    ->Iterations(20)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

ConfigDict<ProgressionLevelConfig>::Rows Levels(int count) {
    // Copies the row, because the temporary Game ends with this statement. The copies made from it
    // below differ only in their Uid, level1 to level5000 for a count of 5,000.
    const auto level = *Game().config->Get<ProgressionLevelConfig>("level1");
    ConfigDict<ProgressionLevelConfig>::Rows rows;
    for (int i = 1; i <= count; i++) {
        auto row = std::make_shared<ProgressionLevelConfig>(level);
        row->Uid = fmt::format("level{}", i);
        rows[row->Uid] = row;
    }
    return rows;
}

// What the largest table will cost when the game has grown.
void Read5000Levels(benchmark::State& state) {
    const ConfigTable table = *FindConfigTable(GetKey<ProgressionLevelConfig>());
    const auto rows = Levels(5000);
    const std::string bytes = table.Write(&rows);
    for (auto _ : state) benchmark::DoNotOptimize(table.Read(bytes));
}
BENCHMARK(Read5000Levels)->Unit(benchmark::kMillisecond);

void PatchOneOf5000Levels(benchmark::State& state) {
    const ConfigTable table = *FindConfigTable(GetKey<ProgressionLevelConfig>());
    const auto rows = std::make_shared<ConfigDict<ProgressionLevelConfig>::Rows>(Levels(5000));
    ConfigOverrides overrides;
    // Names one table, one row and one field: GoodTurns of level77 becomes 30, and the other 4,999
    // rows are not mentioned.
    overrides.Set(ConfigOverrides::Source::Backend, {{table.name, R"({"level77": {"GoodTurns": 30}})"}});
    for (auto _ : state) benchmark::DoNotOptimize(overrides.Apply(table, rows));
}
BENCHMARK(PatchOneOf5000Levels)->Unit(benchmark::kMillisecond);

// A text by its id: in a table that one holds, through the configuration, and for comparison in a plain hash map.
const std::string text = "BOOSTER_BOMB_NAME";

void FindRowInTable(benchmark::State& state) {
    // The table is fetched once, before the loop, so only the search for the row is timed.
    const auto texts = Game().config->Get<TextConfig>();
    for (auto _ : state) benchmark::DoNotOptimize(texts.Get(text));
}
BENCHMARK(FindRowInTable);

void FindTableAndRow(benchmark::State& state) {
    // Shares ownership of the configuration, which thus outlives the temporary Game.
    const auto config = Game().config;
    for (auto _ : state) benchmark::DoNotOptimize(config->Get<TextConfig>(text));
}
BENCHMARK(FindTableAndRow);

void FindInPlainHashMap(benchmark::State& state) {
    const auto texts = Game().config->Get<TextConfig>();
    const std::unordered_map<std::string, std::shared_ptr<const TextConfig>> plain(texts.begin(), texts.end());
    // Copying the shared pointer makes its reference counting part of the time. The text has to be
    // in the table, as the result of the search is used directly.
    for (auto _ : state) benchmark::DoNotOptimize(std::shared_ptr(plain.find(text)->second));
}
BENCHMARK(FindInPlainHashMap);

}  // namespace

}  // namespace Zelk
