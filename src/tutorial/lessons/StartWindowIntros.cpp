#include "player/IPlayerManager.h"
#include "player/Inventory.h"
#include "store/butler/ButlerGiftManager.h"
#include "tutorial/TutorialStep.h"
#include "ui/modals/IModalsManager.h"

// Bubbles in the window before a level, when its boosters and its goals first matter.
namespace Zelk {

static bool IsStartWindowOpen(const TutorialSetup& setup) {
    return setup.Context.Resolve<IModalsManager>()->IsShowingModal(ModalsType::LevelStart);
}
static bool MayExplainStart(const TutorialSetup& setup) {
    return setup.IsOnMap() && setup.IsPreviousWon() && IsStartWindowOpen(setup);
}
// Some ways lead into a level past its window, and the lessons there must not wait.
static bool HasStarted(const TutorialSetup& setup) { return setup.IsWon() || setup.IsInLevel(ScreenType::Levels); }
TUTORIAL_SETUP("BoostersIntroSetup", MayExplainStart, HasStarted);
TUTORIAL_SETUP("ButlersGiftIntroSetup", MayExplainStart, HasStarted);

static base::Async<> PointInStartWindow(TutorialStep& step, const char* element, const char* text) {
    return step.PointAt({.element = element, .text = text, .hasHand = false, .until = [setup = &step.Setup] {
                             return !IsStartWindowOpen(*setup);
                         }});
}

// Nobody has any yet when he first hears of them.
static base::Async<> BoostersIntro(TutorialStep& step) {
    Inventory& things = step.Context.Resolve<IPlayerManager>()->PlayerInventory();
    const std::string first = "linecrush";
    if (!things.HasBooster(first)) things.AddBooster(first, 1);
    co_await PointInStartWindow(step, "hud_boosters", "TUTORIAL_START_BOOSTERS");
}
TUTORIAL_STEP("BoostersIntro", BoostersIntro);

static base::Async<> ButlersGiftIntro(TutorialStep& step) {
    co_await PointInStartWindow(step, "start_level_modal_goals", "TUTORIAL_START_GOALS");
    const auto modals = step.Context.Resolve<IModalsManager>();
    if (modals->IsShowingModal(ModalsType::ButlerGiftInfoModal, true)) co_return;
    step.Context.Resolve<ButlerGiftManager>()->ShowInfoModal(ShowMode::Immediate);
}
TUTORIAL_STEP("ButlersGiftIntro", ButlersGiftIntro);

}  // namespace Zelk
