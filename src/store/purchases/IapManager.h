#pragma once

#include "base/Hold.h"
#include "config/IConfig.h"
#include "hud/frame/IPurchaseRestorer.h"
#include "player/wallet/Rewards.h"
#include "player/wallet/TransactionTag.h"
#include "store/purchases/VantorIapImplementation.h"

namespace Zelk {

class BrainCloudManager;
struct TransactionDetail;
struct TransactionSummary;

// Pending: the money is gone and the server has not answered. The goods follow by themselves.
ENUM(PurchaseOutcome, Paid, Failed, Pending);

struct PurchaseResult {
    PurchaseOutcome outcome = PurchaseOutcome::Failed;
    Granted goods = {};
};

// Owns all purchases for money. Each order goes the same way, whether it was just placed or is left from an earlier
// run: the server checks its receipt, its goods and its id go into one save, and once that is on the disk the store
// may forget it. Orders belong to the account: a save that lacks one, since it comes from another device, gets it.
// Features sell through IapPurchaseProcessor, and ask here for prices.
class IapManager : public base::Service,
                   public IContextInitializable,
                   public IContextReleasable,
                   public IPurchaseRestorer {
public:
    static constexpr int FailedRecoveryLimit = 3;  // new sessions for one validation

    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;

    // --- The catalogue ---
    base::Event<> CatalogueChanged;  // by a new table or by the store's answer
    // Null if it is not for sale. Until the store answers, the price is its last one, or the table's in dollars.
    const ProductData* GetPurchasableItemByConfigId(std::string_view uid) const { return _items.Find(uid); }
    // Those that the store has confirmed, by their Order.
    std::vector<ProductData> GetPurchasableItems(std::string_view category) const;
    // Null, and logged, if there is no such row.
    std::shared_ptr<const IAPStoreMarketItemConfig> GetIapConfig(std::string_view uid) const;

    // --- Buying ---
    bool Ready() const { return _store && _store->IsInitialized(); }
    void ConnectToStore();
    void ReInitialize();  // asks the store again
    bool HasPurchaseInProgress() const { return _started.has_value(); }
    bool IsOnItsWay(std::string_view uid) const;  // it was paid for, and the server has yet to answer
    // Ends exactly once, and only by what becomes of that product.
    base::Async<PurchaseResult> InitiatePurchase(const std::string& uid, std::string transactionTag,
                                                 std::string purchaseSource);
    base::Async<std::optional<bool>> RestorePurchases() override;

    // With the uids of the products that were paid while nobody waited for them. Their goods have the tag "IAP".
    base::Event<const std::vector<std::string>&> PaidUnasked;

    // What was paid belongs to the account, and the save of another device may have replaced the one that had it.
    // False if the server has not told of them.
    base::Async<bool> PayOrdersOfAccount();

private:
    struct Started {
        std::string productId, transactionTag;
        std::string orderId = {};  // empty until the player has paid
        base::Promise<PurchaseResult> result = {};
    };
    struct OpenOrder {
        Order order;
        base::Async<> settling = {};  // done: it is parked
        int renewals = 0;
    };

    void BuildCatalogue();
    void OnStoreAnswered(const std::vector<ProductData>& products);
    const ProductData* FindByStoreId(std::string_view productId) const;

    void OnPurchaseFailed(const std::string& productId);
    void OnUnreadableReceipt();
    void EndStarted(PurchaseResult result);

    void OnOrder(const Order& order);
    void OnSignedIn();
    void RetryParkedOrders();
    base::Async<> RetryLater();
    base::Async<> Settle(Order order);
    base::Async<std::optional<TransactionSummary>> Validate(Order order);
    base::Async<bool> RenewSession();
    bool IsPaid(const Order& order) const;
    bool IsAwaited(const Order& order) const { return _started && _started->orderId == order.TransactionID; }
    Granted Pay(const Order& order, const ProductData& product);
    void ReportPurchase(const Order& order, const ProductData& product);

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    base::Ref<BrainCloudManager> _backend;
    std::unique_ptr<VantorIapImplementation> _store;  // null once it is released

    base::OrderedMap<std::string, ProductData> _items;  // by uid
    std::vector<std::string> _confirmedUids;

    std::optional<Started> _started;
    std::string _purchaseSource;                           // of the last one that was started
    base::OrderedMap<std::string, OpenOrder> _openOrders;  // by their ids
    base::Async<> _retrying;
    int _signIns = 0, _payments = 0;
    bool _hasScreen = false;
};

}  // namespace Zelk
