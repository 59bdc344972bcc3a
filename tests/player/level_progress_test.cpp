/*
 * Checks how levels kept per location become one numbered list in the player's record, and what
 * that does to stars and completed tasks. Each test fills the record by hand, runs the conversion
 * or the later update on it, and compares the list through Listed. Running the conversion again
 * must change nothing more.
 */
#include "Game.h"
#include "config/tables/Map.h"
#include "player/profile/LevelProgress.h"

namespace Zelk {

namespace {

using testing::ElementsAre;

class LevelProgressTest : public testing::Test {
protected:
    // The cities have an order, which decides whose levels come first. The cave is a side map and
    // has none.
    LevelProgressTest() {
        config.Set("airport", LocationConfig{.CityOrder = 1});
        config.Set("paris", LocationConfig{.CityOrder = 2});
        config.Set("cave", LocationConfig{.IsSideMapLocation = true});
        for (const char* task : {"paris_1", "paris_2"}) config.Set(task, SceneTaskConfig{.Uid = task});
    }
    // Both ids start out equal. The conversion renames only SourceUid, so LocationUid still tells
    // where an entry came from.
    static PBGame::LevelStateList Levels(std::vector<std::pair<const char*, int>> stages) {
        PBGame::LevelStateList states;
        for (const auto& [uid, stage] : stages) {
            states.push_back(std::make_shared<PBGame::LevelState>());
            states.back()->SourceUid = states.back()->LocationUid = uid;
            states.back()->Stage = stage;
        }
        return states;
    }
    void AddLocation(const char* uid, PBGame::LevelStateList states) {
        (record.Locations[uid] = std::make_shared<PBGame::PBLocation>())->LevelStates = std::move(states);
    }
    // "level1 was a1: 1"
    std::vector<std::string> Listed() {
        std::vector<std::string> lines;
        for (const auto& state : record.LevelStates) {
            lines.push_back(fmt::format("{} was {}: {}", *state->SourceUid, *state->LocationUid, state->Stage));
        }
        return lines;
    }

    TestConfig config;
    Player player{std::make_shared<PBGame::PBPlayer>()};
    PBGame::PBPlayer& record = player.PlayerDO();
};

// Paris is added first, but airport has order 1, so a1 becomes level1 and p1 level2, its stage cut
// from 3 to 1. p2 at stage 0, p_vq and the cave stay out. Two won levels give 2 stars, and the
// second round adds none.
TEST_F(LevelProgressTest, AnOldSaveGetsOneListAndItsStars) {
    AddLocation("paris", Levels({{"p1", 3}, {"p_vq", 1}, {"p2", 0}}));
    AddLocation("cave", Levels({{"c1", 1}}));
    AddLocation("airport", Levels({{"a1", 1}}));
    for (int times = 0; times < 2; times++) {
        MigratePlayerProgress(player, config);
        EXPECT_THAT(Listed(), ElementsAre("level1 was a1: 1", "level2 was p1: 1"));
        EXPECT_EQ(TryGetPlayerProgress(player), 3);
        EXPECT_EQ(record.Inventory->PlayerItems["star"], 2);
    }
    EXPECT_EQ(record.Locations["cave"]->LevelStates.size(), 1u);
}

TEST_F(LevelProgressTest, OnlyTheConversionReopensALastTask) {
    record.CurrentEpisodeScene = "paris";
    auto& done = record.EpisodeScenesProgress["paris"].CompletedTasks;
    done = {"paris_1", "paris_2"};
    AddLocation("paris", Levels({{"p1", 1}}));
    MigratePlayerProgress(player, config);
    EXPECT_THAT(done, ElementsAre("paris_1"));
    // With the list already converted, the last task can be completed again and stays so.
    done.push_back("paris_2");
    MigratePlayerProgress(player, config);
    EXPECT_EQ(done.size(), 2u);
    EXPECT_EQ(player.Inventory().GetItemCount("star"), 0);
}

// Two won entries go in, both named level3, and two won levels come out, so the next one is 3. The
// null entry vanishes and names follow the position.
TEST_F(LevelProgressTest, ALevelThatStandsTwiceStillCounts) {
    record.LevelStates = Levels({{"level1", 0}, {"level3", 2}, {"level3", 1}, {"level4", 0}});
    record.LevelStates.push_back(nullptr);
    UpdateMetagameProgression(player);
    EXPECT_THAT(Listed(), ElementsAre("level1 was level1: 1", "level2 was level3: 1", "level3 was level4: 0"));
    EXPECT_EQ(TryGetPlayerProgress(player), 3);
    EXPECT_EQ(player.Inventory().GetItemCount("star"), 0) << "a win books its own star";
}

}  // namespace

}  // namespace Zelk
