/*
 * Shows event maps, the lounge and a city in the bars with fake services behind them, so a test
 * can set the event field by field. Run comes home, puts the fake in place and fills in an active
 * event, which the test then adjusts. Changed fields reach the bars when a screen opens or the
 * flow buttons are refreshed. Calls the bars make in return are written into one string, whose
 * text proves their order and number.
 */
#include "hud/HudFixture.h"
#include "hud/bottom/BottomBarController.h"
#include "hud/wallet/CurrenciesAnimator.h"
#include "player/wallet/IWalletManager.h"
#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

class OneMapEvent : public base::Service, public IHudEvents {
public:
    HudMapEvent event;
    std::string asked;

    std::optional<HudMapEvent> GetCurrentSideMapEvent() override { return event; }
    // The side map question above gets the event whatever its type, while this one answers only
    // for the type made for it.
    std::optional<HudMapEvent> GetEndOfContentEvent() override {
        return event.gameplayType == GameEventGameplayType::EndOfContent ? std::optional(event) : std::nullopt;
    }
    void ClearLastAddedScoreToShow(const std::string&) override { event.scoreToShow = 0; }
    engine::Asset<engine::Sprite> GetScoreSprite(const std::string&, const std::string&) override { return {}; }
    void ShowLeaderboardModal(const std::string& eventUid) override { asked += "ranks of " + eventUid + ";"; }
    void EnterEndOfContentEvent() override { asked += "enter;"; }
};

class EventMapsTest : public HudFixture {
protected:
    void Run(GameEventGameplayType type, int level = 12) {
        ComeHome(level);
        // The fake goes in after coming home, so the way there runs without it.
        events = FillWith<IHudEvents, OneMapEvent>();
        events->event.uid = "fair";
        events->event.gameplayType = type;
        events->event.status = HudMapEvent::Status::Active;
        // 125 seconds are 2 minutes and 5 seconds, which the bar writes as "02:05".
        events->event.secondsLeft = [] { return 125.0; };
    }
    std::shared_ptr<OneMapEvent> events;
};

TEST_F(EventMapsTest, TheBarsShowScoreTimeAndRoundAndLeadHome) {
    Play("date 2026-05-04T20:00");  // the map stays open only while the game's own trail runs
    Run(GameEventGameplayType::SideMap, 48);
    events->event.score = 30;
    events->event.scoreToShow = 7;
    events->event.round = 2;
    events->event.isReadyToQualify = true;
    Screens().ShowScreen(ScreenType::SideMapScreen);
    // The 7 points still to be shown are held back from the total, so 30 reads as 23 at first.
    ASSERT_TRUE(Reads("Score/Body/Number", "23"));
    // Rounds are counted from zero, so 2 is shown as the third.
    EXPECT_EQ(TextOf("Round/Play/Text"), "Round 3");
    EXPECT_EQ(TextOf("Flow/Time/Text"), "02:05");
    EXPECT_FALSE(IsShown("Stars/Body"));
    EXPECT_EQ(Hud().BottomBar().Selected(), ButtonType::None);

    // Only the picture changes here. The tag lets the next call find this transaction, and its 7
    // points bring the shown number from 23 up to 30.
    Service<IWalletManager>()->MakeOnlyVisualTransaction(
        Transaction().Earn("side_map_event_score", 7).AddTag(TransactionTag::GameEvent));
    Service<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::GameEvent);
    EXPECT_TRUE(Reads("Score/Body/Number", "30"));
    ASSERT_TRUE(Tap("Flow/Rank"));
    EXPECT_EQ(events->asked, "ranks of fair;");

    // The back key taps the foremost cross, though the one of the map comes back last when the message is read.
    Play("push Menu; wait 1");
    Service<GenericModalFactory>()->ShowNoConnectionModal();
    Play("wait 1; back; wait 1; back; gone SettingsModal; wait 1");
    // The first back closed the message and the second the settings, so the map must still be open
    // for the third.
    ASSERT_TRUE(IsShown("Flow/Leave"));
    Play("back");
    EXPECT_TRUE(WaitUntil([&] { return IsShown("Episode/Story") && IsShown("Stars/Body"); }, 10));
}

TEST_F(EventMapsTest, TheLoungeTakesThePlaceOfTheLevelButton) {
    Run(GameEventGameplayType::EndOfContent);
    events->event.introductionAlreadyShown = true;
    // Setting the fake's fields tells nobody, so the button has to be refreshed by hand.
    Hud().RefreshFlowButtons();
    EXPECT_FALSE(IsShown("Level/Play"));
    ASSERT_TRUE(Tap("Episode/Lounge"));

    events->event.status = HudMapEvent::Status::Ended;
    events->event.hasEndReward = true;
    Hud().RefreshFlowButtons();
    EXPECT_EQ(TextOf("Lounge/Text"), "Collect");
    ASSERT_TRUE(Tap("Episode/Lounge"));
    // The first tap entered the running event, the second asked for the ranks of the ended one,
    // and nothing else was called.
    EXPECT_EQ(events->asked, "enter;ranks of fair;");

    // There is no refresh this time, so the tap itself must look at the current status.
    events->event.status = HudMapEvent::Status::Other;  // it has paid, and the next has not begun
    ASSERT_TRUE(Tap("Episode/Lounge"));
    EXPECT_THAT(TextOf("FloatingText/Body/Text"), testing::HasSubstr("more to play soon"));
}

class ThreeWonders : public base::Service, public IHudCity {
public:
    // One of three is restored, and canRestoreNext is what lights the Ready mark.
    Wonders GetWonders() override { return {.restored = 1, .total = 3, .canRestoreNext = true}; }
};

TEST_F(EventMapsTest, ACityShowsItsWondersTakesItsStarAndHasAWayBackOfItsOwn) {
    Run(GameEventGameplayType::NewPopupCity);
    FillWith<IHudCity, ThreeWonders>();
    events->event.rank = 4;
    Play("city 0; push Skip");
    ASSERT_TRUE(Reads("Round/Play/Text", "Level 1"));
    EXPECT_EQ(TextOf("Rank/Place"), "#4");
    EXPECT_TRUE(IsShown("Wonders/Ready"));
    EXPECT_EQ(Hud().BottomBar().Selected(), ButtonType::Back);
    EXPECT_EQ(Service<IUIWalletManager>()->CurrenciesAnimator().ReceiverOf("popup_city_classic")->Name(), "Star");

    bool hasLeft = false;
    Hud().BottomBar().OverrideBackButtonAction({&Hud(), [&] { hasLeft = true; }});
    ASSERT_TRUE(Tap("Bar/Back"));
    // Reads the flag and resets it, so the back key below has to set it again by itself.
    EXPECT_TRUE(std::exchange(hasLeft, false));
    Play("back; wait 0.1");
    EXPECT_TRUE(hasLeft) << "the back key leads out too";
}

}  // namespace Zelk
