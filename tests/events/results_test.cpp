/*
 * Plays events until something is won, lets time pass, restarts the game and checks what the
 * player is then told, in which order, and when the requested level may open. Scripts given to
 * Play drive nearly everything, and each step builds on the screen and state left by the one
 * before it. Several tests have no explicit expectation, because their sequence of push and until
 * steps is itself the check. Popups are usually switched on just before the restart under test, so
 * the preparation runs without them.
 */
#include "events/AllEventsFixture.h"
#include "hud/flow/FlowController.h"
#include "hud/flow/FlowMessages.h"
#include "player/SaveMemory.h"
#include "store/wheels/GachaManager.h"

namespace Zelk {
namespace {

struct Won {
    // The name is looked up among the payers and also names the test case. The evening is a bare
    // date, to which the test adds T19:00.
    const char *name, *evening, *steps;
    int level = 62;
};

class WonEvent : public AllEventsFixture, public testing::WithParamInterface<Won> {};

// Whatever else begins on that day, and although he asks for a level at once.
TEST_P(WonEvent, IsToldAndPaidAtTheNextReturn) {
    const Won& won = GetParam();
    Play(fmt::format("date {}T19:00", won.evening));
    StartFrom(won.level);
    Play(std::string("wait 3; ") + won.steps);
    // Drops what was paid while the steps ran, so that only the return can satisfy the check at
    // the end.
    ledger.paidBy.clear();
    unasked->popups = true;
    Play("days 1; restart; wait 0.5");
    ASSERT_TRUE(WaitUntil([&] { return Screens().ShownScreen() == ScreenType::EpisodeScreen; }));
    // The request is passed on as a callback, so it may be sent later than this call. It is used
    // twice, first with a prize due and then with nothing left to tell.
    const auto askForLevel = [this] {
        ThroughTheFlow(launcher->Game().WidestContext(),
                       [this] { Service<MessageDispatcher>()->TriggerEvent(LevelFlowRequestedEvent{}); });
    };
    askForLevel();
    TakeWhatIsOffered();
    // Contains and not an exact list, because other events of that day may pay as well.
    EXPECT_THAT(ledger.paidBy, testing::Contains(won.name));

    askForLevel();
    Play("until StartLevelModal");  // which nothing delays any more
}
// Preparation differs by kind: races and the royale are joined first, team events need a team, and
// the city maps are entered through their window and left for EpisodeScreen before the restart.
INSTANTIATE_TEST_SUITE_P(
    Each, WonEvent,
    testing::Values(
        Won{"discorush", "2026-05-10", "race discorush join; wait 3; race discorush 400; wait 3"},
        Won{"worldrace", "2026-05-06", "race worldrace join; wait 3; race worldrace 30; wait 3"},
        Won{"balloonroyale", "2026-05-07", "royale join; royale win 7"},
        Won{"regatta", "2026-05-10", "team join Mossy Boots; wait 3; teamevent regatta 400; wait 3"},
        Won{"roadtrip", "2026-05-07", "team join Mossy Boots; wait 3; teamevent roadtrip 400; wait 3"},
        Won{"lanterntrail", "2026-05-05",
            "push side_map/Body; wait 2; push Go; wait 4; event lanterntrail 300; wait 2; screen EpisodeScreen"},
        Won{"mayor_paris", "2026-05-07",
            "push mayor/Body; wait 2; push Go; wait 4; event mayor_paris 300; wait 2; screen EpisodeScreen"},
        Won{"popup_amsterdam", "2026-05-10",
            "push new_popup_city/Body; push Skip; wait 4; event popup_amsterdam 300; wait 2; screen EpisodeScreen"},
        Won{"cookingfair", "2026-05-07", "event cookingfair 100; event cookingfair 100; wait 2"},
        Won{"ruveduoscars", "2026-05-10", "event ruveduoscars 500; wait 2"}),
    [](const auto& one) { return std::string(one.param.name); });

TEST_F(AllEventsFixture, TwoOfOneKindAreToldAtOneReturnAndAGiftBeforeWhatOthersInviteTo) {
    Play("date 2026-05-07T18:00");
    StartFrom(62);
    Play("wait 3; event cookingfair 100; event cookingfair 100; wait 2; popups on; restart; wait 2");
    TakeWhatIsOffered();
    // No day has passed yet, so exactly one payment is expected here.
    EXPECT_THAT(ledger.paidBy, testing::ElementsAre("cookingfair"));
    Play("push mayor/Body; wait 2; push Go; wait 4; event mayor_paris 300; wait 2; screen EpisodeScreen; wait 2");
    // Without this the first cookingfair payment would still be listed, and the check below could
    // pass without a second one.
    ledger.paidBy.clear();
    Play("days 1; restart; wait 2");
    TakeWhatIsOffered();
    EXPECT_THAT(ledger.paidBy, testing::IsSupersetOf({"cookingfair", "mayor_paris"}));
}

TEST_F(AllEventsFixture, WhatAnotherDeviceHasOvertakenIsToldBeforeAnyPrize) {
    Play("date 2026-05-07T18:00");
    StartFrom(62);
    Play("wait 3; event cookingfair 100; event cookingfair 100; wait 2; days 4");
    // Noted in the preferences before the restart, so that the restarted game finds it. Ok must
    // then be pushed before Claim can be.
    SaveMemory(*Service<Preferences>()).NoteLostDeeds();
    Play("popups on; restart; push Content/Ok; push Content/Claim");
}

TEST_F(AllEventsFixture, TheSpinOfAPurchaseComesBeforeARoundOfTheRoyaleAndBothBeforeTheLevel) {
    Play("date 2026-05-05T19:00");
    StartFrom(62);
    Play("wait 3; royale join; royale win 7; days 1");
    // The spin is owed directly, without a purchase. With the royale won a day earlier, two things
    // now stand between Level/Play and the level.
    Service<GachaManager>()->OweSpin("coins_1");
    Play("popups on; restart; push Level/Play; until StoreGacha; push Close; until RoyaleEventMainModal");
}

TEST_F(AllEventsFixture, AResultDoesNotWaitForTheStandingsOfAnotherEvent) {
    Play("date 2026-05-07T19:00");
    StartFrom(81);
    Play("wait 3; team join Mossy Boots; wait 3; push Episode/Lounge; push Content/Go; wait 5; event sunsetlounge 10");
    Play(
        "teamevent roadtrip 1000; event cookingfair 100; event cookingfair 2000; wait 3; screen EpisodeScreen; wait 4");
    Play("event cookingfair; push Reward/Collect; wait 3; back; wait 3; days 1; popups on; restart");
    // Both claims and their rewards must follow each other here. Waiting for the standings of
    // sunsetlounge would leave a push without its button.
    Play("push Panel/Claim; push Reward/Collect; wait 1; push Reward/Collect; wait 5; back; push Content/Claim");
}

TEST_F(AllEventsFixture, WhoJoinsARushInTheLoungeSeesItsGiftThere) {
    Play("date 2026-05-10T12:00");
    StartFrom(81);
    Play("wait 3; push Episode/Lounge; push Content/Go; wait 5; push discorush_hud/Body");
    // Reward/Collect comes before back, so the gift has to appear while the player is still in the
    // lounge.
    Play("push Invitation/Start; push Reward/Collect; until Loaded/Go; back; wait 1");
    Play("popups on; push Round/Play; until StartLevelModal");
}

TEST_F(AllEventsFixture, APrizeWaitsWhileThePlayerTapsSomethingElseThanALevel) {
    Play("date 2026-05-10T19:00");
    StartFrom(62);
    Play("wait 3; race discorush join; wait 3; race discorush 400; wait 3; popups on; days 1; restart; wait 0.5");
    ASSERT_TRUE(WaitUntil([&] { return Screens().ShownScreen() == ScreenType::EpisodeScreen; }));
    bool hasActed = false;
    // Any action that is not a level request will do. It must still be carried out, though a prize
    // is due.
    ThroughTheFlow(launcher->Game().WidestContext(), [&] { hasActed = true; });
    EXPECT_TRUE(WaitUntil([&] { return hasActed; }, 3));
    // Leaves time for a late window, since checking right after the action could miss one.
    Wait(2);
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
}

TEST_F(AllEventsFixture, APrizeThatIsFinalOnlyAfterTwoInvitationsStillComesBeforeTheLevel) {
    Play("date 2026-05-10T19:00");
    StartFrom(62);
    Play("wait 3; race discorush join; wait 3; race discorush 400; wait 3; days 1; restart; wait 3");
    // Set by hand after a restart without popups, so the test needs no two real invitations before
    // the prize.
    Service<FlowController>()->WindowsInARow = 2;
    Play("popups on");
    Service<MessageDispatcher>()->TriggerEvent(LevelFlowRequestedEvent{});
    Play("push Loaded/Claim; push Reward/Collect");
}

TEST_F(AllEventsFixture, WhoAsksForALevelAgainWhileAPrizeFliesSeesFirstWhatThatLeadsTo) {
    Play("date 2026-05-07T19:00");
    StartFrom(62);
    Play("wait 3; push mayor/Body; wait 2; push Go; wait 4; event mayor_paris 300; wait 2; screen EpisodeScreen");
    Play("wait 2; popups on; days 1; restart; push Level/Play; push Content/Claim; push Reward/Collect");
    // Level/Play is pushed a second time here, yet Confetti has to come before StartLevelModal.
    Play("push CardsRewardScreen/Continue; wait 1; push Level/Play; until Confetti; push Continue");
    Play("wait 4; back; until StartLevelModal");

    // The same again with a team event. Popups go off first so that the new preparation is not
    // interrupted.
    Play("popups off; date 2026-05-10T19:00");
    StartFrom(62);
    Play("wait 3; team join Mossy Boots; wait 3; teamevent regatta 400; wait 3; popups on; days 1; restart");
    // The level is requested again as soon as CurrenciesRewardModal is gone. One more reward must
    // still be collected before the level opens.
    Play("push Level/Play; push Panel/Claim; push Reward/Collect; gone CurrenciesRewardModal; push Level/Play");
    Play("push Reward/Collect; until StartLevelModal");
}

TEST_F(AllEventsFixture, PlayInThePrizesWindowLetsTheLevelOvertakeNoOtherPrize) {
    Play("date 2026-06-18T19:00");
    StartFrom(62);
    Play("wait 4; team join Mossy Boots; wait 5; teamevent roadtrip 10; event cookingfair 100; event cookingfair 100");
    // Go in the team event's window leads on towards play, but the other prize's Content/Claim
    // must still come before StartLevelModal.
    Play("wait 3; days 4; popups on; restart; push Level/Play; push TeamCoopEventMainModal/Panel/Go");
    Play("push Content/Claim; push Reward/Collect; push Skip; push Continue; wait 4; back; push Continue; until "
         "StartLevelModal");
}

TEST_F(AllEventsFixture, TheShopOpensWhileAPrizeFliesAndTheRestOfThatComesAfterwards) {
    Play("date 2026-05-10T19:00");
    StartFrom(62);
    Play("wait 3; team join Mossy Boots; wait 3; teamevent regatta 400; wait 3; days 1; restart");
    // Popups are not switched on here, and the player opens the result through the event's own
    // icon. The coins are tapped once the reward window is gone.
    Play("push regatta_hud/Body; push Panel/Claim; push Reward/Collect; gone CurrenciesRewardModal; tap Coins/Body");
    // The store has to open first, and the remaining reward may only be collected after the player
    // has gone back.
    Play("until StoreModal 2; wait 1; back; push Reward/Collect");
}

TEST_F(AllEventsFixture, BetweenAPrizeAndTheLevelComesNoInvitation) {
    Play("date 2026-05-05T19:00");
    StartFrom(62);
    Play("wait 3; race worldrace join; wait 3; race worldrace 30; wait 3; popups on; days 1; restart; wait 0.5");
    ASSERT_TRUE(WaitUntil([&] { return Screens().ShownScreen() == ScreenType::EpisodeScreen; }));
    const IContext& game = launcher->Game().WidestContext();
    const auto askForLevel = [this] { Service<MessageDispatcher>()->TriggerEvent(LevelFlowRequestedEvent{}); };
    ThroughTheFlow(game, askForLevel);
    std::vector<ModalsType> shown;
    // Records the type of each window from here on, so it has to be added before the pushes that
    // lead to the level.
    Service<IModalsManager>()->ModalShown.Add(&ledger, [&](ModalsController& modal) { shown.push_back(modal.Type()); });
    Play("push Loaded/Claim; push Reward/Collect; push CardsRewardScreen/Continue; until StartLevelModal");
    // Only the race invitation is ruled out, since reward windows may rightly appear on the way.
    EXPECT_THAT(shown, testing::Not(testing::Contains(ModalsType::RaceEventInfo)));
}

TEST_F(AllEventsFixture, APictureWhoseGiftIsLeftForLaterOpensOnceAtAReturn) {
    Play("date 2026-05-09T12:00");
    StartFrom(61);
    Play("wait 2; event oceanleague 9999; wait 3; popups on; restart; until GameEventModal; push Panel/Close; wait 1");
    EXPECT_FALSE(IsModalOpen(ModalsType::GameEvent)) << "closed";
    // Being closed now is not enough. The wait has to run out without the window opening a second
    // time.
    EXPECT_FALSE(WaitUntil([&] { return IsModalOpen(ModalsType::GameEvent); }, 5));
}

}  // namespace
}  // namespace Zelk
