// The windows and the cards in the store by which a promotion sells something.
#include "core/analytics/Analytics.h"
#include "core/analytics/events/EngagementEvents.h"
#include "core/device/Connectivity.h"
#include "hud/frame/HudDoors.h"
#include "hud/shop/StoreTiles.h"
#include "store/promotions/PromotionManager.h"
#include "store/promotions/views/IAPInfo.h"
#include "store/promotions/views/PromotionView.h"
#include "store/purchases/IapPurchaseProcessor.h"
#include "store/shop/StoreGrid.h"
#include "ui/modals/ModalsTags.h"

namespace Zelk {

// What is bought meanwhile, perhaps by an earlier payment that arrives late, is no longer on offer. A link may show one
// that does not run at all.
class OfferView : public PromotionView {
protected:
    // Remembers whether the promotion ran when the window opened. HasEnded depends on it, so a
    // subclass with its own OnSetup has to call this one.
    bool OnSetup() override {
        _isRunning = _promotions->IsActive(_promotion->Uid());
        return true;
    }
    // PromotionView::OnUpdate asks this on each update. If the promotion ran at the start and is
    // then bought, IsActive turns false and the window closes, even with time left. If a link
    // opened one that was not running, _isRunning is false and the deadline alone decides; without
    // that flag such a window would close at once.
    bool HasEnded() const override {
        return PromotionView::HasEnded() || (_isRunning && !_promotions->IsActive(_promotion->Uid()));
    }

    bool _isRunning = false;
};

// Sells the product of the IAPInfo beside it, by each of its buttons: "buy one, get one" has several.
class PackPromotionView : public OfferView {
public:
    DESCRIBED;

protected:
    // Without a product there is nothing to sell, so the result is false, which
    // PromotionView::Setup passes on as "cannot be shown".
    bool OnSetup() override {
        OfferView::OnSetup();
        _product = GetComponent<IAPInfo>()->Setup(*_services);
        for (const auto& button : _buttons) button->Clicked.Add(this, &PackPromotionView::BuyButtonHandler);
        return _product != nullptr;
    }

private:
    void BuyButtonHandler() {
        // Logged before CloseButtonHandler, which sets the flag that LogTapEvent reports.
        LogTapEvent();
        if (!_product) return base::LogError("Special pack product is missing");
        CloseButtonHandler();
        // Buy is static and takes the product and the uid by value, because the window has been
        // closed by now and the purchase goes on without it. The context is passed by reference
        // and must outlive the purchase.
        Buy(*_services, _product, _promotion->Uid(), _isRunning);
    }

    // The offer comes back after a purchase that has failed, unless the player was told that he is offline or that his
    // goods will follow.
    static base::Async<> Buy(IContext& context, std::shared_ptr<const IAPStoreMarketItemConfig> product,
                             std::string promotionUid, bool isRunning) {
        const auto promotions = context.Resolve<PromotionManager>();
        // Read before the purchase is awaited, so it tells how things stood at the tap. A
        // connection lost during the purchase does not change it.
        const bool isOnline = Connectivity::Reachable;
        IapPurchaseParams params{.PurchaseSource = "special_pack", .ShowMode = ShowMode::Delayed};
        // Holds the product by shared pointer, so that its uid and badge text are still there
        // whenever the purchase completes.
        params.PurchaseCompletedCallback = [product] {
            Analytics::LogEvent(SaleEngagementEvent(product->Uid, product->SaleBadgeText));
        };
        // Ties the purchase to the promotion still running. One that a link opened while it was
        // not running gets no such condition, since it could not meet it.
        if (isRunning) params.IsOffered = promotions->WhileItRuns(promotionUid);
        const auto store = context.Resolve<IapManager>();
        auto purchase = context.Resolve<IapPurchaseProcessor>()->Purchase(product->Uid, params);
        const bool isBought = co_await purchase;
        // A purchase that fails while online, with nothing on its way, brings the window back; one
        // begun offline does not. Without an IapManager it stays closed too, because nobody can
        // tell whether the goods will follow.
        if (!isBought && isOnline && store && !store->IsOnItsWay(product->Uid))
            promotions->ShowPromotionModal(promotionUid);
    }

