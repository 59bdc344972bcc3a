#pragma once

#include "hud/shop/StoreTiles.h"
#include "player/wallet/CurrencyDictionary.h"

namespace Zelk {

class IConfig;
class ILockManager;

// Something that a tile sells for coins.
struct StoreOffer {
    CurrencyDictionary Price, Reward;
    int Amount = 0;
};

// One row of a tab, with all that its tile shows.
struct StoreItem {
    StoreItemType Type = StoreItemType::Generic;
    std::string Uid, Prefab, Predicate;
    std::string Name, Description, SaleRibbonTitle;  // ids of texts
    std::string Icon, IconPrefab;
    CurrencyDictionary Goods;        // of a Market item
    std::vector<StoreOffer> Offers;  // a Virtual or VIP item has one, a Pack one for each size
    bool ShouldBeDisabled = false;   // its predicate has turned false since the store opened
};

// What the store has on offer at this moment, from the tables and from STORE_ROWS. A row that cannot be sold is left
// out, and logged if that is the table's fault; so is one that holds what the player has yet to open, and an empty tab.
class StoreShelves {
public:
    using Category = std::shared_ptr<const IAPStoreCategoryConfig>;
    static constexpr const char *CategoryRegular = "regular", *CategoryVip = "vip";
    static constexpr const char *PromotionCarouselUid = "PromotionCarousel", *StartCarouselUid = "StartCarousel",
                                *EndCarouselUid = "EndCarousel";

    explicit StoreShelves(IContext& context);

    const std::vector<Category>& Categories() const { return _categories; }  // those that have a tab, in their order
    Category Find(std::string_view categoryUid) const;                       // null if it has none
    // The promotions stand in it as a carousel like any other. One that would have a single page is a plain tile.
    const std::vector<StoreItem>& ItemsOf(const IAPStoreCategoryConfig& category);
    // Null if no tab has that tile. Case and blanks around it do not count.
    const StoreItem* FindItem(const IAPStoreCategoryConfig& category, std::string_view itemUid);

private:
    bool Holds(const std::string& predicate) const;
    StoreRows RowsOf(std::string_view tab, const StoreRows& ofTable) const;
    void AddItems(std::vector<StoreItem>& items, const StoreRows& rows) const;
    void AddPromotions(std::vector<StoreItem>& items, const PBConfig::IAPStoreItemConfig& carousel) const;
    std::optional<StoreItem> CreateStoreItem(const PBConfig::IAPStoreItemConfig& row) const;
    bool HoldsLocked(const StoreItem& item) const;
    bool FillMarketItem(StoreItem& item) const;
    bool FillVirtualItem(StoreItem& item) const;
    bool FillPack(StoreItem& item) const;
    bool FillVipItem(StoreItem& item) const;

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    std::vector<Category> _categories;
    base::OrderedMap<std::string, std::vector<StoreItem>> _itemsPerCategory;
};

// Nobody is sold or thanked with what he cannot use yet. An endless booster opens with the booster.
bool IsStillLocked(const ILockManager& locks, std::string_view thingUid);

// Without blanks around it, and in lower case: as tabs and tiles are named in links.
std::string PlainStoreName(std::string_view name);

}  // namespace Zelk
