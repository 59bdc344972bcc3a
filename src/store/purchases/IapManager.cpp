/*
 * Keeps the product catalogue, the link to the store and the one purchase that the player has
 * started. The catalogue is built from the table and cached answers, and the store's own answer
 * then overwrites its entries. InitiatePurchase leaves a promise in _started, and the store's
 * events or the settling of the order resolve it through EndStarted. InitializeByContext creates
 * the store and its handlers, but real contact waits for ConnectToStore. Orders that were
 * delivered live in _openOrders, which restoring and refusing a purchase both consult.
 */
#include "store/purchases/IapManager.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "base/Patience.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/analytics/events/PurchaseEvents.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "core/text/ILocalizationManager.h"
#include "player/database/DbManager.h"
#include "ui/components/ActivityDimmer.h"

namespace Zelk {

SERVICE(IapManager, IPurchaseRestorer);

// Not earlier, for the store at once delivers what is unfinished, and that wants a screen to be shown on.
static void ConnectToStore(IContext& context) { context.Resolve<IapManager>()->ConnectToStore(); }
GAME_HOOK(FirstScreenShown, First, ConnectToStore);

// If this comes before the first screen, PayOrdersOfAccount gives up without asking the server,
// and ConnectToStore calls it again.
static void PayWhatNewPlayerLacks(IContext& context) { context.Resolve<IapManager>()->PayOrdersOfAccount(); }
GAME_HOOK(PlayerServicesMade, Offers, PayWhatNewPlayerLacks);

void IapManager::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    _backend = context.Resolve<BrainCloudManager>();
    _store = std::make_unique<VantorIapImplementation>(context);
    _store->OnInitializedEvent.Add(this, &IapManager::OnStoreAnswered);
    _store->OnPurchaseProcessedEvent.Add(this, &IapManager::OnOrder);
    _store->OnPurchaseFailedEvent.Add(this, &IapManager::OnPurchaseFailed);
    _store->OnUnreadableReceiptEvent.Add(this, &IapManager::OnUnreadableReceipt);
    // Needs both _config and _store, for it reads the rows of the one and adds products to the
    // other.
    BuildCatalogue();

    _config->OnConfigUpdated.Add(this, [this](const ConfigUpdate& update) {
        if (!update.Has<IAPStoreMarketItemConfig>()) return;
        BuildCatalogue();
        // A store that is already up has confirmed the products of the older table, so it is asked
        // again. One that is not has just been given the new products.
        if (Ready()) ReInitialize();
    });
    Connectivity::Changed.Add(this, [this](bool isReachable) {
        if (isReachable) ReInitialize();
    });
    _backend->OnAuthenticationFinished.Add(this, &IapManager::OnSignedIn);
}

// Open orders stay with the store, which delivers them again at the next start.
void IapManager::ReleaseByContext(IContext&) {
    if (_config) _config->OnConfigUpdated.RemoveAll(this);
    Connectivity::Changed.RemoveAll(this);
    _retrying.Stop();
    // The map is emptied before the tasks are stopped, so the loop runs over a local copy and not
    // over the member that those tasks change.
    for (auto& [id, open] : std::exchange(_openOrders, {})) open.settling.Stop();
    _started.reset();
    // From here on _store is null, which Ready, ReInitialize and the waiting loops of Validate and
    // RenewSession test before they go on.
    _store.reset();
}

void IapManager::ConnectToStore() {
    // Has to be set before PayOrdersOfAccount, which returns false as long as there is no screen.
    _hasScreen = true;
    ReInitialize();
    PayOrdersOfAccount();
}

void IapManager::ReInitialize() {
    if (!_store) return;
    _store->Initialize();
    RetryParkedOrders();
}

// --- The catalogue ---

