/*
 * Clones one part for each currency of a price and marks those that the balance does not cover.
 * Init and SetupPrice can come in either order, as both end in Refresh, which waits for a balance.
 */
#include "ui/widgets/UIPriceComponent.h"

#include "engine/scene/Template.h"
#include "ui/widgets/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(UIPriceComponent, BASE(engine::Component), FIELD(_uiCurrencyComponent));

void UIPriceComponent::Init(Balance balance) {
    _balance = std::move(balance);
    Refresh();
}

void UIPriceComponent::SetupPrice(const PriceDict& price) {
    // The list is emptied before the old parts are destroyed, so it holds none of them meanwhile.
    for (const auto& [currency, part] : std::exchange(_parts, {})) {
        if (part) part->Owner().DestroyNow();
    }
    for (const auto& [currency, amount] : price) {
        auto& part = engine::Clone(*_uiCurrencyComponent, &Owner());
        part.Setup(CurrencyIcon(currency), amount);
        _parts.emplace_back(currency, &part);
    }
    Refresh();
}

void UIPriceComponent::Refresh() {
    if (!_balance) return;
    for (const auto& [currency, part] : _parts) {
        if (part) part->CheckForInsufficient(_balance(currency));
    }
}

bool UIPriceComponent::IsInsufficient() const {
    // Having exactly the price is enough. Without a balance nothing counts as insufficient.
    return _balance && std::any_of(_parts.begin(), _parts.end(), [&](auto& entry) {
               return entry.second && _balance(entry.first) < entry.second->Value();
           });
}

}  // namespace Zelk
