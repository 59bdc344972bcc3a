/*
 * Leads the player from the HUD to the basket offer. The setup lets the lesson begin on the map
 * with the level won, a connection and some active promotion, whichever that is. The step itself
 * then looks for a basket, so it can begin and still end with a warning and nothing shown.
 * Otherwise it points at the icon, closes the windows and runs the promotion's HUD actions itself.
 */
#include "core/log/BDebug.h"
#include "hud/tutorial/TutorialElementsHighlighter.h"
#include "store/promotions/PromotionManager.h"
#include "tutorial/TutorialStep.h"
#include "ui/modals/IModalsManager.h"

namespace Zelk {

static bool MayShowBasket(const TutorialSetup& setup) {
    const auto promotions = setup.Context.Resolve<PromotionManager>();
    return setup.IsOnMap() && setup.IsWon() && setup.IsOnline() && !promotions->ActivePromotions().empty();
}
static bool IsBasketKnown(const TutorialSetup& setup) {
    return setup.IsNextWon() || setup.IsPlayingAfter(setup.LevelUid);
}
TUTORIAL_SETUP("BasketIntroSetup", MayShowBasket, IsBasketKnown);

static base::Async<> BasketIntro(TutorialStep& step) {
    const auto modals = step.Context.Resolve<IModalsManager>();
    const auto promotions = step.Context.Resolve<PromotionManager>();
    base::Hold alone = step.HoldBack(TutorialHold::Map | TutorialHold::Hud);
    co_await step.HomeAtRest();

    auto basket = promotions->FindActive("promo_baskets_nonpayer");
    // With both baskets active, the nonpayer one is taken.
    if (!basket) basket = promotions->FindActive("promo_baskets_payer");
    if (!basket) {
        co_return BDebug::LogWarning(LogCat::Tutorial, "No basket active promotion, not supported by basket tutorial");
    }
    // Beside all the other offers it may have no place yet.
    const std::string icon = "hud_promo_basket";
    const base::Hold hasPlace = TutorialElementsHighlighter::Highlight(icon);
    promotions->Refresh();
    // The basket window may also come up while the hand still points, and that ends the pointing
    // too.
    const auto isOpen = [modals] { return modals->IsShowingModal(ModalsType::Basket, true); };
    const auto hand = step.PointAt({.element = icon, .text = "TUTORIAL_BASKET", .until = isOpen});
    co_await hand;
    modals->HideAllModals();
    // Let go by hand, ahead of the end of the step, so that the promotion's actions run without
    // the hold on map and HUD.
    alone.LetGo();
    promotions->InvokeHudActions(basket);
}
TUTORIAL_STEP("BasketIntro", BasketIntro);

}  // namespace Zelk
