#pragma once

#include "base/OrderedMap.h"
#include "ui/views/ContextedUiBehaviour.h"
#include "ui/widgets/amounts/UICurrencyInsufficientComponent.h"

#include <functional>

namespace Zelk {

using PriceDict = base::OrderedMap<std::string, int64_t>;

// What something costs, one part beside the other. What the player cannot pay is marked.
class UIPriceComponent : public ContextedUiBehaviour {
public:
    DESCRIBED;
    // Tells how much somebody has of something.
    using Balance = std::function<int64_t(const std::string& currencyUid)>;

    // Compares with this instead of the player's wallet.
    void Init(Balance balance);
    // With skipUseInsufficient it only shows the amounts.
    void SetupPrice(const PriceDict& price, bool skipUseInsufficient = false);
    void Clean();
    // Compares anew with what the player has; also whenever it is switched on.
    void Refresh();
    bool IsInsufficient() const;  // for any of its parts
    bool IsInsufficient(const std::string& currencyUid, int64_t amount) const;

    // --- For parts that are goals, before SetupPrice ---
    // They count up from there, one after the other.
    void SetupPreviousBalance(Balance balance) { _previousBalance = std::move(balance); }
    void LockAnimation(bool locked) { _animationLocked = locked; }
    void Highlight(std::vector<std::string> currencies) { _currencyHighlight = std::move(currencies); }
    float GetDelayForCurrency(const std::string& currencyUid) const;

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnEnable() override { Refresh(); }

private:
    UICurrencyInsufficientComponent& AddPrice(const std::string& currencyUid, int64_t amount);

    base::Ref<UICurrencyInsufficientComponent> _uiCurrencyComponent;  // the template of a part
    bool _showOnlyInsufficient = false;
    float _delayBeforeDeltaUpdateAnimation = 0, _delayBetweeneDeltaUpdateAnimation = 0.5f;

    Balance _balance, _previousBalance;
    bool _animationLocked = false, _isCompared = true;
    std::vector<std::string> _currencyHighlight;
    std::vector<std::pair<std::string, base::Ref<UICurrencyInsufficientComponent>>> _parts;
};

}  // namespace Zelk
