/*
 * Declares how a purchase is put to the backend for checking and what it answers. Two endpoints
 * call the same operation and share the reply BCIapData; they differ in the receipt, which is
 * either a product, order and token or one sealed text. The outcome lies in layers: a result code,
 * then an optional summary, then an optional list of details. ListOrders needs no input and takes
 * its list from a path inside the reply.
 */
#pragma once

#include "protocol/backend/Endpoint.h"

namespace Zelk {

// The numbers are written out because TransactionResultCode holds them as a plain int, so they
// must not shift when a name is added. 101 has no name here.
ENUM(TransactionResultError, NoError = 0, ResultFailedAlreadyProcessed = 100, ResultFailedAppstoreError = 102, ResultFailedProductNotFound = 103, ResultFailedConfigurationError = 104, ResultFailedRequestError = 105);

struct CurrencyReward {
    DESCRIBED;
    int bar = 0, coinMultiplier = 0;
};

struct TransactionRewards {
    DESCRIBED;
    std::string extra;
    CurrencyReward currency;
};

struct ExtraData {
    DESCRIBED;
    std::string appleReceipt;
};

// A detail left at its defaults has code 0, the same as NoError, but Processed is false. The code
// alone therefore does not show that a purchase went through.
struct TransactionDetail {
    DESCRIBED;
    std::string TransactionId, ItemId;
    int TransactionResultCode = 0;  // a TransactionResultError
    bool Processed = false, Duplicated = false;
    std::string OriginalTransactionId;
    int Quantity = 0;
    int64_t PurchaseDateMs = 0;
    std::string ProductId, PurchaseDate, OriginalPurchaseDate;
    std::optional<TransactionRewards> Rewards;
    std::string ErrorMessage;

    std::string ToString() const;
};

struct TransactionSummary {
    DESCRIBED;
    int processedCount = 0, unprocessedCount = 0;
    // Absent and empty are different here, though ToString counts 0 for both.
    std::optional<std::vector<TransactionDetail>> transactionDetails;
    std::optional<ExtraData> extra;

    std::string ToString() const;
};

// What the backend has found in a receipt.
struct BCIapData {
    DESCRIBED;
    int64_t resultCode = 0;
    std::string errorMessage, store;
    // Has to be tested before use, since a reply may come with only a code and a message.
    std::optional<TransactionSummary> transactionSummary;
    int64_t server_time = 0;
};

struct BCReceiptData {
    DESCRIBED;
    std::string productId, orderId, token;
    bool includeSubscriptionCheck = false;
};

struct BCVerifyPurchaseInput {
    DESCRIBED;
    std::string storeId;
    BCReceiptData receiptData;
};

// The other store hands over one sealed text.
struct BCSealedReceiptData {
    DESCRIBED;
    std::string receipt;
    bool includeSubscriptionCheck = false;
};

struct BCVerifySealedPurchaseInput {
    DESCRIBED;
    std::string storeId;
    BCSealedReceiptData receiptData;
};

// One whose receipt was good.
struct BCOrder {
    DESCRIBED;
    std::string OrderId, ProductId;
};

namespace Backend {

// Its operation is that of VerifyPurchase; only the type of receiptData sets the two apart.
inline constexpr Endpoint<BCVerifySealedPurchaseInput, BCIapData> VerifySealedPurchase{
    "VerifyPurchase", EndpointInfo::Operation, EndpointInfo::Unchecked};
inline constexpr Endpoint<BCVerifyPurchaseInput, BCIapData> VerifyPurchase{"VerifyPurchase", EndpointInfo::Operation,
                                                                           EndpointInfo::Unchecked};
// All that the player has paid, on whichever device.
inline constexpr Endpoint<BCNothing, std::vector<BCOrder>> ListOrders{"ListOrders", EndpointInfo::Script,
                                                                      EndpointInfo::Checked, "response.orders"};

}  // namespace Backend

}  // namespace Zelk
