#pragma once

#include "core/text/ILocalizationManager.h"
#include "services/platform/NotificationCenter.h"
#include "services/platform/PlatformRecord.h"
#include "services/platform/StandIns.h"

namespace Zelk {

// A purchase that is paid, and that the game has not finished yet.
struct StoreOrder {
    DESCRIBED;
    std::string orderId, productId;
    int64_t purchaseTime = 0;  // milliseconds since 1970
    bool isConsumable = true;
    bool isFinished = false;  // only what is not consumable stays after that
};

struct StoreOrders {
    DESCRIBED;
    std::vector<StoreOrder> orders;
};

// The device's store, which takes play money for the rows of IAPStoreMarketItemConfig. A product's id is its GoogleId,
// or its Uid where it has none. The answers come through the NotificationCenter:
//
//     setupService                            BILLING_INITIALIZE_SUCCEEDED, then each unfinished receipt; or …_FAILED
//     acquireProductInformationForProducts    PURCHASE_PRODUCTINFORMATION or …_FAILED
//     beginPurchase                           PURCHASE_ASKUSER
//     completePurchase, which shows the sheet PURCHASE_SUCCEEDED_WITH_RECEIPT or PURCHASE_FAILED
//     finishPurchase                          PURCHASE_CONSUMPTION_SUCCEEDED or …_FAILED
//
// A receipt's "mReceipt" is the JSON text of "orderId", "productId", "purchaseTime" and "purchaseToken".
class VantorPurchase : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    void setupService();
    // Until this is called, every product is consumable.
    void defineConsumableSKUs(std::vector<std::string> skus) { _consumables = std::move(skus); }
    void stopUsingService() { _isReady = false; }  // until it is set up again
    bool acquireProductInformationForProducts(const std::vector<std::string>& productIds);
    // JSON with "priceMicros", "price", "title", "description" and "currency"; nothing for a product not acquired.
    std::optional<std::string> productInformation(const std::string& productId) const;

    // One purchase at a time, and none of a product that is still unfinished or owned.
    bool canStartPurchase(const std::string& productId) const;
    bool beginPurchase(const std::string& productId);
    base::Async<> completePurchase(std::string productId);
    void finishPurchase(const std::string& productId);
    bool isPurchaseActive() const { return !_activeProduct.empty(); }
    bool isPurchaseActive(const std::string& productId) const {
        return isPurchaseActive() && _activeProduct == productId;
    }
    // What is paid and not used up.
    const std::vector<StoreOrder>& getVolatileInventory() const { return _store->orders; }

    // Delivers all that the player owns again, then RESTORE_SUCCEEDED; or RESTORE_FAILED.
    void restorePurchases();
    void forceConsumeAllPurchases();
    std::string getAppstoreName() const { return "play money"; }
    // As the player's language writes it: "$2.99", "2,99 $".
    static std::string FormatPrice(ILocalizationManager& texts, double dollars);

private:
    struct Product {
        std::string title, description;
        double priceUsd = 0;
        std::string price;
    };
    bool PlaceOrder(const std::string& productId);
    void Deliver(const StoreOrder& order);

    base::Ref<IContext> _context;
    base::Ref<NotificationCenter> _center;
    base::Ref<StandIns> _standIns;
    PlatformRecord<StoreOrders> _store;
    base::OrderedMap<std::string, Product> _products;
    std::optional<std::vector<std::string>> _consumables;
    std::string _activeProduct;
    bool _isReady = false, _isAsking = false;
};

}  // namespace Zelk
