/*
 * Takes purchases through the store's sheet, the server's check and the payout, and breaks the
 * chain at one place after another. The rule behind the tests is that an order pays exactly once:
 * a lost reply or a restart only delays it, and a repeated or forged receipt brings nothing.
 * Coins, the saved record, the orders the store still holds and the analytics are compared after
 * each step. An order counts as unfinished from the payment until the game has had it confirmed
 * and paid out.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "base/Json.h"
#include "logic/actions/SimpleActionController.h"
#include "player/IapPurchasedEvent.h"
#include "protocol/store/PlayMoneyReceipt.h"
#include "store/Shopping.h"
#include "store/wheels/GachaManager.h"
#include "store/widgets/IapPriceButton.h"

#include <nlohmann/json.hpp>

namespace Zelk {
namespace {

using testing::ElementsAre;

class Purchases : public Shopping {
protected:
    // Up to the store's sheet, with no window after the payment.
    base::Async<bool> Begin(const std::string& uid) {
        // The returned flow is still open, since the sheet waits for an answer; the test chooses
        // between Accept and Decline and then awaits the result.
        auto flow = Service<IapPurchaseProcessor>()->Purchase(
            uid, {.PurchaseSource = "test", .ShowGenericRewardScreen = false, .SkipClaim = true});
        Play("until Accept");
        return flow;
    }
    // Stops at the moment when the money is taken and the game has not yet settled the order,
    // which is where the faults are put in.
    void PayUntilTheStoreHasTheOrder() {
        Play("push Accept");
        ASSERT_TRUE(WaitUntil([&] { return UnfinishedOrders() == 1; }));
    }
    // As the device's store would.
    void Deliver(const std::string& orderId, const std::string& productId, const std::string& token) {
        // The receipt travels as a string inside the message, so it is dumped once by itself and
        // once more with the rest.
        const base::Json receipt{{"orderId", orderId}, {"productId", productId}, {"purchaseToken", token}};
        Post(base::Json{{"mSku", productId}, {"mReceipt", receipt.dump()}, {"mOrderId", orderId}}.dump());
    }
    // Makes the token that fits this order and product. The overload above takes any token, so a
    // test can send one that does not fit.
    void Deliver(const std::string& orderId, const std::string& productId) {
        Deliver(orderId, productId, PlayMoneyToken(orderId, productId));
    }
    void Post(const std::string& message) {
        Service<NotificationCenter>()->Post(vantorCommon::NOTIFICATION_PURCHASE_SUCCEEDED_WITH_RECEIPT, message);
        Wait(0.5);
    }
};

TEST_F(Purchases, APackIsBoughtInTheStoreWhichThenComesBack) {
    // Listening has to begin before the purchase, or its event would be missed.
    const auto& bought = Hear<IapPurchasedEvent>();
    const int shovels = Things().GetBoosterAmount("shovel");
    Play("push Coins/Body; push pack_day_trip/Buy; push Accept; until Reward/Collect");
    EXPECT_EQ(Coins(), 1700) << "it is paid before it is shown";
    EXPECT_EQ(Things().GetBoosterAmount("shovel"), shovels + 1);
    EXPECT_GT(Record().InfiniteLifeEndTimestamp, 0);
    EXPECT_EQ(UnfinishedOrders(), 0u);
    ASSERT_EQ(bought.size(), 1u);
    EXPECT_EQ(bought[0].ProductUid, "pack_day_trip");
    EXPECT_DOUBLE_EQ(Record().TotalIAPUSD, 2.99);
    EXPECT_THAT(analytics.Values("iap_clicked", "purchase_source"), ElementsAre("store"));
    EXPECT_THAT(analytics.Values("iap_verification", "status"), ElementsAre("success"));
    EXPECT_THAT(analytics.Values("iap_result", "product_id"), ElementsAre("mossgate.pack_day_trip"));
    EXPECT_THAT(analytics.Values("iap", "purchase_path"), ElementsAre("[wallet_hud]"));
    Play("until Reward/Collect; wait 1; push Reward/Collect");
    EXPECT_TRUE(Opens(ModalsType::Store));
}

TEST_F(Purchases, EachThatCannotBeMadeEndsInFailureAndCostsNothing) {
    const auto purchases = Service<IapPurchaseProcessor>();
    const auto cancelled = Begin("coins_1");
    // Refused at once because the sheet for coins_1 is still open, so its InProgressPurchase comes
    // first in the list of reasons, before the Unknown of the declined one.
    EXPECT_FALSE(Await(purchases->Purchase("coins_2", {.PurchaseSource = "test"})));
    Play("push Decline; until Failed/Ribbon/Title; expect Failed/Ribbon/Title Nothing bought; push Failed/Done");
    EXPECT_FALSE(Await(cancelled));

    support::ExpectError("Couldn't find IAPStoreMarketItemConfig with uid: nothing");
    EXPECT_FALSE(Await(purchases->Purchase("nothing", {.PurchaseSource = "test"})));
    Connectivity::Reachable = false;
    EXPECT_FALSE(purchases->Purchase("coins_1", {.PurchaseSource = "test"}).Get());
    EXPECT_TRUE(Opens(ModalsType::NoConnectionModal));
    EXPECT_THAT(analytics.Values("iap_result", "failure_reason"),
                ElementsAre("InProgressPurchase", "Unknown", "ConfigProblem", "NoNetwork"));
    EXPECT_EQ(Coins(), 1000);
}

TEST_F(Purchases, ARepeatedRequestAndAnExpiredSessionGoUnnoticed) {
    // The request reaches the server twice, and the second purchase meets an expired session. Each
    // may pay its 300 once, so 1000 becomes 1600, and neither counts as a retry.
    Network::Faulty.repeats = 1;
    auto flow = Begin("coins_1");
    Play("push Accept");
    EXPECT_TRUE(Await(flow));
    Network::Reset();

    flow = Begin("coins_1");
    Play("server expire last; push Accept");
    EXPECT_TRUE(Await(flow));
    EXPECT_THAT(analytics.Values("iap", "num_retry"), ElementsAre("0", "0"));
    EXPECT_EQ(Coins(), 1600);
    EXPECT_EQ(UnfinishedOrders(), 0u);
}

TEST_F(Purchases, OneThatTheServerDoesNotAnswerEndsAndIsPaidLater) {
    support::ExpectError("[Validation] failed");
    support::AllowError("BC Manager failed");
    // Either the server has done its part and only the reply is lost, or the request does not get
    // out at all. The game cannot tell these apart, and both must end as pending.
    const std::function<void()> faults[] = {[] { Network::Faulty.dropsReply = 1; }, [] { Network::IsOnline = false; }};
    for (const auto& fault : faults) {
        // Read in each round, because the first has already added its 300.
        const int64_t coins = Coins();
        const auto flow = Begin("coins_1");
        PayUntilTheStoreHasTheOrder();
        fault();
        Play("until Pending/Done 15; push Pending/Done");
        EXPECT_FALSE(Await(flow));
        EXPECT_EQ(Coins(), coins);
        EXPECT_EQ(UnfinishedOrders(), 1u);

        Network::Reset();
        // Nobody asks for the order again: once the network is back, the game finds it by itself
        // and offers it to be claimed.
        Play("until Content/Claim 40; push Content/Claim; wait 2");
        Service<IModalsManager>()->HideAllModals();
        EXPECT_EQ(Coins(), coins + 300);
        EXPECT_EQ(UnfinishedOrders(), 0u);
    }
}

TEST_F(Purchases, ASessionThatIsNeverRenewedEndsTheFlowAndTheNextStartPays) {
    support::AllowError("");
    const auto flow = Begin("coins_1");
    Play("server expire last; unanswered AuthenticateAdvanced; push Accept; until Pending/Done 20; push Pending/Done");
    EXPECT_FALSE(Await(flow));
    Network::Reset();
    // The order outlives the process in the store, so the new start finds it and pays it, and the
    // wheel spin that belongs to it is still owed.
    Restart();
    Play("push Content/Claim");
    EXPECT_EQ(Coins(), 1300);
    EXPECT_EQ(UnfinishedOrders(), 0u);
    EXPECT_EQ(Service<GachaManager>()->NextOwedSpin(), "coins_1");
}

TEST_F(Purchases, AnOldOrderDuringANewPurchaseIsPaidByItselfAndEndsNothing) {
    const auto& bought = Hear<IapPurchasedEvent>();
    const auto flow = Begin("coins_1");
    Deliver("old", "mossgate.coins_2");
    // The same product as the purchase in progress but another order, so a match by product alone
    // would wrongly end the flow. Both old orders pay: 1000 and 300 and 1700 for coins_2 make
    // 3000.
    Deliver("older", "mossgate.coins_1");
    EXPECT_EQ(Coins(), 3000);
    EXPECT_FALSE(flow.IsDone());
    Play("push Accept");
    EXPECT_TRUE(Await(flow));
    EXPECT_EQ(Coins(), 3300);
    EXPECT_EQ(bought.size(), 3u);
    Play("until Content/Name; expect Content/Name Stack of coins");
}

TEST_F(Purchases, AUsedForgedOrTornReceiptPaysNothing) {
    auto flow = Begin("coins_1");
    Play("push Accept");
    ASSERT_TRUE(Await(flow));
    // After the restart only the saved list of paid orders can tell that this one was used.
    const std::string used = Record().PaidOrders.at(0);
    Restart();
    Deliver(used, "mossgate.coins_1");

    support::ExpectError("Invalid Product :mossgate.coins_6");
    Deliver("forged", "mossgate.coins_6", "token");
    // A token made for coins_1 is sent with coins_6, so the check must cover the product as well
    // as the order.
    Deliver("cheap", "mossgate.coins_6", PlayMoneyToken("cheap", "mossgate.coins_1"));
    support::ExpectError("the receipt cannot be read");
    Post(R"({"mSku": "mossgate.coins_6", "mRec)");
    EXPECT_EQ(Coins(), 1300);
    EXPECT_EQ(Record().IAPHistory.size(), 1u);
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
}

TEST_F(Purchases, WhatLastsIsRestoredOnlyToASaveThatLacksIt) {
    Override("IAPStoreMarketItemConfig", R"({"coins_1": {"ProductType": 1, "PriceUsd": 3000}})");
    Wait(0.2);
    EXPECT_EQ(Service<IapManager>()->GetPurchasableItemByConfigId("coins_1")->LocalizedPrice, 3000);
    EXPECT_EQ(Service<IapManager>()->GetPurchasableItems("regular").size(), 6u) << "each answer replaces the last";
    const auto flow = Begin("coins_1");
    Play("push Accept");
    ASSERT_TRUE(Await(flow));
    EXPECT_EQ(Await(Service<IPurchaseRestorer>()->RestorePurchases()), std::optional(false));
    // With its order gone from the list the save no longer knows the purchase, and restoring now
    // brings it back; before that it answered false.
    Record().PaidOrders.clear();
    EXPECT_EQ(Await(Service<IPurchaseRestorer>()->RestorePurchases()), std::optional(true));
}

TEST_F(Purchases, WhatTheSettingsRestoreShowsOverThem) {
    Override("IAPStoreMarketItemConfig", R"({"coins_1": {"ProductType": 1}})");
    const auto flow = Begin("coins_1");
    Play("push Accept");
    ASSERT_TRUE(Await(flow));
    Service<IModalsManager>()->HideAllModals();
    Record().PaidOrders.clear();
    Play("wait 1; push Menu; push Services/Restore; push Claim; until Services/Restore");
}

TEST_F(Purchases, TheActionGoesOnOnceItIsPaidAndOneWindowThanks) {
    auto action =
        Service<SimpleActionController>()->ExecuteAction("purchase_item", {{"store_item_uid", "pack_grand_tour"}});
    Play("push Accept; until Reward/Collect");
    EXPECT_FALSE(IsShown("Success/Done"));
    // The action is done while the reward window is still open, so whatever follows it does not
    // wait for the player to collect.
    EXPECT_TRUE(action.IsDone());
    EXPECT_THAT(analytics.Lines("sale_engagement"), ElementsAre("pack_grand_tour 30"));
}

TEST(FormerPrice, IsCutOffAndNeverRoundedUp) {
    // 4.99 times 2.5 is 12.475, which becomes 12.47 and not 12.48. A factor of 1 is no reduction
    // and gives 0 instead of the price itself.
    EXPECT_EQ(IapPriceButton::FormerPrice(4.99, 2.5), 12.47);
    EXPECT_EQ(IapPriceButton::FormerPrice(10, 1.1), 11);
    EXPECT_EQ(IapPriceButton::FormerPrice(4.99, 1), 0);
}

}  // namespace
}  // namespace Zelk
