/*
 * Works out what a product gives from the type of its row: an amount of one currency, or the
 * rewards it lists.
 */
#include "store/purchases/Product.h"

#include "core/log/BDebug.h"

namespace Zelk {

CurrencyDictionary GoodsOf(const IAPStoreMarketItemConfig& product) {
    CurrencyDictionary goods;
    switch (IapType(product.Type)) {
    case IapType::RegularCurrency:
        goods["regular"] = product.Amount;
        break;
    case IapType::PremiumCurrency:
        goods["premium"] = product.Amount;
        break;
    case IapType::Other:
        // A row of this type without rewards is logged and gives an empty dictionary.
        if (!product.RewardOrdered) {
            BDebug::LogError(LogCat::Iap, "RewardOrdered is missing in ${}", product.Uid);
            break;
        }
        for (const auto& entry : product.RewardOrdered->Reward) goods[entry.Uid] = entry.Count;
    }
    return goods;
}

}  // namespace Zelk
