#pragma once

#include "config/tables/Store.h"
#include "core/context/IContext.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Zelk {

class IapPriceButton;
class LocalizedText;
class PackContents;
class ProductPicture;

ENUM(SubtitleType, LocalizedUid, RawText, Coins, Boosters);

// "promotions/Column": a picture or a word, and under it a text or how much of a kind a product holds.
class IAPBannerItem : public engine::Component {
public:
    DESCRIBED;
    void Apply(const IAPStoreMarketItemConfig& product);
    // Its coins, or all its boosters together, of which an endless one counts once.
    static int64_t GetRewardsNumber(const IAPStoreMarketItemConfig& product, SubtitleType type);

private:
    engine::Asset<engine::Sprite> Icon;
    std::string Text, SubtitleText;
    SubtitleType SubtitleSubtitleType = SubtitleType::LocalizedUid;
    base::Ref<engine::Image> _icon;
    base::Ref<engine::Label> _text;
    base::Ref<LocalizedText> _subtitleText;
};

// All that a window, a banner or a card of the store says of the product that it sells. It need not have every part.
class IAPInfo : public engine::Component {
public:
    DESCRIBED;
    std::string StoreItemUid;

    // Null, and logged, if that is not for sale; then nothing is filled in.
    std::shared_ptr<const IAPStoreMarketItemConfig> Setup(IContext& context);

private:
    base::Ref<LocalizedText> _storeItemName, _dealText;
    base::Ref<IapPriceButton> _price;
    base::Ref<ProductPicture> _picture;
    base::Ref<PackContents> _contents;
    std::vector<std::string> _currenciesToIgnore;  // the view shows them in its own way
    std::vector<base::Ref<IAPBannerItem>> _columns;
};

}  // namespace Zelk
