/*
 * Grants currency, sends its icons flying to the counters of the top bar and checks what the
 * player sees on the way and at the end. The wallet holds the new amount at once, while the
 * counter keeps the old one until the icons arrive. A flight is started by the tag of its
 * transactions and gives back a handle to wait on. The fixture's tests first come home, and most
 * end in the same check that counters, blocker and scrim have settled. The last test needs no game
 * and looks at the layout of floating amounts alone.
 */
#include "core/device/GameFacts.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/RectTransform.h"
#include "hud/HudFixture.h"
#include "hud/top/TopBarController.h"
#include "hud/wallet/CurrenciesAmountFloatingTexts.h"
#include "hud/wallet/CurrencyFlightSettings.h"
#include "player/wallet/IWalletManager.h"
#include "ui/modals/GenericModalsBlocker.h"

#include <nlohmann/json.hpp>

namespace Zelk {

class FlightsTest : public HudFixture {
protected:
    // The settled state: the counters agree with the wallet and input is free again. The scrim
    // alone gets up to a second more to fade, and the text passed in tells which round failed.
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
        // Taken before the grant, because the wallet changes at once and could not tell afterwards
        // what the counter showed.
        const std::string before = ToCurrency(Coins());
        Grant({{"regular", 1003}, {"star", 2}, {"bomb", 1}}, tag);
        Wait(0.5);
        const auto flight = Service<IUIWalletManager>()->VisualizeAllTransactionsWithTag(tag);
        // Long enough to be under way and too short to arrive, so the counter must still show the
        // old text and the blocker must be held.
        Wait(0.3);
        EXPECT_EQ(TextOf("Coins/Body/Number"), before) << tag;
        EXPECT_TRUE(Service<IGenericModalsBlocker>()->IsBlockedBy("Transaction"));
        ASSERT_TRUE(WaitUntil([&] { return flight.IsDone(); }, 3));
        ExpectAllHasArrived(tag);
    }
}

TEST_F(FlightsTest, ATapAtAnyMomentEndsThemAllWithTheCountersRight) {
    ComeHome();
    // Each count of frames puts the tap at another moment of the flights.
    for (const int frames : {16, 28, 40, 55}) {
        Grant({{"regular", 77}, {"hard", 1}, {"shovel", 2}});
        Grant({{"regular", 5}, {"life", 1}}, TransactionTag::Quest);
        const auto first = Service<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Gift);
        const auto second = Service<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Quest);
        Step(frames + 1);
        // One tap has to end both flights within five frames, and as successes, not merely as
        // done.
        Touch({540, 1000});
        Step(5);
        EXPECT_TRUE(first.Succeeded() && second.Succeeded()) << frames;
        ExpectAllHasArrived(std::to_string(frames));
    }
}

TEST_F(FlightsTest, WhatNobodyShowsFliesByItselfAndWhatCannotFlyStillEnds) {
    ComeHome();
    // Announced before the grant, since the grant is what brings the message about.
    support::ExpectError("Couldn't find icons for currency: nonsense");
    // The score is of an event that has ended meanwhile.
    Grant({{"nonsense", 1}, {"collection_game_event_score", 2}, {"regular", 40}}, TransactionTag::TipJar);
    // Nobody asks for the TipJar flights in this test, so they have to start and finish by
    // themselves in this time.
    Wait(3);
    ExpectAllHasArrived("left over");
}

TEST_F(FlightsTest, ARestartInMidAirLosesNothing) {
    ComeHome();
    const int64_t coins = Coins();
    // The restart comes 0.3 seconds after the reward is collected, while its icons are still in
    // the air. The sum must then be exactly 500 higher: neither lost nor paid twice.
    Play("reward regular=500,bomb=1,star=1; wait 1.5; push Reward/Collect; wait 0.3; restart; wait 2");
    ASSERT_TRUE(WaitUntil([&] { return launcher->Game().HasStarted() && IsShown("Coins/Body"); }));
    EXPECT_EQ(Coins(), coins + 500);
    ExpectAllHasArrived("after the restart");
}

