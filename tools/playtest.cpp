// Lets the game play its levels by itself and tells how hard they are; tools/playtest says how to call it.
#include "base/Error.h"
#include "base/File.h"
#include "base/Json.h"
#include "base/Log.h"
#include "config/Config.h"
#include "config/tables/Levels.h"
#include "level/Level.h"
#include "level/SimulationSettingsTables.h"
#include "match3/rules/balance/Match3Statistics.h"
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

// Stages count from 0 inside, so 3 is one past the last and can stand for no choice.
constexpr int AllStages = 3;

struct Options {
    BalanceReportConfigObject report{.Runs = 1000, .Limit = LimitType::Turns, .Stage = AllStages};
    // hardware_concurrency may return 0 when it can't tell, and at least one job is needed.
    int jobs = std::max(1u, std::thread::hardware_concurrency());
    bool isAssisted = true;
    std::vector<std::string> levels;  // by number, uid, range or file; none: all
};

// An unknown or empty name ends in an error that lists the known ones.
PickLogic PickLogicNamed(const std::string& name) {
    if (const auto logic = base::Parse<PickLogic>(name)) return *logic;
    std::string known;
    for (const PickLogic logic : base::ValuesOf<PickLogic>()) known += " " + base::ToText(logic);
    throw base::BadData("--pick needs one of" + known);
}

Options ReadOptions(int argc, char** argv) {
    Options options;
    const std::vector<std::string> words(argv + 1, argv + argc);
    for (size_t place = 0; place < words.size(); ++place) {
        const std::string& word = words[place];
        // Takes the next word and moves on, so that the loop doesn't read the value as a level. A
        // missing word, zero, a negative number or text without a leading number is refused. word
        // still refers to the option itself, so the error names that and not the value.
        const auto number = [&] {
            const int value = place + 1 < words.size() ? std::atoi(words[++place].c_str()) : 0;
            if (value < 1) throw base::BadData(word + " needs a number");
            return value;
        };
        // Options are applied in turn, so a later one wins: --optimal and --pick set the same
        // field.
        if (word == "--games")
            options.report.Runs = number();
        else if (word == "--jobs")
            options.jobs = number();
        else if (word == "--optimal")
            options.report.PickLogic = PickLogic::Optimal;
        else if (word == "--pick")
            options.report.PickLogic = PickLogicNamed(place + 1 < words.size() ? words[++place] : "");
        else if (word == "--stage")
            options.report.Stage = std::min(number(), AllStages) - 1;
        else if (word == "--until-won")
            options.report.Limit = LimitType::Goal;
        else if (word == "--no-assist")
            options.isAssisted = false;
        else if (word.starts_with("-"))
            throw base::BadData("There is no option " + word);
        else
            options.levels.push_back(word);
    }
    return options;
}

// The tables as people edit them; nothing has to be compiled before.
// A table is one file, or a folder of them in the order of their names.
base::Json ReadRows(const std::string& table) {
    // Paths are relative, so the program must be started in the folder that holds content.
    if (!std::filesystem::is_directory(table)) return base::ReadJson(table + ".json");
    base::Json rows = base::Json::object();
    const std::filesystem::directory_iterator files(table);
    // A directory is iterated in no particular order; the set sorts the paths. If two files have
    // the same row, the later one replaces the earlier.
    for (const auto& file : std::set<std::filesystem::path>(begin(files), end(files)))
        rows.update(base::ReadJson(file));
    return rows;
}

void ReadTable(Config& config, const std::string& name) {
    const ConfigTable table = FindConfigTable(name).value();
    // Files go without the "FB" of the table: "FBSystemConfig" is read from
    // content/tables/SystemConfig.
    base::Json json = ReadRows("content/tables/" + name.substr(name.starts_with("FB") ? 2 : 0));
    // In the files a row has its Uid only as the key, while the reader fills it from a field.
    for (auto& [uid, row] : json.items()) row["Uid"] = uid;
    const auto rows = table.MakeRows();
    base::JsonReader reader;
    reader.Read(json, *table.rows, rows.get());
    // One unreadable field stops the run, as games played with half a table would mislead.
    base::ThrowIfAny(reader.Errors());
    config.SetTable(table, rows, {});
}

