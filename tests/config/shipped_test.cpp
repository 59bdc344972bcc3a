// The tables as the content compiler has made them for the game.
#include "Device.h"

#include "config/tables/Levels.h"
#include "config/tables/Match3.h"
#include "config/tables/System.h"

namespace Zelk {

namespace {

// Runs on the compiled tables instead of those a test ships itself. The path is relative, so the
// tables have to be built and the tests started from the folder that holds build.
class Shipped : public Device {
protected:
    Shipped() {
        // The folder is emptied first because copy fails on a file that is already there. Without
        // further options it takes only the files directly in the folder, not those in subfolders.
        std::filesystem::remove_all(folders.shipped);
        std::filesystem::copy("build/data/Configs", folders.shipped);
        Launch();
        // Has to listen before InitAsync runs, or reports would be missed. A report with a problem
        // adds nothing.
        loader->OnReport.Add([this](const ConfigLoadReport& report) { loaded += report.problem.empty(); });
        Run(loader->InitAsync());
        Run(loader->WhenCopied());
    }
    int loaded = 0;
};

TEST_F(Shipped, TablesAllLoad) {
    ConfigManifest::ValidateAllConfigsPresent(folders.shipped);
    // The 129 is the number of tables that records_test.cpp counts, so a new table changes both.
    EXPECT_EQ(loaded, 129 + 3 + 1);
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(Shipped, TablesThatALevelNeedsHaveRows) {
    for (const char* name : {"FBAssistSystemConfig",
                             "FBMechanicTargetingConfig",
                             "FBPlayerSkillConfig",
                             "FBProgressionLevelConfig",
                             "FBScreenConfig",
                             "FBSlotMachineOutcomeConfig",
                             "FBSystemConfig",
                             "FBTextConfig-EN",
                             "FBTransitionTipsConfig",
                             "AudioMixerConfig",
                             "BoosterConfig",
                             "DeviceGradingConfig",
                             "GoalScoreConfig",
                             "HintSystemConfig",
                             "LevelAdsConfig",
                             "LivesConfig",
                             "LocalNotificationsConfig",
                             "Match3AwardsConfig",
                             "Match3SpecialVoiceoversConfig",
                             "MiscConfig",
                             "NotificationsMetaConfig",
                             "SuperBoostConfig",
                             "SuperBoostProgressConfig"}) {
        // An empty table is known by having no file in the cache, under a name made from its own
        // and its hash.
        EXPECT_TRUE(Cached(ConfigManifest::FileName(name, config->GetHash(name)))) << name << " is empty";
    }
    const auto levels = config->Get<ProgressionLevelConfig>();
    // Counts levels without a location whose SortOrder is whole: 12 counts, but 12.5 does not, as
    // the cast makes it 12. Adding such a level means raising MaxProgressionLevel too.
    const auto onTheRoad = std::count_if(levels.begin(), levels.end(), [](const auto& level) {
        return level.second->LocationUid.empty() && level.second->SortOrder == int(level.second->SortOrder);
    });
    EXPECT_EQ(config->GetDefault<SystemConfig>()->MaxProgressionLevel, onTheRoad);
}

// A goal that a row leaves out would count for nothing.
TEST_F(Shipped, AssistWeightsNameAllGoalsOfTheirLevels) {
    for (const auto& [uid, row] : config->Get<LevelAssistWeightsConfig>()) {
        const auto level = config->Get<ProgressionLevelConfig>(uid);
        // A copy, because the tile goals are added to it.
        std::vector<std::string> goals = level->GoodExtraGoals;
        for (const auto& [goal, count] : level->GoodTileKindGoalsFb) goals.push_back(goal);
        for (const std::string& goal : goals) EXPECT_TRUE(row->GoalAssistWeights.contains(goal)) << uid << " " << goal;
    }
}

}  // namespace

}  // namespace Zelk
