/*
 * Fills the parts of a view that sells a product with what the config says of it: name, price,
 * picture, deal text, contents and columns. IAPInfo::Setup looks the product up by StoreItemUid,
 * so that must be set before the call. It checks both the config table and the store before it
 * touches a part, and skips the single parts that the template lacks. Each column then works out
 * its own line from the same product.
 */
#include "store/promotions/views/IAPInfo.h"

#include "player/InventoryIds.h"
#include "store/purchases/IapManager.h"
#include "store/widgets/IapPriceButton.h"
#include "store/widgets/PackContents.h"
#include "store/widgets/ProductPicture.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(IAPBannerItem, BASE(engine::Component), FIELD(Icon), FIELD(Text), FIELD(SubtitleText),
         FIELD(SubtitleSubtitleType), FIELD(_icon), FIELD(_text), FIELD(_subtitleText));
DESCRIBE(IAPInfo, BASE(engine::Component), FIELD(StoreItemUid), FIELD(_storeItemName), FIELD(_dealText), FIELD(_price),
         FIELD(_picture), FIELD(_contents), FIELD(_currenciesToIgnore), FIELD(_columns));

void IAPBannerItem::Apply(const IAPStoreMarketItemConfig& product) {
    // The picture and the word exclude each other: Text is seen only when there is no Icon.
    _icon->Owner().SetActive(bool(Icon));
    _icon->sprite = Icon;
    _text->Owner().SetActive(!Icon);
    _text->text = Text;
    // The first two types take SubtitleText as a text id or as it is; the other two ignore it and
    // show a number counted from the product.
    if (SubtitleSubtitleType == SubtitleType::LocalizedUid) return _subtitleText->SetTextId(SubtitleText);
    if (SubtitleSubtitleType == SubtitleType::RawText) return _subtitleText->SetRawText(SubtitleText);
    _subtitleText->SetRawText(std::to_string(GetRewardsNumber(product, SubtitleSubtitleType)));
}

// Types other than Coins count boosters. With 100 "regular", 3 of one booster and an endless one
// whose count is 30, Coins gives 100 and Boosters gives 3 + 1 = 4.
int64_t IAPBannerItem::GetRewardsNumber(const IAPStoreMarketItemConfig& product, SubtitleType type) {
    const CurrencyDictionary goods = GoodsOf(product);
    if (type == SubtitleType::Coins) return goods.Amount("regular");
    int64_t boosters = 0;
    for (const auto& [uid, count] : goods) {
        if (std::ranges::count(InventoryItems::BoosterUids, uid) > 0)
            boosters += InventoryItems::IsInfinite(uid) ? 1 : count;
    }
    return boosters;
}

std::shared_ptr<const IAPStoreMarketItemConfig> IAPInfo::Setup(IContext& context) {
    const auto product = context.Resolve<IConfig>()->Get<IAPStoreMarketItemConfig>(StoreItemUid);
    if (!product) {
        base::LogError("IAPStoreMarketItemConfig is missing for {} on prefab {}", StoreItemUid, Name());
        return nullptr;
    }
    // Being in the config is not enough: the store must know the product too, or a price would be
    // shown for something that can't be bought.
    if (!context.Resolve<IapManager>()->GetPurchasableItemByConfigId(StoreItemUid)) {
        base::LogError("Product is missing for: {}", StoreItemUid);
        return nullptr;
    }

    if (_storeItemName) _storeItemName->SetTextId(product->Name);
    if (_price) _price->SetProduct(StoreItemUid);
    if (_picture) _picture->Show(product->Icon, product->IconPrefab);
    if (_dealText) {
        // "Best value", where there is no number for the price's own badge.
        const bool hasDeal = product->SaleBadgeText.empty() && !product->DiscountOfId.empty();
        // The parent is switched off as well as on, so a view that is set up again with another
        // product doesn't keep the old deal.
        _dealText->Owner().Parent()->SetActive(hasDeal);
        if (hasDeal) _dealText->SetTextId(product->DiscountOfId);
    }
    if (_contents) {
        CurrencyDictionary goods;
        for (const auto& [uid, count] : GoodsOf(*product)) {
            // This filters a copy for display alone; the product and what its purchase brings stay
            // as they are.
            if (std::ranges::count(_currenciesToIgnore, uid) == 0) goods[uid] = count;
        }
        _contents->Show(goods);
    }
    // The columns get the whole product, so a currency left out of the contents above can still be
    // counted in a column.
    for (const auto& column : _columns) column->Apply(*product);
    return product;
}

}  // namespace Zelk
