/*
 * Plans one task for each level text, and the task joins three sources: the text itself, the
 * spawner settings and the table row that plays the level. RowOf finds that row, GoalsOf takes a
 * stage's goals from it and notes where each is written, and FindFaults checks the stage against
 * them. The place kept beside a goal lets a fault be shown on its line in the table instead of in
 * the level. The stage is then serialized, published and entered as an asset.
 */
#include "base/Enum.h"
#include "base/Json.h"
#include "base/JsonLines.h"
#include "content/Files.h"
#include "content/Step.h"
#include "match3/rules/levels/LevelFile.h"
#include "match3/rules/levels/SpawnerSettingsText.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <strings.h>

#include <map>
#include <span>

namespace content {

namespace {

using base::Json;
using namespace Zelk;

// Stands without an ending, since FilesOfTable first tries it as a folder and adds ".json" only
// when there is none.
constexpr const char* tableName = "tables/ProgressionLevelConfig";
constexpr const char* spawnersName = "settings/Spawners.json";

// Upper and lower case count as the same, so "Red" and "red" name one goal. A name that fits no
// item throws, so a misspelt goal is not dropped in silence.
GoalType GoalNamed(const std::string& name) {
    for (const auto& item : EnumerationOf(GoalType()).Items()) {
        if (strcasecmp(std::string(item.name).c_str(), name.c_str()) == 0) return static_cast<GoalType>(item.value);
    }
    throw base::BadData("there is no goal '" + name + "'");
}

// The table is one file, or a folder of them.
std::vector<std::filesystem::path> FilesOfTable(const std::filesystem::path& table) {
    if (std::filesystem::is_directory(table)) return FilesBelow(table, ".json");
    return {table.string() + ".json"};
}

// level_07.txt of the main road is the level with sort order 7; of another place, the one that ends in its number.
Json::const_iterator RowOf(const Json& table, const std::filesystem::path& file) {
    // Cuts off the six letters of "level_"; substr throws on a shorter name. atoi then drops
    // leading zeros, so "07" gives 7.
    const std::string folder = file.parent_path().filename(), number = file.stem().string().substr(6);
    const int order = std::atoi(number.c_str());
    for (auto row = table.begin(); row != table.end(); ++row) {
        const std::string location = row->value("LocationUid", "");
        // With a location, level_07 in the folder "lake" needs the row with the key "lake7", not
        // "lake07".
        if (location.empty() ? folder.starts_with("main_") && row->value("SortOrder", 0.0) == order
                             : folder == location && row.key() == location + std::to_string(order)) {
            return row;
        }
    }
    return table.end();
}

struct Goals {
    base::OrderedMap<GoalType, int> counts;  // 0: all that lies on the board
    std::map<GoalType, std::string> places;  // in the row
};

// As the game reads them: a later stage without goals of a sort has those of the one before.
Goals GoalsOf(const Json& row, int stage) {
    Goals goals;
    const auto read = [&](std::span<const char* const> fields, auto add) {
        // A missing field and an empty one count alike here. If the last two fields are empty,
        // stage 2 goes back to 0 and takes the first.
        int from = stage;
        while (from > 0 && row.value(fields[from], Json()).empty()) from--;
        if (!row.contains(fields[from])) return;
        for (const auto& [key, value] : row[fields[from]].items()) add(fields[from], key, value);
    };
    static constexpr const char* numbered[] = {"GoodTileKindGoalsFb", "BetterTileKindGoalsFb", "BestTileKindGoalsFb"};
    read(numbered, [&](const std::string& field, const std::string& name, const Json& count) {
        const GoalType goal = GoalNamed(name);
        goals.counts[goal] = count.get<int>();
        // Compile puts the row's key in front of this to ask for the line, as in
        // "lake7.GoodTileKindGoalsFb.Red".
        goals.places[goal] = field + "." + name;
    });
    static constexpr const char* whole[] = {"GoodExtraGoals", "BetterExtraGoals", "BestExtraGoals"};
    read(whole, [&](const std::string& field, const std::string& place, const Json& name) {
        const GoalType goal = GoalNamed(name.get<std::string>());
        // A goal that already has a number keeps it; a 0 written over 12 would ask for all that
        // lies on the board.
        if (goals.counts.contains(goal)) return;
        goals.counts[goal] = 0;
        goals.places[goal] = field + "[" + place + "]";
    });
    return goals;
}

}  // namespace

// Levels are drawn as text. Each becomes three files, one for each stage, and is refused if the rules cannot play it.
class LevelStep : public Step {
public:
    std::string Name() const override { return "levels"; }

    std::vector<Task> Plan(const Folders& folders) const override {
        std::vector<Task> tasks;
        const auto table = FilesOfTable(folders.content / tableName);
        const auto spawners = folders.content / spawnersName;
        for (const auto& file : FilesBelow(folders.content / "levels", ".txt")) {
            // Holds copies of the paths, as Plan's own variables are gone when the task runs.
            const auto compile = [=](Output& output) { Compile(file, table, spawners, output); };
            // Names every file of the table, since only reading them shows which one has the row.
            std::vector read{file, spawners};
            read.insert(read.end(), table.begin(), table.end());
            tasks.push_back({file.string(), read, {}, {}, "", compile});
        }
        return tasks;
    }

private:
    static void Compile(const std::filesystem::path& file, const std::vector<std::filesystem::path>& table,
                        const std::filesystem::path& spawners, Output& output) {
        const auto stages = ReadLevelText(ReadFile(file), file.string());
        const auto settings = ReadSpawnerSettings(base::ReadJson(spawners));
        const std::string folder = file.parent_path().filename(), name = file.stem();
        std::filesystem::path tableFile;
        std::string uid;
        Json row;
        // Does not stop at the first hit, so if two files have a fitting row, the later one
        // counts. The row is copied because rows ends with each turn.
        for (const auto& part : table) {
            const Json rows = base::ReadJson(part);
            if (const auto found = RowOf(rows, file); found != rows.end()) {
                tableFile = part;
                uid = found.key();
                row = *found;
            }
        }
        // A Json is null until something is put in it, so this means that no file had the row.
        if (row.is_null()) throw Mistake(file, 0, fmt::format("no row of {} plays this level", tableName));
        const base::JsonLines lines(ReadFile(tableFile));

        for (int stage = 0; stage < int(stages.size()); stage++) {
            const Goals goals = GoalsOf(row, stage);
            for (const auto& [text, goal] : FindFaults(stages[stage], goals.counts, settings)) {
                const auto place = goals.places.find(goal);
                const bool isOfRow = place != goals.places.end();
                output.Wrong(isOfRow ? tableFile : file, isOfRow ? lines.Of(uid + "." + place->second) : 0,
                             fmt::format("stage {}: {}", stage + 1, text));
            }
            // Stages count from 0 in the code and from 1 in names: level_07 in "main_1" gives
            // "main_1/level_07_01.M3L" first.
            const std::string asset = fmt::format("{}/{}_0{}.M3L", folder, name, stage + 1);
            const std::string made = "levels/" + asset + ".bytes";
            output.Publish(made, LevelBinarySerializer::Serialize(stages[stage]));
            output.Add("level", asset, Json{{"file", made}}.dump(), file);
        }
    }
};

static const Register<LevelStep> levels;

}  // namespace content
