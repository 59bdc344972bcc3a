/*
 * Explains at home, in one bubble, that the next city can be seen but is not open yet. The
 * just-in-time entry offers it while a preview is on, and the "Preview" mark on the player keeps
 * it from coming again.
 */
#include "logic/locks/ILockManager.h"
#include "meta/locations/LocationManager.h"
#include "player/IEpisodes.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "tutorial/TutorialStep.h"

namespace Zelk {

// The globe shows the next city before it is open. Back home, the guide says what is still to be done.
static bool IsPreviewMode(IContext& context) {
    const std::string here = context.Resolve<IPlayerManager>()->CurrentLocationUid();
    // Either sign will do: a location is being previewed, or the current one is itself locked.
    return !context.Resolve<LocationManager>()->PreviewedLocation.empty() ||
           context.Resolve<ILockManager>()->IsLocked(here, LockItemType::Location);
}
static bool MayExplainPreview(const TutorialSetup& setup) {
    // In replay mode the player is still looking at the other city, so the lesson waits for his
    // return.
    const bool isStillThere = setup.Context.Resolve<IEpisodicScenesManager>()->ScreenMode == EpisodeScreenMode::Replay;
    return !isStillThere && setup.IsOnMap() && IsPreviewMode(setup.Context);
}
static bool IsPreviewKnown(const TutorialSetup& setup) {
    return setup.Context.Resolve<IPlayerManager>()->Player()->IsVisited("Preview");
}
TUTORIAL_SETUP("PreviewIntroSetup", MayExplainPreview, IsPreviewKnown);

static base::Async<> PreviewIntro(TutorialStep& step) {
    const base::Hold alone = step.HoldBack(TutorialHold::Map);
    // Marked before the first wait, so a lesson that is broken off while home comes to rest still
    // counts as told.
    step.Context.Resolve<IPlayerManager>()->Player()->MarkAsVisited("Preview");
    co_await step.HomeAtRest();
    co_await step.Say("TUTORIAL_PREVIEW");
}
TUTORIAL_STEP("PreviewIntro_JIT", PreviewIntro);
JUST_IN_TIME_TUTORIAL("PreviewIntro_JIT", "PreviewIntroSetup", 30);

}  // namespace Zelk
