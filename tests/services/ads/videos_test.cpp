#include "backend/transport/ITransport.h"
#include "core/device/MultiDevice.h"
#include "engine/assets/Assets.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "protocol/GameSettings.h"
#include "protocol/forms/FormPost.h"
#include "services/ads/AdNetwork.h"
#include "services/ads/FakeAdsService.h"
#include "services/ads/VideoAdsPlayer.h"
#include "services/platform/PlatformFixture.h"

namespace Zelk {
namespace {

class Videos : public OnTheDevice {
protected:
    VideoAdsPlayer& Player() { return *Service<VideoAdsPlayer>(); }
    bool GetsReady(double seconds = 3) {
        return WaitUntil([this] { return Player().IsReady(); }, seconds);
    }
    // The outcome is preset before the play, because the film that starts next takes it. A player
    // that does not get ready is recorded as a failure, but the film is still tried.
    bool Watch(Outcome outcome) {
        StandIns::Preset(StandIn::Film, outcome);
        EXPECT_TRUE(GetsReady());
        return Await(Player().Play("test"));
    }
    int Watched() { return Service<IPlayerManager>()->Player()->PlayerDO().Stats->AdsWatched; }
};

TEST_F(Videos, OnlyAFilmWatchedToItsEndRewards) {
    StartFrom(5);
    ASSERT_TRUE(GetsReady());
    auto film = Player().Play("test");
    EXPECT_FALSE(Player().Play("test").Get()) << "a second one fails, and leaves the first alone";
    ASSERT_TRUE(Tap("Film/Safe/Decline"));
    EXPECT_FALSE(Await(film));

    ASSERT_TRUE(GetsReady());
    film = Player().Play("test");
    Play("wait 2; pause; wait 4; resume");
    EXPECT_FALSE(film.IsDone()) << "it does not run on in the background";
    EXPECT_TRUE(Await(film));
    EXPECT_EQ(Player().GetCurrentImpressionData().Network, "stand-in");
    EXPECT_EQ(Watched(), 1);

    EXPECT_FALSE(Watch(Outcome::Fail));
    // The reward is raised by hand when the failed film is already over. If it were kept, the
    // declined film after it would return true.
    Service<AdNetwork>()->Rewarded();
    EXPECT_FALSE(Watch(Outcome::Decline)) << "a reward reported late pays for no other film";
    EXPECT_TRUE(Watch(Outcome::Accept));
    EXPECT_EQ(Watched(), 2);
}

TEST_F(Videos, TheServerTakesOnlyReportsThatAreSignedWithItsKey) {
    StartFrom(5);
    // Both reports name the same user and differ only in their settings, so the key alone decides
    // between 200 and 403.
    const auto statusOfReport = [this](const GameSettings& settings) {
        const std::string report = FormPost::WatchedVideoReport(settings, Service<MultiDevice>()->GetUserId());
        return Await(Service<ITransport>()->Send({.path = FormPost::WatchedVideoPath, .body = report})).status;
    };
    EXPECT_EQ(statusOfReport(*engine::Asset<GameSettings>("Game")), 200);
    EXPECT_EQ(statusOfReport({.videoRewardKey = "guessed"}), 403);
}

TEST_F(Videos, ComeOnceTheServiceDoesAndBackOffWhileThereAreNone) {
    StandIns::Preset(StandIn::AdsStart, Outcome::Never);
    StandIns::Preset(StandIn::AdLoad, Outcome::Fail);
    StartFrom(5);
    support::ExpectError("Placement is null");
    EXPECT_FALSE(Player().Play("test").Get());

    int failedLoads = 0;
    base::Object counter;
    // Counting starts before the service is let go, so that the first failed load is counted too.
    Service<AdNetwork>()->Unavailable.Add(&counter, [&] { failedLoads++; });
    StandIns::Preset(StandIn::AdsStart, Outcome::Accept);
    EXPECT_FALSE(GetsReady());
    EXPECT_FALSE(Player().Play("test").Get());
    EXPECT_FALSE(Player().IsLoading());
    // Within the three seconds of GetsReady the loads fail three times, and between the attempts
    // nothing is loading. Trying again in each frame would give far more.
    EXPECT_EQ(failedLoads, 3);

    StandIns::Preset(StandIn::AdLoad, Outcome::Accept);
    EXPECT_TRUE(Watch(Outcome::Accept));
    ASSERT_TRUE(GetsReady());
    // A film that was ready stops being so when the connection goes.
    Play("offline; wait 1");
    EXPECT_FALSE(Player().IsReady());
}

TEST_F(Videos, TheFakePlacementShowsAgainAndAgainButNeverRewards) {
    StartFrom(5);
    FakeAdsService fake(launcher->Game().WidestContext());
    EXPECT_THROW(fake.CreatePlacement(RewardedVideoAdParams{}), base::BadCall);
    const auto placement = fake.CreatePlacement(FakePlacementParams{"regular"});
    int shown = 0;
    Service<AdsManager>()->Notified.Add(placement.get(), [&](const AdsNotice& notice) {
        shown += notice.placement == placement.get() && notice.kind == AdsNotice::Kind::Shown;
    });
    // The second ShowAsync comes while the first is under way. The wait looks for an exact number,
    // so a jump from 0 to 2 in one frame would miss round 1.
    for (const int round : {1, 2}) {
        placement->ShowAsync("test");
        placement->ShowAsync("test");
        EXPECT_TRUE(WaitUntil([&] { return shown == round; }, 5));
    }
    EXPECT_EQ(Watched(), 0);
}

}  // namespace
}  // namespace Zelk
