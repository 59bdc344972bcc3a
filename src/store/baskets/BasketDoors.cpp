// The ways that lead to a basket: the store's tiles, the HUD and an action.
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/text/TextUtility.h"
#include "hud/elements/EventHudManager.h"
#include "hud/elements/HudIcon.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/frame/HudDoors.h"
#include "hud/shop/StoreTiles.h"
#include "logic/actions/SimpleAction.h"
#include "logic/locks/ILockManager.h"
#include "store/baskets/BasketController.h"
#include "store/baskets/IAPBasketManager.h"
#include "store/purchases/IapManager.h"
#include "ui/screens/IScreensManager.h"
#include "ui/widgets/amounts/UIRewardComponent.h"
#include "ui/widgets/clocks/UITimerComponent.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// Goes through GetBaskets instead of GetBasket, so an unknown uid is just false and writes no
// error to the log.
static bool IsBasketInState(IContext& context, std::string_view uid, BasketState state) {
    return std::ranges::any_of(context.Resolve<IAPBasketManager>()->GetBaskets(),
                               [&](const IAPBasket& basket) { return basket.Uid() == uid && basket.State() == state; });
}

// After a basket's window, unless the player has left that screen meanwhile.
static void OpenStoreAtBasket(IContext& context, ScreenType screen, const std::string& uid) {
    const auto screens = context.Resolve<IScreensManager>();
    // The callers note the screen before their window opens; here it must still be the target,
    // with no change under way.
    if (screens->TargetScreen() != screen || screens->IsTransitionInProgress()) return;
    context.Resolve<IStoreOpener>()->AppendToPurchasePath("basket");
    VisitStore(context, {.category = "featured", .itemUid = uid});
}

// --- The store ---

class IAPBasketView : public engine::Component, public IStoreTile {
public:
    DESCRIBED;
    // The visit and the manager are stored before Refresh, which reads both. The buttons share one
    // handler, which decides by _state what a tap does.
    void ShowInStore(const StoreTileVisit& visit) override {
        _visit = visit;
        _baskets = visit.services->Resolve<IAPBasketManager>();
        _baskets->Refreshed.Add(this, &IAPBasketView::Refresh);
        for (const auto& button : _actionButton) button->Clicked.Add(this, &IAPBasketView::ActionButtonHandler);
        Refresh();
    }

private:
    void Refresh() {
        // Asked for anew at each refresh, since an IAPBasket is a copy that doesn't age. If the
        // uid isn't found, the tile keeps its last look.
        const auto basket = _baskets->GetBasket(_visit.uid);
        if (!basket) return;
        _state = basket->State();
        _notPurchasedState->SetActive(_state == BasketState::NotPurchased);
        _readyToClaim->SetActive(_state == BasketState::ReadyToClaim);
        _claimed->SetActive(_state == BasketState::Claimed);
        _debugHolder->SetActive(IAPBasket::Debug);

        _look->Show(*basket, *_visit.services);
        _rewardComponent->SetupReward(basket->Reward());
        _totalCoinsText->text = ToCurrency(_baskets->CoinsInAll(*basket));
        _daysLeft->FormatSetArgs({basket->GetRemainingNumberOfDays()});
        if (_state == BasketState::NotPurchased) return;
        // The cast drops the fraction and the added second makes up for it, so the clock isn't set
        // to end before the day has turned: 10.4 seconds become 11.
        for (const auto& timer : _timers) timer->SetupTime(int64_t(basket->GetRemainingTimeToDayRefresh()) + 1);
    }

    // Works by the state of the last Refresh; ClaimBasket and BuyBasket check it again. A tap on a
    // Claimed basket does nothing. The callbacks hold copies of the manager's reference and the
    // uid instead of the tile, so they don't depend on it while the store is being left.
    void ActionButtonHandler() {
        if (_state == BasketState::ReadyToClaim) {
            _visit.leaveFor([baskets = _baskets, uid = _visit.uid] { return baskets->ClaimBasket(uid); });
        } else if (_state == BasketState::NotPurchased) {
            _visit.services->Resolve<IStoreOpener>()->AppendToPurchasePath("store");
            _visit.leaveFor([baskets = _baskets, uid = _visit.uid] { return Offer(baskets, uid); });
        }
    }
    // Drops the answer of BuyBasket, so that the offer gives the same Async<> as ClaimBasket does.
    // The parameters are taken by value so that the coroutine keeps its own.
    static base::Async<> Offer(base::Ref<IAPBasketManager> baskets, std::string uid) {
        auto buying = baskets->BuyBasket(uid, "Iap", ShowMode::Immediate);
        co_await buying;
    }

    base::Ref<BasketLook> _look;
    base::Ref<UIRewardComponent> _rewardComponent;
    base::Ref<engine::Label> _totalCoinsText;
    base::Ref<LocalizedText> _daysLeft;
    base::Ref<engine::SceneObject> _notPurchasedState, _readyToClaim, _claimed, _debugHolder;
    std::vector<base::Ref<engine::Button>> _actionButton;
    std::vector<base::Ref<UITimerComponent>> _timers;  // until the day turns: today's gift goes, and the next one comes

    StoreTileVisit _visit;
    base::Ref<IAPBasketManager> _baskets;
    BasketState _state = BasketState::NotPurchased;
};
DESCRIBE(IAPBasketView, BASE(engine::Component), FIELD(_look), FIELD(_rewardComponent), FIELD(_totalCoinsText),
         FIELD(_daysLeft), FIELD(_notPurchasedState), FIELD(_readyToClaim), FIELD(_claimed), FIELD(_debugHolder),
         FIELD(_actionButton), FIELD(_timers));

