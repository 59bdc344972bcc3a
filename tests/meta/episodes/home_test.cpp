/*
 * Plays through the home screen: building with stars, the photograph at a scene's end, the journal
 * with its replays, and the change to the next scene. Most tests come home at a level whose stars
 * suit the case, act by taps, and then compare what is shown with what the task manager has
 * recorded. Weak pointers to textures show whether a scene that was left has been released. The
 * table at the end gives PaidOnce four ways of building, each with a check on the recorded
 * progress.
 */
#include "core/text/TextUtility.h"
#include "engine/draw/Sprite.h"
#include "hud/frame/GenericHudManager.h"
#include "meta/episodes/HomeFixture.h"
#include "meta/journal/ZereruvorevSnapshotModalController.h"
#include "services/platform/StandIns.h"
#include "support/game/PaidOnce.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;

class HomeTest : public HomeFixture {
protected:
    bool IsHudVisible() { return Service<GenericHudManager>()->IsHudVisible(); }
};

TEST_F(HomeTest, ANewPlayerAgreesWinsComesHomeAndBuilds) {
    // Consent and the start in a level both have to be set before Launch for the first run to meet
    // them.
    StandIns::Preset(StandIn::Consent, Outcome::Ask);
    unasked->startsInLevel = true;
    Launch();
    Play("push Accept; board; done; play 1; push Go/Next; until Story 20");
    ASSERT_TRUE(WaitUntil([&] { return IsShown("Bubbles/Bram"); }, 10));
    EXPECT_EQ(TextOf("Stars/Body/Number"), "1") << "they speak once it has landed";
    Play("push Story; push Task1");
    EXPECT_EQ(TextOf("Building/Name"), "The old airfield");
    EXPECT_THAT(Built("airport"), ElementsAre("airport_1"));
}

// With one star only Task1 can be built. A tap on Task2 does nothing at first, since it is not
// open yet, and later brings up the notice about missing stars.
TEST_F(HomeTest, TheFirstStarBuildsTheRunwayAndTheNextTaskAsksForMore) {
    ComeHome(2);
    ASSERT_EQ(Stars(), 1);
    ASSERT_TRUE(Tap("Story"));
    ASSERT_TRUE(OffersTasks());
    EXPECT_FALSE(IsHudVisible());
    TouchOn("Task2");
    EXPECT_THAT(Built("airport"), IsEmpty()) << "it is not ready";

    TouchOn("Task1");
    // Tapped right after Task1, when the only star is spent, so it must not build anything more.
    TouchOn("BuildAll");
    EXPECT_THAT(Built("airport"), ElementsAre("airport_1"));
    EXPECT_EQ(Stars(), 0);
    // The offer returns only when the building has been shown, so the pictures are compared after
    // this wait.
    ASSERT_TRUE(OffersTasks());
    EXPECT_TRUE(IsShown("Picture/Runway"));
    EXPECT_FALSE(IsShown("Picture/OldRunway"));
    EXPECT_THAT(TextOf("Bubbles/Bram/Text"), HasSubstr("So flat"));

    TouchOn("Task2");
    ASSERT_TRUE(Tap("NotEnoughStarsModal/Panel/Close"));
    ASSERT_TRUE(OffersTasks());
    ASSERT_TRUE(Tap("Safe/Exit"));
    EXPECT_TRUE(WaitUntil([&] { return IsHudVisible(); }, 2));
    Wait(4);
    ASSERT_TRUE(Tap("Characters/Pip"));
    EXPECT_THAT(TextOf("Bubbles/Pip/Text"), HasSubstr("find something"));

    // The finger goes down and up at the same point, 60% across and 60% down the screen, so this
    // is a press and not a drag.
    engine::Touches::Press(0, engine::Screen::Size() * 0.6f);
    Wait(1);
    EXPECT_FALSE(IsHudVisible()) << "a long press shows the scene alone";
    engine::Touches::Release(0, engine::Screen::Size() * 0.6f);
    EXPECT_TRUE(WaitUntil([&] { return IsHudVisible(); }, 2));
}

