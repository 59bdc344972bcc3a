/*
 * Builds the store's tabs from config tables and registered row sources. The constructor sorts the
 * visible tabs and asks ItemsOf for each, which fills the cache and shows which tabs are empty. A
 * list is built once: RowsOf joins the rows, AddItems filters them and resolves carousels, and
 * CreateStoreItem fills one tile by its type. Later calls return the cached list and test its
 * predicates again, so a tile that no longer qualifies is disabled, not removed.
 */
#include "store/shop/StoreShelves.h"

#include "config/tables/Boosters.h"
#include "core/log/BDebug.h"
#include "logic/bindings/LuaManager.h"
#include "logic/locks/ILockManager.h"
#include "store/purchases/IapManager.h"

namespace Zelk {

static CurrencyDictionary AmountsOf(const base::OrderedMap<std::string, int64_t>& amounts) {
    CurrencyDictionary all;
    for (const auto& [uid, amount] : amounts) all[uid] = amount;
    return all;
}

std::string PlainStoreName(std::string_view name) {
    // Text of blanks alone ends up empty: min() caps the first cut at the whole length, then the
    // second search gives npos, and npos + 1 is 0.
    name.remove_prefix(std::min(name.find_first_not_of(" \t"), name.size()));
    std::string plain(name.substr(0, name.find_last_not_of(" \t") + 1));
    // std::tolower is undefined for negative values, which a plain char above ASCII can have.
    for (char& letter : plain) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return plain;
}

// `hammer_inf` is looked up as `hammer`. Without the suffix find() gives npos and substr() keeps
// the whole uid. The lock asked for is a Booster's, whatever the thing is.
bool IsStillLocked(const ILockManager& locks, std::string_view thingUid) {
    return locks.IsLocked(thingUid.substr(0, thingUid.find("_inf")), LockItemType::Booster);
}

StoreShelves::StoreShelves(IContext& context) : _context(&context), _config(context.Resolve<IConfig>()) {
    for (const auto& [uid, category] : _config->Get<IAPStoreCategoryConfig>()) {
        if (category->Visible && Holds(category->Predicate)) _categories.push_back(category);
    }
    // Stable, so tabs of equal Order stay as the config gave them.
    std::ranges::stable_sort(_categories, {}, [](const Category& category) { return category->Order; });
    std::erase_if(_categories, [this](const Category& category) { return ItemsOf(*category).empty(); });
}

bool StoreShelves::Holds(const std::string& predicate) const {
    return predicate.empty() || _context->Resolve<LuaManager>()->CachedEvaluateExpression(predicate);
}

StoreShelves::Category StoreShelves::Find(std::string_view categoryUid) const {
    const auto found = std::ranges::find(_categories, PlainStoreName(categoryUid), &IAPStoreCategoryConfig::Uid);
    return found == _categories.end() ? nullptr : *found;
}

// `isNew` is read before operator[] makes the entry. On the first call no item is disabled, as
// AddItems has just tested each predicate. A row left out then is not added later, even if its
// predicate turns true.
const std::vector<StoreItem>& StoreShelves::ItemsOf(const IAPStoreCategoryConfig& category) {
    const bool isNew = !_itemsPerCategory.contains(category.Uid);
    std::vector<StoreItem>& items = _itemsPerCategory[category.Uid];
    if (isNew) AddItems(items, RowsOf(category.Uid, category.Items));
    for (StoreItem& item : items) item.ShouldBeDisabled = !isNew && !Holds(item.Predicate);
    return items;
}

const StoreItem* StoreShelves::FindItem(const IAPStoreCategoryConfig& category, std::string_view itemUid) {
    for (const StoreItem& item : ItemsOf(category)) {
        if (PlainStoreName(item.Uid) == PlainStoreName(itemUid)) return &item;
    }
    return nullptr;
}

// --- From rows to items ---

StoreRows StoreShelves::RowsOf(std::string_view tab, const StoreRows& ofTable) const {
    // Sources of negative order go before the table's rows, the others after them.
    StoreRows before, after;
    for (const auto& source : base::Registry<StoreRowSource>::All()) {
        if (source.entry.tab != tab) continue;
        base::Guard([&] {
            std::ranges::copy(source.entry.rows(*_context), std::back_inserter(source.order < 0 ? before : after));
        });
    }
    before.insert(before.end(), ofTable.begin(), ofTable.end());
    before.insert(before.end(), after.begin(), after.end());
    return before;
}

// One page has nothing to take turns with, and stands in the list like any other tile.
static void EndCarousel(std::vector<StoreItem>& items) {
    // Searched from the back for the latest start mark; the distance to rbegin() is the number of
    // tiles after it. For A, Start, B that is 1, so the mark goes and A, B remain. An end without
    // a start adds nothing. base() points one past the mark, hence prev().
    const auto start = std::ranges::find(items.rbegin(), items.rend(), StoreShelves::StartCarouselUid, &StoreItem::Uid);
    if (start == items.rend()) return;
    if (start - items.rbegin() < 2) {
        items.erase(std::prev(start.base()));
    } else {
        items.push_back({.Uid = StoreShelves::EndCarouselUid});
    }
}

// Carousel marks are exempt from the duplicate test, since a tab may hold several carousels. Of
// two other rows with one uid, the first that made it into the list stays.
void StoreShelves::AddItems(std::vector<StoreItem>& items, const StoreRows& rows) const {
    for (const auto& row : rows) {
        if (!Holds(row.Predicate)) continue;
        if (row.ItemUid == PromotionCarouselUid) {
            AddPromotions(items, row);
        } else if (row.ItemUid == EndCarouselUid) {
            EndCarousel(items);
        } else if (row.ItemUid != StartCarouselUid && std::ranges::count(items, row.ItemUid, &StoreItem::Uid) > 0) {
            BDebug::LogError(LogCat::Store, "{} stands twice in a tab of the store", row.ItemUid);
        } else if (auto item = CreateStoreItem(row)) {
            items.push_back(std::move(*item));
        }
    }
}

void StoreShelves::AddPromotions(std::vector<StoreItem>& items, const PBConfig::IAPStoreItemConfig& carousel) const {
    StoreRows cards = RowsOf(PromotionCarouselUid, {});
    // A promotion card that named the carousel itself would bring AddItems back here without end.
    std::erase_if(cards, [](const auto& card) { return card.ItemUid == PromotionCarouselUid; });
    cards.insert(cards.begin(), StoreRow(StartCarouselUid, carousel.Prefab));
    cards.push_back(StoreRow(EndCarouselUid, ""));
    // Cards that AddItems refuses do not count as pages, so a single one left over loses its start
    // mark.
    AddItems(items, cards);
}

std::optional<StoreItem> StoreShelves::CreateStoreItem(const PBConfig::IAPStoreItemConfig& row) const {
    StoreItem item;
    item.Type = StoreItemType(row.Type);
    item.Uid = row.ItemUid;
    item.Prefab = row.Prefab;
    item.Predicate = row.Predicate;
    bool isSold = true;
    switch (item.Type) {
    case StoreItemType::Market:
        // A market product that is hidden, disabled or not purchasable is left out silently; a
        // failure of the other types is logged below.
        if (!FillMarketItem(item)) return std::nullopt;
        break;
    case StoreItemType::Virtual:
        isSold = FillVirtualItem(item);
        break;
    case StoreItemType::Pack:
        isSold = FillPack(item);
        break;
    case StoreItemType::VIP:
        isSold = FillVipItem(item);
        break;
    case StoreItemType::Generic:
        break;
    }
    if (!isSold) BDebug::LogError(LogCat::Store, "the store cannot sell {}: its row is missing or wrong", row.ItemUid);
    return isSold && !HoldsLocked(item) ? std::optional(item) : std::nullopt;
}

// One locked reward hides the whole tile, even if its other offers are open. Just the ids matter,
// so it makes no difference that a Virtual item's goods are counted twice.
bool StoreShelves::HoldsLocked(const StoreItem& item) const {
    CurrencyDictionary goods = item.Goods;
    for (const StoreOffer& offer : item.Offers) goods += offer.Reward;
    const auto locks = _context->Resolve<ILockManager>();
    return std::ranges::any_of(goods, [&](const auto& thing) { return IsStillLocked(*locks, thing.first); });
}

bool StoreShelves::FillMarketItem(StoreItem& item) const {
    const auto purchases = _context->Resolve<IapManager>();
    const auto product =
        purchases->GetPurchasableItemByConfigId(item.Uid) ? purchases->GetIapConfig(item.Uid) : nullptr;
    if (!product || !product->Visible || !product->Enabled) return false;
    item.Name = product->Name;
    item.Description = product->Description;
    item.Icon = product->Icon;
    item.IconPrefab = product->IconPrefab;
    if (product->SaleBadgeText.empty()) item.SaleRibbonTitle = product->DiscountOfId;
    item.Goods = GoodsOf(*product);
    return true;
}

bool StoreShelves::FillVirtualItem(StoreItem& item) const {
    const auto row = _config->Get<IAPStoreVirtualItemConfig>(item.Uid);
    if (!row || !row->Price || row->Price->Currencies.empty() || !row->Reward) return false;
    item.Name = row->Name;
    item.Description = row->Description;
    item.Icon = row->Icon;
    item.Goods =
        AmountsOf(row->Reward->Currencies) + AmountsOf(row->Reward->Resources) + AmountsOf(row->Reward->Boosters);
    item.Offers = {{AmountsOf(row->Price->Currencies), item.Goods, 1}};
    return true;
}

bool StoreShelves::FillPack(StoreItem& item) const {
    constexpr int ofResources = 0, ofBoosters = 1;
    const auto row = _config->Get<IAPStoreVirtualItemPackConfig>(item.Uid);
    if (!row || (row->Type != ofResources && row->Type != ofBoosters)) return false;
    if (!_config->Get<ResourcesConfig>(row->ItemUid) && !_config->Get<BoosterConfig>(row->ItemUid)) return false;
    item.Name = row->Name;
    item.Description = row->Description;
    item.Icon = row->Icon;
    for (const auto& size : row->Packs) {
        // A size not priced in exactly one currency is passed over, while one priced in an unknown
        // currency rejects the whole pack. A size of 50 gives a reward of 50 and Amount 50.
        if (!size.Price || size.Price->Currencies.size() != 1) continue;
        if (!_config->Get<ResourcesConfig>(size.Price->Currencies.begin()->first)) return false;
        item.Offers.push_back({AmountsOf(size.Price->Currencies), {{row->ItemUid, size.Amount}}, size.Amount});
    }
    return true;
}

bool StoreShelves::FillVipItem(StoreItem& item) const {
    const auto row = _config->Get<VIPProductsConfg>(item.Uid);
    if (!row) return false;
    item.Name = row->Title;
    item.Description = row->ShortDescription;
    item.Icon = row->Thumbnail;
    // No reward is listed, so HoldsLocked has nothing to test and a VIP item is not hidden for a
    // lock.
    item.Offers = {{{{"vip", row->Price}}, {}, 1}};
    return true;
}

}  // namespace Zelk