void IapManager::BuildCatalogue() {
    const auto cache = _context->Resolve<DbManager>();
    const auto texts = _context->Resolve<ILocalizationManager>();
    // This invalidates every pointer into _items, so a product that was looked up must not be used
    // after a co_await. _confirmedUids stays as it was and may name products that are gone.
    _items.clear();
    for (const auto& [uid, row] : _config->Get<IAPStoreMarketItemConfig>()) {
        if (row->GoogleId.empty()) continue;
        ProductData& product = _items[uid];
        if (const auto cached = cache->LoadDataById<ProductData>(uid)) {
            product = *cached;
        } else {
            product.LocalizedPriceString = VantorPurchase::FormatPrice(*texts, row->PriceUsd);
            product.LocalizedTitle = texts->getLocalizedText(row->Name, true);
            product.LocalizedDescription = texts->getLocalizedText(row->Description, true);
            product.IsoCurrencyCode = "USD";
            product.LocalizedPrice = row->PriceUsd;
        }
        // Written after both branches, so that the table wins over the cache: if a row's GoogleId
        // has changed since the answer was cached, the product keeps the cached price but gets the
        // new id.
        product.ID = uid;
        product.StoreSpecificId = row->GoogleId;
        product.Type = ProductType(row->ProductType);
        product.Enabled = true;
        _store->AddProduct(product);
    }
    CatalogueChanged();
}

void IapManager::OnStoreAnswered(const std::vector<ProductData>& products) {
    // The answer replaces the earlier list. A product that it leaves out stays in _items with the
    // price it had, but GetPurchasableItems no longer returns it.
    _confirmedUids.clear();
    for (const ProductData& product : products) {
        if (!FindByStoreId(product.StoreSpecificId)) continue;  // a newer table has dropped it
        _items[product.ID] = product;
        _confirmedUids.push_back(product.ID);
    }
    // BuildCatalogue reads these at the next start or table update, to show the store's last
    // prices before it answers.
    _context->Resolve<DbManager>()->SaveAll(products);
    CrashLoggerService::Log("IAP Manager Initialized");
    CatalogueChanged();
}

const ProductData* IapManager::FindByStoreId(std::string_view productId) const {
    for (const auto& [uid, product] : _items) {
        if (product.StoreSpecificId == productId) return &product;
    }
    return nullptr;
}

std::vector<ProductData> IapManager::GetPurchasableItems(std::string_view category) const {
    const auto rows = _config->Get<IAPStoreMarketItemConfig>();
    std::vector<ProductData> products;
    for (const std::string& uid : _confirmedUids) {
        // The uid is looked up in _items first, because a newer table may have dropped it and its
        // row would then be null.
        if (_items.contains(uid) && rows.Get(uid)->Category == category) products.push_back(*_items.Find(uid));
    }
    // Products with an equal Order keep the sequence of the store's answer: A, B, C with Orders 2,
    // 1, 1 become B, C, A.
    std::ranges::stable_sort(products, {}, [&](const ProductData& product) { return rows.Get(product.ID)->Order; });
    return products;
}

std::shared_ptr<const IAPStoreMarketItemConfig> IapManager::GetIapConfig(std::string_view uid) const {
    auto row = _config->Get<IAPStoreMarketItemConfig>(uid);
    if (!row) BDebug::LogError(LogCat::Iap, "IAPStoreMarketItemConfig is missing for {}", uid);
    return row;
}

// --- The purchase that the player has started ---

