/*
 * Checks how the wonders of a pop-up city are priced, restored and paid for. The tests open the
 * city at a chosen level, restore wonders by direct calls or by play, and compare the wallet with
 * an amount noted beforehand. Because the payment is the point, the order of noting, restoring and
 * restarting matters in each of them. The suite at the end hands the same reward to PaidOnce, with
 * a function that reads the player's record to tell whether it has been collected.
 */
#include "config/Config.h"
#include "config/tables/Map.h"
#include "hud/flow/FlowMessages.h"
#include "meta/city/CityFixture.h"
#include "support/game/PaidOnce.h"
#include "ui/screens/IScreensBuilder.h"

namespace Zelk {

using CityWonders = CityFixture;

// Wonders stand at levels 3, 5 and 9, and the one at 5 is fake. The price of the last counts from
// the last real one: 9 - 3 = 6, not 9 - 5 = 4.
TEST_F(CityWonders, EachCostsTheLevelsSinceTheLastRealOne) {
    ConfigDict<MapPlaceableConfig>::Rows rows;
    // The rows are added out of level order, yet the checks below expect the wonders by level: 3,
    // 5, then 9.
    for (const int level : {9, 3, 5}) {
        auto row = std::make_shared<MapPlaceableConfig>();
        row->Uid = "on" + std::to_string(level);
        row->LocationUid = "amsterdam";
        row->LevelUid = "amsterdam" + std::to_string(level);
        row->Fake = level == 5;
        row->RewardFb = {{"regular", level}, {"vip", 99}};
        rows[row->Uid] = row;
    }
    const auto city = OpenCity(7);
    // Noted before the table is swapped, since the update itself pays for wonders whose level has
    // been passed.
    const int64_t coins = Coins();
    dynamic_cast<Config&>(*Service<IConfig>().Get()).SetRows<MapPlaceableConfig>(rows);
    Service<IConfig>()->TriggerOnConfigUpdated();

    const auto wonders = Wonders()->WondersOf("amsterdam");
    ASSERT_EQ(wonders.size(), 3u);
    EXPECT_TRUE(wonders[0].Restored && wonders[1].Restored);
    EXPECT_EQ(Coins(), coins + 3) << "what a new table finds earned is paid; a fake wonder pays nothing";
    EXPECT_TRUE(wonders[2].CanCollectStars());
    EXPECT_EQ(wonders[2].UnlockLevelUid, "amsterdam3");
    EXPECT_EQ(wonders[2].StarsPrice, 6);
    // The vip amount in the table must not reach the reward as it stands.
    EXPECT_NE(wonders[2].Reward.at("vip"), 99);
    // At level 7 with the last real wonder at 3, the player has 7 - 3 = 4 stars.
    EXPECT_EQ(Wonders()->GetStarsNumberOnLocation(*city), 4);
}

TEST_F(CityWonders, ArePaidOnceARunAndNeverBeforeTheirLevel) {
    const auto& requests = Hear<LevelFlowRequestedEvent>();
    const int64_t coins = Coins();
    const auto city = OpenCity(4);
    // At level 4 the windmill is still out of reach, and by now exactly one request for a level
    // has been heard.
    EXPECT_FALSE(Wonders()->TryToRestoreWonder("amsterdam_windmill"));
    EXPECT_EQ(requests.size(), 1u);

    for (int number = 5; number <= 10; number++) Pass(*city, number);
    // Restores and pays for the windmill, which gives 250, and only returns the tower, which is
    // still unpaid.
    EXPECT_EQ(Wonders()->RestoreAllButLast("amsterdam")->Uid, "amsterdam_tower");
    EXPECT_EQ(Coins(), coins + 250) << "the one that was passed over";
    support::ExpectError("wonder already restored");
    EXPECT_FALSE(Wonders()->TryToRestoreWonder("amsterdam_windmill"));
    Service<PopupCity>()->Close();
    // Closing the city pays for the tower too: 750 - 250 = 500.
    EXPECT_EQ(Coins(), coins + 750) << "the event has ended before the tower was shown";

    OpenCity(5);
    // A reset begins a new run, so the windmill may be paid for again: 750 + 250 = 1000.
    Wonders()->ResetWondersStateOnLocation("amsterdam");
    EXPECT_TRUE(Wonders()->TryToRestoreWonder("amsterdam_windmill"));
    EXPECT_EQ(Coins(), coins + 1000);
}

TEST_F(CityWonders, TheServerHearsOfVipCoinsLaterAndTheWalletGetsThemOnce) {
    const auto vipCoins = [&] { return Service<IWalletManager>()->Balance().GetCurrencyDelta("vip"); };
    OpenCity(5);
    Play("offline");
    const int reward = Wonders()->GetWonderByUid("amsterdam_windmill")->Reward.at("vip");
    const int64_t before = vipCoins();
    ASSERT_TRUE(Wonders()->TryToRestoreWonder("amsterdam_windmill", true));
    Wait(3);
    // The record keeps the wonder's uid until the server has confirmed its VIP coins.
    EXPECT_THAT(Record().NotValidatedVIPWonders, testing::ElementsAre("amsterdam_windmill"));

    Play("online; wait 12");
    Wonders()->ValidateFailedWonders();
    EXPECT_TRUE(WaitUntil([&] { return Record().NotValidatedVIPWonders.empty(); }, 10));
    // Compared with the amount from before the restoration, so coins added again by the validation
    // would show.
    EXPECT_EQ(vipCoins(), before + reward);
}

TEST_F(CityWonders, OneThatWasWonIsPaidOnceThoughTheGameEndsAndItsCityNeverComesBack) {
    OpenCity(4);
    ASSERT_TRUE(EnterCity() && MapRests());
    Play("push Round/Play; push Content/Play; board; wait 2; moves 2; done; play 1; until Buttons/Next");
    const int64_t coins = Coins();
    // The first start pays the 250 for the windmill, and the second must leave the total alone.
    for (int start = 0; start < 2; start++) {
        Play("restart; wait 2");
        ASSERT_FALSE(Service<PopupCity>()->IsOpen());
        EXPECT_EQ(Coins(), coins + 250);
    }

    // What nobody has seen is shown at the next visit, once.
    OpenCity(5);
    ASSERT_TRUE(EnterCity());
    Play("until Reward/Collect; wait 1.5; push Reward/Collect; wait 1");
    EXPECT_EQ(Coins(), coins + 250);
    ASSERT_TRUE(MapRests());
    // A reload gives the reward another chance to appear, which it must not take.
    Service<IScreensBuilder>()->ReloadScreen();
    ASSERT_TRUE(MapRests());
    Wait(2);
    EXPECT_FALSE(IsShown("Reward/Collect"));
}

static bool IsWindmillRestored(IContext& context) {
    // A player who has no such placeable yet gets null here, which counts as not restored.
    const auto* wonder = context.Resolve<IPlayerManager>()->Player()->PlayerDO().Placeables.Find("amsterdam_windmill");
    return wonder && wonder->Inaugurated;
}

// A login overwrites the VIP coins with the server's, until that has heard of these.
INSTANTIATE_TEST_SUITE_P(City, PaidOnce,
                         testing::Values(RewardFlow{
                             .name = "Wonder",
                             .setUp = "from 5; wait 1",
                             .steps = "city 5; until Reward/Collect; wait 1.5; push Reward/Collect; wait 1",
                             .isCollected = IsWindmillRestored,
                             .unchecked = {"vip"}}),
                         PaidOnce::NameOf);

}  // namespace Zelk
