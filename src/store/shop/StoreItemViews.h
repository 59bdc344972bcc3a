#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "store/shop/StoreShelves.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

class IapPriceButton;
class LocalizedText;
class PackContents;
class ProductPicture;
class UIPriceComponent;

// One size of a pack on its tile: a button with the amount and the price in coins.
class PackOffer : public engine::Component {
public:
    DESCRIBED;
    base::Ref<engine::Button> _button;
    base::Ref<LocalizedText> _amountText;  // there need be none
    base::Ref<UIPriceComponent> _price;
};

// The tile of a row of the tables. It fills whichever of these parts its view has.
class BaseStoreItemView : public engine::Component {
public:
    DESCRIBED;
    base::Event<const StoreItem&, size_t> OnClick;  // with the number of the offer

    // False, and logged, if this tile cannot show that kind of item.
    virtual bool SetStoreItem(const StoreItem& item);
    void RefreshPrices();

protected:
    void OnCreate() override;
    const StoreItem& Item() const { return _item; }

private:
    void ShowOffers();
    void Click(size_t offer);

    std::vector<base::Ref<engine::Button>> _buttons;
    std::vector<base::Ref<PackOffer>> _offers;
    base::Ref<IapPriceButton> _priceButton;
    base::Ref<LocalizedText> _title, _description;
    base::Ref<LocalizedText> _saleRibbon;  // its parent is the ribbon
    base::Ref<engine::Label> _amountText;  // of the first of its goods
    base::Ref<ProductPicture> _picture;
    base::Ref<PackContents> _contents;
    base::Ref<engine::SceneObject> _lockedRoot, _unlockedRoot;
    StoreItem _item;
};

}  // namespace Zelk
