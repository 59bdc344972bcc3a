/*
 * Examines the levels at each stage for faults in their content, as part of the game's checks. For
 * each level file that is found, Examine builds the grid and goals as at a start, and CheckStage
 * runs the rules over them. Errors are gathered in the list of mistakes; lesser findings are only
 * logged.
 */
#include "engine/assets/Assets.h"
#include "level/Level.h"
#include "level/LevelLoader.h"
#include "logic/check/GameCheck.h"
#include "match3/rules/levels/LevelIssuesDoctor.h"

namespace Zelk {

static ExaminedLevel Examine(const ProgressionLevelConfig& row, int stage, LevelFile file,
                             const SpawnerList& spawners) {
    // The goals are made while the file is still whole; it is moved into the result afterwards. It
    // came by value, so refreshing the marks does not touch the loaded asset.
    GoalState goals = Level::MakeGoals(file, row, Stage(stage), spawners);
    file.Grid.RefreshMultiSizeMarks();
    return {row.Uid,
            stage,
            std::move(file),
            std::move(goals),
            LevelConfigExtension::GetTileKindGoals(row, Stage(stage)),
            LevelConfigExtension::GetOptionalGoals(row, Stage(stage)),
            spawners};
}

static void CheckStage(const ExaminedLevel& level, const std::string& file, std::vector<std::string>& mistakes) {
    using namespace LevelIssuesDoctor;
    for (const LevelIssues& issues :
         {CheckInvalidTilesStates(level), CheckTeleportsInLevel(level), CheckGoalsInLevel(level),
          CheckTntTargets(level), CheckForColoredTargets(level)}) {
        for (const auto& [severity, text] : issues) {
            // Only errors count as mistakes; a warning is logged and does not add to the list.
            if (severity == base::LogLevel::Error)
                mistakes.push_back(text);
            else
                base::Log(severity, text);
        }
    }
    // A swap may still bring them over. The content compiler has refused what never gets out.
    for (const LevelIssue& issue : CheckDropItemsHaveExit(level, file)) base::LogWarning("{}", issue.Text);
}

// Every stage of every level, as the game would start it.
static void CheckLevelsAsTheyStart(const IConfig& tables, std::vector<std::string>& mistakes) {
    // Without open assets there is nothing to examine, and the check adds no mistakes.
    if (!engine::Assets::IsOpen()) return;
    const engine::Asset<SpawnerList> spawners("Spawners");
    for (const auto& [uid, row] : tables.Get<ProgressionLevelConfig>()) {
        // Stages count from 0, and each has a file name of its own.
        for (int stage = 0; stage < Level::StageCount; stage++) {
            const std::string name = LevelConfigExtension::GetLevelFullName(*row, stage);
            const engine::Asset<LevelFile> file(name);
            // The tables' own check tells of one that is missing.
            if (file.IsFound()) CheckStage(Examine(*row, stage, *file, *spawners), name, mistakes);
        }
    }
}
GAME_CHECK(CheckLevelsAsTheyStart);

}  // namespace Zelk
