#include "base/Enum.h"
#include "base/Json.h"
#include "content/Files.h"
#include "content/Step.h"
#include "match3/rules/levels/LevelFile.h"
#include "match3/rules/levels/SpawnerSettingsText.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <strings.h>

namespace content {

namespace {

using base::Json;
using namespace Zelk;

constexpr const char* tableName = "tables/ProgressionLevelConfig";
constexpr const char* spawnersName = "settings/Spawners.json";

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
const Json* RowOf(const Json& table, const std::filesystem::path& file) {
    const std::string folder = file.parent_path().filename(), number = file.stem().string().substr(6);
    const int order = std::atoi(number.c_str());
    for (const auto& [uid, row] : table.items()) {
        const std::string location = row.value("LocationUid", "");
        if (location.empty() ? folder.starts_with("main_") && row.value("SortOrder", 0.0) == order
                             : folder == location && uid == location + std::to_string(order)) {
            return &row;
        }
    }
    return nullptr;
}

// A later stage without goals of its own has those of the one before.
base::OrderedMap<GoalType, int> GoalsOf(const Json& row, int stage) {
    static constexpr const char* fields[] = {"GoodTileKindGoalsFb", "BetterTileKindGoalsFb", "BestTileKindGoalsFb"};
    base::OrderedMap<GoalType, int> goals;
    for (; stage >= 0 && goals.empty(); stage--) {
        if (!row.contains(fields[stage])) continue;
        for (const auto& [name, count] : row[fields[stage]].items()) goals[GoalNamed(name)] = count.get<int>();
    }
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
            const auto compile = [=](Output& output) { Compile(file, table, spawners, output); };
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
        Json rows = Json::object();
        for (const auto& part : table) rows.update(base::ReadJson(part));
        const Json* row = RowOf(rows, file);
        if (!row) throw Mistake(file, 0, fmt::format("no row of {} plays this level", tableName));

        const std::string folder = file.parent_path().filename(), name = file.stem();
        for (int stage = 0; stage < int(stages.size()); stage++) {
            for (const auto& fault : FindFaults(stages[stage], GoalsOf(*row, stage), settings)) {
                output.Wrong(file, 0, fmt::format("stage {}: {}", stage + 1, fault));
            }
            const std::string asset = fmt::format("{}/{}_0{}.M3L", folder, name, stage + 1);
            const std::string made = "levels/" + asset + ".bytes";
            output.Publish(made, LevelBinarySerializer::Serialize(stages[stage]));
            output.Add("level", asset, Json{{"file", made}}.dump(), file);
        }
    }
};

static const Register<LevelStep> levels;

}  // namespace content