static StoreRows BasketRows(IContext& context) {
    const bool isLocked = context.Resolve<ILockManager>()->IsLocked("baskets", LockItemType::Other);
    StoreRows rows;
    for (const IAPBasket& basket : context.Resolve<IAPBasketManager>()->GetBaskets()) {
        // The lock holds back only baskets that are for sale. One that is bought and still running
        // keeps its row, so its remaining gifts can be claimed here.
        if (!isLocked || basket.State() != BasketState::NotPurchased)
            rows.push_back(StoreRow(basket.Uid(), "baskets/StoreTile"));
    }
    return rows;
}
STORE_ROWS("featured", 10, BasketRows);

// --- The HUD: an icon for each basket whose gift is waiting ---

class IAPBasketHud : public HudIcon {
public:
    DESCRIBED;
    void Setup(const IAPBasket& basket) {
        _uid = basket.Uid();
        Owner().SetName(_uid);
        SetIcon(engine::Asset<engine::Sprite>(basket.Config->Thumbnail));
        SetCaption("BASKET_COLLECT");
        _context->Resolve<IAPBasketManager>()->Refreshed.Add(this, &IAPBasketHud::RefreshVisibility);
    }
    // Asks the manager anew, because the icon outlasts the claim and has to show again when the
    // next day brings a gift.
    bool HasPrizeToClaim() override { return IsBasketInState(*_context, _uid, BasketState::ReadyToClaim); }

protected:
    bool ShouldBeShown() override { return IsOnFullHudScreen(*_context) && HasPrizeToClaim(); }
    void ButtonAction() override {
        if (HasPrizeToClaim()) {
            Claim();
        } else {
            VisitStore(*_context, {.category = "featured"});
        }
    }

private:
    base::Async<> Claim() {
        // Noted before the window opens, to be compared with the screen that is the target once it
        // has closed.
        const ScreenType screen = _context->Resolve<IScreensManager>()->TargetScreen();
        _context->Resolve<IStoreOpener>()->StartPurchasePath("hud");
        auto claiming = _context->Resolve<IAPBasketManager>()->ClaimBasket(_uid);
        co_await claiming;
        if (_context) OpenStoreAtBasket(*_context, screen, _uid);
    }

    std::string _uid;
};
DESCRIBE(IAPBasketHud, BASE(HudIcon));

class BasketHudManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }
    void JoinHud() { Elements().Refreshing.Add(this, &BasketHudManager::Refresh); }

private:
    EventHudManager& Elements() const { return _context->Resolve<GenericHudManager>()->Elements(); }
    // Makes an icon for a bought basket that has none yet, whether its gift is waiting or already
    // claimed. The icon then shows and hides itself through ShouldBeShown, so nothing is removed
    // here after a claim.
    void Refresh() {
        for (const IAPBasket& basket : _context->Resolve<IAPBasketManager>()->GetBaskets()) {
            base::Ref<IAPBasketHud>& icon = _activeHudItems[basket.Uid()];
            if (icon || basket.State() == BasketState::NotPurchased) continue;
            // If Make gives no IAPBasketHud, the slot stays empty and the next refresh tries
            // again.
            icon = dynamic_cast<IAPBasketHud*>(Elements().Make("IAPBasketHud"));
            if (icon) icon->Setup(basket);
        }
    }

    base::Ref<IContext> _context;
    base::OrderedMap<std::string, base::Ref<IAPBasketHud>> _activeHudItems;
};
SERVICE(BasketHudManager).After("IAPBasketManager");

static void JoinHudWithBaskets(IContext& context) { context.Resolve<BasketHudManager>()->JoinHud(); }
GAME_HOOK(PlayerReady, Hud, JoinHudWithBaskets);

// --- The action ---

static base::Async<> OfferBasketByAction(base::Ref<IContext> context, ActionParams params) {
    const ScreenType screen = context->Resolve<IScreensManager>()->TargetScreen();
    context->Resolve<IStoreOpener>()->AppendToPurchasePath("action");
    const ShowMode mode = params.IsImmediate() ? ShowMode::Immediate : ShowMode::Delayed;
    auto buying =
        context->Resolve<IAPBasketManager>()->BuyBasket(params.Or("basketUid"), params.Or("tag", "Iap"), mode);
    const bool wasWanted = co_await buying;
    // wasWanted is true after a tap on the price even if the purchase failed. With
    // show_store_on_hide the store opens also when the player refused, or when BuyBasket had
    // nothing to offer.
    if (context && (wasWanted || params.contains("show_store_on_hide")))
        OpenStoreAtBasket(*context, screen, params.Or("basketUid"));
}

// Starts the offer without waiting for it, so the action can end while the window is still open.
// That is why the coroutine takes its own copies of the context reference and the parameters.
static base::Async<> OpenBasketModal(IContext& context, ActionParams params) {
    if (IsBasketInState(context, params.Or("basketUid"), BasketState::NotPurchased))
        OfferBasketByAction(&context, params);
    co_return;
}
// The state is tested once more in OpenBasketModal, as it can change between this answer and the
// action.
static bool IsBasketOnSale(IContext& context, const ActionParams& params) {
    return context.Resolve<IapManager>()->Ready() &&
           IsBasketInState(context, params.Or("basketUid"), BasketState::NotPurchased);
}
NAMED_ACTION("open_basket", OpenBasketModal, .CanBeExecuted = IsBasketOnSale);

}  // namespace Zelk