struct Level {
    std::string name;
    std::vector<Stage> stages;
};

// Goals, moves and the bytes of the board decide. Other fields of a stage, such as params and
// assist, are not compared.
bool IsSame(const Stage& a, const Stage& b) {
    return a.goals == b.goals && a.moves == b.moves &&
           LevelBinarySerializer::Serialize(a.file) == LevelBinarySerializer::Serialize(b.file);
}

// Ranges and whole places become their levels; any other word stays as it is.
std::set<std::string> NameLevels(const Options& options, const Config& config) {
    std::set<std::string> names;
    for (const std::string& word : options.levels) {
        const auto uids = BalanceReportConfigObject{.LevelsToUse = word}.GetLevelsToUse(
            [&](const std::string& uid) { return config.Get<ProgressionLevelConfig>(uid) != nullptr; });
        names.insert(uids.begin(), uids.end());
        // A word that yields no known Uid may still be a number or a part of a path, which
        // ReadLevels tries.
        if (uids.empty()) names.insert(word);
    }
    return names;
}

std::vector<Level> ReadLevels(const Options& options) {
    Config config;
    for (const char* table :
         {"FBProgressionLevelConfig", "FBAssistSystemConfig", "LevelAssistWeightsConfig", "FBMechanicTargetingConfig",
          "FBSlotMachineOutcomeConfig", "GoalScoreConfig", "FBSystemConfig"})
        ReadTable(config, table);
    // What a row leaves out comes from an earlier level.
    LevelsOrderingManager ordering;
    ordering.Follow(&config);
    LevelConfigExtension::SetOrdering(ordering);

    const auto settings =
        ReadSimulationSettings(config, ReadSpawnerSettings(base::ReadJson("content/settings/Spawners.json")));
    const std::set<std::string> names = NameLevels(options, config);
    std::vector<Level> levels;
    for (const auto& [uid, row] : config.Get<ProgressionLevelConfig>()) {
        // The full name of the first stage is cut at its last underscore, as a text file holds the
        // stages of a level together: "main_1/level_07_01.M3L" would lead to
        // "content/levels/main_1/level_07.txt".
        const std::string made = LevelConfigExtension::GetLevelFullName(*row, 0);
        const std::string name = made.substr(0, made.rfind('_')), file = "content/levels/" + name + ".txt";
        const std::string number = fmt::format("{}", row->SortOrder);
        const auto isMeant = [&](const std::string& word) {
            // A word of digits and dots must equal the number or the Uid. If it were searched for
            // in the path, "7" would also bring level 17 and level 70.
            const bool isNumber = word.find_first_not_of("0123456789.") == std::string::npos;
            return word == uid || word == number || (!isNumber && file.find(word) != std::string::npos);
        };
        const auto text = base::ReadFile(file);
        // Rows without a text file are passed over silently. With no names given, the others are
        // all taken.
        if (!text || (!names.empty() && std::none_of(names.begin(), names.end(), isMeant))) continue;
        Level& level = levels.emplace_back(Level{fmt::format("{}  {}", number, name), {}});
        int place = -1;
        for (const LevelFile& board : ReadLevelText(*text, file)) {
            // The count goes up first, for skipped boards as well, so place is the true index:
            // with --stage 2 the option holds 1, board 0 is skipped and board 1 is kept.
            if (++place != options.report.Stage && options.report.Stage != AllStages) continue;
            const Zelk::Level played(board, LevelRemoteData::Fresh(row, place), settings->Spawners);
            Stage stage{.name = std::to_string(place + 1),
                        .file = board,
                        .goals = played.Goals,
                        .moves = played.TurnsLimit,
                        .params = MakeSimulationParams(played, settings),
                        .assist = AttemptAssist(config, played)};
            stage.params.StageScoreMultiplier = GetScoreStageMult(config, played.Stage());
            // A stage equal to the one before is not played again, only added to its name: three
            // equal stages go from "1" to "1-2" to "1-3", as only the first digit is kept each
            // time.
            if (level.stages.empty() || !IsSame(level.stages.back(), stage))
                level.stages.push_back(std::move(stage));
            else
                level.stages.back().name = level.stages.back().name.substr(0, 1) + "-" + stage.name;
        }
    }
    return levels;
}

