// Lets the game play its levels by itself and tells how hard they are; tools/playtest says how to call it.
#include "base/Error.h"
#include "base/File.h"
#include "base/Json.h"
#include "base/Log.h"
#include "config/Config.h"
#include "level/Level.h"
#include "level/SimulationSettingsTables.h"
#include "match3/rules/levels/SpawnerSettingsText.h"
#include "playtest_game.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <mutex>
#include <set>
#include <thread>

namespace playtest {

namespace {

struct Options {
    int games = 1000;
    int jobs = std::max(1u, std::thread::hardware_concurrency());
    Player player = Player::Useful;
    bool isAssisted = true;
    std::set<std::string> levels;  // by number, uid or file; none: all
};

Options ReadOptions(int argc, char** argv) {
    Options options;
    const std::vector<std::string> words(argv + 1, argv + argc);
    for (size_t place = 0; place < words.size(); ++place) {
        const std::string& word = words[place];
        const auto number = [&] {
            const int value = place + 1 < words.size() ? std::atoi(words[++place].c_str()) : 0;
            if (value < 1) throw base::BadData(word + " needs a number");
            return value;
        };
        if (word == "--games")
            options.games = number();
        else if (word == "--jobs")
            options.jobs = number();
        else if (word == "--optimal")
            options.player = Player::Optimal;
        else if (word == "--no-assist")
            options.isAssisted = false;
        else if (word.starts_with("-"))
            throw base::BadData("There is no option " + word);
        else
            options.levels.insert(word);
    }
    return options;
}

// The tables as people edit them; nothing has to be compiled before.
void ReadTable(Config& config, const std::string& name) {
    const ConfigTable table = FindConfigTable(name).value();
    base::Json json = base::ReadJson("content/tables/" + name.substr(name.starts_with("FB") ? 2 : 0) + ".json");
    for (auto& [uid, row] : json.items()) row["Uid"] = uid;
    const auto rows = table.MakeRows();
    base::JsonReader reader;
    reader.Read(json, *table.rows, rows.get());
    base::ThrowIfAny(reader.Errors());
    config.SetTable(table, rows, {});
}

int TargetWinRate(const ProgressionLevelConfig& row, int stage) {
    const int rates[] = {row.TargetWinRate, row.TargetWinRateT2, row.TargetWinRateT3};
    while (stage > 0 && rates[stage] == 0) --stage;
    return rates[stage];
}

struct Level {
    std::string name;
    std::vector<Stage> stages;
};

bool IsSame(const Stage& a, const Stage& b) {
    return a.goals == b.goals && a.moves == b.moves &&
           LevelBinarySerializer::Serialize(a.file) == LevelBinarySerializer::Serialize(b.file);
}

std::vector<Level> ReadLevels(const Options& options) {
    Config config;
    for (const char* table : {"FBProgressionLevelConfig", "FBAssistSystemConfig", "FBMechanicTargetingConfig",
                              "FBSlotMachineOutcomeConfig", "GoalScoreConfig"})
        ReadTable(config, table);
    const auto settings =
        ReadSimulationSettings(config, ReadSpawnerSettings(base::ReadJson("content/settings/Spawners.json")));
    std::vector<Level> levels;
    int targetWinRate = 100;  // where a row says nothing, that of the level before
    for (const auto& [uid, row] : config.Get<ProgressionLevelConfig>()) {
        const std::string made = LevelConfigExtension::GetLevelFullName(*row, 0);
        const std::string name = made.substr(0, made.rfind('_')), file = "content/levels/" + name + ".txt";
        const std::string number = fmt::format("{}", row->SortOrder);
        const auto isMeant = [&](const std::string& word) {
            const bool isNumber = word.find_first_not_of("0123456789.") == std::string::npos;
            return word == uid || word == number || (!isNumber && file.find(word) != std::string::npos);
        };
        if (row->TargetWinRate > 0) targetWinRate = row->TargetWinRate;
        const auto text = base::ReadFile(file);
        if (!text || (!options.levels.empty() && std::none_of(options.levels.begin(), options.levels.end(), isMeant)))
            continue;
        Level& level = levels.emplace_back(Level{fmt::format("{}  {}", number, name), {}});
        auto assist = config.Get<AssistSystemConfig>(row->AssistSystemUid);
        if (!assist) assist = config.GetDefault<AssistSystemConfig>();
        int place = -1;
        for (const LevelFile& board : ReadLevelText(*text, file)) {
            ++place;
            Stage stage{.name = std::to_string(place + 1),
                        .file = board,
                        .goals = Zelk::Level::MakeGoals(board, *row, Zelk::Stage(place), settings->Spawners),
                        .moves = LevelConfigExtension::GetTurns(*row, Zelk::Stage(place)),
                        .targetWinRate = TargetWinRate(*row, place) > 0 ? TargetWinRate(*row, place) : targetWinRate,
                        .params = {},
                        .assist = ReadAssistRules(*assist)};
            stage.params.Settings = settings;
            stage.params.UsedKinds = board.UsedKinds;
            stage.params.TurnsLimit = stage.moves;
            stage.params.LevelUid = uid;
            stage.params.LevelStart = AssistState(stage.goals, board.Grid);
            if (level.stages.empty() || !IsSame(level.stages.back(), stage))
                level.stages.push_back(std::move(stage));
            else
                level.stages.back().name = level.stages.back().name.substr(0, 1) + "-" + stage.name;
        }
    }
    return levels;
}

// What came out of the games of one stage.
struct Sum {
    int games = 0, won = 0, stuck = 0, movesLeft = 0, shuffles = 0;
    GoalCounts missing;
    std::string error;

