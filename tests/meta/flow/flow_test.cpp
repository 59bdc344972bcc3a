/*
 * Checks the chain of steps that runs when the player arrives at home: rewards fly, features take
 * their turn, popups follow, and a tap in between is kept or ends the row. Test doubles join that
 * chain through the same registrations as real features and stay idle until a test sets their
 * switches. Most tests come home, set the switches or a popup table, show the screen again to
 * start the flow afresh, and then watch which windows open and what was recorded.
 */
#include "config/Config.h"
#include "config/tables/Levels.h"
#include "config/tables/Match3.h"
#include "config/tables/Store.h"
#include "core/device/GameFacts.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "hud/wallet/IUIWalletManager.h"
#include "level/LevelHelper.h"
#include "meta/episodes/HomeFixture.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/ScreenStay.h"

namespace Zelk {

namespace {

// Is due whenever a test's table names it, and may lead to a second window a while after the first.
class TestPopup : public ModalPriorityHandlerBase {
public:
    // Static because the flow makes the handler from its registered name, so a test has no
    // instance to set. SetPopups resets only the count. The other three return to their defaults
    // when they are used.
    static inline int shown = 0;
    static inline bool leadsOn = false;
    static inline float secondsBefore = 0, secondsBetween = 1;
    void InitializeByContext(IContext& context) override { _context = &context; }
    bool ShouldShow(ScreenType) override { return true; }
    // Counts itself before any wait, so a test can tell that its turn has begun. The windows are
    // started without being awaited, so the answer comes while the first one is still to be
    // closed.
    base::Async<bool> Show() override {
        shown++;
        if (const float seconds = std::exchange(secondsBefore, 0); seconds > 0) co_await base::Seconds(seconds);
        ShowWindows();
        co_return true;
    }

private:
    base::Async<> ShowWindows() {
        const auto modals = _context->Resolve<IModalsBuilder>();
        // Made before the first window opens, so that it notices whatever the player does from
        // then on. The second window comes only if there was nothing.
        const ScreenStay stay(*_context);
        co_await modals->Open(ModalsType::EndOfContentInfo, ShowMode::Delayed);
        if (!std::exchange(leadsOn, false)) co_return;
        co_await base::Seconds(std::exchange(secondsBetween, 1));
        if (stay.IsUndisturbed()) co_await modals->Open(ModalsType::TipJarModal, ShowMode::Delayed);
    }
    base::Ref<IContext> _context;
};
POPUP_HANDLER(TestPopup);

// Stand for the features that join the flow. They do nothing unless a test asks for it.
struct Joiners {
    // The tutorial, link, points and window switches work once and clear themselves when read.
    // Only leadsAway stays on until the test ends.
    bool hasTutorial = false, hasLink = false, hasPoints = false, leadsAway = false, hasWindow = false;
    double busySeconds = 0;
    // Collects a word from each feature that acted, in order, so that a single comparison checks
    // both who acted and when.
    std::string done;
} joiners;

// Stop ends the chain here, so later steps do not run, while GoOn passes to the next one.
base::Async<FlowNext> TestTutorial(Flow&) {
    if (!std::exchange(joiners.hasTutorial, false)) co_return FlowNext::GoOn;
    joiners.done += "tutorial;";
    co_return FlowNext::Stop;
}
FLOW_ACTION(TestTutorial, ScreenType::Map, FlowOrder::Tutorial);

base::Async<FlowNext> TestLink(Flow&) {
    if (!std::exchange(joiners.hasLink, false)) co_return FlowNext::GoOn;
    joiners.done += "link;";
    co_return FlowNext::Stop;
}
FLOW_ACTION(TestLink, ScreenType::Map, FlowOrder::Deeplink);

base::Async<FlowNext> TestStory(Flow& flow) {
    // The seconds are set to 0 as the wait begins, which lets a test see that this step is now
    // busy.
    co_await base::Seconds(std::exchange(joiners.busySeconds, 0));
    if (!std::exchange(joiners.hasWindow, false)) co_return FlowNext::GoOn;
    auto window = flow.Context.Resolve<IModalsBuilder>()->Open(ModalsType::EndOfContentInfo, ShowMode::Delayed);
    // The flow stands still here until the window has been closed.
    co_await window;
    co_return FlowNext::GoOn;
}
FLOW_ACTION(TestStory, ScreenType::Map, FlowOrder::Location);

void AddTestPoints(IContext& context) {
    if (!std::exchange(joiners.hasPoints, false)) return;
    context.Resolve<IWalletManager>()->MakeOnlyVisualTransaction(
        Transaction().Earn("travel", 3).AddTag(TransactionTag::LevelReward));
}
REGISTER(LevelRewardExtra, "test", {AddTestPoints});

// Returning true takes the place of starting the level, so the note says which level was passed
// over.
bool TakeTestDetour(IContext&, const std::string& levelUid) {
    if (joiners.leadsAway) joiners.done += "instead of " + levelUid + ";";
    return joiners.leadsAway;
}
REGISTER(LevelStartDetour, "test", {TakeTestDetour});

}  // namespace

class FlowTest : public HomeFixture {
protected:
    // The switches and the override outlive a test, so they are put back here, even when a test
    // ends early.
    ~FlowTest() override {
        joiners = {};
        LevelHelper::PlayOnlyStageOverride.reset();
    }
    void Win(int level) { Play("level " + std::to_string(level) + "; board; moves 2; done; play 1; push Go/Next"); }
    // Reloading counts as a new arrival and runs the flow from its beginning.
    void ShowHomeAgain() {
        Screens().ReloadScreen(nullptr);
        ASSERT_TRUE(Arrive());
    }
    // Puts a table with a single row for the home screen in place, and the flow reads it at the
    // next arrival. A limit of -1 lets the row go on through its entries. Popups are switched on
    // here.
    void SetPopups(int limit, decltype(AutoPopupPriorityConfig::Priorities) entries) {
        TestPopup::shown = 0;
        unasked->popups = true;
        ConfigDict<AutoPopupPriorityConfig>::Rows rows;
        rows["test"] = std::make_shared<AutoPopupPriorityConfig>(AutoPopupPriorityConfig{
            .Uid = "test", .Screens = {"episodescreen"}, .Priorities = entries, .MaxAutoPopupsInARow = limit});
        dynamic_cast<Config&>(*Service<IConfig>().Get()).SetRows<AutoPopupPriorityConfig>(rows);
    }
    bool PopupOpens() {
        return WaitUntil([&] { return IsModalOpen(ModalsType::EndOfContentInfo); }, 4);
    }
};

// Three taps come while the star is in flight. Each sends an event, but only the latest action is
// kept, and the null one does not erase it, so "second" acts once the flow has ended. Winning
// level 4 again adds no star.
TEST_F(FlowTest, OnlyAFirstWinBringsAStarAndATapDuringItsFlightActsAfterwards) {
    ComeHome(5);
    const int stars = Stars();
    Win(5);
    EXPECT_EQ(Stars(), stars + 1);
    ASSERT_TRUE(WaitUntil([&] { return IsOnMap(); }));
    const auto& interruptions = Hear<LevelRewardInterruptionEvent>();
    std::string acted;
    Home().InterruptLevelRewarding([&] { acted += "first"; });
    Home().InterruptLevelRewarding([&] { acted += "second"; });
    EXPECT_EQ(acted, "");
    Home().InterruptLevelRewarding(nullptr);
    EXPECT_EQ(interruptions.size(), 3u);
    ASSERT_TRUE(FlowEnds());
    EXPECT_EQ(acted, "second");

    Win(4);
    EXPECT_EQ(Stars(), stars + 1);
}

TEST_F(FlowTest, AWindowThatMustBeSeenLetsThePrizesFlyToTheirCountersFirst) {
    ComeHome(5);
    Play("level 5; board; moves 2; done; play 1; until Go/Next");
    // Queued before the way home, so it is already waiting when the flow begins. The counters must
    // appear first, and the window only after the prizes have landed.
    Service<IModalsBuilder>()->Open<ModalsController>(
        {}, {.mode = ShowMode::Delayed, .type = ModalsType::EndOfContentInfo, .mustBeSeen = true});
    Play("push Go/Next");
    ASSERT_TRUE(WaitUntil([&] { return IsOnMap(); }));
    EXPECT_TRUE(WaitUntil([&] { return Service<GenericHudManager>()->IsHudVisible(); }, 1));
    EXPECT_FALSE(IsModalOpen(ModalsType::EndOfContentInfo));
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::EndOfContentInfo); }, 10));
}

