/*
 * Runs the content checks over the shipped tables after swapping some of them for JSON written in
 * the tests. ShippedWith reads the tables anew on each call and puts in those it is given;
 * GameCheck then judges the whole, while FaultsOf keeps just the faults that TablesCheck finds in
 * the first replaced table. In the rule cases sound rows must yield no fault, and then each slip
 * must yield its own message. The last test needs no shipped data and searches a Config filled by
 * hand.
 */
#include "Tables.h"
#include "config/ShippedTables.h"
#include "config/rules/ConfigChecker.h"
#include "config/rules/TablesCheck.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Bundles.h"
#include "logic/check/GameCheck.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

namespace Zelk {

namespace {

using testing::HasSubstr;
using Tables = std::vector<std::pair<std::string, std::string>>;

// The shipped tables with some of them replaced.
std::shared_ptr<IConfig> ShippedWith(const Tables& tables) {
    // The path is relative, so the tests have to be started from the directory that holds
    // build/data.
    const auto config = ReadShippedTables("build/data/Configs");
    // Each replacement announces a config update of its own, so for a moment new rows stand beside
    // shipped ones that a later entry will replace.
    for (const auto& [name, json] : tables) SetTableFromJson(dynamic_cast<Config&>(*config), name, json);
    return config;
}

// Only those in the first of the tables: the shipped rows may miss what was replaced.
std::vector<std::string> FaultsOf(const Tables& tables) {
    std::vector<std::string> faults;
    for (const Finding& finding : TablesCheck::Run(*ShippedWith(tables))) {
        // Reads tables[0], so at least one table has to be given. The key of a finding's row is
        // compared with the name of a table, such as BehaviorConfig.
        if (finding.kind == Finding::Kind::Fault && GetKey(*finding.row) == tables[0].first)
            faults.push_back(finding.text);
    }
    return faults;
}

TEST(GameCheck, PassesTheShippedContentAndFindsMisspeltNames) {
    // GameCheck reports on pictures and on what level boards hold, so the data files stay open
    // until both runs below are over.
    engine::Assets::Open("build/data");
    engine::Bundles::ReadInPlace();
    // With nothing replaced the list has to be empty, which is what ties the mistakes found below
    // to the rows planted there.
    EXPECT_THAT(GameCheck::Run(*ShippedWith({})), testing::IsEmpty());
    const std::string frames = R"({"level41": {"AnimalUid": "dog"}, "level53": {"AnimalUid": "cat"}})";
    const std::string hands = R"({"louvre": {"ImageUrl": "https://pictures.mossgate.example/sights/nobody.png"}})";
    // HudActions has one good name and one bad, so the message must point at index 1. EndCondition
    // is sound and stands beside the misspelt StartCondition.
    const auto mistakes = GameCheck::Run(*ShippedWith({{"FBUnifiedPromotionConfig", R"json({"sale": {
        "StartCondition": "player.WinStraek >= 3", "EndCondition": "player.IsPayer",
        "ActivationCall": "player:AddWatchedAd(); player:MarkAsVisited(1); ",
        "HudActions": [{"Action": "give_reward"}, {"Action": "give_rewards"}]}})json"},
                                                       {"AnimalsOnMapConfig", frames},
                                                       {"HelpingHandsConfig", hands}}));
    engine::Assets::Close();
    // A superset is enough, since replacing whole tables may leave other shipped rows pointing at
    // rows that are gone.
    EXPECT_THAT(
        mistakes,
        testing::IsSupersetOf(
            {HasSubstr("For UnifiedPromotionConfig sale StartCondition player.WinStraek >= 3 "
                       "Condition:player.WinStraek >= 3 \n error "
                       "Unknown method identifier"),
             HasSubstr("Could't find method 'player:MarkAsVisited'"),
             HasSubstr(
                 "sale HudActions[1].Action give_rewards Condition:give_rewards \n error there is no such action"),
             HasSubstr("louvre ImageUrl https://pictures.mossgate.example/sights/nobody.png"),
             HasSubstr("level41: the board has no frame with an animal, and not the dog"),
             HasSubstr("level53: the board has a rabbit in its frames, and not the cat")}));
}

