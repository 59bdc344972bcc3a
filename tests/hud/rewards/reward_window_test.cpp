/*
 * Follows rewards from the grant, which changes the player's belongings at once, to the window,
 * which only shows them and brings the counters up to date. Show queues a reward and returns a
 * task that ends when its window does, with a result telling whether it was doubled. The tests
 * cover several gifts in a row, timed gifts, doubling by video and cards. The last one checks the
 * layout of the items without a game.
 */
#include "hud/HudFixture.h"
#include "hud/frame/HudDoors.h"
#include "hud/rewards/GoalRewardsWidget.h"
#include "hud/rewards/IRewardPresenter.h"
#include "player/IBoosterManager.h"
#include "player/ILivesManager.h"
#include "player/Inventory.h"
#include "player/InventoryIds.h"
#include "player/Ownership.h"
#include "player/Player.h"
#include "player/wallet/WalletCurrencies.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

using RewardWindowTest = HudFixture;

TEST_F(RewardWindowTest, AllThatARewardMayNameIsPaidAtOnceAndHasAnIcon) {
    ComeHome();
    // Noted before the grant, because the checks below compare gains and not totals.
    const int stars = Service<IPlayerManager>()->StarCount(), lives = Lives(),
              shovels = Things().GetBoosterAmount("shovel");
    Grant({{"life_inf", 30}, {"bomb_inf", 60}, {"life", 2}, {"star", 1}, {"hard", 2}, {"shovel", 3}});
    // The "_inf" amounts are minutes while the services answer in seconds, so 30 becomes 1800.
    EXPECT_EQ(Service<ILivesManager>()->TimeTillInfiniteLivesEnd(), 30 * 60);
    EXPECT_EQ(Service<IBoosterManager>()->GetTimeLeft("bomb"), 60 * 60);
    // Both "star" and "hard" count as stars here, 1 + 2 = 3.
    EXPECT_EQ(Service<IPlayerManager>()->StarCount(), stars + 3);
    EXPECT_EQ(Lives(), lives + 2);
    EXPECT_EQ(Things().GetBoosterAmount("shovel"), shovels + 3);

    const auto expectIcons = [](const auto& uids) {
        for (const std::string_view uid : uids) EXPECT_TRUE(CurrencyIcon(uid)) << uid;
    };
    expectIcons(WalletCurrencies::CurrenciesUids);
    expectIcons(WalletResources::ResourcesUids);
    expectIcons(InventoryItems::BoosterUids);
    expectIcons(InventoryItems::OrderOfPhysicalRewards);
    expectIcons(std::array{"star", "hard", "propeller", "cardpack", "side_map_event_score"});
}

TEST_F(RewardWindowTest, RewardsComeInTurnAndEachEndsOnceHoweverItsWindowDoes) {
    ComeHome();
    const int64_t coins = Coins();
    const auto presenter = Service<IRewardPresenter>();
    const auto first = presenter->Show(Grant({{"regular", 100}, {"bomb", 2}}));
    const auto second = presenter->Show(Grant({{"regular", 20}}));
    const auto third = presenter->Show(Grant({{"regular", 3}}));
    // An empty reward has nothing to show and ends at once, even with three others waiting.
    EXPECT_TRUE(presenter->Show(Granted()).IsDone());

    ASSERT_TRUE(Reads("Items/bomb/Number", "x2"));
    EXPECT_FALSE(IsShown("Reward/Double"));
    ASSERT_TRUE(Tap("Reward/Collect"));
    ASSERT_TRUE(Reads("Items/regular/Number", "20"));
    EXPECT_TRUE(first.Succeeded());
    // The counter has risen only by the 100 collected, although the 20 and the 3 are already
    // granted.
    EXPECT_EQ(TextOf("Coins/Body/Number"), ToCurrency(coins + 100));

    // Closes the window without a tap on Collect. The second reward must still end, and so must
    // the third, which brings the counter to 100 + 20 + 3 = 123 more.
    Service<IModalsManager>()->HideAllModals();
    ASSERT_TRUE(WaitUntil([&] { return second.Succeeded() && third.Succeeded(); }, 5));
    EXPECT_TRUE(Reads("Coins/Body/Number", ToCurrency(coins + 123)));
    EXPECT_EQ(Coins(), coins + 123);
}

