/*
 * Checks the player's record and what is built on it: the repair of old saves, purchases, streaks,
 * the skill that follows from level results, and the places with their levels. The simple tests
 * put a Player over a bare record and read the fields back. Those that need configuration or
 * services set these on a Game first, start it, and then act through its manager. LocationTest
 * builds a Location over a shared list of level states, so that a test can damage the states
 * beforehand and see them made whole. The last tests turn item names and amounts into known names
 * and texts.
 */
#include "Game.h"

#include "base/Record.h"
#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "config/tables/System.h"
#include "core/device/PlatformUtil.h"
#include "player/InventoryIds.h"
#include "player/PlayerProfileLocal.h"
#include "player/RewardsAmountStringFormatDefinitions.h"
#include "support/ExpectedErrors.h"

namespace {

using namespace Zelk;
using testing::ElementsAre;
using testing::IsEmpty;

using PlayerTest = GameTest;

TEST_F(PlayerTest, OldRecordsAreMadeWhole) {
    PlatformUtil::SetFacts({.appVersion = "A"});
    auto record = std::make_shared<PBGame::PBPlayer>();
    base::Decode(std::string_view("\xda\x02\x03\x0a\x01\x61", 6), *record);  // an event without its state
    // Making the Player multiplies Earned and Spent by ten and leaves Bought alone. Ten times
    // INT64_MAX would overflow, so Spent is held at the largest multiple of ten that fits.
    record->Wallet.emplace().WalletCurrency["regular"] = {.Bought = 7, .Earned = 10, .Spent = INT64_MAX};
    record->DailyTriviaSeed = 5;
    Player player(record);
    EXPECT_THAT(record->OpenedEpisodeScenes, ElementsAre("airport"));
    EXPECT_EQ(record->CurrentEpisodeScene, "airport");
    EXPECT_EQ(record->SocialData->LastSeenRankWorld, 0);
    EXPECT_EQ(record->SocialData->LastVisualizedRankWorld, -1);
    EXPECT_EQ(record->DailyLoginData->DailyTriviaSeed, 5);
    EXPECT_EQ(record->PreviousVersion, "A");
    EXPECT_TRUE(record->GameEventStates.at("a"));
    EXPECT_EQ(record->Wallet->WalletCurrency["regular"].Earned, 100) << "coins of old saves are worth more";
    EXPECT_EQ(record->Wallet->WalletCurrency["regular"].Bought, 7);
    EXPECT_EQ(record->Wallet->WalletCurrency["regular"].Spent, INT64_MAX / 10 * 10);

    PlatformUtil::SetFacts({.appVersion = "B"});
    // Twice with the same version: the second time must neither push "B" into PreviousVersion nor
    // raise the coins once more.
    for (int i = 0; i < 2; i++) Player{record};
    EXPECT_EQ(record->CurrentVersion, "B");
    EXPECT_EQ(record->PreviousVersion, "A");
    EXPECT_EQ(record->Wallet->WalletCurrency["regular"].Earned, 100) << "once";
    // The facts are shared by the whole program, so they are put back for the tests that follow.
    PlatformUtil::SetFacts({});
}

TEST_F(PlayerTest, RemembersPurchases) {
    Player player(std::make_shared<PBGame::PBPlayer>());
    EXPECT_FALSE(player.IsPayer());
    EXPECT_EQ(player.GetLastIAPBought(), "");
    player.AddIAPRecord("packs.small", 50, 1);
    player.AddIAPRecord("packs.large", 50, 2);
    EXPECT_TRUE(player.IsWhale() && !player.IsSuperWhale());
    // Both cost 50, and an equal price does not replace the first.
    EXPECT_EQ(player.PlayerDO().MaxIAPBought, "packs.small");
    EXPECT_EQ(player.GetLastIAPBought(), "packs.large");
    // A group name finds the packs below it, while HasPurchased wants the full name.
    EXPECT_TRUE(player.HasPurchasedAnyOf("packs") && !player.HasPurchased("packs"));
}

TEST_F(PlayerTest, CountsStreaksAndKeepsGroups) {
    Player player(std::make_shared<PBGame::PBPlayer>());
    std::vector<std::string> visited;
    player.ModalVisited.Add(&player, [&](const std::string& name) { visited.push_back(name); });
    for (auto name : {"Preview", "VIP_Intro", "Preview"}) player.MarkAsVisited(name);
    EXPECT_THAT(visited, ElementsAre("Preview", "VIP_Intro"));

    player.IncCurrentWinStreak();
    player.TryIncrementFirstTryWinsCount();
    player.IncLossStreak();
    // This one follows a loss and adds nothing, so the count stays at 1.
    player.TryIncrementFirstTryWinsCount();
    player.ResetWinStreak();
    EXPECT_EQ(player.PlayerDO().Stats->LongestWinStreak, 1);
    EXPECT_EQ(player.PlayerDO().Stats->FirstTryWinsCount, 1);

    player.AddAbTestGroup("a", "1");
    player.AddAbTestGroup("b", "2");
    // The function says which tests still exist; groups of the others are dropped.
    player.RemoveMissingAbTestGroups([](const std::string& test) { return test == "b"; });
    EXPECT_TRUE(player.BelongsToAbTestGroup("b", "2") && !player.ContainsAbTest("a"));
    player.PlayerDO().WildCardTokenAmount = 450;
    // 200 tokens make a card: 450 give two cards and leave 50.
    EXPECT_EQ(player.WildCardsCount(), 2);
    EXPECT_EQ(player.WildCardTokensCount(), 50);
    EXPECT_EQ(player.GetLastInteractionTimestamp("store"), -1);
}

TEST_F(PlayerTest, ClaimedSetsAreFoundWhereverTheyStand) {
    Player player(std::make_shared<PBGame::PBPlayer>());
    player.PlayerDO().CollectionSets = {{.Id = "new"}, {.Id = "birds", .Claimed = true}, {.Id = "boats"}};
    EXPECT_TRUE(player.IsCollectionSetClaimed("birds"));
    // "new" stands in the list without being claimed and "locked" is not there at all; both answer
    // false.
    EXPECT_FALSE(player.IsCollectionSetClaimed("new") || player.IsCollectionSetClaimed("locked"));
    // The result points into the record itself, so the change is seen there.
    player.FindCollectionSet("boats")->Claimed = true;
    EXPECT_TRUE(player.PlayerDO().CollectionSets[2].Claimed);
}

TEST_F(PlayerTest, CountsAdvertsAndLikes) {
    Player player(std::make_shared<PBGame::PBPlayer>());
    // Starts with ones to show that a failed lookup clears the data instead of leaving what was in
    // it.
    PlayerAdData ad{1, 1};
    EXPECT_FALSE(player.TryGetAdCooldownState("AdWatched_map", ad));
    EXPECT_EQ(ad.NumWatched + ad.CooldownEndTime, 0);
    player.SetAdCooldownState("AdWatched_map", {.CooldownEndTime = 90, .NumWatched = 2});
    EXPECT_TRUE(player.TryGetAdCooldownState("AdWatched_map", ad));
    EXPECT_EQ(ad.CooldownEndTime, 90);
    EXPECT_EQ(ad.NumWatched, 2);

    // Each like goes into the total, but just those passed as true use up the limit.
    for (bool counts : {false, false, true}) player.POIRewardsInfo().RegisterPOILike(counts);
    EXPECT_EQ(player.PlayerDO().POIRewardsData->LikesTotalCount, 3);
    EXPECT_EQ(player.PlayerDO().POIRewardsData->LikesLimitCounter, 1);
}

TEST_F(PlayerTest, APurchaseMakesTheNextLevelsKind) {
    Game game(folder.path);
    game.config->Set("default", SystemConfig{.AssistWinAfterIap = 2});
    game.Start();
    game.manager->RecordIap("packs.small", 1.99);
    EXPECT_EQ(game.Record().IAPHistory.at(0).Timestamp, StartTime);
    for (int left : {2, 1, 0, 0}) {  // the first is the level in which it was made
        game.manager->OnLevelEnded({.UsedAssistAfterIap = true});
        // Two levels end in each round, yet the count falls by one at most, so a level lost to a
        // failed shuffle costs none of the assisted ones.
        game.manager->OnLevelEnded({.Outcome = LevelOutcome::ShuffleFailed, .UsedAssistAfterIap = true});
        EXPECT_EQ(game.Record().WinAfterIapLevels, left);
    }
}

TEST_F(PlayerTest, EachResultCountsForItsStreak) {
    using enum LevelOutcome;
    Game game(folder.path);
    // Thresholds of 9 are out of reach for streaks that start at 1, so no streak is used up while
    // the cases run.
    game.config->Set("default", PlayerSkillConfig{.NotNearWinThreshold = 9,
                                                  .NotNearLossThreshold = 9,
                                                  .WinWhenAimToLoseThreshold = 9,
                                                  .LoseWhenAimToWinThreshold = 9,
                                                  .WinValueForNearLoss = 0.8f,
                                                  .WinRateThreshold = 50});
    game.Start();
    // LoseWhenAimingToWin, NotNearWin, WinWhenAimingToLose and NotNearLoss afterwards; all were 1.
    const std::pair<LevelResult, std::array<int, 4>> cases[] = {
        {{.Outcome = Win, .MovesLeft = 4, .AimedAtWinning = true}, {0, 2, 1, 1}},
        {{.Outcome = Win, .MovesLeft = 3, .AimedAtWinning = true}, {0, 0, 1, 1}},
        {{.Outcome = Win, .Plus5MovesUsed = 1, .AimedAtWinning = true}, {2, 1, 1, 1}},
        {{.Outcome = Exit, .AimedAtWinning = true}, {2, 1, 1, 1}},
        {{.Outcome = Win}, {1, 1, 2, 1}},
        {{.Outcome = Win, .Plus5MovesUsed = 1}, {1, 1, 0, 0}},
        {{.Outcome = Win, .Plus5MovesUsed = 2}, {1, 1, 0, 2}},
        {{.Outcome = OutOfMoves, .WinValue = 0.8f}, {1, 1, 0, 0}},
        {{.Outcome = OutOfMoves, .WinValue = 0.7f}, {1, 1, 0, 2}},
        {{.Outcome = OutOfMoves, .Plus5MovesUsed = 1, .WinValue = 0.9f}, {1, 1, 0, 2}},
        {{.Outcome = ShuffleFailed}, {1, 1, 1, 1}},
    };
    auto& streaks = *game.Record().LevelOutcomeStreaks;
    // Aimed at winning, a win with 4 moves left is not near and one with 3 is. A win that needed
    // extra moves counts there as a loss. Aimed at losing, one use of extra moves makes a near
    // loss and two do not. A lost level is near from a WinValue of 0.8 on, unless extra moves were
    // used, so 0.9 with one use still raises NotNearLoss to 2.
    for (const auto& test : cases) {
        // Begins anew with ones, so a streak that was reset, one that grew and one left alone read
        // 0, 2 and 1.
        streaks = {1, 1, 1, 1};
        game.manager->OnLevelEnded(test.first);
        const std::array after{streaks.LoseWhenAimingToWin, streaks.NotNearWin, streaks.WinWhenAimingToLose,
                               streaks.NotNearLoss};
        // test is a reference into the array, so the difference of the addresses is the number of
        // the case.
        EXPECT_EQ(after, test.second) << "case " << &test - cases;
    }
}

// A streak that reaches its threshold of 2 moves the modifier by one step of 0.1, held within the
// caps.
TEST_F(PlayerTest, LevelResultsMoveTheSkill) {
    Game game(folder.path);
    game.config->Set("default", PlayerSkillConfig{.WinSkillStep = 0.1f,
                                                  .LoseSkillStep = 0.1f,
                                                  .NotNearWinThreshold = 2,
                                                  .NotNearLossThreshold = 2,
                                                  .WinWhenAimToLoseThreshold = 2,
                                                  .LoseWhenAimToWinThreshold = 2,
                                                  .WinValueForNearLoss = 0.8f,
                                                  .WinSkillModifierCap = {-0.2f, 0.3f},
                                                  .LoseSkillModifierCap = {-1, 1},
                                                  .WinRateThreshold = 50});
    game.Start();
    auto& record = game.Record();
    auto& streaks = *record.LevelOutcomeStreaks;
    record.OnAimToWinSkillModifier = 0.25f;
    auto win = [&](int movesLeft) {
        game.manager->OnLevelEnded({.Outcome = LevelOutcome::Win, .MovesLeft = movesLeft, .AimedAtWinning = true});
    };
    win(4);
    // Three moves left is a near win and breaks the streak, so it takes two more wins to move the
    // skill.
    win(3);
    EXPECT_EQ(streaks.NotNearWin, 0);
    win(4);
    win(5);
    // 0.25 and a step of 0.1 would be 0.35; the cap holds it at 0.3.
    EXPECT_FLOAT_EQ(record.OnAimToWinSkillModifier, 0.3f);
    record.OnAimToWinSkillModifier = -0.15f;
    // Leaving without playing does not break the row, so the two real losses still make a streak.
    // From -0.15 the step would lead to -0.25, and the cap stops it at -0.2.
    for (auto outcome : {LevelOutcome::Lose, LevelOutcome::ExitWithoutPlaying, LevelOutcome::OutOfMoves}) {
        game.manager->OnLevelEnded({.Outcome = outcome, .AimedAtWinning = true});
    }
    EXPECT_FLOAT_EQ(record.OnAimToWinSkillModifier, -0.2f);
    // These are not aimed at winning, and 0.5 lies below the 0.8 of a near loss, so two of them
    // lower the other modifier by a step.
    game.manager->OnLevelEnded({.Outcome = LevelOutcome::Lose, .WinValue = 0.5f});
    game.manager->OnLevelEnded({.Outcome = LevelOutcome::Lose, .WinValue = 0.5f});
    EXPECT_FLOAT_EQ(record.OnAimToLoseSkillModifier, -0.1f);
    // A target win rate of 50 reaches WinRateThreshold, so the level is not taken as one meant to
    // be lost and NotNearLoss does not grow.
    game.manager->OnLevelEnded({.Outcome = LevelOutcome::Lose, .TargetWinRate = 50});
    EXPECT_EQ(streaks.NotNearLoss, 0);
}

TEST_F(PlayerTest, LastLevelTravelsWithTheSave) {
    Game game(folder.path);
    auto profile = std::make_shared<PlayerProfileLocal>(std::make_shared<Preferences>(folder.path / "p.json"));
    game.context.AddServiceToRegister<PlayerProfileLocal>(profile);
    game.Start();
    LastLevelPlayedData data{.AnimationsBaseLevelUid = "level3", .LevelStage = 1, .ProgressUpdate = true};
    data.LevelOutcome = LevelOutcome::Win;
    profile->SetLastLevelPlayedData(data);
    auto read = profile->GetLastLevelPlayedData();
    EXPECT_EQ(read.LevelForFillingAnimation(), "level3");
    EXPECT_TRUE(read.Win() && !read.Lose());
    // Text that cannot be read gives default data instead of failing. The stage saved above was 1,
    // so a 0 also shows that nothing of the old data is kept.
    for (const char* damaged : {"", "?", "abc=", "AAAA", "=====", "CgVsZXZlbA=="}) {
        game.Record().LastLevelPlayedData = damaged;
        EXPECT_EQ(profile->GetLastLevelPlayedData().LevelStage, 0) << damaged;
    }
    EXPECT_TRUE(profile->IsTutorialEnabled());
    profile->SetTutorialEnabled(false);
    EXPECT_FALSE(profile->IsTutorialEnabled());
}

// --- Places ---

class Ordering : public base::Service, public ILevelsOrderingManager {
public:
    const std::vector<std::string>& GetOrderedLevelUidsByLocation(const std::string&) override { return levels; }
    std::string GetNextLevelUid(const std::string& uid, bool) override { return At(uid, 1); }
    std::string GetPreviousLevelUid(const std::string& uid, bool) override { return At(uid, -1); }
    std::vector<std::string> levels;

private:
    std::string At(const std::string& uid, int step) {
        // The distance becomes an int before the step is added, so the place before the first
        // level is -1 and gives an empty name, as does the place after the last.
        int place = int(std::find(levels.begin(), levels.end(), uid) - levels.begin()) + step;
        return place >= 0 && place < int(levels.size()) ? levels[size_t(place)] : "";
    }
};

// Four levels, paris1 to paris4, with the sort orders 21 to 24. Every Location from Make works on
// the same source and states, so what a test puts there first is what the constructor finds.
class LocationTest : public GameTest {
protected:
    LocationTest() {
        source->UId = "paris";
        config.Set("paris", LocationConfig{.Uid = "paris", .CompletionReward = "vip=10"});
        for (int i = 1; i <= 4; i++) AddLevel("paris" + std::to_string(i), 20 + i);
    }
    void AddLevel(const std::string& uid, float sortOrder) {
        ordering.levels.push_back(uid);
        // A negative order stands for a level without a row; 0 gives a row that has no place in
        // the order.
        if (sortOrder >= 0) config.Set(uid, ProgressionLevelConfig{.Uid = uid, .SortOrder = sortOrder});
    }
    Location Make() { return Location(config, ordering, source, states); }

