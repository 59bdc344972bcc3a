/*
 * Builds a row of cloned parts from a price and keeps them compared with a balance, which is the
 * player's unless Init gave another one. SetupPrice replaces the parts, prepares those that are
 * goals, and ends in Refresh, which hands each part its balance and so sets off the counting. What
 * goals need, such as previous balances and highlights, has to be set before SetupPrice, because
 * it is read while the parts are made.
 */
#include "ui/widgets/amounts/UIPriceComponent.h"

#include "engine/scene/Template.h"
#include "ui/views/IPlayerFacts.h"
#include "ui/widgets/amounts/CurrencyIcon.h"
#include "ui/widgets/amounts/UICurrencyInsufficientComponentWithGoal.h"

namespace Zelk {

DESCRIBE(UIPriceComponent, BASE(ContextedUiBehaviour), FIELD(_uiCurrencyComponent), FIELD(_showOnlyInsufficient),
         FIELD(_delayBeforeDeltaUpdateAnimation), FIELD(_delayBetweeneDeltaUpdateAnimation));

namespace {

// The place in this list decides who counts first, whatever the order of the price.
constexpr const char* countingOrder[] = {"regular",   "premium", "life",  "vip",    "art",
                                         "adventure", "culture", "green", "travel", "worker"};

}  // namespace

void UIPriceComponent::InitWithContextInternal(IContext& context) {
    const auto player = context.Find<IPlayerFacts>();
    // A balance that Init set earlier stays. The player is looked at again on each call, so one
    // that has gone counts as 0.
    if (!_balance && player) _balance = [player](const std::string& uid) { return player ? player->Balance(uid) : 0; };
}

void UIPriceComponent::Init(Balance balance) {
    _balance = std::move(balance);
    Refresh();
}

void UIPriceComponent::Clean() {
    // The list is emptied before the first part is destroyed, so nothing that runs meanwhile finds
    // half-destroyed parts in it.
    for (const auto& [currency, part] : std::exchange(_parts, {})) {
        if (part) part->Owner().DestroyNow();
    }
}

void UIPriceComponent::SetupPrice(const PriceDict& price, bool skipUseInsufficient) {
    LazyInit();
    Clean();
    _isCompared = !skipUseInsufficient;
    for (const auto& [currency, amount] : price) {
        // Applies even with skipUseInsufficient. With no balance to ask, nothing is insufficient,
        // so this filter then leaves out every part.
        if (_showOnlyInsufficient && !IsInsufficient(currency, amount)) continue;
        _parts.emplace_back(currency, &AddPrice(currency, amount));
    }
    // A highlight serves one price; AddPrice has read it by now.
    _currencyHighlight.clear();
    Refresh();
}

UICurrencyInsufficientComponent& UIPriceComponent::AddPrice(const std::string& currencyUid, int64_t amount) {
    auto& part = engine::Clone(*_uiCurrencyComponent, &Owner());
    if (auto* goal = dynamic_cast<UICurrencyInsufficientComponentWithGoal*>(&part)) {
        goal->EnablePulsationAnimation(std::ranges::count(_currencyHighlight, currencyUid) > 0);
        // These only prepare the check that Refresh makes later; without a previous balance the
        // part has nothing to count up from.
        if (_previousBalance) {
            goal->LockAnimation(_animationLocked);
            goal->SetupTimeDelay(GetDelayForCurrency(currencyUid));
            goal->SetupPreviousBalance(_previousBalance(currencyUid));
        }
    }
    part.Setup(CurrencyIcon(currencyUid), amount);
    return part;
}

// Each currency that has grown waits for those that count before it.
float UIPriceComponent::GetDelayForCurrency(const std::string& currencyUid) const {
    const auto hasGrown = [this](const std::string& uid) {
        return _balance && _previousBalance && _balance(uid) > _previousBalance(uid);
    };
    const auto own = std::ranges::find(countingOrder, currencyUid);
    // If regular and life have grown but premium has not, life has turn 1 and waits 0.5 seconds
    // with the default delays. A currency missing from the list comes after all listed ones that
    // have grown; one that has not grown gets turn 0.
    const auto turn = hasGrown(currencyUid) ? std::count_if(std::begin(countingOrder), own, hasGrown) : 0;
    return _delayBeforeDeltaUpdateAnimation + _delayBetweeneDeltaUpdateAnimation * float(turn);
}

void UIPriceComponent::Refresh() {
    if (!_balance || !_isCompared) return;
    for (const auto& [currency, part] : _parts) {
        if (part) part->CheckForInsufficient(_balance(currency));
    }
}

bool UIPriceComponent::IsInsufficient(const std::string& currencyUid, int64_t amount) const {
    return _balance && _balance(currencyUid) < amount;
}

bool UIPriceComponent::IsInsufficient() const {
    // Asks about the parts that stand there, so an amount that was filtered out does not count.
    return std::ranges::any_of(
        _parts, [&](auto& entry) { return entry.second && IsInsufficient(entry.first, entry.second->Value()); });
}

}  // namespace Zelk