    void Add(const Outcome& outcome) {
        ++games;
        won += outcome.isWon;
        stuck += outcome.isStuck;
        shuffles += outcome.shuffles;
        if (outcome.isWon) movesLeft += outcome.movesLeft;
        if (!outcome.isWon)
            for (const auto& [goal, count] : outcome.missing) missing.Add(goal, count);
    }
};

Sum PlayStage(const Stage& stage, const Options& options, const std::string& title) {
    Sum sum;
    std::mutex mutex;
    std::atomic<int> next = 1;
    const bool isWatched = isatty(STDERR_FILENO);
    const auto work = [&] {
        Game game;
        for (int seed = next++; seed <= options.games; seed = next++) {
            Outcome outcome;
            std::string error;
            try {
                outcome = game.Play(stage, options.player, options.isAssisted, static_cast<uint32_t>(seed));
            } catch (const std::exception& thrown) {
                error = fmt::format("game {}: {}", seed, thrown.what());
            }
            const std::lock_guard lock(mutex);
            if (!error.empty()) sum.error = error;
            sum.Add(outcome);
            if (isWatched && sum.games % std::max(1, options.games / 100) == 0)
                fmt::print(stderr, "\r\033[K{}: {} of {} games", title, sum.games, options.games);
        }
    };
    std::vector<std::jthread> threads;
    for (int job = 1; job < options.jobs; ++job) threads.emplace_back(work);
    work();
    threads.clear();
    if (isWatched) fmt::print(stderr, "\r\033[K");
    return sum;
}

void Print(const Level& level, size_t place, const Sum& sum) {
    const Stage& stage = level.stages[place];
    const auto mean = [](int total, int count) { return count > 0 ? static_cast<double>(total) / count : 0; };
    std::string missing;
    for (const auto& [goal, count] : sum.missing)
        missing += fmt::format("{}{} {:.1f}", missing.empty() ? "" : ", ", base::ToText(goal),
                               mean(count, sum.games - sum.won));
    if (sum.stuck > 0) missing += fmt::format("; {} times no move", sum.stuck);
    fmt::print("{:<26}{:>5}{:>7.1f} %{:>7} %{:>7}{:>11.1f}{:>10.2f}   {}\n", place == 0 ? level.name : "", stage.name,
               100 * mean(sum.won, sum.games), stage.targetWinRate, stage.moves, mean(sum.movesLeft, sum.won),
               mean(sum.shuffles, sum.games), missing);
    if (!sum.error.empty()) fmt::print("    {}\n", sum.error);
    std::fflush(stdout);
}

}  // namespace

}  // namespace playtest

int main(int argc, char** argv) try {
    const playtest::Options options = playtest::ReadOptions(argc, argv);
    const auto levels = playtest::ReadLevels(options);
    if (levels.empty()) throw base::BadData("No such level");
    fmt::print("{:<26}{:>5}{:>9}{:>9}{:>7}{:>11}{:>10}   {}\n", "level", "stage", "won", "wanted", "moves", "left over",
               "shuffles", "missing at a loss");
    bool hasFailed = false;
    for (const auto& level : levels)
        for (size_t place = 0; place < level.stages.size(); ++place) {
            const auto title = fmt::format("{}, stage {}", level.name, level.stages[place].name);
            const auto sum = playtest::PlayStage(level.stages[place], options, title);
            playtest::Print(level, place, sum);
            hasFailed |= !sum.error.empty();
        }
    return hasFailed ? 1 : 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 2;
}
