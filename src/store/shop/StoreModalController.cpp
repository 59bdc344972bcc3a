/*
 * Decides which tab and items the store shows, and turns taps into purchases or detours. OnShow
 * makes the shelves through OpenAt and OnHide drops them, so empty _shelves mean that the store is
 * closed, and the handlers that could come late return on that. SelectCategory hands a tab and its
 * items to the view, whose events lead back here. Coins are spent while the store stays open;
 * money purchases and VIP offers go through LeaveFor, which notes in _stay where the player stood
 * and then hides the store.
 */
#include "store/shop/StoreModalController.h"

#include "core/messages/MessageDispatcher.h"
#include "level/LevelMessages.h"
#include "logic/bindings/UtilsClass.h"
#include "player/IBoosterManager.h"
#include "player/ILivesManager.h"
#include "player/InventoryIds.h"
#include "player/wallet/IWalletManager.h"
#include "store/purchases/IAPClaimModal.h"
#include "store/purchases/IapPurchaseProcessor.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

MODAL(Store, StoreModalController);

void StoreModalController::Init(IContext& context) {
    ModalsController::Init(context);
    // Both subscriptions are made once and last while the store is closed; OnCatalogueChanged
    // ignores what arrives then.
    context.Resolve<IapManager>()->CatalogueChanged.Add(this, &StoreModalController::OnCatalogueChanged);
    context.Resolve<IConfig>()->OnConfigUpdated.Add(this, [this](const ConfigUpdate&) { OnCatalogueChanged(); });
}

void StoreModalController::PlayOpeningSound() { AudioProxy::PlaySound("OpenWallet"); }

void StoreModalController::OnShow() {
    ModalsController::OnShow();
    View().CategorySelected.Add(this, &StoreModalController::SelectCategory);
    View().ItemClicked.Add(this, &StoreModalController::OnItemClicked);
    // The flag comes before OpenAt, which makes the shelves by it. The scroll position comes
    // after, since filling a newly chosen tab puts the list back to its top.
    SetShouldShowExtended(_stay && _stay->isExtended);
    OpenAt(_stay ? _stay->visit : StoreVisit());
    if (_stay && _stay->scrolled) View().ScrollTo(*_stay->scrolled);
}

void StoreModalController::OnHide() {
    if (!_shelves) return;
    SetShouldShowExtended(false);
    _shelves.reset();
    // Only this hold on the stay ends. Whoever else shares it still finds the detour that LeaveFor
    // has written.
    _stay.reset();
    // Without a current tab, the next opening counts as a change of tab and starts from the top.
    _currentCategory.clear();
    _services->Resolve<MessageDispatcher>()->TriggerEvent(OnStoreHidden{});
}

// --- What it shows ---

// The predicates of the rows read this, so the shelves must be made anew afterwards.
void StoreModalController::SetShouldShowExtended(bool isExtended) {
    // Setting the value it already has sends no message.
    if (std::exchange(_shouldShowExtended, isExtended) == isExtended) return;
    _services->Resolve<MessageDispatcher>()->TriggerEvent(ShowExtendedStoreIapEvent{isExtended});
}

void StoreModalController::OpenAt(const StoreVisit& visit) {
    _shelves.emplace(*_services);
    View().FillCategories(_shelves->Categories(), !visit.hideTabs);

    // A tile that stands in several tabs is shown in the one that was asked for.
    std::vector<StoreShelves::Category> candidates = _shelves->Categories();
    // The asked tab goes to the front and may occur again further on: asking for B among A, B, C
    // searches B, A, B, C. The repeat is harmless, as the first match ends the search.
    if (const auto asked = _shelves->Find(visit.category)) candidates.insert(candidates.begin(), asked);
    for (const auto& category : candidates) {
        const StoreItem* item = visit.itemUid.empty() ? nullptr : _shelves->FindItem(*category, visit.itemUid);
        if (!item) continue;
        // Copied, so that scrolling does not depend on a pointer into the shelves after the tab
        // has been filled.
        const std::string uid = item->Uid;
        SelectCategory(category->Uid);
        return View().ScrollToItem(uid, visit.focusInstantly);
    }
    // The item was not asked for or is in no tab, so the asked tab opens, or the regular one if
    // that is unknown.
    SelectCategory(visit.category);
}

void StoreModalController::SelectCategory(const std::string& uid) {
    if (!_shelves) return;
    auto category = _shelves->Find(uid);
    if (!category) category = _shelves->Find(StoreShelves::CategoryRegular);
    if (!category) return;
    // True when this tab was already current, as after a catalogue change; FillItems then keeps
    // the scroll position.
    const bool isSame = std::exchange(_currentCategory, category->Uid) == category->Uid;
    View().SelectCategory(*category);
    View().FillItems(_shelves->ItemsOf(*category), isSame, [this](const StoreItem& item) { return VisitOf(item); });
}

void StoreModalController::OnCatalogueChanged() {
    if (!_shelves || !IsReady()) return;
    _shelves.emplace(*_services);
    View().FillCategories(_shelves->Categories(), !_stay || !_stay->visit.hideTabs);
    // A copy, because SelectCategory takes a reference and overwrites _currentCategory while it
    // still runs.
    SelectCategory(std::string(_currentCategory));
}

// --- Taps ---

void StoreModalController::OnItemClicked(const StoreItem& item, size_t offer) {
    if (!_shelves) return;  // it is on its way out
    switch (item.Type) {
    case StoreItemType::Market:
        return BuyForMoney(item.Uid);
    case StoreItemType::Virtual:
    case StoreItemType::Pack:
        return void(BuyForCoins(item, offer));
    case StoreItemType::VIP:
        return OpenVipOffer(item);
    case StoreItemType::Generic:
        // The flag must change first, for the call below makes the shelves anew by it.
        SetShouldShowExtended(true);
        return OnCatalogueChanged();
    }
}

