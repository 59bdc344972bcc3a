/*
 * Shows the price of one product, its former price and its discount badge. SetProduct and each
 * CatalogueChanged lead to Refresh, which reads everything anew from the manager, so the order in
 * which product and catalogue arrive does not matter.
 */
#include "store/widgets/IapPriceButton.h"

#include "store/purchases/IapManager.h"

#include <cmath>

namespace Zelk {

DESCRIBE(IapPriceButton, BASE(ContextedUiBehaviour), FIELD(_price), FIELD(_formerPrice), FIELD(_discountBadge));

void IapPriceButton::InitWithContextInternal(IContext& context) {
    _manager = context.Find<IapManager>();
    _texts = context.Find<ILocalizationManager>();
    if (_manager) _manager->CatalogueChanged.Add(this, &IapPriceButton::Refresh);
    Refresh();
}

void IapPriceButton::SetProduct(std::string productUid, std::string discount) {
    // The owner may set a product before this view has been initialised; Refresh would then find
    // no manager and show nothing.
    LazyInit();
    _productUid = std::move(productUid);
    _discount = std::move(discount);
    Refresh();
}

void IapPriceButton::Refresh() {
    if (!_manager || _productUid.empty()) return;
    const ProductData* product = _manager->GetPurchasableItemByConfigId(_productUid);
    const auto row = product ? _manager->GetIapConfig(_productUid) : nullptr;
    // Both the store's product and its config row are needed; until then a dash stands for the
    // price.
    _price->SetLiteral(row ? product->LocalizedPriceString : "–");

    const double former = row ? FormerPrice(product->LocalizedPrice, row->DiscountPriceMultiplier) : 0;
    _formerPrice->Owner().SetActive(former > 0);
    if (former > 0) _formerPrice->SetLiteral(VantorPurchase::FormatPrice(*_texts, former));

    // A discount from the owner wins over the row. Without a row the badge gets the owner's text
    // even if it is empty.
    if (!row || !_discount.empty()) return _discountBadge->SetDiscount(_discount);
    _discountBadge->SetDiscount(row->SaleBadgeText, row->DiscountOfId, false);
}

// In whole cents, cut off rather than rounded, so that no saving looks larger than it is.
double IapPriceButton::FormerPrice(double price, double multiplier) {
    if (multiplier <= 1) return 0;
    // For 4.99 and 1.5 this is 499 * 15000 / 10000, so 748 cents or 7.48. Rounding each factor
    // first keeps a price stored as 4.98999 from losing a cent.
    const int64_t cents = std::llround(price * 100) * std::llround(multiplier * 10000) / 10000;
    return double(cents) / 100;
}

}  // namespace Zelk
