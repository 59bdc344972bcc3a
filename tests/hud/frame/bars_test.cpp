/*
 * Drives the bars of a running game by tapping scene objects by name and reading back what is
 * visible, selected or open. The tests first come home, some with a level that decides what is
 * unlocked, then push the bars through holds, windows and taps. Visibility is followed in two
 * ways, as the state at a moment and as the HudShown signals that led there. The last test needs
 * no game and checks a plain counting function.
 */
#include "config/tables/Map.h"
#include "hud/HudFixture.h"
#include "hud/bottom/BottomBarController.h"
#include "hud/bottom/MapScreenCombinedFlowButtonsController.h"
#include "hud/flow/FlowMessages.h"
#include "player/IEpisodes.h"
#include "player/Player.h"
#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

using BarsTest = HudFixture;

TEST_F(BarsTest, TheyLeaveForWhateverHoldsThemAndComeBackByThemselves) {
    ComeHome();
    // Collects a "+" for shown and a "-" for hidden, so one string proves both the number and the
    // order of the signals.
    std::string heard;
    Hud().HudShown.Add(&Hud(), [&](bool shown) { heard += shown ? "+" : "-"; });

    // Too short to be seen.
    {
        // The hold ends with this block after a single frame, and so short a hiding must send no
        // signal at all.
        const base::Hold blink = Hud().Hide("test");
        Step();
    }
    Wait(0.3);
    EXPECT_EQ(heard, "");

    base::Hold intro = Hud().BlockByIntro();
    Wait(0.4);
    EXPECT_FALSE(IsShown("Level/Play"));
    EXPECT_TRUE(Hud().IsLocked());
    {
        // ForceShow beats the intro's hold while it lasts. The signs are "-" for the intro, "+"
        // for the forced show, "-" when that ends with the block and "+" once the intro lets go.
        const base::Hold tutorial = Hud().ForceShow();
        Step();
    }
    Wait(0.2);
    intro.LetGo();
    Wait(0.2);
    EXPECT_EQ(heard, "-+-+");

    // A drag that hides only the top.
    for (int frame = 0; frame < 30; frame++, Step()) Hud().TemporaryHide(false, true);
    EXPECT_FALSE(IsShown("Coins/Body"));
    EXPECT_TRUE(Hud().BottomBar().IsShown());
    // TemporaryHide hands out no hold here. It was asked for anew in 30 frames running, and the
    // bars return once the asking stops.
    Wait(0.3);
    EXPECT_TRUE(Hud().IsHudVisible());

    ASSERT_TRUE(Tap("Stars/Body"));
    ASSERT_TRUE(Opens(ModalsType::NotEnoughStarsModal));
    Wait(0.4);
    EXPECT_FALSE(IsShown("Tabs/Bar"));
    CloseTopModal();
    Wait(0.3);
    // The two new pairs are one for the drag, which counts although only the top went, and one for
    // the stars window.
    EXPECT_EQ(heard, "-+-+-+-+");
    // The listener holds a reference to the local string, so it has to go before the string does.
    Hud().HudShown.Clear();
}

TEST_F(BarsTest, TheyComeBackUnderAWindowOnceAMessageOverItIsRead) {
    ComeHome();
    Play("push Menu; wait 1");
    ASSERT_TRUE(IsModalOpen(ModalsType::SettingsModal));
    EXPECT_TRUE(Hud().IsHudVisible());
    // The second round shows that the bars' state is restored properly and not just once.
    for (int time = 0; time < 2; time++) {
        Service<GenericModalFactory>()->ShowNoConnectionModal();
        Wait(1);
        EXPECT_FALSE(Hud().IsHudVisible());
        CloseTopModal();
        Wait(0.5);
        EXPECT_TRUE(Hud().IsHudVisible());
    }
}

