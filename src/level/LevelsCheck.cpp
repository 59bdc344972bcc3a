#include "engine/assets/Assets.h"
#include "level/Level.h"
#include "level/LevelLoader.h"
#include "logic/check/GameCheck.h"
#include "match3/rules/levels/LevelIssuesDoctor.h"

namespace Zelk {

static ExaminedLevel Examine(const ProgressionLevelConfig& row, int stage, LevelFile file,
                             const SpawnerList& spawners) {
    GoalState goals = Level::MakeGoals(file, row, Stage(stage), spawners);
    file.Grid.RefrehsAllCellsMultisizeCaches();
    return {row.Uid,
            stage,
            std::move(file),
            std::move(goals),
            LevelConfigExtension::GetTileKindGoals(row, Stage(stage)),
            LevelConfigExtension::GetOptionalGoals(row, Stage(stage)),
            spawners};
}

// Every stage of every level, as the game would start it.
static void CheckLevelsAsTheyStart(const IConfig& tables, std::vector<std::string>& mistakes) {
    if (!engine::Assets::IsOpen()) return;
    const engine::Asset<SpawnerList> spawners("Spawners");
    for (const auto& [uid, row] : tables.Get<ProgressionLevelConfig>()) {
        for (int stage = 0; stage < Level::StageCount; stage++) {
            const std::string name = LevelConfigExtension::GetLevelFullName(*row, stage);
            const engine::Asset<LevelFile> file(name);
            if (!file.IsFound()) continue;  // the tables' own check tells of it
            for (const auto& issue : LevelIssuesDoctor::CheckAll(Examine(*row, stage, *file, *spawners), name)) {
                if (issue.Severity == base::LogLevel::Error)
                    mistakes.push_back(issue.Text);
                else
                    base::Log(issue.Severity, issue.Text);
            }
        }
    }
}
GAME_CHECK(CheckLevelsAsTheyStart);

}  // namespace Zelk
