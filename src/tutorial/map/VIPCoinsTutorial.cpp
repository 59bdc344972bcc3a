/*
 * Points at the VIP offer while its window is open on the map. The lesson depends on that window
 * throughout: it starts with it, ends its pointing when it closes, and then leaves the mark that
 * keeps it from starting again.
 */
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "store/promotions/PromotionManager.h"
#include "tutorial/TutorialStep.h"
#include "ui/modals/IModalsManager.h"

namespace Zelk {

static bool IsVipIntroOpen(IContext& context) {
    // The window type alone does not tell which promotion it shows, so the name is compared too.
    return context.Resolve<IModalsManager>()->IsShowingModal(ModalsType::GenericPromo) &&
           context.Resolve<PromotionManager>()->CurrentlyShownPromotion == "vip_intro";
}
static bool MayPointAtVip(const TutorialSetup& setup) {
    return setup.IsOnMap() && setup.IsOnline() && IsVipIntroOpen(setup.Context);
}
static bool IsVipKnown(const TutorialSetup& setup) {
    return setup.Context.Resolve<IPlayerManager>()->Player()->IsVisited("VIP_Intro");
}
TUTORIAL_SETUP("VIPCoinsTutorialSetup", MayPointAtVip, IsVipKnown);

// The offer can be closed as always, so nothing is dimmed.
static base::Async<> VIPCoinsTutorial(TutorialStep& step) {
    const base::Hold alone = step.HoldBack(TutorialHold::Map);
    const auto isClosed = [&step] { return !IsVipIntroOpen(step.Context); };
    const auto hand = step.PointAt(
        {.element = "vip_intro", .isDimmed = false, .delay = 1, .until = isClosed, .letsTouchesThrough = true});
    co_await hand;
    // Marked after the pointing, so a lesson that is broken off before can come again with the
    // next showing of the offer.
    step.Context.Resolve<IPlayerManager>()->Player()->MarkAsVisited("VIP_Intro");
}
TUTORIAL_STEP("VIPCoinsTutorial", VIPCoinsTutorial);
JUST_IN_TIME_TUTORIAL("VIPCoinsTutorial", "VIPCoinsTutorialSetup", 40);

}  // namespace Zelk
