#pragma once

#include "services/store/VantorPurchase.h"
#include "store/purchases/Product.h"

namespace Zelk {

// The game's side of the device's store: it sets billing up, asks for prices, and turns the store's notifications into
// events.
class VantorIapImplementation : public base::Object {
public:
    static constexpr int MaxFailedReTryCount = 3;

    explicit VantorIapImplementation(IContext& context);

    base::Event<const std::vector<ProductData>&> OnInitializedEvent;
    base::Event<const Order&> OnPurchaseProcessedEvent;     // also for orders that an earlier run has left unfinished
    base::Event<const std::string&> OnPurchaseFailedEvent;  // with the product's id; a cancel looks the same
    base::Event<> OnUnreadableReceiptEvent;

    void AddProduct(const ProductData& product) { _products[product.StoreSpecificId] = product; }
    // Sets billing up if it is not, and asks for the prices. Each of the two is tried three times.
    void Initialize();
    bool IsInitialized() const { return _ready && _billing == Billing::Ready; }

    StarPurchaseState InitiatePurchase(const std::string& productId);
    bool IsAskingForPayment() const { return _store->isPurchaseActive(); }
    void ConfirmPendingPurchase(const Order& order);
    // All that the player owns is delivered again before this is done.
    base::Async<bool> RestoreTransactions();

private:
    enum class Billing { None, Starting, Ready };

    void Observe(const char* name, void (VantorIapImplementation::*handler)(const std::string&));
    void OnBillingReady(const std::string&);
    void OnBillingFailed(const std::string& why);
    void RequestProducts();
    void OnProductInformation(const std::string&);
    void OnProductInformationFailed(const std::string& why);
    void OnAskUser(const std::string& productId);
    void OnReceipt(const std::string& message);
    void OnFailed(const std::string& productId);
    void OnConsumed(const std::string& productId);
    void OnConsumptionFailed(const std::string& productId);
    void OnRestored(const std::string&) { _isRestored = true; }
    void OnRestoreFailed(const std::string& why);

    base::Ref<VantorPurchase> _store;
    base::Ref<NotificationCenter> _center;
    base::OrderedMap<std::string, ProductData> _products;  // by the store's ids
    Billing _billing = Billing::None;
    int _failedRetry = MaxFailedReTryCount;
    bool _isRequesting = false, _ready = false;
    std::optional<bool> _isRestored;
};

}  // namespace Zelk
