/*
 * Spins the prize wheels of the store and of a lost level, with tables rigged so that the winning
 * slot is known. The tests follow a prize from the stop of the wheel to the claim and compare
 * coins, boosters, moves and analytics, also across restarts and on a second device. Others ask
 * GachaManager directly for prices, waits and prize lists. The PaidOnce suite at the end runs both
 * wheels as scripts.
 */
#include "engine/app/Clipboard.h"
#include "engine/ui/Label.h"
#include "level/LevelMessages.h"
#include "services/sharing/DeviceSharing.h"
#include "store/Shopping.h"
#include "store/wheels/GachaManager.h"
#include "store/wheels/GachaWheelPresenter.h"
#include "support/game/PaidOnce.h"

namespace Zelk {
namespace {

using testing::ElementsAre;

// Ends with the claim in sight but not pushed; the callers add that push themselves.
const std::string stopAndClaim = "push Panel/Stop; until GachaClaimModal/Panel/Content/Claim 10; ";
// Fails a level on purpose: it leaves one move and wastes it, which brings the banner that leads
// to the wheel.
const std::string toTheWheel = "level 10; board; moves 1; waste 1; push OutOfMovesBanner; until OutOfMovesGacha; ";

class Wheels : public Shopping {
protected:
    // The third slot holds that and wins. The others hold coins, 11 to 77.
    static std::string Rigged(const std::string& uid, const std::string& slot) {
        std::string slots;
        // Seven coin slots and the given one make eight. It goes in after the second, so the row
        // reads 11, 22, the given slot, 33 and so on, and the tests find it as Slot2 or
        // Items()[2].
        for (int i = 0; i < 7; i++) {
            slots += fmt::format(R"({0}{{"Regular": [{{"Range": [{1}, {1}]}}]}})", i ? "," : "", 11 * (i + 1));
            if (i == 1) slots += "," + slot;
        }
        // Has no braces around it, so that several rows can be joined with commas before Rig
        // closes them in.
        return '"' + uid + R"(": {"PrizesConfigFb": [{"Slots": [)" + slots + "]}]}";
    }
    void Rig(const std::string& rows) { Override("GachaConfig", "{" + rows + "}"); }

    // Popups are let through only while the wheel is awaited, which opens unasked after the
    // reward. The player then has 1300 coins, and the sums in the tests build on that.
    void BuyCoins() {
        Play("push Coins/Body; push coins_1/Buy; push Accept; until Reward/Collect; wait 1");
        unasked->popups = true;
        Play("push Reward/Collect; until StoreGacha 10");
        unasked->popups = false;
    }
    std::string SlotUnderThePointer() {
        const auto& disc = scene.FindComponent<GachaWheelPresenter>()->Owner().Find("Disc")->Children();
        // The parts move as the disc turns, so the one with the greatest y is the one at the top,
        // where the pointer is.
        return (*std::ranges::max_element(disc, {}, [](auto* part) { return part->Position().y; }))->Name();
    }
};

TEST_F(Wheels, APurchaseBringsOneSpinThatStopsOnWhatItPays) {
    Rig(Rigged("free_spin", R"({"Regular": [{"Range": [500, 500], "WinWeight": 1}]})"));
    BuyCoins();
    Play("push Panel/Info; until Odds/Note; wait 0.5; back; wait 0.5; back; push Panel/Stop; wait 0.3; back");
    // The 500 are added to the 1300 when the wheel is stopped, not when the claim is pushed. Going
    // back during the spin therefore costs nothing.
    EXPECT_EQ(Coins(), 1800) << "paid before it rests";
    EXPECT_TRUE(IsModalOpen(ModalsType::StoreGacha));
    std::string slot;
    WaitUntil([&] {
        // The disc can be read only while its modal is open, so the last value before it closes
        // tells where it came to rest.
        if (IsModalOpen(ModalsType::StoreGacha)) slot = SlotUnderThePointer();
        return !IsModalOpen(ModalsType::StoreGacha);
    });
    EXPECT_EQ(slot, "Slot2");
    Play("until GachaClaimModal; expect GachaClaimModal/Panel/Content/Name 500; push Content/Claim; until coins_1/Buy "
         "10");
    EXPECT_EQ(Coins(), 1800);
    EXPECT_THAT(analytics.Lines("currency_flow"), testing::Contains(testing::StartsWith("wheel iap coins_1")));
}

TEST_F(Wheels, AGiftCardPaysItsSenderCoinsAndOneFriendThePack) {
    Rig(Rigged("free_spin", R"({"Other": {"pack_day_trip": [1, 1, 200, 200]}})"));
    BuyCoins();
    // Closing the card or declining to share must not lose it; the card goes out with the second
    // answer. The sender's own 200 coins make 1500.
    Play("push Panel/Stop; until BuddyGiftCardModal 10; push BuddyGiftCardModal/Panel/Close; push Note/Back; "
         "push Content/Action; push Answers/Decline; wait 1; push Content/Action; push Answers/Accept; "
         "until GachaClaimModal; push Content/Claim; push Safe/Close");
    EXPECT_EQ(Coins(), 1500);
    const std::string link = "link " + engine::Clipboard::Text();
    Play(link + "; wait 3");
    EXPECT_FALSE(IsModalOpen(ModalsType::BuddyGiftCard)) << "his own";

    // Another device, with the same server.
    launcher.reset();
    // Without its own files the game starts with a new player, while the server's folder still
    // knows the card.
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().filename() != "server") std::filesystem::remove_all(entry.path());
    }
    ASSERT_NO_FATAL_FAILURE(Start(2));
    const int64_t before = Coins();
    Play(link + "; until BuddyGiftCardModal 10; expect Friend/Worth $2.99; push Content/Action; wait 0.2");
    EXPECT_EQ(Coins(), before + 700) << "paid before it is shown";
    // The same link a second time brings neither a card nor coins.
    Play("until Reward/Collect; wait 1; push Reward/Collect; wait 3; " + link + "; wait 3");
    EXPECT_FALSE(IsModalOpen(ModalsType::BuddyGiftCard));
    EXPECT_EQ(Coins(), before + 700);
}

