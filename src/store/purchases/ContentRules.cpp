/*
 * Declares which fields of IAPStoreMarketItemConfig name something defined elsewhere, such as a
 * text, a sprite or a reward, and then tests the values of each row by themselves. A row that
 * breaks a demand is reported with a message.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Store.h"

namespace Zelk {

static void CheckProducts(TablesCheck& check) {
    check.Refers<IAPStoreMarketItemConfig>({{"Name", Named::Text},
                                            {"Description", Named::Text},
                                            {"DiscountOfId", Named::Text},
                                            {"Icon", Named::Sprite},
                                            {"IconPrefab", Named::View},
                                            {"RewardOrdered.Reward.Uid", Named::RewardItem},
                                            {"RewardOrdered.Expression", Named::Condition},
                                            {"SocialSharedReward", Named::Reward}});
    check.Each<IAPStoreMarketItemConfig>([](const IAPStoreMarketItemConfig& product, RowCheck& row) {
        row.NeedNotNegative({"Order", "Amount", "PriceUsd"});
        row.NeedSet({"AmazonId", "AppleId", "GoogleId", "WindowsId"});
        // IapManager looks products up by this id and takes the first match, so of two rows that
        // share it one would not be found.
        row.NeedUnique(product.GoogleId, "GoogleId");
        for (const auto& [field, value] : {std::pair("ProductType", product.ProductType), {"Type", product.Type}}) {
            row.Demand(value >= 0 && value <= 2, field,
                       "{1} is not defined for int {2} on {0}. The enum is int defined for IAPStoreMarketItemConfig",
                       field, value);
        }
        // Only the category "others" needs a reward here. A row in it with an empty reward uid
        // passes if it has an expression, and a row of another category passes with no
        // RewardOrdered at all.
        const auto& reward = product.RewardOrdered;
        const bool givesSomething = reward && (!reward->Reward.empty() || !reward->Expression.empty());
        row.Demand(product.Category != "others" || givesSomething, "RewardOrdered",
                   "Reward is null for IAPStoreMarketItemConfig {0}");
        row.Demand(!product.Icon.empty() || !product.IconPrefab.empty(), "",
                   "Icon and IconPrefab is not set for IAPStoreMarketItemConfig {0}");
    });
}
CONTENT_RULE(CheckProducts);

}  // namespace Zelk
