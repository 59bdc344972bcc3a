/*
 * Queues gains and plays them one at a time on a single shared counter. Animate works out the
 * total to end on, stamps the moment the first item should land and starts the coroutine if none
 * is running. That coroutine keeps the widget out while it empties the queue, and Count shows the
 * old total, waits for the landing and then counts up.
 */
#include "hud/top/BalanceIncrementAnimation.h"

#include "base/Clock.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/IPlayerManager.h"
#include "player/Inventory.h"
#include "player/InventoryIds.h"
#include "player/RewardsAmountStringFormatDefinitions.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/WalletCurrencies.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(BalanceIncrementAnimation, BASE(TopBarWidget), FIELD(_uiCurrencyComponent), FIELD(_delta), FIELD(_delayTime),
         FIELD(_completeDelay));

void BalanceIncrementAnimation::Animate(const std::string& currencyUid, int64_t delta, float timeTillFirstLand) {
    const auto finalValue = FinalValueOf(currencyUid, delta);
    if (!finalValue || !CurrencyIcon(currencyUid)) return;
    // The entry is queued before the coroutine starts, because CountQueue ends as soon as it finds
    // the queue empty. The landing time is absolute, so time spent waiting behind other entries
    // counts towards it.
    _queue.push_back({currencyUid, delta, *finalValue, base::Clock::Time() + timeTillFirstLand});
    if (_counting.IsDone()) _counting = CountQueue();
}

std::optional<int64_t> BalanceIncrementAnimation::FinalValueOf(const std::string& currencyUid, int64_t delta) const {
    if (WalletCurrencies::IsCurrency(currencyUid) || std::ranges::count(WalletResources::ResourcesUids, currencyUid)) {
        return _context->Resolve<IWalletManager>()->Balance().GetCurrencyDelta(currencyUid);
    }
    // For an infinite item the amount is a length of time, which Count shows as text, so no total
    // is looked up.
    if (InventoryItems::IsInfinite(currencyUid)) return delta;
    const Inventory& inventory = _context->Resolve<IPlayerManager>()->PlayerInventory();
    const int count = std::max(inventory.GetItemCount(currencyUid), inventory.GetBoosterAmount(currencyUid));
    // Nothing owned, or an event's score, gives no value, and Animate then drops the gain.
    return count > 0 && !InventoryItems::IsGameEventScore(currencyUid) ? std::optional<int64_t>(count) : std::nullopt;
}

base::Async<> BalanceIncrementAnimation::CountQueue() {
    const base::Hold shown = ShowGain();
    // What comes during the last pause is counted too.
    while (!_queue.empty()) {
        // The entry is taken out before the wait, during which Animate may add more to the queue.
        CurrencyTuple change = std::move(_queue.front());
        _queue.pop_front();
        co_await Count(std::move(change));
        if (_queue.empty()) co_await base::Seconds(_completeDelay);
    }
}

base::Async<> BalanceIncrementAnimation::Count(CurrencyTuple change) {
    const bool isTime = InventoryItems::IsInfinite(change.currencyUid);
    const std::string gain = RewardsAmountStringFormatDefinitions::LocalizeCurrencyCount(
        change.currencyUid, std::to_string(change.deltaValue), *_context->Resolve<ILocalizationManager>(), true, false);
    // Hides the previous entry's gain while this one waits to land.
    _delta->Owner().SetActive(false);
    if (isTime) {
        _uiCurrencyComponent->Setup(CurrencyIcon(change.currencyUid), gain);
    } else {
        _uiCurrencyComponent->Setup(CurrencyIcon(change.currencyUid),
                                    std::max<int64_t>(change.finalValue - change.deltaValue, 0));
    }
    while (base::Clock::Time() < change.landsAt && _uiWallet->IsVisualizing()) co_await base::NextFrame();

    _uiCurrencyComponent->Hit();
    if (!isTime) {
        _uiCurrencyComponent->CountTo(change.finalValue);
        _delta->text = change.deltaValue > 0 ? "+" + gain : gain;
        _delta->Owner().SetActive(true);
    }
    co_await base::Seconds(_delayTime);
}

}  // namespace Zelk