TEST_F(HomeTest, TheLastTaskLeadsToThePhotographAndTheNextSceneAndTheJournalReplaysIt) {
    ComeHome(9);
    ASSERT_TRUE(Tap("Story"));
    ASSERT_TRUE(OffersTasks());
    // The asset is held only within this statement. Afterwards the weak pointer tells whether the
    // scene still keeps its texture alive.
    const std::weak_ptr airportPictures = engine::Asset<engine::Sprite>("airport_cafe")->texture;
    TouchOn("Task7");
    ASSERT_TRUE(WaitUntil([&] { return IsShown("Photo/Window/airport_scene"); }, 10));
    // While the photograph is up, the screen still counts the airport as current, although its
    // last task is done.
    EXPECT_EQ(Scenes()->UICurrentSceneUid(), "airport");
    ASSERT_TRUE(WaitUntil([&] { return !IsModalOpen(ModalsType::SnapshotTaskModal); }, 10));
    ASSERT_TRUE(Tap("Foot/Next"));
    ASSERT_TRUE(WaitUntil([&] { return IsShown("EpisodeScreen/Title") && IsShown("Scene/coast_scene"); }, 10));
    ASSERT_TRUE(WaitUntil([&] { return IsHudVisible(); }, 10));
    Wait(1.5);
    EXPECT_TRUE(airportPictures.expired()) << "only the scene that is shown is in memory";

    Service<GenericHudManager>()->ShowZereruvorev();
    ASSERT_TRUE(Tap("airport/Completed/View"));
    // The replay starts from the old state and builds up to the finished one, so the old hangar
    // has to be seen before the new one.
    ASSERT_TRUE(WaitUntil([&] { return IsShown("Picture/OldHangar"); }, 10));
    ASSERT_TRUE(WaitUntil([&] { return IsShown("Picture/Hangar"); }, 10));
    EXPECT_FALSE(IsHudVisible());
    ASSERT_TRUE(Tap("Safe/Exit"));
    // Leaving the replay leads back to the journal it was started from, with the current scene
    // behind it.
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::ZereruvorevModal); }, 10));
    EXPECT_TRUE(IsShown("Scene/coast_scene"));
    EXPECT_FALSE(IsShown("EpisodeScreen/Title")) << "the intro is seen once";
}

TEST_F(HomeTest, AfterTheLastSceneNothingSeemsToBeLeft) {
    ComeHome(81);
    EXPECT_TRUE(IsShown("Episode/Progress"));
    Play(
        "push Story; wait 1.5; tap BuildAll; wait 10; expect Next/Text Hooray; push Foot/Next; until Content/Go; back; "
        "wait 1; expect Story/Text All built");
    EXPECT_FALSE(IsShown("Episode/Progress"));
}

// Eight stars are enough for all seven airport tasks. The player leaves two seconds after
// BuildAll, while the building is still being shown, and must find everything recorded and the
// next scene open on the way back.
TEST_F(HomeTest, LeavingInTheMiddleOfBuildingHoldsNothingBack) {
    ComeHome(2);
    SetStars(8);
    ASSERT_TRUE(Tap("Story"));
    ASSERT_TRUE(OffersTasks());
    TouchOn("BuildAll");
    Wait(2);
    GoToLevel(2);
    Screens().ShowScreen(ScreenType::EpisodeScreen);
    ASSERT_TRUE(WaitUntil([&] { return IsOnMap() && IsHudVisible(); }, 10));
    EXPECT_EQ(Built("airport").size(), 7u);
    EXPECT_EQ(Scenes()->UICurrentSceneUid(), "coast");
    EXPECT_TRUE(IsShown("Scene/coast_scene"));
}

TEST_F(HomeTest, TheJournalShowsAPhotographAndLeadsToBuilding) {
    ComeHome(10);
    Play("push Bar/Journal; push airport/Photo; wait 1");
    ASSERT_TRUE(IsShown("airport_scene"));
    // Taken while the photograph is open. Once it is closed nothing may hold the airport's
    // texture, because the player is at the coast by now.
    const std::weak_ptr airportPictures = engine::Asset<engine::Sprite>("airport_cafe")->texture;
    Play("back; wait 1");
    EXPECT_TRUE(airportPictures.expired());
    Play("push coast/InProgress/Build");
    EXPECT_TRUE(OffersTasks());
    Play("wait 0.3; back; push Bar/Journal; wait 1; push coast/InProgress/PlayOn");
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelStart); }, 2));
}

