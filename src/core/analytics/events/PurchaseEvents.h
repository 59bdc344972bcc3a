#pragma once

#include "core/analytics/Analytics.h"

namespace Zelk {

// The four stages of a purchase. `status` is "success" or "fail".
BaseEvent IAPClickedEvent(std::string_view source, std::string_view id);
BaseEvent IAPNativeDialogCallBackReceivedEvent(std::string_view status, std::string_view id,
                                               const base::Text& failureReason = {});
BaseEvent IAPVerificationEvent(std::string_view status, std::string_view id);
BaseEvent IAPResultEvent(std::string_view status, std::string_view id, const base::Text& failureReason = {});

// One verified purchase, for Analytics::LogIapCurrency.
struct IAPPurchaseEvent {
    // What the store has signed, from the receipt's "Payload". A receipt of another form has neither.
    struct SignedData {
        base::Text PurchaseDataJson, Signature;
    };

    std::string EventId;       // the store's transaction
    double Price = 0;          // in US dollars
    double LocalizePrice = 0;  // in IsoCurrency
    std::string ProductId, StoreProductId, ProductFamily;
    int Amount = 1;
    std::string Receipt, IsoCurrency, PurchaseSource;
    std::string PurchasePathString = "[]";
    int Retries = 0;

    BaseEvent ToEvent() const;  // "iap", which leaves the receipt out
    SignedData UnpackReceipt() const;
};

// Starts and installs that came through a shared link.
BaseEvent DeepLinkReceivedEvent(std::string_view feature, std::string_view url);
BaseEvent PoiInstallEvent(std::string_view poiUid, std::string_view senderUid);
BaseEvent ArtSelfieInstallEvent();
BaseEvent ReplayInstall(std::string_view levelUid, std::string_view senderUid);

}  // namespace Zelk