// SumUp files the numbers under these keys, and the printing below asks for them by the same ones.
constexpr const char *MovesLeft = "MovesLeft", *MovesNeeded = "MovesNeeded";

// What came out of the games of one stage. Goals are filed by their names, with what was missing at each loss.
Match3Statistics SumUp(const Stage& stage, const std::vector<Outcome>& outcomes, PickLogic logic) {
    Match3Statistics sum(logic);
    for (const Outcome& outcome : outcomes) {
        // A win counts as 1 and a loss as 0, so the average is the share of games won.
        sum.Add(Match3Statistics::IsWin, outcome.isWon, false);
        sum.Add(MovesNeeded, outcome.movesNeeded, false);
        sum.ShuffleCount += outcome.shuffles;
        if (outcome.isWon) {
            // Only wins have moves left over, so the average printed later says nothing about
            // losses.
            sum.Add(MovesLeft, outcome.movesLeft, false);
            continue;
        }
        // The sum of both lists brings in goals of the stage and goals that appear only among the
        // missing.
        for (const auto& [goal, count] : stage.goals + outcome.missing)
            sum.Add(base::ToText(goal), outcome.missing.GetGoalValue(goal), true);
        // The first reason that holds is taken: being stuck, then running out of time, and only
        // then the goal that was furthest from done.
        sum.AddLossReason(outcome.isStuck    ? "NoMove"
                          : outcome.isTimeUp ? "Ticking"
                                             : base::ToText(outcome.missing.GetHighestValueGoal(stage.goals)));
    }
    return sum;
}

struct Played {
    std::vector<Outcome> outcomes;  // by seed, so that the report is the same for any number of jobs
    // Text of the last failure written; earlier ones are replaced. Empty means that no game threw.
    std::string error;
};

Played PlayStage(const Stage& stage, const Options& options, const std::string& title) {
    const int games = options.report.Runs;
    // The vector has its full size from the start and each seed writes to its own slot, seed - 1,
    // so the outcomes need no lock.
    Played played{std::vector<Outcome>(games), {}};
    std::mutex mutex;
    std::atomic<int> next = 1;
    const bool isWatched = isatty(STDERR_FILENO);
    const auto work = [&] {
        // Each thread plays with a Game of its own.
        Game game;
        // The atomic counter gives a seed to one thread only, whichever is free. Each thread stops
        // at its first seed above the number of games.
        for (int seed = next++; seed <= games; seed = next++) {
            try {
                played.outcomes[seed - 1] =
                    game.Play(stage, options.report, options.isAssisted, static_cast<uint32_t>(seed));
            } catch (const std::exception& thrown) {
                // Caught inside the loop, since an exception that leaves a thread ends the whole
                // program. The remaining seeds are still played. The lock is for the error text,
                // which the threads share.
                const std::lock_guard lock(mutex);
                played.error = fmt::format("game {}: {}", seed, thrown.what());
            }
            // Shows about a hundred steps: every 10th of 1000 games, and each one if there are
            // fewer than 200. It goes to stderr and only to a terminal, so a report sent to a file
            // has none of it.
            if (isWatched && seed % std::max(1, games / 100) == 0)
                fmt::print(stderr, "\r\033[K{}: {} of {} games", title, seed, games);
        }
    };
    std::vector<std::jthread> threads;
    // Starts one thread fewer than there are jobs, because the calling thread works too.
    for (int job = 1; job < options.jobs; ++job) threads.emplace_back(work);
    work();
    // Destroying a jthread joins it. This must happen before played is returned, as the threads
    // write to it and use the locals of this function.
    threads.clear();
    if (isWatched) fmt::print(stderr, "\r\033[K");
    return played;
}