TEST_F(Wheels, AGiftCardOutlivesTheGameUntilItIsSentOrTurnedDown) {
    Rig(Rigged("free_spin", R"({"Other": {"pack_day_trip": [1, 1, 200, 200]}})"));
    BuyCoins();
    const auto comeBack = [&] {
        Play("restart; until Level/Play");
        unasked->popups = true;
        Play("until BuddyGiftCardModal 10");
        unasked->popups = false;
    };
    // The restart comes 0.2 seconds after the stop, while the disc still turns. The card must come
    // back from what was saved by then.
    Play("push Panel/Stop; wait 0.2");
    comeBack();
    // A declined share leaves the card open, so it comes again after the next restart as well.
    Play("push Content/Action; push Answers/Decline; wait 1");
    comeBack();
    Play("push Content/Action; push Answers/Accept; until GachaClaimModal; push Content/Claim; wait 1");
    EXPECT_EQ(Coins(), 1500) << "paid once";
    EXPECT_FALSE(Service<GachaManager>()->NextGiftCard());
}

TEST_F(Wheels, AfterAnEmptySlotASpinIsBoughtAndItsMovesSaveTheLevel) {
    // The free wheel lands on an empty slot and the paid one on 7 moves, so the amount in Slot2
    // shows which of them is on the screen.
    Rig(Rigged("out_of_moves", R"({"NoPrize": [1, 1]})") + "," +
        Rigged("out_of_moves_paid", R"({"ExtraMoves": [{"Range": [7, 7], "WinWeight": 1}]})"));
    const auto& added = Hear<MoreMovesAddedEvent>();
    Play(toTheWheel + "push Panel/Stop; until Ways/Buy 10; expect Slot2/Moves/Amount +7");
    const double wait = Service<GachaManager>()->GetTimeLeftUntilFreeRoll(GachaType::OutOfMoves);

    // Too few coins lead to the store, and closing it leads back to the offer.
    SetCoins(10);
    Play("push Ways/Buy; until coins_1/Buy; push Safe/Close; until Ways/Buy");
    SetCoins(200);
    // The wheel is closed right after the purchase and opened again from the banner: the spin must
    // still be there, and 200 less 150 leaves 50.
    Play("push Ways/Buy; push OutOfMovesGacha/Panel/Close; push OutOfMovesBanner; " + stopAndClaim +
         "push Content/Claim; wait 2");
    EXPECT_EQ(Coins(), 50);
    ASSERT_EQ(added.size(), 1u);
    EXPECT_EQ(added[0].moves, 7);
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
    // The paid spin must not start the wait for the free one again.
    EXPECT_LT(Service<GachaManager>()->GetTimeLeftUntilFreeRoll(GachaType::OutOfMoves), wait) << "it runs on";
}

