/*
 * Shows a reward map in one icon and one label. A map with a single entry goes on to the overload
 * for one currency, while a larger one gets the common picture and no amount.
 */
#include "hud/widgets/GenericRewardComponent.h"

#include "core/text/TextUtility.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(GenericRewardComponent, BASE(engine::Component), FIELD(_rewardIcon), FIELD(_rewardAmount),
         FIELD(_multipleRewardsIcon));

void GenericRewardComponent::Setup(const base::OrderedMap<std::string, int>& rewards) {
    if (rewards.empty()) return;
    if (rewards.size() == 1) return Setup(rewards.begin()->first, rewards.begin()->second);
    // Clear or a currency without a sprite may have switched the icon off before.
    _rewardIcon->SetEnabled(true);
    _rewardIcon->sprite = _multipleRewardsIcon;
    _rewardAmount->Owner().SetActive(false);
}

void GenericRewardComponent::Setup(const std::string& currencyUid, int amount) {
    _rewardIcon->sprite = CurrencyIcon(currencyUid);
    // A currency without a sprite hides the icon, but its amount still appears.
    _rewardIcon->SetEnabled(bool(_rewardIcon->sprite));
    _rewardAmount->text = ToCurrency(amount);
    _rewardAmount->Owner().SetActive(true);
}

void GenericRewardComponent::Clear() {
    _rewardIcon->SetEnabled(false);
    _rewardAmount->text.clear();
}

}  // namespace Zelk
