/*
 * Plays through the shop as a customer does: opening it by a button, an action or a call, buying,
 * being refused and leaving again. Scripts given to Play push the buttons, and the checks then
 * read the scene, the balance and the open windows. Two global row lists feed extra tiles into the
 * real store. A test fills them before it opens the shop, because the rows are fetched then, and
 * the fixture empties them afterwards.
 */
#include "hud/badges/GameNotificationManager.h"
#include "hud/frame/HudDoors.h"
#include "hud/shop/StoreTiles.h"
#include "level/LevelMessages.h"
#include "logic/actions/SimpleActionController.h"
#include "player/ILivesManager.h"
#include "player/wallet/IWalletManager.h"
#include "store/Shopping.h"
#include "store/shop/StoreGrid.h"
#include "store/shop/StoreShelves.h"
#include "ui/modals/ModalsController.h"
#include "ui/widgets/lists/PagedScroll.h"

namespace Zelk {
namespace {

using testing::ElementsAre;

StoreRows testTiles, testPromotions;
StoreRows TestTiles(IContext&) { return testTiles; }
StoreRows TestPromotions(IContext&) { return testPromotions; }
// Both sources return a copy of their global as it stands at the time of the call. The 99 puts the
// test tiles behind the tab's own, and -99 puts the promotions in front.
STORE_ROWS("boosts", 99, TestTiles);
STORE_ROWS("PromotionCarousel", -99, TestPromotions);

class Shop : public Shopping {
protected:
    // The globals outlive the fixture, so rows left here would turn up in the next test's shop.
    ~Shop() override { testTiles = testPromotions = {}; }