    TestConfig config;
    Ordering ordering;
    std::shared_ptr<PBGame::PBLocation> source = std::make_shared<PBGame::PBLocation>();
    std::shared_ptr<PBGame::LevelStateList> states = std::make_shared<PBGame::LevelStateList>();
};

TEST_F(LocationTest, MakesItsStatesWhole) {
    support::ExpectError("has no row or no sort order and is left out");
    config.Set("paris2", LevelViewConfig{.PoiEntityUid = "tower"});
    AddLevel("paris5", -1);  // no row
    AddLevel("paris6", 0);   // no place
    for (int stage : {2, 0, 1}) {
        // Pads with empty entries up to index 19 in the first round and changes nothing
        // afterwards, when the size is 21 and then 22. So the stages 2, 0 and 1 land at 20, 21 and
        // 22, one below the sort orders of paris1 to paris3.
        states->resize(20 + states->size() % 20);
        states->push_back(std::make_shared<PBGame::LevelState>());
        states->back()->Stage = stage;
    }
    states->resize(23);
    auto paris = Make();
    EXPECT_EQ(paris.TotalLevelNumber(), 4);
    // The entry for paris4, at index 23, was missing and has been added.
    EXPECT_EQ(states->size(), 24u);
    EXPECT_EQ(paris.GetLevelStage("paris1"), 2);
    EXPECT_EQ(paris.GetLevelState("paris2")->Type, int(LevelStateType::AvailableToPlay));
    // paris2 has a place of interest in its view row, and its marker stays locked until the level
    // is passed.
    EXPECT_EQ(paris.GetLevelState("paris2")->POIMarkerState, int(POIMarkerStateType::Lock));
    EXPECT_EQ(paris.GetLevelStage("paris3"), 0) << "it lies behind one that was never passed";
    EXPECT_EQ(paris.GetHighestPassedLevelUid(), "paris1");
    EXPECT_EQ(paris.GetLastUnlockedLevel(), "paris2");
    // -1 tells a level that was left out from one that was not yet passed, which has 0.
    EXPECT_EQ(paris.GetLevelStage("paris5"), -1);
    EXPECT_EQ(errors.size(), 2u);
    EXPECT_EQ(paris.CompletionReward().at("vip"), 10);
    EXPECT_EQ(paris.Flag(), "paris_FlagSprite");
}

TEST_F(LocationTest, StagesGrowInOrder) {
    support::ExpectError("Attempt to set level stage");
    auto paris = Make();
    // Gives back the stage afterwards, so a refused change shows as the old number.
    auto set = [&](const char* uid, int stage, bool force = false) {
        paris.SetLevelStateStage(*paris.GetLevelState(uid), stage, force);
        return paris.GetLevelStage(uid);
    };
    EXPECT_EQ(set("paris3", 1), 0) << "the one before it was not passed";
    EXPECT_EQ(paris.GetLevelState("paris4")->Type, int(LevelStateType::AvailableToPlay)) << "but the next one opens";
    EXPECT_EQ(set("paris1", 1), 1);
    EXPECT_EQ(set("paris1", 3), 1) << "a replay";
    // Once a level has a stage, a higher one needs force. paris2, still at 0, goes straight to 2
    // without it.
    EXPECT_EQ(set("paris1", 3, true), 3);
    EXPECT_EQ(set("paris2", 2), 2);
    // Stages are now 3, 2, 0 and 0. Two of four levels are beyond stage 0, two have reached silver
    // and one gold, and the first of those lowest in stage is the next to replay.
    EXPECT_FLOAT_EQ(paris.GetStageProgress(0), 0.5f);
    EXPECT_EQ(paris.SilverLevelsPassedNumber(), 2);
    EXPECT_EQ(paris.GoldLevelsPassedNumber(), 1);
    EXPECT_EQ(paris.GetAllLevelsPlayed().size(), 2u);
    EXPECT_EQ(paris.NextReplayLevel()->SourceUid, "paris3");
    set("paris3", 1);
    set("paris4", 1);
    EXPECT_TRUE(paris.BronzeCompleted() && !paris.SilverCompleted() && !paris.ReplayMode());
    EXPECT_EQ(paris.GetHighestPassedLevelUid(), "paris1") << "all are passed";
}

TEST_F(LocationTest, ASideMapHasItsOwnListAndIsReplayed) {
    support::ExpectError("No reward for location completion is not expected, fallback");
    support::ExpectError("Virtual level state is used, instance is different from");
    // Replaces the row of the fixture, so its reward is gone and the fallback of 3000 applies.
    config.Set("paris", LocationConfig{.Uid = "paris", .IsSideMapLocation = true});
    auto cave = Make();
    EXPECT_EQ(cave.CompletionReward().at("regular"), 3000) << "where the table has none";
    const auto levels = cave.GetStates<PBGame::LevelState>();
    // The list has one entry for each level and no padding in front, unlike that of an ordinary
    // location.
    EXPECT_EQ(levels, *states) << "by position, not by sort order";
    for (size_t i : {3, 2, 1, 0}) cave.SetLevelStateStage(*levels[i], 1);  // in any order
    EXPECT_TRUE(cave.ReplayMode());

    // A copy of the state of paris4 that is not in the location's list. Its stage is set all the
    // same, with an error, but the location takes no note: paris1, set last in the loop, stays the
    // last level played.
    PBGame::LevelState stranger = *levels[3];
    cave.SetLevelStateStage(stranger, 3);
    EXPECT_EQ(stranger.Stage, 3);
    EXPECT_EQ(cave.GetSource().LastLevelPlayed, "paris1");
    EXPECT_THAT(errors, ElementsAre(testing::HasSubstr("No reward"), testing::HasSubstr("Virtual level state")));
}

class Places : public base::Service, public ILocationManager {
public:
    std::shared_ptr<Location> GetLocationByUid(std::string_view uid) override {
        auto* place = places.Find(uid);
        // An unknown name gives null, which is how "atlantis" below comes to have no location.
        return place ? *place : nullptr;
    }
    std::shared_ptr<PBGame::LevelState> GetLevelState(std::string_view) override { return nullptr; }
    bool IsLocationUnlocked(std::string_view) override { return true; }
    Uids GetListOfUnlockedLocations() override { return {}; }
    std::string GetLastUnlockedLocation(bool) override { return "paris"; }
    std::shared_ptr<Location> GetPopupCity() override { return popupCity; }

