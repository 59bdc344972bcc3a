#include "meta/passport/PassportManager.h"
#include "tutorial/TutorialStep.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalsTags.h"

namespace Zelk {

// Names are kept by the server, so without a connection it is left out.
static bool IsPassportNew(const TutorialSetup& setup) { return setup.IsOnMap() && setup.IsPreviousWon(); }
static bool MayAskForName(const TutorialSetup& setup) { return IsPassportNew(setup) && setup.IsOnline(); }
static bool MustNotAskForName(const TutorialSetup& setup) {
    return setup.IsWon() || (IsPassportNew(setup) && !setup.IsOnline()) || setup.IsPlayingAfter(setup.PreviousLevelUid);
}
TUTORIAL_SETUP("GetUsernameSetup", MayAskForName, MustNotAskForName);

// The passport is new: first its owner's name, then a look at it.
static base::Async<> GetUsername(TutorialStep& step) {
    const auto modals = step.Context.Resolve<IModalsBuilder>();
    {
        const base::Hold alone = step.HoldBack(TutorialHold::Map);
        co_await step.HomeAtRest();
        step.Context.Resolve<IModalsManager>()->HideAllModals();
        const auto hand = step.PointAt({.element = "hud_profile", .text = "TUTORIAL_NAME", .handOffset = {0, -30}});
        co_await hand;
        const auto naming =
            modals->Open<ModalsController>({}, {.tag = ModalsTags::Tutorial, .type = ModalsType::ChangeName});
        co_await naming;
    }
    step.Context.Resolve<PassportManager>()->ShowPassportModal(PassportTab::Info, ModalsTags::Passport);
}
TUTORIAL_STEP("GetUsername", GetUsername);

}  // namespace Zelk