TEST_F(FlightsTest, ALaidOutWayIsFollowedAndEndsInItsEffect) {
    ComeHome();
    // A path holder known as "way" with two markers as its waypoints. The second one, at 500, 900,
    // is where the effect is looked for below.
    const engine::Template way(base::Json::parse(R"({"Canvas": {},
        "TransformDrivenPathHolder": {"_transformDrivenPathUid": "way", "_waypointTransforms": ["@From", "@To"]},
        "children": [{"name": "From", "rect": {"anchors": "bottomLeft", "position": [100, 100]}},
                     {"name": "To", "rect": {"anchors": "bottomLeft", "position": [500, 900]}}]})"),
                               "Way");
    const engine::SceneObject& markers = way.Instantiate();
    Step();
    // Both kinds of route get the same settings and the same two points, so both must end in the
    // same place.
    for (const RouteType route : {RouteType::TransformDriven, RouteType::CoordinateDriven}) {
        SCOPED_TRACE(base::ToText(route));
        CurrencyFlightSettings settings;
        settings.RouteType = route;
        settings.PathUid = "way";
        settings.SetupRouteFromTransforms({markers.Find("From")->Rect(), markers.Find("To")->Rect()});
        settings.PrefabOverride = engine::Asset<engine::Template>("hud/FlyingCurrency");
        settings.ImpactFxPrefab = engine::Asset<engine::Template>("hud/StarImpact");
        settings.ImpactFxDelay = 0.5f;
        Grant({{"regular", 1}});
        const auto flight =
            Service<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Gift, &settings);
        ASSERT_TRUE(WaitUntil([&] { return IsShown("StarImpact/Rays"); }, 1));
        // The end of the path is compared so that the root of the effect is measured and not its
        // Rays.
        scene.Visit([](engine::SceneObject& object) {
            if (!object.IsActive() || !object.Path().ends_with("Flights/StarImpact")) return;
            EXPECT_NEAR(object.Position().x, 500, 1);
            EXPECT_NEAR(object.Position().y, 900, 1);
        });
        // The effect has to be gone before the next route starts, or the wait for it there would
        // be met by this one.
        ASSERT_TRUE(WaitUntil([&] { return flight.IsDone() && !IsShown("StarImpact/Rays"); }, 2));
        ExpectAllHasArrived("at its end");
    }
}

TEST_F(FlightsTest, AmountsRiseBeforeTheirIconsDrop) {
    ComeHome();
    // Put together by hand because the floating icons have to be switched on for the transaction
    // itself.
    Transaction gain;
    gain.Earn("regular", 30).Earn("bomb", 1).AddTag("Found");
    gain.SetIsShowFloatingIcons(true);
    Service<IWalletManager>()->MakeTransaction(gain);
    const auto flight = Service<IUIWalletManager>()->VisualizeAllTransactionsWithTag("Found");
    Wait(0.5);
    EXPECT_TRUE(IsShown("Amounts/Prize"));
    // The wallet already has the 30, so the old text is the present sum less 30.
    EXPECT_EQ(TextOf("Coins/Body/Number"), ToCurrency(Coins() - 30));
    ASSERT_TRUE(WaitUntil([&] { return flight.IsDone(); }, 5));
    EXPECT_FALSE(IsShown("Amounts/Prize"));
    ExpectAllHasArrived("after the drop");
}

TEST_F(FlightsTest, TheWindowThatWaitsForThemOpensOverTheCounters) {
    ComeHome();
    // Looks only at the counters for coins and gains. A canvas that overrides its sorting is what
    // lifts them over the modals.
    const auto expectCounters = [&](bool overModals) {
        for (const auto* counter : scene.FindComponent<TopBarController>()->GetComponentsInChildren<TopBarWidget>()) {
            if (counter->Name() != "Coins" && counter->Name() != "Gains") continue;
            EXPECT_TRUE(counter->IsShown()) << counter->Name();
            EXPECT_EQ(counter->GetComponent<engine::Canvas>()->overrideSorting, overModals) << counter->Name();
        }
    };
    Grant({{"regular", 1003}, {"shovel", 2}});
    Service<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Gift);
    // Opened as Delayed while the icons still fly, so it has to wait for them, and by then the
    // counters no longer need to be lifted.
    Service<IModalsBuilder>()->Open<ModalsController>({},
                                                      {.mode = ShowMode::Delayed, .type = ModalsType::SettingsModal});
    ASSERT_TRUE(Opens(ModalsType::SettingsModal));
    Step(2);
    expectCounters(false);

    // Over one that is open already they stay until they have counted.
    Wait(2);
    Grant({{"regular", 1003}, {"shovel", 2}});
    const auto flight = Service<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Gift);
    ASSERT_TRUE(WaitUntil([&] { return flight.IsDone(); }, 3));
    Wait(0.1);
    expectCounters(true);
}

TEST_F(FlightsTest, OnlyADevelopersKeyBringsCoins) {
    ComeHome();
    const int64_t coins = Coins();
    // The same shortcut is pressed twice with only the flag changed between, so the flag alone
    // accounts for the 100 coins.
    engine::Keyboard::Shortcut('w');
    EXPECT_EQ(Coins(), coins);
    Service<GameFacts>()->flags.ZelkDebug = true;
    engine::Keyboard::Shortcut('w');
    EXPECT_EQ(Coins(), coins + 100);
}

TEST(FloatingAmounts, NoRowIsLeftWithOneItem) {
    // Gives one digit per row, the number of items that share a height. With at most three in a
    // row, ten items become 3322 and not 3331, and four become 22 and not 31.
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
