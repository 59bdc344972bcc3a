/*
 * Takes the player through the first building task: story button, construction view, task, and
 * then on to the next level. The step presses the buttons itself, by events and direct calls, once
 * the pointing has ended. Between these stages it waits frame by frame, and the player or the game
 * may leave home or close the view meanwhile. So the construction is looked up anew after waits,
 * and a lesson that finds the view closed before the task is chosen ends early.
 */
#include "base/Clock.h"
#include "base/Patience.h"
#include "core/analytics/events/VantorFunnelEvent.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/flow/FlowController.h"
#include "hud/flow/FlowMessages.h"
#include "hud/tutorial/TutorialElementsHighlighter.h"
#include "meta/episodes/screen/EpisodeScreenController.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "tutorial/TutorialStep.h"
#include "ui/modals/IModalsManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// Asks about the default scene, whichever scene is current. No progress entries there means that
// nothing is built.
static bool HasBuiltNothing(const TutorialSetup& setup) {
    const auto tasks = setup.Context.Resolve<IEpisodeTaskManager>();
    return tasks->GetProgressOf(IEpisodicScenesManager::DefaultEpisodicScene).empty();
}
static bool MayShowMetagame(const TutorialSetup& setup) {
    return setup.IsOnMap() && setup.IsPreviousWon() && HasBuiltNothing(setup);
}
// Playing on past the previous level settles it at once. Otherwise a win alone is not enough: with
// the level won, nothing built and the location incomplete this is false, and it turns true with
// the first thing built or the location completed.
static bool IsMetagameKnown(const TutorialSetup& setup) {
    if (setup.IsPlayingAfter(setup.PreviousLevelUid)) return true;
    if (!setup.IsWon()) return false;
    return !HasBuiltNothing(setup) || setup.Context.Resolve<IPlayerManager>()->CurrentLocation()->IsCompleted();
}
TUTORIAL_SETUP("MetagameIntroSetup", MayShowMetagame, IsMetagameKnown);

// Null once home is left.
static EpisodeConstruction* ConstructionOf(const TutorialStep& step) {
    ScreensController* screen = step.Context.Resolve<IScreensManager>()->ShownController();
    // The cast gives null for any other screen. Callers ask again after a wait instead of keeping
    // the pointer, since the screen can change in between.
    const auto* home = dynamic_cast<EpisodeScreenController*>(screen);
    return home ? home->Construction() : nullptr;
}

// Whether the construction view is open, once all its buttons have come and nothing is being built.
static base::Async<bool> CanBuild(TutorialStep& step) {
    // Bounds the wait: when patience runs out before the view is at rest, the result is false, the
    // same as for a closed view or a home that was left.
    base::Patience patience("the construction view at rest", 20, base::Clock::Time);
    const EpisodeConstruction* construction = ConstructionOf(step);
    while (construction && !construction->CanHideConstruction() && patience.Lasts()) {
        co_await base::NextFrame();
        construction = ConstructionOf(step);
    }
    co_return construction && construction->IsOpen() && construction->CanHideConstruction();
}

static base::Async<> ShowStoryButton(TutorialStep& step) {
    // For both steps of the funnel, false is reported when the pointing begins and true when the
    // player has got through it.
    VantorFunnelEvent::MetaGameIntroTutorial(1, false);
    const auto hand = step.PointAt({.element = "hud_story", .text = "TUTORIAL_STORY", .alsoLifted = {"stars_balance"}});
    co_await hand;
    VantorFunnelEvent::MetaGameIntroTutorial(1, true);
    // The view is opened by this event, for the scene that is current after the pointing.
    const std::string scene = step.Context.Resolve<IEpisodicScenesManager>()->CurrentScene();
    step.Context.Resolve<MessageDispatcher>()->TriggerEvent(BuildEpisodicSceneEvent{.SceneUid = scene});
}

// False if the player has closed the view instead.
static base::Async<bool> ShowFirstTask(TutorialStep& step) {
    // Having left home counts as closed too, so the hand does not go on pointing at a view that is
    // gone.
    const auto isClosed = [&step] {
        const EpisodeConstruction* construction = ConstructionOf(step);
        return !construction || !construction->IsOpen();
    };
    step.Overlay().Lock(true);
    const bool canBuild = co_await CanBuild(step);
    if (!canBuild) co_return false;
    VantorFunnelEvent::MetaGameIntroTutorial(2, false);
    const std::string task = "metagame_task";
    const auto hand =
        step.PointAt({.element = task, .text = "TUTORIAL_BUILD", .alsoLifted = {"stars_balance"}, .until = isClosed});
    co_await hand;
    // The pointing ends either with the task chosen or with the view closed, and the hand does not
    // tell which. Asking again separates the two, and the button is looked up only while the view
    // is open.
    const auto* found = isClosed() ? nullptr : TutorialElementsHighlighter::GetElementOfType(task);
    if (!found) co_return false;
    VantorFunnelEvent::MetaGameIntroTutorial(2, true);
    found->GetComponent<BuildButton>()->OnPointerClick({});
    co_return true;
}

// The first star: the story button, the first thing to build, and on to the next level.
static base::Async<> MetagameIntro(TutorialStep& step) {
    base::Hold alone = step.HoldBack(TutorialHold::Map);
    co_await step.HomeAtRest();
    step.Context.Resolve<IModalsManager>()->HideAllModals();
    co_await ShowStoryButton(step);
    const bool builds = co_await ShowFirstTask(step);
    if (!builds) co_return;
    step.Overlay().Lock(true);
    // Asked for while the task is still being built. By the time it is done the view may have
    // closed on its own; then the check below gives false and there is nothing left to hide.
    if (EpisodeConstruction* construction = ConstructionOf(step)) construction->HideAfterThisTask();
    const bool isStillOpen = co_await CanBuild(step);
    if (isStillOpen) ConstructionOf(step)->Hide();
    step.Overlay().Lock(false);
    // The map is let go before the wait for the dialogue, not after it.
    alone.LetGo();
    const auto flow = step.Context.Resolve<FlowController>();
    while (flow->IsSomebodySpeaking()) co_await base::NextFrame();  // the two at the roadside have something to say
    const EpisodeConstruction* construction = ConstructionOf(step);
    // Any window showing, home left or the construction open again means that the player is
    // already busy elsewhere, and the next level must not be pushed in between.
    const bool hasGoneOn = step.Context.Resolve<IModalsManager>()->IsShowingAModal(true) || !construction ||
                           construction->IsOpen();  // by himself
    // With the main progression completed there is no next level to ask for.
    if (!hasGoneOn && !step.Context.Resolve<ILocationManager>()->MainProgression()->IsCompleted())
        step.Context.Resolve<MessageDispatcher>()->TriggerEvent(LevelFlowRequestedEvent{});
}
TUTORIAL_STEP("MetagameIntro", MetagameIntro);

}  // namespace Zelk
