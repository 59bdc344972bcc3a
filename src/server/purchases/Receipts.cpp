// Checks the receipts of the stand-in store, and remembers whose each order is.
#include "protocol/backend/Receipts.h"

#include "config/tables/Store.h"
#include "player/database/DataModels.h"
#include "protocol/store/PlayMoneyReceipt.h"
#include "server/Handlers.h"
#include "server/tables/GameTables.h"

namespace Zelk::server {

// An order outlives its buyer's account, or another player could use its receipt then.
SERVER_TABLES("orders", R"(
    CREATE TABLE orders (order_id TEXT PRIMARY KEY, product_id TEXT NOT NULL,
        profile_id TEXT REFERENCES accounts ON DELETE SET NULL);
    CREATE INDEX orders_by_buyer ON orders (profile_id);
)");
SERVER_TABLES("orders 2", "ALTER TABLE orders ADD COLUMN is_given_up INTEGER NOT NULL DEFAULT 0");
PAID_FOR(orders, profile_id);

namespace {

std::shared_ptr<const IAPStoreMarketItemConfig> ProductOf(Call& call, const std::string& productId) {
    for (const auto& [uid, product] : GameTables::Of(call).Get<IAPStoreMarketItemConfig>()) {
        if (!productId.empty() && product->GoogleId == productId) return product;
    }
    return nullptr;
}

// The device's store sells what lasts only once. So whoever has started anew there, or deleted his account, gets it
// back by its receipt, though the server takes him for somebody else.
void HandOverWhatLasts(Call& call, const BCReceiptData& receipt) {
    call.db.Run(R"(UPDATE orders SET profile_id = ?, is_given_up = 0
                   WHERE order_id = ? AND product_id = ? AND (is_given_up OR profile_id IS NULL))",
                call.Sender(), receipt.orderId, receipt.productId);
}

// Its buyer may ask again and is told that it is good, for the first reply may have been lost. His save knows whether
// he has got the goods.
TransactionDetail Judge(Call& call, const BCReceiptData& receipt) {
    constexpr size_t longestOrderId = 128;
    TransactionDetail detail;
    detail.TransactionId = receipt.orderId;
    detail.ProductId = detail.ItemId = receipt.productId;
    detail.Quantity = 1;
    const auto refuse = [&](TransactionResultError code, const char* why) {
        detail.TransactionResultCode = int(code);
        detail.ErrorMessage = why;
        return detail;
    };

    const bool isGenuine = !receipt.orderId.empty() && receipt.orderId.size() <= longestOrderId &&
                           receipt.token == PlayMoneyToken(receipt.orderId, receipt.productId);
    if (!isGenuine) return refuse(TransactionResultError::ResultFailedAppstoreError, "the store knows no such order");
    const auto product = ProductOf(call, receipt.productId);
    if (!product) return refuse(TransactionResultError::ResultFailedProductNotFound, "there is no such product");
    if (ProductType(product->ProductType) == ProductType::NonConsumable) HandOverWhatLasts(call, receipt);

    const bool isNew = call.db.Run("INSERT OR IGNORE INTO orders (order_id, product_id, profile_id) VALUES (?, ?, ?)",
                                   receipt.orderId, receipt.productId, call.Sender());
    detail.Processed = call.db
                           .First("SELECT 1 FROM orders WHERE order_id = ? AND product_id = ? AND profile_id = ?",
                                  receipt.orderId, receipt.productId, call.Sender())
                           .has_value();
    return isNew ? detail : refuse(TransactionResultError::ResultFailedAlreadyProcessed, "this order is known");
}

BCIapData VerifyPurchase(Call& call, const BCVerifyPurchaseInput& input) {
    const TransactionDetail detail = Judge(call, input.receiptData);
    BCIapData reply;
    reply.store = input.storeId;
    reply.transactionSummary = TransactionSummary{.processedCount = detail.Processed ? 1 : 0,
                                                  .unprocessedCount = detail.Processed ? 0 : 1,
                                                  .transactionDetails = std::vector{detail}};
    return reply;
}

// Two devices may both have bought while only one of their saves survives. The game pays what that one lacks.
std::vector<BCOrder> ListOrders(Call& call, const BCNothing&) {
    std::vector<BCOrder> orders;
    for (const Row& row :
         call.db.Rows("SELECT order_id, product_id FROM orders WHERE profile_id = ? AND NOT is_given_up ORDER BY rowid",
                      call.Sender())) {
        orders.push_back({row.Text(0), row.Text(1)});
    }
    return orders;
}

// Whoever starts anew gives up what he has bought too. What lasts can still be restored from the device's store.
void GiveOrdersUp(Call& call, const std::string& profileId) {
    call.db.Run("UPDATE orders SET is_given_up = 1 WHERE profile_id = ?", profileId);
}

}  // namespace

SERVER_CALL(Backend::VerifyPurchase, VerifyPurchase);
SERVER_CALL(Backend::ListOrders, ListOrders);
SERVER_HOOK(ProgressReset, GiveOrdersUp);

}  // namespace Zelk::server