TEST_F(RewardWindowTest, AGiftForATimeDoesNotRunOutBeforeItIsCollected) {
    ComeHome();
    // Moves the clock on by so many minutes, as a share of the 1440 in a day, and returns the
    // minutes left. It also checks that lives and bomb agree to the second, so it is worth calling
    // without using the result.
    const auto minutesLeftAfter = [this](double minutes) {
        Play(fmt::format("days {}; wait 1", minutes / 1440));
        const int64_t left = Service<ILivesManager>()->TimeTillInfiniteLivesEnd();
        EXPECT_NEAR(left, Service<IBoosterManager>()->GetTimeLeft("bomb"), 1);
        return double(left) / 60;
    };
    const base::OrderedMap<std::string, int> gift{{"life_inf", 15}, {"bomb_inf", 15}};
    const auto presenter = Service<IRewardPresenter>();
    const auto first = presenter->Show(Grant(gift)), second = presenter->Show(Grant(gift));
    // Taken after both grants, so it already contains all that the gifts may give.
    const Belongings before = BelongingsOf(Service<IPlayerManager>()->Player()->PlayerDO());
    // An hour outlasts the 30 minutes of both gifts, so the timers read 0 before anything is
    // collected.
    EXPECT_EQ(minutesLeftAfter(60), 0);
    ASSERT_TRUE(Tap("Reward/Collect"));
    ASSERT_TRUE(WaitUntil([&] { return first.IsDone(); }, 5));
    // Collecting makes up for the time spent waiting. The first gift has 15 - 10 = 5 minutes left
    // and the second still counts with its full 15, which makes 20.
    EXPECT_NEAR(minutesLeftAfter(10), 20, 0.2) << "the first one runs, the second one waits";
    // A whole day uses up the first gift while the second stays uncollected.
    minutesLeftAfter(1440);
    ASSERT_TRUE(Tap("Reward/Collect"));
    ASSERT_TRUE(WaitUntil([&] { return second.IsDone(); }, 5));
    // Only the second gift's 15 minutes came back, and 10 of them have passed.
    EXPECT_NEAR(minutesLeftAfter(10), 5, 0.2);
    EXPECT_FALSE(HasMore(BelongingsOf(Service<IPlayerManager>()->Player()->PlayerDO()), before)) << "nothing was won";

    // 0.01 days are 14.4 minutes, enough to use up the 5 that were left before the level begins.
    Play("days 0.01; push Level/Play; push Content/Play; board");
    Grant(gift);
    Wait(90);
    Service<IUIWalletManager>()->TriggerTransactionsWithTag(TransactionTag::Gift);
    // The 90 seconds on the board are not given back, so 15 - 1.5 = 13.5 remain.
    EXPECT_NEAR(minutesLeftAfter(0), 13.5, 0.2) << "who plays uses it";
}

TEST_F(RewardWindowTest, AVideoDoublesItOnceAndOnlyIfItIsWatched) {
    ComeHome();
    for (const std::string film : {"Accept", "Decline", "Ask"}) {  // the last one is shown, over the window
        const bool isWatched = film != "Decline";
        const int64_t coins = Coins();
        Wait(2);  // the next film loads
        Play("answer Film " + film);
        // The placement is what brings the Double button, which a reward without one does not
        // have.
        const auto shown =
            Service<IRewardPresenter>()->Show(Grant({{"regular", 60}}), {.AdPlacement = "double_race_event_currency"});
        ASSERT_TRUE(Tap("Reward/Double"));
        Wait(film == "Ask" ? 8 : 2);
        ASSERT_TRUE(Reads("Items/regular/Number", isWatched ? "120" : "60"));
        // The offer is gone after a declined film too, so it can be taken up only once.
        EXPECT_FALSE(IsShown("Reward/Double"));
        ASSERT_TRUE(Tap("Reward/Collect"));
        ASSERT_TRUE(WaitUntil([&] { return shown.IsDone(); }, 5));
        // The result tells whether the reward was doubled, which the coins must bear out with 120
        // or 60.
        EXPECT_EQ(shown.Get(), isWatched);
        EXPECT_EQ(Coins(), coins + (isWatched ? 120 : 60));
    }
}

