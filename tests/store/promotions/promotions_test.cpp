/*
 * Follows promotions through a whole game: how they start, show themselves as icons, windows,
 * store cards and carousel banners, and end by time, condition or purchase. A test picks its
 * starting level, moves the clock with "days", drives the windows with Play scripts, and then asks
 * the managers, the saved record and the analytics what happened. Time adds up within a test, so a
 * later step depends on the days already spent. The parameterised part at the end holds back the
 * server's answer to a payment and checks that the offer is not sold twice meanwhile.
 */
#include "hud/badges/GameNotificationManager.h"
#include "hud/popups/AutoPopupManager.h"
#include "logic/actions/SimpleActionController.h"
#include "logic/bindings/LuaManager.h"
#include "player/ILivesManager.h"
#include "player/profile/Profile.h"
#include "store/Shopping.h"
#include "store/baskets/IAPBasketManager.h"
#include "store/promotions/PromotionManager.h"
#include "store/shop/IAPCarousel.h"
#include "store/shop/StoreGrid.h"
#include "store/shop/StoreModalViewPresenter.h"
#include "store/treasure/EndlessTreasureManager.h"

namespace Zelk {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

// The game begins on a Friday.
class Promotions : public Shopping {
protected:
    // Empty on purpose: it replaces the inherited start, so that each test can begin at the level
    // its offers need.
    void SetUp() override {}
    // Icons and cards with prices depend on the store's products, so the tests go on only when
    // IapManager is ready and a further second has passed.
    void ComeHome(int level) {
        ASSERT_NO_FATAL_FAILURE(StartFrom(level));
        ASSERT_TRUE(WaitUntil([&] { return Service<IapManager>()->Ready(); }));
        Wait(1);
    }
    PromotionManager& Manager() { return *Service<PromotionManager>(); }
    bool Holds(const char* condition) { return Service<LuaManager>()->EvaluateExpression(condition); }
    // Hands back the action while it may still be running, so that a test can check when the
    // request itself ends. The window has had 0.6 seconds to settle by then.
    base::Async<> Show(const std::string& uid) {
        auto showing = Service<SimpleActionController>()->ExecuteAction(
            "show_promotion", {{"promotion_uid", uid}, {"show_inactive", " True"}});
        EXPECT_TRUE(Opens(ModalsType::GenericPromo));
        Wait(0.6);
        return showing;
    }
    // The script command is followed by a wait, because later steps must not run before
    // Connectivity::Reachable has taken the new state.
    void SetOnline(bool isOnline) {
        Play(isOnline ? "online" : "offline");
        ASSERT_TRUE(WaitUntil([&] { return Connectivity::Reachable == isOnline; }));
    }
    // Through the windows that follow a payment.
    void Collect() {
        Play("until Reward/Collect; wait 1; push Reward/Collect");
        SkipTheWheel();
    }
    // The wheel need not come after a payment: if it has not opened within the 5 second limit,
    // this goes on without a failure.
    void SkipTheWheel() {
        if (WaitUntil([&] { return IsModalOpen(ModalsType::StoreGacha); }, 5)) Play("wait 1; back; wait 1");
    }
    // Compares the name of the current page with the card. It is false without a carousel and also
    // while the pages are moving, so a card that is just sliding past does not count.
    bool IsInFront(const std::string& card) {
        const auto* carousel = scene.FindComponent<IAPCarousel>();
        const auto* pages = carousel ? carousel->GetComponentInChildren<PagedScroll>() : nullptr;
        const auto* page = pages && pages->IsResting() ? pages->Page(pages->CurrentPage()) : nullptr;
        return page && page->Name() == card;
    }
    // Turns nothing itself but waits for the carousel to bring the card round. A failed ASSERT
    // leaves only this method, which is why callers wrap it in ASSERT_NO_FATAL_FAILURE to end the
    // test as well.
    void TurnTo(const std::string& card) {
        ASSERT_TRUE(WaitUntil([&] { return IsInFront(card); }, 30));
    }
};

TEST_F(Promotions, TheStarterPackComesByItselfStaysAsIconAndCardAndGoesWhenItIsBought) {
    ComeHome(17);
    SetOnline(false);
    EXPECT_FALSE(Manager().ShouldAutoShow(ScreenType::EpisodeScreen, PromotionAutoShowPriority::High));
    SetOnline(true);
    // The pack belongs to the High priority, so the Low one must stay silent even online; the High
    // handler below is the one that shows it.
    EXPECT_FALSE(Manager().ShouldAutoShow(ScreenType::EpisodeScreen, PromotionAutoShowPriority::Low));
    EXPECT_TRUE(IsShown("promo_starter/Body/New"));

    const auto handler = Service<AutoPopupManager>()->GetModalPriorityHandlerBaseByName("PromotionPriorityHandlerHigh");
    ASSERT_TRUE(handler->ShouldShow(ScreenType::EpisodeScreen));
    handler->Show();
    Play("until StarterPack/Buy/Former; expect StarterPack/Buy/Former $4.97; wait 0.6; push StarterPack/Close; wait 1");
    EXPECT_FALSE(handler->ShouldShow(ScreenType::EpisodeScreen)) << "once in a session";
    EXPECT_FALSE(IsShown("promo_starter/Body/New"));
    EXPECT_THAT(analytics.Lines("dau_interactions"),
                Contains(HasSubstr("tap_on_auto_popups promotions_close")).Times(1));

    Service<SimpleActionController>()->ExecuteAction("open_store", {{"item", "starter_pack"}});
    Play("until starter_pack/Buy/Text; expect starter_pack/Buy/Text $1.99; wait 0.6; back; wait 1");

    const int64_t coins = Coins();
    // The declined try leaves the pack's window usable for a second one. Together they must bring
    // 1000 coins once and leave a single sale_engagement line.
    Play("push promo_starter/Body; push StarterPack/Buy; push Decline; push Failed/Done");
    Play("push StarterPack/Buy; push Accept");  // it has come back
    Collect();
    EXPECT_EQ(Coins(), coins + 1000);
    EXPECT_EQ(analytics.Lines("sale_engagement").size(), 1u);
    EXPECT_FALSE(Manager().HasIapPromotions());
    EXPECT_FALSE(IsShown("promo_starter"));
    Restart();
    EXPECT_FALSE(Manager().IsActive("starter_pack"));
    // Five days back lies before the purchase and before the start of the game, so the pack's
    // dates alone cannot be what keeps it away.
    Play("days -5; wait 1");
    Manager().Refresh();
    EXPECT_FALSE(Manager().IsActive("starter_pack")) << "a clock that goes back sells it no second time";
}

TEST_F(Promotions, AWeekendSaleGoesWhileItIsOpenAndReturnsAWeekLaterAlthoughItWasBought) {
    ComeHome(22);
    // The sale's window is open while 3.1 days pass, so both the window and the icon have to close
    // by themselves.
    Play("push promo_sale/Body; until WeekendSale/Go; days 3.1; gone WeekendSale; gone promo_sale");
    EXPECT_FALSE(Manager().IsActive("starter_pack")) << "its three days are over";

    // With the 3.1 days above this makes 7.1, a week and about two and a half hours after the
    // start, and the sale is open again.
    Play("days 4; push promo_sale/Body; push WeekendSale/Go; push weekend_sale/Buy; "
         "push Accept");
    Collect();
    EXPECT_FALSE(Manager().IsActive("weekend_sale"));
    // Now 14.1 days have passed. The purchase closed the sale for its own week only, while the
    // starter pack stays away although nobody bought it here.
    Play("days 7");
    Manager().Refresh();
    EXPECT_TRUE(Manager().IsActive("weekend_sale"));
    EXPECT_FALSE(Manager().IsActive("starter_pack"));
}

TEST_F(Promotions, AWindowLeadsToItsOwnCardAndCardsThatEndLeaveNoHole) {
    ComeHome(22);
    // The half second lets the pages come to rest, since IsInFront is false while they move.
    Play("push promo_sale/Body; push WeekendSale/Go; until weekend_sale/Buy; wait 0.5");
    EXPECT_TRUE(IsInFront("weekend_sale")) << "the starter pack has the first page";
    const auto listHeight = [&] { return scene.FindComponent<StoreGrid>()->Owner().Rect()->Size().y; };
    const float before = listHeight();
    Play("days 3.1; gone weekend_sale; wait 0.1");
    // After 3.1 days the starter pack and the sale are both over, so the list must lose the height
    // of the whole card row and not just one page of it.
    EXPECT_LT(listHeight(), before - 400);
}

TEST_F(Promotions, TheOnlyCardLeavesNoHoleEither) {
    ComeHome(17);
    Service<SimpleActionController>()->ExecuteAction("open_store", {{"item", "starter_pack"}});
    Play("until starter_pack/Buy; wait 1");
    // The list is measured twice with the store left open, so the loss of more than 400 has to
    // come from the layout closing up and not from building the store anew.
    const auto& list = *scene.FindComponent<StoreGrid>()->Owner().Rect();
    const float before = list.Size().y;
    Play("days 3.1; gone starter_pack; wait 0.1");
    EXPECT_LT(list.Size().y, before - 400);
}

TEST_F(Promotions, ACategoryRunsOneAloneOrAllThatMayRunTogether) {
    ComeHome(5);
    // All four share one category. The lower Priority number goes first, so early (2) runs alone
    // before late (5), and a and b, which allow others beside them, run together once neither of
    // those is left.
    Override("FBUnifiedPromotionConfig", R"json({
        "late": {"CategoryParams": {"Category": "test", "Priority": 5}, "Duration": 3600},
        "early": {"CategoryParams": {"Category": "test", "Priority": 2}, "EndCondition": "player:IsVisited('seen')",
                  "AutoshowCondition": "true", "Notification": "Settings"},
        "a": {"CategoryParams": {"Category": "test", "AllowMultiple": true}, "ActivationCall": "player:AddWatchedAd(); "},
        "b": {"CategoryParams": {"Category": "test", "AllowMultiple": true}}})json");
    // Refreshes before it reads, because the list of active promotions has to catch up with a
    // changed condition or clock first.
    const auto running = [&] {
        Manager().Refresh();
        std::vector<std::string> uids;
        for (const auto& promotion : Manager().ActivePromotions()) uids.push_back(promotion->Uid());
        return uids;
    };
    const auto& badge = Service<GameNotificationManager>()->GetNamedNotifier("Settings");
    EXPECT_THAT(running(), ElementsAre("early"));
    // The badge follows the promotion that names it in Notification: 1 while early runs, and 0 as
    // soon as late has taken its place.
    EXPECT_EQ(badge.GetStatus(), 1);
    Service<IPlayerManager>()->Player()->MarkAsVisited("seen");
    EXPECT_THAT(running(), ElementsAre("late"));
    EXPECT_EQ(badge.GetStatus(), 0);
    // 0.1 days are 8640 seconds, more than the 3600 that late may last.
    Play("days 0.1");
    EXPECT_THAT(running(), ElementsAre("a", "b"));
    // The second refresh is there for the check below: had it started a again, AddWatchedAd would
    // have counted 2.
    EXPECT_THAT(running(), ElementsAre("a", "b"));
    EXPECT_TRUE(Holds("player:GetAdsWatched() == 1")) << "the call of its start has run once";

