/*
 * Gives the carousel's cards their common behaviour: set-up, expiry, the click and the purchase.
 * Setup stores the banner and the visit, which the later steps read, and then lets the subclass
 * fill in its part through OnSetup. A click is logged for the promotion, if there is one, and goes
 * to ActionButtonHandler, which by default runs the promotion's banner actions. Both those actions
 * and purchases go through the visit's detour, so the window makes room for them.
 */
#include "store/promotions/banners/BannerView.h"

#include "core/analytics/events/InteractionEvents.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/frame/HudDoors.h"
#include "level/LevelMessages.h"
#include "store/promotions/PromotionManager.h"
#include "store/promotions/views/PromotionView.h"
#include "store/purchases/IapPurchaseProcessor.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(BannerView, BASE(engine::Component), FIELD(_sortOrder), FIELD(_specifiedPlacements), FIELD(_actionButtons),
         FIELD(_timer), FIELD(_saleRibbon), FIELD(_saleRibbonText));

// Analytics adds "_shown" or "_clicked" to this, and the promotion's banner actions receive it as
// their placement, so a changed name reaches all three.
std::string BannerVisit::AnalyticsName() const {
    if (placement == BannerPlacement::OutOfMoves) return "out_of_moves";
    return placement == BannerPlacement::OutOfLives ? "out_of_lives" : "none";
}

bool BannerView::BelongsTo(BannerPlacement placement) const {
    return _specifiedPlacements.empty() || std::ranges::count(_specifiedPlacements, placement) > 0;
}

// Call it once for an instance, since it adds a click handler to the buttons each time. OnSetup
// must stay last, as the subclasses read _visit there.
void BannerView::Setup(const Banner& banner, const BannerVisit& visit) {
    _banner = banner;
    _visit = visit;
    for (const auto& button : _actionButtons) {
        button->Clicked.Add(this, [this] {
            // A card without a promotion has no uid to log here, so the built-in ones log a name
            // of their own in their handlers.
            if (_banner.Promotion) LogBannerClickedAnalytics(_banner.Promotion->Uid());
            ActionButtonHandler();
        });
    }
    if (banner.Promotion) _deadline = {banner.Promotion->GetExpirationTime()};
    if (_timer && banner.Promotion) _timer->Setup(*banner.Promotion);
    if (_saleRibbon) {
        // The ribbon's parent is switched, so whatever else hangs under it goes with the text.
        _saleRibbon->Owner().Parent()->SetActive(!_saleRibbonText.empty());
        if (!_saleRibbonText.empty()) _saleRibbon->SetTextId(_saleRibbonText);
    }
    OnSetup();
}

void BannerView::OnUpdate() {
    if (_deadline.HasPassed()) Owner().SetActive(false);
}

void BannerView::ActionButtonHandler() {
    if (!_banner.Promotion) return;
    const auto promotions = _visit.services->Resolve<PromotionManager>();
    // The closure holds the manager, the promotion and the placement by value and needs nothing of
    // the card.
    _visit.detour([promotions, promotion = _banner.Promotion, placement = _visit.AnalyticsName()] {
        return promotions->InvokeBannerActions(promotion, placement);
    });
}

void BannerView::LogBannerClickedAnalytics(const std::string& item) const {
    LogInteraction("carousel", _visit.AnalyticsName() + "_clicked", item);
}

// The tools that it brings appear in the bar of the level that waits behind the window.
static base::Async<> BuyFromBanner(IContext& context, std::string productUid, IapPurchaseParams params) {
    // Product and dispatcher are fetched before the wait, so the context is not touched once the
    // purchase has finished.
    const auto product = context.Resolve<IapManager>()->GetIapConfig(productUid);
    const auto messages = context.Resolve<MessageDispatcher>();
    auto purchase = context.Resolve<IapPurchaseProcessor>()->Purchase(productUid, params);
    const bool isBought = co_await purchase;
    if (!isBought) co_return BDebug::LogWarning(LogCat::Iap, "{} purchase failed", productUid);
    if (!product || !messages) co_return;
    // One event goes out for each kind of tool, whatever its count: three shovels in the pack
    // still give one event for "shovel".
    for (const auto& [uid, count] : GoodsOf(*product)) {
        const bool isTool = uid == "shovel" || uid == "vertical" || uid == "horizontal";
        if (isTool) messages->TriggerEvent(BoosterBoughtEvent{uid});
    }
}

void BannerView::DoBannerPurchase(const std::string& storeItemUid, IapPurchaseParams params) const {
    const auto store = _visit.services->Resolve<IStoreOpener>();
    store->AppendToPurchasePath("carousel");
    if (_banner.Promotion) store->AppendToPurchasePath(_banner.Promotion->Uid());
    params.PurchaseSource = "promotion_banner";
    params.ShowMode = ShowMode::Immediate;
    // A condition brought by the caller wins, as with the basket and the trail; otherwise the
    // offer holds while the promotion runs. The source and the show mode above are set whatever
    // the caller passed.
    if (_banner.Promotion && !params.IsOffered) {
        params.IsOffered = _visit.services->Resolve<PromotionManager>()->WhileItRuns(_banner.Promotion->Uid());
    }
    _visit.detour(
        [services = _visit.services, storeItemUid, params] { return BuyFromBanner(*services, storeItemUid, params); });
}

}  // namespace Zelk