TEST_F(FlowTest, ALostLevelIsOfferedAgainOnlyOnce) {
    ComeHome(5);
    GoToLevel(5);
    // The defeat is written straight into the profile, which spares playing and losing the level.
    LastLevelPlayedData lost;
    lost.LevelUid = "level5";
    lost.LevelOutcome = LevelOutcome::OutOfMoves;
    Service<PlayerProfileLocal>()->SetLastLevelPlayedData(lost);
    Screens().ShowScreen(ScreenType::EpisodeScreen);
    ASSERT_TRUE(Tap("StartLevelModal/Panel/Close"));
    // The offer was used up by the first arrival, so a second one must end with no window.
    ShowHomeAgain();
    ASSERT_TRUE(FlowEnds());
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
}

TEST_F(FlowTest, PopupsTakeTurnsWithinTheirLimit) {
    ComeHome(5);
    // The first three entries must be passed over: one needs nine visits, one has a condition that
    // is false, and one names an unknown handler. Three valid ones remain, of which the limit
    // allows two.
    SetPopups(2, {{.HandlerName = "TestPopup", .MinimumScreenVisits = 9},
                  {.HandlerName = "TestPopup", .AutoPopupCondition = "1 > 2"},
                  {.HandlerName = "FromANewerGame"},
                  {.HandlerName = "TestPopup"},
                  {.HandlerName = "TestPopup"},
                  {.HandlerName = "TestPopup"}});
    ShowHomeAgain();
    for (int popup = 1; popup <= 2; popup++) {
        ASSERT_TRUE(PopupOpens());
        // Gives the next popup time to come too early. The count must still be that of the window
        // on screen.
        Wait(0.5);
        EXPECT_EQ(TestPopup::shown, popup);
        Service<IModalsManager>()->CurrentActiveModal()->Hide();
    }
    ASSERT_TRUE(FlowEnds());
    EXPECT_EQ(TestPopup::shown, 2);
}