TEST_F(Wheels, AVideoOrTheEndOfTheWaitBringsTheFreePrizesBack) {
    StandIns::Preset(StandIn::Film, Outcome::Accept);
    Rig(Rigged("out_of_moves", R"({"Booster": {"bomb": [1, 1]}})"));
    const int bombs = Things().GetBoosterAmount("bomb");
    Play(toTheWheel + stopAndClaim + "push Content/Claim; push Ways/Video; until Panel/Stop 40; " + stopAndClaim +
         "push Content/Claim; until Ways/Buy");
    EXPECT_EQ(Things().GetBoosterAmount("bomb"), bombs + 2);
    // Puts the end of the wait into the past, as if the time had gone by.
    Record().Gacha->FreeRollAvailableTimestamp[int(GachaType::OutOfMoves)] = 0;
    Play("until Panel/Stop");
    EXPECT_TRUE(IsShown("Slot2/Booster"));
    Play("back; until OutOfMovesPanel");
}

TEST_F(Wheels, ThePriceFallsWithTheWaitWhichARestartKeeps) {
    EXPECT_TRUE(Service<IConfig>()->Get<GachaConfig>("out_of_moves")->FixedPrice) << "our own table's does not";
    // Has to be called again after each restart, before a price is asked for.
    const auto letItFall = [this] { Override("GachaConfig", R"({"out_of_moves": {"FixedPrice": false}})"); };
    letItFall();
    const auto wheel = GachaType::OutOfMoves;
    const auto price = [&] { return *Service<GachaManager>()->GetRollPrice(wheel).value().Find("regular"); };
    EXPECT_FALSE(Service<GachaManager>()->GetRollPrice(wheel));
    Service<GachaManager>()->Roll(wheel, {GachaPrizeType::NoPrize}, {});
    EXPECT_EQ(price(), 151);
    Restart();
    letItFall();
    // The wait is 28800 seconds, or 8 hours. Taking 4 of them away leaves half, and the price
    // falls from 151 to 75.
    Record().Gacha->FreeRollAvailableTimestamp[int(wheel)] -= 4 * 3600;
    EXPECT_EQ(price(), 75);
    EXPECT_THAT(analytics.Lines("unusual_gacha_timer"), testing::IsEmpty());
    Service<GachaManager>()->ResetRoll(wheel, true);
    Restart();
    letItFall();
    EXPECT_TRUE(Service<GachaManager>()->IsRollBought(wheel)) << "a spin that was paid for is not lost";
    Service<GachaManager>()->Roll(wheel, {GachaPrizeType::NoPrize}, {});
    // Using up the bought spin leaves the wait as it was, so the price is still that of 4 hours.
    EXPECT_EQ(price(), 75);
    // 4 hours and 5 more exceed the 8 that the table allows. The price is asked for twice, but the
    // odd timer is logged once.
    Record().Gacha->FreeRollAvailableTimestamp[int(wheel)] += 5 * 3600;
    EXPECT_EQ(price(), price());
    EXPECT_THAT(analytics.Values("unusual_gacha_timer", "config_free_roll_timer"), ElementsAre("28800"));
}

TEST_F(Wheels, APaidSpinWithoutPrizesOfItsOwnHasThoseOfTheFreeOne) {
    const std::string bombs = R"({"Booster": {"bomb": [1, 1]}})";
    // Only the free rows are published, so a paid spin has to fall back on them. The game is
    // started again to take the table over.
    Play("server publish GachaConfig {" + Rigged("free_spin", bombs) + "," + Rigged("out_of_moves", bombs) + "}");
    Restart();
    const PrizeList prizes = Service<GachaManager>()->GetPrizes(GachaType::OutOfMoves, GachaManager::SlotCount, true);
    ASSERT_EQ(prizes.Count(), GachaManager::SlotCount);
    EXPECT_EQ(prizes.Items()[2]->TypeData, "bomb");
}

