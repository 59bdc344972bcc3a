/*
 * Checks the shop's tables for rows that do not hold together. Each of the three functions is
 * registered as a content rule. For a table it first names the fields that refer to texts,
 * sprites, views, conditions or other rows, and then goes through the rows to see what must be set
 * and which values fit each other. The rules share no state and do not depend on one another's
 * order.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Boosters.h"
#include "config/tables/Shop.h"
#include "config/tables/Store.h"

namespace Zelk {

static void CheckStoreTabs(TablesCheck& check) {
    check.Refers<IAPCategoryConfig>({{"Thumbnail", Named::Sprite}});
    check.Each<IAPCategoryConfig>([](const IAPCategoryConfig&, RowCheck& row) {
        row.NeedNotNegative({"Order"});
        row.NeedSet({"Thumbnail"});
    });
    check.Refers<IAPPromotionConfig>({{"Prefab", Named::View}, {"Expression", Named::Condition}});
    check.Each<IAPPromotionConfig>(
        [](const IAPPromotionConfig&, RowCheck& row) { row.NeedSet({"Expression", "Prefab"}); });

    check.Refers<IAPStoreCategoryConfig>({{"Title", Named::Text},
                                          {"TabName", Named::Text},
                                          {"Predicate", Named::Condition},
                                          {"Items.Predicate", Named::Condition},
                                          {"Items.Prefab", Named::View},
                                          {"Items.BadgePrefab", Named::View}});
    check.Each<IAPStoreCategoryConfig>([](const IAPStoreCategoryConfig& tab, RowCheck& row) {
        // Type 0 is sold for money, 3 is a VIP product, and 99 is not looked up at all. Every
        // other number, 0 included, takes the lookup in the three store tables below.
        constexpr int market = 0, vip = 3, generic = 99;
        row.NeedOneOf(tab.Uid, "", {"regular", "featured", "premium", "boosts", "vip"});
        row.NeedSet({"Items", "Icon"});
        // With one, the tab shows the wheel, which not every tab should.
        const bool takesMoney = std::ranges::count(tab.Items, market, &PBConfig::IAPStoreItemConfig::Type) > 0;
        // A warning and not a demand, since a tab may rightly have none. Tabs without an item of
        // type 0 are not asked.
        if (takesMoney && tab.PromotionUid.empty())
            row.Warn("", "PromotionUid is not set for IAPStoreCategoryConfig " + tab.Uid);
        row.NeedNotNegative({"Order", "NumColumns"});
        for (const auto& item : tab.Items) {
            const std::string& uid = item.ItemUid;
            // A VIP item has a table of its own. The next line then skips it, for the store tables
            // need not know its uid and the demand would report it as missing.
            if (item.Type == vip) row.Names(Named::RowOf<VIPProductsConfg>, uid, "Items");
            if (item.Type == vip || item.Type == generic) continue;
            // One of the three tables is enough. The item's type is not compared with the table
            // that has it, so an item of type 0 that exists only as a virtual pack passes too.
            row.Demand(row.Exists<IAPStoreMarketItemConfig>(uid) || row.Exists<IAPStoreVirtualItemPackConfig>(uid) ||
                           row.Exists<IAPStoreVirtualItemConfig>(uid),
                       "Items",
                       "Item {1} can't be found in IAPStoreMarketItemConfig, IAPStoreVirtualItemPackConfig or "
                       "IAPStoreVirtualItemConfig for IAPStoreCategoryConfig",
                       uid);
        }
    });
}
CONTENT_RULE(CheckStoreTabs);

static void CheckVirtualItems(TablesCheck& check) {
    check.Refers<IAPStoreVirtualItemConfig>({{"Name", Named::Text},
                                             {"Description", Named::Text},
                                             {"Icon", Named::Sprite},
                                             {"Price.Currencies", Named::RowOf<ResourcesConfig>},
                                             {"Reward.Currencies", Named::RewardItem},
                                             {"Reward.Resources", Named::RewardItem},
                                             {"Reward.Boosters", Named::RewardItem},
                                             {"Reward.Expression", Named::Condition}});
    check.Each<IAPStoreVirtualItemConfig>([](const IAPStoreVirtualItemConfig& item, RowCheck& row) {
        row.NeedSet({"Icon", "Price", "Price.Currencies", "Reward"});
        const auto& reward = item.Reward;
        // A missing reward does not count here, as NeedSet above already asks for it. One filled
        // field is enough: a reward with only boosters passes, and one with all four empty gives
        // nothing.
        const bool givesNothing = reward && reward->Expression.empty() && reward->Currencies.empty() &&
                                  reward->Resources.empty() && reward->Boosters.empty();
        // Both demands rest on the same condition, so an empty reward fails the two together.
        row.Demand(!givesNothing, "Reward", "Reward Expression not set for IAPStoreVirtualItemConfig Reward {0}");
        row.Demand(!givesNothing, "Reward", "Reward Currencies are not set for IAPStoreVirtualItemConfig Reward {0}");
    });
    check.Each<ResourceExchangeConfig>(
        [](const ResourceExchangeConfig&, RowCheck& row) { row.NeedNotNegative({"ByPremium"}); });
}
CONTENT_RULE(CheckVirtualItems);

static void CheckVirtualPacks(TablesCheck& check) {
    check.Refers<IAPStoreVirtualItemPackConfig>({{"Name", Named::Text},
                                                 {"Description", Named::Text},
                                                 {"Icon", Named::Sprite},
                                                 {"ItemUid", Named::RewardItem},
                                                 {"Packs.Price.Currencies", Named::RowOf<ResourcesConfig>}});
    check.Each<IAPStoreVirtualItemPackConfig>([](const IAPStoreVirtualItemPackConfig& pack, RowCheck& row) {
        constexpr int ofResources = 0, ofBoosters = 1;
        // Only 0 and 1 pass; a 2 is reported with its number.
        row.Demand(pack.Type == ofResources || pack.Type == ofBoosters, "Type",
                   "StorePackType is not defined for int {1} on {0}. The enum is int defined for "
                   "IAPStoreVirtualItemPackConfig",
                   pack.Type);
        // Finds a booster that is entered as a resource: type 0 fails if BoosterConfig has a row
        // for the ItemUid. Type 1 passes here whatever the ItemUid is.
        row.Need(pack.Type != ofResources || !row.Exists<BoosterConfig>(pack.ItemUid), "Type", "needs 1 for a booster");
        row.NeedSet({"ItemUid", "Icon", "Packs", "Packs.Price", "Packs.Price.Currencies"});
    });
}
CONTENT_RULE(CheckVirtualPacks);

}  // namespace Zelk
