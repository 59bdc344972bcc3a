/*
 * Fills the parts of a tile from a StoreItem and reports taps through OnClick. SetStoreItem first
 * turns away an item that does not suit the tile, then keeps a copy, from which ShowOffers and
 * Click work. The buttons are connected once, in OnCreate, so a reused tile needs only another
 * SetStoreItem.
 */
#include "store/shop/StoreItemViews.h"

#include "core/log/BDebug.h"
#include "core/text/TextUtility.h"
#include "store/widgets/IapPriceButton.h"
#include "store/widgets/PackContents.h"
#include "store/widgets/ProductPicture.h"
#include "ui/widgets/amounts/UIPriceComponent.h"

namespace Zelk {

DESCRIBE(PackOffer, BASE(engine::Component), FIELD(_button), FIELD(_amountText), FIELD(_price));
DESCRIBE(BaseStoreItemView, BASE(engine::Component), FIELD(_buttons), FIELD(_offers), FIELD(_priceButton),
         FIELD(_title), FIELD(_description), FIELD(_saleRibbon), FIELD(_amountText), FIELD(_picture), FIELD(_contents),
         FIELD(_lockedRoot), FIELD(_unlockedRoot));

void BaseStoreItemView::OnCreate() {
    // These buttons report offer 0 even for an item without offers, so a listener has to check the
    // number before using it.
    for (const auto& button : _buttons) button->Clicked.Add(this, [this] { Click(0); });
    for (size_t i = 0; i < _offers.size(); i++) _offers[i]->_button->Clicked.Add(this, [this, i] { Click(i); });
}

// With a copy, for the store may fill its tiles anew meanwhile.
void BaseStoreItemView::Click(size_t offer) { OnClick(StoreItem(_item), offer); }

bool BaseStoreItemView::SetStoreItem(const StoreItem& item) {
    // A price button needs a Market item, and offer buttons need at least one offer. Nothing has
    // changed yet on this way out, so the earlier item stays.
    if ((_priceButton && item.Type != StoreItemType::Market) || (!_offers.empty() && item.Offers.empty())) {
        BDebug::LogError(LogCat::Store, "the tile {} cannot show {}", item.Prefab, item.Uid);
        return false;
    }
    _item = item;
    const auto write = [](const base::Ref<LocalizedText>& text, const std::string& id) {
        // An empty id clears the text, or a reused tile would keep that of its earlier item.
        if (text) id.empty() ? text->ClearText() : text->SetTextId(id);
    };
    write(_title, item.Name);
    write(_description, item.Description);
    write(_saleRibbon, item.SaleRibbonTitle);
    if (_saleRibbon) _saleRibbon->Owner().Parent()->SetActive(!item.SaleRibbonTitle.empty());
    if (_amountText) _amountText->text = item.Goods.empty() ? "" : ToCurrency(item.Goods.begin()->second);
    if (_priceButton) _priceButton->SetProduct(item.Uid);
    if (_picture) _picture->Show(item.Icon, item.IconPrefab);
    if (_contents) _contents->Show(item.Goods);
    ShowOffers();

    if (_lockedRoot) _lockedRoot->SetActive(item.ShouldBeDisabled);
    if (_unlockedRoot) _unlockedRoot->SetActive(!item.ShouldBeDisabled);
    for (const auto& button : _buttons) button->interactable = !item.ShouldBeDisabled;
    return true;
}

void BaseStoreItemView::ShowOffers() {
    if (!_offers.empty() && _item.Offers.size() > _offers.size())
        BDebug::LogWarning(LogCat::Store, "Cannot add any more offers");
    // With 3 views, 2 offers hide the third view, while of 4 offers the last is not shown.
    for (size_t i = 0; i < _offers.size(); i++) {
        const PackOffer& view = *_offers[i];
        view.Owner().SetActive(i < _item.Offers.size());
        if (i >= _item.Offers.size()) continue;
        const StoreOffer& offer = _item.Offers[i];
        if (view._amountText) view._amountText->SetTextId("IAP_STORE_VIRTUAL_ITEM_GET", {int64_t(offer.Amount)});
        // Unlike the amount, the price and the button are used unchecked: each PackOffer must have
        // both.
        view._price->SetupPrice(offer.Price);
        view._button->interactable = !_item.ShouldBeDisabled;
    }
}

void BaseStoreItemView::RefreshPrices() {
    for (const auto& offer : _offers) offer->_price->Refresh();
}

}  // namespace Zelk