TEST_F(FlowTest, APopupWaitsUntilALaterLevelIfAnotherWindowHasCome) {
    ComeHome(5);
    SetPopups(1, {{.HandlerName = "TestPopup"}});
    joiners.hasWindow = true;
    ShowHomeAgain();
    // This is the window of TestStory, which has the same type as the popup's. The count of 0
    // further down tells them apart.
    ASSERT_TRUE(PopupOpens());
    Service<IModalsManager>()->CurrentActiveModal()->Hide();
    ASSERT_TRUE(FlowEnds());
    // Coming home again is not enough to bring the popup back. It waits until another level has
    // been won.
    ShowHomeAgain();
    ASSERT_TRUE(FlowEnds());
    EXPECT_EQ(TestPopup::shown, 0);
    Win(5);
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::EndOfContentInfo); }, 20));
    EXPECT_EQ(TestPopup::shown, 1);
}

TEST_F(FlowTest, ALongAbsenceIsFollowedByAGreetingUnlessThePlayerIsBusy) {
    ComeHome(15);
    const auto asksToday = [this] { return WaitUntil([&] { return IsModalOpen(ModalsType::DailyTrivia); }, 5); };
    // A thousandth of a day is less than a minute and a half, too short to count as an absence.
    Play("popups on; days 0.001");
    EXPECT_FALSE(asksToday());
    for (int day = 0; day < 2; day++) {
        Play("days 1");
        EXPECT_TRUE(asksToday()) << day;
        Play("back; wait 1");
    }
    // With the building menu open the player is busy, so even a whole day brings no greeting.
    Play("push Story; wait 2; days 1");
    EXPECT_FALSE(asksToday());
}