base::Async<PurchaseResult> IapManager::InitiatePurchase(const std::string& uid, std::string transactionTag,
                                                         std::string purchaseSource) {
    if (purchaseSource.empty())
        BDebug::LogError(LogCat::Iap, "IAP Manager InitiatePurchase was called with empty purchaseSource");
    const ProductData* product = GetPurchasableItemByConfigId(uid);
    // For an unknown uid the uid itself is used, so that the failure event still names something.
    const std::string id = product ? product->StoreSpecificId : uid;
    // Gives back a future that is already resolved, and leaves _started alone, so a refusal does
    // not disturb a purchase in progress.
    const auto refuse = [&](const char* reason, PurchaseOutcome outcome = PurchaseOutcome::Failed) {
        Analytics::LogEvent(IAPResultEvent("fail", id, reason));
        const base::Promise<PurchaseResult> refusal;
        refusal.Resolve(PurchaseResult{outcome});
        return refusal.Future();
    };

    if (!Ready()) {
        BDebug::LogError(LogCat::Iap, "IAP Manager wasn't initialized correctly");
        return refuse("IAPNotReady");
    }
    // There is room for one promise. Overwriting it would leave the first caller without a result.
    if (_started) {
        BDebug::LogError(LogCat::Iap, "Purchase in progress {}", _started->productId);
        return refuse("InProgressPurchase");
    }
    const StarPurchaseState state = _store->InitiatePurchase(id);
    if (state == StarPurchaseState::NoInternet) return refuse("NoNetwork");
    if (state != StarPurchaseState::Success) {
        BDebug::LogWarning(LogCat::Iap, "Purchase of {} wasn't initiated", id);
        // If an earlier order of this product is still open, it has been paid for, so the caller
        // hears Pending and not Failed.
        const auto isOfProduct = [&](const auto& open) { return open.second.order.StoreSpecificId == id; };
        const bool isOnItsWay = std::any_of(_openOrders.begin(), _openOrders.end(), isOfProduct);
        return refuse("Unknown", isOnItsWay ? PurchaseOutcome::Pending : PurchaseOutcome::Failed);
    }
    _purchaseSource = std::move(purchaseSource);
    _started = Started{id, std::move(transactionTag)};
    return _started->result.Future();
}

void IapManager::OnPurchaseFailed(const std::string& productId) {
    Analytics::LogEvent(IAPNativeDialogCallBackReceivedEvent("fail", productId, "Unknown"));
    Analytics::LogEvent(IAPResultEvent("fail", productId, "Unknown"));
    // Once an order id is set, the player has paid and Settle decides the result. A failure of
    // another product does not touch the promise either.
    if (_started && _started->productId == productId && _started->orderId.empty()) EndStarted({});
}

// It may have been the one that the player waits for. Then the store delivers it again at the next start.
void IapManager::OnUnreadableReceipt() {
    // The event names no product, so the state has to tell: a purchase is started, no order has
    // arrived for it, and the store is no longer asking for payment.
    if (!_started || !_started->orderId.empty() || _store->IsAskingForPayment()) return;
    Analytics::LogEvent(IAPResultEvent("fail", _started->productId, "VerificationFailed"));
    EndStarted({PurchaseOutcome::Pending});
}

void IapManager::EndStarted(PurchaseResult result) {
    // _started is emptied before the promise resolves, so whoever waits for it can start the next
    // purchase at once. It must hold a value when this is called.
    std::exchange(_started, std::nullopt)->result.Resolve(std::move(result));
}

base::Async<std::optional<bool>> IapManager::RestorePurchases() {
    if (!Ready()) ReInitialize();
    if (!Ready() || !Connectivity::Reachable) co_return std::nullopt;
    // Pay raises this count wherever it is called from, so a comparison at the end also catches
    // orders that the store delivers through OnOrder meanwhile.
    const int paymentsBefore = _payments;
    ActivityDimmer::Show();
    const base::Hold dimmer(ActivityDimmer::Hide);
    const bool hasAnswered = co_await _store->RestoreTransactions();
    if (!hasAnswered) BDebug::LogError(LogCat::Iap, "Restore Failed");
    // The wait needs a limit, since an order whose validation failed stays in _openOrders until a
    // retry succeeds.
    base::Patience patience("the end of all orders", 5);
    while (!_openOrders.empty() && patience.Lasts()) co_await base::NextFrame();
    const bool isAccountKnown = co_await PayOrdersOfAccount();
    if (_payments > paymentsBefore) co_return true;
    // False means that there was nothing to restore, and is said only if the store and the server
    // both answered and no order is open. With one order still parked the result is empty, for it
    // may yet be paid.
    const bool isAllKnown = hasAnswered && isAccountKnown && _openOrders.empty();
    co_return isAllKnown ? std::optional(false) : std::nullopt;
}

}  // namespace Zelk
