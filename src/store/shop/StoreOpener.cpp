/*
 * Opens the store window again and again until a close leaves nothing more to do. Each turn waits
 * for the window, takes the detour it left behind, waits for that too and opens the window anew.
 * The loop and its windows share one StoreStay, so the state of the visit outlives a single
 * window. Callers reach the loop through IStoreOpener, as the action `open_store` does.
 */
#include "core/context/Services.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/frame/WindowDoor.h"
#include "logic/actions/SimpleAction.h"
#include "meta/city/wonders/WondersManager.h"
#include "store/baskets/IAPBasketManager.h"
#include "store/purchases/PurchasePath.h"
#include "store/shop/StoreModalController.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalSequences.h"
#include "ui/screens/ScreenStay.h"

namespace Zelk {

// A visit to the store, with all its detours: the window gives way to each and comes back, until the player closes it.
class StoreOpener : public base::Service, public IContextInitializable, public IStoreOpener {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }

    void StartPurchasePath(const std::string& origin) override { _context->Resolve<PurchasePath>()->Start(origin); }
    void AppendToPurchasePath(const std::string& step) override { _context->Resolve<PurchasePath>()->Append(step); }

    base::Async<> OpenStore(StoreVisit visit) override {
        const ScreenStay stayOnScreen(*_context);
        // An empty path starts none, so steps appended before this call stay: `open_store` appends
        // its own and then passes no path.
        if (!visit.purchasePath.empty()) StartPurchasePath(visit.purchasePath);
        if (visit.followBadges) FollowBadges(visit);
        _context->Resolve<WondersManager>()->ValidateFailedWonders();  // their VIP coins may be wanted now
        const auto modals = _context->Resolve<IModalsBuilder>();
        const ShowMode modeOfReturn = visit.mode == ShowMode::Immediate ? modals->ModeFromHere() : ShowMode::Delayed;

        // Built after FollowBadges, which may have put a tile's uid or another mode in `visit`.
        const auto stay = std::make_shared<StoreStay>(StoreStay{.visit = visit, .isExtended = !visit.itemUid.empty()});
        while (true) {
            auto window = modals->Open<StoreModalController>(
                [stay](auto& store) { store.SetStay(stay); },
                {.mode = stay->visit.mode, .tag = visit.tag, .params = About("store")});
            const ModalEnd end = co_await window;
            if (end != ModalEnd::Closed || !stay->detour || !_context) break;

            // The exchange empties the slot before the detour runs. Otherwise the next plain close
            // would still find the old one and follow it again.
            auto detour = Follow(std::exchange(stay->detour, nullptr));
            co_await detour;
            if (!_context || !stayOnScreen.IsUndisturbed() || (stay->isPurchase && visit.endsWithPurchase)) break;
            stay->visit.mode = modeOfReturn;
        }
    }

private:
    // The first badge with news wins, in the order tested here. Without any, the visit turns
    // Immediate, and OpenStore then derives its mode of return from that.
    void FollowBadges(StoreVisit& visit) const {
        const auto hasNews = [badges = _context->Resolve<GameNotificationManager>()](const char* name) {
            return badges->Node(name).GetStatus() > 0;
        };
        if (hasNews("Basket")) {
            visit.category = "featured";
            // With several baskets ready the last of them is taken; with none, just the tab is
            // set.
            for (const IAPBasket& basket : _context->Resolve<IAPBasketManager>()->GetBaskets()) {
                if (basket.State() == BasketState::ReadyToClaim) visit.itemUid = basket.Uid();
            }
        } else if (hasNews("DailyTrivia")) {
            visit.itemUid = "dailytrivia";
        } else if (hasNews("TipJar")) {
            visit.itemUid = "tipjars";
        } else {
            visit.mode = ShowMode::Immediate;
        }
    }

    base::Ref<IContext> _context;
};
SERVICE(StoreOpener, IStoreOpener).After("IapPurchaseProcessor");

static base::Async<> OpenStore(IContext& context) { return VisitStore(context, {}); }
WINDOW_DOOR(Store, {.open = OpenStore});

static base::Async<> OpenStoreModal(IContext& context, ActionParams params) {
    const auto store = context.Resolve<IStoreOpener>();
    store->AppendToPurchasePath("action");
    auto visit = store->OpenStore(
        {.category = params.Or("category"), .itemUid = params.Or("item"), .tag = params.Or("tag", "Iap")});
    co_await visit;
}
NAMED_ACTION("open_store", OpenStoreModal);

}  // namespace Zelk
