/*
 * Fills the badge's text and sets whether its animator runs, or hides the whole object.
 */
#include "ui/widgets/amounts/DiscountBadge.h"

namespace Zelk {

DESCRIBE(DiscountBadge, BASE(engine::Component), FIELD(_animator), FIELD(_discountText));

void DiscountBadge::SetDiscount(const std::string& discount, const std::string& title, bool animate) {
    Owner().SetActive(!discount.empty());
    // The text and animator keep their former state while hidden.
    if (discount.empty()) return;
    if (!animate) _animator->Rebind();
    _animator->SetEnabled(animate);
    _discountText->SetTextId(title.empty() ? DiscountLocalizationId : title, {std::string_view(discount)});
}

}  // namespace Zelk