TEST_F(FlowTest, WhatThePlayerTapsWaitsForNoServer) {
    ComeHome(5);
    SetPopups(-1, {{.HandlerName = "TestPopup"}, {.HandlerName = "TestPopup"}});
    TestPopup::leadsOn = true;
    // The popup's second window would come eight seconds after the first is closed. The tap comes
    // after one second and must not wait for the rest.
    TestPopup::secondsBetween = 8;
    ShowHomeAgain();
    ASSERT_TRUE(PopupOpens());
    Service<IModalsManager>()->CurrentActiveModal()->Hide();
    Wait(1);
    Play("tap Level/Play");
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelStart); }, 1));
    // Passes the moment when the second window was due. It stays away because the player has done
    // something since, and the next popup in the row does not come either.
    Wait(9);
    Service<IModalsManager>()->CurrentActiveModal()->Hide();
    Wait(1);
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true)) << "nor does the rest come after it";
}

TEST_F(FlowTest, APopupThatWaitsForAServerWhileThePlayerGoesOnIsTheLastOfItsRow) {
    ComeHome(5);
    SetPopups(-1, {{.HandlerName = "TestPopup"}, {.HandlerName = "TestPopup"}});
    // Here the wait lies before the popup's first window, so its turn has begun but nothing is on
    // screen.
    TestPopup::secondsBefore = 8;
    ShowHomeAgain();
    ASSERT_TRUE(WaitUntil([] { return TestPopup::shown == 1; }, 4));
    Home().InterruptLevelRewarding([&] { joiners.done += "tap;"; });
    EXPECT_TRUE(WaitUntil([] { return joiners.done == "tap;"; }, 1));
    // The window still comes when its wait is over, since its turn had already begun. The second
    // entry is what the tap has cancelled.
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::EndOfContentInfo); }, 9));
    Service<IModalsManager>()->CurrentActiveModal()->Hide();
    Wait(2);
    EXPECT_EQ(TestPopup::shown, 1);
}

TEST_F(FlowTest, APopupsTurnLastsUntilAllThatItLeadsToIsOverAndATapEndsTheRow) {
    ComeHome(5);
    SetPopups(-1, {{.HandlerName = "TestPopup"}, {.HandlerName = "TestPopup"}, {.HandlerName = "TestPopup"}});
    TestPopup::leadsOn = true;
    ShowHomeAgain();
    ASSERT_TRUE(PopupOpens());
    Service<IModalsManager>()->CurrentActiveModal()->Hide();
    // The second window belongs to the same turn, so the count is still 1 while it is open.
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::TipJarModal); }, 4));
    EXPECT_EQ(TestPopup::shown, 1);
    Service<IModalsManager>()->CurrentActiveModal()->Hide();
    ASSERT_TRUE(PopupOpens());
    EXPECT_EQ(TestPopup::shown, 2);
    // Two windows of the first popup and one of the second make three.
    EXPECT_EQ(Service<FlowController>()->WindowsInARow, 3);

    // The tap is made while a window is open. It acts when that window has been hidden, and the
    // third entry never gets its turn.
    Home().InterruptLevelRewarding([&] { joiners.done += "tap;"; });
    Service<IModalsManager>()->CurrentActiveModal()->Hide();
    ASSERT_TRUE(FlowEnds());
    EXPECT_EQ(joiners.done, "tap;");
    EXPECT_EQ(TestPopup::shown, 2);
}

TEST_F(FlowTest, ATapWhileAStepIsBusyActsAfterwards) {
    ComeHome(5);
    joiners.busySeconds = 2;
    ShowHomeAgain();
    // A zero shows that TestStory has taken the two seconds and is waiting, so the tap falls in
    // the middle of a step.
    ASSERT_TRUE(WaitUntil([] { return joiners.busySeconds == 0; }, 4));
    ASSERT_TRUE(Tap("Level/Play"));
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelStart); }, 4));
}

