/*
 * Runs films that pay a reward through their caps, failures, restarts and closed windows.
 * StandIns::Preset decides whether a film is accepted or declined, and Network decides whether the
 * server hears of it and how late, so both have to be set before the film starts. The loot box and
 * its draw by weight are covered too, and PaidOnce gets one flow for each of three placements.
 */
#include "core/time/TimeText.h"
#include "hud/frame/HudDoors.h"
#include "player/ILocationManager.h"
#include "services/ads/VideoAdsPlayer.h"
#include "store/Shopping.h"
#include "store/videos/AdLootboxManager.h"
#include "store/videos/WatchVideoAdModal.h"
#include "support/game/PaidOnce.h"

namespace Zelk {
namespace {

class RewardedFilms : public Shopping {
protected:
    void SetUp() override {
        StandIns::Preset(StandIn::Film, Outcome::Accept);
        Shopping::SetUp();
    }
    void WaitForFilm() {
        ASSERT_TRUE(WaitUntil([&] { return Service<VideoAdsPlayer>()->IsReady(); }));
    }
    bool Watch() {
        WaitForFilm();
        return Await(Service<IRewardedVideos>()->TryToPlayVideoAd("free_life"));
    }
    // Asking for availability is what logs the reason, so the last one logged belongs to this
    // question. An empty text means that the film is available.
    std::string WhyNot(const std::string& placement) {
        WaitForFilm();
        if (Service<IRewardedVideos>()->IsAdAvailable(placement)) return "";
        return analytics.Values("no_ads_available", "reason").back();
    }
};

TEST_F(RewardedFilms, CountUpToTheirCapOverARestartUntilTheWindowEnds) {
    EXPECT_EQ(WhyNot("popcorn_lootbox"), "level_not_reached");
    EXPECT_EQ(WhyNot("nowhere"), "no_placement_in_config");
    StandIns::Preset(StandIn::Film, Outcome::Decline);
    EXPECT_FALSE(Watch());
    StandIns::Preset(StandIn::Film, Outcome::Accept);
    EXPECT_TRUE(Watch() && Watch());
    EXPECT_EQ(WhyNot("free_life"), "");
    // With two films watched a payer is already at the cap, while others may see a third. The
    // declined film has not counted.
    Record().TotalIAPUSD = 1;
    EXPECT_EQ(WhyNot("free_life"), "watch_cap_reached") << "a payer has fewer";
    Record().TotalIAPUSD = 0;
    EXPECT_TRUE(Watch());
    Restart();
    EXPECT_FALSE(Watch());
    EXPECT_EQ(analytics.Lines("ad_watch_success").size(), 3u);
    // 0.26 days are 6.24 hours, long enough for the window of the cap to end.
    Play("days 0.26; wait 1");
    ASSERT_TRUE(Arrive());
    EXPECT_TRUE(Watch());
}

TEST_F(RewardedFilms, ThatTheServerDoesNotConfirmGiveNothingAndStillEnd) {
    support::AllowError("");
    Override("AdPlacementConfig", R"({"free_life": {"MaxFailedAttempts": 1}})");
    WaitForFilm();
    // The request that should confirm the film is lost, and with MaxFailedAttempts at 1 this
    // single failure blocks the placement. The second attempt therefore logs no ad_watch_fail.
    Network::Faulty.dropsRequest = 1;
    auto video = Service<IRewardedVideos>()->TryToPlayVideoAd("free_life");
    Play("until GenericModal 30; push Panel/Close");
    ASSERT_TRUE(WaitUntil([&] { return video.IsDone(); }));
    EXPECT_FALSE(video.Get());
    Network::Reset();
    ASSERT_TRUE(WaitUntil([] { return Connectivity::Reachable; }));
    EXPECT_FALSE(Watch()) << "the cap of failures is reached";
    EXPECT_EQ(analytics.Lines("ad_watch_fail").size(), 1u);
}

TEST_F(RewardedFilms, OneThatWasWatchedCountsThoughTheGameHasEndedBeforeItsReward) {
    support::AllowError("");
    Override("AdPlacementConfig", R"({"free_life": {"MaxFailedAttempts": 1}})");
    // The game ends once with the server's answer lost and once with the request itself lost. The
    // film is then set to Decline, so the first Watch can only succeed through the earlier film,
    // and the second must fail as that one is used up.
    for (const bool hasServerHeardOfIt : {true, false}) {
        SCOPED_TRACE(hasServerHeardOfIt);
        StandIns::Preset(StandIn::Film, Outcome::Accept);
        WaitForFilm();
        hasServerHeardOfIt ? void(Network::Unanswered = "checkVideoWatched") : void(Network::Faulty.dropsRequest = 1);
        auto video = Service<IRewardedVideos>()->TryToPlayVideoAd("free_life");
        Play("wait 12");
        Network::Reset();
        Restart();
        StandIns::Preset(StandIn::Film, Outcome::Decline);
        EXPECT_TRUE(Watch());
        EXPECT_FALSE(Watch());
    }
}

TEST_F(RewardedFilms, TheWaitingWindowCountsDownAndThenOffersTheFilm) {
    IContext& game = launcher->Game().WidestContext();
    // The text counts hours beyond a day instead of turning them into days. Its last digit is left
    // open, as some of the 5 spare seconds pass before the check.
    auto wanted = WaitForVideo(game, {WatchVideoAdViewState::Cooldown, "free_life", ServerSeconds() + 26 * 3600 + 5});
    Play("until Picture/Time; expect Picture/Time 26:00:0; push Content/Go");
    EXPECT_FALSE(Await(wanted));
    wanted = WaitForVideo(game, {WatchVideoAdViewState::Cooldown, "free_life", ServerSeconds() + 1});
    Play("until Picture/Play; push Content/Go");
    EXPECT_TRUE(Await(wanted));
}

TEST_F(RewardedFilms, OneBeforeALevelPacksABoosterForIt) {
    Override("LevelAdsConfig", R"({"default": {"BoostersGacha": {"linecrush": 2, "bomb": 2, "lightningstrike": 2}}})");
    // The booster is drawn, but each of the three gives 2, so the sum rises by 2 whichever comes.
    const auto count = [&] {
        return Things().GetBoosterAmount("linecrush") + Things().GetBoosterAmount("bomb") +
               Things().GetBoosterAmount("lightningstrike");
    };
    const int before = count();
    WaitForFilm();
    Play("push Level/Play; push Video; until Content/Amount; expect Content/Amount +2");
    EXPECT_EQ(count(), before + 2);
    Play("push StartLevelAdReward/Panel/Content/Go; board");
    EXPECT_EQ(count(), before + 1) << "one of them is on the board";

    Restart();
    // With two of the three already packed, lightningstrike is the only one left to give.
    for (const char* packed : {"linecrush", "bomb"}) {
        Things().AddBooster(packed, 1);
        Things().EquipAutoBooster(packed);
    }
    const int left = count();
    WaitForFilm();
    StandIns::Preset(StandIn::Film, Outcome::Accept);
    Network::Latency = 0.3;
    Play("push Level/Play; push Video");
    Service<IModalsManager>()->HideAllModals();
    EXPECT_TRUE(WaitUntil([&] { return count() > left; }, 20)) << "it pays though the window has gone";
    EXPECT_TRUE(Things().IsEquippedAutoBooster("lightningstrike")) << "the others are packed already";
}

TEST_F(RewardedFilms, TheLootBoxComesAfterFiveLevelsAndPaysEvenIfItsWindowHasGone) {
    Override("AdPlacementConfig", R"({"popcorn_lootbox": {"UnlockLevel": "level1"}})");
    const auto lootbox = Service<AdLootboxManager>();
    WaitForFilm();
    for (int level = 0; level < 5; level++) {
        EXPECT_FALSE(lootbox->ShouldShowAnnouncement());
        Service<ILocationManager>()->OnLevelPassed("level9", false);
    }
    EXPECT_TRUE(lootbox->ShouldShowAnnouncement());

    // The sum rises whether the box holds coins or shovels.
    const int64_t before = Coins() + Things().GetBoosterAmount("shovel");
    StandIns::Preset(StandIn::Film, Outcome::Accept);
    Network::Latency = 0.3;
    Play("lootbox; push Content/Go");
    Service<IModalsManager>()->HideAllModals();
    Play("until Reward/Collect");
    EXPECT_GT(Coins() + Things().GetBoosterAmount("shovel"), before);
    EXPECT_EQ(lootbox->GetRemainingNumberOfLevelsToPass(), 5);
}

TEST(LootBox, DrawsByWeight) {
    // The weights add up to 4, so row 1 covers chances up to and including a quarter and row 3 the
    // rest: 0.25 x 4 = 1 stays in row 1, 0.26 x 4 = 1.04 goes beyond. A weight of 0 is not drawn,
    // even at chance 0.
    const std::vector<PBConfig::AdGacha> rows{{.Weight = 0}, {.Weight = 1}, {.Weight = 0}, {.Weight = 3}};
    for (const auto& [chance, row] : {std::pair(0.0f, 1u), {0.25f, 1u}, {0.26f, 3u}, {1.0f, 3u}})
        EXPECT_EQ(AdLootboxManager::RollWithWeight(rows, chance), row) << chance;
}

// The prizes are drawn by chance, so the tables are made to offer only one.
RewardFlow VideoFlow(std::string name, std::string placement, std::string steps, int lives = 0) {
    const std::string onePrize = R"(server property LevelAdsConfig {"default": {)"
                                 R"("CurrenciesGacha": [{"CurrencyUid": "regular", "Range": [70], "Weight": 1}]}})";
    const std::string isOpen = R"(server property AdPlacementConfig {"popcorn_lootbox": {"UnlockLevel": "level1"}})";
    // The placement is captured by value, as the lambda is called after this function has
    // returned.
    const auto isCounted = [placement](IContext& context) {
        return context.Resolve<IPlayerManager>()->Player()->PlayerDO().AdData.contains("AdWatched_" + placement);
    };
    // The JSON goes in as an argument, so its braces are not read as format fields.
    return {.name = std::move(name),
            .setUp = fmt::format("{}; {}; answer Film Accept; from 10; lives {}; wait 2", onePrize, isOpen, lives),
            .steps = std::move(steps),
            .isCollected = isCounted};
}

// Lives default to 0, so that the lives window has a film to offer, while the booster flow gets 5
// to be able to start a level.
INSTANTIATE_TEST_SUITE_P(
    Videos, PaidOnce,
    testing::Values(
        VideoFlow("Life", "free_life", "push Lives/Body; push Offers/Video; wait 2"),
        VideoFlow("LootBox", "popcorn_lootbox",
                  "lootbox; push Content/Go; until Reward/Collect; wait 1; push Reward/Collect"),
        VideoFlow("Booster", "level_booster",
                  "push Level/Play; wait 1; seed 3; push Video; until Content/Amount; wait 1; back; wait 1; "
                  "back; wait 1",
                  5)),
    PaidOnce::NameOf);

}  // namespace
}  // namespace Zelk