// The uid is taken by value, since the coroutine may still be waiting when the caller's string is
// gone.
static base::Async<> PurchaseFromStore(IContext& services, std::string productUid) {
    const IapPurchaseParams params{.PurchaseSource = "store", .SkipClaim = true};
    auto flow = services.Resolve<IapPurchaseProcessor>()->Purchase(productUid, params);
    co_await flow;
}

void StoreModalController::BuyForMoney(const std::string& productUid) {
    LeaveFor([services = _services, productUid] { return PurchaseFromStore(*services, productUid); }, productUid, true);
}

// Nobody pays for endless time that would be cut off.
static bool HasRoomFor(const IContext& services, const CurrencyDictionary& things) {
    // Whole minutes, rounded down: 3599 counts as 59.
    const int64_t ofHearts = services.Resolve<ILivesManager>()->TimeTillInfiniteLivesEnd() / 60;
    const auto boosters = services.Resolve<IBoosterManager>();
    return std::ranges::all_of(things, [&](const auto& thing) {
        const auto& [uid, minutes] = thing;
        const int64_t left = uid == InventoryItems::InfLife ? ofHearts : boosters->GetMinutesLeft(uid);
        // Things that are not endless pass whatever their amount. For the others, 100 minutes left
        // and 60 bought need a limit of at least 160.
        return !InventoryItems::IsInfinite(uid) || left + minutes <= InventoryItems::MostEndlessMinutes;
    });
}

// Takes its own copy of the item, because chosen points into it and is still read after the wait
// for the claim.
base::Async<> StoreModalController::BuyForCoins(StoreItem item, size_t offer) {
    const auto modals = _services->Resolve<IModalsManager>();
    // This also stops offer 0 of an item that has no offers, and a second purchase while the claim
    // window is up.
    if (offer >= item.Offers.size() || modals->IsShowingModal(ModalsType::IAPClaimModal, true)) co_return;
    const StoreOffer& chosen = item.Offers[offer];
    if (!HasRoomFor(*_services, chosen.Reward)) {
        const auto texts = _services->Resolve<ILocalizationManager>();
        co_return _services->Resolve<GenericModalFactory>()->ShowWithOkButton(
            texts->getLocalizedText(item.Name), texts->getLocalizedText("STORE_ENDLESS_FULL"));
    }
    Transaction purchase;
    purchase.Spend(chosen.Price).AppendBought(chosen.Reward).SetAnalyticsData("in_app_purchase", item.Uid, "");
    purchase.SetIsShowFlyingIcons(false).AddTag(TransactionTag::IAP);
    // Checked before anything is granted. A player who cannot pay is led to the regular tab.
    if (!_services->Resolve<IWalletManager>()->CanMakeTransaction(purchase)) {
        AudioProxy::PlaySound("GenericLockedButtonTap");
        co_return SelectCategory(StoreShelves::CategoryRegular);
    }
    // The goods are granted before the claim window opens, so they do not depend on how it ends.
    _services->Resolve<Rewards>()->Grant(purchase);
    View().RefreshPrices();

    auto claim =
        ShowClaimModal(*_services, {item.Icon, item.IconPrefab, item.Name, chosen.Reward}, ShowMode::Immediate);
    co_await claim;
    // Looked at again, as the services may have been let go during the wait.
    if (!_services) co_return;
    for (const auto& [uid, amount] : chosen.Reward)
        _services->Resolve<MessageDispatcher>()->TriggerEvent(BoosterBoughtEvent{uid, false});
}

void StoreModalController::OpenVipOffer(const StoreItem& item) {
    const auto product = _services->Resolve<IConfig>()->Get<VIPProductsConfg>(item.Uid);
    const auto offers = _services->Find<IVipOffers>();
    // An unknown product, or a VIP balance below its price, leads only to the explanation.
    if (!product ||
        !_services->Resolve<IWalletManager>()->CanMakeTransaction(Transaction().Spend("vip", product->Price)))
        return View().ShowVipInfo();
    if (offers) LeaveFor([offers, product] { return offers->ShowOffer(product->MonetizrTag); }, item.Uid, false);
}

StoreTileVisit StoreModalController::VisitOf(const StoreItem& item) {
    const auto detour = [this, &item](bool isPurchase) {
        // The tile may call this long after it was filled, so it holds a checked reference to the
        // controller and its own copy of the uid.
        return [self = base::Ref(this), uid = item.Uid, isPurchase](std::function<base::Async<>()> way) {
            if (self) self->LeaveFor(std::move(way), uid, isPurchase);
        };
    };
    return {_services, item.Uid, detour(false), detour(true)};
}

void StoreModalController::LeaveFor(std::function<base::Async<>()> detour, const std::string& tileUid,
                                    bool isPurchase) {
    if (!_shelves) return;
    // Opened by its type alone, it has nobody to bring it back, and stays where it is.
    if (!_stay) return void(detour());
    _stay->detour = std::move(detour);
    _stay->isPurchase = isPurchase;
    // OpenAt searches this tab first on the return, so a tile that stands in several tabs
    // reappears in the one it was tapped in.
    _stay->visit.category = _currentCategory;
    _stay->visit.itemUid = tileUid;
    _stay->visit.focusInstantly = true;
    _stay->isExtended = _shouldShowExtended;
    _stay->scrolled = View().Scrolled();
    // Hiding comes last, since OnHide resets the flag, the tab and _stay, which are read or
    // written above.
    Hide();
}

}  // namespace Zelk
