/*
 * Introduces teams in two parts: first the social button on the HUD, then the team list in the
 * window behind it. The first part holds back map and HUD; its scope ends before the window is
 * opened, so the second part runs without that hold. The window is opened by the step, whichever
 * way the pointing ended.
 */
#include "hud/social/ISocialManager.h"
#include "hud/tutorial/TutorialElementsHighlighter.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "tutorial/TutorialStep.h"
#include "ui/modals/IModalsManager.h"

namespace Zelk {

static bool HasTeam(const TutorialSetup& setup) { return setup.Context.Resolve<ISocialManager>()->CurrentTeam(); }
static bool AreTeamsNew(const TutorialSetup& setup) { return setup.IsOnMap() && setup.IsPreviousWon(); }
static bool MayShowTeams(const TutorialSetup& setup) {
    return AreTeamsNew(setup) && setup.IsOnline() && !HasTeam(setup);
}
static bool AreTeamsKnown(const TutorialSetup& setup) {
    // Being offline skips the lesson instead of delaying it: with the previous level won, no team
    // and no connection, it may not be shown and counts as known.
    return setup.IsWon() || HasTeam(setup) || (AreTeamsNew(setup) && !setup.IsOnline()) ||
           setup.IsPlayingAfter(setup.PreviousLevelUid);
}
TUTORIAL_SETUP("SocialHudButtonIntroSetup", MayShowTeams, AreTeamsKnown);

static base::Async<> SocialHudButtonIntro(TutorialStep& step) {
    const auto modals = step.Context.Resolve<IModalsManager>();
    {
        const base::Hold alone = step.HoldBack(TutorialHold::Map | TutorialHold::Hud);
        co_await step.HomeAtRest();
        modals->HideAllModals();
        const auto isOpen = [modals] { return modals->IsShowingModal(ModalsType::Social); };
        const auto hand = step.PointAt({.element = "hud_social", .text = "TUTORIAL_TEAM", .until = isOpen});
        co_await hand;
        // If the window came up during the pointing, it is closed here and opened again below, so
        // both ways go on alike.
        modals->HideAllModals();
    }
    step.Context.Resolve<ISocialManager>()->ShowSocialModal();
    // Marked at the request, before it is certain that the window appears.
    step.Context.Resolve<IPlayerManager>()->Player()->MarkAsVisited(ModalsType::Social);
    const bool isOpen = co_await step.Opened(ModalsType::Social);
    if (!isOpen) co_return;
    co_await base::Seconds(0.5);
    step.Overlay().Clear();
    const auto isClosed = [modals] { return !modals->IsShowingModal(ModalsType::Social); };
    // The list stands out until the step ends, which is when the words are done or the window is
    // closed.
    const base::Hold teams = TutorialElementsHighlighter::Highlight("team_list");
    const auto words = step.Say("TUTORIAL_TEAM_JOIN", isClosed);
    co_await words;
}
TUTORIAL_STEP("SocialHudButtonIntro", SocialHudButtonIntro);

}  // namespace Zelk
