/*
 * Turns the store's notifications into the game's events. Initialize leads from billing to the
 * product request, and OnProductInformation then marks the store ready and hands out the products
 * with their prices. A purchase runs from InitiatePurchase through OnAskUser to OnReceipt or
 * OnFailed; a receipt is only passed on there, and ConfirmPendingPurchase finishes the order
 * later. Products must be added before the request, which is built from _products. Billing and the
 * product request share one retry counter, and a success of either refills it.
 */
#include "store/purchases/VantorIapImplementation.h"

#include "base/JsonOrNull.h"
#include "base/Patience.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"

#include <nlohmann/json.hpp>

#include <charconv>

namespace Zelk {

namespace {

// The price comes in millionths: 4990000 becomes 4.99. A missing one is read as -1 and gives
// -0.000001, while text that is no number leaves the price at 0.
ProductData WithInformation(ProductData product, const base::Json& information) {
    const std::string micros = information.value("priceMicros", "-1");
    int64_t price = 0;
    std::from_chars(micros.data(), micros.data() + micros.size(), price);
    product.LocalizedPrice = double(price) / 1e6;
    product.LocalizedPriceString = information.value("price", "");
    product.LocalizedTitle = information.value("title", "");
    product.LocalizedDescription = information.value("description", "");
    product.IsoCurrencyCode = information.value("currency", "");
    return product;
}

// The backend looks for the token, and analytics for the signed text, in the receipt's "Payload".
Order ReadOrder(const std::string& message) {
    base::Json payload = base::ParseJsonOrNull(message);
    // Throws when either field is missing or the message was no JSON object, and OnReceipt turns
    // that into OnUnreadableReceiptEvent.
    const std::string orderId = payload.at("mOrderId"), signedText = payload.at("mReceipt");
    payload.erase("mReceipt");
    payload["json"] = signedText;
    // A token that came with the message is kept. Otherwise the purchaseToken inside the signed
    // text is taken, or an empty one if it has none.
    if (!payload.contains("token")) payload["token"] = base::ParseJsonOrNull(signedText).value("purchaseToken", "");
    // The payload is dumped first, so it sits in the receipt as a string that holds JSON, not as a
    // nested object.
    const base::Json receipt{{"Payload", payload.dump()}, {"TransactionID", orderId}};
    return {payload.value("mSku", ""), orderId, receipt.dump()};
}

}  // namespace

VantorIapImplementation::VantorIapImplementation(IContext& context)
    : _store(context.Resolve<VantorPurchase>()), _center(context.Resolve<NotificationCenter>()) {
    using namespace vantorCommon;
    using Self = VantorIapImplementation;
    Observe(NOTIFICATION_BILLING_INITIALIZE_SUCCEEDED, &Self::OnBillingReady);
    Observe(NOTIFICATION_BILLING_INITIALIZE_FAILED, &Self::OnBillingFailed);
    Observe(NOTIFICATION_PURCHASE_PRODUCTINFORMATION, &Self::OnProductInformation);
    Observe(NOTIFICATION_PURCHASE_PRODUCTINFORMATION_FAILED, &Self::OnProductInformationFailed);
    Observe(NOTIFICATION_PURCHASE_ASKUSER, &Self::OnAskUser);
    Observe(NOTIFICATION_PURCHASE_SUCCEEDED_WITH_RECEIPT, &Self::OnReceipt);
    Observe(NOTIFICATION_PURCHASE_FAILED, &Self::OnFailed);
    Observe(NOTIFICATION_PURCHASE_CONSUMPTION_SUCCEEDED, &Self::OnConsumed);
    Observe(NOTIFICATION_PURCHASE_CONSUMPTION_FAILED, &Self::OnConsumptionFailed);
    Observe(NOTIFICATION_RESTORE_SUCCEEDED, &Self::OnRestored);
    Observe(NOTIFICATION_RESTORE_FAILED, &Self::OnRestoreFailed);
}

void VantorIapImplementation::Observe(const char* name, void (VantorIapImplementation::*handler)(const std::string&)) {
    _center->AddObserver({this, handler}, name);
}

// --- Getting ready ---

void VantorIapImplementation::Initialize() {
    if (_billing == Billing::Ready) return RequestProducts();
    // The exchange keeps setupService from being called twice: a second Initialize finds Starting
    // and leaves the rest to the notification.
    if (std::exchange(_billing, Billing::Starting) == Billing::None) _store->setupService();
}

void VantorIapImplementation::OnBillingReady(const std::string&) {
    _failedRetry = MaxFailedReTryCount;
    _billing = Billing::Ready;
    RequestProducts();
}

void VantorIapImplementation::OnBillingFailed(const std::string& why) {
    BDebug::LogError(LogCat::Iap, "VantorNotificationBillingInitializeFailed: {} retry:{}", why, _failedRetry);
    // Must be reset before Initialize, which would otherwise find Starting and not set billing up
    // again. Counted down from 3, the failures leave 2, 1 and 0, so the third try is the last.
    _billing = Billing::None;
    if (--_failedRetry > 0) Initialize();
}

void VantorIapImplementation::RequestProducts() {
    if (_isRequesting) return;
    std::vector<std::string> all, consumables;
    for (const auto& [id, product] : _products) {
        all.push_back(id);
        if (product.Type == ProductType::Consumable) consumables.push_back(id);
    }
    _store->defineConsumableSKUs(std::move(consumables));
    if (!Connectivity::Reachable)
        return CrashLoggerService::Log("OnInitializeFailed PurchasingUnavailable error:No Internet");
    // If the store declines, the flag stays false and a later Initialize can ask again. While it
    // is true, further requests are dropped.
    _isRequesting = _store->acquireProductInformationForProducts(all);
    if (!_isRequesting) BDebug::LogError(LogCat::Iap, "Failed acquireProductInformationForProducts");
}

void VantorIapImplementation::OnProductInformation(const std::string&) {
    _isRequesting = false;
    std::vector<ProductData> described;
    for (const auto& [id, product] : _products) {
        const auto information = _store->productInformation(id);
        // A product that the store does not describe is left out of the event, though it stays in
        // _products for the next request.
        if (!information || information->empty()) continue;
        base::Guard(
            [&, &product = product] { described.push_back(WithInformation(product, base::ParseJson(*information))); });
    }
    _failedRetry = MaxFailedReTryCount;
    // Set before the event, so that its listeners already find IsInitialized true.
    _ready = true;
    OnInitializedEvent(described);
}

void VantorIapImplementation::OnProductInformationFailed(const std::string& why) {
    BDebug::LogError(LogCat::Iap, "VantorNotificationProductInformationFailed: {} failedRetry:{}", why, _failedRetry);
    _isRequesting = false;
    if (--_failedRetry > 0) RequestProducts();
}

// --- A purchase ---

StarPurchaseState VantorIapImplementation::InitiatePurchase(const std::string& productId) {
    if (!Connectivity::Reachable) {
        CrashLoggerService::Log("showNoConnectivityAlert - " + productId);
        return StarPurchaseState::NoInternet;
    }
    if (!_store->canStartPurchase(productId)) return StarPurchaseState::CantStartPurchase;
    CrashLoggerService::Log("canStartPurchase - " + productId);
    _store->beginPurchase(productId);
    // Success means only that the purchase has begun. How it ends is told by
    // OnPurchaseProcessedEvent, OnPurchaseFailedEvent or OnUnreadableReceiptEvent.
    return StarPurchaseState::Success;
}

void VantorIapImplementation::OnAskUser(const std::string& productId) {
    CrashLoggerService::Log("VantorPurchaseAskUser: " + productId);
    _store->completePurchase(productId);
}

void VantorIapImplementation::OnReceipt(const std::string& message) {
    Order order;
    try {
        order = ReadOrder(message);
    } catch (const base::Json::exception&) {  // its text would quote the receipt
        BDebug::LogError(LogCat::Iap, "VantorPurchaseSucceededWithReceipt: the receipt cannot be read");
        return OnUnreadableReceiptEvent();
    }
    CrashLoggerService::Log("VantorPurchaseSucceededWithReceipt: " + order.ToString());
    // Outside the try, so that an exception from a listener is not taken for an unreadable
    // receipt.
    OnPurchaseProcessedEvent(order);
}

// No error, for mostly the player has only changed his mind.
void VantorIapImplementation::OnFailed(const std::string& productId) {
    BDebug::LogWarning(LogCat::Iap, "VantorPurchaseFailed: {}", productId);
    OnPurchaseFailedEvent(productId);
}

// The store finishes by product, so an old receipt that is shown again must not finish a newer order.
void VantorIapImplementation::ConfirmPendingPurchase(const Order& order) {
    // Order and product must both match: if the store holds order A2 for a product, the old
    // receipt A1 for the same product finishes nothing.
    const auto isMeant = [&](const StoreOrder& held) {
        return held.orderId == order.TransactionID && held.productId == order.StoreSpecificId;
    };
    if (std::ranges::any_of(_store->getVolatileInventory(), isMeant)) _store->finishPurchase(order.StoreSpecificId);
}

void VantorIapImplementation::OnConsumed(const std::string& productId) {
    CrashLoggerService::Log("VantorConsumptionSucceeded: " + productId);
}

void VantorIapImplementation::OnConsumptionFailed(const std::string& productId) {
    BDebug::LogError(LogCat::Iap, "VantorConsumptionFailed: {}", productId);
}

// --- Restoring ---

base::Async<bool> VantorIapImplementation::RestoreTransactions() {
    // Emptied before the call, lest the answer to an earlier restore count for this one. Empty
    // means no answer yet; if the patience runs out in that state, the result is false, just as
    // after a failed restore.
    _isRestored.reset();
    _store->restorePurchases();
    base::Patience patience("the restored purchases", 5);
    while (!_isRestored && patience.Lasts()) co_await base::NextFrame();
    co_return _isRestored.value_or(false);
}

void VantorIapImplementation::OnRestoreFailed(const std::string& why) {
    BDebug::LogError(LogCat::Iap, "VantorRestoreFailed: {}", why);
    _isRestored = false;
}

}  // namespace Zelk
