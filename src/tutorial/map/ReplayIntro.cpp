/*
 * Points at the button that leads on from the success window of a replayed level. One check of
 * screen, window and replay flag serves three times: to start the lesson, to confirm it after the
 * celebration and to end the pointing.
 */
#include "engine/scene/Scene.h"
#include "level/modals/LevelSuccessViewPresenter.h"
#include "tutorial/TutorialStep.h"
#include "ui/modals/IModalsManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// The window after a level of the road that had been won before.
static bool IsReplayWon(IContext& context) {
    const auto screens = context.Resolve<IScreensManager>();
    // During a transition the target is already the level screen although it has not fully
    // arrived, so that is ruled out as well.
    if (screens->TargetScreen() != ScreenType::LevelScreen || screens->IsTransitionInProgress()) return false;
    if (!context.Resolve<IModalsManager>()->IsShowingModal(ModalsType::LevelSuccessNoLB)) return false;
    const auto* success = engine::Scene::Current().FindComponent<LevelSuccessViewPresenter>();
    return success && success->WasReplayRequested;
}
static bool MayExplainReplay(const TutorialSetup& setup) { return IsReplayWon(setup.Context); }
// Nothing in the player's progress makes this lesson superfluous.
static bool IsReplayKnown(const TutorialSetup&) { return false; }
TUTORIAL_SETUP("ReplayIntroSetup", MayExplainReplay, IsReplayKnown);

static base::Async<> ReplayIntro(TutorialStep& step) {
    constexpr float celebration = 4.5f;
    co_await base::Seconds(celebration);
    // The window may have been closed during those 4.5 seconds, and there would be nothing to
    // point at.
    if (!IsReplayWon(step.Context)) co_return;
    const auto isOver = [&step] { return !IsReplayWon(step.Context); };
    // The wait above replaces the pointer's own delay. Touches reach the button itself, so the
    // step presses nothing and is over when the window goes.
    const auto hand = step.PointAt({.element = "level_success_go",
                                    .text = "TUTORIAL_REPLAY",
                                    .delay = 0,
                                    .until = isOver,
                                    .letsTouchesThrough = true});
    co_await hand;
}
TUTORIAL_STEP("ReplayIntro", ReplayIntro);
JUST_IN_TIME_TUTORIAL("ReplayIntro", "ReplayIntroSetup", 60);

}  // namespace Zelk