// The heading and the rows share this format, so their columns line up. The eighth field takes the
// three shares together and is empty unless games run until they are won.
constexpr const char* Columns = "{:<26}{:>5}{:>9}{:>9}{:>7}{:>13}{:>10}{}   {}\n";

// How many moves a quarter, a half and three quarters of the games have needed.
std::string TellMovesNeeded(const Stage& stage, const Match3Statistics& sum, const BalanceReportConfigObject& report) {
    std::string text;
    for (const float share : {report.EasyThreshold, report.MediumThreshold, report.HardThreshold}) {
        const int moves = sum.GetThresholdForRatio(MovesNeeded, share);
        // Beyond Patience times the moves of the stage, the number is no real count and "never" is
        // printed.
        text += fmt::format("{:>6}", moves > Game::Patience * stage.moves ? "never" : std::to_string(moves));
    }
    return text;
}

void PrintHeading(const BalanceReportConfigObject& report) {
    std::string shares;
    for (const float share : {report.EasyThreshold, report.MediumThreshold, report.HardThreshold})
        if (report.Limit == LimitType::Goal) shares += fmt::format("{:>4.0f} %", 100 * share);
    fmt::print(Columns, "level", "stage", "won", "wanted", "moves", "left over", "shuffles", shares,
               "missing at a loss (and what lost it)");
}

void Print(const Level& level, size_t place, const Played& played, const BalanceReportConfigObject& report) {
    const Stage& stage = level.stages[place];
    const Match3Statistics sum = SumUp(stage, played.outcomes, report.PickLogic);
    std::string missing;
    // Goals that were never short are left out. The average is taken over losses, as wins file
    // nothing for goals.
    for (const std::string& goal : sum.GoalResultTypes())
        if (sum.ResultsSum(goal) > 0)
            missing += fmt::format("{}{} {:.1f}", missing.empty() ? "" : ", ", goal, sum.Average(goal));
    if (const std::string reasons = sum.GetLossReasonString(); !reasons.empty()) missing += "  (" + reasons + ")";
    // A deviation needs two values at least; with one win or none, 0 is shown.
    const float spread = sum.Count(MovesLeft) > 1 ? sum.GetStandardDeviation(MovesLeft) : 0;
    // The name of the level stands only in the row of its first stage.
    fmt::print(Columns, place == 0 ? level.name : "", stage.name,
               fmt::format("{:.1f} %", 100 * sum.Average(Match3Statistics::IsWin)),
               fmt::format("{} %", stage.assist.TargetWinRate()), stage.moves,
               fmt::format("{:.1f} ± {:.1f}", sum.Average(MovesLeft), spread),
               fmt::format("{:.2f}", static_cast<double>(sum.ShuffleCount) / report.Runs),
               report.Limit == LimitType::Goal ? TellMovesNeeded(stage, sum, report) : "", missing);
    if (!played.error.empty()) fmt::print("    {}\n", played.error);
    // Shows each stage as soon as it is done, even when the output goes to a pipe or a file and
    // would be held back.
    std::fflush(stdout);
}

}  // namespace

}  // namespace playtest

// Returns 0 if every game ran, 1 if some game threw, and 2 if the run could not be carried
// through, as with a wrong option, an unreadable table or no matching level.
int main(int argc, char** argv) try {
    const playtest::Options options = playtest::ReadOptions(argc, argv);
    const auto levels = playtest::ReadLevels(options);
    if (levels.empty()) throw base::BadData("No such level");
    playtest::PrintHeading(options.report);
    bool hasFailed = false;
    for (const auto& level : levels)
        for (size_t place = 0; place < level.stages.size(); ++place) {
            const auto title = fmt::format("{}, stage {}", level.name, level.stages[place].name);
            const auto played = playtest::PlayStage(level.stages[place], options, title);
            playtest::Print(level, place, played, options.report);
            // A failure is remembered but doesn't end the loop, so the other stages are still
            // reported.
            hasFailed |= !played.error.empty();
        }
    return hasFailed ? 1 : 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 2;
}