TEST_F(HomeTest, APhotographByItselfCanAskForAReplay) {
    ComeHome(10);
    base::Ref<ZereruvorevSnapshotModalController> photo;
    // The callback sets the modal up and keeps a reference to it, so that the test can ask for its
    // flag after it has closed.
    const auto closed = Service<IModalsBuilder>()->Open<ZereruvorevSnapshotModalController>([&](auto& modal) {
        modal.Setup(Scenes()->ConfigOf("airport"), SnapshotMode::Snapshot);
        photo = &modal;
    });
    ASSERT_TRUE(Tap("View"));
    ASSERT_TRUE(WaitUntil([&] { return closed.IsDone(); }, 2));
    EXPECT_TRUE(photo->IsReplayRequested());
}

TEST_F(HomeTest, CheersThatAreSweptAwayLeadOnAtOnceWithoutAPhotograph) {
    ComeHome(9);
    Play("push Story; push BuildAll");
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::SceneCompletionModal); }, 10));
    // Takes away the cheers as if something had swept them off. The change of scene must start
    // within half a second, and the photograph is left out.
    Service<IModalsManager>()->HideAllModals();
    EXPECT_TRUE(WaitUntil([&] { return Screens().IsTransitionInProgress(); }, 0.5));
    EXPECT_TRUE(WaitUntil([&] { return IsHudVisible() && IsShown("coast_scene"); }, 10));
    EXPECT_FALSE(IsModalOpen(ModalsType::SnapshotTaskModal));
    // The counter has to show the full balance even though the show was cut short.
    EXPECT_EQ(TextOf("Coins/Body/Number"), ToCurrency(Coins()));
}

static bool HasBuiltTheRunway(IContext& context) {
    return !context.Resolve<IEpisodeTaskManager>()->GetProgressOf("airport").empty();
}

static bool HasFinishedNewYork(IContext& context) {
    return context.Resolve<IEpisodeTaskManager>()->IsSceneCompleted("newyork");
}

static bool HasFinishedTheAirport(IContext& context) {
    return context.Resolve<IEpisodeTaskManager>()->IsSceneCompleted("airport");
}

// Each flow has a set-up that reaches the starting state and steps that do the building. "OneTask"
// builds a single task and "Completion" only the last one of the airport. "AWholeSceneAtOnce"
// first collects nine stars at level 2 and gets 16 seconds where the others that finish a scene
// get 10, as it builds from the first task on. "TheLastScene" has no scene after it.
static const RewardFlow buildingFlows[] = {
    {.name = "OneTask",
     .setUp = "from 2",
     .steps = "wait 2; push Story; wait 1.5; tap Task1; wait 4",
     .isCollected = HasBuiltTheRunway},
    {.name = "Completion",
     .setUp = "from 9",
     .steps = "wait 2; push Story; wait 1.5; tap BuildAll; wait 10; push Foot/Next; wait 2",
     .isCollected = HasFinishedTheAirport},
    {.name = "AWholeSceneAtOnce",
     .setUp = "from 2; wait 2; reward star=9; wait 1; push Reward/Collect; wait 2",
     .steps = "wait 2; push Story; wait 1.5; tap BuildAll; wait 16; push Foot/Next; wait 2",
     .isCollected = HasFinishedTheAirport},
    {.name = "TheLastScene",
     .setUp = "from 81",
     .steps = "wait 2; push Story; wait 1.5; tap BuildAll; wait 10; push Foot/Next; wait 2",
     .isCollected = HasFinishedNewYork},
};
INSTANTIATE_TEST_SUITE_P(Scene, PaidOnce, testing::ValuesIn(buildingFlows), PaidOnce::NameOf);

}  // namespace Zelk
