/*
 * Checks when a bought basket has a gift to claim. The first test builds IAPBasket from plain
 * moments and a count; the fixture then plays the purchase in a running game, moves the clock and
 * reads the state back from IAPBasketManager or the HUD. At the end the purchase and the claim are
 * handed to PaidOnce as two flows.
 */
#include "hud/badges/GameNotificationManager.h"
#include "logic/actions/SimpleActionController.h"
#include "store/baskets/IAPBasketManager.h"
#include "support/game/PaidOnce.h"

namespace Zelk {

TEST(BasketDays, ItPaysOnceOnTheDayOfThePurchaseAndOnEachOfItsDays) {
    using namespace std::chrono_literals;
    const base::Moment midnight(std::chrono::sys_days(2026y / 5 / 1));
    auto row = std::make_shared<IAPBasketConfig>();
    row->DaysDuration = 7;
    const auto at = [&](int day, std::chrono::minutes time) { return midnight + std::chrono::days(day) + time; };
    const base::Moment bought = at(0, 23h + 59min);
    // With DaysDuration 7 the numbers run from 1 on the day of purchase to 8 seven days later, and
    // a clock outside of that is held at 1 or 8. A gift claimed on day 7 leaves one for day 8;
    // once that is claimed, or a day later still, the basket counts as not purchased. Midnight
    // makes the new day, so a minute after 23:59 is day 2 already.
    const struct {
        std::optional<base::Moment> claimed;
        base::Moment now;
        BasketState state;
        int dayNumber;
    } cases[] = {
        {{}, bought, BasketState::ReadyToClaim, 1},           {bought, bought, BasketState::Claimed, 1},
        {bought, at(1, 0h), BasketState::ReadyToClaim, 2},    {at(6, 1h), at(6, 2h), BasketState::Claimed, 7},
        {at(6, 1h), at(7, 2h), BasketState::ReadyToClaim, 8}, {at(7, 1h), at(7, 2h), BasketState::NotPurchased, 8},
        {{}, at(8, 0h), BasketState::NotPurchased, 8},        {{}, at(-3, 0h), BasketState::ReadyToClaim, 1}};
    for (const auto& one : cases) {
        SCOPED_TRACE(&one - cases);
        const IAPBasket basket{row, bought, one.claimed, one.now};
        EXPECT_EQ(basket.State(), one.state);
        EXPECT_EQ(basket.GetNumberOfPassedDays(), one.dayNumber);
    }
    // From 23:59 to midnight, in seconds.
    EXPECT_EQ((IAPBasket{row, bought, bought, bought}.GetRemainingTimeToDayRefresh()), 60);
    // Here the clock stands before the purchase, and only the last value differs between the two:
    // 7 leaves one of the eight gifts, 8 leaves none.
    const IAPBasket last{row, bought, at(-1, 0h), at(0, 8h), 7}, taken{row, bought, at(-1, 0h), at(0, 8h), 8};
    EXPECT_EQ(last.State(), BasketState::ReadyToClaim);
    EXPECT_EQ(last.GetRemainingNumberOfDays(), 0);
    EXPECT_EQ(taken.State(), BasketState::NotPurchased);

    IAPBasket::Debug = true;
    EXPECT_EQ((IAPBasket{row, bought, bought, bought + 30s}.State()), BasketState::Claimed);
    EXPECT_EQ((IAPBasket{row, bought, bought, bought + 1min}.State()), BasketState::ReadyToClaim);
    IAPBasket::Debug = false;
}

constexpr const char* buySmallBasket = "link vantormossgate://promo?action=open_basket&basketUid=basket_small; "
                                       "push Offer/Buy; push Accept; until Done; wait 1";

class Baskets : public Playing {
protected:
    int Badge() { return Service<GameNotificationManager>()->Node("Basket").GetStatus(); }
};

TEST_F(Baskets, TheGiftIsClaimedFromTheHudAndReturnsAfterMidnight) {
    StartFrom(27);
    const int64_t before = Coins();
    Play(buySmallBasket);
    Play("restart; until Level/Play");
    EXPECT_EQ(Badge(), 1);
    Play("push basket_small/Body; until Gift/Day; expect Gift/Day Day 1 of 7");
    EXPECT_THAT(TextOf("Gift/Next"), testing::StartsWith("The next gift comes in 1 day"));
    Play("push Gift/Collect; "
         "until basket_small/Claimed; wait 1; back; wait 1");
    // The coins in before were read ahead of the purchase, so this covers what it paid and the
    // first gift.
    EXPECT_EQ(Coins() - before, 300 + 150);
    EXPECT_EQ(Badge(), 0);
    EXPECT_FALSE(IsShown("basket_small/Body"));

    Play("days 1; until basket_small/Body; wait 5");
    EXPECT_EQ(Badge(), 1);
}

TEST_F(Baskets, AClockThatIsTurnedBackAndForthBringsNoGift) {
    StartFrom(27);
    Play(buySmallBasket);
    const auto baskets = Service<IAPBasketManager>();
    int days = 0;
    // Even turns stand on the starting day, odd ones a day earlier, so 24 turns make twelve trips.
    // Only one visit to the starting day may find a gift.
    for (int turn = 0; turn < 24; turn++) {
        const BasketState state = baskets->GetBasket("basket_small")->State();
        EXPECT_TRUE(turn % 2 == 0 || state != BasketState::ReadyToClaim) << "by going back alone";
        if (state == BasketState::ReadyToClaim) {
            days++;
            baskets->ClaimBasket("basket_small");
            Service<IModalsManager>()->HideAllModals();
        }
        Play(turn % 2 == 0 ? "days -1; wait 1" : "days 1; wait 1");
    }
    EXPECT_EQ(days, 1) << "it is still the same day";
}

TEST_F(Baskets, AClockThatWasWrongForAWhileCostsNoDay) {
    StartFrom(27);
    Play("date 2026-06-10T12:00; wait 1");
    Play(buySmallBasket);
    const auto baskets = Service<IAPBasketManager>();
    Play("date 2026-06-05T12:00; wait 1; date 2026-06-10T13:00; wait 1");
    EXPECT_EQ(baskets->GetBasket("basket_small")->GetRemainingNumberOfDays(), 6);
    // Four stops, at most one gift at each. Three claims out of seven leave 4.
    for (const char* date : {"2026-06-10T14:00", "2026-06-15T14:00", "2026-06-10T15:00", "2026-06-11T15:00"}) {
        Play(std::string("date ") + date + "; wait 1");
        if (baskets->GetBasket("basket_small")->State() == BasketState::ReadyToClaim)
            baskets->ClaimBasket("basket_small");
        Service<IModalsManager>()->HideAllModals();
    }
    EXPECT_EQ(baskets->GetBasket("basket_small")->GetRemainingNumberOfDays(), 4) << "three gifts are taken";
}

TEST_F(Baskets, AClockThatComesHomeInTwoStepsCostsNone) {
    StartFrom(27);
    Play("date 2026-06-10T12:00; wait 1");
    Play(buySmallBasket);
    // The clock first jumps a month ahead, past all the gift days, then comes back an hour short
    // of the purchase. Neither may use up a gift.
    Play("restart; until Level/Play; date 2026-07-10T12:00; wait 2; date 2026-06-10T11:00; wait 2");
    Play("date 2026-06-10T12:30; until basket_small/Body");
    EXPECT_EQ(Service<IAPBasketManager>()->GetBasket("basket_small")->GetRemainingNumberOfDays(), 6);
}

// A clock that stands ten minutes before the purchase, and one that is bought when the last one's claim lies ahead.
TEST_F(Baskets, MinutesBackPayTodaysGiftOnceAndNeverCostIt) {
    StartFrom(27);
    Play(buySmallBasket);
    const auto baskets = Service<IAPBasketManager>();
    const auto state = [&] { return baskets->GetBasket("basket_small")->State(); };
    const auto claim = [&] {
        baskets->ClaimBasket("basket_small");
        Service<IModalsManager>()->HideAllModals();
        Wait(1);
    };
    // 0.007 of a day is about ten minutes, 0.007 * 1440 = 10.08, so the clock now stands before
    // the purchase.
    Play("days -0.007; wait 1");
    ASSERT_EQ(state(), BasketState::ReadyToClaim);
    claim();
    EXPECT_EQ(state(), BasketState::Claimed);

    // One gift of the seven is taken, so seven more days are enough for the other six.
    for (int day = 0; day < 7; day++) {
        Play("days 1; wait 1");
        claim();
    }
    EXPECT_EQ(state(), BasketState::NotPurchased);
    // Back by ten minutes again, so the last claim of the old basket lies after the new purchase
    // and must not count against it.
    Play(std::string("days -0.007; wait 1; ") + buySmallBasket);
    EXPECT_EQ(state(), BasketState::ReadyToClaim);
}

TEST_F(Baskets, NoLinkSellsASecondOneWhileTheFirstHasGifts) {
    StartFrom(27);
    const std::string product = Service<IAPBasketManager>()->GetBasket("basket_small")->Config->MarketItemUid;
    const auto follow = [&] {
        Service<SimpleActionController>()->ExecuteAction("purchase_item", {{"store_item_uid", product}});
        Play("wait 2");
    };
    follow();
    Play("push Accept; push Reward/Collect; wait 4");
    follow();
    EXPECT_FALSE(IsShown("Accept"));
}

TEST_F(Baskets, AnEmptyBatteryCostsNone) {
    StartFrom(27);
    Play(buySmallBasket);
    const auto state = [&] { return Service<IAPBasketManager>()->GetBasket("basket_small")->State(); };
    Play("date 2010-01-01T00:00; restart; until Level/Play; date 2026-05-02T12:00; wait 1");
    EXPECT_EQ(state(), BasketState::ReadyToClaim);
}

// Resolves from the context it is given, so that it reads the game that PaidOnce is asking about.
static BasketState SmallBasketState(IContext& context) {
    return context.Resolve<IAPBasketManager>()->GetBasket("basket_small")->State();
}

// The purchase and a restart are part of the second flow's setUp, so its steps hold nothing but
// the claim.
INSTANTIATE_TEST_SUITE_P(
    Baskets, PaidOnce,
    testing::Values(
        RewardFlow{.name = "Purchase",
                   .setUp = "from 27",
                   .steps = buySmallBasket,
                   .isCollected = [](IContext& game) { return SmallBasketState(game) == BasketState::ReadyToClaim; },
                   .alsoWatched = {"platform/store.json"}},
        RewardFlow{.name = "Claim",
                   .setUp = std::string("from 27; ") + buySmallBasket + "; restart; until Level/Play",
                   .steps = "push basket_small/Body; push Gift/Collect",
                   .isCollected = [](IContext& game) { return SmallBasketState(game) == BasketState::Claimed; }}),
    PaidOnce::NameOf);

}  // namespace Zelk