    std::vector<base::Ref<engine::Button>> _buttons;
    std::shared_ptr<const IAPStoreMarketItemConfig> _product;
};
// OfferView, which stands between the two, has no DESCRIBED, so the base named here is
// PromotionView.
DESCRIBE(PackPromotionView, BASE(PromotionView), FIELD(_buttons));

// Sells nothing itself: it leads to a tile of the store.
class DiscountSalePromotionView : public OfferView {
public:
    DESCRIBED;

protected:
    // The tap does not mark the promotion as interacted, unlike that of VIPIntroPromotionView: it
    // merely leads to the tile, and the offer goes on until it ends or is bought.
    bool OnSetup() override {
        OfferView::OnSetup();
        _button->Clicked.Add(this, [this] {
            LogTapEvent();
            VisitStore(*_services, {.itemUid = _storeUidToFocus, .focusInstantly = true});
            CloseButtonHandler();
        });
        return true;
    }

private:
    std::string _storeUidToFocus;
    base::Ref<engine::Button> _button;
};
DESCRIBE(DiscountSalePromotionView, BASE(PromotionView), FIELD(_storeUidToFocus), FIELD(_button));

class VIPIntroPromotionView : public PromotionView {
public:
    DESCRIBED;

protected:
    // Derives from PromotionView directly, so the deadline alone ends it. A tap marks it as
    // interacted before the window closes, whether or not the player then buys something.
    bool OnSetup() override {
        _goButton->Clicked.Add(this, [this] {
            LogTapEvent();
            VisitStore(*_services,
                       {.purchasePath = "VipProducts_offer", .category = "vip", .tag = ModalsTags::Promotion});
            MarkAsInteracted();
            CloseButtonHandler();
        });
        return true;
    }

private:
    base::Ref<engine::Button> _goButton;
};
DESCRIBE(VIPIntroPromotionView, BASE(PromotionView), FIELD(_goButton));

// A promotion's page in the store's carousel, for the product of the IAPInfo beside it.
class IapPromotionView : public engine::Component, public IStoreTile {
public:
    DESCRIBED;
    int SortOrder() const { return _sortOrder; }

    // The visit brings the services, the promotion's uid and the function that buys; the other
    // methods rely on it, so this must run before them. If the promotion is no longer active,
    // _product is null and a tap on the button does nothing.
    void ShowInStore(const StoreTileVisit& visit) override {
        _visit = visit;
        const auto promotion = visit.services->Resolve<PromotionManager>()->FindActive(visit.uid);
        _product = promotion ? GetComponent<IAPInfo>()->Setup(*visit.services) : nullptr;
        _deadline = {promotion ? promotion->GetExpirationTime() : 0};
        if (promotion && _timer) _timer->Setup(*promotion);
        _button->Clicked.Add(this, &IapPromotionView::BuyButtonHandler);
    }

protected:
    // The page goes as soon as the deadline has passed or the promotion is no longer active, for
    // example because it was bought. It is hidden before the grid refreshes, so that the grid lays
    // out its tiles without it.
    void OnUpdate() override {
        if (!_deadline.HasPassed() && _visit.services->Resolve<PromotionManager>()->IsActive(_visit.uid)) return;
        Owner().SetActive(false);
        if (auto* list = GetComponentInParent<StoreGrid>()) list->Refresh();  // without a hole
    }

private:
    void BuyButtonHandler() {
        if (!_product) return;
        // Checked by the purchase itself and not just here, because the promotion may end between
        // the tap and the payment.
        const auto isOffered = _visit.services->Resolve<PromotionManager>()->WhileItRuns(_visit.uid);
        // The store gets a function that starts the purchase, not one already started, so it
        // decides when to begin. The captures are copies and leave out `this`, so the function
        // does not need the page to exist any more.
        _visit.buy([services = _visit.services, uid = _product->Uid, isOffered] {
            return Purchase(*services, uid, isOffered);
        });
    }
    static base::Async<> Purchase(IContext& context, std::string productUid, std::function<bool()> isOffered) {
        // The uid and the condition are taken by value and, like these params, live in the
        // coroutine until the purchase is over.
        const IapPurchaseParams params{.PurchaseSource = "store", .IsOffered = isOffered, .SkipClaim = true};
        auto purchase = context.Resolve<IapPurchaseProcessor>()->Purchase(productUid, params);
        co_await purchase;
    }

    // Read from the prefab by PromotionCards, before a page has been made from it. Lower numbers
    // come first.
    int _sortOrder = 0;
    base::Ref<engine::Button> _button;
    base::Ref<TimerPromotionView> _timer;
    StoreTileVisit _visit;
    std::shared_ptr<const IAPStoreMarketItemConfig> _product;
    PromotionDeadline _deadline;
};
DESCRIBE(IapPromotionView, BASE(engine::Component), FIELD(_sortOrder), FIELD(_button), FIELD(_timer));

static StoreRows PromotionCards(IContext& context) {
    auto promotions = context.Resolve<PromotionManager>()->GetActivePromotionsWithIap();
    // Stable, so promotions with the same number keep the order in which the manager gave them:
    // with A at 5, B at 0 and C at 0 the result is B, C, A.
    std::ranges::stable_sort(promotions, {}, [](const std::shared_ptr<Promotion>& promotion) {
        // The order is a field of the card's prefab, so it is looked up on the prefab's model. A
        // card without an IapPromotionView counts as 0. Each promotion in the list must have a
        // prefab for this place.
        const auto* card = promotion->GetPrefab(PromotionPlace::Iap)->Model().GetComponent<IapPromotionView>();
        return card ? card->SortOrder() : 0;
    });
    StoreRows cards;
    for (const auto& promotion : promotions) cards.push_back(StoreRow(promotion->Uid(), promotion->Row().IapPrefab));
    return cards;
}
STORE_ROWS("PromotionCarousel", 10, PromotionCards);

}  // namespace Zelk
