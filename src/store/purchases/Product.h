#pragma once

#include "config/tables/Store.h"
#include "player/database/DataModels.h"
#include "player/wallet/CurrencyDictionary.h"

namespace Zelk {

// What the Type of a product's row says that it gives.
ENUM(IapType, RegularCurrency, PremiumCurrency, Other);

// How the start of a purchase has gone.
ENUM(StarPurchaseState, Success, NotInitialized, NoInternet, InProgress, CantStartPurchase);

// A product as the device's store describes it. Its ID is the uid of its row; the store knows only its StoreSpecificId.
using ProductData = ProductDataModel;

// What the player has paid for. Whoever has the receipt can claim the goods, so it never goes into a log.
struct Order {
    std::string StoreSpecificId, TransactionID, Receipt;

    std::string ToString() const { return "Product:(txid:" + TransactionID + " - " + StoreSpecificId + ")"; }
};

// What a product gives, in the order of its row. Of two entries for the same thing the later one counts.
CurrencyDictionary GoodsOf(const IAPStoreMarketItemConfig& product);

}  // namespace Zelk