    base::OrderedMap<std::string, std::shared_ptr<Location>> places;
    std::shared_ptr<Location> popupCity;
};

TEST_F(LocationTest, ThePlayerIsAlwaysOnTheMap) {
    support::ExpectError("Setting null or empty location instead of rome which is not");
    auto places = std::make_shared<Places>();
    for (const char* uid : {"paris", "rome", "cave"}) {
        auto place = std::make_shared<PBGame::PBLocation>();
        place->UId = uid;
        // One side is made a std::string so that the letters are compared and not the addresses.
        config.Set(uid, LocationConfig{.CompletionReward = "vip=1", .IsSideMapLocation = uid == std::string("cave")});
        places->places[uid] = std::make_shared<Location>(config, ordering, place, states);
    }
    Game game(folder.path);
    game.context.AddServiceToRegister<ILocationManager>(places);
    game.Start();
    EXPECT_EQ(game.manager->CurrentLocationUid(), "paris");
    game.manager->SetCurrentLocation("rome");
    // A side map, an unknown place and an empty name: each is refused, and the player stays in
    // rome.
    for (const char* uid : {"cave", "atlantis", ""}) game.manager->SetCurrentLocation(uid);
    EXPECT_EQ(game.manager->CurrentLocation(), places->places["rome"]);
    game.Record().CurrentLocationUid = "cave";
    // A side map found in the record is not accepted either. Asking for the place falls back to
    // the last unlocked one and also writes it into the record.
    EXPECT_EQ(game.manager->CurrentLocationUid(), "paris");
    EXPECT_EQ(game.Record().CurrentLocationUid, "paris");
    places->popupCity = places->places["cave"];
    // An open popup city goes before the place in the record, even though it is a side map.
    EXPECT_EQ(game.manager->CurrentLocationUid(), "cave");
}

// --- Names ---

TEST(InventoryIds, KnowEventsAndRaces) {
    EXPECT_EQ(InventoryItems::GetKnownStageUid("foodcarnival_stage2"), "foodcarnival_stage2");
    // The known name is found inside a longer one, with a year before it and a variant after it.
    EXPECT_EQ(InventoryItems::GetKnownStageUid("2023_foodcarnival_stage3_b"), "foodcarnival_stage3");
    EXPECT_EQ(InventoryItems::GetRaceEventStageCurrency("new"), "race_event_worldrace_karting");
    EXPECT_EQ(InventoryItems::GetGameEventScoreUid(GameEventGameplayType::Completion), "game_event_score");
    // The way back does not work for every name: the general score name tells no kind, while that
    // of the mayor does.
    EXPECT_EQ(InventoryItems::GetGameplayTypeByScoreUid("game_event_score"), GameEventGameplayType::None);
    EXPECT_EQ(InventoryItems::GetGameplayTypeByScoreUid("mayor_event_score"), GameEventGameplayType::Mayor);
    EXPECT_FALSE(InventoryBoosters::IsBooster("extra_move"));
}

// Gives back the id itself, so the tests see which text was chosen. With arguments it adds one
// placeholder or two, and the numbers handed over become visible as well.
class Texts : public ILocalizationManager {
public:
    std::string getLocalizedText(const std::string& id, bool) override { return id == "MUG_NAME" ? "A mug" : id; }
    std::string getLocalizedTextWithArgs(const std::string& id,
                                         const std::vector<base::FormatArgument>& args) override {
        return base::FormatText(id + (args.size() > 1 ? " {0} {1}" : " {0}"), args);
    }
};

// Endless items are counted in minutes: 45 stays minutes, 60 becomes one hour, and 90 becomes 1
// and 30. What is not a number comes back unchanged. A single mug shows its name, several shovels
// an x with the count, and coins the bare number.
TEST(InventoryIds, AmountsHaveTexts) {
    Texts texts;
    auto text = [&](const char* uid, const char* count) {
        return RewardsAmountStringFormatDefinitions::LocalizeCurrencyCount(uid, count, texts, false, true);
    };
    EXPECT_EQ(text("bomb_inf", "45"), "INF_LIVES_TIME_M 45");
    EXPECT_EQ(text("bomb_inf", "60"), "INF_LIVES_TIME_H 1");
    EXPECT_EQ(text("life_inf", "90"), "INF_LIVES_TIME_HM 1 30");
    EXPECT_EQ(text("life_inf", "soon"), "soon");
    EXPECT_EQ(text("mug", "1"), "A mug");
    EXPECT_EQ(text("shovel", "3"), "x3");
    EXPECT_EQ(text("regular", "30"), "30");
}

}  // namespace