TEST_F(BarsTest, TabsSayWhenTheyOpenAndLeadFromOneToTheNext) {
    ComeHome(19);
    ASSERT_TRUE(Tap("Bar/Cards"));
    // Only the beginning is compared, so a text naming level 20 would match as well.
    EXPECT_THAT(TextOf("FloatingText/Body/Text"), testing::StartsWith("Win level 2"));
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));

    ASSERT_TRUE(Tap("Bar/Journal"));
    ASSERT_TRUE(Opens(ModalsType::ZereruvorevModal));
    Wait(0.5);
    EXPECT_EQ(Hud().BottomBar().Selected(), ButtonType::Zereruvorev);
    ASSERT_TRUE(Tap("Bar/Team"));
    ASSERT_TRUE(Opens(ModalsType::Social));
    EXPECT_FALSE(IsModalOpen(ModalsType::ZereruvorevModal));

    // The chosen one closes its own, and so does the way home.
    for (const char* way : {"Bar/Team", "Bar/Here"}) {
        Wait(0.5);
        ASSERT_TRUE(Tap(way));
        Wait(0.5);
        EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true)) << way;
        EXPECT_EQ(Hud().BottomBar().Selected(), ButtonType::CurrentLocation);
        // Leaves the team window open again, because the next way out starts from there.
        ASSERT_TRUE(Tap("Bar/Ranks"));
        ASSERT_TRUE(Opens(ModalsType::LeaderboardModal));
        Wait(0.3);
        ASSERT_TRUE(Tap("Bar/Team"));
    }
}

TEST_F(BarsTest, TheStarsLeadToTheNextLevelUnlessTheirWindowIsClosed) {
    ComeHome();
    // Kept as a reference, so events that arrive later show up in its size.
    const auto& requests = Hear<LevelFlowRequestedEvent>();
    ASSERT_TRUE(Tap("Stars/Body"));
    ASSERT_TRUE(Tap("NotEnoughStarsModal/Panel/Close"));
    Wait(1);
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
    EXPECT_EQ(requests.size(), 0u);
    ASSERT_TRUE(Tap("Stars/Body"));
    ASSERT_TRUE(Tap("Content/Go"));
    EXPECT_TRUE(Opens(ModalsType::LevelStart));
    EXPECT_EQ(requests.size(), 1u);
}

TEST_F(BarsTest, TheStarsPromiseNoBuildingOnceAllStand) {
    ComeHome(81);
    const std::string last = Service<IEpisodicScenesManager>()->CurrentScene();
    const auto tasks = Service<IEpisodeTaskManager>();
    // Completes the current scene straight in the player's data. Only tasks not yet built are
    // added, so none is listed twice.
    const auto built = tasks->GetProgressOf(last);
    auto& progress = Service<IPlayerManager>()->Player()->PlayerDO().EpisodeScenesProgress[last];
    for (const auto& task : tasks->GetOrCreateConfigsOf(last)) {
        if (std::ranges::count(built, task->Uid) == 0) progress.CompletedTasks.push_back(task->Uid);
    }
    ASSERT_TRUE(Tap("Stars/Body"));
    EXPECT_TRUE(Opens(ModalsType::EndOfContentInfo));
}

TEST_F(BarsTest, TheGiftTellsWhatTheScenePaysUntilSomethingIsTouched) {
    ComeHome();
    ASSERT_TRUE(Tap("Episode/Progress/Gift"));
    EXPECT_TRUE(IsShown("Episode/Progress/Bubble"));
    ASSERT_TRUE(Tap("Episode/Progress/Gift"));
    EXPECT_FALSE(IsShown("Episode/Progress/Bubble"));
    // Opens the bubble a third time, so that the touch below has something to close.
    ASSERT_TRUE(Tap("Episode/Progress/Gift"));
    Touch({540, 1500});
    Step();
    EXPECT_FALSE(IsShown("Episode/Progress/Bubble"));
}

TEST(ScenesBadge, PassesOverWhatIsTooDear) {
    // Of 10, the price 14 is passed over, 3 and 7 use up the rest, and nothing remains for 1,
    // which makes 2. Judging prices one by one would give 3, and stopping at the first that is too
    // dear would give 0.
    const auto count = &MapScreenCombinedFlowButtonsController::CountAffordableScenes;
    EXPECT_EQ(count(10, {14, 3, 7, 1}), 2);
    // A price of 0 does not count when there is nothing to spend.
    EXPECT_EQ(count(0, {0, 1}), 0);
}

}  // namespace Zelk
