/*
 * Checks lives, timed boosters and the inventory beneath them against the simulated clock. The
 * lives tests write a save with a chosen count and due time, start a Game on it and let time pass;
 * the booster tests start from a fresh player. Items whose names end in _inf are minutes: adding
 * them to the inventory makes the managers turn them into a running period, so the item count goes
 * back to 0. Listeners record the events that the managers send.
 */
#include "Game.h"

#include "base/Record.h"
#include "config/tables/Boosters.h"
#include "support/ExpectedErrors.h"

namespace {

using namespace Zelk;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Seconds until one life is refilled: half an hour.
constexpr int64_t Interval = 1800;

class LivesTest : public GameTest {
protected:
    // The game starts with that many lives, the next one due that many seconds from now.
    void Start(int lives, int64_t nextLife = 0, bool hasTable = true) {
        // The old game must go first. Otherwise the assignment below would destroy it after the
        // new one is built, and its destructor would reset the frames under the new game.
        _game.reset();
        auto config = std::make_shared<TestConfig>();
        if (hasTable) {
            LivesConfig row;
            row.MaxLives = 5;
            row.LifeRefillDurationInSeconds = Interval;
            config->Set("default", row);
        }
        auto saved = LocalGameSave::GetInitialPbPlayer();
        // Lives are a currency in the wallet, so the count is set there.
        saved->Wallet->WalletCurrency["life"].Earned = lives;
        saved->NextLifeTimestamp = StartTime + nextLife;
        SaveFolder(folder.path, "test key").Write(base::Encode(*saved));
        _game = std::make_unique<Game>(folder.path, config);
        // Added before Start, so changes made while loading count too. Tests that need an exact
        // number set it to 0 first.
        _game->lives->LifeCountChangeEvent.Add(_game->lives.get(), [this](bool) { changes++; });
        _game->Start();
    }
    LivesManager& Lives() { return *_game->lives; }
    Inventory& Items() { return _game->Player().Inventory(); }