TEST_F(RewardWindowTest, HurriedTapsThroughARowOfGiftsDoNotPassUpTheOfferToDoubleOne) {
    ComeHome();
    Wait(2);
    const auto presenter = Service<IRewardPresenter>();
    const auto first = presenter->Show(Grant({{"regular", 100}})), second = presenter->Show(Grant({{"regular", 20}}));
    const auto third = presenter->Show(Grant({{"regular", 60}}), {.AdPlacement = "double_race_event_currency"});
    ASSERT_TRUE(Reads("Items/regular/Number", "100"));
    // Taps one spot for 8 seconds. That collects the first two gifts but must not close the third,
    // which has an offer to double.
    for (int taps = 0; taps < 40; taps++) Play("tap 540,1620; wait 0.2");
    EXPECT_TRUE(second.IsDone());
    EXPECT_FALSE(third.IsDone());
    EXPECT_TRUE(IsShown("Reward/Double"));
    // After a short rest, a tap on Collect counts again.
    Wait(0.5);
    ASSERT_TRUE(Tap("Reward/Collect"));
    EXPECT_TRUE(WaitUntil([&] { return third.IsDone(); }, 5));
}

TEST_F(RewardWindowTest, AGiftOfItsOwnGivesWayToItsCardsWhichThenFlyToTheirTab) {
    ComeHome(30);
    const auto shown = Service<IRewardPresenter>()->Show(Grant({{"cardpack", 1}, {"regular", 5}}),
                                                         {.ViewOverride = RewardViewOverride{.Icon = "icon_trophy"}});
    ASSERT_TRUE(WaitUntil([&] { return IsShown("Items/cardpack"); }, 5));
    // The override puts a box with its own picture in the place of the usual gift.
    EXPECT_TRUE(IsShown("Custom/Box/Picture"));
    EXPECT_FALSE(IsShown("Reward/Gift"));
    ASSERT_TRUE(Tap("Reward/Collect"));
    EXPECT_TRUE(Opens(ModalsType::CardsRewardModal));
    EXPECT_FALSE(IsShown("Reward/Collect"));

    ASSERT_TRUE(Tap("CardsRewardScreen/Continue"));
    EXPECT_TRUE(WaitUntil([&] { return shown.IsDone(); }, 5));
    EXPECT_FALSE(IsShown("Gains/Body")) << "cards have a place of their own";
    EXPECT_TRUE(Reads("Coins/Body/Number", ToCurrency(Coins())));
}

TEST(RewardSlots, TheBestStandsAloneAndNoneCoversAnother) {
    // In these cases "vip" goes before "life_inf", and "regular" stands out among three items but
    // not among eight.
    const struct {
        std::vector<std::string> uids;
        std::string highlighted;
    } cases[] = {
        {{"bomb", "regular"}, ""},
        {{"bomb", "Postcard_tower"}, "Postcard_tower"},
        {{"premium", "regular", "green"}, "regular"},
        {{"a", "b", "c"}, ""},
        {{"a", "life_inf", "b", "c", "d", "e", "vip"}, "vip"},
        {{"a", "b", "c", "d", "e", "f", "g", "regular"}, ""},
        {{"a", "b", "c", "d", "e", "f", "g", "h", "i", "j", "k", "l", "m"}, ""},
    };
    for (const auto& [uids, highlighted] : cases) {
        CurrencyDictionary reward;
        for (const auto& uid : uids) reward[uid] = 1;
        const auto slots = GoalRewardsWidget::Arrange(reward);
        // The names become keys of a dictionary, so they must differ within a case for the sizes
        // to match.
        ASSERT_EQ(slots.size(), uids.size());
        // The highlighted item comes first and is larger than the last. Equal scales mean that
        // none stands out.
        EXPECT_EQ(slots.front().scale > slots.back().scale ? slots.front().uid : "", highlighted);
        for (size_t i = 0; i < slots.size(); i++) {
            // Treats an item as a circle of radius 110 times its scale, which must end within 540
            // of the middle. At scale 1 its centre may lie at most 430 to the side.
            EXPECT_LE(std::abs(slots[i].position.x) + 110 * slots[i].scale, 540);
            for (size_t j = 0; j < i; j++) {
                // Two circles stay apart if their centres are at least the sum of their radii
                // away, 220 for two items at scale 1.
                EXPECT_GE((slots[i].position - slots[j].position).Length(), 110 * (slots[i].scale + slots[j].scale));
            }
        }
    }
}

}  // namespace Zelk
