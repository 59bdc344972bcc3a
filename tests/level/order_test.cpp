/*
 * Checks the order of levels and cities and what is worked out from it: neighbours, distances,
 * file names, and values that a row takes from earlier ones. The fixture fills small tables in
 * memory, registers them with a real LevelsOrderingManager and gives that to LevelConfigExtension,
 * so no game is started. Tests then change single rows through Row and ask again. The last three
 * tests need no road and work on a row or a list of their own.
 */
#include "config/Config.h"
#include "config/tables/Map.h"
#include "core/context/IncrementalContext.h"
#include "level/LevelHelper.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

namespace Zelk {

// A road of three levels and two cities; the moon is no part of the globe.
class OrderTest : public testing::Test {
protected:
    // Answers by row type alone: levels and locations have a table, and a request for another type
    // gets null.
    struct Tables : base::Service, IConfig {
        std::string GetHash(std::string_view) const override { return ""; }
        bool Loaded() const override { return true; }
        void TriggerOnConfigUpdated() override {}
        std::shared_ptr<const void> Find(const std::type_info& row, std::string_view) const override {
            if (row == typeid(ProgressionLevelConfig)) return levels;
            return row == typeid(LocationConfig) ? places : nullptr;
        }
        std::string NameOf(const std::type_info&) const override { return ""; }

        // Find hands out this very map, not a copy, which is how a change made through Row can
        // reach the code under test.
        std::shared_ptr<ConfigDict<ProgressionLevelConfig>::Rows> levels =
            std::make_shared<ConfigDict<ProgressionLevelConfig>::Rows>();
        std::shared_ptr<ConfigDict<LocationConfig>::Rows> places = std::make_shared<ConfigDict<LocationConfig>::Rows>();
    };

    void SetUp() override {
        base::SetLogToConsole(false);
        // Listed out of order on purpose of the check: rome, oslo, moon can only come from
        // CityOrder 2, 3 and 9.
        for (const auto& [uid, order, isOut] :
             {std::tuple("oslo", 3, false), std::tuple("rome", 2, false), std::tuple("moon", 9, true)}) {
            auto place = std::make_shared<LocationConfig>();
            place->Uid = uid;
            place->CityOrder = order;
            place->IsOutGlobeLocation = isOut;
            (*tables->places)[uid] = place;
        }
        float order = 0;
        // The orders run from 1 for level1 to 7 for moon1, so rome2 has 5; the distances expected
        // below rest on this.
        for (const char* uid : {"level1", "level2", "level3", "rome1", "rome2", "oslo1", "moon1"}) {
            auto row = std::make_shared<ProgressionLevelConfig>();
            row->Uid = uid;
            row->SortOrder = ++order;
            // The first four letters are the city, as in rome1, so a new city here needs a uid of
            // four letters. Rows of the main road keep an empty one.
            if (std::string(uid).find("level") != 0) row->LocationUid = std::string(uid, 4);
            (*tables->levels)[uid] = row;
        }
        context.AddServiceToRegister<IConfig>(tables);
        context.AddServiceToRegister<LevelsOrderingManager>(ordering);
        context.RegisterContext();
        // The extension functions get only a row and find its neighbours through this static
        // ordering, so each test has to set its own.
        LevelConfigExtension::SetOrdering(*ordering);
    }
    void TearDown() override { base::SetLogToConsole(true); }
    // The table gives rows out as const, but SetUp made them as plain objects, so the cast may
    // write to them. An unknown uid throws.
    ProgressionLevelConfig& Row(const char* uid) {
        return const_cast<ProgressionLevelConfig&>(*tables->levels->at(uid));
    }