// Each case is a sound row, and then the same with one slip after the other.
TEST(ContentRules, PassSoundRowsAndNameEachSlip) {
    // The text in right is looked for in the JSON of the first table, wrong goes in its place, and
    // fault is a part of the message that has to come of it.
    struct Slip {
        std::string right, wrong, fault;
    };
    // JumpOffset counts back from the target that holds it, here the one at index 2. An offset of
    // 2 lands on index 0, which is sound; 1 lands on index 1, the idle one, and 3 would land
    // before the start. The slips below use these last two.
    const std::string behaviors =
        R"({"stroll": {"WalkTargets": [{"Type": 3, "Tag": "LOOP"}, {"Type": 5}, {"Type": 6, "JumpOffset": 2}],
                                                 "NextBehavior": {"Type": 1, "NextBehavior": "stroll"}}})";
    const std::string city =
        R"({"harbor": {"CityListImageName": "a", "CityListLockedImage": "a", "IconName": "a", "FlagImage": "a",
                                            "MarkerPoint": {}, "TransitionPrefab": "a", "CompletionReward": "regular=5, cardpack=9"}})";
    // The first table of a case is the one that gets spoiled and whose faults count; those after
    // it set up its surroundings. A right text is chosen with its first occurrence in mind: in the
    // store item the slip of 2 hits Type, because no 2 comes before it.
    const struct {
        Tables tables;
        std::vector<Slip> slips;
    } cases[] = {
        {{{"FBLockItemConfig",
           R"({"social_match3level_x": {"ItemType": "Social", "ConditionType": "Match3Level", "Args": ["level2"]}})"}},
         {{"social_match3level_x", "social_x", "social_x expected to have in the beginning social_match3level"},
          {"level2", "levle2", "has incorrect level uid as arg levle2"}}},
        {{{"FBLocationConfig", city}, {"FBQuestConfig", "{}"}},
         {{"regular=", "regluar=", "'regluar' is no currency, booster or item"},
          {"=9", "=10", "cannot give 10 cardpack"},
          {"\"MarkerPoint\": {}", "\"CityOrder\": 0", "MarkerPoint is not set for LocationConfig harbor"},
          {"\"MarkerPoint\"", "\"CityOrder\": -1, \"MarkerPoint\"",
           "CityOrder for harbor is below 0. CityOrder can't be negative in LocationConfig"},
          {"harbor", "harbor2", "must not end in a digit"}}},
        {{{"FBProgressionLevelConfig",
           R"({"harbor1": {"Name": "1", "LocationUid": "harbor", "SortOrder": 3, "GoodTurns": 9},
              "harbor_qx101": {"LocationUid": "harbor", "Name": "1", "SortOrder": 3.52, "GoodTurns": 9}})"},
          {"FBLocationConfig", city}},
         {{"3.52", "3.4", "expected to have sort order 3.5"},
          {"harbor1", "harbour1", "Typo in level harbour1, expected harbor1"}}},
        {{{"FBMapPlaceableConfig", R"({"mill": {"BlueprintUid": "amsterdam_windmill",
              "QuestUid": "airport_map_all_best", "BlueprintObjectiveUid": "levels"}})"}},
         {{"amsterdam_windmill", "windmil", "Couldn't find POIEntity windmil for placeable mill"},
          {"levels", "level", "Couldn't find Objective level for placeable mill"}}},
        {{{"BehaviorConfig", behaviors}},
         {{"\"JumpOffset\": 2", "\"JumpOffset\": 3", "leads to an earlier target"},
          {"\"JumpOffset\": 2", "\"JumpOffset\": 1", "onto an idle target"},
          {"\"stroll\"}", "\"run\"}", "names no behaviour"}}},
        {{{"SpawnDecorationConfig",
           R"({"quay": {"LocationUid": "harbor", "Spawns": [{"Uid": "cat"}], "Behaviors": [{"Uid": "stroll"}],
              "Max": 1, "Frequency": 1, "Path": {"IntermediateStep": 9, "Points": {"0": {}, "1": {}, "2": {}, "3": {}}, "Vertices": [
                  {"Owner": 0, "Neigbours": [1], "Tags": ["SPAWN"]}, {"Owner": 1, "Neigbours": [2], "Tags": ["LOOP"]},
                  {"Owner": 2, "Neigbours": [1, 3], "Tags": ["LOOP"]}, {"Owner": 3, "Tags": ["DESPAWN"]}]}}})"},
          {"BehaviorConfig", behaviors},
          {"SpawnConfig", R"({"cat": {}})"},
          {"FBLocationConfig", city}},
         {{"[1, 3]", "[1]", "no way leads from point 0 to 3"},
          {"[1, 3]", "[3]", "the tag LOOP is no cycle"},
          {"DESPAWN", "EXIT", "needs the tags"},
          {"\"IntermediateStep\": 9", "\"IntermediateStep\": 0", "needs more than 0"}}},
        {{{"FBQuestConfig",
           R"({"q": {"Category": "WL", "CharacterIcon": "a", "Location": "moon", "RewardFb": {"regular": 1}, "ObjectivesFb": [
              {"Uid": "o", "QuestId": "q", "Thumbnail": "a", "CompleteCondition": "true", "Reward": {"bomb": 1},
               "ObjectiveCategory": "Level", "TakeMeUid": "t", "TakeMeParam": "p"}]}})"}},
         {{"WL", "WC", "EnableCondition is not set for QuestConfig q"},
          {"\"QuestId\": \"q\"", "\"QuestId\": \"p\"", "Objective o has incorrect QuestId p, it should be q"},
          {"Level", "Upgrade", "Objective o has incorrect ObjectiveCategory"}}},
        {{{"FBIAPStoreMarketItemConfig",
           R"({"pack": {"Category": "others", "Icon": "a", "Type": 2, "AmazonId": "a", "AppleId": "a", "GoogleId": "a",
              "WindowsId": "w", "RewardOrdered": {"Reward": [{"Uid": "life_inf", "Count": 30}]}}})"}},
         {{"\"w\"", "\"\"", "WindowsId is not set for IAPStoreMarketItemConfig pack"},
          {"2", "3", "Type is not defined for int 3 on pack"},
          {R"({"Uid": "life_inf", "Count": 30})", "", "Reward is null for IAPStoreMarketItemConfig pack"}}},
        {{{"GameEventConfig",
           R"({"harvest": {"GameplayType": 2, "SchedulingType": "Weekday", "WeekdaysSchedule": "Friday,Saturday",
              "DurationInDays": 2, "MinMaxScoreForLevel": [1, 5], "DailyMilestoneConfigs": [{"Goal": "Red=5", "Reward": "bomb=1"}]}})"}},
         {{",Saturday", "", "as many days as"},
          {"[1, 5]", "[1]", "exactly two"},
          {"[1, 5]", "[0, 5]", "MinMaxScoreForLevel[0]: needs more than 0"},
          {"\"GameplayType\": 2", "\"GameplayType\": 3", "CompetitionGameEventConfig has no 'harvest'"},
          {"\"GameplayType\": 2", "\"GameplayType\": 0", "needs eleven entries"}}},
        {{{"FBCollectionSetConfig",
           R"({"one": {"Order": 1, "UnlockLevel": "level5"}, "two": {"Order": 2, "UnlockLevel": "level9"}, "soon": {"Order": 3}})"},
          {"FBCollectionCardsConfig",
           R"({"a": {"SetUid": "one"}, "b": {"SetUid": "one", "Rarity": 1}, "c": {"SetUid": "two"}, "d": {"SetUid": "two"}})"}},
         {{"level9", "level4", "comes before that of one"},
          {"\"Order\": 2", "\"Order\": 0", "needs common and rare cards"}}},
    };
    for (const auto& [tables, slips] : cases) {
        // Shows first that the rows are sound, or a fault seen after a slip might have been there
        // before it.
        EXPECT_THAT(FaultsOf(tables), testing::IsEmpty()) << tables[0].first;
        for (const auto& [right, wrong, fault] : slips) {
            // A fresh copy for each slip, so that slips never add up.
            Tables slipped = tables;
            std::string& json = slipped[0].second;
            // Only the first match is replaced, and the two texts may differ in length, as =9 and
            // =10 do. Were right not in the JSON, find would give npos and replace would throw
            // std::out_of_range, so a slip that no longer fits its row cannot pass unseen.
            json.replace(json.find(right), right.size(), wrong);
            EXPECT_THAT(FaultsOf(slipped), testing::Contains(HasSubstr(fault)));
        }
    }
}

TEST(ConfigChecker, FindsTheRowsThatNameAnAsset) {
    Config config;
    SetTableFromJson(config, "OfferConfig",
                     R"({"a": {"Thumbnail": "icons/saw", "Category": "saw"}, "b": {"Thumbnail": "jigsaw"}})");
    std::string uses;
    // A name counts when it is the whole value or the last part of a path: Category saw and
    // Thumbnail icons/saw match, while jigsaw in row b and the folder icons do not. Both hits
    // belong to row a and share one line.
    EXPECT_TRUE(ConfigChecker::ContainsString(config, "saw", uses));
    EXPECT_EQ(uses,
              "Class OfferConfig property Category Class OfferConfig property Thumbnail (Config OfferConfig Uid a)\n");
    EXPECT_FALSE(ConfigChecker::ContainsString(config, "icons", uses));
}

}  // namespace

}  // namespace Zelk
