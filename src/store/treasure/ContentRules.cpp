#include "config/rules/TablesCheck.h"
#include "config/tables/Shop.h"
#include "config/tables/Store.h"

namespace Zelk {

static void CheckEndlessTreasures(TablesCheck& check) {
    check.Refers<EndlessTreasureConfig>({{"TreasuresList.Reward", Named::Reward},
                                         {"TreasuresList.StoreItemUid", Named::RowOf<IAPStoreMarketItemConfig>}});
    check.Each<EndlessTreasureConfig>([](const EndlessTreasureConfig& treasure, RowCheck& row) {
        row.NeedSet({"TreasuresList", "TreasuresList.Uid"});
        // The save knows how far the player has come by the Uid of a step.
        for (const auto& step : treasure.TreasuresList) row.NeedUnique(treasure.Uid + " " + step.Uid, "TreasuresList");
    });
}
CONTENT_RULE(CheckEndlessTreasures);

}  // namespace Zelk