    std::shared_ptr<Tables> tables = std::make_shared<Tables>();
    std::shared_ptr<LevelsOrderingManager> ordering = std::make_shared<LevelsOrderingManager>();
    IncrementalContext context;
};

TEST_F(OrderTest, StepsFromLevelToLevelAndFromCityToCity) {
    EXPECT_THAT(ordering->Locations(), testing::ElementsAre("rome", "oslo", "moon"));
    EXPECT_THAT(ordering->GetOrderedLevelUidsByLocation("rome"), testing::ElementsAre("rome1", "rome2"));
    EXPECT_THAT(ordering->GetOrderedLevelUidsByLocation("paris"), testing::IsEmpty());
    EXPECT_EQ(ordering->GetNextLevelUid("level2", true), "level3");
    EXPECT_EQ(ordering->GetNextLevelUid("level3", false), "");
    EXPECT_EQ(ordering->GetNextLevelUid("rome2", false), "oslo1");
    // With true the search stays within the city, so rome2 is the last; with false it went on to
    // oslo1 above.
    EXPECT_EQ(ordering->GetNextLevelUid("rome2", true), "");
    EXPECT_EQ(ordering->GetNextLevelUid("oslo1", false), "") << "the moon is further than that";
    EXPECT_EQ(ordering->GetPreviousLevelUid("oslo1", false), "") << "the first city never counts";
    EXPECT_EQ(ordering->GetPreviousLevelUid("level1", false), "");
    EXPECT_LT(ordering->CompareLevels("level3", "rome1"), 0);
    // A negative result puts the first level earlier, and an unknown uid comes before the known
    // ones.
    EXPECT_LT(ordering->CompareLevels("nowhere", "level1"), 0);
}

TEST_F(OrderTest, RowsTakeFromEarlierLevelsOfTheirPlace) {
    Row("level1").StartupBoosts = {"bomb"};
    Row("level1").GoodReward = "regular=50";
    Row("level2").TargetWinRate = 80;
    Row("level3").Difficulty = 1;
    // level2 has no boosts either, so the search goes back to level1; for rome2 it ends at rome1
    // and never reaches the main road.
    EXPECT_THAT(LevelConfigExtension::TrueStartupBoosts(Row("level3")), testing::ElementsAre("bomb"));
    EXPECT_THAT(LevelConfigExtension::TrueStartupBoosts(Row("rome2")), testing::IsEmpty());
    EXPECT_EQ(LevelConfigExtension::GetTrueReward(Row("level2"), false), "regular=50");
    EXPECT_EQ(LevelConfigExtension::GetTrueReward(Row("level3"), false), "") << "hard levels have rewards of their own";
    EXPECT_EQ(LevelConfigExtension::TrueTargetWinRate(Row("level3"), Stage::Good), 80);
    EXPECT_EQ(LevelConfigExtension::TrueTargetWinRate(Row("level1"), Stage::Best), 100);
}

TEST_F(OrderTest, StagesHaveTheirOwnFilesAndTakeTheRestFromBefore) {
    support::ExpectError("Failed to parse");
    auto& row = Row("level2");
    row.GoodTurns = 20;
    row.BestTurns = 30;
    row.GoodScore = 1000;
    // The lower-case red is still read as Red, while Nonsense logs the expected error and is
    // dropped, which leaves two goals.
    row.GoodTileKindGoalsFb = {{"red", 5}, {"DropItems", 2}, {"Nonsense", 1}};
    EXPECT_EQ(LevelConfigExtension::GetLevelFullName(row, 0), "main_1/level_02_01.M3L");
    // Stage 0 is file 01, and a stage that is too high ends at the third file.
    EXPECT_EQ(LevelConfigExtension::GetLevelFullName(row, 7), "main_1/level_02_03.M3L");
    // rome2 has sort order 5 but is file 02, since cities count their own levels.
    EXPECT_EQ(LevelConfigExtension::GetLevelFullName(Row("rome2"), 1), "rome/level_02_02.M3L");
    row.SortOrder = 51;
    EXPECT_EQ(LevelConfigExtension::GetLevelFullName(row, 0), "main_51/level_51_01.M3L");
    EXPECT_EQ(LevelConfigExtension::GetTurns(row, Stage::Better), 20);
    EXPECT_EQ(LevelConfigExtension::GetTurns(row, Stage::Complete), 30);
    // Unlike turns and goals, a score is not taken over from the stage before, although GoodScore
    // is 1000.
    EXPECT_EQ(LevelConfigExtension::GetScore(row, Stage::Better), 0);
    const auto goals = LevelConfigExtension::GetTileKindGoals(row, Stage::Best);
    EXPECT_EQ(goals.size(), 2u);
    EXPECT_EQ(goals.at(GoalType::Red), 5);
}

TEST_F(OrderTest, TellsHowFarLevelsAreApart) {
    support::ExpectError("Couldn't find level with uid");
    EXPECT_THAT(ordering->GetLevelUidsAfterLevel("rome1", 5), testing::ElementsAre("rome2", "oslo1"));
    EXPECT_THAT(ordering->GetLevelUidsAfterLevel("level1", 1), testing::ElementsAre("level2"));
    EXPECT_EQ(ordering->GetLevelsDifference("level1", "rome2"), 4);
    // An empty uid stands before the whole road, at 0, so level3 is 3 away.
    EXPECT_EQ(ordering->GetLevelsDifference("", "level3"), 3);
    EXPECT_EQ(ordering->GetLevelsDifference("nowhere1", "level3"), std::numeric_limits<int>::max());
    EXPECT_TRUE(ordering->IsLevelAFurtherThanLevelB("rome1", "rome1", true));
    EXPECT_FALSE(ordering->IsLevelAFurtherThanLevelB("rome1", "rome1", false));
    // Here an unknown level lies behind the last one, the opposite of CompareLevels.
    EXPECT_GT(LevelHelper::GetLevelSortOrder(*tables, "nowhere1"), ordering->GetLevelSortOrder("moon1"));
}

TEST(LevelRow, IsNamedByItsNumberBesideTheRoad) {
    for (const auto& [uid, order, name] : {std::tuple("isle7", 102000.0f, "7"), std::tuple("isle_x", 102000.0f, "5"),
                                           std::tuple("isle7", 101999.0f, "105")}) {
        ProgressionLevelConfig row;
        row.Uid = uid;
        row.LocationUid = "isle";
        row.Name = "105";
        row.SortOrder = order;
        EXPECT_EQ(LevelConfigExtension::GetLevelName(row), name);
    }
}

TEST(LevelRow, BringsMoreWhereItIsHarder) {
    ProgressionLevelConfig row;
    row.GoodReward = "regular=50";
    row.BestReward = "regular=150";
    EXPECT_EQ(LevelConfigExtension::GetRewardMultiplier(row, false), 0);
    row.Difficulty = 2;
    // From 50 to 150 is 200 percent more.
    EXPECT_EQ(LevelConfigExtension::GetRewardMultiplier(row, false), 200);
    EXPECT_EQ(LevelConfigExtension::GetRewardMultiplier(row, true), 0);
    EXPECT_EQ(StageExtensions::NameId(LevelConfigExtension::GetPaletteStage(row)), "STAGE_NAME_BEST");
}

TEST(LevelHelper, KeepsColoursInBits) {
    const std::vector kinds{TileKinds::Green, TileKinds::Blue, TileKinds::White};
    // Each kind sets one bit: 69 is 64 + 4 + 1. The number keeps no order, so only a list in the
    // order of the decoder comes back equal.
    EXPECT_EQ(LevelHelper::TileKindsToInt(kinds), 69);
    EXPECT_EQ(LevelHelper::TileKindsFromInt(69), kinds);
}

}  // namespace Zelk