TEST_F(FlowTest, APopupThatIsDroppedFromTheQueueEndsTheFlow) {
    ComeHome(5);
    SetPopups(-1, {{.HandlerName = "TestPopup"}, {.HandlerName = "TestPopup"}});
    // Keeps the popup's window in the queue, so that HideAllModals drops it before it was ever
    // shown. The flow has to end instead of waiting for it to be closed.
    Service<IModalsManager>()->HoldBackDelayedWhile([] { return true; });
    ShowHomeAgain();
    ASSERT_TRUE(WaitUntil([] { return TestPopup::shown == 1; }, 4));
    Service<IModalsManager>()->HideAllModals();
    ASSERT_TRUE(FlowEnds());
    EXPECT_EQ(TestPopup::shown, 1);
}

TEST_F(FlowTest, FeaturesJoinItInTheirOrder) {
    ComeHome(5);
    int64_t points = 0;
    Service<IUIWalletManager>()->CurrenciesScheduledToVisualizeEvent.Add(
        &Screens(), [&](const CurrencyDictionary& flying) { points += flying.Amount("travel"); });
    // All three are ready at once. The points fly with the reward, then the tutorial stops the
    // chain, so the link is still unused afterwards and acts only when it is asked for below.
    joiners.hasTutorial = joiners.hasLink = joiners.hasPoints = true;
    Win(5);
    ASSERT_TRUE(FlowEnds());
    EXPECT_EQ(points, 3);
    EXPECT_EQ(joiners.done, "tutorial;");
    Home().TryToExecuteDeeplink();
    joiners.leadsAway = true;
    ASSERT_TRUE(Tap("Level/Play"));
    EXPECT_EQ(joiners.done, "tutorial;link;instead of level6;");
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
}

TEST_F(FlowTest, InTheFirstLevelsTheNextOneIsOfferedUnaskedUnlessThereIsSomethingToBuild) {
    ComeHome(2);
    // Opening the next level once by hand is what allows it to offer itself later.
    Play("push Level/Play; push StartLevelModal/Panel/Close");
    Win(2);
    ASSERT_TRUE(FlowEnds());
    Wait(1);
    EXPECT_FALSE(IsModalOpen(ModalsType::LevelStart));
    // The star from level 2 could still be built with, which held the offer back. Without stars
    // there is nothing to build.
    SetStars(0);
    ShowHomeAgain();
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelStart); }, 10));
}

TEST_F(FlowTest, OnlyADeveloperMayOpenAPassedLevel) {
    ComeHome(5);
    // The false case has to come first, because the window that the developer opens stays on
    // screen and would spoil the check.
    for (const bool isDeveloper : {false, true}) {
        Service<GameFacts>()->flags.ZelkDebug = isDeveloper;
        Home().TryToOpenStartLevelModal("level2");
        EXPECT_EQ(Service<IModalsManager>()->IsShowingAModal(true), isDeveloper);
    }
    EXPECT_EQ(LevelHelper::PlayOnlyStage(), Stage::Good);
}

TEST_F(FlowTest, ALevelsScreenFollowsThePlaceAndTheSight) {
    ComeHome(5);
    const auto starter = Service<LevelStarter>();
    auto& config = dynamic_cast<Config&>(*Service<IConfig>().Get());
    ConfigDict<LevelViewConfig>::Rows views;
    ConfigDict<HelpingHandsConfig>::Rows hands;
    auto view = std::make_shared<LevelViewConfig>();
    view->PoiEntityUid = "tower";
    views["level5"] = view;
    // An empty row is enough, since only the match between its key and the view's PoiEntityUid
    // decides the screen.
    hands["tower"] = std::make_shared<HelpingHandsConfig>();
    config.SetRows<LevelViewConfig>(views);
    config.SetRows<HelpingHandsConfig>(hands);
    Service<IConfig>()->TriggerOnConfigUpdated();
    EXPECT_EQ(starter->GetTargetLevelScreen("level4"), ScreenType::LevelScreen);
    EXPECT_EQ(starter->GetTargetLevelScreen("level5"), ScreenType::HelpingHands);
    // The same two levels now get the city's own screens, because the choice also depends on where
    // the player is.
    Screens().ShowScreen(ScreenType::PopupCityScreen);
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(starter->GetTargetLevelScreen("level4"), ScreenType::PopupCityLevelScreen);
    EXPECT_EQ(starter->GetTargetLevelScreen("level5"), ScreenType::PopupCityHelpingHands);
}

}  // namespace Zelk
