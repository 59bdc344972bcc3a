#include "core/messages/MessageDispatcher.h"
#include "hud/flow/FlowMessages.h"
#include "tutorial/TutorialStep.h"
#include "ui/modals/IModalsManager.h"

namespace Zelk {

// A new player begins in the first level. Who has left it unfinished sees at home how to come back to it.
static bool IsFirstLevelAhead(const TutorialSetup& setup) { return setup.IsOnMap(); }
static bool IsFirstLevelWon(const TutorialSetup& setup) { return setup.StageOf("level1") > 0; }
TUTORIAL_SETUP("PlayFirstLevelSetup", IsFirstLevelAhead, IsFirstLevelWon);

static base::Async<> PlayFirstLevel(TutorialStep& step) {
    const auto modals = step.Context.Resolve<IModalsManager>();
    {
        const base::Hold alone = step.HoldBack(TutorialHold::Map);
        co_await step.HomeAtRest();
        modals->HideAllModals();
        const auto isElsewhere = [modals] { return modals->IsShowingAModal(true); };
        const auto hand = step.PointAt({.element = "hud_level_button", .text = "TUTORIAL_PLAY", .until = isElsewhere});
        co_await hand;
    }
    if (!modals->IsShowingAModal(true)) {
        step.Context.Resolve<MessageDispatcher>()->TriggerEvent(LevelFlowRequestedEvent{.FromLevelButton = true});
    }
}
TUTORIAL_STEP("PlayFirstLevel", PlayFirstLevel);
JUST_IN_TIME_TUTORIAL("PlayFirstLevel", "PlayFirstLevelSetup", 10);

}  // namespace Zelk