    std::unique_ptr<Game> _game;
    int changes = 0;
};

TEST_F(LivesTest, RefillWhileTheGameIsClosed) {
    support::ExpectError("Negative lives");
    // No time passes within a case, so the seconds are exact. In the first, lives were due at
    // -2700 and -900, and the next comes at -2700 + 2 * 1800 = 900. Full lives have no timer,
    // hence 0. A count of -1 is taken as 0 and keeps its timer, while -3 gives full lives.
    struct {
        int lives;
        int64_t next;
        int expected;
        int64_t nextExpected;
    } cases[] = {
        {2, -2700, 4, 900},               // one was due 45 minutes ago, one 15 minutes ago
        {4, -2700, 5, 0},                 // no more than fit
        {2, 100, 2, 100},                 // on its way
        {0, -1'000'000'000, 5, 0},        // years
        {2, 10 * Interval, 2, Interval},  // the clock went back: that brings no life, and keeps none away
        {-1, 100, 0, 100},
        {-3, 100, 5, 0},
        {0, -StartTime, 5, 0},  // an old save without a time
    };
    for (auto& test : cases) {
        Start(test.lives, test.next);
        EXPECT_EQ(Lives().NumberOfLives(), test.expected) << test.lives << " " << test.next;
        EXPECT_EQ(Lives().TimeTillLifeRefill(), test.nextExpected) << test.lives << " " << test.next;
    }
}

// Three lives are spent, leaving 2. After 1790.1 seconds nothing has come, after 1810.1 there are
// 3, and after 5410.1 all 5. From then on the timer rests at 0.
TEST_F(LivesTest, RefillOneByOne) {
    Start(5);
    Lives().SpendLife(true);
    Lives().SpendLife(true);
    Lives().SpendLife(true);
    Pass(0.1);
    EXPECT_EQ(Lives().TimeTillAllLivesRefill(), 3 * Interval);
    Pass(Interval - 10, 10);
    EXPECT_EQ(Lives().NumberOfLives(), 2);
    Pass(20, 10);
    EXPECT_EQ(Lives().NumberOfLives(), 3);
    Pass(2 * Interval, 10);
    EXPECT_EQ(Lives().NumberOfLives(), 5);
    Pass(2 * Interval, 10);
    EXPECT_EQ(Lives().NumberOfLives(), 5);
    EXPECT_EQ(Lives().TimeTillLifeRefill(), 0);
    EXPECT_THAT(errors, IsEmpty());
}

// The normal cap is 5, so the first grant of 3 adds 1. Ignoring the cap adds 3, and then 7 of the
// 100, because 15 is the upper limit even then. The wallet books what was really added: 1 + 3 + 7
// = 11.
TEST_F(LivesTest, GrantsHaveALimit) {
    Start(4, 100);
    Lives().AddLife({.Count = 3});
    EXPECT_EQ(Lives().NumberOfLives(), 5);
    Lives().AddLife({.Count = 3, .IsIgnoreCap = true});
    EXPECT_EQ(Lives().NumberOfLives(), 8);
    Lives().AddLife({.Count = 100, .IsIgnoreCap = true});
    EXPECT_EQ(Lives().NumberOfLives(), 15);
    changes = 0;
    Lives().AddLife({.Count = 1});
    // A grant of nothing sends no event, so the single change comes from the grant before it.
    Lives().AddLife({.Count = 0});
    EXPECT_EQ(Lives().NumberOfLives(), 15);
    EXPECT_EQ(changes, 1) << "full lives are told of as well";
    EXPECT_EQ(_game->wallet->TransactionsDeltaPool().GetAllDeltasWithTag("Lives").CurrenciesDelta.Amount("life"), 11);
}

// Both ways in are tried, a wallet transaction and the inventory itself. 90 minutes are 5400
// seconds, 30 more make 7200, and 2000 more stop at one day, 86400. With no lives at all, a level
// can be played while the period runs.
TEST_F(LivesTest, InfiniteLivesComeAsMinutes) {
    Start(0, Interval);
    EXPECT_FALSE(Lives().CanPlayLevel());
    _game->wallet->MakeTransaction(Transaction().Earn("life_inf", 90).AddTag("IAP"));
    EXPECT_EQ(Lives().TimeTillInfiniteLivesEnd(), 5400);
    EXPECT_EQ(Items().GetItemCount("life_inf"), 0);
    EXPECT_TRUE(Lives().CanPlayLevel());
    Items().AddItem("life_inf", 30);
    EXPECT_EQ(Lives().TimeTillInfiniteLivesEnd(), 7200);
    Items().AddItem("life_inf", 2000);
    EXPECT_EQ(Lives().TimeTillInfiniteLivesEnd(), 86400);
    // Lets a frame go by before the counter is cleared, so that what follows counts towards the
    // end of the period.
    Pass(0.1);
    changes = 0;
    Pass(86400, 60);
    EXPECT_FALSE(Lives().IsInfiniteLivesActive());
    EXPECT_GE(changes, 1);
}

// The maximum goes from 5 to 7 and the two new places are filled at once. These lives are booked
// under the tag IAP, unlike other grants, which go under Lives.
TEST_F(LivesTest, LifeLifterRaisesTheMaximum) {
    Start(5);
    EXPECT_FALSE(Lives().LifeLifterApplied());
    Lives().ApplyLifeLifter();
    EXPECT_EQ(Lives().NumberOfLives(), 7);
    EXPECT_EQ(Lives().MaxLives(), 7);
    EXPECT_EQ(_game->wallet->TransactionsDeltaPool().GetAllDeltasWithTag("IAP").CurrenciesDelta.Amount("life"), 2);
}

// A life was due half an hour ago, but without a row there is no maximum or interval to refill by.
TEST_F(LivesTest, NothingIsRefilledWithoutATable) {
    Start(0, -Interval, false);
    Pass(100, 10);
    EXPECT_EQ(Lives().NumberOfLives(), 0);
}

TEST_F(LivesTest, ListensToWhoeverIsThePlayer) {
    Start(5);
    _game->account->Load();
    _game->wallet->Init();
    // Gives the manager frames in which to notice the player that was loaded again. Items() then
    // asks for the inventory afresh, so the minute goes to the current player.
    Pass(0.1);
    Items().AddItem("life_inf", 1);
    EXPECT_EQ(Lives().TimeTillInfiniteLivesEnd(), 60);
}

// The running game had full lives and no timer. The other save has 2 lives with one due 2700
// seconds ago, so it must reach 4 with 900 seconds to go, just as if the game had started with it.
TEST_F(LivesTest, ARefillOfAnotherPlayerGoesOnFromItsOwnTime) {
    Start(5);
    auto other = LocalGameSave::GetInitialPbPlayer();
    other->Wallet->WalletCurrency["life"].Earned = 2;
    other->NextLifeTimestamp = StartTime - 2700;
    SaveFolder(folder.path, "test key").Write(base::Encode(*other));
    _game->account->Load();
    _game->wallet->Init();
    Pass(0.05);
    EXPECT_EQ(Lives().NumberOfLives(), 4);
    EXPECT_EQ(Lives().TimeTillLifeRefill(), 900);
}

// --- Boosters ---

class BoostersTest : public GameTest {
protected:
    BoostersTest() {
        boosters->InfiniteBoosterStateChangeEvent.Add(boosters.get(),
                                                      [this](const std::string& booster) { ended.push_back(booster); });
    }
    Game game{folder.path};
    std::shared_ptr<BoostersManager> boosters = game.boosters;
    // The initialiser also starts the game, because the inventory belongs to the loaded player. It
    // must stay below game; the listener in the constructor's body is added after the start.
    Inventory& inventory = (game.Start(), game.Player().Inventory());
    std::vector<std::string> ended;
};

// Lightningstrike ends at 120 seconds. Linecrush has 30 of its 60 seconds left when 120 are added,
// so it ends at 180. The checks at 122 and 182 seconds fall just after each end.
TEST_F(BoostersTest, PeriodsOverlapAndEachEndsAtItsTime) {
    inventory.AddItem("bomb_inf", 90);
    inventory.AddItem("linecrush_inf", 1);
    inventory.AddItem("lightningstrike_inf", 2);
    EXPECT_EQ(inventory.GetItemCount("bomb_inf"), 0);
    EXPECT_EQ(boosters->GetTimeLeft("bomb"), 5400);
    EXPECT_EQ(boosters->GetMinutesLeft("bomb_inf"), 90);
    // The two getters take different names: minutes are asked for by the item, bomb_inf, and the
    // plain booster name gives 0.
    EXPECT_EQ(boosters->GetMinutesLeft("bomb"), 0);
    boosters->EquipInfiniteBooster("linecrush");
    EXPECT_TRUE(inventory.IsEquippedAutoBooster("linecrush"));

    Pass(30, 1);
    inventory.AddItem("linecrush_inf", 2);  // prolongs it
    Pass(92, 1);
    EXPECT_THAT(ended, ElementsAre("lightningstrike"));
    Pass(60, 1);
    EXPECT_THAT(ended, ElementsAre("lightningstrike", "linecrush"));
    EXPECT_FALSE(inventory.IsEquippedAutoBooster("linecrush"));
    EXPECT_FALSE(boosters->IsInfiniteBoosterActive("linecrush"));
}

TEST_F(BoostersTest, PeriodsEndByTheClockWhileTheGameStandsStill) {
    std::vector<std::string> told;
    game.messages->AddListener<InfiniteBoosterPeriodEndEvent>(
        boosters.get(), [&](const InfiniteBoosterPeriodEndEvent& message) { told.push_back(message.booster); });
    inventory.AddItem("bomb_inf", 1);
    inventory.AddItem("linecrush_inf", 1);
    boosters->EquipInfiniteBooster("bomb");
    // Scaled time stands still from here. The periods of 60 seconds must run out all the same
    // within the 62 that pass.
    base::Clock::SetScale(0);
    Pass(62, 1);
    EXPECT_THAT(told, ElementsAre("bomb", "linecrush"));
    EXPECT_THAT(inventory.EquippedAutoBoosters(), IsEmpty());
}

// Minutes below zero start nothing. After 30 seconds 90 are left, and 1439 minutes more give 90 +
// 86340 = 86430, which is let through although it is over a day. The 2000 minutes bring it to
// 86400, and taking off 1430 leaves 600.
TEST_F(BoostersTest, PeriodsHaveALimit) {
    boosters->SetInfiniteBoosterTimePeriod("bomb", -5, false);
    EXPECT_EQ(boosters->GetTimeLeft("bomb"), 0);
    boosters->SetInfiniteBoosterTimePeriod("bomb", 2, false);
    Pass(30, 1);
    boosters->SetInfiniteBoosterTimePeriod("bomb", 1439, false);
    EXPECT_EQ(boosters->GetTimeLeft("bomb"), 86430);
    boosters->SetInfiniteBoosterTimePeriod("bomb", 2000, false);
    EXPECT_EQ(boosters->GetTimeLeft("bomb"), 86400);
    boosters->SetInfiniteBoosterTimePeriod("bomb", -1430, true);
    EXPECT_EQ(boosters->GetTimeLeft("bomb"), 600);
}

// The period runs out after 60 seconds of a level begun with it, and its end is told. Until the
// cleanup the booster still costs nothing, so the one in stock stays; after that the same call
// takes it.
TEST_F(BoostersTest, LastUntilTheEndOfTheLevel) {
    inventory.AddBooster("bomb", 1);
    inventory.AddItem("bomb_inf", 1);
    boosters->GameStarted = boosters->StartedLevelWithBoosters({"linecrush", "bomb"});
    Pass(100, 1);
    EXPECT_THAT(ended, ElementsAre("bomb"));
    boosters->SpendEquippedAutoBoosters("bomb");
    EXPECT_EQ(inventory.GetBoosterAmount("bomb"), 1);
    boosters->OnLevelEndCleanup();
    EXPECT_FALSE(boosters->IsInfiniteBoosterActive("bomb"));
    boosters->SpendEquippedAutoBoosters("bomb");
    EXPECT_EQ(inventory.GetBoosterAmount("bomb"), 0);
    // A bonus booster was not paid for from the stock, so restoring it puts nothing back.
    inventory.BonusBooster = "bomb";
    boosters->RestoreEquippedAutoBooster("bomb");
    EXPECT_EQ(inventory.GetBoosterAmount("bomb"), 0) << "it was a gift";
}

// --- Inventory ---

TEST_F(BoostersTest, InventoryNeverGoesBelowZero) {
    support::ExpectError("Trying to set negative value");
    std::vector<std::string> heard;
    inventory.OnAddedItemToInventoryEvent.Add(&game.context, [&](const std::string& item, int64_t change) {
        heard.push_back(item + std::to_string(change));
    });
    inventory.OnBoosterSpentEvent.Add(&game.context, [&](const std::string& booster) { heard.push_back(booster); });
    inventory.AddBoosterOrItem("star", 3);
    // The count stops at 0, but listeners hear the amount asked for, -5 and not the -3 that were
    // there.
    inventory.SpendItem("star", 5);
    EXPECT_EQ(inventory.GetItemCount("star"), 0);
    EXPECT_EQ(inventory.AddBooster("bomb", -1), 0);
    // With none in stock this logs an error, and the spent event is sent all the same.
    inventory.SpendBooster("bomb");
    // An empty name is passed over without an event or an error.
    inventory.AddBoosterOrItem("", 7);
    EXPECT_THAT(heard, ElementsAre("star3", "star-5", "bomb"));
    EXPECT_THAT(errors, ElementsAre(HasSubstr("items count for star"), HasSubstr("boosters count for bomb"),
                                    HasSubstr("boosters count for bomb")));
}

// The player has 3 shovels and no bomb. The first call fails for lack of stock and the third
// because the shovel is already equipped. The infinite way needs no stock.
TEST_F(BoostersTest, EquipsWhatThereIs) {
    support::ExpectError("Can't equip");
    inventory.EquipAutoBooster("bomb");
    inventory.EquipAutoBooster("shovel");
    inventory.EquipAutoBooster("shovel");
    inventory.EquipInfiniteAutoBooster("bomb");
    EXPECT_THAT(inventory.EquippedAutoBoosters(), ElementsAre("shovel", "bomb"));
    EXPECT_EQ(errors.size(), 2u);
    // The pointer shares ownership of the whole record but points at the inventory inside it. A
    // second Inventory over the same data has nothing equipped, so that choice is not kept in the
    // record, and equipping took no shovel.
    Inventory again(std::shared_ptr<PBGame::PBInventory>(game.Player().SharedRecord(), &*game.Record().Inventory));
    EXPECT_THAT(again.EquippedAutoBoosters(), IsEmpty());
    EXPECT_EQ(again.GetBoosterAmount("shovel"), 3);
    EXPECT_TRUE(Inventory::IsValid("plusone") && Inventory::IsValid("bomb_inf") && !Inventory::IsValid("star"));
}

}  // namespace
