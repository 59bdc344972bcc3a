/*
 * Plays orders in a shop that is paid with the wallet's "vip" currency, by scripts of taps and
 * waits, and compares the balance with the price of the goods. OpenLounge gives the coins to the
 * game and to the server, then the tests delay, refuse or lose a request or its reply through
 * Network. The derived fixture also starts the game anew while an order is open and looks at the
 * deeds that remain. At the end the same order goes to the PaidOnce suite as a script.
 */
#include "player/OpenDeeds.h"
#include "player/wallet/IWalletManager.h"
#include "store/Shopping.h"
#include "store/vip/ShippingAddress.h"
#include "store/vip/UiAddressFields.h"
#include "support/game/PaidOnce.h"

namespace Zelk {
namespace {

// Types into the field that has the focus, so a caller may have to push Form/FirstName first. The
// two Tabs after the street leave one field empty.
const std::string fillInAddress = "type Ada; key Tab; type <b>Moss; key Tab; type ada@example.com; key Tab; type 123; "
                                  "key Tab; type 1 Gate Road; key Tab; key Tab; type 94016; key Tab; type Fernville; ";

class Vip : public Shopping {
protected:
    // The game's wallet and the server keep separate balances, so both are told.
    void OpenLounge(int coins, int coinsOnTheServer) {
        Service<IWalletManager>()->MakeTransaction(Transaction().Earn("vip", coins).SetIsHidden(true));
        Play("server vip last " + std::to_string(coinsOnTheServer) + "; push Coins/Body; push Tabs/vip");
    }
    int64_t VipCoins() { return Service<IWalletManager>()->Balance().GetCurrencyDelta("vip"); }
};

// The store is opened once before there are VIP coins, when it must not have the tab yet.
TEST_F(Vip, AShirtIsChosenOrderedAndPaid) {
    Play("push Coins/Body; until Tabs/boosts");
    EXPECT_FALSE(IsShown("Tabs/vip"));
    Play("push Safe/Close");
    OpenLounge(50, 50);
    Play("push Items/hat; until VipInfo/Note; wait 0.5; back; push Items/tshirt; until VipProductsModal");
    Play("push Axis1; wait 0.5; push Row3; wait 1.2; push Row2; wait 1.2; push Content/Next; wait 0.6");
    EXPECT_FALSE(IsShown("Content/Shipping")) << "that tap only closes the list";
    Play("push Content/Next; wait 0.5; " + fillInAddress + "push Form/Province/Head; push Search; type califo; " +
         "key Enter; push Content/Next; expect Scroll/Summary/Variant 1x L + Red + Loose; " +
         "expect Scroll/Summary/Address Fernville, CA; push Billing/Other; push Content/Next; wait 0.3");
    EXPECT_FALSE(IsShown("Content/Claim")) << "the billing address is missing";

    // The slow reply leaves time to go back twice while the order is under way. The balance stays
    // at 50 until the reply, then the shirt's 40 are gone.
    Network::Latency = 1;
    Play("push Billing/Other; push Content/Next; until Content/Claim; push Content/Next; back; wait 0.3; back");
    EXPECT_EQ(VipCoins(), 50);
    Play("until Result/Success 10");
    EXPECT_EQ(VipCoins(), 10);
    Play("push Content/Next; until vipbalance/Balance");
}

TEST_F(Vip, AnOrderThatTheServerRefusesCostsNothing) {
    OpenLounge(100, 100);
    support::AllowError("VIP");
    Play("push Items/mug; push Content/Next; push Content/Next; wait 0.3");
    EXPECT_TRUE(IsShown("Content/Shipping")) << "the form is empty";
    // The server loses its 100 coins after the game has counted them, so only the server can
    // refuse. A balance of 70 would mean that the mug's 30 were taken all the same.
    Play("push Form/FirstName; " + fillInAddress +
         "push Content/Next; push Content/Next; server vip last -100; push Content/Next; until Result/Failure; "
         "expect VipProductsModal/Panel/Ribbon/Title didn't work");
    EXPECT_THAT(VipCoins(), testing::AnyOf(100, 0)) << "and what the server has left, once it has told";
}

TEST_F(Vip, AnOrderWhoseReplyIsLostIsAskedForAgainAndPaidOnce) {
    OpenLounge(100, 100);
    support::ExpectError("the server has not answered in time");
    Play("push Items/mug; push Content/Next; push Form/FirstName; " + fillInAddress +
         "push Content/Next; push Content/Next; until Content/Claim; until Content/Next");
    // Set only on the last page, so that the lost reply is that of the order and not of an earlier
    // call. Paying twice would leave 40 instead of 70.
    Network::Faulty.dropsReply = 1;
    Play("tap Content/Next; wait 2");
    Network::Faulty = {};
    Play("until Result/Success 20");
    EXPECT_EQ(VipCoins(), 70);
}

class VipOrderLostWithTheGame : public Vip {
protected:
    // Stops just before the push that sends the order, so that a test can choose its fault in
    // between.
    void GoToLastPage() {
        OpenLounge(100, 100);
        support::AllowError("");
        Play("push Items/mug; push Content/Next; push Form/FirstName; " + fillInAddress +
             "push Content/Next; push Content/Next; until Content/Claim; until Content/Next");
    }
    // The faults end before the new start, since the game must then reach the server to learn what
    // became of the order. Afterwards neither the order nor the news of it may remain as a deed.
    void OrderAndLoseTheGame() {
        Play("push Content/Next; wait 1; popups on");
        Network::Unanswered.clear();
        Network::Faulty = {};
        Start();
        Play("until GenericModal 20");
        Wait(2);
        EXPECT_TRUE(OpenDeeds(Record()).Of("vip_order").empty());
        EXPECT_TRUE(OpenDeeds(Record()).Of("vip_order_news").empty());
    }
};

TEST_F(VipOrderLostWithTheGame, IsSettledAtTheNextStartAndToldIfItHasArrived) {
    GoToLastPage();
    Network::Unanswered = "ClaimVIPProduct";
    OrderAndLoseTheGame();
    Play("expect GenericModal/Panel/Content/Message in our book");
    EXPECT_EQ(VipCoins(), 70);
}

// The address has gone with the game, so nothing could be sent there.
TEST_F(VipOrderLostWithTheGame, CostsNothingIfItHasNotArrived) {
    GoToLastPage();
    // Here the request itself is lost, so the server knows of no order and all 100 coins stay.
    Network::Faulty.dropsRequest = 1;
    OrderAndLoseTheGame();
    Play("expect GenericModal/Panel/Content/Message order again");
    EXPECT_EQ(VipCoins(), 100);
}

TEST(ShippingAddress, LeavesOutWhatIsOptional) {
    // Three of the ten fields are empty and the address still passes. An email without a dot after
    // the @ does not.
    ShippingAddress address{"A", "B", "Road", "", "Town", "", "1", "", "a@b.de", "2"};
    EXPECT_TRUE(address.RequiredFieldsFilled());
    address.Email = "a@b";
    EXPECT_FALSE(address.RequiredFieldsFilled());
}

// Must stand below fillInAddress: strings at this level are built in the order of their
// definition.
const std::string orderMug =
    "push Coins/Body; wait 1; push Tabs/vip; wait 1; push Items/mug; push Content/Next; push Form/FirstName; " +
    fillInAddress + "push Content/Next; push Content/Next; until Content/Claim; " +
    "until Content/Next; push Content/Next; until Result/Success; wait 1";

bool HasPaidMug(IContext& context) {
    // 100 coins less 30 for one mug. A second payment would leave 40.
    return context.Resolve<IWalletManager>()->Balance().GetCurrencyDelta("vip") == 70;
}

}  // namespace

// SQLite may keep fresh changes in the -wal file before they reach the database, so both files are
// watched.
INSTANTIATE_TEST_SUITE_P(Vip, PaidOnce,
                         testing::Values(RewardFlow{
                             .name = "Order",
                             .setUp = "from 56; server vip last 100; reward vip=100; wait 1; push "
                                      "Reward/Collect; wait 3; restart; wait 3",
                             .steps = orderMug,
                             .isCollected = HasPaidMug,
                             .alsoWatched = {"server/Prod.db", "server/Prod.db-wal"},
                             .allowedError = "no such order has arrived"}),
                         PaidOnce::NameOf);

}  // namespace Zelk