    // A failed ASSERT leaves only this helper, not the test that called it.
    void OpenByAction(ActionParams params) {
        Service<SimpleActionController>()->ExecuteAction("open_store", std::move(params));
        ASSERT_TRUE(Opens(ModalsType::Store));
        Wait(1.2);
    }
    engine::SceneObject& List() { return scene.FindComponent<StoreGrid>()->Owner(); }
    // Goes by the centre of the tile within the list's parent, so a tile cut at the edge can still
    // count. One that is missing from the list is simply not in view.
    bool IsInView(const std::string& tile) {
        const engine::SceneObject* found = List().Find(tile);
        return found && List().Parent()->Rect()->Contains(found->Rect()->WorldCentre());
    }
};

TEST_F(Shop, TabsShowMoreAndTheCountersChangeTheList) {
    Play("push Coins/Body; until coins_2/Buy/Text; expect coins_2/Buy/Text $4.99");
    EXPECT_FALSE(List().Find("coins_6"));
    EXPECT_FLOAT_EQ(List().Find("coins_1")->Position().y, List().Find("coins_3")->Position().y) << "three to a row";
    Play("push showmore/More; until coins_6/Amount; expect coins_6/Amount 45");
    EXPECT_FALSE(List().Find("showmore"));
    Play("push coins_6/Buy; push Decline; push Failed/Done; until coins_6/Amount");
    const auto page = [this] { return List().GetComponentInChildren<PagedScroll>()->CurrentPage(); };
    Play("push Tabs/featured; until pack_day_trip/Buy; wait 4");
    ASSERT_EQ(page(), 1) << "it takes its turn";
    Play("push pack_day_trip/Buy; push Decline; push Failed/Done; until pack_day_trip/Buy");
    EXPECT_EQ(page(), 1);
    Play("push Tabs/boosts; until shovel/Offers/Small; push Safe/Wallet; until coins_1/Buy");
    Play("push Safe/Close; push Coins/Body; until showmore/More");
}

TEST_F(Shop, ABoosterIsBoughtForCoinsAndTooFewLeadToTheCoins) {
    // Listening has to start before the first purchase. The reference shows later events as well,
    // which is how a second sale is ruled out.
    const auto& bought = Hear<BoosterBoughtEvent>();
    const int shovels = Things().GetBoosterAmount("shovel");
    // 600 coins pay for the large offer of 500 and leave 100, too few for the small one, so the
    // second push ends at the coins.
    SetCoins(600);
    OpenByAction({{"category", "BOOSTS"}});
    Play("push shovel/Offers/Large; until IAPClaimModal/Panel/Content/Name; expect IAPClaimModal/Panel/Content/Name "
         "Trowel");
    EXPECT_TRUE(IsModalOpen(ModalsType::Store));
    EXPECT_EQ(Coins(), 100);
    EXPECT_EQ(Things().GetBoosterAmount("shovel"), shovels + 9);
    Play("push Content/Claim; wait 1; push shovel/Offers/Small; until coins_1/Buy");
    EXPECT_EQ(bought.size(), 1u);
    EXPECT_EQ(Coins(), 100);
}

TEST_F(Shop, SellsNothingThatIsStillLocked) {
    // Locks the named boosters by config, builds fresh shelves from it and lists tab by tab what
    // they sell. For bomb the row is booster_match3level_bomb with level30 as its argument.
    const auto soldWithout = [this](const std::vector<std::string>& locked) {
        std::string rows;
        for (const std::string& booster : locked) {
            rows += (rows.empty() ? "" : ",") + ("\"booster_match3level_" + booster) + R"(": {"Args": ["level30"]})";
        }
        Override("LockItemConfig", "{" + rows + "}");
        StoreShelves shelves(launcher->Game().WidestContext());
        std::string tiles;
        for (const auto& tab : shelves.Categories()) {
            tiles += tab->Uid + ": ";
            for (const StoreItem& item : shelves.ItemsOf(*tab)) tiles += item.Uid + " ";
        }
        return tiles;
    };
    EXPECT_EQ(soldWithout({"bomb"}), "regular: pack_day_trip coins_1 coins_2 coins_3 showmore "
                                     "featured: pack_day_trip tool_kit endless_hour "
                                     "boosts: shovel horizontal vertical linecrush lightningstrike ");
    // With all six boosters locked the packs go too, and a tab left without items is not listed at
    // all.
    EXPECT_EQ(soldWithout({"shovel", "horizontal", "vertical", "linecrush", "bomb", "lightningstrike"}),
              "regular: coins_1 coins_2 coins_3 showmore ");
}

TEST_F(Shop, SellsNoEndlessHourThatWouldBeCutOff) {
    SetCoins(1000);
    // The linecrush time given first makes the shop refuse the bundle. Neither side of the deal
    // may happen: no coins taken, no endless lives begun.
    Play("give linecrush_inf=1400; push Coins/Body; push featured; push endless_hour/Buy; until GenericModal");
    EXPECT_EQ(Coins(), 1000);
    EXPECT_FALSE(Service<ILivesManager>()->IsInfiniteLivesActive());
}

TEST_F(Shop, APlayerOutOfMovesBuysCoinsAndGoesOnWithHisLevel) {
    SetCoins(10);
    Play("level 10; board; moves 1; waste 1; push Content/Buy; until coins_1/Buy");
    EXPECT_FALSE(IsShown("Tabs/boosts"));
    Play("push coins_1/Buy; push Decline; push Failed/Done; wait 1");
    EXPECT_FALSE(IsModalOpen(ModalsType::Store));
    Play("push Content/Buy; push coins_1/Buy; push Accept; until Reward/Collect; wait 1; push Reward/Collect; wait 3; "
         "push Content/Buy; board");
    EXPECT_EQ(Coins(), 60);
    EXPECT_THAT(analytics.Values("iap", "purchase_path"), ElementsAre("[out_of_moves]"));
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
}

TEST_F(Shop, OpensAtTheTileThatALinkOrABadgeNames) {
    // Blanks and capitals in a link do not matter. coins_6 also lies behind showmore, so the list
    // has to unfold before it can scroll there.
    OpenByAction({{"item", " Coins_6 "}});
    EXPECT_TRUE(IsInView("coins_6"));
    Play("push Safe/Close; wait 0.5");
    OpenByAction({{"item", "lightningstrike"}});
    EXPECT_TRUE(IsInView("lightningstrike"));
    EXPECT_FALSE(IsInView("shovel"));
    Play("push Safe/Close; wait 0.5");
    OpenByAction({{"category", "premium"}});
    EXPECT_TRUE(IsInView("coins_1"));
    Service<GameNotificationManager>()->Leaf("Basket").SetNotifier(1);
    Play("push Safe/Close; push Coins/Body; until Safe/Ribbon/Title; expect Safe/Ribbon/Title Specials");
}

TEST_F(Shop, PromotionsTakeTurnsUnlessThereIsOnlyOne) {
    testPromotions = {StoreRow("first", "shop/Tile")};
    OpenByAction({{"category", "featured"}});
    // A lone promotion stands in the list as its own tile, while two are wrapped in a PagedScroll
    // that takes the first place.
    EXPECT_EQ(List().Children().at(0)->Name(), "first");
    Play("push Safe/Close; wait 0.5");
    testPromotions.push_back(StoreRow("second", "shop/Tile"));
    OpenByAction({{"category", "featured"}});
    const auto* pages = List().Children().at(0)->GetComponentInChildren<PagedScroll>();
    ASSERT_TRUE(pages && pages->PageCount() == 2);
    EXPECT_TRUE(WaitUntil([&] { return pages->CurrentPage() == 1; }, 4));
    EXPECT_TRUE(WaitUntil([&] { return pages->CurrentPage() == 0; }, 6));
}

TEST_F(Shop, BadRowsAreLoggedAndTheRestIsSold) {
    auto unknownVip = StoreRow("yacht", "shop/KitTile");
    unknownVip.Type = int(StoreItemType::VIP);
    testTiles = {StoreRow("shovel", "shop/Tile"),  StoreRow("bare", ""), StoreRow("lost", "no/View"),
                 StoreRow("odd", "shop/PackTile"), unknownVip,           StoreRow("good", "shop/Tile")};
    // The first five rows fail, each for its own reason, and the errors have to be announced
    // before the shop opens. The tab's own six tiles and the good one make 7.
    for (const char* error :
         {"shovel stands twice", "no prefab assigned", "no/View", "cannot show odd", "cannot sell yacht"})
        support::ExpectError(error);
    OpenByAction({{"category", "boosts"}});
    EXPECT_EQ(List().Children().size(), 7u);
    EXPECT_EQ(List().Children().back()->Name(), "good");
}

TEST_F(Shop, ATileLeadsAwayAndTheVisitEndsOnlyWhenThePlayerLeaves) {
    testTiles = {StoreRow("vipbalance", "shop/VipBalance")};
    Play("server vip last 500; account relogin; wait 3");
    // The visit is a pending result that ends when the player leaves the shop for good, so it must
    // stay open while the passport and the renaming window stand in its place.
    const auto visit = VisitStore(launcher->Game().WidestContext(), {.itemUid = "vipbalance", .focusInstantly = true});
    Play("until vipbalance/Balance; expect vipbalance/Balance 500; push vipbalance/Passport");
    ASSERT_TRUE(Opens(ModalsType::Passport));
    Play("push Print/Rename; wait 1");
    EXPECT_TRUE(IsModalOpen(ModalsType::ChangeName));
    EXPECT_FALSE(IsModalOpen(ModalsType::Store)) << "the passport comes back first";
    Play("back; until Print/Rename; back");
    ASSERT_TRUE(Opens(ModalsType::Store));
    EXPECT_TRUE(IsInView("vipbalance"));
    EXPECT_FALSE(visit.IsDone());
    Play("wait 0.5; back; wait 0.5");
    EXPECT_TRUE(visit.IsDone());
}

TEST_F(Shop, WhereATileLeadsOpensAlsoOverAnotherWindow) {
    testTiles = {StoreRow("vipbalance", "shop/VipBalance")};
    Play("level 10; board; moves 1; waste 1; until Content/Buy");
    // Immediate puts the store over the out-of-moves window, which has to be still open once the
    // passport is gone.
    const auto visit = VisitStore(launcher->Game().WidestContext(),
                                  {.mode = ShowMode::Immediate, .itemUid = "vipbalance", .focusInstantly = true});
    Play("push vipbalance/Passport");
    ASSERT_TRUE(Opens(ModalsType::Passport));
    Wait(1);
    Service<IModalsManager>()->CurrentActiveModal()->Hide();
    ASSERT_TRUE(Opens(ModalsType::Store));
    EXPECT_TRUE(IsModalOpen(ModalsType::LevelOutOfMoves));
    Play("wait 0.5; back; wait 0.5");
    EXPECT_TRUE(visit.IsDone());
    Play("until Content/Buy");
}

}  // namespace
}  // namespace Zelk
