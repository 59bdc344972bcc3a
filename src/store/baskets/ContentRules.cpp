/*
 * Checks the config rows of baskets: that their references lead to existing products, rewards,
 * sprites and texts, and that the fields a basket can't do without are filled.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Shop.h"
#include "config/tables/Store.h"

namespace Zelk {

static void CheckBaskets(TablesCheck& check) {
    check.Refers<IAPBasketConfig>({{"MarketItemUid", Named::RowOf<IAPStoreMarketItemConfig>},
                                   {"Reward", Named::Reward},
                                   {"RandomizedReward", Named::Reward},
                                   {"Thumbnail", Named::Sprite},
                                   {"Title", Named::Text},
                                   {"Subtitle", Named::Text},
                                   {"NotificationTitle", Named::Text},
                                   {"NotificationDescription", Named::Text}});
    check.Each<IAPBasketConfig>([](const IAPBasketConfig&, RowCheck& row) {
        // RandomizedReward isn't demanded: without candidates DrawBasketExtra adds nothing to the
        // day's gift.
        row.NeedSet({"MarketItemUid", "Reward"});
        row.NeedPositive({"DaysDuration"});
    });
}
CONTENT_RULE(CheckBaskets);

}  // namespace Zelk
