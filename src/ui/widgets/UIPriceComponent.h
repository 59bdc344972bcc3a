#pragma once

#include "base/OrderedMap.h"
#include "ui/widgets/UICurrencyInsufficientComponent.h"

#include <functional>

namespace Zelk {

using PriceDict = base::OrderedMap<std::string, int64_t>;

// What something costs, one part beside the other. What the player cannot pay is marked.
class UIPriceComponent : public engine::Component {
public:
    DESCRIBED;

    // Tells how much the player has of something.
    using Balance = std::function<int64_t(const std::string& currencyUid)>;
    void Init(Balance balance);
    void SetupPrice(const PriceDict& price);
    // Compares anew with what the player has; also whenever it is switched on.
    void Refresh();
    bool IsInsufficient() const;

protected:
    void OnEnable() override { Refresh(); }

private:
    base::Ref<UICurrencyInsufficientComponent> _uiCurrencyComponent;  // the template of a part
    Balance _balance;
    std::vector<std::pair<std::string, base::Ref<UICurrencyInsufficientComponent>>> _parts;
};

}  // namespace Zelk
