/*
 * Checks the icon of a running competition: its rank arrows, the flag that rises when points land,
 * and the tools for testers. One fake, OneCompetition, replaces the source of competitions, and a
 * test changes its event and then calls CompetitionChanged or wins points to make the icon look
 * again. Much of it is about the flow, which the icon holds while points arrive and has to let go
 * however that ends.
 */
#include "core/device/GameFacts.h"
#include "hud/HudFixture.h"
#include "hud/competition/GameEventDebugPanel.h"
#include "hud/competition/IHudCompetition.h"
#include "player/wallet/IWalletManager.h"
#include "ui/effects/OverlayEffectRenderer.h"

namespace Zelk {

// Plays two roles at once, the list of competitions and the tools that change scores, so one
// object records all that the HUD asks of it. An empty event means that no competition runs.
class OneCompetition : public base::Service, public IHudCompetition, public IGameEventDebugging {
public:
    // The time left is a constant 7500 seconds, a little over two hours, so the event cannot run
    // out during a test.
    std::optional<HudCompetition> event = HudCompetition{.uid = "fair", .secondsLeft = [] { return 7500.0; }};
    int opened = 0;

    std::vector<HudCompetition> GetCompetitions(ScreenType) override {
        return event ? std::vector{*event} : std::vector<HudCompetition>();
    }
    void ShowCompetition(const std::string&) override { opened++; }

    // One log for all three tools, which shows their order as well as their values.
    std::string tampered;
    void IncrementScores(const std::string& uid, int score) override { tampered += fmt::format("{}+{} ", uid, score); }
    void DebugSetScore(const std::string& uid, int score) override { tampered += fmt::format("{}={} ", uid, score); }
    void DebugReleaseEvent(const std::string& uid) override { tampered += uid + " reset"; }
};

class CompetitionIconTest : public HudFixture {
protected:
    void SetUp() override {
        ComeHome();
        events = FillWith<IHudCompetition, OneCompetition>();
        // All three conditions are met before the refresh, so the icon is there from the start; a
        // test takes away the one it is about.
        Event().isReadyToQualify = Event().isQualifiedToJoin = Event().introductionAlreadyShown = true;
        Hud().RefreshHud();
        Wait(0.5);
    }
    HudCompetition& Event() { return *events->event; }
    // Books 12 points for show under the Gift tag, then starts the flight of all that carries this
    // tag. The short wait lets the icon take notice before a test looks at it.
    void WinPoints() {
        Service<IWalletManager>()->MakeOnlyVisualTransaction(
            Transaction().Earn(InventoryItems::CompetitionGameEventScore, 12).AddTag(TransactionTag::Gift));
        Service<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Gift);
        Wait(0.1);
    }
    std::shared_ptr<OneCompetition> events;
};

TEST_F(CompetitionIconTest, ShowsTheRankAndOpensOnlyWithAConnection) {
    EXPECT_FALSE(IsShown("Body/Rank"));
    Event().place = 4;
    // The place is 4 throughout. Coming from 9 is a climb and shows Up, coming from 2 is a fall
    // and shows Down; 0 and 4 show neither arrow.
    for (const int last : {0, 9, 2, 4}) {
        Event().lastRankShown = last;
        events->CompetitionChanged();
        EXPECT_EQ(TextOf("Rank/Number"), "4");
        EXPECT_EQ(IsShown("Rank/Up"), last == 9);
        EXPECT_EQ(IsShown("Rank/Down"), last == 2);
    }
    ASSERT_TRUE(Tap("competition/Body"));
    EXPECT_EQ(events->opened, 1);
    Connectivity::Reachable = false;
    // The button is clicked directly, so that a tap swallowed on its way cannot pass for a
    // refusal.
    scene.FindComponent<GenericHudManager>()->Owner().Visit([](engine::SceneObject& object) {
        if (object.Path().ends_with("competition/Body")) object.GetComponent<engine::Button>()->Click();
    });
    EXPECT_EQ(events->opened, 1);
}

TEST_F(CompetitionIconTest, PointsRaiseTheFlagAndNeverHoldTheFlowForGood) {
    Event().multiplier = 3;
    Event().isLastScoreAppend = true;
    Event().place = 4;
    Event().lastRankShown = 9;
    Event().league = League::Golden;
    WinPoints();
    ASSERT_TRUE(Reads("Flag/Delta", "+12"));
    EXPECT_EQ(TextOf("Multiplier/Number"), "3x");
    EXPECT_EQ(TextOf("Flag/Golden"), "Golden League");
    EXPECT_FALSE(IsShown("Flag/Silver"));
    EXPECT_TRUE(Hud().IsBlockedByOther());
    // Nothing is done here to end the hold; it has to run out by itself.
    EXPECT_TRUE(WaitUntil([&] { return !Hud().IsBlockedByOther(); }, 2.5));

    // The order matters: the second upset takes the event away, and after that there is no
    // competition left to win points in.
    const std::function<void()> upsets[] = {
        [&] { Service<MessageDispatcher>()->TriggerEvent(LevelRewardInterruptionEvent{}); },
        [&] {
            events->event.reset();
            events->CompetitionChanged();
        }};
    for (const auto& upset : upsets) {
        WinPoints();
        EXPECT_TRUE(Hud().IsBlockedByOther());
        upset();
        Wait(0.3);
        EXPECT_FALSE(Hud().IsBlockedByOther());
        EXPECT_FALSE(IsShown("Highlight/Flag"));
    }
    EXPECT_FALSE(IsShown("competition/Body"));
}

TEST_F(CompetitionIconTest, PointsDoNotFlyBeforeThePlayerCanQualify) {
    // Only this flag differs between the two rounds, so it alone decides whether the same 12
    // points fly.
    Event().isReadyToQualify = false;
    WinPoints();
    EXPECT_FALSE(Service<IUIWalletManager>()->IsVisualizing());
    EXPECT_FALSE(Hud().IsBlockedByOther());
    Event().isReadyToQualify = true;
    WinPoints();
    EXPECT_TRUE(Service<IUIWalletManager>()->IsVisualizing());
}

TEST_F(CompetitionIconTest, TestersChangeTheScoreOnlyInDebugBuilds) {
    // Registers the same fake under its second interface as well, so the panel's calls land in its
    // log.
    FillWith<IGameEventDebugging>(events);
    auto& panel = *Hud().GetComponentInChildren<GameEventDebugPanel>(true);
    // The panel is set up again for each value of the flag. True comes last, because the taps
    // below need the button.
    for (const bool isDebug : {false, true}) {
        Service<GameFacts>()->flags.ZelkDebug = isDebug;
        panel.Init(Game());
        EXPECT_EQ(IsShown("Testers/Debug"), isDebug);
    }
    ASSERT_TRUE(Tap("Testers/Debug"));
    // "7x" is no number and "0" changes nothing, so neither may leave a trace. Only 25 reaches the
    // log, once added and once set.
    for (const char* typed : {"7x", "0", "25"}) {
        panel.GetComponentInChildren<engine::TextInput>()->SetText(typed);
        ASSERT_TRUE(Tap("Tools/Add") && Tap("Tools/Set"));
    }
    ASSERT_TRUE(Tap("Tools/Reset"));
    EXPECT_EQ(events->tampered, "fair+25 fair=25 fair reset");
}

}  // namespace Zelk