    EXPECT_TRUE(Holds("un_promo:WasActive('late') and promotion:WasActiveWithNameStartingFrom('ear')"));
    EXPECT_TRUE(Holds("promotion:HasNotPurchasedWithinPromotion('coins_1', 'late')"));
    EXPECT_FALSE(Holds("promotion:HasNotPurchasedWithinPromotion('coins_1', 'rate_us')")) << "it never began";
    // Being active is not being shown: a has run since the last refreshes, yet the answer is -1
    // until InvokeHudActions counts as its first showing.
    EXPECT_EQ(Manager().GetNumberOfSessionsSinceLastShown("a"), -1);
    Manager().InvokeHudActions(Manager().FindActive("a"));
    Wait(2);
    EXPECT_TRUE(
        Holds("promotion:GetNumberOfSessionsSinceLastShown('a') == 0 and promotion:TimeSinceLastShown('a') == 2"));

    CountryTiers tiers;
    tiers.Read(*Service<IConfig>());
    // Joining the answers lets one comparison check them in order: ca is tier1, fr is tier2 and br
    // is tier3.
    EXPECT_EQ(tiers.TierOf("ca") + tiers.TierOf("fr") + tiers.TierOf("br") + tiers.TierOf(""), "tier1tier2tier3tier3");
}