TEST_F(Wheels, BadRowsGiveNoWheelAndNoGiftsOfTheButler) {
    Rig(Rigged("free_spin", R"({"Booster": {"*": [1, 1]}})"));
    // The star leaves the choice of the booster to chance, so one list would prove little.
    for (int i = 0; i < 50; i++) {
        const PrizeList prizes = Service<GachaManager>()->GetPrizes(GachaType::FreeSpin);
        EXPECT_THAT(prizes.Items()[2]->TypeData, testing::Not(testing::EndsWith("_butler")));
    }
    support::ExpectError("too few prizes");
    // The table has eight slots. Asked for nine, the manager logs an error and returns an empty
    // list instead of a shorter one.
    EXPECT_EQ(Service<GachaManager>()->GetPrizes(GachaType::FreeSpin, 9).Count(), 0);
}

TEST_F(Wheels, NoSlotHoldsWhatIsStillLocked) {
    // Locks the given boosters and tells what two slots of the game's own table then hold: slot 1,
    // which names the shovel, and slot 7, which takes any booster.
    const auto shovelAndAny = [this](const std::vector<std::string>& locked) {
        std::string rows;
        for (const std::string& uid : locked) {
            rows += (rows.empty() ? "" : ",") + ("\"booster_match3level_" + uid) + R"(": {"Args": ["level30"]})";
        }
        Override("LockItemConfig", "{" + rows + "}");
        const PrizeList prizes = Service<GachaManager>()->GetPrizes(GachaType::FreeSpin);
        const Prize &shovel = *prizes.Items()[1], &any = *prizes.Items()[7];
        return base::ToText(shovel.Type) + shovel.TypeData + " " + base::ToText(any.Type) + any.TypeData;
    };
    EXPECT_EQ(shovelAndAny({"horizontal", "vertical", "linecrush", "bomb", "lightningstrike"}),
              "Boostershovel Boostershovel");
    // With the shovel locked and only the bomb open, both slots must turn to the bomb. With all
    // six locked there is no booster left, and both give a life.
    EXPECT_EQ(shovelAndAny({"shovel", "horizontal", "vertical", "linecrush", "lightningstrike"}),
              "Boosterbomb Boosterbomb");
    EXPECT_EQ(shovelAndAny({"shovel", "horizontal", "vertical", "linecrush", "bomb", "lightningstrike"}), "Life Life");
}

// Whatever the dice say, it pays 50 coins.
std::string CertainWheel(const std::string& uid) {
    // Ends with a semicolon and a blank, so that the steps of a flow can follow directly.
    return "server property GachaConfig {\"" + uid +
           R"(": {"PrizesConfigFb": [{"Slots": [)"
           R"({"Regular": [{"Range": [50, 50], "WinWeight": 1}, {}, {}, {}, {}, {}, {}, {}]}]}]}}; )";
}

}  // namespace

// The player buys something and leaves. The wheel waits for his return.
INSTANTIATE_TEST_SUITE_P(
    Wheels, PaidOnce,
    testing::Values(
        RewardFlow{.name = "StoreWheel",
                   .setUp = CertainWheel("free_spin") +
                            "from 10; push Coins/Body; push coins_1/Buy; push Accept; until Reward/Collect; wait 1",
                   .steps = "popups on; restart; until StoreGacha 20; " + stopAndClaim + "push Content/Claim; wait 2",
                   .isCollected = [](IContext& game) { return game.Resolve<GachaManager>()->NextOwedSpin().empty(); }},
        RewardFlow{.name = "OutOfMovesWheel",
                   .setUp = CertainWheel("out_of_moves") + "from 10; wait 1",
                   .steps = toTheWheel + stopAndClaim + "push Content/Claim; wait 2",
                   .isCollected =
                       [](IContext& game) {
                           // The wait begins when the free spin is used, so time left shows that
                           // the spin has been taken.
                           return game.Resolve<GachaManager>()->GetTimeLeftUntilFreeRoll(GachaType::OutOfMoves) > 0;
                       },
                   .unchecked = {"life"}}),
    PaidOnce::NameOf);

}  // namespace Zelk
