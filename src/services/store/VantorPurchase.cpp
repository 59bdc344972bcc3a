#include "services/store/VantorPurchase.h"

#include "base/Clock.h"
#include "base/Json.h"
#include "config/IConfig.h"
#include "config/tables/Store.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/device/Guid.h"
#include "protocol/store/PlayMoneyReceipt.h"

#include <nlohmann/json.hpp>

#include <cmath>

namespace Zelk {

DESCRIBE(StoreOrder, FIELD(orderId), FIELD(productId), FIELD(purchaseTime), FIELD(isConsumable), FIELD(isFinished));
DESCRIBE(StoreOrders, FIELD(orders));
SERVICE(VantorPurchase);

constexpr const char* storeIsClosed = "The store cannot be reached";

std::string VantorPurchase::FormatPrice(ILocalizationManager& texts, double dollars) {
    // Rounded to whole cents before the split, because a product of doubles can land just below
    // the whole number: 19.99 gives 1999, and so 19 and 99.
    const int64_t cents = std::llround(dollars * 100);
    return texts.getLocalizedTextWithArgs("PRICE_IN_DOLLARS", {cents / 100, cents % 100});
}

void VantorPurchase::InitializeByContext(IContext& context) {
    _context = &context;
    _center = context.Resolve<NotificationCenter>();
    _standIns = context.Resolve<StandIns>();
    _store.Load(context, "store");
}

// The store is an app on the device, so this works offline too.
void VantorPurchase::setupService() {
    _isReady = StandIns::Succeeds(StandIn::Billing);
    if (!_isReady) return _center->Post(vantorCommon::NOTIFICATION_BILLING_INITIALIZE_FAILED, storeIsClosed);
    _center->Post(vantorCommon::NOTIFICATION_BILLING_INITIALIZE_SUCCEEDED);
    // These were paid for but never finished, perhaps because the game ended first, so their
    // receipts are sent once more.
    for (const StoreOrder& order : _store->orders) {
        if (!order.isFinished) Deliver(order);
    }
}

bool VantorPurchase::acquireProductInformationForProducts(const std::vector<std::string>& productIds) {
    // False means that no notification follows. True only says that one was posted, be it of
    // success or of failure.
    if (!_isReady) return false;
    if (!StandIns::SucceedsOnline(StandIn::Products)) {
        _center->Post(vantorCommon::NOTIFICATION_PURCHASE_PRODUCTINFORMATION_FAILED, storeIsClosed);
        return true;
    }
    const auto texts = _context->Resolve<ILocalizationManager>();
    for (const auto& [uid, item] : _context->Resolve<IConfig>()->Get<IAPStoreMarketItemConfig>()) {
        // An item without a store id of its own is sold under its config uid. Requested ids that
        // match no item are passed over.
        const std::string& id = item->GoogleId.empty() ? uid : item->GoogleId;
        if (std::ranges::count(productIds, id) == 0) continue;
        _products[id] = {texts->getLocalizedText(item->Name, true), texts->getLocalizedText(item->Description, true),
                         item->PriceUsd, FormatPrice(*texts, item->PriceUsd)};
    }
    _center->Post(vantorCommon::NOTIFICATION_PURCHASE_PRODUCTINFORMATION);
    return true;
}

std::optional<std::string> VantorPurchase::productInformation(const std::string& productId) const {
    const Product* product = _products.Find(productId);
    if (!product) return std::nullopt;
    // The price in millionths goes out as a string: 4.99 becomes "4990000".
    const base::Json information{{"priceMicros", std::to_string(std::llround(product->priceUsd * 1e6))},
                                 {"price", product->price},
                                 {"title", product->title},
                                 {"description", product->description},
                                 {"currency", "USD"}};
    return information.dump();
}

bool VantorPurchase::canStartPurchase(const std::string& productId) const {
    // Finished or not, an order blocks its product. A consumable is free again once finishPurchase
    // has erased it, while the others stay owned.
    const bool isOwned = std::ranges::count(_store->orders, productId, &StoreOrder::productId) > 0;
    return _isReady && !isPurchaseActive() && _products.contains(productId) && !isOwned;
}

bool VantorPurchase::beginPurchase(const std::string& productId) {
    if (!canStartPurchase(productId)) return false;
    // Remembered because completePurchase accepts only this product; for another id it posts a
    // failure and leaves this purchase as it is.
    _activeProduct = productId;
    _center->Post(vantorCommon::NOTIFICATION_PURCHASE_ASKUSER, productId);
    return true;
}

base::Async<> VantorPurchase::completePurchase(std::string productId) {
    if (!isPurchaseActive() || productId != _activeProduct) {
        co_return _center->Post(vantorCommon::NOTIFICATION_PURCHASE_FAILED, productId);
    }
    // The exchange lets only the first call open a sheet.
    if (std::exchange(_isAsking, true)) co_return;  // the sheet that is open answers for both
    const Product& product = _products[productId];
    Sheet sheet{.kind = StandIn::Payment};
    sheet.texts = {{"Product", product.title}, {"Description", product.description}, {"Price", product.price}};
    const Answer answer = co_await _standIns->Ask(sheet);
    // The state is reset before the outcome is posted, so that a listener which reacts at once
    // does not meet the remains of this purchase.
    _isAsking = false;
    _activeProduct.clear();
    // The order of the tests matters: PlaceOrder writes to the record, so it may run only after
    // the player has accepted and the connection is there.
    if (answer.outcome != Outcome::Accept || !Connectivity::Reachable || !PlaceOrder(productId)) {
        co_return _center->Post(vantorCommon::NOTIFICATION_PURCHASE_FAILED, productId);
    }
    // PlaceOrder has just appended the order, so it is the last one. Its receipt goes out before
    // the general notice of success.
    Deliver(_store->orders.back());
    _center->Post(vantorCommon::NOTIFICATION_PURCHASE_SUCCEEDED);
}

// The order is on the disk before the game hears of it, so that a game which ends in between still gets it.
bool VantorPurchase::PlaceOrder(const std::string& productId) {
    // Without a list of consumables every product counts as consumable; with one, only those it
    // names.
    _store->orders.push_back({.orderId = "PLAY." + NewGuid(),
                              .productId = productId,
                              .purchaseTime = base::Clock::Now().time_since_epoch().count(),
                              .isConsumable = !_consumables || std::ranges::count(*_consumables, productId) > 0});
    if (_store.Save()) return true;
    // Taken back so that the list in memory matches the disk, and the product does not count as
    // owned after a failed purchase.
    _store->orders.pop_back();
    return false;
}

void VantorPurchase::Deliver(const StoreOrder& order) {
    const base::Json receipt{{"orderId", order.orderId},
                             {"productId", order.productId},
                             {"purchaseTime", order.purchaseTime},
                             {"purchaseToken", PlayMoneyToken(order.orderId, order.productId)}};
    // The receipt is itself JSON, stored as a string within the message, so a listener has to
    // parse twice: first the message, then mReceipt.
    const base::Json message{{"mSku", order.productId}, {"mReceipt", receipt.dump()}, {"mOrderId", order.orderId}};
    _center->Post(vantorCommon::NOTIFICATION_PURCHASE_SUCCEEDED_WITH_RECEIPT, message.dump());
}

void VantorPurchase::finishPurchase(const std::string& productId) {
    const auto order = std::ranges::find(_store->orders, productId, &StoreOrder::productId);
    if (order == _store->orders.end()) {
        return _center->Post(vantorCommon::NOTIFICATION_PURCHASE_CONSUMPTION_FAILED, productId);
    }
    order->isFinished = true;
    // A consumable leaves the record and can be bought again. Other orders stay with isFinished
    // set, which keeps them out of the delivery at setup but not out of a restore.
    if (order->isConsumable) _store->orders.erase(order);
    _center->Post(_store.Save() ? vantorCommon::NOTIFICATION_PURCHASE_CONSUMPTION_SUCCEEDED
                                : vantorCommon::NOTIFICATION_PURCHASE_CONSUMPTION_FAILED,
                  productId);
}

void VantorPurchase::restorePurchases() {
    if (!_isReady || !Connectivity::Reachable) {
        return _center->Post(vantorCommon::NOTIFICATION_RESTORE_FAILED, storeIsClosed);
    }
    // Finished orders are included, unlike in setupService, since a restore is meant to bring back
    // what the player already owns.
    for (const StoreOrder& order : _store->orders) Deliver(order);
    _center->Post(vantorCommon::NOTIFICATION_RESTORE_SUCCEEDED);
}

void VantorPurchase::forceConsumeAllPurchases() {
    // Forgets products that are not consumable as well, so nothing counts as owned afterwards. No
    // notification is posted.
    _store->orders.clear();
    _store.Save();
}

}  // namespace Zelk
