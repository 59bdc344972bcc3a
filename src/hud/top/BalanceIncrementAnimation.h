#pragma once

#include "hud/top/TopBarWidget.h"
#include "player/wallet/CurrencyDictionary.h"
#include "ui/widgets/amounts/UICurrencyBaseComponent.h"

#include <deque>

namespace Zelk {

// A counter for whatever has none of its own, such as boosters. It comes out under the coins while something of that
// kind arrives, and counts one kind after the other.
class BalanceIncrementAnimation : public TopBarWidget {
public:
    DESCRIBED;
    void Animate(const std::string& currencyUid, int64_t delta, float timeTillFirstLand);

private:
    struct CurrencyTuple {
        std::string currencyUid;
        int64_t deltaValue, finalValue;
        double landsAt;
    };
    std::optional<int64_t> FinalValueOf(const std::string& currencyUid, int64_t delta) const;
    base::Async<> CountQueue();
    base::Async<> Count(CurrencyTuple change);

    base::Ref<UICurrencyBaseComponent> _uiCurrencyComponent;
    base::Ref<engine::Label> _delta;
    float _delayTime = 0.3f, _completeDelay = 0.5f;

    std::deque<CurrencyTuple> _queue;
    base::Async<> _counting;
};

}  // namespace Zelk