TEST_F(Promotions, TwoRequestsForTheOneWindowBothEnd) {
    ComeHome(10);
    // The second request finds the window taken and waits. Going back ends the first action and
    // brings up vip_intro; hiding all windows must then end the second too, or whoever awaits it
    // would wait on.
    const auto first = Show("rate_us"), second = Show("vip_intro");
    Play("back; until VipIntro/Go");
    EXPECT_TRUE(first.IsDone());
    EXPECT_FALSE(second.IsDone());
    Service<IModalsManager>()->HideAllModals();
    Step(2);
    EXPECT_TRUE(second.IsDone());
}

TEST_F(Promotions, ASurveyNeedsAnAnswerEscapesWhatIsTypedAndNeverPaysAgain) {
    ComeHome(10);
    // Read once before both rounds, so the second round has to find the same sum as the first: one
    // payment of 100 and no more.
    const int64_t coins = Coins();
    for (int time = 0; time < 2; time++) {
        Show("survey_wishes");
        Play("push WishesSurvey/Go; until Hint/Body/Text; expect Hint/Body/Text Choose an answer");
        // Pushing cards twice takes it back, so places is the only choice left. The typed text has
        // a blank at each end and quotes inside; the analytics line must hold it trimmed and
        // escaped, as "say \"hi\"".
        Play(
            "push Answers/cards; push Answers/places; push Answers/cards; push Own/Field; type  say \"hi\" ; wait 0.5");
        Play("push WishesSurvey/Go; wait 1.5");
        EXPECT_EQ(Coins(), coins + 100);
        if (time == 0) Play("push Reward/Collect; wait 2");
    }
    EXPECT_THAT(analytics.Lines("dau_interactions"), Contains(HasSubstr(R"(survey_wishes ["places","say \"hi\""])")));
    EXPECT_THAT(Record().AnsweredSurveys, ElementsAre("survey_wishes"));
}

TEST_F(Promotions, AnAddressMustBeWellFormedAndGoesIntoTheProfile) {
    ComeHome(10);
    Show("newsletter");
    Play("tap Field; type pip; wait 0.5; push Newsletter/Go; until Hint/Body/Text");
    EXPECT_FALSE(Manager().IsPromotionInteracted("newsletter"));
    Play("wait 0.5; tap Field; type @example.com; wait 0.5; push Newsletter/Go; until Reward/Collect");
    EXPECT_EQ(Service<Profile>()->Data().ProvidedEmail, "pip@example.com");
}

TEST_F(Promotions, RateUsLeadsToTheReviewOrItsPageOrToHelp) {
    ComeHome(10);
    Play("answer Page Accept");
    Show("rate_us");
    Play("push RateUs/Happy; gone RateUs");
    EXPECT_EQ(analytics.Lines("positive_rate").size(), 1u);

    // The error has to be announced before the step that raises it. Even with the review declined,
    // the window must close.
    support::ExpectError("ErrorLaunchingFlow");
    Play("answer Review Decline");
    Show("rate_us");
    Play("push RateUs/Happy; gone RateUs");

    Show("rate_us");
    Play("push RateUs/Unhappy; gone RateUs");
    EXPECT_THAT(analytics.Values("negative_rate", "rate"), ElementsAre("not_happy"));
    EXPECT_TRUE(Manager().IsPromotionInteracted("rate_us"));
}

TEST_F(Promotions, TheSideMenuHasItsDoor) {
    ComeHome(13);
    Play("push promo_menu/Body");
    EXPECT_TRUE(Opens(ModalsType::Menu));
}

TEST_F(Promotions, ACardEndsWithItsOfferWhileThePlayerWaitsForHearts) {
    StartFrom(22);
    // The pack lasts three days, and 2.9985 of them leave 0.0015 days, about 130 seconds. The
    // short waits use up a few, so the card is still there when the window opens and ends within
    // the 150 seconds that follow.
    Play("wait 3; days 2.9985; wait 3; lives 0; push Lives/Body; until StarterBanner; wait 150");
    EXPECT_FALSE(IsShown("StarterBanner"));
    EXPECT_TRUE(IsShown("LifeLifterBanner"));
}

TEST_F(Promotions, OutOfMovesTheCardsTurnAndEveryPurchaseReturnsToTheWindow) {
    ComeHome(17);
    Play("level 17; board; moves 1; waste 1");
    ASSERT_NO_FATAL_FAILURE(TurnTo("StarterBanner"));
    SetOnline(false);
    // In this window the cards stay when the connection goes, and buying then leads to the
    // connection window; out of lives, the carousel is hidden instead.
    ASSERT_NO_FATAL_FAILURE(TurnTo("StarterBanner"));
    Play("push StarterBanner/Buy; until NoConnectionModal");
    SetOnline(true);
    Play("push Content/Ok");

    ASSERT_NO_FATAL_FAILURE(TurnTo("TipsBanner"));
    // A detour through the tips and the store has to end at the out-of-moves window again, with
    // its carousel still turning.
    Play("push TipsBanner/Go; push BoosterTips/Go; until shovel/Offers/Small; wait 0.6; back");
    ASSERT_NO_FATAL_FAILURE(TurnTo("StarterBanner"));
    Play("push StarterBanner/Buy; push Accept");
    Collect();
    ASSERT_TRUE(Opens(ModalsType::LevelOutOfMoves));
    EXPECT_FALSE(IsShown("StarterBanner"));
    EXPECT_THAT(analytics.Lines("dau_interactions"), Contains(HasSubstr("carousel out_of_moves_shown booster_tips")));
}

TEST_F(Promotions, TheTreasureTrailHasAnIconAndACardForItsNextPaidStep) {
    ComeHome(46);
    Play("days 3.1; gone promo_sale");  // the sale and the basket make room in the carousel
    Play("push promo_treasure/Body");
    ASSERT_TRUE(Opens(ModalsType::EndlessTreasure));
    Play("wait 1; back; wait 1");
    const auto treasure = Service<EndlessTreasureManager>();
    // Asked anew each time, since every claimed step moves the trail on. A step with a Reward is
    // free, so the loop stops at the first one that costs money.
    const auto next = [&] { return treasure->GetCurrentEndlessTreasureItem("default").value(); };
    while (next().Reward) treasure->TakeFree(next());
    // Kept before the purchase, because afterwards next() would already name the step behind it.
    const std::string forMoney = next().Uid;

    // The 0.1 days, 2.4 hours, let the endless lives run out; until then the window for no lives
    // would not open.
    Play("wait 4; days 0.1; wait 1; lives 0; push Lives/Body");  // a free step has brought endless lives
    ASSERT_NO_FATAL_FAILURE(TurnTo("TreasureBanner"));
    Play("push TreasureBanner/Buy; push Accept; push Success/Done");
    EXPECT_EQ(treasure->GetLastClaimed("default"), forMoney);
    EXPECT_TRUE(Manager().IsActive("promo_baskets_payer"));
}

TEST_F(Promotions, ABasketBoughtFromItsCardRunsAndIsNoLongerOffered) {
    ComeHome(32);
    Play("until promo_basket_small/Body/Number/Text; expect promo_basket_small/Body/Number/Text x7; lives 0; push "
         "Lives/Body");
    ASSERT_NO_FATAL_FAILURE(TurnTo("BasketBanner"));
    Play("push BasketBanner/Buy; push Accept; until SuccessBasket");
    EXPECT_EQ(Service<IAPBasketManager>()->GetBasket("basket_small")->State(), BasketState::ReadyToClaim);
    // Both have to be checked: a payment can make the payers' basket active, as the treasure test
    // above shows, and that would offer the basket again.
    EXPECT_FALSE(Manager().IsActive("promo_baskets_nonpayer") || Manager().IsActive("promo_baskets_payer"));
}

TEST_F(Promotions, OutOfLivesTheLifeLifterBringsHeartsAndOfflineThereAreNoCards) {
    ComeHome(20);
    SetOnline(false);
    Play("lives 0; push Lives/Body; until Content/Refill; wait 0.6");
    EXPECT_FALSE(IsShown("Banners/Carousel"));
    SetOnline(true);
    // This time the window is reached by trying to play, which is why the purchase below goes on
    // to the level's start.
    Play("back; push Level/Play; until AskForLivesBanner/Go");
    EXPECT_FALSE(IsShown("TipsBanner")) << "that is for the other window";
    ASSERT_NO_FATAL_FAILURE(TurnTo("LifeLifterBanner"));
    Play("push LifeLifterBanner/Buy; push Accept; push Success/Done");
    SkipTheWheel();
    EXPECT_EQ(Lives(), 8);
    EXPECT_TRUE(Opens(ModalsType::LevelStart)) << "on to the level that he had wanted";
    EXPECT_FALSE(Manager().IsActive("life_lifter"));
}

TEST_F(Promotions, OutOfLivesTheSaleLeadsToAWholeStoreAndBack) {
    ComeHome(32);
    Play("lives 0; push Lives/Body");
    ASSERT_NO_FATAL_FAILURE(TurnTo("SaleBanner"));
    Play("push SaleBanner/Go; until weekend_sale/Buy; wait 1");
    // The tile has to be scrolled into view before it can be pushed. Going back from trivia must
    // then lead to the store, and from there to the window for no lives.
    scene.FindComponent<StoreModalViewPresenter>()->ScrollToItem("dailytrivia", true);
    Play("wait 0.2; push Items/dailytrivia");
    ASSERT_TRUE(Opens(ModalsType::DailyTrivia));
    Play("wait 1; back");
    ASSERT_TRUE(Opens(ModalsType::Store));
    Play("wait 1; back");
    EXPECT_TRUE(Opens(ModalsType::MapNoMoreLives));
}

// --- Payments that arrive late ---

struct OnceOnly {
    std::string name;
    int level;
    // Pieces of a Play script, joined with "; " by the test, so they carry no separator at either
    // end. Buy must stop before the store's Accept, because the second try is not meant to get
    // that far.
    std::string open, buy;
    std::string offer;  // what is gone once it is paid
};

// GoogleTest finds this by the argument's namespace and prints the name in its messages instead of
// the raw bytes.
void PrintTo(const OnceOnly& offer, std::ostream* out) { *out << offer.name; }

class SoldOnce : public Promotions, public testing::WithParamInterface<OnceOnly> {};

TEST_P(SoldOnce, WhileItsPaymentIsOnTheWayItIsNotSoldAgainAndItGoesWhenThatArrives) {
    support::ExpectError("[Validation] failed");
    support::AllowError("BC Manager failed");
    const OnceOnly& one = GetParam();
    ComeHome(one.level);
    // Puts the trail just before step3, the step that the Treasure case buys; the other cases are
    // not concerned.
    Record().EndlessTreasureProgress["default"] = "step2";
    Play("unanswered VerifyPurchase; " + one.open + "; " + one.buy + "; push Accept");
    Play("until Pending/Done; tap Pending/Done; wait 1");
    // Does nothing while the offer is still on screen, so it can be called whichever window the
    // last step ended in.
    const auto open = [&] {
        if (IsShown(one.offer)) return;
        Service<IModalsManager>()->HideAllModals();  // the store, to which a basket leads
        Play("wait 1; " + one.open + "; until " + one.offer + "; wait 1");
    };
    open();
    // The same push now ends in Pending without an Accept in between, and the count of unfinished
    // orders stays at 1: the store was not asked a second time.
    Play(one.buy + "; until Pending/Done; wait 0.5; tap Pending/Done; wait 1");
    EXPECT_EQ(UnfinishedOrders(), 1u);
    // The offer is on screen when the answer is let through, so its disappearance can be seen.
    open();
    Network::Unanswered.clear();
    ASSERT_TRUE(WaitUntil([&] { return Record().IAPHistory.size() == 1; }));
    EXPECT_TRUE(WaitUntil([&] { return !IsShown(one.offer); }, 5));
}

INSTANTIATE_TEST_SUITE_P(
    Offers, SoldOnce,
    testing::Values(OnceOnly{"Pack", 17, "push promo_starter/Body", "push StarterPack/Buy", "StarterPack/Buy"},
                    OnceOnly{"Basket", 32, "pushmessage promo action=open_basket&basketUid=basket_small",
                             "push Offer/Buy", "Offer/Buy"},
                    OnceOnly{"Treasure", 27, "pushmessage promo action=open_treasure", "push step3/Buy", "step3/Buy"}),
    [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace Zelk
