/*
 * Ties the members of the purchase messages to their keys and writes a checked purchase as one
 * line of text. Some members of TransactionDetail are listed under two spellings, which both lead
 * to the same member. TransactionSummary::ToString gives the counts and calls
 * TransactionDetail::ToString for the first detail only.
 */
#include "protocol/backend/Receipts.h"

#include <fmt/format.h>

namespace Zelk {

DESCRIBE(CurrencyReward, FIELD(bar), FIELD(coinMultiplier));
DESCRIBE(TransactionRewards, FIELD(extra), FIELD(currency));
DESCRIBE(ExtraData, FIELD(appleReceipt));
// Six members stand here twice, once in camel case and once with underscores: productId and
// product_id both mean ProductId. The underscored entry is the one marked as the second key, and a
// change to either must keep the pair on one member.
DESCRIBE(TransactionDetail, FIELD(TransactionId).Named("transactionId"),
         FIELD(TransactionId).Named("transaction_id").Marked("second key"), FIELD(ItemId).Named("itemId"),
         FIELD(TransactionResultCode).Named("transactionResultCode"), FIELD(Processed).Named("processed"),
         FIELD(Duplicated).Named("duplicated"), FIELD(OriginalTransactionId).Named("originalTransactionId"),
         FIELD(OriginalTransactionId).Named("original_transaction_id").Marked("second key"),
         FIELD(Quantity).Named("quantity"), FIELD(PurchaseDateMs).Named("purchaseDateMs"),
         FIELD(PurchaseDateMs).Named("purchase_date_ms").Marked("second key"), FIELD(ProductId).Named("productId"),
         FIELD(ProductId).Named("product_id").Marked("second key"), FIELD(PurchaseDate).Named("purchaseDate"),
         FIELD(PurchaseDate).Named("purchase_date").Marked("second key"),
         FIELD(OriginalPurchaseDate).Named("originalPurchaseDate"),
         FIELD(OriginalPurchaseDate).Named("original_purchase_date").Marked("second key"),
         FIELD(Rewards).Named("rewards"), FIELD(ErrorMessage).Named("errorMessage"));
DESCRIBE(TransactionSummary, FIELD(processedCount), FIELD(unprocessedCount), FIELD(transactionDetails), FIELD(extra));
DESCRIBE(BCIapData, FIELD(resultCode), FIELD(errorMessage), FIELD(store), FIELD(transactionSummary),
         FIELD(server_time));
DESCRIBE(BCReceiptData, FIELD(productId), FIELD(orderId), FIELD(token), FIELD(includeSubscriptionCheck));
DESCRIBE(BCSealedReceiptData, FIELD(receipt), FIELD(includeSubscriptionCheck));
DESCRIBE(BCVerifySealedPurchaseInput, FIELD(storeId), FIELD(receiptData));
DESCRIBE(BCVerifyPurchaseInput, FIELD(storeId), FIELD(receiptData));
DESCRIBE(BCOrder, FIELD(OrderId), FIELD(ProductId));

std::string TransactionDetail::ToString() const {
    // A processed detail with ids t1 and p1, code 0, quantity 1 and no date or error gives "txid:
    // t1 pid:p1 processed:True code:0 qty:1 date: error:".
    return fmt::format("txid: {} pid:{} processed:{} code:{} qty:{} date:{} error:{}", TransactionId, ProductId,
                       Processed ? "True" : "False", TransactionResultCode, Quantity, PurchaseDate, ErrorMessage);
}

std::string TransactionSummary::ToString() const {
    // An absent list counts as 0 details, and that count also keeps front() from being called on a
    // missing or empty list.
    const size_t details = transactionDetails ? transactionDetails->size() : 0;
    // The two counts are printed as received and need not match the list. With 0 processed, 2
    // unprocessed and no list the text is "Summary(process:0 unprocess:2 details:0 first:)".
    return fmt::format("Summary(process:{} unprocess:{} details:{} first:{})", processedCount, unprocessedCount,
                       details, details > 0 ? transactionDetails->front().ToString() : "");
}

}  // namespace Zelk
