#include "hud/HudFixture.h"
#include "hud/wallet/CurrenciesAmountFloatingTexts.h"
#include "ui/modals/GenericModalsBlocker.h"

namespace Zelk {

class FlightsTest : public HudFixture {
protected:
    void ExpectAllHasArrived(const std::string& when) {
        EXPECT_TRUE(Reads("Coins/Body/Number", ToCurrency(Coins()), 1)) << when;
        EXPECT_TRUE(Reads("Stars/Body/Number", ToCurrency(Service<IPlayerManager>()->StarCount()), 1)) << when;
        EXPECT_FALSE(Service<IGenericModalsBlocker>()->IsBlocked()) << when;
        EXPECT_TRUE(WaitUntil([&] { return !IsShown("Under/Scrim"); }, 1)) << when;
    }
};

TEST_F(FlightsTest, CountersWaitForWhatFliesToThem) {
    ComeHome();
    // The first has flights of its own, the second drops its icons.
    for (const char* tag : {TransactionTag::Gift, TransactionTag::Quest}) {
        const std::string before = ToCurrency(Coins());
        Grant({{"regular", 1003}, {"star", 2}, {"bomb", 1}}, tag);
        Wait(0.5);
        const auto flight = Service<IUIWalletManager>()->VisualizeAllTransactionsWithTag(tag);
        Wait(0.3);
        EXPECT_EQ(TextOf("Coins/Body/Number"), before) << tag;
        EXPECT_TRUE(Service<IGenericModalsBlocker>()->IsBlockedBy("Transaction"));
        ASSERT_TRUE(WaitUntil([&] { return flight.IsDone(); }, 3));
        ExpectAllHasArrived(tag);
    }
}

TEST_F(FlightsTest, ATapAtAnyMomentEndsThemAllWithTheCountersRight) {
    ComeHome();
    for (const int frames : {0, 12, 40, 55}) {
        Grant({{"regular", 77}, {"hard", 1}, {"shovel", 2}});
        Grant({{"regular", 5}, {"life", 1}}, TransactionTag::Quest);
        const auto first = Service<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Gift);
        const auto second = Service<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Quest);
        Step(frames + 1);
        Touch({540, 1000});
        Step(5);
        EXPECT_TRUE(first.Succeeded() && second.Succeeded()) << frames;
        ExpectAllHasArrived(std::to_string(frames));
    }
}

TEST_F(FlightsTest, WhatNobodyShowsFliesByItselfAndWhatCannotFlyStillEnds) {
    ComeHome();
    support::ExpectError("Couldn't find icons for currency: nonsense");
    Grant({{"nonsense", 1}, {"regular", 40}}, TransactionTag::TipJar);
    Wait(3);
    ExpectAllHasArrived("left over");
}

TEST_F(FlightsTest, ARestartInMidAirLosesNothing) {
    ComeHome();
    const int64_t coins = Coins();
    Play("reward regular=500,bomb=1,star=1; wait 1.5; push Reward/Collect; wait 0.3; restart; wait 2");
    ASSERT_TRUE(WaitUntil([&] { return launcher->Game().HasStarted() && IsShown("Coins/Body"); }));
    EXPECT_EQ(Coins(), coins + 500);
    ExpectAllHasArrived("after the restart");
}

TEST(FloatingAmounts, NoRowIsLeftWithOneItem) {
    const auto rowsOf = [](int count) {
        base::OrderedMap<int, int> rows;
        for (const engine::Vec2 place : CurrenciesAmountFloatingTexts::Layout(count, 3, {100, 100}))
            rows[int(place.y)]++;
        std::string text;
        for (const auto& [y, items] : rows) text += std::to_string(items);
        return text;
    };
    EXPECT_EQ(rowsOf(0), "");
    EXPECT_EQ(rowsOf(1), "1");
    EXPECT_EQ(rowsOf(4), "22");
    EXPECT_EQ(rowsOf(5), "32");
    EXPECT_EQ(rowsOf(10), "3322");
}

}  // namespace Zelk
